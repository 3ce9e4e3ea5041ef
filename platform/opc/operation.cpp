#include "platform/opc/operation.h"
#include "platform/base/time.h"
#include "platform/opc/scanner.h"
#include <algorithm>

namespace {
constexpr WORD kLocalQuality = 0xDB;  // good, local override, constant
constexpr WORD kSubstatusMask = 0xFC;

bool NeedsDevice(const COPCTag& tag, OPCSource source) { return source != OPCSource::Cache && !tag.IsSimulated(); }

HRESULT Complete(const COPCItem& item, COPCValue value, HRESULT h, HRESULT tagResult, OPCITEMSTATE& state) {
    if (SUCCEEDED(h) && item.requestedType != VT_EMPTY && value.value.vt != VT_EMPTY &&
        value.value.vt != item.requestedType)
        h = VariantChangeType(value.value, value.value, item.requestedType);
    if (FAILED(h)) return h;
    state.ftTimeStamp = value.timeStamp;
    state.wQuality = value.quality;
    state.vDataValue = std::move(value.value);
    return h == S_OK ? tagResult : h;
}

void Prepare(std::span<const COPCItem> items, std::vector<OPCITEMSTATE>& states, std::vector<HRESULT>& errors) {
    states.assign(items.size(), {});
    errors.assign(items.size(), OPC_E_INVALIDHANDLE);  // stays for an item without a tag
    for (std::size_t i = 0; i < items.size(); ++i) states[i].hClient = items[i].hClient;
}

HRESULT Whole(const std::vector<HRESULT>& errors) {
    return std::any_of(errors.begin(), errors.end(), FAILED) ? S_FALSE : S_OK;
}
/// A device that gave no good answer has bit 30 in its code, which isn't a failure's.
bool IsUnconfirmed(HRESULT h) { return FAILED(h) || (h & 0x40000000); }
}  // namespace

HRESULT ReadCache(std::span<const COPCItem> items, std::vector<OPCITEMSTATE>& states, std::vector<HRESULT>& errors) {
    Prepare(items, states, errors);
    for (std::size_t i = 0; i < items.size(); ++i) {
        const COPCTag* tag = items[i].tag.get();
        if (!tag) continue;
        errors[i] = tag->GetAccessRights() & OPC_READABLE ? Complete(items[i], tag->GetCache(), S_OK, S_OK, states[i])
                                                          : OPC_E_BADRIGHTS;
    }
    return Whole(errors);
}

HRESULT COPCDeviceRead::SetUp(COPCScanner& scanner, std::span<const COPCItem> items) {
    auto operation = scanner.CreateReadOperation();
    HRESULT h = operation->SetUp(items);
    if (SUCCEEDED(h)) {
        m_parts.push_back(std::move(operation));
    } else if (const std::size_t half = items.size() / 2) {
        h = SetUp(scanner, items.first(half));
        if (SUCCEEDED(h)) h = SetUp(scanner, items.subspan(half));
    }
    return h;
}

HRESULT COPCDeviceRead::Read(std::vector<OPCITEMSTATE>& states, std::vector<HRESULT>& errors,
                             const std::stop_token& stop, const std::stop_token& givesWay) {
    if (m_parts.size() == 1) return m_parts[0]->Read(states, errors, stop, givesWay);
    HRESULT all = S_OK;
    std::vector<OPCITEMSTATE> allStates;
    std::vector<HRESULT> allErrors;
    for (const auto& part : m_parts) {
        const HRESULT h = part->Read(states, errors, stop, givesWay);
        if (FAILED(h)) return h;
        if (h != S_OK) all = h;
        std::move(states.begin(), states.end(), std::back_inserter(allStates));
        allErrors.insert(allErrors.end(), errors.begin(), errors.end());
    }
    states = std::move(allStates);
    errors = std::move(allErrors);
    return all;
}

HRESULT ReadDevice(COPCScanner& scanner, std::span<const COPCItem> items, std::vector<OPCITEMSTATE>& states,
                   std::vector<HRESULT>& errors, const std::stop_token& stop) {
    COPCDeviceRead read;
    const HRESULT h = read.SetUp(scanner, items);
    return FAILED(h) ? h : read.Read(states, errors, stop);
}
HRESULT WriteDevice(COPCScanner& scanner, std::span<const COPCItem> items, std::span<const VARIANT> values,
                    std::vector<HRESULT>& errors, const std::stop_token& stop) {
    const auto operation = scanner.CreateWriteOperation();
    const HRESULT h = operation->SetUp(items);
    const bool mayStop = std::ranges::all_of(items, [](auto& item) { return item.tag && item.tag->IsQuestion(); });
    return FAILED(h) ? h : operation->Write(values, errors, mayStop ? stop : std::stop_token());
}

void COPCOperation::SetItems(std::span<const COPCItem> items) {
    m_items.assign(items.begin(), items.end());
    m_uses.clear();
    for (std::size_t i = 0; i < m_items.size(); ++i)
        if (m_items[i].tag) m_uses.push_back({m_items[i].tag.get(), m_items[i].source, i});
    std::sort(m_uses.begin(), m_uses.end());
    m_deviceTags.clear();
    for (const Use& use : m_uses)
        if (NeedsDevice(*use.tag, use.source) && (m_deviceTags.empty() || m_deviceTags.back() != use.tag))
            m_deviceTags.push_back(use.tag);
}

HRESULT COPCOperation::Start() { return m_deviceTags.empty() ? S_OK : m_scanner.Start(); }

HRESULT COPCReadOperation::SetUp(std::span<const COPCItem> items) {
    SetItems(items);
    for (COPCTag* tag : m_deviceTags)
        if (const HRESULT h = tag->JoinReadOperation(*this); FAILED(h)) return h;
    return S_OK;
}

HRESULT COPCReadOperation::Read(std::vector<OPCITEMSTATE>& states, std::vector<HRESULT>& errors, std::stop_token stop,
                                std::stop_token givesWay) {
    states.clear();
    errors.clear();
    m_stop = std::move(stop);
    m_givesWay = std::move(givesWay);
    HRESULT h = Start();
    if (SUCCEEDED(h)) h = Execute();
    if (m_stop.stop_requested()) return E_ABORT;
    if (FAILED(h)) {
        for (COPCTag* tag : m_deviceTags) tag->SetCache({CoFileTimeNow(), OPC_QUALITY_COMM_FAILURE, {}});
        return h;
    }

    Prepare(m_items, states, errors);
    const Use* last = nullptr;
    COPCValue value;
    HRESULT tagResult = S_OK;
    for (const Use& use : m_uses) {
        if (!last || last->tag != use.tag || last->source != use.source) {  // once for all items that want the same
            value = {};
            h = ReadTag(*use.tag, use.source, value);
            const bool isValue = use.source == OPCSource::Device || use.source == OPCSource::Value;
            if (isValue) use.tag->SetCache(SUCCEEDED(h) ? value : COPCValue{CoFileTimeNow(), OPC_QUALITY_BAD, {}});
            tagResult = h == S_OK && NeedsDevice(*use.tag, use.source) ? GetTagResult(*use.tag) : S_OK;
            last = &use;
        }
        errors[use.item] = Complete(m_items[use.item], value, h, tagResult, states[use.item]);
    }
    return Whole(errors);
}

HRESULT COPCReadOperation::ReadTag(COPCTag& tag, OPCSource source, COPCValue& value) {
    if (!(tag.GetAccessRights() & OPC_READABLE)) return OPC_E_BADRIGHTS;
    HRESULT h = S_OK;
    if (source == OPCSource::Cache) {
        value = tag.GetCache();
    } else if (tag.IsLocal() && !tag.IsSimulated()) {
        h = tag.ReadServerItem(m_scanner, value.value);
        value.timeStamp = CoFileTimeNow();
        value.quality = kLocalQuality;
    } else {
        h = tag.Read(*this, value);
    }
    if (FAILED(h)) return h;
    if (value.timeStamp == FILETIME()) value.timeStamp = CoFileTimeNow();
    if (source == OPCSource::Quality || source == OPCSource::TimeStamp) {
        value.value = source == OPCSource::Quality ? VARIANT(value.quality) : ToDate(value.timeStamp);
        value.quality = OPC_QUALITY_GOOD;
    }
    if ((value.quality & OPC_QUALITY_MASK) == OPC_QUALITY_BAD &&
        (value.quality & kSubstatusMask) != OPC_QUALITY_LAST_KNOWN)
        value.value = VARIANT();
    return h;
}

HRESULT COPCWriteOperation::SetUp(std::span<const COPCItem> items) {
    SetItems(items);
    for (COPCTag* tag : m_deviceTags)
        if (const HRESULT h = tag->JoinWriteOperation(*this); FAILED(h)) return h;
    return S_OK;
}

HRESULT COPCWriteOperation::Write(std::span<const VARIANT> values, std::vector<HRESULT>& errors, std::stop_token stop) {
    errors.clear();
    m_stop = std::move(stop);
    if (values.size() != m_items.size()) return E_FAIL;
    HRESULT h = Start();
    if (FAILED(h)) return h;

    errors.assign(m_items.size(), OPC_E_INVALIDHANDLE);
    for (std::size_t i = 0; i < m_items.size(); ++i) {
        COPCTag* tag = m_items[i].tag.get();
        if (!tag) continue;
        errors[i] = WriteTag(*tag, values[i]);
        if (FAILED(errors[i])) OnTagFailed(*tag);
    }
    h = Execute();
    if (m_stop.stop_requested()) h = E_ABORT;
    if (FAILED(h)) {
        errors.clear();
        return h;
    }
    for (const Use& use : m_uses)
        if (SUCCEEDED(errors[use.item]) && !use.tag->IsSimulated())
            if (const HRESULT result = GetTagResult(*use.tag); result != S_OK) errors[use.item] = result;
    return std::any_of(errors.begin(), errors.end(), IsUnconfirmed) ? S_FALSE : S_OK;
}

HRESULT COPCWriteOperation::WriteTag(COPCTag& tag, const VARIANT& value) {
    if (!(tag.GetAccessRights() & OPC_WRITEABLE)) return OPC_E_BADRIGHTS;
    if (value.vt == VT_EMPTY) return OPC_E_BADTYPE;
    VARIANT canonical;
    if (const HRESULT h = VariantChangeType(canonical, value, tag.GetCanonicalDataType()); FAILED(h)) return h;
    if (tag.IsLocal() && !tag.IsSimulated())
        if (const HRESULT h = tag.WriteServerItem(m_scanner, canonical); h != E_NOTIMPL) return h;
    return tag.Write(*this, canonical);
}
