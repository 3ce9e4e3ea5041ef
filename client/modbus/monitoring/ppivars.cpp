// The variables that the transmitter's own display shows.
#include "client/device/kinds/groups.h"
#include "client/device/displays/variabledisplays.h"
#include "client/views/monitoring/ppivars.ids.h"

namespace {
constexpr Register kVariables[] = {
    "wnc41117_DisplayProcessVariable1",  "wnc41118_DisplayProcessVariable2",  "wnc41119_DisplayProcessVariable3",
    "wnc41120_DisplayProcessVariable4",  "wnc41121_DisplayProcessVariable5",  "wnc41122_DisplayProcessVariable6",
    "wnc41123_DisplayProcessVariable7",  "wnc41124_DisplayProcessVariable8",  "wnc41125_DisplayProcessVariable9",
    "wnc41126_DisplayProcessVariable10", "wnc41127_DisplayProcessVariable11", "wnc41128_DisplayProcessVariable12",
    "wnc41129_DisplayProcessVariable13", "wnc41130_DisplayProcessVariable14", "wnc41131_DisplayProcessVariable15",
    "wnc41362_DisplayProcessVariable16", "wnc41363_DisplayProcessVariable17", "wnc41364_DisplayProcessVariable18",
    "wnc41365_DisplayProcessVariable19", "wnc41366_DisplayProcessVariable20",
};

template <int Screen, class Kind>
class PpiVars : public Kind {
public:
    int GetDisplayVariableCode(int variable) override {
        return PpiVarsDialog::PlaceOf(variable, Screen) < 0 ? -1 : this->ValueOf(kVariables[variable - 1]);
    }

protected:
    PpiVars() {
        for (int i = 0; i < 4; ++i) {
            const PpiVarsDialog::Row& row = PpiVarsDialog::kRows[Screen - 1][i];
            this->bind(kVariables[4 * (Screen - 1) + i], {row.name},
                       ShowVariableFields{{VariableField::Name, {row.name}},
                                          {VariableField::Value, {row.value}},
                                          {VariableField::Units, {row.unit}}});
        }
    }
};
}  // namespace

class QorGroupPpiVarsScreen1Pike : public PpiVars<1, PpiVarsScreen1PikeGroup> {};
class QorGroupPpiVarsScreen2Pike : public PpiVars<2, PpiVarsScreen2PikeGroup> {};
class QorGroupPpiVarsScreen3Pike : public PpiVars<3, PpiVarsScreen3PikeGroup> {};
class QorGroupPpiVarsScreen4Pike : public PpiVars<4, PpiVarsScreen4PikeGroup> {};
class QorGroupPpiVarsScreen5Pike : public PpiVars<5, PpiVarsScreen5PikeGroup> {};

static const OfferGroups<QorGroupPpiVarsScreen1Pike, QorGroupPpiVarsScreen2Pike, QorGroupPpiVarsScreen3Pike,
                         QorGroupPpiVarsScreen4Pike, QorGroupPpiVarsScreen5Pike>
    offered;
