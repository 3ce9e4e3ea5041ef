// What reads cost on the line, and what they bring when the transmitter lacks something.
#include "client/device/group/group.h"
#include "client/views/monitoring/processvars.h"
#include "tests/client/views/technician.h"
#include <set>

using Reading = Technician;

// Code 2 is Modbus for an illegal data address. The floats at 30247 and 30249 may share one
// request, so the refusal of the second must stay confined to kDensity.
TEST_F(Reading, ARegisterThatTheTransmitterLacksDoesNotKeepItsNeighbours) {
    static constexpr Register kFlow = "sfp30247_MassFlowRate", kDensity = "sfp30249_Density";
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, ModbusRtu));
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 2, .address = 30249});
    struct Group : QorGroup {
        Group() : QorGroup({L"TEST", false}) {
            bind(kDensity);
            bind(kFlow);
        }
    } group;
    // The start still succeeds: a register that the transmitter lacks counts as a bad item, not as
    // a failed group.
    EXPECT_EQ(group.Start({}, true), 0u);
    EXPECT_TRUE(group.FindItem(kFlow)->HasGoodValue());
    EXPECT_FALSE(group.FindItem(kDensity)->HasGoodValue());

    transmitter->Hold(0, 77);
    EXPECT_TRUE(Wait([&] { return See().text(ProcessVarsDialog::MassFlow) == L"77.00000"; })) << "by subscription";

    // The address that code 2 left as merely bad now makes the whole read return an error.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .address = 30249});
    EXPECT_NE(group.ReadActiveItems(), 0u) << "busy isn't lacking";
}

TEST_F(Reading, OverHartTheScreenGoesFirstWithOneExchangeAStep) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = 42, .revision = 45}, HartRs485));
    std::set<std::vector<std::uint8_t>> steps;  // until one comes again, or the status is read
    ASSERT_TRUE(Wait([&] {
        // Codes kept from an earlier attempt would pass for repeats. With data A, B, C, D, A the
        // fifth insert fails, which ends the count at 4.
        steps.clear();
        for (const ReceivedRequest& request : transmitter->requests())
            if (request.command == 33 ? !steps.insert(request.data).second : !steps.empty()) return true;
        return false;
    }));
    EXPECT_EQ(steps.size(), 4u) << "mass, volume, gas and the others";
}
