// The live side of a HART item: one field of a command, or one of the server's own settings.
#pragma once
#include "platform/opc/tag.h"
#include "server/hart/operation.h"

class CLoopgateTag : public COPCMemoryTag {
public:
    HRESULT Initialize(std::span<COPCMemoryNode* const> path) override;
    bool IsQuestion() const override { return !IsServerCommand() && GetCommand().GetScan(); }
    HRESULT JoinReadOperation(COPCReadOperation&) override;
    HRESULT JoinWriteOperation(COPCWriteOperation&) override;
    HRESULT ReadServerItem(COPCScanner&, VARIANT& value) override;
    HRESULT WriteServerItem(COPCScanner&, const VARIANT& canonical) override;

    const CLoopgateCommand& GetCommand() const { return *m_item->GetCommand(); }
    /// No transmitter has the command: its items are the port's settings and the search for a transmitter.
    bool IsServerCommand() const;

protected:
    HRESULT ReadValue(COPCReadOperation&, FILETIME& timeStamp, WORD& quality, VARIANT& value) override;
    HRESULT WriteValue(COPCWriteOperation&, const VARIANT& value) override;

private:
    CLoopgateDataItem* m_item = nullptr;
};
