#include "catalogue/alarms.h"
#include "catalogue/openregisters.h"
#include <algorithm>

namespace {
using enum Alarm;
// clang-format off
constexpr AlarmFacts kAlarms[] = {
    {A001, 12084, L"A001 - (E)EPROM Checksum Error (CP)", {0, 0x01}, {420, 0x0100}},
    {A002, 12085, L"A002 - RAM Error (CP)", {0, 0x02}, {420, 0x0200}},
    {A003, 12086, L"A003 - Sensor Failure", {0, 0x04}, {419, 0x0008}},
    {A004, 12087, L"A004 - Temperature Sensor Failure", {0, 0x08}, {420, 0x0800}},
    {A005, 12088, L"A005 - Input Overrange", {0, 0x10}, {420, 0x1000}},
    {A006, 12089, L"A006 - Not Configured", {0, 0x40}, {420, 0x4000}},
    {A007, 12090, L"A007 - Real-time Interrupt Failure"},
    {A008, 12091, L"A008 - Density Overrange", {1, 0x10}, {420, 0x0010}},
    {A009, 12092, L"A009 - Transmitter Initializing/Warming Up", {3, 0x04}, {421, 0x0004}},
    {A010, 12093, L"A010 - Calibration Failure", {2, 0x01}, {421, 0x0100}},
    {A011, 12094, L"A011 - Zero Too Low", {2, 0x02}, {421, 0x0200}},
    {A012, 12095, L"A012 - Zero Too High", {2, 0x04}, {421, 0x0400}},
    {A013, 12096, L"A013 - Zero Too Noisy", {2, 0x08}, {421, 0x0800}},
    {A014, 12097, L"A014 - Transmitter Failed", {2, 0x10}, {421, 0x1000}},
    {A015, 12098, L"A015 - mA Readback Error"},
    {A016, 12099, L"A016 - Line RTD Temperature Out-of-Range", {5, 0x04}, {422, 0x0004}},
    {A017, 12100, L"A017 - Meter RTD Temperature Out-of-Range", {5, 0x08}, {422, 0x0008}},
    {A018, 12101, L"A018 - (E)EPROM Checksum Error (Amber,Birch,Coral)", {4, 0x04}, {422, 0x0400}},
    {A019, 12102, L"A019 - RAM or ROM Test Error (Amber,Birch,Coral)", {4, 0x08}, {422, 0x0800}},
    {A020, 12103, L"A020 - Calibration Factors Unentered (FlowCal)", {4, 0x02}, {422, 0x0200}},
    {A021, 12104, L"A021 - Incorrect Sensor Type (K1)", {4, 0x10}, {422, 0x1000}},
    {A022, 12105, L"A022 - (E)EPROM Config. DB Corrupt (CP)", {4, 0x20}, {422, 0x2000}},
    {A023, 12106, L"A023 - (E)EPROM Powerdown Totals Corrupt (CP)", {4, 0x40}, {422, 0x4000}},
    {A024, 12107, L"A024 - (E)EPROM Program Corrupt (CP)", {4, 0x80}, {422, 0x8000}},
    {A025, 12108, L"A025 - Protected Boot Sector Fault (CP)", {15, 0x01}, {423, 0x0001}},
    {A026, 12109, L"A026 - Sensor/Transmitter Communication Error", {3, 0x80}, {421, 0x0080}},
    {A027, 12110, L"A027 - Security Breach", {4, 0x01}, {424, 0x0040}},
    {A028, 12111, L"A028 - Core Processor Write Failure", {3, 0x10}, {421, 0x0008}},
    {A029, 12112, L"A029 - PIC/Daughterboard Communication Failure", {}, {420, 0x0040}},
    {A030, 12113, L"A030 - Incorrect Board Type", {}, {424, 0x8000}},
    {A031, 12114, L"A031 - Low Power", {}, {433, 0x0004}},
    {A032, 12115, L"A032 - Meter Verification/Outputs In Fault", {}, {433, 0x0010}},
    {A033, 12116, L"A033 - Sensor OK/Tubes Stopped by Process", {}, {433, 0x0008}},
    {A100, 12123, L"A100 - Primary mA Output Saturated", {1, 0x01}, {420, 0x0001}},
    {A101, 12124, L"A101 - Primary mA Output Fixed", {1, 0x04}, {420, 0x0004}},
    {A102, 12125, L"A102 - Drive Overrange/Partially Full Tube", {1, 0x20}, {420, 0x0020}},
    {A103, 12126, L"A103 - Data Loss Possible (Tot and Inv)", {2, 0x20}, {421, 0x2000}},
    {A104, 12127, L"A104 - Calibration-In-Progress", {2, 0x40}, {421, 0x4000}},
    {A105, 12128, L"A105 - Slug Flow", {2, 0x80}, {421, 0x8000}},
    {A106, 12129, L"A106 - Burst Mode Enabled", {3, 0x01}, {421, 0x0001}},
    {A107, 12130, L"A107 - Power Reset Occurred", {3, 0x02}, {421, 0x0002}},
    {A108, 12131, L"A108 - Event 1 Triggered", {3, 0x40}, {421, 0x0040}},
    {A109, 12132, L"A109 - Event 2 Triggered", {3, 0x20}, {421, 0x0020}},
    {A110, 12133, L"A110 - Frequency Output Saturated", {0, 0x20}, {420, 0x2000}},
    {A111, 12134, L"A111 - Frequency Output Fixed", {15, 0x04}, {423, 0x0004}},
    {A112, 12135, L"A112 - S/W Upgrade Recommended (Amber,Birch,Coral)", {15, 0x02}, {423, 0x0002}},
    {A113, 12136, L"A113 - Secondary mA Output Saturated", {1, 0x02}, {420, 0x0002}},
    {A114, 12137, L"A114 - Secondary mA Output Fixed", {1, 0x08}, {420, 0x0008}},
    {A115, 12138, L"A115 - External Input Error", {1, 0x80}, {420, 0x0080}},
    {A116, 12139, L"A116 - API: Temperature Outside Standard Range", {5, 0x01}, {422, 0x0001}},
    {A117, 12140, L"A117 - API: Density Outside Standard Range", {5, 0x02}, {422, 0x0002}},
    {A118, 12141, L"A118 - Discrete Output 1 Fixed", {14, 0x01}, {424, 0x0004}},
    {A119, 12142, L"A119 - Discrete Output 2 Fixed", {14, 0x02}, {424, 0x0008}},
    {A120, 12143, L"A120 - ED: Unable to Fit Curve Data", {}, {422, 0x0040}},
    {A121, 12144, L"A121 - ED: Extrapolation Alarm", {}, {422, 0x0100}},
    {A122, 12145, L"A122 - Discrete Output 3 Fixed", {16, 0x01}, {424, 0x0010}},
    {A123, 12146, L"A123 - Discrete Output 4 Fixed"},
    {A124, 12147, L"A124 - Frequency Input Saturated", {}, {424, 0x0080}},
    {A125, 12148, L"A125 - Batcher: Batch Timeout", {17, 0x02}, {424, 0x0100}},
    {A126, 12149, L"A126 - Batcher: Batch Overrun", {17, 0x10}, {424, 0x0800}},
    {A127, 12150, L"A127 - Batcher: Start Without Reset", {}, {}, Register("wbf30422_5")},
    {A128, 12151, L"A128 - Batcher: Start Not OK", {}, {}, Register("b10228")},
    {A129, 12152, L"A129 - PPI Readback Error", {16, 0x20}, {}, Open("b1xxxx_DisplayReadbackError")},
    {A130, 12153, L"A130 - Printer: Paper Out", {18, 0x02}, {421, 0x0010}},
    {A131, 12216, L"A131 - Meter Verification/Outputs at Last Value", {}, {433, 0x0020}},
    {A132, 12217, L"A132 - Simulation Mode Active", {}, {419, 0x0400}},
    {A133, 12218, L"A133 - PIC UI EEPROM Error", {}, {433, 0x0040}},
    {A134, 12220, L"A134 - PPI Memory Error", {}, {}, Open("b1xxxx_PpiMemoryError")},
    {A135, 12221, L"A135 - PPI Communication Error", {}, {}, Open("b1xxxx_PpiCommunicationError")},

    {DiscreteEvent1, 12162, L"Discrete Event 1 Active", {19, 0x01}, {424, 0x0100}, Open("b1xxxx_DiscreteEvent1State")},
    {DiscreteEvent2, 12163, L"Discrete Event 2 Active", {19, 0x02}, {424, 0x0200}, Open("b1xxxx_DiscreteEvent2State")},
    {DiscreteEvent3, 12164, L"Discrete Event 3 Active", {19, 0x04}, {424, 0x0400}, Open("b1xxxx_DiscreteEvent3State")},
    {DiscreteEvent4, 12165, L"Discrete Event 4 Active", {19, 0x08}, {424, 0x0800}, Open("b1xxxx_DiscreteEvent4State")},
    {DiscreteEvent5, 12166, L"Discrete Event 5 Active", {19, 0x10}, {424, 0x1000}, Open("b1xxxx_DiscreteEvent5State")},
    {DiscreteOutput1, 12167, L"Discrete Output 1 Active", {15, 0x10}, {423, 0x0010}},
    {DiscreteOutput2, 12168, L"Discrete Output 2 Active", {15, 0x20}, {423, 0x0020}},
    {DiscreteOutput3, 12169, L"Discrete Output 3 Active", {16, 0x02}, {423, 0x0100}},
    {DiscreteInput1, 12170, L"Discrete Input 1 Active", {15, 0x08}, {424, 0x0001}},
    {DiscreteInput2, 12171, L"Discrete Input 2 Active", {16, 0x04}, {424, 0x0002}},

    {EepromError, 12185, L"(E)EPROM Error", {0, 0x01}, {}, Open("b1xxxx_EepromError")},
    {RamError, 12172, L"RAM Error", {0, 0x02}, {}, Open("b1xxxx_RamError")},
    {SensorFailure, 12173, L"Sensor Failure", {0, 0x04}, {}, Open("b1xxxx_SensorFailure")},
    {TemperatureOverrange, 12174, L"Temperature Overrange", {0, 0x08}, {}, Open("b1xxxx_TemperatureOverrange")},
    {InputOverrange, 12175, L"Input Overrange", {0, 0x10}, {}, Open("b1xxxx_InputOverrange")},
    {FrequencySaturated, 12196, L"Frequency Saturated", {0, 0x20}, {}, Open("b1xxxx_FrequencySaturated")},
    {NotConfigured, 12176, L"Not Configured", {0, 0x40}, {}, Open("b1xxxx_NotConfigured")},
    {Milliamp1Saturated, 12186, L"mA 1 Saturated", {1, 0x01}, {}, Open("b1xxxx_Milliamp1Saturated")},
    {Milliamp2Saturated, 12198, L"mA 2 Saturated", {1, 0x02}, {}, Open("b1xxxx_Milliamp2Saturated")},
    {Milliamp1Fixed, 12187, L"mA 1 Fixed", {1, 0x04}, {}, Open("b1xxxx_Milliamp1Fixed")},
    {Milliamp2Fixed, 12199, L"mA 2 Fixed", {1, 0x08}, {}, Open("b1xxxx_Milliamp2Fixed")},
    {DensityOverrange, 12178, L"Density Overrange", {1, 0x10}, {}, Open("b1xxxx_DensityOverrange")},
    {DriveOverrange, 12188, L"Drive Overrange", {1, 0x20}, {}, Open("b1xxxx_DriveOverrange")},
    {ErrorCleared, 12202, L"Error Cleared", {1, 0x40}, {}, Open("b1xxxx_ErrorCleared")},
    {PressureInputError, 12200, L"Pressure Input Error", {1, 0x80}, {}, Open("b1xxxx_PressureInputError")},
    {CalibrationFailure, 12180, L"Zero Error", {2, 0x01}, {}, Open("b1xxxx_CalibrationFailure")},
    {ZeroTooLow, 12181, L"Zero Too Low", {2, 0x02}, {}, Open("b1xxxx_ZeroTooLow")},
    {ZeroTooHigh, 12182, L"Zero Too High", {2, 0x04}, {}, Open("b1xxxx_ZeroTooHigh")},
    {ZeroTooNoisy, 12183, L"Zero Too Noisy", {2, 0x08}, {}, Open("b1xxxx_ZeroTooNoisy")},
    {TransmitterFailure, 12184, L"Transmitter Failed", {2, 0x10}, {}, Open("b1xxxx_TransmitterFailure")},
    {DataLossPossible, 12189, L"Data Loss Possible (Tot and Inv)", {2, 0x20}, {}, Open("b1xxxx_DataLossPossible")},
    {CalibrationInProgress, 12190, L"Calibration-In-Progress", {2, 0x40}, {}, Open("b1xxxx_CalibrationInProgress")},
    {SlugFlow, 12191, L"Slug Flow", {2, 0x80}, {}, Open("b1xxxx_SlugFlow")},
    {BurstMode, 12192, L"Burst Mode", {3, 0x01}, {}, Open("b1xxxx_BurstMode")},
    {PowerReset, 12193, L"Power/Reset", {3, 0x02}, {}, Register("wbf30001_15_PowerResetOccurred")},
    {Initializing, 12179, L"Transmitter Initializing/Warming Up", {3, 0x04}, {}, Open("b1xxxx_Initializing")},
    {SecurityBreach, 12201, L"Security Breach", {3, 0x08}, {}, Open("b1xxxx_SecurityBreach")},
    {DisplayReadbackError, 12203, L"Display Readback Error", {3, 0x10}, {}, Open("b1xxxx_DisplayReadbackError")},
    {RealTimeInterruptFailure, 12177, L"Real-time Interrupt Failure", {}, {}, Open("b1xxxx_RealTimeInterruptFailure")},
    {Event2, 12195, L"Event 2 On", {3, 0x20}, {}, Open("b1xxxx_Event2State")},
    {Event1, 12194, L"Event 1 On", {3, 0x40}, {}, Open("b1xxxx_Event1State")},

    {SornRtdError, 12204, L"RTD Error", {0, 0x02}},
    {SornMassFlowOverrange, 12205, L"Mass Flow Overrange", {0, 0x10}},
    {SornVolumeFlowOverrange, 12206, L"Volume Flow Overrange", {0, 0x20}},
    {SornDataLossPossible, 12189, L"Data Loss Possible (Tot and Inv)", {1, 0x02}},
    {SornRawFlowOverflow, 12207, L"Raw Flow Overflow", {1, 0x40}},
    {SornRawZeroOverflow, 12208, L"Raw Elec Zero Overflow", {1, 0x80}},
    {SornFrequencySaturated, 12196, L"Frequency Saturated", {3, 0x08}},
    {SornFrequencyFixed, 12197, L"Frequency Fixed", {3, 0x10}},
    {WendCalibrationFailure0, 12209, L"Calibration Failure (0 'C)", {2, 0x10}},
    {WendCalibrationFailure200, 12210, L"Calibration Failure (200 'C)", {2, 0x20}},
};
// clang-format on
}  // namespace

std::span<const AlarmFacts> AllAlarms() { return kAlarms; }

AlarmFacts FactsOf(Alarm alarm, const Model& model, int revision) {
    const AlarmFacts* row = std::ranges::find(kAlarms, alarm, &AlarmFacts::alarm);
    if (row == std::end(kAlarms)) return {alarm, 0, L""};
    AlarmFacts facts = *row;
    const bool isOfBatcher = alarm == A127 || alarm == A128;
    if (ModelNames("Sorn Wend").Contain(model) || (isOfBatcher && model.type != DeviceType::Pike)) facts.input.reset();
    if (alarm >= DiscreteEvent1 && alarm <= DiscreteEvent5 && !model.enhancedCore) {
        facts.word = {};  // a Pike has its batcher's alarms there
        if (model.type == DeviceType::Pike && !isLater(model, revision)) facts.byte = {16, facts.byte.mask << 3};
    }
    return facts;
}
