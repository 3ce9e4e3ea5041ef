#include "server/hart/nodes.h"
#include "platform/com/opctypes.h"
#include "platform/opc/tableloader.h"
#include <algorithm>

std::optional<HartIdentity> CLoopgateDevice::GetIdentity() const {
    std::lock_guard held(m_lock);
    return m_identity;
}
void CLoopgateDevice::SetIdentity(const HartIdentity& identity) {
    std::lock_guard held(m_lock);
    m_identity = identity;
}

void CLoopgateDevice::KeepReply(const CLoopgateCommand& command,
                                std::shared_ptr<const CLoopgateCommandResponse> response) {
    constexpr std::chrono::seconds kAtOnce(1);
    std::lock_guard held(m_lock);
    m_replies[&command] = {std::move(response), std::chrono::steady_clock::now() + kAtOnce};
}
std::shared_ptr<const CLoopgateCommandResponse> CLoopgateDevice::TakeReply(const CLoopgateCommand& command) {
    std::lock_guard held(m_lock);
    const auto kept = m_replies.extract(&command);
    return kept && std::chrono::steady_clock::now() < kept.mapped().until ? kept.mapped().response : nullptr;
}
void CLoopgateDevice::DropReplies() {
    std::lock_guard held(m_lock);
    m_replies.clear();
}
void CLoopgateDevice::Forget() {
    DropReplies();
    {
        std::lock_guard held(m_lock);
        m_identity.reset();
    }
    for (const auto& child : GetChildren()) {
        auto* command = dynamic_cast<CLoopgateCommand*>(child.get());
        if (!command) continue;
        command->SetConfirmed(nullptr);
        for (const auto& item : command->GetChildren())
            if (auto* field = dynamic_cast<CLoopgateDataItem*>(item.get())) field->ClearValueBytes();
    }
}

void CLoopgateCommand::LoadRecord(COPCRecord& row, COPCConfiguration&) {
    row.Read(m_number, m_requestFieldCount, m_requestDataLength, m_scan, m_responseDataLength);
}
void CLoopgateCommand::AddRequestField(WORD selector, CLoopgateDataItem& item) {
    std::lock_guard held(m_lock);
    m_requestFields[selector] = &item;
}
CLoopgateCommand::RequestFields CLoopgateCommand::GetRequestFields() const {
    std::lock_guard held(m_lock);
    return m_requestFields;
}
std::shared_ptr<const CLoopgateCommandResponse> CLoopgateCommand::GetConfirmed() const {
    std::lock_guard held(m_lock);
    return m_confirmed;
}
void CLoopgateCommand::SetConfirmed(std::shared_ptr<const CLoopgateCommandResponse> response) {
    std::lock_guard held(m_lock);
    m_confirmed = std::move(response);
}

void CLoopgateDataItem::LoadRecord(COPCRecord& row, COPCConfiguration& configuration) {
    LONG dataType = 0;
    row.Skip();  // SpareFlag
    LoadItemColumns(row, configuration);
    row.Read(m_kind, m_selector, m_readOnly);
    row.Skip(2);  // ExtraByte1, ExtraByte2
    row.Read(dataType, m_length);
    SetAccessRights(m_kind == ResponseField  ? OPC_READABLE
                    : m_kind == RequestField ? OPC_WRITEABLE
                    : m_kind != BothFields   ? 0
                    : m_readOnly             ? OPC_READABLE
                                             : OPC_READABLE | OPC_WRITEABLE);
    SetDataType(dataType);  // a row with an unknown type still makes an item
    LoadAlarmColumns(row, configuration);
}

HRESULT CLoopgateDataItem::SetDataType(LONG type) {
    m_dataType = type;
    switch (type) {
        case Byte:
            m_typeLength = 1;
            return SetRawDataType(VT_I2);
        case Word:
        case Triple:
            m_typeLength = WORD(type);
            return SetRawDataType(VT_I4);
        case Float:
            m_typeLength = 4;
            return SetRawDataType(VT_R4);
        case Text:
            m_typeLength = m_length;
            return SetRawDataType(VT_BSTR);
        case PackedText:
            m_typeLength = WORD(m_length * 8 / 6);
            return SetRawDataType(VT_BSTR);
        default:
            return E_FAIL;
    }
}

HRESULT CLoopgateDataItem::GetValueBytes(std::span<BYTE> bytes) const {
    std::lock_guard held(m_lock);
    if (bytes.size() > m_valueBytes.size() || !m_hasValueBytes) return E_FAIL;
    std::copy_n(m_valueBytes.begin(), bytes.size(), bytes.begin());
    return S_OK;
}
HRESULT CLoopgateDataItem::SetValueBytes(std::span<const BYTE> bytes) {
    std::lock_guard held(m_lock);
    if (bytes.size() > m_valueBytes.size()) return E_FAIL;
    std::copy(bytes.begin(), bytes.end(), m_valueBytes.begin());
    m_hasValueBytes = true;
    return S_OK;
}
void CLoopgateDataItem::ClearValueBytes() {
    std::lock_guard held(m_lock);
    m_valueBytes = {};
    m_hasValueBytes = false;
}
