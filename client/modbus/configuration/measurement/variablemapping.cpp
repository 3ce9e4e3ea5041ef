/*
 * Assigns process variables to the primary, secondary and tertiary outputs on two pages. The
 * fuller page adds the quaternary one and refills the choices from the API setting.
 */
#include "client/device/displays/variabledisplays.h"
#include "client/views/configuration/measurement/variablemapping.h"

using namespace VariableMappingDialog;

template <class Kind>
class ThreeVariables : public Kind {
protected:
    ThreeVariables() {
        this->bind("wnc40012_PrimaryMAOVariableCode", {Primary});
        this->bind("wnc40013_SecondaryVariableCodeHART", {Secondary});
        this->bind("wnc40014_FreqPulseOutputVariableCode", {Tertiary});
    }
};

class QorGroupConfigVariableMapping : public ThreeVariables<ConfigVariableMappingGroup> {
public:
    QorGroupConfigVariableMapping() {
        bind("wnc40015_QuaternaryVariableCodeHART", {Quaternary});
        // The flag has no control; its display works on the four variable boxes instead. bind()
        // may return null, so the item is marked as required only if it exists.
        if (auto* api = bind("b00072_EnableAPI2540", {}, RefillCodeCombos{Primary, Secondary, Tertiary, Quaternary}))
            api->isValueRequired = true;
    }
};
class QorGroupConfigVariableMappingTarn : public ThreeVariables<ConfigVariableMappingTarnGroup> {};

static const OfferGroups<QorGroupConfigVariableMapping, QorGroupConfigVariableMappingTarn> offered;
