#pragma once
#include "client/device/kinds/groupbase.h"

namespace PreferencesDialog {
enum Id : int {
    CopperRTD = 1163,
    PressureCompensation = 1583,
    InventoryReset = 1584,
    ExternalTemperature = 1585,
    Restore = 1472,
    Apply = 1874,
};
}

struct IPreferences : GroupInterface {
    virtual DWORD UnpollVariable(int /*code*/) { return kNotOffered; }
};
inline constexpr KindFacts kPreferencesKind{L"INSTALLED_OPTIONS", Modbus | Hart};
using PreferencesGroup =
    GroupOf<kPreferencesKind, IPreferences, class QorGroupPreferences, class HartQorGroupPreferences>;
