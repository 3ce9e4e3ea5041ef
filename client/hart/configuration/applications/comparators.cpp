/*
 * Shows and edits one process comparator at a time. Its watched variable and its parameters come
 * from two read commands that follow the same index, and each has its own write command. Selecting
 * another comparator stores the new index and asks the two in the order of the follow calls, so an
 * error from the assignment leaves the parameters unread.
 */
#include "client/device/displays/variabledisplays.h"
#include "client/hart/configuration/indexedgroup.h"
#include "client/views/configuration/applications/comparators.h"

class HartQorGroupConfigEventsPike : public IndexedGroup<ConfigEventsPikeGroup> {
public:
    HartQorGroupConfigEventsPike() {
        using namespace ComparatorsDialog;
        const ItemRef variable = m_assignment["byProcessVariableCode"];
        bind(m_parameters["byProcessComparatorIndex"], {Comparator});
        bind(variable, {Watched}, through(m_writeAssignment));
        bind(m_parameters["byProcessComparatorAction"], {Action}, through(m_writeParameters));
        bind(m_parameters["sfpSetpointA"], {LowSetpoint}, through(m_writeParameters));
        bind(m_parameters["sfpSetpointB"], {HighSetpoint}, through(m_writeParameters));
        // One unit field serves both setpoints, and its text is looked up with the help of the
        // watched variable.
        bind(m_parameters["bySetpointUnitsCode"], {LowUnit, HighUnit}, ShowVariableUnitText{variable});
        follow(m_assignment);
        follow(m_parameters);
    }
    DWORD SelectProcessComparator(int index) override { return Select(index); }

private:
    C238_ReadProcessComparatorVarAssignment m_assignment{*this};
    C237_WriteProcessComparatorVarAssignment m_writeAssignment{*this};
    C240_ReadProcessComparatorParameters m_parameters{*this};
    C239_WriteProcessComparatorParameters m_writeParameters{*this};
};

static const OfferGroups<HartQorGroupConfigEventsPike> offered;
