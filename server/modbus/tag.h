// The live side of a Modbus item.
#pragma once
#include "platform/opc/tag.h"
#include "server/modbus/rangemap.h"

class CBusgateTag : public COPCMemoryTag {
public:
    HRESULT Initialize(std::span<COPCMemoryNode* const> path) override;
    HRESULT JoinReadOperation(COPCReadOperation&) override;
    HRESULT JoinWriteOperation(COPCWriteOperation&) override;
    HRESULT ReadServerItem(COPCScanner&, VARIANT& value) override;
    HRESULT WriteServerItem(COPCScanner&, const VARIANT& canonical) override;

    /// What the slave said to the item's request, or to several; S_OK for the server's own items.
    HRESULT GetResult(const CBusgateRangeMap&) const;

protected:
    HRESULT ReadValue(COPCReadOperation&, FILETIME& timeStamp, WORD& quality, VARIANT& value) override;
    HRESULT WriteValue(COPCWriteOperation&, const VARIANT& value) override;

private:
    bool IsServerItem() const { return m_device->IsServerItemSet(); }
    std::shared_ptr<CBusgateSerialIO> FindSerialIO(COPCScanner&) const;
    void JoinRanges(CBusgateRangeMap&) const;
    CBusgateDevice* m_device = nullptr;
    CBusgateDataItem* m_item = nullptr;
    RegisterFormat m_format;
};
