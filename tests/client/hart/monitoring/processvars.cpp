/*
 * Checks which variable codes the groups behind the process variable screens send with command 33.
 * Each test connects for a type and revision, creates and starts a group, and lets ReadSpecialData
 * run against the test server. TakeRequests then turns the writes that the server has recorded
 * into lists of codes, so requests are compared in their order as well as their content. Start has
 * to come before ReadSpecialData, and taking the writes also clears them for the next check.
 */
#include "client/views/monitoring/ppivars.h"
#include "client/views/monitoring/processvars.h"
#include "tests/client/connectedtest.h"

namespace {
struct HartProcessVars : ConnectedTest {
    void Open(int type, int revision) {
        Connect(type, revision, true);
        ASSERT_EQ(session.GetClientDatabase()->Open(type, revision), 0u);
    }
    static std::unique_ptr<QorGroup> Create(int type) {
        if (type == 7) return ProcessVarsWendGroup::CreateGroup();
        if (type == 21 || type == 33) return ProcessVarsTarnGroup::CreateGroup();
        return ProcessVarsVeyraGroup::CreateGroup();
    }
    /// The variables that command 33 was sent with.
    std::vector<std::vector<int>> TakeRequests() {
        std::vector<std::vector<int>> requests;
        for (const auto& written : server->TakeWrites()) {
            // A batch of writes without a C033_ item still gets its list, which stays empty. The
            // Pike screen's four empty lists before {5, 5, 5, 5} come from this.
            requests.emplace_back();
            for (const auto& [id, code] : written)
                if (id.find(L"C033_") != id.npos) requests.back().push_back(int(code.lVal));
        }
        return requests;
    }
};
using Requests = std::vector<std::vector<int>>;
const std::vector<int> kMass{0, 2, 4, 4}, kVolume{5, 6, 7, 7}, kGas{62, 63, 64, 64};
}  // namespace

TEST_F(HartProcessVars, EachModelIsAskedForWhatItMeasures) {
    const struct {
        // The type picks the group in Create, and type and revision together decide the codes:
        // type 41 ends with {3, 1, 3, 3} at 10, with {3, 1, 53, 3} at 33, and adds kGas at 45.
        int type, revision;
        Requests expected;
    } cases[] = {
        {21, 37, {kMass, kVolume, {3, 1, 9, 8}}},   {21, 38, {kMass, kVolume, {3, 1, 9, 9}}},
        {33, 36, {kMass, kVolume, {3, 1, 53, 8}}},  {41, 10, {kMass, kVolume, {3, 1, 3, 3}}},
        {41, 33, {kMass, kVolume, {3, 1, 53, 3}}},  {41, 45, {kMass, kVolume, {3, 1, 53, 55}, kGas}},
        {40, 33, {kMass, kVolume, {3, 1, 53, 55}}}, {7, 10, {{0, 1, 2, 3}}},
    };
    for (const auto& c : cases) {
        Open(c.type, c.revision);
        const std::unique_ptr<QorGroup> group = Create(c.type);
        ASSERT_EQ(group->Start({}, true), 0u);
        EXPECT_TRUE(server->TakeReads().empty()) << "a read before the first request brings anything";
        EXPECT_EQ(group->ReadSpecialData(), 0u);
        EXPECT_EQ(TakeRequests(), c.expected) << c.type << " " << c.revision;
        EXPECT_TRUE(server->GetActiveItems(L"PROCESS_VARS").empty());
        server->TakeReads();
    }
}

TEST_F(HartProcessVars, TheDisplayDecidesWhatItsScreenReads) {
    Open(65, 45);
    server->Set(L"COM1.Specific_Pike.C233_ReadProcessMonitorSetup.byProcessVariableCode", VARIANT(BYTE(5)));
    server->Set(L"COM1.Common.C033_ReadTransmitterVars.byVarCode1", VARIANT(BYTE(5)));
    const auto group = PpiVarsScreen2PikeGroup::CreateGroup();
    ASSERT_EQ(group->Start({}, true), 0u);
    EXPECT_EQ(group->ReadSpecialData(), 0u);
    EXPECT_EQ(TakeRequests(), (Requests{{}, {}, {}, {}, {5, 5, 5, 5}}));
    EXPECT_EQ(group->GetDisplayVariableCode(6), 5);
    EXPECT_EQ(group->GetDisplayVariableCode(1), -1) << "on another screen";
    // TakeRequests has already taken the earlier writes, so the check below sees only what a
    // hidden group sends.
    group->SetShown(false);
    EXPECT_EQ(group->ReadSpecialData(), QOR_S_READ_SUSPENDED);
    EXPECT_TRUE(server->TakeWrites().empty());
}
