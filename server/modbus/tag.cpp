/*
 * Connects an item with the registers or port settings behind it. For device items, the join
 * methods first enter the registers in the operation's range map; WriteValue then fills them
 * before the requests go out, while ReadValue decodes them after the answers have come, and
 * GetResult reports what the slave said. Server items stay out of the map and go straight to the
 * port's serial line.
 */
#include "server/modbus/tag.h"
#include "catalogue/actingregisters.h"
#include "server/core/loankeeper.h"
#include "server/core/portitems.h"
#include "server/modbus/operation.h"
#include "server/modbus/serveritems.h"

HRESULT CBusgateTag::Initialize(std::span<COPCMemoryNode* const> path) {
    if (const HRESULT h = COPCMemoryTag::Initialize(path); FAILED(h)) return h;
    // The device is the second node and the item the last, so a shorter path can't hold both with
    // a node above them.
    if (path.size() < 3) return E_FAIL;
    m_device = dynamic_cast<CBusgateDevice*>(path[1]);
    m_item = dynamic_cast<CBusgateDataItem*>(path.back());
    if (!m_device || !m_item) return E_NOINTERFACE;
    m_format = m_item->GetFormat();
    // Word order belongs to the device and the rest of the format to the item. Both are copied
    // here, so a later change of the device's setting doesn't reach this tag.
    m_format.wordSwap = m_device->GetWordSwap();
    if (IsServerItem() && !IsSimulated()) SetCache({});  // only the port knows its value
    return S_OK;
}

void CBusgateTag::JoinRanges(CBusgateRangeMap& ranges) const {
    if (!IsServerItem())
        ranges.AddItem(*m_device, m_item->GetRegisterClass(), m_item->GetRegisterNumber(),
                       m_item->GetTotalRegisterCount());
}
HRESULT CBusgateTag::JoinReadOperation(COPCReadOperation& operation) {
    JoinRanges(static_cast<CBusgateReadOperation&>(operation).GetPlan());
    return S_OK;
}
HRESULT CBusgateTag::JoinWriteOperation(COPCWriteOperation& operation) {
    // An item without write access adds no registers and still returns S_OK, so it doesn't stop
    // the other items from joining.
    if (GetAccessRights() & OPC_WRITEABLE) JoinRanges(static_cast<CBusgateWriteOperation&>(operation).GetPlan());
    return S_OK;
}

HRESULT CBusgateTag::ReadValue(COPCReadOperation& operation, FILETIME& timeStamp, WORD& quality, VARIANT& value) {
    std::vector<WORD> words(m_item->GetTotalRegisterCount());
    if (words.empty()) return E_FAIL;
    const HRESULT h = static_cast<CBusgateReadOperation&>(operation).GetPlan().GetRegisters(
        *m_device, m_item->GetRegisterClass(), m_item->GetRegisterNumber(), words, timeStamp, quality);
    // With a bad quality the words were not set. The value is then left alone, and the caller
    // learns of it from quality, even if h is a success.
    if (FAILED(h) || quality != OPC_QUALITY_GOOD) return h;
    const VARTYPE type = TypeOfValue(m_format.type, m_item->IsArray());
    if (!m_item->IsArray()) return ValueFromRegisters(m_format, type, words, value);

    // 12 registers at 2 for each element give 6 elements, and element 2 starts at word 4.
    std::vector<VARIANT> elements(words.size() / m_item->GetRegisterCount());
    for (std::size_t i = 0; i < elements.size(); ++i) {
        const auto own = std::span(words).subspan(i * m_item->GetRegisterCount());
        if (const HRESULT e = ValueFromRegisters(m_format, type, own, elements[i]); FAILED(e)) return e;
    }
    value = VARIANT::Array(type, std::move(elements));
    value.lowerBound = m_item->GetArrayLowerBound();
    return S_OK;
}

HRESULT CBusgateTag::WriteValue(COPCWriteOperation& operation, const VARIANT& value) {
    std::vector<WORD> words(m_item->GetTotalRegisterCount());
    if (words.empty()) return E_FAIL;
    const std::size_t count = words.size() / m_item->GetRegisterCount();
    // An array is written whole or not at all: 5 values for 6 elements are refused.
    if (m_item->IsArray() && value.elements.size() != count) return DISP_E_TYPEMISMATCH;
    for (std::size_t i = 0; i < count; ++i) {
        const auto own = std::span(words).subspan(i * m_item->GetRegisterCount(), m_item->GetRegisterCount());
        const VARIANT& element = m_item->IsArray() ? value.elements[i] : value;
        // All elements are converted before PutRegisters is called, so one bad element keeps the
        // whole item out of the requests.
        if (const HRESULT h = ValueToRegisters(m_format, element, own); FAILED(h)) return h;
    }
    // Writing only zeros doesn't count as acting, whatever the name: {0, 1} acts, {0, 0} doesn't.
    const bool acts = ActsOnEachWrite(ToUtf8(m_item->GetName())) && words != std::vector<WORD>(words.size());
    return static_cast<CBusgateWriteOperation&>(operation).GetPlan().PutRegisters(
        *m_device, m_item->GetRegisterClass(), m_item->GetRegisterNumber(), words, acts);
}

HRESULT CBusgateTag::GetResult(const CBusgateRangeMap& ranges) const {
    if (IsServerItem()) return S_OK;
    return ranges.GetRangeResult(*m_device, m_item->GetRegisterClass(), m_item->GetRegisterNumber(),
                                 m_item->GetTotalRegisterCount());
}
HRESULT CBusgateRangeMap::GetTagResult(COPCTag& tag) const {
    const auto* item = dynamic_cast<const CBusgateTag*>(&tag);
    return item ? item->GetResult(*this) : S_OK;  // a port's property has no register
}

// Null when the device has no port or the scanner has no line for it. The shared pointer keeps the
// line alive while the caller works with it.
std::shared_ptr<CBusgateSerialIO> CBusgateTag::FindSerialIO(COPCScanner& scanner) const {
    const CBusgatePort* port = m_device->GetPort();
    return port ? static_cast<CBusgateScanner&>(scanner).FindSerialIO(*port) : nullptr;
}
HRESULT CBusgateTag::ReadServerItem(COPCScanner& scanner, VARIANT& value) {
    if (!IsServerItem()) return COPCMemoryTag::ReadServerItem(scanner, value);
    const auto serial = FindSerialIO(scanner);
    if (!serial) return E_FAIL;
    const auto set = ServerItemSet(m_device->GetType());
    // These two are answered before the lock is taken, which a long exchange may hold. They rest
    // on atomic times, so the state of a silent line can be read while someone waits on it.
    if (set == SerialPortItems && m_item->GetRegisterNumber() == kHearsOtherMaster) {
        value = LONG(serial->HearsOtherMaster());
    } else if (set == SerialPortItems && m_item->GetRegisterNumber() == kIsSilent) {
        value = LONG(serial->IsSilent());
    } else {
        CSingleLock port(*serial);
        value = ::ReadServerItem(*serial, set, m_item->GetRegisterNumber());
    }
    return VariantChangeType(value, value, GetCanonicalDataType());
}
HRESULT CBusgateTag::WriteServerItem(COPCScanner& scanner, const VARIANT& canonical) {
    if (!IsServerItem()) return E_NOTIMPL;  // written to the device
    const auto serial = FindSerialIO(scanner);
    if (!serial) return E_FAIL;
    CBusgatePort& node = *m_device->GetPort();
    const auto set = ServerItemSet(m_device->GetType());
    // Taken before the locks, so that the time spent waiting for them counts in MayBeAnotherSince.
    const auto asked = std::chrono::steady_clock::now();
    // Has to come before the locks: a running read holds the port, and this write would wait for
    // it.
    if (set == SerialPortItems && IsNoPort(m_item->GetRegisterNumber(), canonical)) serial->EndReads();
    // This lock is taken before the port's. Code that needs both must keep that order, or two
    // threads could block each other.
    const std::lock_guard turned(WhoIsThere());
    CSingleLock port(*serial);
    const bool writes = set == ModbusIOItems && m_item->GetRegisterNumber() == CModbusIO::PerformRequest &&
                        serial->GetModbusIO().Get(CModbusIO::WriteToDevice).lVal;
    // After such a silence a different device may be on the line, so a direct write that was asked
    // for earlier is dropped unsent. Direct reads and settings go on.
    if (writes && serial->MayBeAnotherSince(asked)) return kNotAnswered;
    const HRESULT h = ::WriteServerItem(*serial, node, set, m_item->GetRegisterNumber(), canonical);
    // A changed setting or a successful scan lets the scanner resume the port; a direct
    // transaction changes neither. Both locks are still held during the call.
    if (SUCCEEDED(h) && set != ModbusIOItems) static_cast<CBusgateScanner&>(scanner).Resume(node);
    return h;
}
