/*
 * Implements the live tag: its properties, its cached value, and the reading and writing of
 * simulated, local and device items. Device reads go through ReadValue, then the item's
 * conversion, then the canonical type; writes take the reverse way to the raw type and WriteValue.
 * Simulated items skip both and use the held value or a signal. Initialize must succeed first,
 * since the other COPCMemoryTag methods use m_item unchecked.
 */
#include "platform/opc/tag.h"
#include "platform/base/time.h"
#include "platform/com/opctypes.h"
#include "platform/opc/addressspace.h"
#include "platform/opc/conversion.h"
#include "platform/opc/simulation.h"
#include <chrono>

namespace {
enum Standard : DWORD { DataType = 1, Value, Quality, TimeStamp, AccessRights };
// Kept in the order of the ids, without gaps, because GetProperties finds an entry at id - 1.
constexpr COPCProperty kStandard[] = {
    {DataType, L"Item Canonical Data Type", VT_I2},
    {Value, L"Item Value", VT_EMPTY},
    {Quality, L"Item Quality", VT_I2},
    {TimeStamp, L"Item Timestamp", VT_DATE},
    {AccessRights, L"Item Access Rights", VT_I4},
};

double SecondsSinceStart() {
    // Set by the first call. The steady clock keeps signals from jumping when the system time is
    // changed.
    static const auto start = std::chrono::steady_clock::now();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// What an item holds before anybody has set it: its initial value, or nothing of its type.
VARIANT FirstValue(const COPCMemoryDataItem& item) {
    VARIANT value;
    const VARTYPE type = item.GetCanonicalDataType();
    if (SUCCEEDED(VariantChangeType(value, item.GetInitialValue(), type))) return value;
    // Discards whatever the failed conversion left. An array type then gets an empty array of its
    // element type, other types a converted zero.
    value = VARIANT();
    if (type & VT_ARRAY) return VARIANT::Array(VARTYPE(type & ~VT_ARRAY), {});
    VariantChangeType(value, VARIANT(LONG(0)), type);
    return value;
}
}  // namespace

std::vector<COPCProperty> COPCTag::GetProperties() const {
    std::vector<COPCProperty> properties(std::begin(kStandard), std::end(kStandard));
    properties[Value - 1].type = GetCanonicalDataType();
    return properties;
}

HRESULT COPCTag::GetProperty(DWORD id, VARIANT& value) const {
    switch (id) {
        case DataType:
            value = VARIANT(std::int16_t(GetCanonicalDataType()));
            return S_OK;
        case AccessRights:
            value = VARIANT(LONG(GetAccessRights()));
            return S_OK;
        default:
            return OPC_E_INVALID_PID;
    }
}

VARIANT ToDate(FILETIME time) { return VARIANT::Date(COleDateTime(CTime(time)).GetDate()); }

COPCValue COPCTag::GetCache() const {
    // Time stamp, quality and value are copied under one lock, so a reader never gets parts of two
    // updates.
    std::lock_guard held(m_lock);
    return m_cache;
}
void COPCTag::SetCache(const COPCValue& value) {
    std::lock_guard held(m_lock);
    m_cache = value;
}
HRESULT COPCMemoryTag::Initialize(std::span<COPCMemoryNode* const> path) {
    // Only the last node matters here, and it must be a data item; an empty path or another kind
    // of node fails.
    m_item = path.empty() ? nullptr : dynamic_cast<COPCMemoryDataItem*>(path.back());
    if (!m_item) return E_FAIL;
    // Device items get no first value, so their cache isn't marked good before something has been
    // read.
    if (IsSimulated() || IsLocal()) Hold(FirstValue(*m_item));
    return S_OK;
}

VARIANT COPCMemoryTag::GetHeld() const {
    std::lock_guard held(m_heldLock);
    return m_held;
}
void COPCMemoryTag::Hold(const VARIANT& value) {
    {
        std::lock_guard held(m_heldLock);
        m_held = value;
    }
    // Called after the held lock is released, so the two locks are never nested.
    SetCache({CoFileTimeNow(), OPC_QUALITY_GOOD, value});
}
HRESULT COPCMemoryTag::ReadServerItem(COPCScanner&, VARIANT& value) {
    value = GetHeld();
    return S_OK;
}
HRESULT COPCMemoryTag::WriteServerItem(COPCScanner&, const VARIANT& canonical) {
    Hold(canonical);
    return S_OK;
}

std::vector<COPCProperty> COPCMemoryTag::GetProperties() const {
    std::vector<COPCProperty> properties = COPCTag::GetProperties();
    for (const COPCProperty& p : m_item->GetProperties()) properties.push_back(p);
    return properties;
}
HRESULT COPCMemoryTag::GetProperty(DWORD id, VARIANT& value) const {
    const HRESULT h = COPCTag::GetProperty(id, value);
    // The item is asked only for ids that the standard properties refuse, so it can't override the
    // data type or access rights.
    return h == OPC_E_INVALID_PID ? m_item->GetProperty(id, value) : h;
}

HRESULT COPCMemoryTag::Read(COPCReadOperation& operation, COPCValue& result) {
    if (IsSimulated()) return ReadSimulated(result);
    HRESULT h = ReadValue(operation, result.timeStamp, result.quality, result.value);
    // A bad value is returned unconverted, with the result of ReadValue, because its content means
    // nothing.
    if (FAILED(h) || (result.quality & OPC_QUALITY_MASK) == OPC_QUALITY_BAD) return h;
    if (const COPCConversionBase* conversion = m_item->GetConversion()) h = conversion->FromDevice(result.value);
    return FAILED(h) ? h : VariantChangeType(result.value, result.value, GetCanonicalDataType());
}

HRESULT COPCMemoryTag::ReadSimulated(COPCValue& result) {
    // Counted before the signal is asked, so the first read of a read-count signal gives 1.
    ++m_reads;
    result = {CoFileTimeNow(), OPC_QUALITY_GOOD, GetHeld()};
    const COPCSimulationSignal* signal = m_item->GetSimulationSignal();
    // Without a signal the item simply returns what was last written, or its first value.
    if (!signal) return S_OK;
    const VARIANT value(signal->GetValue({SecondsSinceStart(), m_reads, m_writes}));
    return VariantChangeType(result.value, value, GetCanonicalDataType());
}

HRESULT COPCMemoryTag::Write(COPCWriteOperation& operation, const VARIANT& canonical) {
    if (IsSimulated()) {
        ++m_writes;
        Hold(canonical);
        return S_OK;
    }
    // A copy, since the conversion changes the value in place. If it or the change to the raw type
    // fails, WriteValue isn't called.
    VARIANT value = canonical;
    HRESULT h = S_OK;
    if (const COPCConversionBase* conversion = m_item->GetConversion()) h = conversion->ToDevice(value);
    if (SUCCEEDED(h)) h = VariantChangeType(value, value, m_item->GetRawDataType());
    return FAILED(h) ? h : WriteValue(operation, value);
}

HRESULT COPCMemoryTag::ReadValue(COPCReadOperation&, FILETIME&, WORD&, VARIANT&) { return E_NOTIMPL; }
HRESULT COPCMemoryTag::WriteValue(COPCWriteOperation&, const VARIANT&) { return E_NOTIMPL; }
