#pragma once
#include "client/device/kinds/groupbase.h"

namespace TemperatureDialog {
enum Id : int {
    TemperatureUnits = 1223,
    CalFactor = 1100,
    Damping = 1102,
    External = 1755,
    ExternalUnit = 1010,
    ResistanceAt0 = 1432,
    ResistanceAt100 = 1433,
};
}

struct IConfigTemperature : GroupInterface {
    virtual bool IsExternalTemperatureEnabled() { return false; }
};
inline constexpr KindFacts kConfigTemperatureKind{L"CONFIG_TEMPERATURE", Modbus};
using ConfigTemperatureGroup = GroupOf<kConfigTemperatureKind, IConfigTemperature, class QorGroupConfigTemperature,
                                       class HartQorGroupConfigTemperature>;
using ConfigTemperatureSornGroup =
    GroupOf<kConfigTemperatureKind, IConfigTemperature, class HartQorGroupConfigTemperatureSorn>;
using ConfigTemperatureWendGroup =
    GroupOf<kConfigTemperatureKind, IConfigTemperature, class HartQorGroupConfigTemperatureWend>;
