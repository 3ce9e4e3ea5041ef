#include "client/device/connection/transmitter.h"
#include "client/device/kinds/groupbase.h"
#include "client/device/kinds/statuscode.h"
#include "tests/client/devicetest.h"
#include <bit>

using Transmitters = DeviceTest;

TEST_F(Transmitters, ItemIdsNameTheModelsBranch) {
    const CString neutral = L"COM1.Specific_GenericTransmitter";
    EXPECT_EQ(session.TranslateItemId(neutral + L".C131.x"), neutral + L".C131.x") << "not connected";
    Connect(21, 30, true);
    EXPECT_EQ(session.TranslateItemId(neutral + L".C131.x"), L"COM1.Specific_Tarn.C131.x");
    for (const wchar_t* other : {L"COM1.Common.C033.x", L"COM2.Specific_GenericTransmitter.C131.x", L""})
        EXPECT_EQ(session.TranslateItemId(other), other);
}

TEST_F(Transmitters, ModelsAnswerForThemselves) {
    const struct {
        int type, revision;
        bool later;
        const wchar_t *densityFactor, *firstOutput;
        int curveDelay;
        const wchar_t* status;
        int mask;
    } cases[] = {
        {36, 44, false, L"FD", L"mA 1", 0, L"byStatus15", 4},  {41, 45, true, L"FD", L"Var1", 0, L"byStatus14", 8},
        {43, 35, true, L"FD", L"Var1", 0, L"byStatus14", 8},   {65, 64, false, L"FD", L"Var1", 0, L"byStatus15", 4},
        {50, 10, true, L"FD", L"Var1", 0, L"byStatus14", 8},   {36, 33, false, L"FD", L"mA 1", 650, L"byStatus15", 4},
        {21, 35, false, L"K3", L"Var1", 0, L"", -1},           {21, 36, false, L"FD", L"Var1", 0, L"", -1},
        {30, 40, false, L"K3", L"Var1", 0, L"byStatus03", 16},
    };
    for (const auto& c : cases) {
        Connect(c.type, c.revision, true);
        const auto t = session.GetTransmitter();
        CString item;
        int mask = 0;
        t->GetAddlStatusItem(item, mask);
        EXPECT_EQ(t->IsLaterGeneration(), c.later) << c.type;
        EXPECT_EQ(t->GetDensityFactorName(), c.densityFactor) << c.type;
        EXPECT_EQ(t->GetFirstOutputLabel(), c.firstOutput) << c.type;
        EXPECT_EQ(t->GetCurveWriteDelay(), c.curveDelay) << c.type;
        EXPECT_TRUE(item.ends_with(c.status)) << c.type;
        EXPECT_EQ(mask, c.mask) << c.type;
    }
    Connect(21, 30, true);
    EXPECT_EQ(std::bit_cast<DWORD>(session.GetTransmitter()->GetUnfixValue()), 0x7FA00000u);
}

TEST_F(Transmitters, AKindOfGroupMayDifferOverHart) {
    constexpr KindFacts kind{L"DEVICE", Modbus, 1000, L"CONFIG_DEVICE"};
    const GroupKind modbus = kind.Over(false), hart = kind.Over(true);
    EXPECT_STREQ(modbus.name, L"DEVICE");
    EXPECT_STREQ(hart.name, L"CONFIG_DEVICE");
    EXPECT_TRUE(modbus.isActive && !hart.isActive);
    EXPECT_TRUE(modbus.updateRate == -1 && hart.updateRate == 1000);
}
