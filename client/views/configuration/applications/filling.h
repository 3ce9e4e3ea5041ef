/*
 * Numbers the controls of the filling page and names the group behind it. The layout and the rules
 * in UpdateControls find a control by these numbers, which must therefore be unique within the
 * dialog.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace FillingDialog {
enum Id : int {
    FlowSource = 1986,
    EnableFilling = 2314,
    CountUp = 1995,
    EnableAoc = 1997,
    EnablePurge = 1998,
    FillType = 2329,
    ConfigureBy = 2002,
    Target = 2288,
    TargetUnit = 2295,
    MaxFillTime = 2286,
    PurgeMode = 2007,
    PurgeDelay = 2282,
    PurgeTime = 2284,
    AocAlgorithm = 2006,
    AocWindow = 2277,
    FixedOvershoot = 2290,
    FixedOvershootUnit = 2298,
    // Each of the six valve settings takes three numbers: the edit, the label with its unit and
    // the label with the percent sign. A new setting needs the same three, and a place in both
    // ShowIf lists.
    OpenPrimary = 2015,
    OpenPrimaryUnit = 2033,
    OpenPrimaryPercent = 2701,
    OpenSecondary = 2017,
    OpenSecondaryUnit = 2034,
    OpenSecondaryPercent = 2702,
    ClosePrimary = 2019,
    ClosePrimaryUnit = 2035,
    ClosePrimaryPercent = 2703,
    CloseSecondary = 2280,
    CloseSecondaryUnit = 2297,
    CloseSecondaryPercent = 2704,
    OpenFull = 1135,
    OpenFullUnit = 1133,
    OpenFullPercent = 2705,
    ClosePartial = 1137,
    ClosePartialUnit = 1132,
    ClosePartialPercent = 2706,
};
}  // namespace FillingDialog

inline constexpr KindFacts kConfigFillingKind{L"CONFIG_FILLING", Modbus};
using ConfigFillingGroup = GroupOf<kConfigFillingKind, INothing, class QorGroupConfigFilling, NoGroup>;
