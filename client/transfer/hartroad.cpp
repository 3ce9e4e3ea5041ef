// Over HART a register is a field of a command. The client database names the field, its translator the rest.
#include "client/device/connection/transmitter.h"
#include "client/device/group/fieldlimits.h"
#include "client/device/group/hartcommand.h"
#include "client/transfer/converters.h"
#include "client/transfer/hartrequest.h"
#include "client/transfer/road.h"
#include "client/transfer/texts.h"
#include "client/transfer/values.h"
#include "shared/qortools/itemnames.h"
#include <algorithm>

namespace {
using Command = std::unique_ptr<HartCommand>;

class HartRoad : public Road {
public:
    using Road::Road;
    std::optional<CString> Load(const TransferRecord&) override;
    bool Send(const TransferRecord&, const ItemLine&) override;
    void Refuse(const ItemLine&) override;

private:
    bool Begin(const TransferRecord&);
    HartCommand* Use(Command& slot, const CString& name);
    bool Ask(HartCommand& read);
    std::optional<CString> ReadSetting(HartCommand&);
    bool KeepOtherFields(const HartCommand& write, HartRequest&);
    bool Write(HartCommand&, HartRequest, const ItemLine&);
    void LogFailure(DWORD step) { log.Failed(step, Format(L"[%s]:[%s]", m_name, m_itemId)); }

    // Of the setting in work
    CString m_name, m_itemId;
    Translation m_translation;
    // Neighbours in a file mostly share their command, so its items stay on the server until another is needed.
    Command m_read, m_write;
};

bool HartRoad::Begin(const TransferRecord& record) {
    m_name = record.name;
    m_itemId = record.hartItemId;
    const auto translation = FindTranslation(ToUtf8(m_name), {filter.model, filter.revision});
    if (!translation) return LogFailure(IDS_ADD_COMMAND), false;
    m_translation = *translation;
    return true;
}
HartCommand* HartRoad::Use(Command& slot, const CString& name) {
    if (slot && slot->GetCommandName() == name) return slot.get();
    if (slot && slot->RemoveItems()) LogFailure(IDS_REMOVE_COMMAND);
    if (!CreateHartCommand(name, slot)) {
        slot->DefineItems(group);
        if (!slot->AddItems(false)) return slot.get();
        slot->RemoveItems();
    }
    slot.reset();
    return LogFailure(IDS_ADD_COMMAND), nullptr;
}
bool HartRoad::Ask(HartCommand& read) {
    Arguments request;
    for (const RequestField* field : m_translation.fields)
        if (field->source == RequestField::Selector) request.emplace_back(field->number);
    return Retry([&] { return read.Ask(request); });
}

// ---- From the transmitter

std::optional<CString> HartRoad::ReadSetting(HartCommand& read) {
    if (!Ask(read)) return LogFailure(read.GetRequestIds().empty() ? IDS_READ : IDS_START_COMMAND), std::nullopt;
    std::optional<CString> text;
    DWORD parts = 0;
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
    if (!Begin(record)) return {};
    HartCommand* read = Use(m_read, QorUtility::GetHartCommandName(m_itemId));
    return read ? ReadSetting(*read) : std::nullopt;
}

// ---- To the transmitter

/// Fields that the file has no say in are sent as the transmitter has them: the server would repeat old ones.
bool HartRoad::KeepOtherFields(const HartCommand& write, HartRequest& request) {
    std::vector<std::string> unset;
    eachField(m_translation.write->request, filter.model.type, [&](const HartField& f) {
        if (std::ranges::none_of(request.values, [&](auto& set) { return sameName(f, set.field); }))
            unset.push_back(f.name());
    });
    if (unset.empty()) return true;
    HartCommand* read = Use(m_read, FromUtf8(m_translation.read->name));
    if (!read) return false;
    if (Ask(*read))
        for (const std::string& field : unset)
            if (const ClientSideItem* item = read->GetItem(read->GetField(field).id))
                request.values.push_back({field, item->GetValue()});
    if (request.values.size() == write.GetRequestIds().size()) return true;
    return LogFailure(IDS_ADD_COMMAND), false;
}
bool HartRoad::Write(HartCommand& write, HartRequest request, const ItemLine& line) {
    if (!KeepOtherFields(write, request)) return false;
    const auto setFields = [&] {
        return std::ranges::all_of(request.values, [&](HartRequest::Value& v) {
            const CString id = write.GetField(v.field).id;
            return !FitToField(id, v.value) && !write.SetItemValue(id, v.value);
        });
    };
    if (!setFields()) return write.DropRequest(), log.Failed(IDS_PARAMETER_SETUP, m_itemId, line), false;
    if (Retry([&] { return setFields(), write.Execute(); })) return true;
    return log.Failed(IDS_WRITE, line), false;
}
bool HartRoad::Send(const TransferRecord& record, const ItemLine& line) {
    if (record.hartFieldId.empty()) return Refuse(line), false;
    if (record.hartItemId.empty()) {
        log.Add(FillText(LoadString(IDS_NO_WRITE_ID), {record.hartFieldId, line.name}));
        return false;
    }
    if (!Begin(record)) return false;
    HartRequest request = BuildHartRequest(m_translation, line, file, filter.model, filter.options.address);
    if (request.result == HartRequest::Incomplete) return LogFailure(IDS_ADD_COMMAND), false;
    if (request.result == HartRequest::BadValue) return log.Failed(IDS_TRANSLATION, line), false;
    HartCommand* write = Use(m_write, QorUtility::GetHartCommandName(m_itemId));
    return write && Write(*write, std::move(request), line);
}
void HartRoad::Refuse(const ItemLine& line) {
    CString id;
    const bool isKnown = Session().FindDataItem(line.name, L"ID", id);
    log.Add(FillText(LoadString(isKnown ? IDS_NO_WRITE_MAPPING : IDS_NO_MODBUS_ITEM), {line.name}));
}
}  // namespace

std::unique_ptr<Road> MakeHartRoad(const RoadContext& context) { return std::make_unique<HartRoad>(context); }
