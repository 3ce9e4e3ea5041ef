/*
 * Binds the two event rows of the page. Each event has two read commands of its own, one for the
 * assigned variable and one for type, setpoint and unit, and both are refreshed with the event
 * number, 0 or 1. The two write commands are shared by the events.
 */
#include "client/device/displays/variabledisplays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/applications/events.h"

using namespace EventsDialog;

class HartQorGroupConfigEvents : public ConfigEventsGroup {
public:
    HartQorGroupConfigEvents() {
        Bind(0, Variable1, Type1, Setpoint1, Unit1);
        Bind(1, Variable2, Type2, Setpoint2, Unit2);
    }

private:
    void Bind(int event, Id variable, Id type, Id setpoint, Id unit) {
        auto& assignment = m_assignments[event];
        auto& parameters = m_parameters[event];
        bind(assignment["byEventVarCode"], {variable}, through(m_writeAssignment));
        bind(parameters["byEventTypeCode"], {type}, through(m_writeParameters));
        bind(parameters["sfpEventSetpoint"], {setpoint}, through(m_writeParameters));
        // The text of the unit depends on the variable assigned to the same event, so both items
        // must come from the same array index.
        bind(parameters["byEventSetpointUnitsCode"], {unit}, ShowVariableUnitText{assignment["byEventVarCode"]});
        refresh(assignment, {event});
        refresh(parameters, {event});
    }

    // One object for each event, so that the reply for event 1 doesn't replace the one for event
    // 0.
    C203_ReadEventVarAssignment m_assignments[2] = {C203_ReadEventVarAssignment(*this),
                                                    C203_ReadEventVarAssignment(*this)};
    C200_ReadEventParameters m_parameters[2] = {C200_ReadEventParameters(*this), C200_ReadEventParameters(*this)};
    C202_WriteEventVarAssignment m_writeAssignment{*this};
    C201_WriteEventParameters m_writeParameters{*this};
};

static const OfferGroups<HartQorGroupConfigEvents> offered;
