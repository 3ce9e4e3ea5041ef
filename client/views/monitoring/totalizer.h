// Controls of the totalizer screens, as the groups fill them.
#pragma once
#include "catalogue/variables.h"
#include "client/device/kinds/groupbase.h"

namespace TotalizerDialog {
// The fixed underlying type lets an Id hold any int, so the tables below can use 1071 and the like
// although just two ids have names.
enum Id : int { VolumeBox = 1012, FlowOnlyReset = 1484 };

/// A flow, its total and its inventory. 0: the screen has no such control.
struct Counter {
    // One line of a counter. Numbers come back in other roles: 1346 is the inventory reset of
    // kMass but the inventory label of kInput, so an id means something only together with its
    // counter.
    struct Row {
        Id label, value, unit, reset;
        // Takes plain ints, as an int doesn't turn into an Id by itself. A row of three numbers
        // gets reset 0, as each flow row below does.
        constexpr Row(int l, int v, int u, int r = 0) : label(Id(l)), value(Id(v)), unit(Id(u)), reset(Id(r)) {}
    } flow, total, inventory;
};
// Each counter is given as flow, total and inventory. kNetMass and kNetVolume are copies, so they
// must come after the Pike tables in this declaration. kInput has no button for its inventory
// alone, hence a reset of 0 there.
inline constexpr Counter kMass{{1071, 1026, 1003}, {1072, 1027, 1293, 1342}, {1345, 1028, 1294, 1346}},
    kVolume{{1013, 1016, 1019}, {1014, 1017, 1020, 1343}, {1015, 1018, 1021, 1347}},
    kGas{{0, 1032, 1033}, {0, 1035, 1034, 1344}, {0, 1038, 1037, 1349}},  // in the place of a volume
    kPikeMass{{2005, 2006, 2007}, {1024, 1027, 2008, 2019}, {1025, 1028, 2009, 2025}},
    kPikeVolume{{2010, 2012, 2015}, {1014, 2013, 2016, 2020}, {2011, 2014, 2017, 2026}},
    kInput{{1072, 1029, 1004}, {1073, 1030, 1295, 1342}, {1346, 1031, 1296}},
    kApiVolume{{1014, 1449, 1022}, {1015, 1450, 1023, 1343}, {1024, 1451, 1025, 1347}},
    kReferenceVolume{{2190, 2191, 2192}, {2193, 2194, 2195, 2199}, {2196, 2197, 2198, 2200}}, kNetMass = kPikeMass,
                                                                                              kNetVolume = kPikeVolume;
// Pairs a counter's controls with the first of its variables. It refers to the counter instead of
// copying it, so in a constant table the counter must have static storage, as those above do.
struct EdCounter {
    const Counter& counter;
    int flow;  ///< its variable; those of total and inventory follow
};
inline constexpr EdCounter kEdCounters[] = {{kReferenceVolume, Variable::EdStandardVolumeFlow},
                                            {kNetMass, Variable::EdNetMassFlow},
                                            {kNetVolume, Variable::EdNetVolumeFlow}};

/// The buttons for all counters together.
struct AllButtons {
    Id reset, start, stop, resetInventories;
};
inline constexpr AllButtons kAll{Id(1067), Id(1068), Id(1069), Id(1350)},
    kPikeAll{Id(2021), Id(2022), Id(2023), Id(2024)};  // also of enhanced density
}  // namespace TotalizerDialog

// What a screen may ask of a totalizer group. TotalizerView calls the DWORD operations through
// member pointers, so a new button needs an entry in its table of actions, not a handler. Each of
// them answers kNotOffered until a group overrides it; a group thus states just what it can do.
struct ITotalizerControl : GroupInterface {
    virtual DWORD ResetMassTotal() { return kNotOffered; }
    virtual DWORD ResetAllTotals() { return kNotOffered; }
    virtual DWORD ResetAllInventories() { return kNotOffered; }
    virtual DWORD ResetVolumeTotal() { return kNotOffered; }
    virtual DWORD ResetGasStdVolTotal() { return kNotOffered; }
    virtual DWORD ResetMassInventory() { return kNotOffered; }
    virtual DWORD ResetVolumeInventory() { return kNotOffered; }
    virtual DWORD ResetApiGsvInventory() { return kNotOffered; }
    virtual DWORD ResetFrequencyInputTotal() { return kNotOffered; }
    virtual DWORD StartTotalizers() { return kNotOffered; }
    virtual DWORD StopTotalizers() { return kNotOffered; }
    // False keeps the button for all inventories hidden, see TotalizerView::OnValuesShown.
    virtual bool CanResetInventories() { return false; }
    virtual int GetEnhancedDensityMode() { return -1; }
    virtual DWORD ResetEdReferenceVolumeTotal() { return kNotOffered; }
    virtual DWORD ResetEdVolumeInventory() { return kNotOffered; }
    virtual DWORD ResetEdNetMassInventory() { return kNotOffered; }
    virtual DWORD ResetEdNetVolumeInventory() { return kNotOffered; }
};
inline constexpr KindFacts kTotalizerControlKind{L"TOTALIZER_CONTROL", Modbus};
using TotalizerControlGroup = GroupOf<kTotalizerControlKind, ITotalizerControl, class QorGroupTotalizerControl,
                                      class HartQorGroupTotalizerControl>;
using TotalizerControlPikeGroup = GroupOf<kTotalizerControlKind, ITotalizerControl, class QorGroupTotalizerControlPike,
                                          class HartQorGroupTotalizerControlPike>;

// Has the same text as kTotalizerControlKind and differs in the protocol, so the text alone
// doesn't identify a kind.
inline constexpr KindFacts kHartTotalizerControlKind{L"TOTALIZER_CONTROL", Hart};
using TotalizerControlSornGroup =
    GroupOf<kHartTotalizerControlKind, ITotalizerControl, class HartQorGroupTotalizerControlSorn>;
using TotalizerControlWendGroup =
    GroupOf<kHartTotalizerControlKind, ITotalizerControl, class HartQorGroupTotalizerControlWend>;

// Its groups give NoGroup where those of kTotalizerControlKind name a second class.
inline constexpr KindFacts kEDTotalizerControlKind{L"ED_TOTALIZER_CONTROL", Modbus};
using EDTotalizerControlGroup =
    GroupOf<kEDTotalizerControlKind, ITotalizerControl, class QorGroupEDTotalizerControl, NoGroup>;
using EDTotalizerControlNickelGroup =
    GroupOf<kEDTotalizerControlKind, ITotalizerControl, class QorGroupEDTotalizerControlNickel, NoGroup>;

inline constexpr KindFacts kTotalizerControlAPIKind{L"H_API_TOTALIZER_CONTROL", Modbus | Hart};
using TotalizerControlAPIGroup = GroupOf<kTotalizerControlAPIKind, ITotalizerControl, class QorGroupTotalizerControlAPI,
                                         class HartQorGroupTotalizerControlAPI>;
