/*
 * Binds the process comparator page to one index register and a set of ComparatorX registers
 * without a number of their own. SelectProcessComparator moves the index by writing the item that
 * the constructor bound to Comparator.
 */
#include "client/device/displays/variabledisplays.h"
#include "client/views/configuration/applications/comparators.h"

using namespace ComparatorsDialog;

class QorGroupConfigEventsPike : public ConfigEventsPikeGroup {
public:
    QorGroupConfigEventsPike() {
        bind("wnc40609_ProcessComparatorIndex", {Comparator});
        bind("wnc40610_ProcessComparatorXAction", {Action});
        // Both setpoints are compared with one watched variable, so its unit goes to two labels.
        bind("wnc40615_ProcessComparatorXVarCode", {Watched}, ShowUnitsOfVariable{LowUnit, HighUnit});
        bind("sfp40611_ProcessComparatorXSetpointA", {LowSetpoint});
        bind("sfp40613_ProcessComparatorXSetpointB", {HighSetpoint});
    }
    DWORD SelectProcessComparator(int index) override {
        return WriteItem(FindItemByControl(Comparator), VARIANT(index));
    }
};

static const OfferGroups<QorGroupConfigEventsPike> offered;
