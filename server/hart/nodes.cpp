/*
 * Keeps what the server knows of a line's transmitters at run time: identities, replies that may
 * serve again, confirmed writes, and the bytes collected for request fields. Device, command and
 * item each guard their own state with their own mutex, and no method here holds one while taking
 * another. A reply is kept with the time its request was sent, and dropping replies also stamps a
 * time, so an answer still under way at that moment is refused later.
 */
#include "server/hart/nodes.h"
#include "platform/base/time.h"
#include "platform/com/opctypes.h"
#include "platform/opc/tableloader.h"
#include "server/hart/command.h"
#include <algorithm>

namespace {
template <class Node>
std::vector<Node*> ChildrenOf(const COPCMemoryBranch& branch) {
    // The pointers are borrowed: the branch goes on owning its children. Children of another type
    // are left out.
    std::vector<Node*> nodes;
    for (const auto& child : branch.GetChildren())
        if (auto* node = dynamic_cast<Node*>(child.get())) nodes.push_back(node);
    return nodes;
}
constexpr std::chrono::seconds kAtOnce(1);
constexpr std::chrono::seconds kNext(10);  // on a slow line the status may be read first
}  // namespace

std::vector<CLoopgateDevice*> CLoopgatePort::GetDevices() const { return ChildrenOf<CLoopgateDevice>(*this); }

bool CLoopgatePort::IsRead(WORD command) const {
    constexpr WORD kNeverAskedHere[] = {7, 8, 9, 11, 20, 21};  // the standard's reads
    bool isKnown = std::ranges::count(kNeverAskedHere, command);
    for (const CLoopgateDevice* device : GetDevices())
        for (const CLoopgateCommand* same : ChildrenOf<CLoopgateCommand>(*device)) {
            // One form with scan 0 on any device settles it as no read, even for a listed number:
            // 20 counts as a read until a device has a command 20 with scan 0. A number neither
            // listed nor found gives false.
            if (same->GetNumber() != command) continue;
            if (!same->GetScan()) return false;
            isKnown = true;
        }
    return isKnown;
}

std::optional<HartIdentity> CLoopgateDevice::GetIdentity() const {
    std::lock_guard held(m_lock);
    return m_identity;
}
void CLoopgateDevice::SetIdentity(const HartIdentity& identity) {
    std::lock_guard held(m_lock);
    m_identity = identity;
}

void CLoopgateDevice::KeepReply(const Question& question, const KeptReply& reply, bool isAsked) {
    std::lock_guard held(m_lock);
    // The request went out before the last drop, so its reply may show the state before a write.
    // Sent at 100 s, dropped at 101 s, arriving at 102 s: discarded.
    if (reply.sent < m_dropped) return;
    Reply& kept = m_replies[question];
    // A reply the client didn't ask for itself renews the data but leaves a running mark alone. In
    // a new entry the mark is the clock's epoch, which has long expired.
    kept = {reply, isAsked ? Clock::now() + kNext : kept.askedUntil};
}
std::optional<CLoopgateDevice::KeptReply> CLoopgateDevice::FindReply(const Question& question,
                                                                     Clock::time_point than) const {
    std::lock_guard held(m_lock);
    const auto kept = m_replies.find(question);
    // Strictly later than the limit. The entry stays, so others who wait find it too.
    return kept != m_replies.end() && kept->second.sent > than ? std::optional<KeptReply>(kept->second) : std::nullopt;
}
std::optional<CLoopgateDevice::KeptReply> CLoopgateDevice::TakeAskedReply(const Question& question) {
    std::lock_guard held(m_lock);
    const auto kept = m_replies.find(question);
    // Taking clears the mark even if it has expired, so a second call gets nothing. The reply
    // itself stays for FindReply.
    if (kept == m_replies.end() || Clock::now() >= std::exchange(kept->second.askedUntil, {})) return {};
    return kept->second;
}
void CLoopgateDevice::KeepIdentification(const HartFrameRecord& reply, Clock::time_point heard) {
    const auto commands = ChildrenOf<CLoopgateCommand>(*this);
    const auto same = std::ranges::find_if(commands, [&](auto* c) {
        return c->GetNumber() == reply.command && c->GetScan() && !c->GetRequestFieldCount();
    });
    if (same == commands.end()) return;
    const auto response = std::make_shared<CLoopgateCommandResponse>(CoFileTimeNow(), reply);
    std::lock_guard held(m_lock);
    // Filed under the question without request data, since only a command without request fields
    // was accepted above. Heard at 20 s, it can be taken until just before 21 s.
    m_replies[{*same, {}}] = {{response, heard}, heard + kAtOnce};
}
void CLoopgateDevice::DropReplies() {
    std::lock_guard held(m_lock);
    m_replies.clear();
    // Stamped under the same lock as the clearing, or an old reply could slip in between the two.
    m_dropped = Clock::now();
}
void CLoopgateDevice::Forget() {
    // Called before the lock is taken: it locks m_lock itself, and a std::mutex can't be locked
    // twice by one thread.
    DropReplies();
    {
        std::lock_guard held(m_lock);
        m_identity.reset();
    }
    DropConfirmed();
    // Bytes collected for the former transmitter would otherwise go into requests to the next one.
    for (const auto* command : ChildrenOf<CLoopgateCommand>(*this))
        for (auto* field : ChildrenOf<CLoopgateDataItem>(*command)) field->ClearValueBytes();
}

void CLoopgateDevice::DropConfirmed(std::optional<WORD> number) {
    for (auto* command : ChildrenOf<CLoopgateCommand>(*this))
        if (!number || command->GetNumber() == *number) command->SetConfirmed(nullptr);
}

void CLoopgateCommand::LoadRecord(COPCRecord& row, COPCConfiguration&) {
    row.Read(m_number, m_requestFieldCount, m_requestDataLength, m_scan, m_responseDataLength);
}
void CLoopgateCommand::AddRequestField(WORD selector, CLoopgateDataItem& item) {
    std::lock_guard held(m_lock);
    // A later field with the same selector replaces the earlier one.
    m_requestFields[selector] = &item;
}
CLoopgateCommand::RequestFields CLoopgateCommand::GetRequestFields() const {
    // Returns a copy, so callers can walk it without the lock while fields are added.
    std::lock_guard held(m_lock);
    return m_requestFields;
}

/// A request field comes back as the reply's field of the same name, less the "p_" of a mere parameter. A write whose
/// reply has no fields of its own is repeated as it was sent.
ReplyMarks CLoopgateCommand::GetReplyMarks() const {
    using Item = CLoopgateDataItem;
    ReplyMarks marks{.repeated = {}, .confirms = m_scan == 0};
    if (m_requestFieldCount == 0) return marks;
    const auto items = ChildrenOf<Item>(*this);
    const bool asSent =
        marks.confirms && std::ranges::all_of(items, [](Item* i) { return i->GetKind() == Item::RequestField; });
    for (const Item* asked : items) {
        // A field must lie wholly within the request's data: offset 4 with length 4 needs a data
        // length of at least 8. The sum is computed as int, so it can't wrap like a WORD.
        const WORD at = asked->GetItemSelector(), length = asked->GetLength();
        if (asked->GetKind() == Item::ResponseField || at + length > m_requestDataLength) continue;
        // A field of both kinds stands at the same offset in request and reply. Otherwise the
        // first response field with the matching name is taken, "p_Range" finding "Range"; a field
        // without a match gets no mark.
        const Item* told = asSent || asked->GetKind() == Item::BothFields ? asked : nullptr;
        for (const Item* item : items)
            if (!told && item->GetKind() == Item::ResponseField && L"p_" + item->GetName() == asked->GetName())
                told = item;
        if (told)
            marks.repeated.push_back(
                {at, told->GetItemSelector(), length, asked->GetDataType() == Item::Float && length == 4});
    }
    return marks;
}

void CLoopgateCommand::EndCollecting(bool confirmed) {
    // The exchange lets only one of several callers end the collecting. Bytes stay after a
    // confirmed request, and also when nothing was being collected.
    if (m_collecting.exchange(false) && !confirmed)
        for (auto* field : ChildrenOf<CLoopgateDataItem>(*this)) field->ClearValueBytes();
}

std::shared_ptr<const CLoopgateCommandResponse> CLoopgateCommand::GetConfirmed() const {
    std::lock_guard held(m_lock);
    return m_confirmed;
}
void CLoopgateCommand::SetConfirmed(std::shared_ptr<const CLoopgateCommandResponse> response) {
    std::lock_guard held(m_lock);
    // Null clears it. Readers who already hold the former response keep it alive through their own
    // pointer.
    m_confirmed = std::move(response);
}

void CLoopgateDataItem::LoadRecord(COPCRecord& row, COPCConfiguration& configuration) {
    LONG dataType = 0;
    row.Skip();  // SpareFlag
    LoadItemColumns(row, configuration);
    row.Read(m_kind, m_selector, m_readOnly);
    row.Skip(2);  // ExtraByte1, ExtraByte2
    row.Read(dataType, m_length);
    // The read-only flag counts only for BothFields: kind 2 with the flag is readable only, while
    // kind 1 stays writeable whatever the flag says. An unknown kind gets no access at all.
    SetAccessRights(m_kind == ResponseField  ? OPC_READABLE
                    : m_kind == RequestField ? OPC_WRITEABLE
                    : m_kind != BothFields   ? 0
                    : m_readOnly             ? OPC_READABLE
                                             : OPC_READABLE | OPC_WRITEABLE);
    SetDataType(dataType);  // a row with an unknown type still makes an item
}

HRESULT CLoopgateDataItem::SetDataType(LONG type) {
    // Stored before the check, so an item with an unknown type still reports the number from its
    // row.
    m_dataType = type;
    switch (type) {
        case Byte:
            return SetRawDataType(VT_I2);
        case Word:
        case Triple:
            // VT_I2 is signed and ends at 32767, so a word of 65535 needs the wider type.
            return SetRawDataType(VT_I4);
        case Float:
            return SetRawDataType(VT_R4);
        case Text:
        case PackedText:
            return SetRawDataType(VT_BSTR);
        default:
            return E_FAIL;
    }
}

HRESULT CLoopgateDataItem::GetValueBytes(std::span<BYTE> bytes) const {
    std::lock_guard held(m_lock);
    // All or nothing: on failure the caller's buffer is untouched. A shorter buffer gets the
    // leading bytes.
    if (bytes.size() > m_valueBytes.size() || !m_hasValueBytes) return E_FAIL;
    std::copy_n(m_valueBytes.begin(), bytes.size(), bytes.begin());
    return S_OK;
}
HRESULT CLoopgateDataItem::SetValueBytes(std::span<const BYTE> bytes) {
    std::lock_guard held(m_lock);
    if (bytes.size() > m_valueBytes.size()) return E_FAIL;
    // Only the leading bytes are replaced; those behind keep what they held, zero at first.
    std::copy(bytes.begin(), bytes.end(), m_valueBytes.begin());
    m_hasValueBytes = true;
    return S_OK;
}
void CLoopgateDataItem::ClearValueBytes() {
    std::lock_guard held(m_lock);
    m_valueBytes = {};
    m_hasValueBytes = false;
}
