/*
 * Turns item values into the text that a screen shows: unit names, bits and variable names. A Show
 * method usually fills the text and returns a result code; 0 with an empty text means that there
 * is nothing to show, for instance because no value has come yet. Ordinary unit codes are looked
 * up in catalogue tables. A special unit's name is itself an item, which ReadLabel adds to the
 * group and reads, and which DropLabel marks for removal when the unit is ordinary again.
 */
#include "client/device/displays/displays.h"
#include "catalogue/servers.h"
#include "catalogue/units.h"
#include "catalogue/variables.h"
#include "client/device/connection/session.h"
#include "client/device/displays/variablename.h"
#include "client/device/group/hartcommand.h"
#include "shared/qorstore/clientdatabase.h"
#include "shared/qortools/itemnames.h"
#include <algorithm>

// ---- Units

namespace {
/// The item with a special unit's name. It joins the group, in the unit's controls, while the unit is special.
DWORD ReadLabel(QorGroup& group, const ClientSideItem& unitItem, const CString& id, CString& text) {
    text.clear();
    // No item for the name isn't an error: the text stays empty and the result is 0.
    if (id.empty()) return 0;
    // A label that is already in the group is used again, so showing the unit repeatedly adds it
    // once.
    if (!group.FindItem(id)) {
        std::vector<std::unique_ptr<ClientSideItem>> label;
        label.emplace_back(new ClientSideItem(&group, id, ShowSpecialUnitLabel{}, unitItem.controls));
        if (const DWORD r = group.AddItems(std::move(label))) return r;
    }
    // Looked up afresh, since ownership of a new label went to the group.
    ClientSideItem* label = group.FindItem(id);
    if (const DWORD r = group.ReadItems({&label, 1})) return r;
    return label->GetValueText(text);
}
// Finds the label by its callback type and the unit's controls, and only lists it in s.remove; the
// group isn't changed here.
void DropLabel(Shown& s) {
    if (ClientSideItem* label = s.group.FindItemWithCallback<ShowSpecialUnitLabel>(s.item.controls))
        s.remove.push_back(label);
}
// For groups that aren't HART the database's register name goes first. Otherwise the first entry
// in units that names an item decides, and without one the id is empty.
CString SpecialUnitId(const QorGroup& group, const CString& shortName, const std::vector<Units>& units) {
    CString name;
    const ClientDatabase* database = Session().GetClientDatabase();
    if (!group.IsHart() && database && database->IsOpen() &&
        database->GetFieldValue(L"ProcessVariable", L"SpecialUnitsRegisterName", name,
                                {{L"UnitsRegisterName", shortName}}))
        return QorUtility::ExpandRegisterName(name, kRegisterBranch);
    for (const Units& u : units) {
        if (const Opc* row = std::get_if<Opc>(&u.special)) return QorGroup::GetOpcItemId(*row);
        if (const ItemRef* item = std::get_if<ItemRef>(&u.special)) return item->id;
    }
    return {};
}
}  // namespace

bool UnitDisplay::TellsUnit(const ClientSideItem& item, int control) const {
    return std::ranges::count(item.controls, control) != 0;
}
DWORD ShowUnitCode::Show(Shown& s) const {
    s.text.clear();
    int code = 0;
    // A missing value leaves the control empty without an error; any other failure is reported as
    // not supported.
    if (const DWORD r = s.item.GetLongValue(code)) return r == QOR_E_ITEM_HAS_NO_DATA ? 0 : QOR_E_NOT_SUPPORTED;
    const CString shortName = s.group.GetShortName(s.item.id);
    if (code == kSpecialUnit) return ReadLabel(s.group, s.item, SpecialUnitId(s.group, shortName, units), s.text);
    DropLabel(s);
    // A table named for this very item decides alone: a code missing there is an error, even if a
    // table in units has it.
    if (CString table; Session().FindDataItem(shortName, L"UnitConversionTable", table) && !table.empty())
        return Session().Find(table, L"Name", code, s.text) ? 0 : QOR_E_CODE_TO_TEXT_FAILED;
    // The tables are tried in their order, and the first that knows the code wins.
    for (const Units& u : units)
        if (Session().Find(u.table, L"Name", code, s.text)) return 0;
    return QOR_E_CODE_TO_TEXT_FAILED;
}
DWORD ShowSpecialUnitLabel::Show(Shown& s) const { return s.item.GetValueText(s.text); }

static bool FindUnit(const wchar_t* variables, int unitCode, int variableCode, CString& text) {
    CString table;
    if (!FindFactOfVariable(variables, L"UnitsTableName", variableCode, table)) return false;
    // An empty table name means that the variable has a fixed unit. It is then found by the
    // variable's code, and the unit code is ignored.
    return table.empty() ? Session().Find(L"ProcVar_FixedUnits", L"UnitName", variableCode, text)
                         : Session().Find(table, L"Name", unitCode, text);
}
DWORD GetUnitText(int unitCode, int variableCode, CString& text) {
    text.clear();
    // For the special unit the result is 0 with an empty text; its name has to come from
    // GetSpecialUnitText.
    if (unitCode == kSpecialUnit || FindUnit(L"ProcessVariable", unitCode, variableCode, text)) return 0;
    return QOR_E_CODE_TO_TEXT_FAILED;
}
DWORD GetTotalUnitText(int unitCode, int variableCode, CString& text) {
    text.clear();
    // A flow unit is replaced by the unit of its total; a code that FindFlowUnit doesn't know is
    // looked up as it is.
    if (const auto flow = FindFlowUnit(unitCode)) unitCode = flow->total;
    if (unitCode == kSpecialUnit || FindUnit(L"PVTotalUnitString", unitCode, variableCode, text)) return 0;
    return QOR_E_CODE_TO_TEXT_FAILED;
}

/// The item with the name of a variable's special unit.
static CString LabelOfVariable(int variable, bool ofTotal) {
    using namespace Variable;
    // The flag matters for flows only: MassFlow gives MassFlowText or, with ofTotal,
    // MassTotalText, while MassInventory gives MassTotalText either way.
    switch (variable) {
        case MassFlow:
        case EdNetMassFlow:
            return QorGroup::GetOpcItemId(ofTotal ? Opc::MassTotalText : Opc::MassFlowText);
        case VolumeFlow:
        case ApiVolumeFlow:
        case EdStandardVolumeFlow:
        case EdNetVolumeFlow:
            return QorGroup::GetOpcItemId(ofTotal ? Opc::VolumeTotalText : Opc::VolumeFlowText);
        case GasVolumeFlow:
            return QorGroup::GetOpcItemId(ofTotal ? Opc::GasTotalText : Opc::GasFlowText);
        case MassTotal:
        case MassInventory:
        case EdNetMassTotal:
        case EdNetMassInventory:
        case 34:  // no table names this one, nor 35 and 36
        case 35:
            return QorGroup::GetOpcItemId(Opc::MassTotalText);
        case VolumeTotal:
        case VolumeInventory:
        case ApiVolumeTotal:
        case ApiVolumeInventory:
        case EdStandardVolumeTotal:
        case EdStandardVolumeInventory:
        case EdNetVolumeTotal:
        case EdNetVolumeInventory:
        case 36:
            return QorGroup::GetOpcItemId(Opc::VolumeTotalText);
        case GasVolumeTotal:
        case GasVolumeInventory:
            return QorGroup::GetOpcItemId(Opc::GasTotalText);
    }
    // For other variables the empty id makes ReadLabel succeed with an empty text.
    return {};
}
DWORD GetSpecialUnitText(QorGroup& group, const ClientSideItem& unitItem, int variableCode, CString& text) {
    return ReadLabel(group, unitItem, LabelOfVariable(variableCode, false), text);
}
DWORD GetSpecialTotalUnitText(QorGroup& group, const ClientSideItem& unitItem, int variableCode, CString& text) {
    return ReadLabel(group, unitItem, LabelOfVariable(variableCode, true), text);
}

DWORD ShowTotalUnit::Show(Shown& s) const {
    int unit = 0;
    s.text.clear();
    if (const DWORD r = s.item.GetLongValue(unit)) return r == QOR_E_ITEM_HAS_NO_DATA ? 0 : r;
    return GetTotalUnitText(unit, variable, s.text);
}
ClientSideItem* VariableUnitDisplay::FindVariable(const QorGroup& group) const {
    return variable.command ? variable.command->GetItem(variable.id)
                            : group.FindItem(variable);  // it may be one of two
}
// Needs two values: the unit code from its own item and the variable's code from another, which
// selects the table or the label.
DWORD ShowUnitTextForCode::Show(Shown& s) const {
    ClientSideItem* item = FindVariable(s.group);
    int unit = 0, code = 0;
    s.text.clear();
    if (!item) return QOR_E_NOT_SUPPORTED;
    if (const DWORD r = s.item.GetLongValue(unit)) return r == QOR_E_ITEM_HAS_NO_DATA ? 0 : r;
    // Without this read the variable's code would be missing, and the unit couldn't be named until
    // it came.
    if (item->GetValue().vt == VT_EMPTY)  // the unit came first
        if (const DWORD r = s.group.ReadItems({&item, 1})) return r;
    if (const DWORD r = item->GetLongValue(code)) return r;
    if (unit == kSpecialUnit && code != Variable::None)
        return (ofTotal ? GetSpecialTotalUnitText : GetSpecialUnitText)(s.group, s.item, code, s.text);
    // Also reached with a special unit when no variable is assigned, so that an old label doesn't
    // stay behind.
    DropLabel(s);
    if (code == Variable::None) return 0;
    return (ofTotal ? GetTotalUnitText : GetUnitText)(unit, code, s.text);
}

// ---- Codes and bits

DWORD ShowStatusBit::Show(Shown& s) const {
    // With mask 4, a value of 6 gives 1 and a value of 3 gives 0. If the value can't be read, the
    // text is left as it was.
    DWORD value = 0;
    const DWORD result = s.item.GetULongValue(value);
    if (!result) s.text = value & mask ? L"1" : L"0";
    return result == QOR_E_ITEM_HAS_NO_DATA ? 0 : result;
}
DWORD ShowEventStateBit::Show(Shown& s) const {
    const DWORD result = ShowStatusBit::Show(s);
    CString state;
    // The bit stays in s.text for the item's own control; its name from the table, looked up with
    // 1 or 0, goes to a second control.
    if (s.screen && !s.text.empty() && Session().Find(table, L"Name", s.text == L"1", state))
        s.screen->SetText(stateText.id, state);
    return result;
}
DWORD ShowProcessVariableName::Show(Shown& s) const {
    int code = 0;
    if (const DWORD r = s.item.GetLongValue(code)) return r;
    // A code without a name leaves the controls as they are.
    if (const CString name = NameOfVariable(code); s.screen && !name.empty())
        for (int control : s.item.controls) s.screen->SetText(control, name);
    // The names were set directly and s.text was not filled, which this result tells the caller.
    return QOR_S_ALREADY_DISPLAYED;
}
DWORD ShowPickOffUnit::Show(Shown& s) const {
    s.text.clear();
    int code = 0;
    // As with the other units, no data yet means an empty text and no error.
    if (const DWORD r = s.item.GetLongValue(code)) return r == QOR_E_ITEM_HAS_NO_DATA ? 0 : QOR_E_NOT_SUPPORTED;
    return Session().Find(L"PickOffUnit", L"Name", code, s.text) ? 0 : QOR_E_PICKOFF_UNITS_NOT_FOUND;
}
