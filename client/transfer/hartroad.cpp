// Over HART a register is a field of a command. The client database names the field, its translator the rest.
#include "catalogue/settingunits.h"
#include "catalogue/variables.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/session.h"
#include "client/device/group/fieldlimits.h"
#include "client/device/group/hartcommand.h"
#include "client/transfer/converters.h"
#include "client/transfer/hartrequest.h"
#include "client/transfer/road.h"
#include "client/transfer/texts.h"
#include "client/transfer/values.h"
#include "shared/qortools/itemnames.h"
#include <algorithm>
#include <map>

namespace {
using Command = std::unique_ptr<HartCommand>;
constexpr Register kPrimary = "wnc40012_PrimaryMAOVariableCode", kFlowDamping = "sfp40189_FlowRateInternalDamping";

// Begin puts the setting in work into the members, and the other private methods read it from
// there, so Load, Send and Compare call it before them. Answers are kept for reading, confirmed
// and refused requests for sending, so that settings with a common command cause little traffic.
class HartRoad : public Road {
public:
    using Road::Road;
    std::optional<CString> Load(const TransferRecord&) override;
    bool Send(const TransferRecord&, const ItemLine&) override;
    bool Compare(const Settings&, const std::atomic<bool>& stop, const std::function<void(int)>& tell) override;
    void Refuse(const ItemLine&) override;

private:
    bool Begin(const TransferRecord&);
    bool IsOthersDamping(const std::optional<CString>& primary) const;
    HartCommand* Use(Command& slot, const CString& name);
    std::vector<int> Selectors() const;
    bool Ask(HartCommand& read, const std::atomic<bool>& stop = false);
    HartCommand* FindAnswer(const CString& name, const std::atomic<bool>& stop = false);
    std::optional<CString> ReadSetting(const HartCommand&);
    bool KeepOtherFields(const HartCommand& write, HartRequest&);
    bool Write(HartCommand&, HartRequest, const ItemLine&, DWORD& result);
    void LogFailure(DWORD step) { log.Failed(step, Format(L"[%s]:[%s]", m_name, m_itemId)); }

    // Of the setting in work
    CString m_name, m_itemId;
    Translation m_translation;
    std::optional<CString> m_primary;  ///< variable, once it has been loaded
    // Neighbours in a file mostly share their command, so its items stay on the server until another is needed.
    Command m_read, m_write;

    // Many settings travel in one request. Each request goes out once.
    std::map<std::pair<CString, std::vector<int>>, Command> m_answers;  ///< by command and selectors; null: none came
    // The field pointers are used long after the next Begin has replaced m_translation, so they
    // must point into tables that outlive it.
    struct Sent {
        CString command;
        std::vector<HartRequest::Value> values;
        std::vector<const RequestField*> fields;
    };
    void NoteConfirmed(Sent);
    // Requests that the transmitter has taken and whose values, as far as the later ones tell, it
    // still holds.
    std::vector<Sent> m_confirmed;
    std::optional<Sent> m_refused;  ///< by the latest answer: nothing has changed that could make it pass now
};

// After a failure m_translation is still that of the setting before, so a caller must not go on
// with it.
bool HartRoad::Begin(const TransferRecord& record) {
    m_name = record.name;
    m_itemId = record.hartItemId;
    const auto translation = FindTranslation(ToUtf8(m_name), {filter.model, filter.revision});
    if (!translation) return LogFailure(IDS_ADD_COMMAND), false;
    m_translation = *translation;
    return true;
}
/// Wend has a command for the damping of its primary variable only.
bool HartRoad::IsOthersDamping(const std::optional<CString>& primary) const {
    if (filter.model.type != DeviceType::Wend || m_name != FromUtf8(kFlowDamping.name)) return false;
    const auto variable = ParseWhole(primary.value_or(L""), 0, UINT8_MAX);
    // A primary variable that is absent or no number compares unequal to both, so the damping is
    // then held back too.
    return variable != Variable::MassFlow && variable != Variable::VolumeFlow;
}
// The command belongs to the slot, and the pointer is good until the slot is used for another
// name. Zero means success for the calls below. On a failure the slot is emptied, or the next call
// would find the name there and take a half-prepared command for a ready one.
HartCommand* HartRoad::Use(Command& slot, const CString& name) {
    if (slot && slot->GetCommandName() == name) return slot.get();
    if (slot && slot->RemoveItems()) LogFailure(IDS_REMOVE_COMMAND);
    if (!CreateHartCommand(name, slot)) {
        slot->DefineItems(group);
        if (!slot->AddItems()) return slot.get();
        slot->RemoveItems();
    }
    slot.reset();
    return LogFailure(IDS_ADD_COMMAND), nullptr;
}
// Their order is that of the translation's fields. It counts twice: as the arguments of the read
// command and as part of the key in m_answers.
std::vector<int> HartRoad::Selectors() const {
    std::vector<int> selectors;
    for (const RequestField* field : m_translation.fields)
        if (field->source == RequestField::Selector) selectors.push_back(field->number);
    return selectors;
}
bool HartRoad::Ask(HartCommand& read, const std::atomic<bool>& stop) {
    const std::vector<int> selectors = Selectors();
    return Retry([&] { return read.Ask(Arguments(selectors.begin(), selectors.end())); }, kTries, stop);
}

// ---- From the transmitter

HartCommand* HartRoad::FindAnswer(const CString& name, const std::atomic<bool>& stop) {
    // A new entry starts as null and stays so if the request fails. Later settings with the same
    // command and selectors then fail at once, each with its own log entry, and don't wait through
    // the tries again.
    const auto [known, isNew] = m_answers.try_emplace({name, Selectors()});
    Command& answer = known->second;
    if (isNew && !Use(answer, name)) return nullptr;
    if (isNew && !Ask(*answer, stop)) {
        answer->RemoveItems();
        answer.reset();
    }
    if (!answer && !stop) LogFailure(m_translation.read->request.empty() ? IDS_READ : IDS_START_COMMAND);
    return answer.get();
}
std::optional<CString> HartRoad::ReadSetting(const HartCommand& read) {
    std::optional<CString> text;
    DWORD parts = 0;
    // A number may be spread over several fields, and each pass adds its part: 18 at shift 8 and
    // 52 at shift 0 make 4660. One part missing fails the whole setting. The loop has to run at
    // least once, since the text is used after it.
    for (const RequestField* field : m_translation.own) {
        const ClientSideItem* item = read.GetItem(read.GetField(field->readAs).id);
        if (!item || !(text = FileTextOf(*item))) return LogFailure(IDS_READ), std::nullopt;
        if (field->shift >= 0) text = std::to_wstring(parts |= item->GetValue().ulVal << field->shift);
    }
    const auto converted = ToFileForm(ToUtf8(m_name), *text, filter.model);
    if (!converted) log.Failed(IDS_TRANSLATION, {m_name, *text});
    return converted;
}
std::optional<CString> HartRoad::Load(const TransferRecord& record) {
    // The primary variable has to be loaded before the damping: until then m_primary is empty, and
    // a Wend's damping isn't read.
    if (!Begin(record) || IsOthersDamping(m_primary)) return {};
    const HartCommand* read = FindAnswer(QorUtility::GetHartCommandName(m_itemId));
    const auto value = read ? ReadSetting(*read) : std::nullopt;
    if (m_name == FromUtf8(kPrimary.name)) m_primary = value;
    return value;
}

// ---- To the transmitter

/// Fields that the file has no say in are sent as the transmitter has them: the server would repeat old ones.
bool HartRoad::KeepOtherFields(const HartCommand& write, HartRequest& request) {
    std::vector<std::string> unset;
    eachField(m_translation.write->request, filter.model.type, [&](const HartField& f) {
        if (std::ranges::none_of(request.values, [&](auto& set) { return sameName(f, set.field); }))
            unset.push_back(f.name());
    });
    // With each field set by the file, the transmitter needn't be asked.
    if (unset.empty()) return true;
    // The command is asked anew and not looked up in m_answers, because lines sent before may have
    // changed these fields. It has a slot of its own so that the write command stays ready in the
    // other.
    HartCommand* read = Use(m_read, FromUtf8(m_translation.read->name));
    if (!read) return false;
    if (Ask(*read))
        for (const std::string& field : unset)
            if (const ClientSideItem* item = read->GetItem(read->GetField(field).id))
                request.values.push_back({field, item->GetValue()});
    // Each field of the command needs a value before it may go out. With 5 fields, 2 from the file
    // and 2 read, the count is 4 and nothing is written. This also catches a read that failed
    // altogether.
    if (request.values.size() == write.GetRequestIds().size()) return true;
    return LogFailure(IDS_ADD_COMMAND), false;
}
/// `result` is the transmitter's answer.
bool HartRoad::Write(HartCommand& write, HartRequest request, const ItemLine& line, DWORD& result) {
    // The request is a copy, so the fields added here stay out of what Send remembers and compares
    // with later lines.
    if (!KeepOtherFields(write, request)) return false;
    const auto setFields = [&] {
        return std::ranges::all_of(request.values, [&](HartRequest::Value& v) {
            const CString id = write.GetField(v.field).id;
            return !FitToField(id, v.value) && !write.SetItemValue(id, v.value);
        });
    };
    // This first pass is a check: a value that doesn't fit or can't be set ends the work before
    // anything has been sent.
    if (!setFields()) return write.DropRequest(), log.Failed(IDS_PARAMETER_SETUP, m_itemId, line), false;
    Retry([&] {
        setFields();
        result = write.Execute();
        // Write protection won't go away by trying again, so the zero below ends the tries. The
        // code stays in result, and the write still counts as failed.
        isLocked = result == QOR_E_WRITE_PROTECTED;
        return isLocked ? 0 : result;
    });
    if (!result) return true;
    return log.Failed(IDS_WRITE, line), false;
}
bool HartRoad::Send(const TransferRecord& record, const ItemLine& line) {
    if (record.hartItemId.empty()) {
        log.Add(FillText(LoadString(IDS_NO_WRITE_ID), {record.hartFieldId, line.name}));
        return false;
    }
    if (!Begin(record)) return false;
    // What counts here is the primary variable in the file, while Load goes by the one read from
    // the transmitter.
    if (IsOthersDamping(file.GetFileValue(kPrimary.name))) return Refuse(line), false;
    HartRequest request = BuildHartRequest(m_translation, line, file, filter.model, filter.options.address);
    if (request.result == HartRequest::Incomplete) return LogFailure(IDS_ADD_COMMAND), false;
    if (request.result == HartRequest::BadValue) return log.Failed(IDS_TRANSLATION, line), false;
    const CString name = QorUtility::GetHartCommandName(m_itemId);
    // A line is done without traffic if one confirmed request of the same command holds all its
    // values. When three lines share a command and the first has sent all three values, the other
    // two end here.
    const auto isHeld = [&](const Sent& s) {  // others of its lines may have set more
        return s.command == name &&
               std::ranges::all_of(request.values, [&](auto& value) { return std::ranges::count(s.values, value); });
    };
    if (std::ranges::any_of(m_confirmed, isHeld)) return true;
    if (m_refused && m_refused->command == name && m_refused->values == request.values)
        return log.Failed(IDS_WRITE, line), false;
    HartCommand* write = Use(m_write, name);
    // This stays zero if the work fails before the command is executed, so such a failure isn't
    // taken for a refusal below.
    DWORD result = 0;
    const bool isTaken = write && Write(*write, request, line, result);
    Sent sent{name, std::move(request.values), m_translation.fields};
    // A new attempt may have changed what the earlier refusal depended on, so that one is
    // forgotten whatever comes of this.
    m_refused.reset();
    // Of the failures only a rejected value is remembered. After others, such as a lost answer,
    // the next line with the same request tries again.
    if (isTaken)
        NoteConfirmed(std::move(sent));
    else if (result == QOR_S_VALUE_REJECTED)
        m_refused = std::move(sent);
    return isTaken;
}
/// Those that don't hold any more go out again when their lines come: another request has overwritten them, or a new
/// unit has made the transmitter convert their numbers.
void HartRoad::NoteConfirmed(Sent sent) {
    const auto isSelector = [&](const std::string& name) {
        return std::ranges::any_of(
            sent.fields, [&](const RequestField* f) { return f->source == RequestField::Selector && f->name == name; });
    };
    // Another selector means another place in the transmitter, so both requests hold. After value
    // 5 for selector 0, value 7 for selector 1 leaves the first alone, but value 7 for selector 0
    // drops it.
    const auto isOverwritten = [&](const Sent& earlier) {
        bool differs = false;
        for (const HartRequest::Value& was : earlier.values)
            for (const HartRequest::Value& is : sent.values)
                if (was.field == is.field && was != is) {
                    if (isSelector(is.field)) return false;
                    differs = true;
                }
        return differs && earlier.command == sent.command;
    };
    // If the line just sent was a unit, earlier requests with numbers in that unit are dropped, as
    // the transmitter now holds other numbers.
    const auto isConverted = [&](const Sent& earlier) {
        return std::ranges::any_of(earlier.fields, [&](const RequestField* number) {
            return std::ranges::any_of(sent.fields, [&](const RequestField* own) {
                return own->source == RequestField::Own && IsConvertedBy(number->from, own->from);
            });
        });
    };
    // The new request is added after the clearing. Were it in the list already, one that carries
    // both a unit and its number would drop itself.
    std::erase_if(m_confirmed, [&](const Sent& c) { return isOverwritten(c) || isConverted(c); });
    m_confirmed.push_back(std::move(sent));
}
// False means that the comparison was broken off, by the user or because the transmitter is no
// longer the same. A setting that merely can't be read is logged and passed over.
bool HartRoad::Compare(const Settings& ofFile, const std::atomic<bool>& stop, const std::function<void(int)>& tell) {
    for (int done = 0; const auto& [name, value] : ofFile) {
        tell(done++);
        if (stop) return false;
        if (!Begin({name, {}, {}})) continue;
        // The record made above has no item ID, so the read command's name takes its place, for
        // the request and in the log.
        m_itemId = FromUtf8(m_translation.read->name);
        const HartCommand* read = FindAnswer(m_itemId, stop);
        if (!read && CurrentGuard()->Check() != TransmitterGuard::Same) return false;
        const auto held = read ? ReadSetting(*read) : std::nullopt;
        if (held && !IsSameValue(*held, value)) log.HeldOtherwise({name, value}, *held);
    }
    return true;
}
void HartRoad::Refuse(const ItemLine& line) {
    CString id;
    // The answer only chooses the message: a register that the database lists but can't write, or
    // one that it doesn't list.
    const bool isKnown = Session().FindDataItem(line.name, L"ID", id);
    log.Add(FillText(LoadString(isKnown ? IDS_NO_WRITE_MAPPING : IDS_NO_MODBUS_ITEM), {line.name}));
}
}  // namespace

std::unique_ptr<Road> MakeHartRoad(const RoadContext& context) { return std::make_unique<HartRoad>(context); }
