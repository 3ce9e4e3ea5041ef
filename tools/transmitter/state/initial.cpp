/*
 * Gives a starting number or text by looking up the exact name in a fixed table and, when it isn't
 * listed, deriving one from the name itself. Such numbers come from a hash whose range depends on
 * the prefix, such texts from the name without its ending. Nothing is stored between calls, so a
 * name gets the same answer each time and in each run.
 */
#include "tools/transmitter/state/initial.h"
#include <cstdint>

namespace {
constexpr struct {
    std::string_view name;
    double value;
} kNumbers[] = {
    {"byDevTypeCodeExp", 254},
    {"byMfgIDCode", 60},
    {"byNumberOfPreambles", 5},
    {"byRevLevelUnivCmdDoc", 5},
    {"byRevLevelXmtrSpecificDoc", 1},
    {"byHardwareRevLevel", 8},
    {"byDateDay", 1},
    {"byDateMonth", 6},
    {"byDateYear", 110},
    {"byPVCode", 0},
    {"bySVCode", 3},
    {"byTVCode", 1},
    {"byQVCode", 5},
    {"byWriteProtectCode", 0},
    {"byCommandNumber", 3},
    {"wFeatureKeyBits", 0x878},  // API, enhanced density, batcher, standard curves, verification
    {"wCoreProcessorDeviceType", 50},
    {"wCoreProcessorSoftwareRev", 330},
    {"byChanAssignCodeA", 0},
    {"byChanAssignCodeB", 1},
    {"byChanAssignCodeC", 2},
    {"byBaseMassFlowUnitsCode", 60},
    {"byBaseMassTimeUnitsCode", 51},
    {"byBaseVolumeFlowUnitsCode", 41},
    {"byBaseVolumeTimeUnitsCode", 51},
    {"byModbusSlaveAddress", 1},
    {"sfpPVUpperRangeValue", 500},
    {"sfpPVLowerRangeValue", -100},
    {"sfpAnalogOutUpperRangeValue", 500},
    {"sfpAnalogOutLowerRangeValue", -100},
    {"sfpUpperSensorLimit", 1000},
    {"sfpLowerSensorLimit", -1000},
    {"sfpDensityHighLimit", 5},
    {"sfpDensityLowLimit", 0},
    {"sfpDampingValue", 0.8},
    {"sfpLowFlowCutoff", 0.5},
    {"sfpMassRateFlowFactor", 1},
    {"sfpVolumeRateFlowFactor", 1},
    {"sfpDensityFactor", 1},
    {"sfpStaticTemp", 22},
    {"sfpStaticPressValue", 43.5},
    // registers, by the text after their number
    {"FeatureKeyCode", 0x878},
    {"FloatingPointByteOrderCode", 0},
    {"CoreProcessorDeviceType", 50},
    {"CoreProcessorSoftwareRevision", 330},
    {"StdOrSpclMassFlowRateUnitCode", 70},
    {"StdOrSpclVolumeFlowRateUnitCode", 24},
    {"DensityUnitCode", 91},
    {"TemperatureUnitCode", 32},
    {"PressureUnitCode", 6},
    {"PrimaryMAOVariableCode", 0},
    {"SecondaryVariableCodeHART", 3},
    {"FreqPulseOutputVariableCode", 0},
    {"QuaternaryVariableCodeHART", 5},
    {"OutputChannelATypeAssignment", 0},
    {"OutputChannelBTypeAssignment", 1},
    {"OutputChannelCTypeAssignment", 2},
    {"HighDensityLimit", 5},
    {"LowDensityLimit", 0},
    {"MassRateFactor", 1},
    {"VolumeRateFactor", 1},
    {"DensityFactor", 1},
    {"PrimaryVariableAt20mA", 500},
    {"PrimaryVariableAt4mA", -100},
};
constexpr struct {
    std::string_view name, text;
} kTexts[] = {
    {"strMessage_Pck32", "SIMULATED TRANSMITTER"},
    {"strDescriptor_Pck16", "TEST BENCH"},
    {"strSensorFlowCalNumber_Str10", "1000.04.75"},
    {"strSensorDensityCalNumber_Str14", "12500142864.44"},
    {"strSensorTempCalFactor_Str14", "1.00000T0000.0"},
    {"Description_Str16", "TEST BENCH"},
    {"UserMessage_Str32", "SIMULATED TRANSMITTER"},
    {"FlowCalFactor_Str10", "1000.04.75"},
    {"TemperatureCalSlopeAndOffset_Str16", "1.00000T0000.0"},
    {"MassTotalLabel_Str22", "Mass Total"},
    {"MassInventoryLabel_Str22", "Mass Inventory"},
    {"VolumeTotalLabel_Str22", "Volume Total"},
    {"VolumeInventoryLabel_Str22", "Volume Inventory"},
    {"FrequencyInputTotalLabel_Str22", "Input Total"},
    {"FrequencyInputInventoryLabel_Str22", "Input Inventory"},
};
}  // namespace

// The prefix counts just for a name that isn't listed, and it is compared whole: "by" or "b" gets
// 0.
double InitialNumber(std::string_view prefix, std::string_view name) {
    for (const auto& n : kNumbers)
        if (n.name == name) return n.value;
    // FNV-1a over the bytes of the name, where the 32-bit product is meant to wrap. Unlike
    // `std::hash`, it gives a name the same number with any standard library. The cast keeps
    // characters above 127 from being sign-extended.
    std::uint32_t hash = 2166136261u;
    for (const char c : name) hash = (hash ^ std::uint8_t(c)) * 16777619u;
    // The remainder 0 to 7999 becomes 1 to 8.999 in steps of 0.001, so 2500 gives 3.5. Zero can't
    // come out, but two names may still share a value.
    if (prefix == "sfp") return 1 + hash % 8000 / 1000.0;
    if (prefix == "w" || prefix == "dw") return 1 + hash % 900;
    return 0;  // codes, bits and switches
}
std::string_view InitialText(std::string_view name) {
    for (const auto& t : kTexts)
        if (t.name == name) return t.text;
    // Cuts at the last underscore; without one, npos leaves the whole name. The result then points
    // into the caller's string and must not outlive it.
    return name.substr(0, name.rfind('_'));
}
// Cuts at the first underscore without checking that a number stands before it:
// "Description_Str16" gives "Str16".
std::string_view MeaningOf(std::string_view name) {
    const std::size_t underscore = name.find('_');
    return underscore == name.npos ? name : name.substr(underscore + 1);
}
