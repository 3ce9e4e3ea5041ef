// The transmitter behind its line, asked without one.
#include "catalogue/registernumbers.h"
#include "tools/transmitter/device.h"
#include <gtest/gtest.h>
#include <stdexcept>

namespace {
using namespace std::chrono_literals;
using namespace simulated;
using Names = std::vector<std::string>;
constexpr int kSilent = -1;

// Hands requests to the device directly, field by field, and keeps the data of the latest answer.
// The order of the members matters: state and memory refer into device, and start has to be taken
// from a memory that is already bound. With moving and clockRuns off, two readings can be compared
// exactly.
struct Bench {
    explicit Bench(int type = DeviceType::Kavikc, int revision = 50)
        : device({.type = type, .revision = revision, .moving = false, .clockRuns = false}) {}

    /// The response code.
    int Hart(int command, const Bytes& request = {}) {
        const Bytes address{60, std::uint8_t(state.settings.type), 0x12, 0x34, 0x56};
        const auto reply = device.Answer({Protocol::Hart, address, command, request, 1200});
        if (!reply) return kSilent;
        // Five preambles, a delimiter, five address bytes, the command and the byte count fill 0
        // to 12. The response code is at 13, the device status at 14, and the last byte is the
        // check. After silence data still holds the previous answer.
        data.assign(reply->bytes.begin() + 15, reply->bytes.end() - 1);
        return reply->bytes[13];
    }
    /// The exception.
    int Modbus(std::uint8_t function, int address, int value) {
        Bytes request{function};
        // On the wire addresses count from 0 and the leading digit is dropped: 40039 with value 74
        // gives 00 26 00 4A after the function byte. For a read the value is the number of
        // registers.
        Append(request, BytesOf(std::uint32_t((address % 10000 - 1) << 16 | value), 4));
        const auto reply = device.Answer({Protocol::Rtu, {slave}, function, request, speed});
        if (!reply) return kSilent;
        data.assign(reply->bytes.begin() + 3, reply->bytes.end() - 2);
        return reply->bytes[1] & 0x80 ? reply->bytes[2] : 0;
    }
    int Write(int address, int value) { return Modbus(6, address, value); }
    int Read(int address) {
        // The leading digit picks the function: 40039 / 10000 is 4 and gives 3, holding registers;
        // 30045 gives 4, input registers. An exception also ends up as kSilent.
        return Modbus(std::uint8_t(7 - address / 10000), address, 1) ? kSilent : int(WholeOf(data));
    }
    int Coil(std::string_view name, bool on = true) { return Modbus(5, SimulatedFacts(name).number, on ? 0xFF00 : 0); }
    Names Changed() { return NamesOf(Difference(start, memory.TakeSnapshot())); }

    Device device;
    State& state = device.Now();
    Memory& memory = state.memory;
    const Snapshot start = memory.TakeSnapshot();
    Bytes data;
    std::uint8_t slave = 1;
    int speed = 9600;
};
Bytes Text(std::string_view text) { return {text.begin(), text.end()}; }
}  // namespace

TEST(SimulatedProcess, TwoBehavioursMayReplaceOneVariable) {
    Bench b;
    std::optional<double> first;
    // The behaviour added first wins while it has a value; as long as it returns none, the next
    // one is asked. The lambda refers to first, so the later assignment takes effect.
    b.state.variables.Replace(Variable::Pressure, [&] { return first; });
    b.state.variables.Replace(Variable::Pressure, [] { return 7; });
    EXPECT_EQ(b.state.variables.Value(Variable::Pressure), 7);
    first = 5;
    EXPECT_EQ(b.state.variables.Value(Variable::Pressure), 5);
}

TEST(SimulatedProcess, FollowsTheWaveFormsWhileTheSensorIsSimulated) {
    Bench b;
    const double measured = b.memory.Number("sfp30247_MassFlowRate");
    b.memory.Set("wnc43171_MassFlowWaveformCode", 1);
    b.memory.Set("sfp43175_SimModeFixedValue_MassFlow", 7);
    b.memory.Set("wnc43173_DensityWaveformCode", 2);
    b.memory.Set("sfp43193_MinSineTriWaveAmp_Density", 1);
    b.memory.Set("sfp43195_MaxSineTriWaveAmp_Density", 2);
    b.memory.Set("sfp43197_SineTriWavePeriod_Density", 10);
    b.memory.Set("wnc43172_LineTempWaveformCode", 3);
    b.memory.Set("sfp43185_MinSineTriWaveAmp_LineTemp", 20);
    b.memory.Set("sfp43187_MaxSineTriWaveAmp_LineTemp", 60);
    b.memory.Set("sfp43189_SineTriWavePeriod_LineTemp", 48);
    ASSERT_EQ(b.Coil("b00255_EnableSimulationMode"), 0);
    b.state.seconds = 8;
    EXPECT_EQ(b.memory.Number("sfp30247_MassFlowRate"), 7);
    // A triangle from 1 to 2 in 10 s: at 8 s it is three fifths of the way down again, hence 2 -
    // 0.6.
    EXPECT_NEAR(b.memory.Number("sfp30249_Density"), 1.4, 1e-4);
    // A sine that starts at its minimum: 8 s of 48 are 60 degrees, so 40 - 20 * cos 60 = 30.
    EXPECT_NEAR(b.memory.Number("sfp30251_Temperature"), 30, 1e-4);
    ASSERT_EQ(b.Coil("b00255_EnableSimulationMode", false), 0);
    EXPECT_EQ(b.memory.Number("sfp30247_MassFlowRate"), measured);
}

TEST(SimulatedState, WhatHartCanSetStandsInARegister) {
    const std::set<std::string> hartOnly = {"byEnableTBR", "sfpTBRThreshold", "wTBRTimeout",
                                            "wTBRLastMeasValSamplePosition", "sfpStdDeviationLimit"};
    for (const Model& model : kModels) {
        Bench b(model.type, 70);
        eachCommand([&](std::span<const HartRow> forms) {
            const HartRow* form = formOf(forms, b.state.model);
            if (!form || form->name.find("_Write") == form->name.npos || form->number() == 163) return;
            const int number = form->number();
            const bool needsOne = number == 148 || number == 151 || number == 201 || number == 202 || number == 55;
            // The bytes of a request are all alike, so an index, a unit and a value get the same
            // number. Five commands are filled with ones, the others with twos.
            const Bytes request(std::size_t(sizeOf(form->request, model.type)), needsOne ? 1 : 2);
            EXPECT_EQ(b.Hart(number, request), 0) << model.name << " " << form->name;
        });
        // An element of an array is looked up without its index, so the part from the bracket on
        // is cut off. Whatever Hart changed must be a register or one of the listed exceptions.
        for (const std::string& name : b.Changed())
            EXPECT_TRUE(b.memory.registers().Find(name.substr(0, name.find('['))) || hartOnly.contains(name) ||
                        name.ends_with("=1 byDiscreteInputFunction"))
                << model.name << " " << name;
    }
}

TEST(SimulatedState, ARequestOfAnotherFormIsRefused) {
    constexpr int kTooFew = 5, kTooMany = 6;
    Bench early(DeviceType::Kavikc, 25), late(DeviceType::Kavikc, 30);
    // Round brackets make 13 and 19 bytes of value 0, the sizes of the two forms. Revision 25
    // takes the short form and 30 the long one, and each refuses the other's.
    const Bytes four(13), seven(19);  // fields of command 204
    EXPECT_EQ(early.Hart(204, four), 0);
    EXPECT_EQ(early.Hart(204, seven), kTooMany);
    EXPECT_EQ(late.Hart(204, four), kTooFew);
    EXPECT_EQ(late.Hart(204, seven), 0);
    EXPECT_EQ(early.Hart(0, four), 0);
}

TEST(SimulatedState, AHartCommandChangesItsOwnRegistersInTheirForm) {
    using namespace DeviceType;
    // Each row starts from a fresh device and lists everything that may change. The same request
    // can act differently by model: 0.5 sent with 169 is stored as 500 by Kavikc and as 0.5 by
    // Tarn. In 154 the text divides into 12500, 99999 and .500, of which the first makes no
    // change.
    const struct {
        int type, command;
        Bytes request;
        SettingChanges changes;
    } cases[] = {
        {Kavikc, 169, BytesOfFloat(0.5), {{"sfp40227_FreqOutputMaxPulseWidth", "250", "500"}}},
        {Tarn, 169, BytesOfFloat(0.5), {{"sfp40227_FreqOutputMaxPulseWidth", "0.25", "0.5"}}},
        {Kavikc, 207, {2, 3}, {{"ns40366_DSPBasicCalcUpdateRate", "20", "100"}}},
        {Sorn,
         154,
         Text("1250099999.500"),
         {{"sfp40161_DensityCalConstant2", "14286", "99999"},
          {"sfp40163_DensityTemperatureCoefficient", "4.44", "0.5"}}},
        {Kavikc, 196, {1, 0, 0x40, 0, 0, 0}, {{"sfp40195_MassFlowCutoffForDigitalOutputs", "0.5", "2"}}},
        {Ulme, 196, {2, 0, 0x40, 0, 0, 0}, {{"sfp40195_MassFlowCutoffForDigitalOutputs", "0.5", "2"}}},
        {Kavikc, 53, {53, 7}, {{"wnc40044_PressureUnitCode", "6", "7"}}},
        {Pike, 151, {6, 9}, {{"wnc41319_DIAResetEDRefCorrectedVolumeTotal", "1", "9"}}},
        {Fjorda, 151, {6, 9}, {{"wnc41323_DIAStartStopAllTotalization", "1", "9"}}},
        {Pike, 182, {45, 0}, {{"wnc41238_AlarmSeverityCode[45]", "1", "0"}}},
        {Pike, 237, {3, 7}, {{"wnc40615_ProcessComparatorXVarCode[3]", "5", "7"}}},
        {Pike,
         227,
         {3},
         {{"sfp41289_DiscreteBatchCurrentTarget", "5000", "8000"},
          {"w41252_DiscreteBatchCurrentPresetNumber", "0", "3"}}},
        {Kavikc, 109, {1}, {{"b00083_EnableHARTBurstMode", "0", "1"}}},
        {Kavikc, 146, {2}, {}},
    };
    for (const auto& c : cases) {
        Bench b(c.type);
        EXPECT_EQ(b.Hart(c.command, c.request), 0);
        EXPECT_EQ(Difference(b.start, b.memory.TakeSnapshot()), c.changes) << c.type << " " << c.command;
    }
}

TEST(SimulatedState, WhatModbusWritesShowsOverHart) {
    Bench b;
    // 41367 chooses the index that 41368 then writes to, and choosing does not count as a change.
    // 3079 is 12 * 256 + 7, the month and year that command 13 returns below.
    b.Write(41367, 3), b.Write(41368, 0), b.Write(40051, 3079);
    EXPECT_EQ(b.Changed(), (Names{"w40051_DateMonthYear", "w41368_ProcessVariableDigitsForIndex[3]"}));
    b.Hart(142, {3});
    EXPECT_EQ(b.data, (Bytes{3, 0}));
    b.Hart(13);
    EXPECT_EQ(Bytes(b.data.end() - 3, b.data.end()), (Bytes{1, 12, 7}));
    b.Coil("b00072_EnableAPI2540", false);
    b.Hart(230);
    EXPECT_EQ(b.data[1], 0x70) << "the options word follows its coil";
    b.Write(45000, 0x08);
    // Both coils are 0 or 1, so a difference of 1 means that the first is on and the second off.
    EXPECT_EQ(b.memory.Whole("b00072_EnableAPI2540") - b.memory.Whole("b00073_EnableEnhancedDensity"), 1);
    EXPECT_EQ(b.Modbus(3, 48000, 1), 2) << "no such register";

    Bench wend(DeviceType::Wend);
    wend.Hart(153);
    EXPECT_EQ(wend.data, Text("12500142864.44"));
}

TEST(SimulatedState, ScramblingChangesNearlyAllAndTheFactoryBringsItBack) {
    Bench b;
    for (const bool hart : {true, false}) {
        b.memory.Scramble();
        // Fewer than 50 settings may keep their value. The second round needs the first to have
        // restored everything, since both compare with the same start.
        EXPECT_GT(b.Changed().size() + 50, b.start.settings.size());
        EXPECT_EQ(b.memory.Text("str40068_Tag_Str8"), "FT-101");
        EXPECT_EQ(hart ? b.Hart(194, {4}) : b.Coil("b00247_RestoreFactoryConfiguration"), 0);
        EXPECT_EQ(b.Changed(), Names());
    }
}

TEST(SimulatedPort, ConfirmsAChangeTheOldWayAndThenHearsOnlyTheNew) {
    Bench b;
    EXPECT_EQ(b.Write(40313, 7), 0);
    // The write was confirmed from address 1, where the device no longer answers. Speed and form
    // go the same way below: each change is acknowledged as the request came and counts from the
    // next one.
    EXPECT_EQ(b.Read(40313), kSilent);
    b.slave = 7;
    EXPECT_EQ(b.Write(41133, 4), 0);
    EXPECT_EQ(b.Read(40313), kSilent);
    b.speed = 19200;
    EXPECT_EQ(b.Write(41132, 3), 0);
    EXPECT_EQ(b.Read(40313), kSilent) << "it speaks ASCII now";
    EXPECT_EQ(b.Hart(0), 0) << "the loop is another line";
    b.slave = 111, b.speed = 38400;
    EXPECT_EQ(b.Read(40313), 7) << "so is the service port";
}

TEST(SimulatedEvents, TheLaterGenerationComparesBothKinds) {
    Bench b;
    b.state.variables.Hold(Variable::MassFlow, 425);
    b.device.Now(1s);
    EXPECT_EQ(b.memory.Whole("wbf30421") & 0x60, 0x40) << "A108, and no A109";
    EXPECT_EQ(b.memory.Whole("byStatus19") & 0x1F, 0x01) << "discrete event 1";
}

TEST(SimulatedTotals, CountStandAndAreResetOneByOne) {
    Bench b;
    const auto value = [&](int variable) { return float(b.state.variables.Value(variable)); };
    b.Write(40039, 74);  // kg/min
    b.state.variables.Hold(Variable::MassFlow, 30);
    b.device.Now(60s);
    EXPECT_FLOAT_EQ(value(Variable::MassTotal), 30);
    EXPECT_EQ(b.Read(30045), 61);
    b.Coil("b0xxxx_RunTotalizers", false);
    b.device.Now(60s);
    b.Hart(146, {1});
    b.device.Now(60s);
    // Only two of the three minutes count: the coil stopped the totals for the second, and Hart
    // 146 with 1 started them again.
    EXPECT_FLOAT_EQ(value(Variable::MassTotal), 60);
    b.Coil("b0xxxx_ResetMassTotal");
    b.Hart(146, {14});
    EXPECT_EQ(value(Variable::MassTotal) + value(Variable::VolumeInventory), 0);
    EXPECT_FLOAT_EQ(value(Variable::MassInventory), 60);
    EXPECT_FLOAT_EQ(value(Variable::VolumeTotal), 30.06f);
    EXPECT_EQ(b.Changed(), Names{"wnc40039_StdOrSpclMassFlowRateUnitCode"});
}

TEST(SimulatedAlarms, ShowOverBothProtocolsAndWaitToBeAcknowledged) {
    Bench b;
    b.Hart(48);
    EXPECT_EQ(b.data, Bytes(25));
    b.device.Tell("alarm A027");
    b.Hart(48);
    EXPECT_EQ(b.data[4], 0x01);
    EXPECT_EQ(b.Read(30424), 0x40);
    b.Write(41237, 27);
    // It is 3 while the alarm is active and not acknowledged; clearing takes away 1, and writing 0
    // takes away the remaining 2.
    EXPECT_EQ(b.Read(41239), 3);
    b.device.Tell("clear 27");
    EXPECT_EQ(b.Read(30424), 0);
    EXPECT_EQ(b.Read(41239), 2);
    b.Write(41239, 0);
    EXPECT_EQ(b.Read(41239), 0);
    b.Hart(109, {1});
    b.Hart(43);
    EXPECT_EQ(b.Read(30421), 0x4001) << "zeroing, in burst mode";
    b.device.Now(30s);
    EXPECT_EQ(b.Read(30421), 0x0001);
    for (const char* wrong : {"alarm soon", "alarm A999", "alarm A50", "alarm 0"})
        EXPECT_THROW(b.device.Tell(wrong), std::invalid_argument) << wrong;
}

TEST(SimulatedFaults, AimAtWrites) {
    Bench b;
    b.device.refusesWrites = true;
    EXPECT_EQ(b.Write(40017, 1), 4);
    EXPECT_EQ(b.Hart(134, {1, 0}), 7);
    EXPECT_EQ(b.Write(41263, 1) + b.Hart(195, {1}), 0) << "choosing is no change";
    EXPECT_EQ(b.Changed(), Names());
    b.device.refusesWrites = false;
    b.device.misbehaviour = *ParseMisbehaviour("busy writes after 1 times 1");
    // Only writes are counted: the first passes, 13 is a read and is left alone, the next write
    // gets 32, and times 1 lets the last one through. Braces fix the order of the calls from left
    // to right.
    EXPECT_EQ((std::vector{b.Hart(134, {1, 0}), b.Hart(13), b.Hart(134, {0, 0}), b.Hart(134, {3, 0})}),
              (std::vector{0, 0, 32, 0}));
    EXPECT_EQ(b.device.received.size(), 8u);
    EXPECT_EQ(b.device.received[0].first, 40017);
}

TEST(SimulatedCapture, GoesThroughItsStates) {
    Bench b;
    const auto sample = [&](int number, int slot) {
        // 42834 picks the sample, and each slot is a float over two registers: slot 1 is at 32845.
        b.Write(42834, number);
        return b.memory.Number("sfp" + std::to_string(32843 + 2 * slot));
    };
    EXPECT_EQ(b.Read(42801), 2) << "trigger 0 comes filled";
    EXPECT_EQ(sample(0, 0), 250);
    EXPECT_LT(sample(30, 1), 0.8);
    EXPECT_EQ(b.Write(42807, 5), 3) << "and can't be changed";

    // From here trigger 3 is set up. It stands at 0 until 42807 is brought down from 30000 to 10,
    // is at 1 after 20 s, goes to 4 with the alarm and ends at 3.
    b.Write(42800, 3);
    for (const auto& [address, value] :
         {std::pair{42803, 2}, {42816, 3}, {42802, 0}, {42831, 1}, {42832, 2}, {42807, 30000}})
        ASSERT_EQ(b.Write(address, value), 0) << address;
    EXPECT_EQ(b.Read(42801), 0) << "no memory";
    b.Write(42807, 10);
    b.device.Now(20s);
    EXPECT_EQ(b.Read(42801), 1);
    b.device.Tell("alarm 3");
    b.device.Now(2s);
    EXPECT_EQ(b.Read(42801), 4);
    b.device.Tell("clear 3");
    b.device.Now(5s);
    EXPECT_EQ(b.Read(42801), 3);
    EXPECT_NEAR(sample(9, 1) - sample(0, 1), 9 * 250, 50) << "the mass total of nine seconds";
    EXPECT_EQ(sample(9, 0), 0);
}

TEST(SimulatedUnits, TheNumbersStayOrAreConverted) {
    // With units convert the stored numbers are recalculated: 0.2 g/cm3 becomes 200 kg/m3, and 600
    // g/s times 3.6 becomes 2160 kg/h. With units keep the numbers stand and are read in the new
    // unit.
    for (const bool converts : {false, true}) {
        Bench b;
        b.device.Tell(converts ? "units convert" : "units keep");
        b.memory.Set("sfp40149_LowDensityCutoff", 0.2);
        b.memory.Set("sfp40209_PrimaryVariableAt20mA", 600);
        EXPECT_EQ(b.Write(40040, 92), 0);   // g/cm3 to kg/m3
        EXPECT_EQ(b.Hart(53, {0, 75}), 0);  // g/s to kg/h
        b.device.Now();
        EXPECT_NEAR(b.memory.Number("sfp40149_LowDensityCutoff"), converts ? 200 : 0.2, 1e-4);
        EXPECT_NEAR(b.memory.Number("sfp40209_PrimaryVariableAt20mA"), converts ? 2160 : 600, 1e-2);
    }
}

TEST(SimulatedUnits, AHartValueInAnotherUnitIsNoted) {
    Bench b;
    const Bytes setpoint = BytesOfFloat(600);
    const auto write = [&](std::uint8_t unit) {
        Bytes request{0, 1, unit};
        Append(request, setpoint);
        EXPECT_EQ(b.Hart(201, request), 0);
        return b.device.Now().strangeUnits;
    };
    b.memory.Set("wnc40137_Event1VariableAssignment", Variable::MassFlow);
    EXPECT_EQ(write(70), Names());
    // The write is accepted all the same; the device only notes that 75 is not the unit in use,
    // 70.
    EXPECT_EQ(write(75), Names{"byEventNumberCode=0 byEventSetpointUnitsCode 75, not 70"});
}
