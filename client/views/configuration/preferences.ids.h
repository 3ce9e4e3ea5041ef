#pragma once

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
