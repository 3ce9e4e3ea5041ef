/*
 * Starts the OPC server, sets up its port and the way the device is addressed, and reads and
 * writes single items. ConnectDevice runs SetUpPort first and then reads the tag, which shows that
 * a device answers. Each single access goes through a short-lived group. The lock covers the
 * server, its watch and the port's name; the flags are atomic because they are read without it.
 */
#include "client/device/connection/proxyserver.h"
#include "catalogue/servers.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/serverwatch.h"
#include "client/device/connection/session.h"
#include "client/device/connection/texts.h"
#include "client/device/delivery/pause.h"
#include "client/device/kinds/groupbase.h"
#include "client/device/loans/loanbook.h"
#include "platform/base/folder.h"
#include "platform/base/letters.h"
#include "platform/base/ports.h"
#include "platform/com/errortext.h"
#include "platform/com/results.h"
#include "platform/com/shipped.h"
#include <algorithm>
#include <chrono>
#include <tuple>

using Clock = std::chrono::steady_clock;

ProxyServer& GetProxyServer() {
    static auto* one = new ProxyServer;  // outlives every group and error
    return *one;
}
CComPtr<IOPCServer> ProxyServer::GetServer() const {
    std::lock_guard lock(m_lock);
    return m_server;
}
void ProxyServer::SetServer(CComPtr<IOPCServer> server) {
    // Declared before the lock, so it is destroyed after it. The watch's destructor waits for its
    // thread, perhaps through a whole status call, and that mustn't happen while m_lock is held.
    std::shared_ptr<ServerWatch> watch;
    if (!server) RenewGuard();
    std::lock_guard lock(m_lock);
    std::swap(m_server, server);  // the former ones go after the lock
    std::swap(m_watch, watch);
    m_port.clear();
}
bool ProxyServer::GetErrorString(HRESULT code, CString& text) const {
    // A server that has gone can't explain its own error, so these two codes are answered without
    // it. For others the server is asked first, then GetErrorText.
    if (code == RPC_E_DISCONNECTED || code == RPC_E_TIMEOUT) return text = LoadString(IDS_SERVER_GONE), true;
    const auto server = GetServer();
    return (server && SUCCEEDED(server->GetErrorString(code, 0, text))) || SUCCEEDED(GetErrorText(code, text));
}

void UseShippedServers() {
    for (const ServerIdentity& s : {kLoopgate, kBusgate})
        AddShippedServer({s.progId, GUID::Parse(s.classId), GUID::Parse(s.appId),
                          FromUtf8((ExecutableFolder() / s.program).string())});
}
// m_isHart must be set before, since it chooses both the server and the branch of its port items.
DWORD ProxyServer::CreateServer() {
    CLSID clsid;
    CComPtr<IOPCServer> server;
    HRESULT h = CLSIDFromProgID((m_isHart ? kLoopgate : kBusgate).progId, &clsid);
    if (SUCCEEDED(h)) h = CoCreateInstance(clsid, &server);
    if (SUCCEEDED(h) && !server) h = E_NOINTERFACE;
    if (FAILED(h)) return QorError::SetOpcError(h);
    // Ends the former watch outside the lock, so the assignment below replaces an empty pointer.
    SetServer(server);
    std::lock_guard lock(m_lock);
    m_watch = std::make_shared<ServerWatch>(server, PortBranch());
    return 0;
}
CString ProxyServer::PortBranch() const {
    return m_isHart ? L"COM1.Control.SC256_SerialPort." : L"GenericPort.Control_SerialPort.";
}
DWORD ProxyServer::Disconnect() {
    const bool wasConnected = GetServer().get() != nullptr;
    if (wasConnected && m_hasPort && !IsServerGone())  // else the server's end frees the port
        std::ignore = WriteItem(PortBranch() + L"strFileName_Str4", VARIANT(CString()));
    // Loans are closed while the server is still held. SetServer has to follow the last use of
    // IsServerGone, because the end of the watch resets that flag.
    TheLoans().Close(!IsServerGone());
    SetServer({});
    Session().CloseDatabases();
    return wasConnected ? 0 : QOR_E_NOT_CONNECTED_TO_SERVER;
}

constexpr int kStartsMs = 5000, kPauseMs = 300;  // so long a transmitter may be busy after power-up
/// QOR_E_ALREADY_BUSY when it still is.
static DWORD AskWhileBusy(const std::function<DWORD()>& ask) {
    const auto end = Clock::now() + std::chrono::milliseconds(ScaledPause(kStartsMs));
    for (;; PauseForDevice(kPauseMs)) {
        DWORD failed = ask();
        // COM's way of saying "try again later" counts as busy too.
        if (failed == QOR_E_OPC_CALL_FAILED && HRESULT(QorError::GetLastError()) == RPC_E_SERVERCALL_RETRYLATER)
            failed = QOR_E_ALREADY_BUSY;
        if (failed != QOR_E_ALREADY_BUSY || Clock::now() >= end) return failed;
    }
}

/// A transmitter keeps its tag in capitals, filled up with blanks.
static bool IsSameTag(CString one, CString other) {
    // For a tag of blanks only, find_last_not_of gives npos, and npos + 1 is 0, so the whole text
    // is erased. "PUMP1  " and "pump1" are the same tag.
    for (CString* tag : {&one, &other}) tag->erase(tag->find_last_not_of(L' ') + 1);
    return std::ranges::equal(one, other, {}, CapitalLetter, CapitalLetter);
}
DWORD ProxyServer::SetUpPort(const ConnectParameters& p) {
    m_isHart = p.hart;
    // Stays false until the port's name has been accepted, so HasOpenedPort can tell a port that
    // didn't open from a later failure.
    m_hasPort = false;
    if (p.createServer)
        if (const DWORD r = CreateServer()) return r;

    const CString port = PortBranch();
    const CString polling = p.hart ? L"COM1.Control.SC257_DevicePolling." : L"GenericPort.Control_DevicePolling.";
    const auto name = [&](const wchar_t* hart, const wchar_t* modbus) { return p.hart ? hart : modbus; };
    // Modbus with mode 0 gets 7 bits, everything else 8. With mode -1 the 7 is never written,
    // since that row isn't wanted.
    const int byteSize = p.hart || p.mode > 0 ? 8 : 7;
    const bool byTag = p.byTag && p.hart;
    // Without a tag or an address the server keeps the way it addresses the device, so these flags
    // keep their values as well.
    if (byTag || p.address >= 0) m_isByTag = byTag;
    if (p.address >= 0) m_isAtServicePort = !p.hart && p.address == kServicePortAddress;
    // Written from top to bottom: the line's settings come before those that make the server look
    // for the device.
    const struct {
        bool wanted;
        CString item;
        VARIANT value;
        bool asksDevice = false;  ///< briefly, as in a search of all addresses, so it gets a second try
    } settings[] = {
        {p.baudRate > 0, port + L"dwBaudRate", VARIANT(p.baudRate)},
        {p.mode >= 0, port + name(L"byByteSize", L"wByteSize"), VARIANT(std::int16_t(byteSize))},
        {p.parity >= 0, port + name(L"byParityCode", L"wParityCode"), VARIANT(p.parity)},
        {p.stopBits >= 0, port + name(L"byStopBitsCode", L"wStopBitsCode"), VARIANT(p.stopBits)},
        {p.mode >= 0, port + name(L"byTxModeCode", L"wTxModeCode"), VARIANT(p.mode)},
        {p.hart && p.writeMode >= 0, port + L"byWriteMode", VARIANT(p.writeMode)},
        {!p.hart && p.address >= 0, polling + L"wAddress", VARIANT(p.address)},  // first: it is given more time then
        {byTag, polling + L"strTag_Str8", VARIANT(p.tag), true},
        {!byTag && p.address >= 0, polling + L"strPollAddress_Str15", VARIANT(std::to_wstring(p.address)), true},
        {byTag || (p.hart && p.address >= 0), polling + L"byShortAddress", VARIANT(byTag ? 0 : p.address)},
    };
    if (!p.port.empty() && WriteItem(port + L"strFileName_Str4", VARIANT(p.port))) return QOR_E_SERIAL_PORT_OPEN_FAILED;
    m_hasPort = true;
    if (std::lock_guard lock(m_lock); !p.port.empty()) m_port = p.port;
    for (const auto& s : settings) {
        // A failed setting ends the attempt at once, except where the device was asked: that is
        // repeated while it is busy. Busy is the one error passed on as it is.
        if (!s.wanted || !WriteItem(s.item, s.value)) continue;
        if (!s.asksDevice) return QOR_E_SERIAL_PORT_OPEN_FAILED;
        if (const DWORD r = AskWhileBusy([&] { return WriteItem(s.item, s.value); }))
            return r == QOR_E_ALREADY_BUSY ? r : QOR_E_SERIAL_PORT_OPEN_FAILED;
    }
    return 0;
}
DWORD ProxyServer::ConnectDevice(const ConnectParameters& p) {
    if (const DWORD r = SetUpPort(p)) return r;
    VARIANT tag;
    const CString tagItem = p.hart ? L"COM1.Universal.C013_ReadTagDescriptorDate.strTag_Pck8"
                                   : kRegisterBranch + CString(L"str40068_Tag_Str8");
    // Busy is always passed on. Over Modbus so is a code that isn't a failed HRESULT; the rest,
    // and everything else over HART, becomes a port error.
    if (const DWORD r = AskWhileBusy([&] { return ReadItem(tagItem, tag); }))
        return r != QOR_E_ALREADY_BUSY && (p.hart || FAILED(HRESULT(r))) ? QOR_E_SERIAL_PORT_OPEN_FAILED : r;
    if (p.hart && p.byTag && !IsSameTag(tag.bstrVal, p.tag))
        return QOR_E_SERIAL_PORT_OPEN_FAILED;  // another device answered
    Session().SetTag(tag.bstrVal);
    return 0;
}

bool ProxyServer::HasLostPort() const {
    std::lock_guard lock(m_lock);
    std::error_code error;
    // An empty name means that no port was chosen here, so none can be lost. With the error code
    // given, a missing file makes the test false and doesn't throw.
    return !m_port.empty() && !is_character_file(PortFile(m_port), error);
}

bool ProxyServer::FindHartDeviceAnew() {
    const CString polling = L"COM1.Control.SC257_DevicePolling.", address = polling + L"byShortAddress",
                  search = polling + (m_isByTag ? L"strTag_Str8" : L"strPollAddress_Str15");
    VARIANT number, found;
    if (!m_isHart || ReadItem(address, number)) return false;
    // Each step needs the one before: start the search by tag or address, read its outcome, and
    // write the polling address back only if a device was found.
    return !WriteItem(search, VARIANT(m_isByTag ? Session().GetTag() : std::to_wstring(number.lVal))) &&
           !ReadItem(search, found) && !found.bstrVal.ends_with(L":NODEVICE,00") && !WriteItem(address, number);
}

void ProxyServer::LiftSuspension() {
    const CString address =
        m_isHart ? L"COM1.Control.SC257_DevicePolling.byShortAddress" : L"GenericPort.Control_DevicePolling.wAddress";
    // Writes back the address just read, so nothing changes but the suspension. If the read fails,
    // nothing is written.
    if (VARIANT inForce; !ReadItem(address, inForce)) std::ignore = WriteItem(address, inForce);
}

namespace {
/// A group for one item and one call.
class OneItem : public QorGroup {
public:
    OneItem() : QorGroup(GroupKind{L"COM_CONTROL"}) {}
    DWORD Add(const CString& itemId, ClientSideItem*& item) {
        // An item that the database doesn't list has an empty ID; it fails here before a group is
        // started.
        if (itemId.empty()) return 1;
        if (const DWORD r = Start({}, true)) return r;
        std::vector<std::unique_ptr<ClientSideItem>> items;
        // The list owns the item and hands it on to AddItems. `item` is only a borrowed pointer,
        // for use while the group lives.
        items.emplace_back(item = new ClientSideItem(this, itemId));
        return AddItems(std::move(items));
    }
};
}  // namespace
DWORD ProxyServer::ReadItem(const CString& itemId, VARIANT& value) {
    OneItem group;
    ClientSideItem* item = nullptr;
    const DWORD result = group.Add(itemId, item);
    return result ? result : group.ReadItemValue(item, value);
}
DWORD ProxyServer::WriteItem(const CString& itemId, const VARIANT& value) {
    OneItem group;
    ClientSideItem* item = nullptr;
    const DWORD result = group.Add(itemId, item);
    return result ? result : group.WriteItem(item, value);
}
