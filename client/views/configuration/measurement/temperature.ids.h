#pragma once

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
