// What a transmitter's status can tell: each alarm's text, and where both protocols have its bit.
#pragma once
#include "catalogue/modbuscatalogue.h"
#include "catalogue/models.h"
#include <optional>
#include <span>

// clang-format off
enum class Alarm {
    // By their codes in the transmitter's alarm log
    A001 = 1, A002, A003, A004, A005, A006, A007, A008, A009, A010, A011, A012, A013, A014, A015, A016, A017, A018,
    A019, A020, A021, A022, A023, A024, A025, A026, A027, A028, A029, A030, A031, A032, A033,
    A100 = 40, A101, A102, A103, A104, A105, A106, A107, A108, A109, A110, A111, A112, A113, A114, A115, A116, A117,
    A118, A119, A120, A121, A122, A123, A124, A125, A126, A127, A128, A129, A130, A131, A132, A133, A134, A135,
    // States
    DiscreteEvent1 = 100, DiscreteEvent2, DiscreteEvent3, DiscreteEvent4, DiscreteEvent5, DiscreteOutput1,
    DiscreteOutput2, DiscreteOutput3, DiscreteInput1, DiscreteInput2,
    // Of the Ostra line, which has no codes
    EepromError, RamError, SensorFailure, TemperatureOverrange, InputOverrange, FrequencySaturated, NotConfigured,
    Milliamp1Saturated, Milliamp2Saturated, Milliamp1Fixed, Milliamp2Fixed, DensityOverrange, DriveOverrange,
    ErrorCleared, PressureInputError, CalibrationFailure, ZeroTooLow, ZeroTooHigh, ZeroTooNoisy, TransmitterFailure,
    DataLossPossible, CalibrationInProgress, SlugFlow, BurstMode, PowerReset, Initializing, SecurityBreach,
    DisplayReadbackError, RealTimeInterruptFailure, Event2, Event1,
    SornRtdError, SornMassFlowOverrange, SornVolumeFlowOverrange, SornDataLossPossible, SornRawFlowOverflow,
    SornRawZeroOverflow, SornFrequencySaturated, SornFrequencyFixed, WendCalibrationFailure0,
    WendCalibrationFailure200,
};
// clang-format on
constexpr bool IsState(Alarm a) {
    return (a >= Alarm::DiscreteEvent1 && a <= Alarm::DiscreteInput2) || a == Alarm::Event1 || a == Alarm::Event2;
}

struct AlarmFacts {
    struct Place {
        int number = 0;
        unsigned mask = 0;  ///< 0: it isn't there
    };
    Alarm alarm;
    unsigned textId;
    const wchar_t* text;
    Place byte = {};                     ///< of command 48
    Place word = {};                     ///< 419 to 433: of command 215, and the input register of that number
    std::optional<Register> input = {};  ///< over Modbus, where no word has it
};
std::span<const AlarmFacts> AllAlarms();
/// As this model tells it.
AlarmFacts FactsOf(Alarm, const Model&, int revision);
