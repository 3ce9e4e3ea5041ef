/*
 * Polls a range of addresses on a thread of its own and posts what it finds to a listening window.
 * StartSearch ends an earlier search, stores the parameters and posts the thread a message, on
 * which the polling loop runs. The loop sets the port up once, then asks each address by writing
 * it to a polling item and reading that item back. The atomic m_isWanted is shared with the
 * caller's thread and ends the loop between two addresses.
 */
#include "client/views/connect/devicesearch.h"
#include "client/device/connection/transmitter.h"
#include "shared/qorfault/resultcodes.h"
#include <cwchar>

static const UINT TM_SEARCH = NewMessage();

void DeviceSearch::StartSearch(const ConnectParameters& parameters, HWND listener) {
    // The old thread must be gone before m_parameters and m_listener change, as no lock guards
    // them.
    StopSearch();
    m_parameters = parameters;
    m_listener = listener;
    m_isWanted = true;
    Start();
    PostThreadMessage(TM_SEARCH);
}
void DeviceSearch::StopSearch() {
    m_isWanted = false;
    Stop();
}
bool DeviceSearch::OnMessage(MSG& m) {
    if (m.message == TM_SEARCH) SearchDevices();
    return true;
}

void DeviceSearch::SearchDevices() {
    m_parameters.address = -1;
    const DWORD result = GetProxyServer().SetUpPort(m_parameters);
    const int first = m_parameters.hart ? 0 : 1, last = m_parameters.hart ? 15 : 247;
    const bool isModem = m_parameters.hart && m_parameters.baudRate == 1200;  // where others may talk, or noise
    bool isFound = false;
    // A second round is made only over a modem, and only if the first found nobody. If the port
    // could not be set up, the inner loop asks no address.
    for (int round = 0; round < (isModem ? 2 : 1) && !isFound; ++round)
        for (int address = first; !result && address <= last && m_isWanted; ++address) isFound |= Ask(address);
    GetProxyServer().Disconnect();
    // A search that was stopped posts no Ended, so whoever stops it must not wait for one.
    if (m_isWanted) PostMessage(m_listener, Ended, result);
}
bool DeviceSearch::Ask(int address) {
    const CString item = m_parameters.hart ? L"COM1.Control.SC257_DevicePolling.strPollAddress_Str15"
                                           : L"GenericPort.Control_DevicePolling.strPollAddress_Str15";
    PostMessage(m_listener, Asking, WPARAM(address));
    VARIANT answer;
    if (GetProxyServer().WriteItem(item, VARIANT(std::to_wstring(address)))) return false;
    if (GetProxyServer().ReadItem(item, answer)) return false;
    CString device = answer.bstrVal;
    if (device.empty() || device.ends_with(L":NODEVICE,00")) return false;
    // The last two characters are read as a decimal device type: an answer ending in ",42" gives
    // 42.
    if (device.size() > 2) {
        const int type = int(std::wcstol(device.c_str() + device.size() - 2, nullptr, 10));
        device += L" (" + QorTransmitter::GetModelNameOfType(type) + L")";
    }
    PostMessage(m_listener, Found, 0, 0, MakeCargo(std::move(device)));
    return true;
}
