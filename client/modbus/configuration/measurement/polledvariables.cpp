/*
 * Binds two polling slots, each with a control code, a tag and a variable, to the polled variables
 * page. Choosing a variable also fills that slot's value and unit controls through
 * ShowPolledVariable. The Tarn page has the first slot only, without a variable.
 */
#include "client/device/displays/variabledisplays.h"
#include "client/views/configuration/measurement/polledvariables.h"

using namespace PolledVariablesDialog;

namespace {
constexpr Register kControl1 = "wnc40302_PollingControlCode1", kTag1 = "str40298_PollingTag1_Str8",
                   kCompensates = "b00082_EnableCoriolisPressureComp",
                   kUsesExternalTemperature = "b00086_EnableUseExternalTempForCalcs";

/// The variable in its box, with its value and unit in their controls.
struct ShowPolledVariable : ShowVariableFields {
    ShowPolledVariable(Id value, Id unit)
        : ShowVariableFields{{VariableField::Value, {value}}, {VariableField::Units, {unit}}} {}
    // The comma operator runs the base display for its effect on the controls, then drops its
    // result and always answers 0.
    DWORD Show(Shown& s) const override { return ShowVariableFields::Show(s), 0; }
};
}  // namespace

class QorGroupConfigPolledVars : public ConfigPolledVarsGroup {
public:
    QorGroupConfigPolledVars() {
        bind(kControl1, {Control1});
        bind(kTag1, {Tag1});
        bind("wnc41145_PolledVariableCode1", {Type1}, ShowPolledVariable(Value1, Unit1));
        bind("wnc41144_PollingControlCode2", {Control2});
        bind("str41140_PollingTag2_Str8", {Tag2});
        bind("wnc41146_PolledVariableCode2", {Type2}, ShowPolledVariable(Value2, Unit2));
        // The two flags have no controls of their own; they are bound so that the methods below
        // can read them.
        bind(kCompensates);
        bind(kUsesExternalTemperature);
    }
    // The second argument is the fallback, so a flag without a value counts as off. The default
    // fallback of -1 would pass the test and count as on.
    bool IsPressureCompensationEnabled() override { return ValueOf(kCompensates, 0) != 0; }
    bool IsExternalTemperatureEnabled() override { return ValueOf(kUsesExternalTemperature, 0) != 0; }
};

class QorGroupConfigPolledVarsTarn : public ConfigPolledVarsTarnGroup {
public:
    QorGroupConfigPolledVarsTarn() {
        bind(kControl1, {Control1});
        bind(kTag1, {Tag1});
    }
};

static const OfferGroups<QorGroupConfigPolledVars, QorGroupConfigPolledVarsTarn> offered;
