/*
 * Keeps the logged variables and gives each its value, unit and statistics; the derived classes
 * supply the ids and the names of units. AddVariable checks the choice, attaches the items and
 * names the unit. Refresh here only copies what the items hold, so they must have been read
 * before, as ReadOrForget does. UpdateUnits belongs between Refresh and UpdateStatistics, because
 * a new unit empties the statistics and would discard a value already counted.
 */
#include "client/logging/variables/protocolgroup.h"
#include "catalogue/openregisters.h"
#include "client/device/connection/transmitter.h"
#include "client/device/group/itemsource.h"
#include "client/shell/screen/unknownunit.h"
#include "platform/base/time.h"
#include <algorithm>
#include <cmath>

// An item that failed to be read would keep its old value. Marking it as bad makes SampleOf and
// CodeIn return nothing for it.
DWORD ReadOrForget(QorGroup& group) {
    const DWORD result = group.ReadActiveItems();
    for (const auto& item : group.GetItems())
        if (item->isActive && item->IsReadFailed()) item->StoreRead({}, OPC_QUALITY_BAD, CoFileTimeNow());
    return result;
}
std::optional<float> SampleOf(const ClientSideItem* item, int mask) {
    if (!item || !item->HasGoodValue()) return {};
    // A status bit is logged as 1 or 0: with mask 4, the value 6 gives 1 and the value 3 gives 0.
    if (mask) return QorGroup::ValueOf(item, 0) & mask ? 1.f : 0.f;
    float value = 0;
    return item->GetFloatValue(value) ? std::nullopt : std::optional(value);
}
std::optional<int> CodeIn(const ClientSideItem* item) {
    return item && item->HasGoodValue() ? std::optional(QorGroup::ValueOf(item)) : std::nullopt;
}

std::unique_ptr<ProtocolGroup> ProtocolGroup::Create(QorGroup& group, CDataLoggerDB& database) {
    return (group.IsHart() ? CreateHartGroup : CreateModbusGroup)(group, database);
}

// ---- The choice

/// A Fjord A has a second milliamp output with some option boards only.
static bool IsMissingOutput(const CString& registerId) {
    const auto t = Session().GetTransmitter();
    return t && t->Is("Fjorda") && !t->HasSafeOutputs() &&
           registerId == QorGroup::IdOf(Open("sfp3xxxx_Milliamp2Level"));
}
bool ProtocolGroup::IsOffered(const CString& name) const {
    CString unused;
    const std::optional<int> code = m_database.GetOptionalVariable(name);
    // A variable that needs an option is offered only if its code is among the session's process
    // variables.
    if (code && !Session().Find(L"ProcessVariable", L"Name", *code, unused)) return false;
    // Over HART too, the variable's Modbus register must be listed, in addition to the item that
    // is really read.
    const CString item = m_group.GetShortName(GetItemId(name)), registerId = m_database.GetModbusRegName(name);
    return Session().IsListedDataItem(LastPart(registerId)) && !IsMissingOutput(registerId) &&
           Session().IsListedDataItem(item) && !LacksNumber(item) && !ItemSource::Of(GetItemId(name)).isAssumed;
}
bool ProtocolGroup::AddVariable(const CString& name) {
    if (!IsOffered(name)) return false;
    // HartCommandGroup keeps the address of this element, so the container must not move its
    // elements when others are added or removed.
    VarBase& variable = m_variables.emplace_back(VarBase{.name = name, .mask = m_database.GetMask(name)});
    // The table's name in place of a register says that the unit is fixed. unitsRegister then
    // stays empty, and UpdateUnits leaves such a variable alone.
    if (const CString source = m_database.GetModbusUnitsRegName(name); source != CDataLoggerDB::kPresetUnits)
        variable.unitsRegister = source;
    if (variable.unitsRegister.empty()) variable.units = m_database.GetPresetUnits(name);
    // Attach may fail halfway, with an item already added. The variable is in the list by then, so
    // RemoveVariable can undo both.
    if (!Attach(variable)) return RemoveVariable(name), false;
    UpdateUnits(variable);
    return true;
}
bool ProtocolGroup::RemoveVariable(const CString& name) {
    const auto variable = std::ranges::find(m_variables, name, &VarBase::name);
    if (variable == m_variables.end()) return false;
    const bool isRemoved = Detach(*variable);
    // The variable leaves the list even if its items could not be removed; only the result tells
    // of that.
    m_variables.erase(variable);
    return isRemoved;
}
bool ProtocolGroup::Attach(VarBase& variable) {
    variable.item = AddItem(GetItemId(variable.name));
    if (!variable.item || variable.item->IsUnconfirmed() || m_group.ReadItems({&variable.item, 1})) return false;
    if (const CString id = variable.unitsRegister.empty() ? CString() : GetUnitsItemId(variable); !id.empty())
        variable.unitsItem = AddItem(id);
    // A unit that can't be read doesn't prevent logging: its code stays empty.
    if (variable.unitsItem && !m_group.ReadItems({&variable.unitsItem, 1}))
        variable.unitsCode = CodeIn(variable.unitsItem);
    return true;
}
bool ProtocolGroup::Detach(VarBase& variable) {
    // Done in a statement of its own, so that a failure with one item doesn't spare the other.
    const bool isUnitRemoved = RemoveItem(variable.unitsItem);
    return RemoveItem(variable.item) && isUnitRemoved;
}

// ---- Items

ClientSideItem* ProtocolGroup::AddItem(const CString& itemId) {
    std::vector<std::unique_ptr<ClientSideItem>> items;
    // The pointer is taken before the ownership passes to the group, and is returned only if the
    // group has accepted the item.
    ClientSideItem* item = items.emplace_back(m_group.CreateItem(itemId)).get();
    return item && !m_group.AddItems(std::move(items)) ? item : nullptr;
}
std::optional<CString> ProtocolGroup::ReadText(const CString& itemId) {
    ClientSideItem* item = AddItem(itemId);
    if (!item) return {};
    CString text;
    const bool isRead = !m_group.ReadItems({&item, 1}) && !item->GetValueText(text);
    // The item serves this one reading and goes whether or not it succeeded.
    RemoveItem(item);
    return isRead ? std::optional(text) : std::nullopt;
}

// ---- Units

CString ProtocolGroup::UnitsTextFromCode(const CString& unitsRegister, int code) {
    return m_database.GetUnitsString(code, m_database.GetConversionTableName(unitsRegister));
}
bool ProtocolGroup::UpdateUnits(VarBase& v) {
    // A missing code counts as unchanged: after code 70 was named, no code keeps the name, while
    // 71 looks up a new one.
    if (v.unitsRegister.empty() || (v.namedCode && v.unitsCode.value_or(*v.namedCode) == v.namedCode)) return false;
    std::optional<CString> name = v.unitsCode ? NameUnits(v, *v.unitsCode) : std::nullopt;
    if (name && name->empty()) name = NameUnknownUnit(*v.unitsCode);
    // Without a name no code is remembered, so the next call tries again.
    v.namedCode = name ? v.unitsCode : std::nullopt;
    if (name.value_or(L"") == v.units) return false;
    v.units = name.value_or(L"");
    // Values in the old unit must not be averaged with those in the new one.
    v.statistics = {};
    return true;
}
bool ProtocolGroup::UpdateUnits() {
    bool hasChanged = false;
    // A variable without a current value keeps its unit. The |= goes on after a change, so that
    // the later variables are updated too.
    for (VarBase& variable : m_variables) hasChanged |= variable.current && UpdateUnits(variable);
    return hasChanged;
}

// ---- Values

bool ProtocolGroup::Refresh(const std::atomic<bool>&) {
    for (VarBase& variable : m_variables) {
        variable.current = SampleOf(variable.item, variable.mask);
        variable.answered = LogClock::now();
        variable.unitsCode = CodeIn(variable.unitsItem);
        // It may be in another unit by now.
        if (variable.unitsItem && variable.namedCode && !variable.unitsCode) variable.current = {};
    }
    return true;
}
void ProtocolGroup::UpdateStatistics() {
    for (VarBase& variable : m_variables) {
        // A single NaN or infinity would spoil the average for the rest of the run.
        if (!variable.current || !std::isfinite(*variable.current)) continue;
        const double value = *variable.current;
        VarBase::Statistics& s = variable.statistics;
        if (!s.count++) s.minimum = s.maximum = value;
        // A running mean needs no sum: 10, 20 and 30 give 10, then 10 + 10/2 = 15, then 15 + 15/3
        // = 20.
        s.average += (value - s.average) / double(s.count);
        s.minimum = std::min(s.minimum, value);
        s.maximum = std::max(s.maximum, value);
    }
}
void ProtocolGroup::BeginRun() {
    // Forgetting the named code makes UpdateUnits fetch the name again, since a special unit can
    // be renamed while its code stays the same.
    for (VarBase& variable : m_variables) variable.statistics = {}, variable.namedCode = {};
}
