// Displays of items that name a process variable: its value, units and limits stand elsewhere and follow it. They come
// as companions, items that join the group in the controls of the field and leave it when the variable changes.
#pragma once
#include "client/device/displays/displays.h"

struct ShowUnitCodeAbsolute : ShowUnitCode {
    using ShowUnitCode::ShowUnitCode;
    DWORD Show(Shown&) const override;
};
struct ShowCompanionUnitCode : ShowUnitCode {
    ShowCompanionUnitCode() : ShowUnitCode(std::vector<Units>{}) {}
};
/// The unit code's text for the variable that another item names.
struct ShowVariableUnitText : VariableUnitDisplay {
    using VariableUnitDisplay::VariableUnitDisplay;
    DWORD Show(Shown&) const override;
};

enum class VariableField { Name, Value, Units, SensorLowLimit, SensorHighLimit, MinSpan };
struct FieldControls {
    VariableField field;
    std::vector<int> controls;
    FieldControls(VariableField f, Controls c) : field(f) {
        for (ControlId id : c) controls.push_back(id.id);
    }
};
/// What belongs to the variable that the item names, each in controls of its own.
struct ShowVariableFields : Display {
    std::vector<FieldControls> fields;
    ShowVariableFields(std::initializer_list<FieldControls> f) : fields(f) {}
    DWORD Show(Shown&) const override;
    bool TellsUnit(const ClientSideItem&, int control) const override;
};
struct ShowUnitsOfVariable : Display {
    const wchar_t* table;
    std::vector<int> controls;
    ShowUnitsOfVariable(Controls c, const wchar_t* t = L"ProcessVariable") : table(t) {
        for (ControlId id : c) controls.push_back(id.id);
    }
    DWORD Show(Shown&) const override;
    bool TellsUnit(const ClientSideItem&, int control) const override;
};
struct ShowVariableTotalUnits : ShowUnitsOfVariable {  ///< in which the variable is totalled
    explicit ShowVariableTotalUnits(Controls c) : ShowUnitsOfVariable(c, L"PVTotalUnitString") {}
};

/// Code boxes that offer the units of the variable, or of the input channel, that the item names.
struct ShowVariableUnits : Display {
    std::vector<int> combos;
    explicit ShowVariableUnits(Controls c) {
        for (ControlId id : c) combos.push_back(id.id);
    }
    DWORD Show(Shown&) const override;
};
struct ShowChannelUnits : ShowVariableUnits {
    using ShowVariableUnits::ShowVariableUnits;
    DWORD Show(Shown&) const override;
};
/// Code boxes whose choice depends on the transmitter's options.
struct RefillCodeCombos : ShowVariableUnits {
    using ShowVariableUnits::ShowVariableUnits;
    DWORD Show(Shown&) const override;
};
