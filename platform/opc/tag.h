// The live side of an item: one for all clients that use it.
#pragma once
#include "platform/opc/dataitem.h"
#include <atomic>
#include <mutex>
#include <span>

class COPCMemoryAS;
class COPCReadOperation;
class COPCScanner;
class COPCWriteOperation;

struct COPCValue {
    FILETIME timeStamp;
    WORD quality = 0;
    VARIANT value;
};

VARIANT ToDate(FILETIME);  ///< VT_DATE, local time

class COPCTag {
public:
    virtual ~COPCTag() = default;
    COPCTag() = default;
    COPCTag(const COPCTag&) = delete;

    virtual CString GetItemID() const = 0;
    virtual DWORD GetAccessRights() const = 0;
    virtual VARTYPE GetCanonicalDataType() const = 0;
    /// The standard properties 1 to 5 and those that the item has besides.
    virtual std::vector<COPCProperty> GetProperties() const;
    virtual HRESULT GetProperty(DWORD id, VARIANT& value) const;  ///< all but 2 to 4, which have to be read

    COPCValue GetCache() const;  ///< the last value known, in the canonical type; bad and empty before the first
    void SetCache(const COPCValue&);

    // ---- asked by the operations, for reads from and writes to the device
    virtual bool IsSimulated() const { return false; }  ///< answered by Read and Write alone, no device takes part
    virtual bool IsLocal() const { return false; }      ///< answered by ReadServerItem and WriteServerItem
    virtual bool IsQuestion() const { return false; }   ///< a write only asks the device for something to read
    virtual HRESULT JoinReadOperation(COPCReadOperation&) { return S_OK; }
    virtual HRESULT JoinWriteOperation(COPCWriteOperation&) { return S_OK; }
    virtual HRESULT Read(COPCReadOperation&, COPCValue&) = 0;
    virtual HRESULT Write(COPCWriteOperation&, const VARIANT& canonical) = 0;
    virtual HRESULT ReadServerItem(COPCScanner&, VARIANT&) { return E_NOTIMPL; }
    virtual HRESULT WriteServerItem(COPCScanner&, const VARIANT& /*canonical*/) { return E_NOTIMPL; }

private:
    mutable std::mutex m_lock;
    COPCValue m_cache;
};

/// The tag of a data item. An engine derives its own and overrides what is marked; the rest, simulation and conversion
/// among it, is done here.
class COPCMemoryTag : public COPCTag {
public:
    /// ENGINE: binds the tag to the nodes that its device is found by. The path starts below the root and ends with
    /// the item. A failure keeps clients from adding the item. Call this one first.
    virtual HRESULT Initialize(std::span<COPCMemoryNode* const> path);
    /// ENGINE: enters what the item needs into the operation, which then fetches it in as few requests as can be.
    /// Not called for simulated items.
    HRESULT JoinReadOperation(COPCReadOperation&) override { return S_OK; }
    HRESULT JoinWriteOperation(COPCWriteOperation&) override { return S_OK; }
    /// ENGINE: items that the server answers itself when their row has the local flag. Without an engine: the value
    /// held. A write that answers E_NOTIMPL goes to the device.
    HRESULT ReadServerItem(COPCScanner&, VARIANT& value) override;
    HRESULT WriteServerItem(COPCScanner&, const VARIANT& canonical) override;

    CString GetItemID() const override { return m_item->GetItemID(); }
    DWORD GetAccessRights() const override { return m_item->GetAccessRights(); }
    VARTYPE GetCanonicalDataType() const override { return m_item->GetCanonicalDataType(); }
    std::vector<COPCProperty> GetProperties() const override;
    HRESULT GetProperty(DWORD id, VARIANT& value) const override;
    bool IsSimulated() const override { return m_item->IsSimulated(); }
    bool IsLocal() const override { return m_item->IsLocal(); }
    HRESULT Read(COPCReadOperation&, COPCValue&) final;
    HRESULT Write(COPCWriteOperation&, const VARIANT& canonical) final;

protected:
    /// ENGINE: takes the item's bytes from what the operation fetched and makes a value of them, in any type that
    /// converts to the raw one. Time stamp and quality are the answer's; a value of bad quality isn't looked at.
    virtual HRESULT ReadValue(COPCReadOperation&, FILETIME& timeStamp, WORD& quality, VARIANT& value);
    /// ENGINE: puts the value, in the item's raw type, into the request that the operation is going to send.
    virtual HRESULT WriteValue(COPCWriteOperation&, const VARIANT& value);

private:
    friend class COPCMemoryAS;
    HRESULT ReadSimulated(COPCValue&);
    VARIANT GetHeld() const;
    void Hold(const VARIANT&);
    std::shared_ptr<const COPCMemoryAS> m_addressSpace;  // keeps the nodes alive
    COPCMemoryDataItem* m_item = nullptr;
    std::atomic<ULONG> m_reads = 0, m_writes = 0;
    mutable std::mutex m_heldLock;
    VARIANT m_held;  // of a simulated or local item
};
