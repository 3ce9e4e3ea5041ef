// What the client's parts share about its connection. The application object is one; it exists before any group.
#pragma once
#include "client/device/access/groupconnection.h"
#include "client/device/connection/workerthreads.h"
#include "client/device/delivery/requestqueue.h"
#include "platform/base/text.h"
#include "shared/qorstore/option.h"

class ClientDatabase;
class QorTransmitter;

class DeviceSession : public GroupConnection {
public:
    DeviceSession();
    ~DeviceSession() override;
    /// The worker threads, which bring values to the groups.
    void StartWorkers();
    /// Ends them; nothing reaches a window afterwards. Groups may still be deleted.
    void StopWorkers();

    /// Null while none is connected. Whoever asks may go on using it, whatever happens to the connection.
    std::shared_ptr<QorTransmitter> GetTransmitter() const;
    void SetTransmitter(std::shared_ptr<QorTransmitter>);
    void DeleteTransmitter();
    int GetDeviceTypeCode() const;    ///< -1 without a transmitter
    int GetSoftwareRevision() const;  ///< in tenths; -1 without one

    CString GetTag() const override;
    void SetTag(const CString&);  ///< the search for devices does so too, on its own thread

    /// Stored with the transmitter, and in the client database, which then hides or shows what needs the option.
    void Enable(Option, bool);
    bool IsEnabled(Option) const;  ///< false without a transmitter
    /// Connected through the service port, where some screens and items exist that others don't show.
    void SetUSP(bool);
    bool IsUSP() const { return m_isServicePort; }

    void SetClientDatabase(std::unique_ptr<ClientDatabase>);
    virtual void CloseDatabases();  ///< at the end of a connection
    ClientDatabase* GetClientDatabase() const { return m_database.get(); }
    /// A field of a table's record; false when there is none or the database is closed.
    bool Find(std::wstring_view table, std::wstring_view field, int key, CString& text) const;

    // ---- For the groups
    bool IsHart() const override;
    CComPtr<IOPCServer> GetServer() const override;
    int GetBaudRate() const override { return baudRate; }
    ModelFacts GetModel() const override;
    bool HasVariable(int code) const override;
    int GetCurveWriteDelay() const override;
    int GetFloatByteOrder() const override;
    DWORD RenewFloatByteOrder(int trustMs) override;
    bool HasDataItem(const CString& shortName) const override;
    bool FindDataItem(const CString& shortName, std::wstring_view field, CString& text) const override;
    CString GetOpcItemId(Opc row) const override;
    CString TranslateItemId(const CString& itemId) const override;
    void Queue(std::unique_ptr<ServerData>) override;
    bool FindHartDeviceAnew() override;

    ServerRequestQueue requests;
    DoServerRequestsThread serverRequests;
    HartHelperThread hartHelper;
    std::atomic<int> baudRate = 0;
    int pollingAddress = -1;                         ///< -1: connected by tag, or not known any more
    std::atomic<bool> hasDataLogger = true;          ///< its database could be opened
    std::atomic<bool> offersInventoryReset = false;  ///< by the totalizer screens; chosen in the preferences

private:
    mutable std::mutex m_lock;
    std::shared_ptr<QorTransmitter> m_transmitter;
    CString m_tag;
    std::unique_ptr<ClientDatabase> m_database;
    std::atomic<bool> m_isServicePort = false;
};
DeviceSession& Session();
