/*
 * Sets up a Modbus line and finds out who is on it. Connect resets what was learned and takes the
 * protocol mode from the port's node before the port is opened. ScanSlave reads tag and device
 * type through ReadWords and keeps them in m_slaves, from which IdentifyDevice and GetScanResult
 * draw. IsSilent works on atomic times, so it can be asked while another thread has the lock.
 */
#include "server/modbus/serialio.h"
#include "platform/base/time.h"

namespace {
constexpr LONG kLastSlave = 247;
constexpr WORD kTagRegister = 68, kDeviceTypeRegister = 120;
constexpr RegisterFormat kTag{ModbusType::String, 8};

/// A search asks 247 addresses, most of them in vain. At the address that was chosen somebody is expected, who may be
/// slow: a first request that isn't repeated tells best how long he takes.
ExchangeTimes ScanTimes(DWORD baudRate, bool isAwaited) {
    ExchangeTimes times = ExchangeTimes::Of(baudRate, 0, 0);
    times.attempts = isAwaited ? 1 : 2;
    // For the awaited slave, attempt and read add up to 3000: an attempt of 200 leaves 2800 for
    // read.
    times.read = times.write = isAwaited ? 3000 - times.attempt : times.attempt;
    return times;
}
}  // namespace

HRESULT CBusgateSerialIO::Connect(const COPCSerialPort& node, const CString& portName) {
    m_slaves.clear();
    // On the same port the ledger survives, and with it what is known of requests sent before;
    // OnOpened only tells it that the line was opened anew.
    if (portName != GetPortName()) m_ledger = {};
    OnOpened();
    if (const auto* port = dynamic_cast<const CBusgatePort*>(&node)) {
        for (CBusgateDevice* device : port->GetSlaves()) device->Forget();
        if (const HRESULT h = SetProtocolMode(port->GetCookie()); FAILED(h)) return h;
    }
    return CSerialPort::Connect(node, portName);
}

void CBusgateSerialIO::OnOpened() {
    m_ledger.OnLineOpened();
    m_rest = {};
    m_arrived.clear();
    m_unansweredSince = Clock::time_point();
}

bool CBusgateSerialIO::IsSilent(Clock::time_point now) const {
    constexpr std::chrono::seconds kSlowest{3};
    constexpr int kLongestAnswer = 256;
    // Copied once, because the thread with the lock may reset it between the two checks. At 1 ms a
    // character, silence begins 3.256 s after the request has left.
    const Clock::time_point since = m_unansweredSince;
    const std::chrono::duration<double> onLine(kLongestAnswer * CharacterTime());
    return since != Clock::time_point() && now > since + kSlowest + onLine && !HearsOtherMaster();
}

HRESULT CBusgateSerialIO::SetProtocolMode(DWORD mode) {
    if (!IsModbusMode(mode)) return E_FAIL;
    m_mode = ModbusMode(mode);
    return S_OK;
}

// 0 is refused as well, so this can't bring back the devices' own addresses once a slave was
// chosen.
HRESULT CBusgateSerialIO::SetSlaveAddress(LONG address) {
    if (address < 1 || address > kLastSlave) return E_FAIL;
    m_slave = BYTE(address);
    return S_OK;
}

HRESULT CBusgateSerialIO::ReadWords(BYTE slave, const ExchangeTimes& times, WORD start, std::span<WORD> words) {
    CBusgateRangeQuery query({false, RegisterClass::HoldingRegister, start, WORD(words.size())});
    query.PackRead(slave);
    CBusgateRangeResponse response(query, CoFileTimeNow());
    Transact(query, times, response);
    // A busy slave does exist, so the caller gets a code of its own instead of E_FAIL.
    if (response.GetResultCode() == (kNotAnswered | SlaveBusy)) return kDeviceBusy;
    if (response.GetResultCode() == kNotAnswered) return E_FAIL;
    return response.GetRegisters(start, words, false);  // leaves them alone when the slave has no such registers
}

HRESULT CBusgateSerialIO::ScanSlave(LONG address) {
    if (address < 1 || address > kLastSlave) return E_FAIL;
    m_lastScanned = BYTE(address);
    // Erased first, so that a failed scan doesn't leave an older result for GetScanResult and
    // IdentifyDevice.
    m_slaves.erase(m_lastScanned);
    WORD tag[4] = {0x2020, 0x2020, 0x2020, 0x2020}, type = 0;
    HRESULT h = ReadWords(m_lastScanned, ScanTimes(GetBaudRate(), m_lastScanned == m_slave), kTagRegister, tag);
    // The slave has just answered, so the short times of a search are enough even for the chosen
    // address.
    if (SUCCEEDED(h)) h = ReadWords(m_lastScanned, ScanTimes(GetBaudRate(), false), kDeviceTypeRegister, {&type, 1});
    if (FAILED(h)) return h;
    VARIANT text;
    ValueFromRegisters(kTag, VT_BSTR, tag, text);
    m_slaves[m_lastScanned] = {text.bstrVal, BYTE(type)};
    return S_OK;
}

HRESULT CBusgateSerialIO::IdentifyDevice(CBusgateDevice& device) {
    if (m_slave) device.SetAddress(m_slave);
    if (device.GetIdentityCode()) return S_OK;
    const BYTE address = device.GetAddress();
    if (!m_slaves.contains(address))
        if (const HRESULT h = ScanSlave(address); FAILED(h)) return h;
    // The entry exists: either it was found above, or ScanSlave has succeeded and stored it.
    device.SetIdentityCode(m_slaves.at(address).deviceType);
    return S_OK;
}

// Both forms have the same columns: "007:NODEVICE,00" has eight characters where the tag would be.
// A device type above 99 takes a third digit.
CString CBusgateSerialIO::GetScanResult() const {
    const auto slave = m_slaves.find(m_lastScanned);
    if (slave == m_slaves.end()) return Format(L"%3.3d:NODEVICE,00", m_lastScanned);
    return Format(L"%3.3d:%8.8s,%2.2d", m_lastScanned, slave->second.tag, slave->second.deviceType);
}
