/*
 * Gives the controls of the entrained-gas dialog their numbers; enumerators without a value count
 * on from the one before.
 */
#pragma once

namespace GasDialog {
enum Id : int {
    Graph = 2780,
    UseLiquidDensity = 2782,
    UseLinePressure,
    UsePressureDrop,
    UseDiameter,
    UseVaporPressure,
    LiquidDensity = 2787,
    LinePressure,
    PressureDrop,
    Diameter,
    VaporPressure,
    GasLight = 2794,
    SeverityText = 2796,
    AdviceText = 2797,
    HistoryButton = 2800,
    TriggerButton = 1472,
};
}
