// The client's one hold on the OPC server.
#pragma once
#include "platform/com/opc.h"
#include "shared/qorfault/qorerror.h"
#include <atomic>
#include <memory>
#include <mutex>

class ServerWatch;

inline constexpr int kServicePortAddress = 111;  ///< over Modbus

/// How to reach a device. A negative number or an empty text leaves that setting of the server as it is.
struct ConnectParameters {
    bool hart = false;
    int address = -1;
    CString port = {};
    int baudRate = -1;
    int parity = -1;     ///< 0 none, 1 odd, 2 even
    int stopBits = -1;   ///< 0 one, 2 two
    int mode = -1;       ///< HART: 1 primary master, 0 secondary; Modbus: 1 RTU, 0 ASCII
    int writeMode = -1;  ///< HART: 1 when the converter toggles RTS
    bool byTag = false;
    CString tag = {};
    bool createServer = false;
};

class ProxyServer : public OPCServer {
public:
    /// Starts the server if asked to. No device has to answer unless an address or a tag is given.
    DWORD SetUpPort(const ConnectParameters&);
    DWORD ConnectDevice(const ConnectParameters&);    ///< also reads the device's tag into the session
    bool HasOpenedPort() const { return m_hasPort; }  ///< the last SetUpPort came that far
    bool HasLostPort() const;                         ///< its device file has gone: the adapter was pulled out
    bool IsByTag() const { return m_isByTag; }
    bool IsAtServicePort() const { return m_isAtServicePort; }
    DWORD Disconnect();  ///< afterwards the port is free for others
    /// The HART server keeps asking the device that it found first. True: some device answers at the polling address,
    /// or to the tag that the user connected by, and is asked from now on.
    bool FindHartDeviceAnew();
    /// Three lost answers, and the server asks the transmitter nothing for 10 s. What can't wait is sent after this.
    void LiftSuspension();
    [[nodiscard]] DWORD ReadItem(const CString& itemId, VARIANT& value);  ///< from the device
    [[nodiscard]] DWORD WriteItem(const CString& itemId, const VARIANT& value);
    CComPtr<IOPCServer> GetServer() const;
    /// In place of a connection, for tests.
    void SetServer(CComPtr<IOPCServer>);
    bool IsHart() const { return m_isHart; }
    bool GetErrorString(HRESULT code, CString& text) const override;

private:
    DWORD CreateServer();
    CString PortBranch() const;
    mutable std::mutex m_lock;
    CComPtr<IOPCServer> m_server;
    std::shared_ptr<ServerWatch> m_watch;
    CString m_port;
    std::atomic<bool> m_isHart = false, m_hasPort = false, m_isByTag = false, m_isAtServicePort = false;
};
ProxyServer& GetProxyServer();
void UseShippedServers();  ///< those beside the program, unless the settings register others
