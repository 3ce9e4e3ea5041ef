// The controls of the screens that fix, trim and read outputs and inputs.
#pragma once
#include "client/device/kinds/groupbase.h"

namespace FixDialog {
// The enumerators convert to int without a cast, as the rows and GetDlgItem want them. Where
// outputs.ids.h lists the same name it has the same number, so a change has to be made in both.
enum Id : int {
    Level = 1055,  ///< typed by the user
    PresentOutput = 1057,
    OutputUnit = 1065,
    Fix = 1058,
    Unfix = 1059,
    FixedLabel = 1371,
    Milliamp1Fixed = 1372,
    Milliamp2Fixed = 1375,
    FrequencyFixed = 1342,
    TransmitterFailure = 1343,
    SensorFailure = 1344,
};
}

namespace TrimDialog {
// Trim's main dialog mixes these with Fix (1058), PresentOutput (1057) and OutputUnit (1065), so
// none of them may coincide. Reading is on the pages, not in the main dialog.
enum Id : int { Reading = 1060, Back = 1061, Next = 1062, Finish = 1063 };  // with Fix and PresentOutput
}

namespace FixDODialog {
// Has no enumerators, but with int fixed beneath it may hold any int, which is what makes Id{1700}
// in the table valid.
enum Id : int {};
// The controls that belong to one discrete output.
struct Output {
    Id box, state, fixed, on, off, unfix;
};
// One row for each text in IDS_DISCRETE_OUTPUTS, counted from 0. Box, on, off and unfix could be
// computed, as 1710, 1711, 1712 and 1713 for the second output; state and fixed follow no such
// step, hence a table.
inline constexpr Output kOutputs[] = {
    {Id{1700}, Id{1608}, Id{1597}, Id{1701}, Id{1702}, Id{1703}},
    {Id{1710}, Id{1620}, Id{1602}, Id{1711}, Id{1712}, Id{1713}},
    {Id{1720}, Id{1625}, Id{1598}, Id{1721}, Id{1722}, Id{1723}},
};
// The values that FixDiscreteOutput takes as its state. Releasing is a state too, so there is no
// separate call for it.
enum State : int { Off = 0, On = 1, Released = 255 };
}  // namespace FixDODialog

namespace InputDialog {
// Input1 and Input2 aren't neighbours, so the one can't be reached by counting from the other.
enum Id : int {
    Input = 1744,
    Input1 = 1888,
    Input2 = 1747,
    Frequency = 1894,
    Flow = 1896,
    FlowUnit = 1897,
    Total = 1898,
    TotalUnit = 1899,
    Inventory = 1900,
    InventoryUnit = 1901,
    ResetTotal = 1902,
};
}

// The frequency groups implement this too, and their value is then in Hz. The methods aren't pure:
// a group overrides what it can do, and the rest answers kNotOffered like any other failed call.
struct IFixMa : GroupInterface {
    virtual DWORD FixOutput(float /*value*/) { return kNotOffered; }
    virtual DWORD UnfixOutput() { return kNotOffered; }
};
inline constexpr KindFacts kFixFrequencyKind{L"FIX_FREQUENCY", Modbus};
using FixFrequencyGroup =
    GroupOf<kFixFrequencyKind, IFixMa, class QorGroupFixFrequency, class HartQorGroupFixFrequency>;
using FixFrequencyTarnGroup =
    GroupOf<kFixFrequencyKind, IFixMa, class QorGroupFixFrequencyTarn, class HartQorGroupFixFrequencyTarn>;

// The Read methods return a result and deliver through the pointer. The Get methods return the
// number itself, so here kNotOffered stands in the place of an assignment.
struct ICalFixDOUpdate : GroupInterface {
    virtual DWORD ReadChannelBAssignment(int*) { return kNotOffered; }
    virtual DWORD ReadChannelCAssignment(int*) { return kNotOffered; }
    virtual int GetChannelBAssignment() { return kNotOffered; }
    virtual int GetChannelCAssignment() { return kNotOffered; }
};
struct ICalFixDO : ICalFixDOUpdate {
    /// State 0, 1, or 255 to release it.
    virtual DWORD FixDiscreteOutput(int /*output*/, int /*state*/) { return kNotOffered; }
};
// The HART name is given separately because it is spelled differently: FIXDO, without the first
// underscore.
inline constexpr KindFacts kFixDOKind{.name = L"FIX_DO_UPDATE", .active = Modbus | Hart, .hartName = L"FIXDO_UPDATE"};
using FixDOGroup = GroupOf<kFixDOKind, ICalFixDO, class QorGroupFixDO, class HartQorGroupFixDO>;
using FixDOPikeGroup = GroupOf<kFixDOKind, ICalFixDO, class QorGroupFixDOPike, class HartQorGroupFixDOPike>;

// The groups below share these facts and differ in their classes; the last one names a HART class
// only. Writing "class" inside the argument list declares each of them on the spot, so their
// headers aren't needed here.
inline constexpr KindFacts kFixMa1OutKind{L"FIX_MAOUT1", Modbus};
using FixMa1OutGroup = GroupOf<kFixMa1OutKind, IFixMa, class QorGroupFixMa1Out, class HartQorGroupFixMa1Out>;
using FixMa1OutTarnGroup =
    GroupOf<kFixMa1OutKind, IFixMa, class QorGroupFixMa1OutTarn, class HartQorGroupFixMa1OutTarn>;
using FixMa1Out_SornGroup = GroupOf<kFixMa1OutKind, IFixMa, class HartQorGroupFixMa1Out_Sorn>;

inline constexpr KindFacts kFixMa2OutKind{L"FIX_MAOUT2", Modbus};
using FixMa2OutGroup = GroupOf<kFixMa2OutKind, IFixMa, class QorGroupFixMa2Out, class HartQorGroupFixMa2Out>;
using FixMa2OutTarnGroup =
    GroupOf<kFixMa2OutKind, IFixMa, class QorGroupFixMa2OutTarn, class HartQorGroupFixMa2OutTarn>;

// Repeats the fix methods instead of deriving from IFixMa, so a cast to IFixMa fails for a trim
// group. The trims take what the meter shows, not the nominal level: with the output fixed at 4 mA
// and a meter at 4.03, Trim4mA gets 4.03.
struct ICalTrimMa : GroupInterface {
    virtual DWORD FixOutput(float /*milliamps*/) { return kNotOffered; }
    virtual DWORD UnfixOutput() { return kNotOffered; }
    virtual DWORD Trim4mA(float /*measured*/) { return kNotOffered; }
    virtual DWORD Trim20mA(float /*measured*/) { return kNotOffered; }
};
inline constexpr KindFacts kTrimMaKind{L"MA TRIM", Modbus};
using TrimMa1Group = GroupOf<kTrimMaKind, ICalTrimMa, class QorGroupTrimMa1, class HartQorGroupTrimMa1>;
using TrimMa2Group = GroupOf<kTrimMaKind, ICalTrimMa, class QorGroupTrimMa2, class HartQorGroupTrimMa2>;

// INothing, since these groups have items to read and no commands.
inline constexpr KindFacts kReadDiKind{L"READ_DI", Modbus | Hart};
using ReadDiGroup = GroupOf<kReadDiKind, INothing, class QorGroupReadDi, class HartQorGroupReadDi>;
using ReadDiPikeGroup = GroupOf<kReadDiKind, INothing, class QorGroupReadDiPike, class HartQorGroupReadDiPike>;

struct IReadFi : GroupInterface {
    virtual DWORD ResetFrequencyInputTotal() { return kNotOffered; }
};
inline constexpr KindFacts kReadFiPikeKind{L"READ_FI", Modbus | Hart};
using ReadFiPikeGroup = GroupOf<kReadFiPikeKind, IReadFi, class QorGroupReadFiPike, class HartQorGroupReadFiPike>;
