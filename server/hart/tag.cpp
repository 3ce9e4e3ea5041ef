/*
 * Gives an item one of two routes. A transmitter's command joins the plan of a read or write
 * operation, and its value then travels as the bytes of a field in the command's query. A server
 * command stays out of the plans and is answered by the serial object of its port. Initialize has
 * to succeed before anything else is called, because the other methods follow item, command,
 * device and port without checking.
 */
#include "server/hart/tag.h"
#include "platform/com/opctypes.h"
#include "server/core/loankeeper.h"
#include "server/core/portitems.h"
#include "server/hart/serveritems.h"
#include "server/hart/value.h"

HRESULT CLoopgateTag::Initialize(std::span<COPCMemoryNode* const> path) {
    if (const HRESULT hr = COPCMemoryTag::Initialize(path); FAILED(hr)) return hr;
    m_item = dynamic_cast<CLoopgateDataItem*>(path.back());
    const bool complete =
        m_item && m_item->GetCommand() && GetCommand().GetDevice() && GetCommand().GetDevice()->GetPort();
    if (!complete) return E_FAIL;
    if (IsServerCommand() && !IsSimulated()) SetCache({});  // only the port knows its value
    return S_OK;
}

// The command byte of a HART frame ends at 255, so numbers from 256 up are free for the server.
bool CLoopgateTag::IsServerCommand() const { return GetCommand().GetNumber() >= PortSettings; }

// A command with scan 0 adds nothing to the plan; ReadValue then finds no query and falls back on
// the confirmed data. Writes join whatever the scan is.
HRESULT CLoopgateTag::JoinReadOperation(COPCReadOperation& operation) {
    if (IsServerCommand() || GetCommand().GetScan() == 0) return S_OK;
    return static_cast<CLoopgateReadOperation&>(operation).GetPlan().AddItem(*m_item);
}
HRESULT CLoopgateTag::JoinWriteOperation(COPCWriteOperation& operation) {
    return IsServerCommand() ? S_OK : static_cast<CLoopgateWriteOperation&>(operation).GetPlan().AddItem(*m_item);
}

// The query of this very read comes first, then what was last confirmed; with neither the read
// fails. On bad quality `value` stays untouched, even if the result is a success.
HRESULT CLoopgateTag::ReadValue(COPCReadOperation& operation, FILETIME& timeStamp, WORD& quality, VARIANT& value) {
    const auto* query = static_cast<CLoopgateReadOperation&>(operation).GetPlan().FindQuery(GetCommand());
    const auto confirmed = GetCommand().GetConfirmed();
    const WORD selector = m_item->GetItemSelector();
    Bytes field(m_item->GetLength());
    const HRESULT hr = query       ? query->GetItemBytes(selector, field, timeStamp, quality)
                       : confirmed ? confirmed->GetItemBytes(selector, field, timeStamp, quality)
                                   : E_FAIL;
    if (FAILED(hr) || (quality & OPC_QUALITY_MASK) == OPC_QUALITY_BAD) return hr;
    if (m_item->GetKind() == CLoopgateDataItem::RequestField) return E_INVALIDARG;
    // Only plain good quality has bytes worth decoding. Any other that isn't bad gets the
    // placeholder, and the client tells the difference by `quality`.
    if (quality == OPC_QUALITY_GOOD)
        return ValueFromField(m_item->GetDataType(), field, GetCommand().GetDevice()->GetParameterC(), value);
    value = Placeholder(m_item->GetDataType());
    return S_OK;
}

HRESULT CLoopgateTag::WriteValue(COPCWriteOperation& operation, const VARIANT& value) {
    if (m_item->GetKind() == CLoopgateDataItem::ResponseField) return E_INVALIDARG;
    auto* query = static_cast<CLoopgateWriteOperation&>(operation).GetPlan().FindQuery(GetCommand());
    if (!query) return E_FAIL;
    Bytes field(m_item->GetLength());
    // Converted into a buffer of its own, so that a value out of range leaves the query as it was.
    const HRESULT hr = ValueToField(m_item->GetDataType(), value, field);
    return FAILED(hr) ? hr : query->SetValueBytes(*m_item, field);
}

HRESULT CLoopgateTag::ReadServerItem(COPCScanner& scanner, VARIANT& value) {
    if (!IsServerCommand()) return COPCMemoryTag::ReadServerItem(scanner, value);
    const auto serial = static_cast<CLoopgateScanner&>(scanner).FindSerialIO(*GetCommand().GetDevice()->GetPort());
    if (!serial) return E_FAIL;
    if (GetCommand().GetNumber() == PortSettings && m_item->GetItemSelector() == IsSilent) {
        value = LONG(serial->IsSilent());  // without the lock, which an exchange holds until its answer comes
    } else {
        CSingleLock port(*serial);
        value = ::ReadServerItem(*serial, GetCommand().GetNumber(), m_item->GetItemSelector());
    }
    // The port answers with a LONG or a text, whatever type the client was promised.
    return VariantChangeType(value, value, GetCanonicalDataType());
}

HRESULT CLoopgateTag::WriteServerItem(COPCScanner& scanner, const VARIANT& canonical) {
    if (!IsServerCommand()) return E_NOTIMPL;  // written to the device
    CLoopgatePort& node = *GetCommand().GetDevice()->GetPort();
    const auto serial = static_cast<CLoopgateScanner&>(scanner).FindSerialIO(node);
    if (!serial) return E_FAIL;
    // This has to come before the locks: an exchange keeps the port's until its answer is there,
    // and the write would wait for it.
    if (GetCommand().GetNumber() == PortSettings && IsNoPort(m_item->GetItemSelector(), canonical)) serial->EndReads();
    // WhoIsThere's lock first, then the port's: a thread that took them the other way round could
    // block this one for good. Both are still held during Resume, which a refused value doesn't
    // reach.
    const std::lock_guard turned(WhoIsThere());
    CSingleLock port(*serial);
    const HRESULT hr = ::WriteServerItem(*serial, node, GetCommand().GetNumber(), m_item->GetItemSelector(), canonical);
    if (SUCCEEDED(hr)) static_cast<CLoopgateScanner&>(scanner).Resume(node);
    return hr;
}
