/*
 * Runs against a simulated transmitter and checks the value groups behind the monitoring screens.
 * One table-driven test builds a group per kind of model over each line it can use, then asks it
 * for controls left disabled and starts it. The other tests write registers into the transmitter
 * first and then read them back through the client: display variables over HART, one bit of a
 * status word and the names of totalizers over Modbus.
 */
#include "client/views/monitoring/apiprocessvars.h"
#include "client/views/monitoring/diagnostics.h"
#include "client/views/monitoring/ppivars.h"
#include "client/views/monitoring/processvars.h"
#include "tests/client/connectedtest.h"
#include "tests/client/views/technician.h"

namespace {
// Gives each factory the one signature that the table's function pointer can hold, with the base
// class as the result.
template <class Group>
std::unique_ptr<QorGroup> Make() {
    return Group::CreateGroup();
}
using LiveValues = ConnectedTest;
}  // namespace

/// A field or register that the client database doesn't know of would leave its control grey.
TEST_F(LiveValues, EveryValueHasItsItem) {
    const struct {
        const char* name;
        std::unique_ptr<QorGroup> (*make)();
        int type;
    } kinds[] = {
        {"Veyra", Make<ProcessVarsVeyraGroup>, 41},   {"Tarn", Make<ProcessVarsTarnGroup>, 21},
        {"Sorn", Make<ProcessVarsSornGroup>, 30},     {"Wend", Make<ProcessVarsWendGroup>, 7},
        {"Moss", Make<ProcessVarsMossGroup>, 65},     {"diagnostics", Make<DiagnosticInfoGroup>, 41},
        {"petroleum", Make<ApiProcessVarsGroup>, 41}, {"display", Make<PpiVarsScreen5PikeGroup>, 65},
    };
    for (const bool hart : {false, true})
        for (const auto& kind : kinds) {
            // These two types are skipped in the Modbus round, so the eight kinds make 6 rounds
            // over Modbus and 8 over HART.
            const bool speaksHartOnly = kind.type == 30 || kind.type == 7;
            if (speaksHartOnly && !hart) continue;
            SCOPED_TRACE(std::string(kind.name) + (hart ? " HART" : " Modbus"));
            const int revision = kind.type == 21 ? 37 : 65;
            Connect(kind.type, revision, hart);
            ASSERT_EQ(session.GetClientDatabase()->Open(kind.type, revision), 0u);
            const auto group = kind.make();
            ASSERT_TRUE(group);
            EXPECT_EQ(group->GetDisabledControls(), std::vector<int>());
            EXPECT_EQ(group->Start({}, true), 0u);
        }
}

TEST_F(Technician, OverHartADisplayScreenShowsItsOwnFourVariables) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = 65, .revision = 65}, HartRs485));
    // Register 41120 belongs to place 4, so the second screen's places 5 to 8 hold 1, 3, 5 and 2.
    // The neighbours 0 and 6 would show up if the group were off by one.
    const int variables[] = {0, 1, 3, 5, 2, 6};  // 4 to 9
    for (int i = 0; i < 6; ++i) transmitter->Set("wnc" + std::to_string(41120 + i), variables[i]);
    const auto group = PpiVarsScreen2PikeGroup::CreateGroup();
    ASSERT_EQ(group->Start({}, false), 0u);
    ASSERT_EQ(group->ReadSpecialData(), 0u);
    for (int i = 1; i <= 4; ++i) EXPECT_EQ(group->GetDisplayVariableCode(4 + i), variables[i]);
}

TEST_F(Technician, ABitIsItsOwnItemAndEveryTotalCanHaveAName) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = 65, .revision = 65}, ModbusRtu));
    // Bit 5 alone is set, then every bit but that one, so reading the whole word or a neighbouring
    // bit fails in one of the two rounds.
    for (const int word : {0x0020, 0xFFDF}) {
        transmitter->Set("wbf30422", word);
        VARIANT bit;
        ASSERT_EQ(GetProxyServer().ReadItem(QorGroup::IdOf("wbf30422_5"), bit), 0u);
        EXPECT_EQ(bit, VARIANT(word == 0x0020));
    }
    transmitter->Set("str3xxxx_EDNetMassTotalLabel_Str22", "Sugar");
    const auto t = app.GetTransmitter();
    t->LoadTotalizerLabels();
    EXPECT_EQ(t->GetTotalizerLabels().size(), 7u);
    EXPECT_EQ(t->GetTotalizerLabels().at(27), L"Sugar");
    EXPECT_EQ(t->GetTotalizerLabels().at(92), L"Input Total");
}
