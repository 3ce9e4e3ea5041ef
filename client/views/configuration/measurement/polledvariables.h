/*
 * Holds the control ids, the polling codes and the group types for the polled variables, which the
 * pressure tab draws on as well. The pages ask their group whether pressure compensation or
 * external temperature is enabled; with both answers at their default of false, the full page
 * shows its notes instead of the polling rows.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace PolledVariablesDialog {
enum Id : int {
    Control1 = 1763,
    Tag1 = 1479,
    Type1 = 1764,
    Value1 = 1761,
    Unit1 = 1762,
    Box2 = 1481,
    Control2 = 1770,
    Tag2 = 1169,
    Type2 = 1771,
    Value2 = 1768,
    Unit2 = 1769,
    Note1 = 1774,
    Note2 = 1775,
};

// Codes of the polling control
inline constexpr int kNotPolled = 0;
// Codes 5 and 6 both count as a milliamp input; the pressure tab relies on this to open its 4 mA
// and 20 mA edits.
constexpr bool IsMilliampInput(int code) { return code == 5 || code == 6; }
}  // namespace PolledVariablesDialog

struct IConfigPolledVars : GroupInterface {
    virtual bool IsPressureCompensationEnabled() { return false; }
    virtual bool IsExternalTemperatureEnabled() { return false; }
};
inline constexpr KindFacts kConfigPolledVarsKind{L"POLLED_VARS"};
using ConfigPolledVarsGroup = GroupOf<kConfigPolledVarsKind, IConfigPolledVars, class QorGroupConfigPolledVars,
                                      class HartQorGroupConfigPolledVars>;
using ConfigPolledVarsTarnGroup = GroupOf<kConfigPolledVarsKind, IConfigPolledVars, class QorGroupConfigPolledVarsTarn,
                                          class HartQorGroupConfigPolledVarsTarn>;
