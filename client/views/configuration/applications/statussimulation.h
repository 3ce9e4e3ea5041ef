/*
 * Numbers the fixed status check box and the hidden status words, and names their group; the
 * alarms' own boxes are numbered in the page.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace StatusSimulationDialog {
enum Id : int {
    EnableFixedStatus = 2469,
    /* The following ones count up from here, so Word424 is 2501 and Word433 is 2502. A word put in
       between shifts those after it. */
    Word419 = 2496,
    Word420,
    Word421,
    Word422,
    Word423,
    Word424,
    Word433,
    Word434,
};
}

inline constexpr KindFacts kConfigStatusSimulationKind{L"STATUS_SIM", Modbus};
using ConfigStatusSimulationGroup =
    GroupOf<kConfigStatusSimulationKind, INothing, class QorGroupConfigStatusSimulation, NoGroup>;
