// How the user reaches a transmitter: kept from one connection to the next.
#pragma once
#include "client/device/connection/proxyserver.h"
#include "platform/base/ports.h"
#include <filesystem>

enum Protocol : int { ModbusRtu, ModbusAscii, ServicePort, HartRs485, HartBell202 };

struct ConnectionSettings {
    CString port = L"COM1";
    int baudRate = 5;  ///< 0 to 5: 1200 to 38400
    int byteSize = 8;
    int protocol = ModbusRtu;
    int parity = 0;       ///< none, odd, even
    int stopBits = 0;     ///< 0: one
    int master = 1;       ///< 1: primary
    int addressType = 0;  ///< 1: by tag
    int address = kServicePortAddress;
    CString tag;
    int rtsToggle = 0;
    int ownBaudRate = 5, ownParity = 0, ownStopBits = 0;  ///< the user's, while the protocol has a line of its own

    /// What isn't a choice of the dialog gets its default. `root`: where "dev" lies.
    static ConnectionSettings Load(const std::filesystem::path& root = "/");
    bool Save() const;
    bool IsHart() const { return protocol >= HartRs485; }
    bool IsByTag() const { return addressType == 1; }
    bool HasFixedLine() const { return protocol == ServicePort || protocol == HartBell202; }
    void ApplyProtocol();  ///< what the protocol leaves no choice about
    ConnectParameters GetParameters() const;

private:
    bool m_isLineFixed = false;  // the last protocol's
};

/// Until a first port has been used, an adapter that is plugged in takes the place of a `chosen` port that is none.
CString ProposePort(const std::vector<SerialPortName>&, const CString& chosen);
