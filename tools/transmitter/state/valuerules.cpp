/*
 * Finds the rule for a register by the text behind its number: a list of values, a role and a
 * family flag. `RuleFor` searches a short list that belongs to the model and then the long one for
 * all models, and the first rule that fits ends the search. Texts have their own table, searched
 * by `StartText` by the whole name. The tables are constant and live until the program ends, so
 * the pointers and views handed out stay valid.
 */
#include "tools/transmitter/state/valuerules.h"
#include "catalogue/models.h"

namespace simulated {
namespace {
using enum Role;
using Rules = std::vector<ValueRule>;
// Gives the last value of a rule a readable name. The values are given by position, so a rule that
// sets this one must also write out its role, even where that is `Setting`.
constexpr bool kFamily = true;

/// The first that fits counts.
const Rules& AllModels() {
    // Order matters, since a name without "*" fits everything that begins with it.
    // "FrequencyOutputFaultCode" stands before "FrequencyOutputFault"; the other way round, the
    // code would get 15000. Likewise "RTCYear" stands before "RTC", and "DigitalCommFaultAction"
    // before "*FaultActionCode". Put a new special rule above the general one, and check that no
    // earlier "*" rule catches it. A rule with an empty list still ends the search and supplies
    // its role. `DateMonthYear` packs the month into the high byte and the year into the low one:
    // 6 << 8 | 110 is 1646.
    static const Rules rules = {
        // Identity and line; the transmitter's settings give type, revision, addresses and tag.
        {"byDevTypeCodeExp", {254}},
        {"byMfgIDCode", {60}},
        {"byNumberOfPreambles", {5}},
        {"byRevLevelUnivCmdDoc", {5}},
        {"byRevLevelXmtrSpecificDoc", {1}},
        {"dwAnalogOut", {0}},
        {"BoardRevision", {8}},
        {"CoreProcessorDeviceType", {50}},
        {"ModelCobaltSoftwareRevision", {33}},
        {"DeviceTypeCode", {}, Kept},
        {"CobaltHartDevID", {}, Kept},
        {"FieldbusDeviceID", {}, Kept},
        {"ProfibusDeviceOrderNumber", {}, Kept},
        {"*CEQNumber", {}, Kept},
        {"FeatureKeyCode", {0x878}, Kept},  // API, enhanced density, batcher, standard curves, verification
        {"HARTSlaveAddress", {}, Kept},
        {"ModbusSlaveAddress", {}, Kept},
        {"ProfibusStationAddress", {126}, Kept},
        {"RS485Protocol", {2}, Kept},
        {"RS485BaudRate", {3}, Kept},
        {"RS485Parity", {1}, Kept},
        {"RS485StopBits", {1}, Kept},
        {"DisableModbusASCII", {0}, Kept},
        {"FloatingPointByteOrder", {1}, Kept},
        {"EnableIrDA", {1, 0}},
        {"AddlDelay", {0, 5}},
        {"Bell202HARTLoopCurrentMode", {1, 0}},
        {"EnableHARTBurstMode", {0}, Kept},
        {"BurstCommand", {3, 33, 1, 2}},
        {"BurstVariable", {5, 0, 3, 1}, Setting, kFamily},
        {"EnableWriteProtection", {0}, Kept},
        {"CustodyTransferSecuritySwitch", {0}, Other},
        {"FinalAssemblyNumber", {3712045, 3712946}},
        {"SensorSerialNumber", {1409731}, Kept},
        {"Tag_", {}, Kept},
        {"DateDay", {1, 17}},
        {"DateMonthYear", {6 << 8 | 110, 11 << 8 | 112}},
        {"DSPBasicCalcUpdateRate", {20, 100}},
        {"100HzUpdateRateVariable", {3, 0, 5, 1}},
        {"CoreSensorFailureTimeout", {80, 40}},
        {"Chain", {0}, Kept},
        {"DigitalCommFaultAction", {4, 0, 1}},
        {"RTCYear", {2010}, Kept},
        {"RTC", {3, 11, 7, 9, 5}, Kept, kFamily},

        // Measurement
        {"StdOrSpclMassFlowRateUnit", {70, 74, 81}},
        {"StdOrSpclVolumeFlowRateUnit", {24, 17, 16}},
        {"GSVFlowRateUnit", {176, 121, 123}},
        {"FrequencyInputUnit", {24, 16, 17}},
        {"DensityUnit", {91, 92, 94}},
        {"TemperatureUnit", {32, 33}},
        {"PressureUnit", {6, 7, 12}},
        {"ViscosityUnit", {55, 54}},
        {"BaseMassUnit", {61, 63, 60}},
        {"BaseVolumeUnit", {41, 40, 43}},
        {"BaseGSVUnit", {167, 166, 168}},
        {"BaseTimeUnitForSpecialMass", {51, 50, 52}},
        {"BaseTimeUnitForSpecialVolume", {50, 52, 53}},
        {"BaseTimeUnitForSpecialGSV", {52, 53, 51}},
        {"FlowDirection", {2, 0, 3, 1}},
        {"FlowRateInternalDamping", {0.8, 1.6}},
        {"DensityInternalDamping", {1.6, 3.2}},
        {"TemperatureInternalDamping", {4.8, 2.4}},
        {"MassFlowCutoff", {0.5, 0.75}},
        {"VolumeFlowCutoff", {0.004, 0.006}},
        {"HighDensityLimit", {5, 4.5}},
        {"LowDensityLimit", {0.05, 0.1}},
        {"LowDensityCutoff", {0.2, 0.3}},
        {"Density1", {0.0012, 0.0011}},
        {"Density2", {0.9982, 0.9991}},
        {"DensityCalConstant1", {12500, 12480}},
        {"DensityCalConstant2", {14286, 14310}},
        {"DensityTemperatureCoefficient", {4.44, 4.25}},
        {"MassRateFactor", {1.001, 0.997}},
        {"VolumeRateFactor", {0.998, 1.004}},
        {"DensityFactor", {1.003, 0.995}},
        {"PressureCorrectionFactorForFlow", {0.0002, 0.00035}},
        {"PressureCorrectionFactorForDensity", {0.000004, 0.000031}},
        {"PressureInput20Ma", {100, 150}},
        {"FlowSignalOffset", {0.012, -0.008}},
        {"MaxZeroTime", {20, 30}},
        {"FlowingDensityReference", {0}, Other},
        {"TemperatureReference", {0}, Other},
        {"ViscosityReference", {0}, Other},
        {"ExternalTemperatureInput", {22, 25.5}},
        {"External_PressureInput", {43.5, 58}},
        {"GSVDensity", {0.0012, 0.0018}},
        {"APIReferenceTemp", {15, 20}},
        {"APIThermalExpansion", {0.001, 0.0007}},
        {"API2540CTLTableType", {81, 82}},
        {"FlangeType", {1, 5, 10}},
        {"SensorMaterial", {19, 3, 6}},
        {"LinerMaterial", {251, 10, 16}},
        {"PollingControlCode", {0, 1, 2}},
        {"PolledVariableCode1", {53, 55}},
        {"PolledVariableCode2", {55, 53}},
        {"EnableLineVolumeFlowCalcs", {1, 0}},
        {"HighMassFlowLimit", {1000}},
        {"LowMassFlowLimit", {-1000}},
        {"HighVolumeFlowLimit", {12}},
        {"LowVolumeFlowLimit", {-12}},
        {"HighTempLimit", {450}},
        {"LowTempLimit", {-240}},
        {"EnhancedDensityMode", {3, 5, 1}},
        {"ActiveCalculationCurve", {0, 2}},
        {"MaxCurveFitOrder", {3, 4, 2}},
        {"CurveNConcUnitsCode", {57, 101, 105, 106, 107, 160}},
        {"ActiveCurveUnitCode", {57, 101}},
        {"CurveNSpecialDensityUnits", {91, 92}},
        {"CurveNEnableSpecial", {0, 1}},
        {"EnableLockedEDCurves", {0}, Kept},
        {"EnableSimulationMode", {0}, Kept},
        {"EnableFieldbusSimMode", {0}, Kept},
        {"*WaveformCode", {1, 2, 3}, Setting, kFamily},
        {"SimModeFixedValue_MassFlow", {200, 180}},
        {"MinSineTriWaveAmp_MassFlow", {100, 120}},
        {"MaxSineTriWaveAmp_MassFlow", {300, 280}},
        {"SimModeFixedValue_Density", {0.9, 0.95}},
        {"MinSineTriWaveAmp_Density", {0.8, 0.85}},
        {"MaxSineTriWaveAmp_Density", {1.2, 1.1}},
        {"SimModeFixedValue_LineTemp", {35, 33}},
        {"MinSineTriWaveAmp_LineTemp", {10, 15}},
        {"MaxSineTriWaveAmp_LineTemp", {50, 45}},
        {"SineTriWavePeriod", {30, 40, 60}, Setting, kFamily},
        {"EnableFixedStatusMode", {0}, Kept},
        {"FixedStatusReg", {0}, Kept},

        // Outputs and inputs
        {"PrimaryMAOVariable", {0, 5}},
        {"SecondaryVariableCode", {3, 1}},
        {"FreqPulseOutputVariable", {5, 0}},
        {"QuaternaryVariable", {1, 2}},
        {"PrimaryVariableAt20mA", {500, 640}},
        {"PrimaryVariableAt4mA", {-100, -40}},
        {"SecondaryVariableAt20mA", {2, 2.5}},
        {"SecondaryVariableAt4mA", {0.5, 0.25}},
        {"PrimaryOutputFaultCode", {1, 0}},
        {"PrimaryMaOutputFaultSetting", {2, 22}},
        {"SecondaryOutputFaultCode", {0, 1}},
        {"SecondaryMaOutputFaultSetting", {21.5, 3.2}},
        {"FrequencyOutputFaultCode", {0, 3}},
        {"FrequencyOutputFault", {15000, 12000}},
        {"LastMeasuredValueFaultTimeout", {7, 12}},
        {"FrequencyOutputFrequency", {1000, 5000}},
        {"FrequencyOutputFlowrate", {500, 640}},
        {"FrequencyInputFrequency", {2000, 4000}},
        {"FreqOutputMaxPulseWidth", {250, 125}},
        {"FrequencyOutputPolarity", {1, 0}},
        {"FrequencyOutputMode", {0}},
        {"FixedFrequency", {0}, Other},
        {"FixedMilliamp", {0}, Other},
        {"FixedDiscreteOutput", {255}, Other},
        {"TrimMilliamp", {0}, Other},
        {"*TrimConstant_4mA", {4, 4.02}},
        {"*TrimConstant_20mA", {20, 19.97}},
        {"OutputChannelAType", {0}},
        {"OutputChannelBType", {1, 4}},
        {"OutputChannelCType", {4, 5}},
        {"ChannelAPower", {1, 0}},
        {"ChannelCPower", {1, 0}},
        {"FlowRateSwitchProcessVariable", {0, 5}},
        {"ControlOutput", {2, 0}},
        {"DiscreteOutput1Assignment", {102, 101}},
        {"DiscreteOutput2Assignment", {101, 104}},
        {"DiscreteOutput3Assignment", {102, 103}},
        {"DiscreteInput1Assignment", {2, 5}},
        {"DiscreteOutput1Polarity", {1, 0}},
        {"DiscreteOutput3Polarity", {1, 0}},
        {"DiscreteInput1Polarity", {1, 0}},
        {"*FaultActionCode", {4, 0, 1}, Setting, kFamily},
        {"DIA", {0, 1}, Setting, kFamily},

        // Applications
        {"Event1Variable", {0, 5}},
        {"Event2Variable", {3, 1}},
        {"Event1Type", {1, 2}},
        {"Event2Type", {2, 1}},
        {"Event1Setpoint", {400, 450}},
        {"Event2Setpoint", {0.8, 0.7}},
        {"ProcessComparatorXAction", {0, 1, 2, 3}},
        {"ProcessComparatorXVarCode", {0, 3, 1, 5, 2}},
        {"ProcessComparatorXSetpointA", {410, 0.6, 60, 0.1, 9e6}},
        {"ProcessComparatorXSetpointB", {480, 1.6, 80, 0.9, 9.5e6}},
        {"AlarmSeverityCode", {1, 2, 0}},
        {"DisplayProcessVariable", {0, 2, 5, 6, 3, 1, 47, 4, 7, 46, 49}, Setting, kFamily},
        {"ProcessVariableDigits", {4, 2, 3, 1, 5}},
        {"ProcessVariableIndexCTApproved", {0, 1}},
        {"DisplayOfflinePassword", {1234, 4711}},
        {"DisplayAutoScrollRate", {8, 5}},
        {"DisplayUpdatePeriod", {200, 500}},
        {"BacklightIntensity", {50, 35}},
        {"DisplayBacklightControl", {1, 0}},
        {"EnableDisplayTotalizerReset", {1, 0}},
        {"EnableDisplayOfflineMenu", {1, 0}},
        {"EnableDisplayAlarmMenu", {1, 0}},
        {"EnableLDOStatusLED", {1, 0}},
        {"*Pwd", {0, 1, 2, 3}, Setting, kFamily},
        {"*LineFeeds", {1, 2, 3, 4, 5}, Setting, kFamily},
        {"*FontSizeCode", {0, 1, 2, 3}, Setting, kFamily},
        {"WMDIPrintRequestConfigFlags", {0, 1}},
        {"DIPrintRequestConfigFlags", {0x0003, 0x0122}},
        {"WMSoftwareVersion", {62}},
        {"NumberOfDataBits", {8, 7}},
        {"LinesPerPage", {66, 25}},
        {"NumberOfTickets", {1, 2}},
        {"WMNumberOfTransferTickets", {2, 1}},
        {"PrinterCharsPerSecond", {120, 80}},
        {"PrinterBufferSize", {64, 128}},
        {"StartNumberBOL", {70000, 140001}},
        {"DiscreteBatchFlowSource", {0, 5}},
        {"DiscreteBatchCurrentPresetNumber", {0, 2}},
        {"DiscreteBatchNumberOfStages", {2, 1}},
        {"DiscreteBatchNumberOfDecimals", {2, 3}},
        {"DiscreteBatchMaximumTarget", {100000, 90000}},
        {"DiscreteBatchCurrentTarget", {5000, 5500}},
        {"DiscreteBatchPresetXTarget", {5000, 6000, 7000, 8000, 9000, 10000}},
        {"DiscreteBatchPresetXClosePrimary", {80, 81, 82, 83, 84, 85}},
        {"DiscreteBatchPresetXEndWarning", {90, 91, 92, 93, 94, 95}},
        {"DiscreteBatchPresetXEnable", {1, 0}},
        {"DiscreteBatchPresetXDensityCurve", {0, 1, 2, 3, 4, 5}},
        {"ExpectedValveClosureTime", {60, 90}},  // the longest fill
        {"DiscreteBatchCloseSecondary", {100, 98}},
        {"EnableDiscreteBatchCountUp", {1, 0}},
        {"AOCLearningCycles", {10, 5}},
        {"ClearCycleMode", {0, 1}},
        {"PrintAlarmOccurred", {0, 1}},
        {"FieldbusAITargetMode", {8, 128}},
        {"FieldbusAIActualMode", {8}},
        {"FieldbusAIChannel", {1, 2, 3, 4}},
        {"FieldbusAIXDScaleUnits", {70, 32, 91, 24}},
        {"FieldbusAILType", {1, 2}},
        {"FieldbusIntegratorBlockType", {0, 1}},

        // At rest until a behaviour says otherwise
        {"*Trigger", {0}, Other},
        {"StorageRate", {1}, Other},
        {"NumSamplesInBuffer", {0}, Other},
        {"EnableZURVerification", {0}, Other},
        {"FCFVUpdateStatistics", {0}, Other},
        {"OutputStateDuringFCFV", {0, 1}},
        {"StiffnessLimitSetpoint", {0.04, 0.02}},
        {"Algorithm", {0}},
        {"*Abort", {0}},
        {"StiffnessOutOfLimits", {0}},
    };
    return rules;
}

// Holds just what differs from the common list. A rule here replaces the whole common rule, role
// included, and doesn't merge with it, so it must repeat whatever should stay the same.
const Rules& OwnOf(int type) {
    // The result is a reference, so even a model without rules of its own needs a list that
    // outlives the call.
    static const Rules none;
    // Here each output has one variable and the role `Kept`, so `Memory::Scramble` passes over
    // them and a restore brings them back. The common rules offer two variables for each, such as
    // 3 and 1 for the secondary one, and a scramble could put in one that these models are not
    // given here.
    static const Rules fixedVariables = {{"PrimaryMAOVariable", {0}, Kept},
                                         {"SecondaryVariableCode", {1}, Kept},
                                         {"FreqPulseOutputVariable", {2}, Kept},
                                         {"QuaternaryVariable", {3}, Kept}};
    // The same list that the common rules give `PrimaryMAOVariable`, where the frequency output
    // would otherwise have 5 and 0.
    static const Rules frequencyAsCurrent = {{"FreqPulseOutputVariable", {0, 5}}};
    // The common rule has 250 and 125 for this width; the same widths in seconds are 0.25 and
    // 0.125. It must be declared before the two lists below, which copy it.
    static const ValueRule widthInSeconds = {"FreqOutputMaxPulseWidth", {0.25, 0.125}};
    // "PolledVariableCode" has no number at its end, so one rule covers both polled variables, for
    // which the common list has separate rules. On the Cobalt, the core processor's type is 40
    // instead of 50.
    static const Rules tarn = {{"PolledVariableCode", {9, 251}}, widthInSeconds},
                       cobalt = {{"CoreProcessorDeviceType", {40}}, widthInSeconds};
    switch (type) {
        case DeviceType::Wend:
        case DeviceType::Sorn:
            return fixedVariables;
        case DeviceType::Brent:
        case DeviceType::Larki:
        case DeviceType::Larka:
            return frequencyAsCurrent;
        case DeviceType::Tarn:
            return tarn;
        case DeviceType::Cobalt:
            return cobalt;
        // A model that isn't named gets the empty list, so the common rules alone decide. A new
        // model therefore needs a case just where it differs.
        default:
            return none;
    }
}

// Compared as whole names, unlike the rules: the ending with the length belongs to the key, so
// "Description_Str32" would not find "Description_Str16".
constexpr struct {
    std::string_view name, text;
} kTexts[] = {
    {"Description_Str16", "TEST BENCH"},
    {"UserMessage_Str32", "SIMULATED TRANSMITTER"},
    {"FlowCalFactor_Str10", "1000.04.75"},
    {"TemperatureCalSlopeAndOffset_Str16", "1.00000T0000.0"},
    {"ViscosityCalFactor_Str14", "1.00000.000000"},
    {"MassTotalLabel_Str22", "Mass Total"},
    {"MassInventoryLabel_Str22", "Mass Inventory"},
    {"VolumeTotalLabel_Str22", "Volume Total"},
    {"VolumeInventoryLabel_Str22", "Volume Inventory"},
    {"FrequencyInputTotalLabel_Str22", "Input Total"},
    {"FrequencyInputInventoryLabel_Str22", "Input Inventory"},
};
}  // namespace

// Expects the text that `MeaningOf` gives, not the full register name:
// "sfp41285_DiscreteBatchPresetXTarget" begins with "sfp", so no rule for "DiscreteBatch" would
// fit. Letters must match in case. Null means that neither list has a rule, and a caller has to
// allow for that. The pointer leads into a static list and must not be freed.
const ValueRule* RuleFor(std::string_view meaning, int type) {
    // The model's own list comes first, which is what lets it override. For
    // "FreqOutputMaxPulseWidth" a Tarn stops at 0.25 and 0.125, whereas a Brent finds nothing in
    // its own list and goes on to 250 and 125. A leading "*" is cut off and the rest may stand
    // anywhere, also at the very beginning; without it, the meaning has to begin with the name. No
    // rule may have an empty name, since its first character is read unchecked.
    for (const Rules* rules : {&OwnOf(type), &AllModels()})
        for (const ValueRule& r : *rules)
            if (r.names[0] == '*' ? meaning.find(r.names.substr(1)) != meaning.npos : meaning.starts_with(r.names))
                return &r;
    return nullptr;
}
// Takes the meaning with its length ending, such as "MassTotalLabel_Str22", which gives "Mass
// Total". The result points to a literal, so it doesn't depend on the caller's string.
std::string_view StartText(std::string_view meaning) {
    for (const auto& t : kTexts)
        if (t.name == meaning) return t.text;
    // Reached just for labels that the table lacks, so the named totals keep their names. Both
    // endings include the length: a label of another length isn't recognised as that of a total or
    // an inventory and gets no space.
    const bool namesTotal = meaning.ends_with("TotalLabel_Str22") || meaning.ends_with("InventoryLabel_Str22");
    return namesTotal ? " " : "";  // the other totals have no name yet
}
}  // namespace simulated
