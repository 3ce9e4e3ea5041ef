// The variables that the transmitter's own display shows.
#include "client/device/displays/variabledisplays.h"
#include "client/modbus/monitoring/displayvariables.h"
#include "client/views/monitoring/ppivars.h"

namespace {
// Screen counts from 1, so it is lowered by one wherever it serves as an index.
template <int Screen, class Kind>
class PpiVars : public Kind {
public:
    // Returns -1 for a variable that isn't on this screen. Variables count from 1 as well:
    // variable 6 is entry 5 of the registers.
    int GetDisplayVariableCode(int variable) override {
        return PpiVarsDialog::PlaceOf(variable, Screen) < 0 ? -1 : this->ValueOf(kDisplayVariables[variable - 1]);
    }

protected:
    PpiVars() {
        for (int i = 0; i < 4; ++i) {
            const PpiVarsDialog::Row& row = PpiVarsDialog::kRows[Screen - 1][i];
            // Four variables to a screen: on screen 2 the row i = 1 gets entry 4 * 1 + 1 = 5,
            // which is the sixth variable.
            this->bind(kDisplayVariables[4 * (Screen - 1) + i], {row.name},
                       ShowVariableFields{{VariableField::Name, {row.name}},
                                          {VariableField::Value, {row.value}},
                                          {VariableField::Units, {row.unit}}});
        }
    }
};
}  // namespace

// The screens differ only in their number and their base group, so the template does all the work.
class QorGroupPpiVarsScreen1Pike : public PpiVars<1, PpiVarsScreen1PikeGroup> {};
class QorGroupPpiVarsScreen2Pike : public PpiVars<2, PpiVarsScreen2PikeGroup> {};
class QorGroupPpiVarsScreen3Pike : public PpiVars<3, PpiVarsScreen3PikeGroup> {};
class QorGroupPpiVarsScreen4Pike : public PpiVars<4, PpiVarsScreen4PikeGroup> {};
class QorGroupPpiVarsScreen5Pike : public PpiVars<5, PpiVarsScreen5PikeGroup> {};

static const OfferGroups<QorGroupPpiVarsScreen1Pike, QorGroupPpiVarsScreen2Pike, QorGroupPpiVarsScreen3Pike,
                         QorGroupPpiVarsScreen4Pike, QorGroupPpiVarsScreen5Pike>
    offered;
