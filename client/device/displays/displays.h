// How values become text. A display is a type; its members are the parameters that a group's constructor gives it:
//     bind(vars["byUnitsCode0"], {MassUnits}, ShowUnitCode{L"MassFlowUnit", Opc::MassFlowText});
#pragma once
#include "client/device/group/group.h"
#include <variant>

/// A table of unit codes, and where the user's own name of a special unit stands.
struct Units {
    const wchar_t* table;
    std::variant<std::monostate, Opc, ItemRef> special = {};
};

/// What shows a unit in the item's own controls.
struct UnitDisplay : Display {
    bool TellsUnit(const ClientSideItem&, int control) const override;
};
/// The unit's name. A special unit's is read from the transmitter.
struct ShowUnitCode : UnitDisplay {
    std::vector<Units> units;  ///< the first table that knows the code counts
    ShowUnitCode(const wchar_t* table) : units{{table}} {}
    ShowUnitCode(const wchar_t* table, Opc special) : units{{table, special}} {}
    ShowUnitCode(std::vector<Units> u) : units(std::move(u)) {}
    DWORD Show(Shown&) const override;
};
/// Of the companion item that holds a special unit's name, in the unit's controls. Not for code combos: they select by
/// the unit's code.
struct ShowSpecialUnitLabel : Display {
    DWORD Show(Shown&) const override;
};
/// Of whichever process variable the item `variable` names.
struct VariableUnitDisplay : UnitDisplay {
    ItemRef variable;
    explicit VariableUnitDisplay(ItemRef v) : variable(std::move(v)) {}
    ClientSideItem* FindVariable(const QorGroup&) const override;
};
struct ShowUnitTextForCode : VariableUnitDisplay {
    bool ofTotal = false;
    using VariableUnitDisplay::VariableUnitDisplay;
    DWORD Show(Shown&) const override;
};
/// In which that variable's flow is totalled: the item has a unit of either.
struct ShowTotalUnit : UnitDisplay {
    int variable;
    explicit ShowTotalUnit(int v) : variable(v) {}
    DWORD Show(Shown&) const override;
};
/// The same for the variable that another item names.
struct ShowTotalUnitTextForCode : ShowUnitTextForCode {
    explicit ShowTotalUnitTextForCode(ItemRef v) : ShowUnitTextForCode(std::move(v)) { ofTotal = true; }
};

/// "1" when a bit of the mask is set, else "0".
struct ShowStatusBit : Display {
    DWORD mask;
    explicit ShowStatusBit(DWORD m) : mask(m) {}
    DWORD Show(Shown&) const override;
};
/// The same, and the state in words in another control.
struct ShowEventStateBit : ShowStatusBit {
    ControlId stateText;
    const wchar_t* table;
    ShowEventStateBit(DWORD m, ControlId text, const wchar_t* t = L"EventState")
        : ShowStatusBit(m), stateText(text), table(t) {}
    DWORD Show(Shown&) const override;
};
struct ShowProcessVariableName : Display {
    DWORD Show(Shown&) const override;
};
/// Of the pick-off amplitude: it follows from the device type.
struct ShowPickOffUnit : Display {
    DWORD Show(Shown&) const override;
};

// ---- Texts of units for screens. Empty for a special unit; then the user's own name has to be asked for.
DWORD GetUnitText(int unitCode, int variableCode, CString& text);
DWORD GetTotalUnitText(int unitCode, int variableCode, CString& text);  ///< of a rate's unit: that of what it counts
/// Reads the name of a variable's special unit; the group gets the item that holds it when it lacks it.
DWORD GetSpecialUnitText(QorGroup&, const ClientSideItem& unitItem, int variableCode, CString& text);
DWORD GetSpecialTotalUnitText(QorGroup&, const ClientSideItem& unitItem, int variableCode, CString& text);
