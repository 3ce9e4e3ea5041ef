#pragma once
#include "client/device/kinds/groupbase.h"

namespace SensorSimulationDialog {
enum Id : int { Simulate = 2468 };

/// The controls of one simulated variable. Each edit's unit follows it, and its label comes before it.
struct Wave {
    Id form, fixed, period, minimum, maximum;
};
inline constexpr Wave kMassFlow{Id(2436), Id(2438), Id(2427), Id(2430), Id(2433)},
    kDensity{Id(2450), Id(2452), Id(2441), Id(2444), Id(2447)},
    kTemperature{Id(2464), Id(2466), Id(2455), Id(2458), Id(2461)};
constexpr Id UnitOf(Id edit) { return Id(edit + 1); }
}  // namespace SensorSimulationDialog

inline constexpr KindFacts kConfigSensorSimulationKind{L"SENSOR_SIM", Modbus};
using ConfigSensorSimulationGroup = GroupOf<kConfigSensorSimulationKind, INothing, class QorGroupConfigSensorSimulation,
                                            class HartQorGroupConfigSensorSimulation>;
