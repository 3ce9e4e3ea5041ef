/*
 * Carries out HART commands through the items of a QorGroup, with the fields of request and reply
 * as items. DefineItems picks the form for the connected model and fills the two id lists, and
 * AddItems creates the items. A request is then set field by field, flagged as pending and written
 * by the group, while a read command also keeps its last request to send again. The group holds
 * the items, and a command finds its own by their command pointer. DefineItems must come before
 * whatever uses m_group.
 */
#include "client/device/group/hartcommand.h"
#include "catalogue/hartstops.h"
#include "client/device/access/busy.h"
#include "client/device/access/groupconnection.h"
#include "client/device/group/rehearsal.h"
#include "client/device/group/selection.h"
#include <algorithm>
#include <map>

namespace {
CString Widen(std::string_view text) { return CString(text.begin(), text.end()); }

// Without a dot, rfind gives npos, and npos + 1 wraps to 0, so the whole id comes back. The view
// points into the caller's text and must not outlive it.
std::wstring_view FieldOf(std::wstring_view itemId) { return itemId.substr(itemId.rfind(L'.') + 1); }

/// On these models the tertiary variable is always the primary one.
class PrimaryVariable {
public:
    // The last value set for a byPVCode item is kept on whatever model. On the three models below
    // it replaces the value for a byTVCode item: with a primary code of 5 and a tertiary of 7, 5
    // goes out. Until a primary code has been set, the 7 passes through.
    VARIANT Apply(const CString& itemId, const VARIANT& value) {
        std::lock_guard lock(m_lock);
        if (itemId.find(L"byPVCode") != itemId.npos) m_code = value;
        const int type = CurrentConnection().GetModel().type;
        const bool follows = type == DeviceType::Brent || type == DeviceType::Larki || type == DeviceType::Larka;
        return follows && itemId.find(L"byTVCode") != itemId.npos && m_code.vt != VT_EMPTY ? m_code : value;
    }

private:
    std::mutex m_lock;
    VARIANT m_code;
};
PrimaryVariable g_primaryVariable;
}  // namespace

// DefineItems has put this object's address into the group's list, so the group must be told
// before the object goes.
HartCommand::~HartCommand() {
    if (m_group) m_group->Forget(*this);
}
void HartCommand::DefineItems(QorGroup& group) {
    m_group = &group;
    group.m_commands.push_back(this);
    m_form = formOf(m_set, CurrentConnection().GetModel());
    if (!m_form) return;
    const auto define = [&](std::string_view list, std::vector<CString>& ids) {
        eachField(list, [&](const HartField& f) {
            if (f.mark == '#' || f.mark == '!') {
                const CString id = QorGroup::GetOpcItemId(Opc(f.number));
                // A '#' field keeps its place even with an empty id, so that SetRequestValues,
                // which goes by position, still lines up; AddMissing skips it. A '!' field without
                // an id drops out.
                if (f.mark == '#' || !id.empty()) ids.push_back(id);
                return;
            }
            const CString id = CurrentConnection().TranslateItemId(L"COM1." + Widen(m_form->set()) + L"." +
                                                                   Widen(m_form->name) + L"." + Widen(f.name()));
            if (f.mark != '?' || CurrentConnection().IsListedDataItem(group.GetShortName(id))) ids.push_back(id);
        });
    };
    define(m_form->request, m_request);
    define(m_form->response, m_response);
}
// Without a form, the last one of the set lends its name. IsRead asks that last form too, so its
// answer doesn't depend on the model or on DefineItems.
CString HartCommand::GetCommandName() const { return Widen(m_form ? m_form->name : formsOf(m_set).back().name); }
bool HartCommand::IsRead() const { return formsOf(m_set).back().isRead(); }
bool HartCommand::ActsOnEachWrite() const {
    const ClientSideItem* code = m_request.empty() ? nullptr : GetItem(m_request.front());
    return m_form && ::ActsOnEachWrite(*m_form, code ? BYTE(code->GetRequestedValue().lVal) : BYTE());
}
ItemRef HartCommand::GetField(std::string_view name) const {
    const CString wanted = Widen(name);
    for (const auto* list : {&m_response, &m_request})
        for (const CString& id : *list)
            if (FieldOf(id) == wanted) return {const_cast<HartCommand*>(this), id};
    return {};
}

// ---- Items

QorGroup::Items HartCommand::GetItems() const {
    return m_group ? Select(*m_group, [this](ClientSideItem& i) { return i.command == this; }) : QorGroup::Items{};
}
// The result follows the order of the ids, not that of the group. An id without an item is left
// out: for A, B and C with no item for B, it is A and C.
QorGroup::Items HartCommand::ItemsOf(const std::vector<CString>& ids) const {
    QorGroup::Items items, mine = GetItems();
    for (const CString& id : ids)
        for (auto& item : mine)
            if (item->id == id) {
                items.push_back(item);
                break;
            }
    return items;
}
// Comparing only the part after the last dot lets CopyRequestFrom match fields of two different
// commands. The list made here is gone on return, so the pointer is good only while the group
// keeps the item.
ClientSideItem* HartCommand::GetItem(const CString& itemId, bool exact) const {
    for (auto& item : GetItems())
        if (exact ? item->id == itemId : FieldOf(item->id) == FieldOf(itemId)) return item.get();
    return nullptr;
}
DWORD HartCommand::AddMissing(const std::vector<CString>& ids) {
    std::vector<std::unique_ptr<ClientSideItem>> created;
    for (const CString& id : ids) {
        if (id.empty() || GetItem(id)) continue;
        auto item = m_group->CreateItem(id);
        if (!item) continue;
        // GetItems goes by this pointer, so it must be set before the group gets the item.
        item->command = this;
        item->isActive = IsPolled();
        // In a started group the new items are collected and go to the server in one call; before
        // that they are only appended and wait for the start.
        if (m_group->m_startResult)
            created.push_back(std::move(item));
        else
            m_group->Append({std::move(item)});
    }
    return created.empty() ? 0 : m_group->AddItems(std::move(created));
}
DWORD HartCommand::AddItems() {
    const DWORD result = AddMissing(m_request);
    return result ? result : AddMissing(m_response);
}
DWORD HartCommand::RemoveItems() {
    std::vector<ClientSideItem*> items;
    // Keeps the items alive during the call, which gets bare pointers.
    const QorGroup::Items mine = GetItems();
    for (auto& item : mine) items.push_back(item.get());
    return items.empty() ? 0 : m_group->RemoveItems(items);
}
DWORD HartCommand::GetNumber(std::string_view field, int* out) const {
    return QorGroup::GetValue(m_group->FindItem(GetField(field)), out);
}

// ---- Reading

void HartCommand::Remember(Arguments request) {
    std::lock_guard lock(m_lock);
    m_remembered = std::move(request);
}
bool HartCommand::HasRequestToSend() const {
    std::lock_guard lock(m_lock);
    return !m_remembered.empty();
}
DWORD HartCommand::SendRemembered() {
    // The lock covers only the copy, so a Remember on another thread doesn't wait for the exchange
    // with the server.
    std::unique_lock lock(m_lock);
    const Arguments request = m_remembered;
    lock.unlock();
    return request.empty() ? QOR_E_ITEM_HAS_NO_DATA : Send(request);
}
DWORD HartCommand::Ask(const Arguments& request) {
    if (!IsRead()) return QOR_E_NOT_SUPPORTED;
    const DeviceAccess access;
    // A command without request fields remembers nothing, whatever the caller passes, so
    // HasRequestToSend stays false for it.
    if (!m_request.empty()) Remember(request);
    return Read();
}
DWORD HartCommand::ReadResponse() { return AsReadBack(m_group->Read(ItemsOf(m_response))); }
DWORD HartCommand::Read() {
    QorGroup::Items items = GetItems();
    std::erase_if(items, [](auto& item) { return item->IsWriteOnly(); });
    return items.empty() ? 0 : m_group->Read(items);
}

// ---- The request

DWORD HartCommand::SetItemValue(const CString& itemId, const VARIANT& value) {
    const VARIANT toWrite = g_primaryVariable.Apply(itemId, value);
    ClientSideItem* item = GetItem(itemId);
    if (!item) return QOR_E_ITEM_NOT_FOUND;
    item->SetRequestedValue(toWrite);
    item->FlagPending();
    return 0;
}
DWORD HartCommand::SetRequestValues(std::span<const VARIANT> values) {
    // Too many values are refused before any is set: three for a request of two fields give
    // QOR_E_ITEM_NOT_FOUND.
    DWORD result = values.size() > m_request.size() ? QOR_E_ITEM_NOT_FOUND : 0;
    for (std::size_t i = 0; i < values.size() && !result; ++i)
        if (values[i].vt != VT_EMPTY) result = SetItemValue(m_request[i], values[i]);
    if (result) DropRequest();
    return result;
}
DWORD HartCommand::CopyRequestFrom(HartCommand& source, const Expectations& expected) {
    std::map<std::wstring_view, VARIANT> own;
    // Own values are taken out before the read below, because an incoming value would overwrite
    // them. The keys of the map point into the ids of the source's items, which must therefore
    // stay in the group until the end.
    for (auto& item : source.GetItems())
        if (VARIANT value = item->TakeOwnValue(); value.vt != VT_EMPTY) own[FieldOf(item->id)] = std::move(value);
    if (source.m_response.size() < m_request.size()) return QOR_E_NOT_SUPPORTED;
    const bool isComplete =
        std::all_of(m_request.begin(), m_request.end(), [&](const CString& id) { return own.contains(FieldOf(id)); });
    // When own values cover every field of the request, no exchange is needed; one uncovered field
    // is enough to read the source.
    if (!isComplete && source.IsRead())
        if (const DWORD r = source.Read()) return r;
    if (!QorGroup::AreMet(expected)) return QOR_E_UNIT_CHANGED;

    // This stands if the very first field is missing in the source. If A and B are copied and only
    // C is missing, the loop ends with the 0 from B, and the shorter request counts as a success.
    DWORD result = QOR_E_NOT_SUPPORTED;
    for (const CString& id : m_request) {
        const ClientSideItem* from = source.GetItem(id, false);
        if (!from) break;
        const auto edited = own.find(FieldOf(id));
        if (auto* rehearsal = Rehearsal::UnderWay(); rehearsal && edited == own.end())
            rehearsal->NoteCopy(id, from->GetServerId());
        result = edited != own.end()    ? SetItemValue(id, edited->second)
                 : from->HasGoodValue() ? SetItemValue(id, from->GetValue())
                                        : QOR_E_ITEM_HAS_NO_DATA;
        if (result) break;
    }
    if (result)
        DropRequest();
    else
        m_group->CompleteRequest(*this);
    return result;
}
void HartCommand::DropRequest() {
    // Only the flags go. The requested values stay in the items, where ActsOnEachWrite and Execute
    // still find them.
    for (auto& item : ItemsOf(m_request)) item->ClearPending();
}
DWORD HartCommand::Evaluate(const Argument& argument, VARIANT& value) const {
    // An index is loaded at each evaluation, so a remembered request follows its present value.
    value = argument.index ? Argument(argument.index->load()).value : argument.value;
    if (argument.from) {
        ClientSideItem* from = m_group->FindItem(argument.from);
        if (!from) return QOR_E_ITEM_NOT_FOUND;
        // An item of this same command isn't read for its value: reading it would send the
        // remembered request first and lead back here. Without a good value, the argument's own
        // value stays in use.
        if (!from->HasGoodValue() && from->command != this)
            if (const DWORD r = m_group->ReadItems({&from, 1})) return r;
        if (from->HasGoodValue()) value = from->GetValue();
    }
    return value.vt == VT_EMPTY ? QOR_E_ITEM_HAS_NO_DATA : 0;
}
DWORD HartCommand::Send(const Arguments& request) {
    // All arguments are evaluated before the first is set, so a failure here leaves the items
    // untouched.
    std::vector<VARIANT> values(request.size());
    for (std::size_t i = 0; i < request.size(); ++i)
        if (const DWORD r = Evaluate(request[i], values[i])) return r;
    if (const DWORD r = SetRequestValues(values)) return r;
    if (!IsRead()) return SendPending();
    // Alone: a read must not take along what is pending for a write.
    const DWORD result = m_group->Write(ItemsOf(m_request));
    DropRequest();
    return result;
}
DWORD HartCommand::Execute() {
    const DeviceAccess access;
    if (IsRead()) {
        Arguments request;
        for (auto& item : ItemsOf(m_request)) request.push_back(item->GetRequestedValue());
        // The values just requested become the remembered request, so later reads repeat them.
        Remember(std::move(request));
    }
    return SendPending();
}
DWORD HartCommand::SendPending() {
    const QorGroup::Items request = ItemsOf(m_request);
    if (request.empty()) return 0;
    // A request with a field missing would be sent with something else in its place.
    const bool complete = std::all_of(request.begin(), request.end(), [](auto& item) { return item->IsOnServer(); });
    const bool isSet = std::any_of(request.begin(), request.end(), [](auto& item) { return item->IsPending(); });
    const DWORD result = !complete ? QOR_E_ITEM_NOT_FOUND
                         : isSet   ? m_group->WritePendingItems(false)
                                   : QOR_E_ITEM_HAS_NO_DATA;
    // The flags are cleared after a failure too, or the values would go out with the group's next
    // write.
    for (auto& item : request) item->ClearPending();
    return result;
}

// ---- By name

DWORD CreateHartCommand(const CString& className, std::unique_ptr<HartCommand>& out) {
    // They reset, verify or move a transmitter: only code that names them may use them.
    static constexpr HartSet kNotByName[] = {
        HartSet::C006_WritePollingAddress_Hart6, HartSet::C242_ResetInventory, HartSet::C245_WriteMeterVerificationData,
        HartSet::C246_ReadMeterVerificationData, HartSet::C166_ReadMeterVerificationData};
    out.reset();
    // Searching from the back lets the last row with a name win. The row's index becomes the
    // HartSet, so the two must keep the same numbering.
    for (std::size_t i = std::size(kHartRows); i-- > 0;) {
        if (!std::equal(className.begin(), className.end(), kHartRows[i].name.begin(), kHartRows[i].name.end()))
            continue;
        if (std::count(std::begin(kNotByName), std::end(kNotByName), HartSet(i))) break;
        out.reset(new HartCommand(HartSet(i)));
        return 0;
    }
    return QOR_E_NOT_SUPPORTED;
}
