// The controls of the screens that fix, trim and read outputs and inputs.
#pragma once

namespace FixDialog {
enum Id : int {
    Level = 1055,  ///< typed by the user
    PresentOutput = 1057,
    Fix = 1058,
    Unfix = 1059,
    FixedLabel = 1371,
    Milliamp1Fixed = 1372,
    Milliamp2Fixed = 1375,
    FrequencyFixed = 1342,
    TransmitterFailure = 1343,
    SensorFailure = 1344,
};
}

namespace TrimDialog {
enum Id : int { Reading = 1060, Back = 1061, Next = 1062, Finish = 1063 };  // with Fix and PresentOutput
}

namespace FixDODialog {
enum Id : int {};
struct Output {
    Id box, state, fixed, on, off, unfix;
};
inline constexpr Output kOutputs[] = {
    {Id{1700}, Id{1608}, Id{1597}, Id{1701}, Id{1702}, Id{1703}},
    {Id{1710}, Id{1620}, Id{1602}, Id{1711}, Id{1712}, Id{1713}},
    {Id{1720}, Id{1625}, Id{1598}, Id{1721}, Id{1722}, Id{1723}},
};
enum State : int { Off = 0, On = 1, Released = 255 };
}  // namespace FixDODialog

namespace InputDialog {
enum Id : int {
    Input = 1744,
    Input1 = 1888,
    Input2 = 1747,
    Frequency = 1894,
    Flow = 1896,
    FlowUnit = 1897,
    Total = 1898,
    TotalUnit = 1899,
    Inventory = 1900,
    InventoryUnit = 1901,
    ResetTotal = 1902,
};
}
