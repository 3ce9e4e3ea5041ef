#pragma once
#include "client/device/kinds/groupbase.h"

namespace AnalogOutputDialog {
enum Id : int {
    FaultTimeout = 1161,
    FaultNote = 2621,
    ChannelB = 1569,  // no control: the page asks the item what the channel is used for

    MeasurementBox = 1106,
    ValveBox = 2299,
    ThreePositions = 2274,
    AnalogValveBox = 2331,
    ValveSetpoint = 1131,
    ValveClosed = 1139,
};

/// The controls of one milliamp output.
struct Output {
    struct Field {
        Id label, value, unit;
    };
    Id box, variableLabel, variable;
    Field lower, upper, cutoff, damping, lowerLimit, upperLimit, minSpan;
    Id faultActionLabel, faultAction;
    Field faultLevel;
};
constexpr Output::Field FieldOf(int label, int value, int unit) { return {Id(label), Id(value), Id(unit)}; }

inline constexpr Output kPrimary = {.box = Id(1107),
                                    .variableLabel = Id(1121),
                                    .variable = Id(1232),
                                    .lower = FieldOf(1120, 1122, 1129),
                                    .upper = FieldOf(1118, 1119, 1128),
                                    .cutoff = FieldOf(1116, 1117, 1127),
                                    .damping = FieldOf(1114, 1115, 1126),
                                    .lowerLimit = FieldOf(1110, 1113, 1125),
                                    .upperLimit = FieldOf(1109, 1112, 1124),
                                    .minSpan = FieldOf(1108, 1111, 1123),
                                    .faultActionLabel = Id(1156),
                                    .faultAction = Id(1155),
                                    .faultLevel = FieldOf(1283, 1282, 1316)};
inline constexpr Output kSecondary = {.box = Id(1130),
                                      .variableLabel = Id(1492),
                                      .variable = Id(1234),
                                      .lower = FieldOf(1143, 1144, 1151),
                                      .upper = FieldOf(1141, 1142, 1150),
                                      .cutoff = FieldOf(1139, 1140, 1149),
                                      .damping = FieldOf(1137, 1138, 1148),
                                      .lowerLimit = FieldOf(1133, 1136, 1147),
                                      .upperLimit = FieldOf(1132, 1135, 1146),
                                      .minSpan = FieldOf(1131, 1134, 1145),
                                      .faultActionLabel = Id(1158),
                                      .faultAction = Id(1157),
                                      .faultLevel = FieldOf(1285, 1284, 1491)};
}  // namespace AnalogOutputDialog

inline constexpr KindFacts kConfigAnalogOutputKind{L"ANALOG_OUTPUT", Modbus};
using ConfigAnalogOutputGroup =
    GroupOf<kConfigAnalogOutputKind, INothing, class QorGroupConfigAnalogOutput, class HartQorGroupConfigAnalogOutput>;
using ConfigAnalogOutputBrentGroup =
    GroupOf<kConfigAnalogOutputKind, INothing, class QorGroupConfigAnalogOutputBrent, NoGroup>;
using ConfigAnalogOutputTarnGroup = GroupOf<kConfigAnalogOutputKind, INothing, class QorGroupConfigAnalogOutputTarn,
                                            class HartQorGroupConfigAnalogOutputTarn>;
using ConfigAnalogOutputISGroup = GroupOf<kConfigAnalogOutputKind, INothing, class QorGroupConfigAnalogOutputIS,
                                          class HartQorGroupConfigAnalogOutputIS>;
using ConfigAnalogOutputSornGroup =
    GroupOf<kConfigAnalogOutputKind, INothing, class HartQorGroupConfigAnalogOutputSorn>;
using ConfigAnalogOutputWendGroup =
    GroupOf<kConfigAnalogOutputKind, INothing, class HartQorGroupConfigAnalogOutputWend>;
