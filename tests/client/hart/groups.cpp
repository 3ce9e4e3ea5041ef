/*
 * Checks how a HART session identifies a transmitter, works out its options and watches its state,
 * with the fake server's table in place of the device. A test puts the type and revision there,
 * calls Identify, and only then uses the session's transmitter or a group. Field values set before
 * ReadDeviceData or a refresh decide what those calls find, and the quality of an item stands for
 * trouble on the line.
 */
#include "client/views/configuration/preferences.h"
#include "tests/client/connectedtest.h"
#include "tests/messagebox.h"

namespace {
struct HartGroups : ConnectedTest {
    void SetUp() override {
        ConnectedTest::SetUp();
        GetProxyServer().SetUpPort({.hart = true});
    }
    // Has to come before Identify, which chooses the model from these two values.
    void Device(int type, int revision) {
        server->Set(L"COM1.Universal.C000_ReadUniqueID.byMfgDevTypeCode", VARIANT(std::int16_t(type)));
        server->Set(L"COM1.Universal.C000_ReadUniqueID.bySoftwareRevLevel", VARIANT(std::int16_t(revision)));
    }
    // The branch is the model or a common part, the field a command and its member:
    // "Specific_Tarn" and "C212_ReadGSVParameters.byEnableGSV" are joined by dots after "COM1".
    void Field(const CString& branch, const CString& field, int value) {
        server->Set(L"COM1." + branch + L"." + field, VARIANT(value));
    }
};
}  // namespace

TEST_F(HartGroups, IdentificationChoosesTheModelOrSaysWhyNot) {
    MessageBoxRecorder boxes;
    const struct {
        int type;
        DWORD result;
        std::size_t messages;
    } cases[] = {{36, 0, 0},
                 {21, 0, 0},
                 {99, QOR_E_UNKNOWN_TRANSMITTER_TYPE, 0},
                 {50, QOR_E_CONNECT_PARAMETERS_NOT_SUPPORTED, 1}};
    for (const auto& c : cases) {
        Device(c.type, 45);
        EXPECT_EQ(Identify(), c.result) << c.type;
        // A failed identification must also drop the type found before: 21 succeeds just ahead of
        // 99, yet the code is then -1.
        EXPECT_EQ(session.GetDeviceTypeCode(), c.result ? -1 : c.type);
        EXPECT_EQ(boxes.Take().size(), c.messages) << c.type;
    }
    // A type that can't be read gives another error than one that is read but unknown, such as 99.
    server->Set(L"COM1.Universal.C000_ReadUniqueID.byMfgDevTypeCode", {}, OPC_QUALITY_COMM_FAILURE);
    EXPECT_EQ(Identify(), QOR_E_NOT_SUPPORTED);
}

// Feature key bits, the command that tells about API, channel assignments: by model and revision.
TEST_F(HartGroups, OptionsComeFromWhereTheModelKeepsThem) {
    // Options are the numbers of the key's set bits, as far as the model and revision allow them:
    // key 6 has bits 1 and 2, giving "1 2" on type 39 and nothing on 36. Key 8 is bit 3, the API
    // option, which revision 39 takes from C216 instead.
    const struct {
        const char* what;
        int type, revision, key, api, gas, channelB, channelC;
        const wchar_t *branch, *options;
    } cases[] = {
        {"flow and density only on a Lark", 39, 45, 6, 0, 0, 0, 0, L"Specific_LarkI", L"1 2"},
        {"not on a Kavik", 36, 45, 6, 0, 0, 0, 0, L"Specific_KavikC", L""},
        {"API by its command before revision 40", 36, 39, 0, 1, 0, 0, 0, L"Specific_KavikC", L"3"},
        {"API by the key from 40 on", 36, 40, 8, 0, 0, 0, 0, L"Specific_KavikC", L"3"},
        {"gas and discrete input", 36, 45, 0, 0, 1, 5, 5, L"Specific_KavikC", L"12 14"},
        {"discrete input on another channel", 52, 45, 0, 0, 0, 5, 0, L"Specific_FjordA", L"14"},
        {"a Tarn of revision 20", 21, 20, 0xFFF, 0, 1, 5, 5, L"Specific_Tarn", L"3"},
    };
    for (const auto& c : cases) {
        Device(c.type, c.revision);
        ASSERT_EQ(Identify(), 0u) << c.what;
        // Both variants of the command get the key, so a case needn't know which one its revision
        // reads. The leading dot is cut off because Field adds its own.
        for (const wchar_t* set : {L".C230_ReadFeatureKey", L".C230_ReadFeatureKey_GE5OR7"})
            Field(c.branch, CString(set).substr(1) + L".wFeatureKeyBits", c.key);
        Field(c.branch, L"C216_ReadAPIConfiguration.byEnableAPICalcs", c.api);
        Field(c.branch, L"C212_ReadGSVParameters.byEnableGSV", c.gas);
        Field(c.branch, L"C210_ReadOutputChannelSetup.byChanAssignCodeB", c.channelB);
        Field(c.branch, L"C210_ReadOutputChannelSetup.byChanAssignCodeC", c.channelC);
        ASSERT_EQ(session.GetTransmitter()->ReadDeviceData(), 0u) << c.what;
        EXPECT_EQ(Options(), c.options) << c.what;
    }
}

TEST_F(HartGroups, ATransmitterThatLacksACommandIsStillConnected) {
    Device(36, 45);
    ASSERT_EQ(Identify(), 0u);
    // One unreadable field of C210 must neither fail the whole read nor hide the key: 0x20 is bit
    // 5, so option 5 is still found.
    server->Set(L"COM1.Specific_KavikC.C210_ReadOutputChannelSetup.byChanAssignCodeA", {}, OPC_QUALITY_BAD);
    Field(L"Specific_KavikC", L"C230_ReadFeatureKey_GE5OR7.wFeatureKeyBits", 0x20);
    ASSERT_EQ(session.GetTransmitter()->ReadDeviceData(), 0u);
    EXPECT_EQ(Options(), L"5");
}

TEST_F(HartGroups, TheMonitorFollowsTheTransmitter) {
    Device(36, 45);
    ASSERT_EQ(Identify(), 0u);
    ASSERT_EQ(session.GetTransmitter()->ReadDeviceData(), 0u);
    const CString status = L"COM1.Common.C048_ReadAddlTransmitterStatus.byStatus00";
    const auto t = session.GetTransmitter();
    EXPECT_EQ(t->GetConnectionStatus(), 7) << "nothing has come yet";
    ASSERT_EQ(t->RefreshMonitorGroup(), 0u);
    EXPECT_EQ(t->GetConnectionStatus(), 1);
    EXPECT_EQ(t->GetFaultStatus(), 4);
    // Nothing else in the table changes between the two refreshes, so this word alone moves the
    // fault status from 4 to 5.
    server->Set(L"COM1.Specific_KavikC.C215_ReadAddlDiagnostic_GE5OR7.wStatusWord433", VARIANT(0x04));
    ASSERT_EQ(t->RefreshMonitorGroup(), 0u);
    EXPECT_EQ(t->GetFaultStatus(), 5);
    // The value is there, but its quality makes the refresh fail.
    server->Set(status, VARIANT(0x20), OPC_QUALITY_COMM_FAILURE);
    EXPECT_NE(t->RefreshMonitorGroup(), 0u);
}

TEST_F(HartGroups, BusyAnswersSwitchNoOptionOff) {
    Device(36, 45);
    ASSERT_EQ(Identify(), 0u);
    const CString key = L"COM1.Specific_KavikC.C230_ReadFeatureKey_GE5OR7.wFeatureKeyBits";
    server->Set(key, VARIANT(0x20));
    const auto t = session.GetTransmitter();
    ASSERT_EQ(t->ReadDeviceData(), 0u);
    // The key now reads 0 with uncertain quality. The refresh succeeds all the same, and the 0x20
    // read earlier has to survive it.
    server->Set(key, VARIANT(0), OPC_QUALITY_UNCERTAIN);
    EXPECT_EQ(t->RefreshMonitorGroup(), 0u);
    EXPECT_EQ(t->ReadFeatureKeyCode(), 0x20);
}

TEST_F(HartGroups, AVariableIsTakenOutOfThePolledOnes) {
    Device(36, 45);
    ASSERT_EQ(Identify(), 0u);
    const auto group = PreferencesGroup::CreateGroup();
    const CString read = L"COM1.Specific_KavikC.C193_ReadPollingInfo.",
                  write = L"COM1.Specific_KavikC.C192_WritePollingInfo.";
    server->Set(read + L"byPolledVarCode2", VARIANT(55));
    ASSERT_EQ(group->Start({}, true), 0u);
    // The second slot holds 55 in both rounds. With 53 in the first, that slot is written back
    // unchanged and only the second becomes 251; with 55 in the first, both become 251.
    for (const auto& [first, expected] : {std::pair(53, VARIANT(53)), {55, VARIANT(BYTE(251))}}) {
        server->Set(read + L"byPolledVarCode1", VARIANT(first));
        ASSERT_EQ(group->ReadAllItems(), 0u);
        // Drops what was logged so far, so that the count below covers UnpollVariable alone. It
        // must send both slots in a single write.
        server->TakeWrites();
        EXPECT_EQ(group->UnpollVariable(55), 0u);
        const auto writes = server->TakeWrites();
        ASSERT_EQ(writes.size(), 1u);
        EXPECT_EQ(writes[0].at(write + L"byPolledVarCode1"), expected);
        EXPECT_EQ(writes[0].at(write + L"byPolledVarCode2"), VARIANT(BYTE(251)));
    }
}
