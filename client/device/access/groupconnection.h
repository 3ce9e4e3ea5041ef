// All that items and groups know of the connection that they live on.
#pragma once
#include "catalogue/models.h"
#include "client/device/access/opcrow.h"
#include "platform/base/fairmutex.h"
#include "platform/base/message.h"
#include "platform/com/opc.h"

struct ServerData;

class GroupConnection {
public:
    GroupConnection();  ///< there is one at a time; it exists before any group
    GroupConnection(const GroupConnection&) = delete;
    virtual ~GroupConnection();

    virtual bool IsHart() const = 0;
    virtual CComPtr<IOPCServer> GetServer() const = 0;
    virtual int GetBaudRate() const = 0;
    virtual ModelFacts GetModel() const = 0;  ///< of type 0 until the transmitter is identified
    bool IsIdentified() const { return GetModel().type != 0; }
    virtual bool HasVariable(int code) const = 0;  ///< by its model and options
    virtual int GetCurveWriteDelay() const = 0;    ///< milliseconds after an index was written
    virtual int GetFloatByteOrder() const = 0;     ///< of ClientSideItem::FixFloatByteOrder
    /// Another master may have changed it: reads it again, unless that was done within `trustMs`. If it can't be told
    /// now, says why: no float may be written. The one that was known stays.
    virtual DWORD RenewFloatByteOrder(int trustMs) = 0;

    /// Whether a group may have the item: "DataItems" lists it, or the database isn't open yet.
    virtual bool HasDataItem(const CString& shortName) const = 0;
    virtual bool FindDataItem(const CString& shortName, std::wstring_view field, CString& text) const = 0;
    bool IsListedDataItem(const CString& shortName) const;
    virtual CString GetOpcItemId(Opc row) const = 0;  ///< for the protocol and model; empty when there is none
    /// Puts the connected model's branch in place of "Specific_GenericTransmitter".
    virtual CString TranslateItemId(const CString& itemId) const = 0;

    virtual void Queue(std::unique_ptr<ServerData>) = 0;  ///< for the worker that brings values to the groups
    virtual CString GetTag() const = 0;
    virtual bool FindHartDeviceAnew() = 0;  ///< see ProxyServer
    HWND mainFrame;                         ///< hears of the transmitter's status

private:
    friend class DeviceAccess;
    CFairMutex m_access;
};
GroupConnection& CurrentConnection();
bool IsHartProtocol();

/// The device-access lock, from the first field of a HART request to the reading of what it asked for. Without it a
/// refresh sends half a request, or reads what another one asked for: the server keeps one request of each command.
/// Take the processing token before it, and ask no window meanwhile.
class DeviceAccess {
    CSingleLock<CFairMutex> m_lock{CurrentConnection().m_access};
};
