// The variables that the transmitter's own display shows, over HART.
#include "catalogue/variables.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/monitoring/ppivars.h"

namespace {
// Screen counts from 1, as the rows and the display positions below subtract 1 from it. It must
// agree with the view group given as Kind.
template <int Screen, class Kind>
class HartPpiVars : public Kind {
public:
    // A variable that has no place on this screen gives -1; otherwise the code last read for its
    // row is returned.
    int GetDisplayVariableCode(int variable) override {
        const int place = PpiVarsDialog::PlaceOf(variable, Screen);
        return place < 0 ? -1 : this->ValueOf(m_slots[place].variable);
    }
    /// The display says which variables it shows; command 33 then reads those.
    DWORD ReadSpecialData() override {
        // Positions run on across the screens, four to each: row 1 of screen 3 is 4 * 2 + 1 = 9.
        // The code is taken after each request because the next one overwrites the same item. A
        // failed request leaves the row's former code in place.
        for (int i = 0; i < 4 && m_display; ++i)
            if (!this->ask(*m_display.command, {4 * (Screen - 1) + i}))
                m_variables[std::size_t(i)] = this->ValueOf(m_display, Variable::None);
        // Only a suspension is passed on; any other result becomes 0.
        return this->ask(m_vars, m_variables) == QOR_S_READ_SUSPENDED ? QOR_S_READ_SUSPENDED : 0;
    }

protected:
    HartPpiVars() {
        for (int i = 0; i < 4; ++i) {
            const PpiVarsDialog::Row& row = PpiVarsDialog::kRows[Screen - 1][i];
            const Slot& slot = m_slots[i];
            this->bind(slot.variable, {row.name}, ShowProcessVariableName{});
            this->bind(slot.unit, {row.unit}, ShowUnitTextForCode{slot.variable});
            this->bind(slot.value, {row.value});
        }
        // Both commands need arguments that are worked out during the read, so ReadSpecialData
        // sends them.
        if (m_display) this->onDemand(*m_display.command);
        this->onDemand(m_vars);
    }

private:
    struct Slot {
        ItemRef variable, unit, value;
    };
    C033_ReadTransmitterVars m_vars{*this};
    // Built from m_vars, which must therefore stay declared above.
    const Slot m_slots[4] = {{m_vars["byVarCode0"], m_vars["byUnitsCode0"], m_vars["sfpDataValue0"]},
                             {m_vars["byVarCode1"], m_vars["byUnitsCode1"], m_vars["sfpDataValue1"]},
                             {m_vars["byVarCode2"], m_vars["byUnitsCode2"], m_vars["sfpDataValue2"]},
                             {m_vars["byVarCode3"], m_vars["byUnitsCode3"], m_vars["sfpDataValue3"]}};
    const ItemRef m_display = this->item(Opc::PikeDisplay);
    // Kept between reads; rows start as None and remain so if there is no display item.
    Arguments m_variables = Arguments(4, Variable::None);
};
}  // namespace

class HartQorGroupPpiVarsScreen1Pike : public HartPpiVars<1, PpiVarsScreen1PikeGroup> {};
class HartQorGroupPpiVarsScreen2Pike : public HartPpiVars<2, PpiVarsScreen2PikeGroup> {};
class HartQorGroupPpiVarsScreen3Pike : public HartPpiVars<3, PpiVarsScreen3PikeGroup> {};
class HartQorGroupPpiVarsScreen4Pike : public HartPpiVars<4, PpiVarsScreen4PikeGroup> {};
class HartQorGroupPpiVarsScreen5Pike : public HartPpiVars<5, PpiVarsScreen5PikeGroup> {};

static const OfferGroups<HartQorGroupPpiVarsScreen1Pike, HartQorGroupPpiVarsScreen2Pike, HartQorGroupPpiVarsScreen3Pike,
                         HartQorGroupPpiVarsScreen4Pike, HartQorGroupPpiVarsScreen5Pike>
    offered;
