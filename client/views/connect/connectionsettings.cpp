/*
 * Keeps the connection choices in the profile between sessions and turns them into the parameters
 * a port is opened with. Load begins with the defaults of the struct and lets a stored entry
 * replace one only when it passes a check; Save writes the same entries back, both driven by the
 * one table of numbers. After a change of protocol, ApplyProtocol has to run before GetParameters,
 * which translates the fields as they stand and does not look for combinations that the protocol
 * rules out.
 */
#include "client/views/connect/connectionsettings.h"
#include "platform/base/registry.h"
#include <algorithm>
#include <tuple>

namespace {
constexpr const wchar_t* kSection = L"Comm";
// Indexed by baudRate, so 3 means 9600. GetParameters subscripts it unchecked and relies on the 0
// to 5 that kNumbers allows; a new rate needs that upper bound raised for BaudRate and
// OwnBaudRate.
constexpr int kRates[] = {1200, 2400, 4800, 9600, 19200, 38400};

struct Number {
    const wchar_t* name;
    int ConnectionSettings::*value;
    // Both bounds are themselves allowed.
    int min, max;
};
constexpr Number kNumbers[] = {
    {L"BaudRate", &ConnectionSettings::baudRate, 0, 5},
    {L"ByteSize", &ConnectionSettings::byteSize, 7, 8},
    {L"Protocol", &ConnectionSettings::protocol, ModbusRtu, HartBell202},
    {L"Parity", &ConnectionSettings::parity, 0, 2},
    {L"StopBits", &ConnectionSettings::stopBits, 0, 1},
    {L"Master", &ConnectionSettings::master, 0, 1},
    {L"AddressType", &ConnectionSettings::addressType, 0, 1},
    {L"DeviceAddress", &ConnectionSettings::address, 0, 65000},
    {L"RtsToggle", &ConnectionSettings::rtsToggle, 0, 1},
    {L"OwnBaudRate", &ConnectionSettings::ownBaudRate, 0, 5},
    {L"OwnParity", &ConnectionSettings::ownParity, 0, 2},
    {L"OwnStopBits", &ConnectionSettings::ownStopBits, 0, 1},
};
}  // namespace

CString ProposePort(const std::vector<SerialPortName>& ports, const CString& chosen) {
    const auto isAdapter = [](const SerialPortName& p) {
        return p.device.starts_with(L"ttyUSB") || p.device.starts_with(L"ttyACM");
    };
    const auto now = std::ranges::find(ports, chosen, &SerialPortName::name);
    const auto adapter = std::ranges::find_if(ports, isAdapter);
    // A port counts as free to replace when none is stored and the chosen one is not itself an
    // adapter. With COM1 chosen and COM5 standing for ttyUSB0, the proposal is COM5.
    const bool isFree = GetProfileString(kSection, L"Port").empty() && (now == ports.end() || !isAdapter(*now));
    return isFree && adapter != ports.end() ? CString(adapter->name) : chosen;
}

ConnectionSettings ConnectionSettings::Load(const std::filesystem::path& root) {
    ConnectionSettings s;
    const CString port = GetProfileString(kSection, L"Port");
    if (port.empty()) s.port = ProposePort(ListPorts(root), s.port);
    // A stored name that is not in kPorts is ignored, and the default port stays; the proposal
    // above is made only when nothing is stored.
    if (std::find(std::begin(kPorts), std::end(kPorts), port) != std::end(kPorts)) s.port = port;
    for (const Number& n : kNumbers) {
        const int value = GetProfileInt(kSection, n.name, s.*n.value);
        // A value out of range leaves the default: a stored BaudRate of 9 keeps 5.
        if (value >= n.min && value <= n.max) s.*n.value = value;
    }
    // Has to follow the loop, which sets the protocol. Otherwise the first ApplyProtocol would
    // take a protocol's fixed line for the user's own.
    s.m_isLineFixed = s.HasFixedLine();
    s.tag = GetProfileString(kSection, L"DeviceTag").substr(0, 8);
    return s;
}
bool ConnectionSettings::Save() const {
    std::vector<CRegKey::Value> values{{L"Port", port}, {L"DeviceTag", tag}};
    for (const Number& n : kNumbers) values.push_back({n.name, DWORD(this->*n.value)});
    return SUCCEEDED(WriteProfile(kSection, values));
}

void ConnectionSettings::ApplyProtocol() {
    byteSize = protocol == ModbusAscii ? 7 : 8;
    if (!IsHart()) addressType = 0;
    // Both are tuples of references, so assigning one to the other copies three fields at once.
    auto line = std::tie(baudRate, parity, stopBits), own = std::tie(ownBaudRate, ownParity, ownStopBits);
    // Leaving a fixed line brings the user's back, and coming from a free one saves it. From
    // ModbusRtu at rate 3 to HartBell202, 3 is saved before the switch sets 0; back at ModbusRtu,
    // 3 returns. Between two fixed protocols neither branch runs, so the saved line survives.
    if (const bool wasFixed = std::exchange(m_isLineFixed, HasFixedLine()); wasFixed && !m_isLineFixed)
        line = own;
    else if (!wasFixed)
        own = line;
    switch (protocol) {
        case ModbusRtu:
        case ModbusAscii:
            // The HART cases leave 0 behind, which becomes 1 on the way back to Modbus.
            if (!address) address = 1;
            break;
        case ServicePort:
            baudRate = 5, parity = 0, stopBits = 0, address = kServicePortAddress;
            break;
        case HartBell202:
            baudRate = 0, parity = 1, stopBits = 0;
            [[fallthrough]];
        case HartRs485:
            address = 0;
    }
}

ConnectParameters ConnectionSettings::GetParameters() const {
    ConnectParameters p;
    p.address = IsByTag() ? -1 : address;
    p.port = port;
    p.baudRate = kRates[baudRate];
    p.parity = parity;
    // The numbers match Windows' ONESTOPBIT and TWOSTOPBITS, between which 1 means one and a half.
    p.stopBits = stopBits ? 2 : 0;
    p.mode = protocol == ModbusAscii ? 0 : IsHart() ? master : 1;
    p.hart = IsHart();
    p.byTag = IsByTag();
    if (IsByTag()) p.tag = tag;
    p.writeMode = protocol == HartBell202 ? rtsToggle : -1;
    p.createServer = true;
    return p;
}
