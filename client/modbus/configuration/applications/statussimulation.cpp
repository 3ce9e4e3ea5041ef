/*
 * Binds eight fixed status words and the switch that enables fixed status mode. The words lie in
 * two address runs, 40647 to 40652 for 419 to 424, and 40621 to 40622 for 433 and 434, so the
 * addresses do not follow the word numbers throughout.
 */
#include "client/views/configuration/applications/statussimulation.h"

using namespace StatusSimulationDialog;

class QorGroupConfigStatusSimulation : public ConfigStatusSimulationGroup {
public:
    QorGroupConfigStatusSimulation() {
        bind("wbf40647_FixedStatusReg419", {Word419});
        bind("wbf40648_FixedStatusReg420", {Word420});
        bind("wbf40649_FixedStatusReg421", {Word421});
        bind("wbf40650_FixedStatusReg422", {Word422});
        bind("wbf40651_FixedStatusReg423", {Word423});
        bind("wbf40652_FixedStatusReg424", {Word424});
        bind("wbf40621_FixedStatusReg433", {Word433});
        bind("wbf40622_FixedStatusReg434", {Word434});
        bind("b00077_EnableFixedStatusMode", {EnableFixedStatus});
    }
};

static const OfferGroups<QorGroupConfigStatusSimulation> offered;
