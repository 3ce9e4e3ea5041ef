/*
 * Shows what belongs to a process variable when an item names that variable by its code. A Field
 * serves one set of controls: it looks the variable up in the database and either writes a fixed
 * text or queues a companion item for the register that holds the value. Companions go through
 * s.add and s.remove, so the group itself changes only after the pass. The remaining displays
 * refill code boxes, where the table has to be set before single codes are added.
 */
#include "client/device/displays/variabledisplays.h"
#include "catalogue/servers.h"
#include "catalogue/units.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/texts.h"
#include "client/device/displays/variablename.h"
#include "client/device/group/hartcommand.h"
#include "platform/base/sync.h"
#include "shared/qortools/itemnames.h"
#include "shared/qortools/numbers.h"
#include <algorithm>

namespace {
/// One field of a variable, in its controls.
class Field {
public:
    // Keeps references only: the Shown and the vector of controls must outlive the Field.
    Field(Shown& s, int variable, const std::vector<int>& controls)
        : s(s), m_variable(variable), m_controls(controls) {}

    /// The former variable's, and the name of its special unit.
    void DropCompanions() {
        // A companion is known by having exactly this field's controls and either no display or
        // one of the two companion displays. Items with other displays stay, even in the same
        // controls.
        for (const auto& item : s.group.GetItems())
            if (item->controls == m_controls &&
                (!item->display || item->ShownBy<ShowCompanionUnitCode>() || item->ShownBy<ShowSpecialUnitLabel>()))
                s.remove.push_back(item.get());
    }
    DWORD AddCompanionItem(const CString& registerName, DisplayPtr display = {}) {
        // The old companions go even if there is no register to put in their place, so their
        // values can't linger under the new variable.
        DropCompanions();
        if (registerName.empty()) return QOR_E_CLIENT_DATABASE_ACCESS;
        s.add.emplace_back(new ClientSideItem(&s.group, QorUtility::ExpandRegisterName(registerName, kRegisterBranch),
                                              std::move(display), m_controls));
        return 0;
    }
    bool IsThere(const CString& registerName) const {
        const CString id = QorUtility::ExpandRegisterName(registerName, kRegisterBranch);
        // The controls must match as well as the id: the same register may stand elsewhere in the
        // group for another purpose.
        return std::ranges::any_of(s.group.GetItems(),
                                   [&](auto& item) { return item->controls == m_controls && item->id == id; });
    }
    /// One that is there already keeps its value.
    DWORD KeepOrAddCompanionItem(const CString& registerName, DisplayPtr display = {}) {
        return IsThere(registerName) ? 0 : AddCompanionItem(registerName, std::move(display));
    }
    void SetText(const CString& text) {
        if (s.screen)
            for (const int c : m_controls) s.screen->SetText(c, text);
    }
    bool Find(const wchar_t* table, const wchar_t* field, CString& out) const {
        return FindFactOfVariable(table, field, m_variable, out);
    }

    DWORD ShowVariableName();
    DWORD ShowVariableValue();
    DWORD ShowUnits(const wchar_t* table);
    DWORD ShowFixedOrRegister(const wchar_t* table, const wchar_t* field);

private:
    Shown& s;
    const int m_variable;
    const std::vector<int>& m_controls;
};

DWORD Field::ShowVariableName() {
    CString configurable, name;
    Find(L"ProcessVariable", L"IsConfigurable", configurable);
    // A label of the transmitter's totalizers goes before the database name, but only for a
    // configurable variable and not over HART. The labels must be loaded before they are searched.
    if (const auto t = Session().GetTransmitter(); configurable == L"1" && !s.group.IsHart() && t) {
        t->LoadTotalizerLabels();
        if (const auto label = t->GetTotalizerLabels().find(m_variable); label != t->GetTotalizerLabels().end())
            name = label->second;
    }
    if (name.empty()) name = NameOfVariable(m_variable);
    if (!name.empty()) SetText(name);
    return 0;
}

DWORD Field::ShowVariableValue() {
    CString name;
    Find(L"ProcessVariable", L"RegisterName", name);
    // This comes before the clearing below: a companion that stays keeps its value, and its text
    // must not be blanked.
    if (!name.empty() && IsThere(name)) return 0;
    SetText({});  // the former variable's value must not stand under this one's name
    if (!name.empty()) return AddCompanionItem(name);
    DropCompanions();
    return 0;
}
DWORD Field::ShowUnits(const wchar_t* table) {
    CString name, unit;
    Find(table, L"UnitsRegisterName", name);
    // A unit that the transmitter keeps in a register is shown by a companion; otherwise the text
    // comes from the table of fixed units.
    if (!name.empty()) return KeepOrAddCompanionItem(name, ShowCompanionUnitCode{});
    DropCompanions();
    Find(L"ProcVar_FixedUnits", L"UnitName", unit);  // a variable without a unit leaves none behind
    SetText(unit);
    return 0;
}
DWORD Field::ShowFixedOrRegister(const wchar_t* table, const wchar_t* field) {
    CString isFixed, text;
    if (!Find(table, L"IsFixed", isFixed)) {  // the former variable's limit must not stay
        DropCompanions();
        SetText({});
        return 0;
    }
    if (!Find(table, field, text)) return QOR_E_CLIENT_DATABASE_ACCESS;
    // "0" makes the text a register's name, to be read through a companion. With another value it
    // is the number itself, shown in the user's locale.
    if (isFixed == L"0") return KeepOrAddCompanionItem(text);
    DropCompanions();
    SetText(QorUtility::GetLocaleFormatedString(text, 5));
    return 0;
}
}  // namespace

DWORD ShowUnitCodeAbsolute::Show(Shown& s) const {
    const DWORD result = ShowUnitCode::Show(s);
    // An empty text, as for a special unit without a name, gets no suffix, or "-absolute" would
    // stand alone.
    if (!s.text.empty()) s.text += LoadString(IDS_ABSOLUTE);
    return result;
}
DWORD ShowVariableUnitText::Show(Shown& s) const {
    // The -1 stays as the variable's code if no item names the variable or its value can't be
    // read.
    int unit = 0, code = -1;
    s.text.clear();
    if (s.item.GetLongValue(unit)) return s.item.GetValue().vt == VT_EMPTY ? 0 : QOR_E_NOT_SUPPORTED;
    if (const ClientSideItem* item = FindVariable(s.group)) item->GetLongValue(code);
    if (unit == kSpecialUnit) return GetSpecialUnitText(s.group, s.item, code, s.text);
    // The unit is an ordinary one now, so the item with the special unit's name has to leave these
    // controls, or it would go on showing that name there.
    if (ClientSideItem* label = s.group.FindItemWithCallback<ShowSpecialUnitLabel>(s.item.controls))
        s.remove.push_back(label);
    return GetUnitText(unit, code, s.text);
}

DWORD ShowVariableFields::Show(Shown& s) const {
    int variable = 0;
    if (const DWORD r = s.item.GetLongValue(variable)) return r;
    for (const FieldControls& f : fields) {
        Field field(s, variable, f.controls);
        // The lambda lets each case return its result, so that one check below covers them all.
        // The first failure ends the loop; companions queued for earlier fields remain in s.add.
        const DWORD result = [&] {
            switch (f.field) {
                case VariableField::Name:
                    return field.ShowVariableName();
                case VariableField::Value:
                    return field.ShowVariableValue();
                case VariableField::Units:
                    return field.ShowUnits(L"ProcessVariable");
                case VariableField::SensorLowLimit:
                    return field.ShowFixedOrRegister(L"ProcVar_SensorLimits", L"LowerLimitRegNameOrFixedVal");
                case VariableField::SensorHighLimit:
                    return field.ShowFixedOrRegister(L"ProcVar_SensorLimits", L"UpperLimitRegNameOrFixedVal");
                case VariableField::MinSpan:
                    return field.ShowFixedOrRegister(L"ProcVar_PrimaryMinimumSpan", L"RegisterNameOrFixedSpan");
            }
            return QOR_E_NOT_SUPPORTED;
        }();
        if (result) return result;
    }
    return QOR_S_ALREADY_DISPLAYED;
}
bool ShowVariableFields::TellsUnit(const ClientSideItem&, int control) const {
    return std::ranges::any_of(fields, [&](const FieldControls& f) {
        return f.field == VariableField::Units && std::ranges::count(f.controls, control) != 0;
    });
}
bool ShowUnitsOfVariable::TellsUnit(const ClientSideItem&, int control) const {
    return std::ranges::count(controls, control) != 0;
}
DWORD ShowUnitsOfVariable::Show(Shown& s) const {
    int variable = 0;
    s.text.clear();
    // An unreadable variable is no error here and leaves the unit's controls untouched. The units
    // go to `controls`, while the item's own controls get the empty text.
    return s.item.GetLongValue(variable) ? 0 : Field(s, variable, controls).ShowUnits(table);
}

DWORD ShowVariableUnits::Show(Shown& s) const {
    int variable = 0;
    CString table;
    if (const DWORD r = s.item.GetLongValue(variable)) return r;
    // If the variable has no units table, the boxes keep the list they have.
    if (s.screen && Session().Find(L"ProcessVariable", L"UnitsTableName", variable, table))
        for (const int combo : combos) s.screen->SetCodeTable(combo, table);
    return QOR_S_ALREADY_DISPLAYED;
}
DWORD ShowChannelUnits::Show(Shown& s) const {
    int channel = 0;
    CString table;
    s.text.clear();
    if (!s.item.GetLongValue(channel) && s.screen && Session().Find(L"AIChannels", L"UnitsTableName", channel, table))
        for (const int combo : combos) {
            s.screen->SetCodeTable(combo, table);
            // Percent is added after SetCodeTable, which fills the box anew and would drop it. For
            // the same reason repeated passes don't pile it up.
            s.screen->AddCode(combo, L"%", kPercent);
        }
    return 0;
}
DWORD RefillCodeCombos::Show(Shown& s) const {
    s.text.clear();
    // The labels are loaded first, since RefillCodes goes by what the transmitter has now.
    if (const auto t = Session().GetTransmitter()) t->LoadTotalizerLabels();
    if (!s.screen) return 0;
    for (const int combo : combos) s.screen->RefillCodes(combo);
    return 0;
}
