/*
 * Ties the variables of enhanced density to the controls that show them, and declares what a
 * screen can ask of the device group behind it. kRows holds one row per variable with its label,
 * value and unit controls, and RowOf finds a row by variable code. IEDProcessVars supplies the
 * mode and the curve. Both group types share that interface and one set of kind facts, and differ
 * only in the class that implements them.
 */
#pragma once
#include "catalogue/variables.h"
#include "client/device/kinds/groupbase.h"

namespace EdProcessVarsDialog {
enum Id : int { ActiveCurve = 1519, Extrapolation = 1549, BadFit = 1550 };
struct VariableRow {
    int variable;
    Id label, value, unit;
    // Takes plain ints because a number doesn't convert to Id by itself, so the table below can be
    // written without casts.
    constexpr VariableRow(int code, int l, int v, int u) : variable(code), label(Id(l)), value(Id(v)), unit(Id(u)) {}
};
inline constexpr VariableRow kRows[] = {
    {Variable::EdStandardVolumeFlow, 1013, 1449, 1019},
    {Variable::EdStandardVolumeTotal, 1014, 1450, 1020},
    {Variable::EdStandardVolumeInventory, 1015, 1451, 1021},
    {Variable::EdNetMassFlow, 2303, 2304, 2305},
    {Variable::EdNetMassTotal, 1556, 1546, 1547},
    {Variable::EdNetMassInventory, 1016, 1452, 1017},
    {Variable::EdNetVolumeFlow, 2306, 2307, 2308},
    {Variable::EdNetVolumeTotal, 1024, 2309, 2310},
    {Variable::EdNetVolumeInventory, 2311, 2312, 2313},
    {Variable::EdDensityAtReference, 1023, 1005, 1025},
    {Variable::EdDensitySG, 1470, 1548, 1026},
    {Variable::EdConcentration, 1031, 1030, 1032},
    {Variable::EdDensityBaume, 1028, 1018, 1029},
};
// The variable must have a row: the loop stops only at a match and has no end test.
constexpr const VariableRow& RowOf(int variable) {
    const VariableRow* row = kRows;
    while (row->variable != variable) ++row;
    return *row;
}
}  // namespace EdProcessVarsDialog

struct IEDProcessVars : GroupInterface {
    struct Curve {
        int index = -1;  ///< -1: not known
        CString name, concentrationUnit;
        // Compares index, name and unit, so a curve that is only renamed counts as a different
        // one.
        bool operator==(const Curve&) const = default;
    };
    virtual int GetEDMode() { return -1; }
    /// The active curve's index, with the texts of whichever curve the transmitter tells of at present.
    virtual Curve GetCurve() { return {}; }
    /// With its own texts. The failure is that of putting the curve selected for configuration back.
    virtual DWORD ReadActiveCurve(Curve* out) { return *out = GetCurve(), 0; }
};
inline constexpr KindFacts kEDProcessVarsKind{L"ED_PROCESS_VAR", Modbus};
using EDProcessVarsGroup = GroupOf<kEDProcessVarsKind, IEDProcessVars, class QorGroupEDProcessVars>;
using EDProcessVarsNickelGroup = GroupOf<kEDProcessVarsKind, IEDProcessVars, class QorGroupEDProcessVarsNickel>;
