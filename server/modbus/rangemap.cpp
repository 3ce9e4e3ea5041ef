#include "server/modbus/rangemap.h"
#include "platform/base/time.h"
#include "platform/com/opctypes.h"
#include "server/core/plannedoperation.h"
#include <algorithm>

void CBusgateRangeMap::Clear() {
    m_items.clear();
    m_ranges.clear();
}

void CBusgateRangeMap::AddItem(CBusgateDevice& device, RegisterClass c, WORD first, WORD count) {
    if (count == 0) return;  // its row doesn't fit any registers: it has no value
    WORD& most = m_items[&device][c][first];
    most = std::max(most, count);
}

HRESULT CBusgateRangeMap::Join() {
    using enum RegisterClass;
    m_ranges.clear();
    for (const auto& [device, tables] : m_items)
        for (const RegisterClass c : {DiscreteInput, InputRegister, Coil, HoldingRegister})
            if (tables.contains(c))
                if (const HRESULT h = JoinRegisterSet(*device, c, tables.at(c)); FAILED(h)) return h;
    return S_OK;
}

HRESULT CBusgateRangeMap::JoinRegisterSet(CBusgateDevice& device, RegisterClass c, const RegisterItems& items) {
    BlockLimits limits;
    HRESULT h = m_write ? device.GetWriteBlockLimits(c, limits) : device.GetReadBlockLimits(c, limits);
    if (FAILED(h)) return h;
    for (const CBusgateRangeData& range : JoinItems(items, c, m_write, limits)) {
        CBusgateRangeQuery query(range);
        h = m_write ? query.PackWrite(device.GetAddress()) : query.PackRead(device.GetAddress());
        if (FAILED(h)) return h;
        m_ranges[&device].push_back({std::move(query), {}});
    }
    return S_OK;
}

const CBusgateRangeMap::Range* CBusgateRangeMap::FindRange(CBusgateDevice& device, RegisterClass c, DWORD reg) const {
    const auto ranges = m_ranges.find(&device);
    if (ranges == m_ranges.end()) return nullptr;
    for (const Range& range : ranges->second)
        if (range.query.Holds(c, reg)) return &range;
    return nullptr;
}

HRESULT CBusgateRangeMap::GetRegisters(CBusgateDevice& device, RegisterClass c, WORD first, std::span<WORD> words,
                                       FILETIME& timeStamp, WORD& quality) const {
    timeStamp = {};
    quality = OPC_QUALITY_GOOD;
    for (DWORD reg = first; !words.empty();) {
        const Range* range = FindRange(device, c, reg);
        if (!range || !range->response) return E_FAIL;
        const CBusgateRangeResponse& response = *range->response;
        const auto part = words.first(std::min<std::size_t>(words.size(), response.start + response.count - reg));
        const HRESULT h =
            HoldsBits(c) ? response.GetBits(reg, part) : response.GetRegisters(reg, part, device.GetParameterD());
        if (FAILED(h)) return h;
        quality = std::min(quality, response.GetQuality());
        if (response.GetTimeStamp().Value() > timeStamp.Value()) timeStamp = response.GetTimeStamp();
        reg += DWORD(part.size());
        words = words.subspan(part.size());
    }
    return S_OK;
}

HRESULT CBusgateRangeMap::PutRegisters(CBusgateDevice& device, RegisterClass c, WORD first, std::span<const WORD> words,
                                       bool acts) {
    for (DWORD reg = first; !words.empty();) {
        auto* range = const_cast<Range*>(FindRange(device, c, reg));
        if (!range) return E_FAIL;
        CBusgateRangeQuery& query = range->query;
        const auto part = words.first(std::min<std::size_t>(words.size(), query.start + query.count - reg));
        const HRESULT h = HoldsBits(c) ? query.PutCoils(reg, part) : query.PutRegisters(reg, part);
        if (FAILED(h)) return h;
        query.acts |= acts;
        reg += DWORD(part.size());
        words = words.subspan(part.size());
    }
    return S_OK;
}

HRESULT CBusgateRangeMap::GetRangeResult(CBusgateDevice& device, RegisterClass c, WORD first, WORD count) const {
    HRESULT result = kNotAnswered;
    for (DWORD reg = first, end = reg + count; reg < end;) {
        const Range* range = FindRange(device, c, reg);
        if (!range || !range->response) return kNotAnswered;
        result = range->response->GetResultCode();
        if (!m_write || result != kAnswered) break;
        reg = DWORD(range->query.start) + range->query.count;
    }
    return result;
}

HRESULT CBusgateRangeMap::ExecutePorts(const CBusgateSerialScanner& scanner, const std::stop_token& stop,
                                       const std::stop_token& givesWay) {
    if (!m_write)  // a slave may have refused something since the last time
        if (const HRESULT h = Join(); FAILED(h)) return h;
    std::set<CBusgatePort*> ports;
    for (auto& [device, ranges] : m_ranges) {
        for (Range& range : ranges) range.response.reset();
        if (CBusgatePort* port = device->GetPort()) ports.insert(port);
    }
    SideBySide(ports, [&](CBusgatePort* port) { RunPort(scanner, *port, stop, givesWay); });
    return S_OK;
}

void CBusgateRangeMap::RunPort(const CBusgateSerialScanner& scanner, CBusgatePort& port, const std::stop_token& stop,
                               const std::stop_token& givesWay) {
    const auto serial = scanner.FindSerialIO(port);
    if (!serial) return;
    for (auto& [device, ranges] : m_ranges) {
        const auto state = device->GetPort() == &port ? scanner.FindDeviceState(*device) : nullptr;
        if (!state) continue;
        CDeviceState::Operation operation(*state, givesWay);
        std::vector<Range> done;
        const Slave slave{*device, *state, *serial, stop, operation};
        for (Range& range : ranges)
            if (!stop.stop_requested()) ExecuteParts(slave, std::move(range), done);
        ranges = std::move(done);
    }
}

bool CBusgateRangeMap::ExecuteParts(const Slave& slave, Range range, std::vector<Range>& done) const {
    ExecuteRange(slave, range);
    const HRESULT result = range.response->GetResultCode();
    if (m_write || result != kNoSuchRegister) {
        done.push_back(std::move(range));
        return result == kAnswered;
    }
    const CBusgateRangeData asked = range.query;
    const auto halves = Halve(asked, m_items.at(&slave.device).at(asked.registerClass));
    if (halves.empty()) {
        slave.device.AddBorders(asked.registerClass, {asked.start, DWORD(asked.start) + asked.count});
        done.push_back(std::move(range));
        return false;
    }
    bool answered = true;
    for (const CBusgateRangeData& half : halves) {
        CBusgateRangeQuery query(half);
        query.PackRead(slave.device.GetAddress());
        answered &= ExecuteParts(slave, {std::move(query), {}}, done);
    }
    if (!answered) return false;
    slave.device.AddBorders(asked.registerClass, {halves[1].start});  // it was what lies between them
    slave.device.AvoidUnlistedRegisters();
    return false;
}

void CBusgateRangeMap::ExecuteRange(const Slave& slave, Range& range) {
    const auto& [device, state, serial, stop, operation, asked] = slave;
    CBusgateRangeQuery& query = range.query;
    operation.GiveWay();
    CSingleLock transaction(state);
    range.response.emplace(query, CoFileTimeNow());
    if (query.IsComplete() && state.IsAvailable() && !stop.stop_requested()) {
        CSingleLock port(serial);
        const bool isTooLate = query.write ? serial.MayBeAnotherSince(asked) : serial.IsSilentSince(asked);
        if (!isTooLate) Transact(slave, query, *range.response);
    }
    query.ForgetValues();  // the next write brings its own
}

void CBusgateRangeMap::Transact(const Slave& slave, CBusgateRangeQuery& query, CBusgateRangeResponse& response) {
    const auto& [device, state, serial, stop, operation, asked] = slave;
    std::optional<CSerialPort::Endable> read;
    if (!query.write) read.emplace(serial, stop);
    HRESULT answered = serial.IdentifyDevice(device);
    if (SUCCEEDED(answered) || answered == kDeviceBusy) {
        query.SetAddress(device.GetAddress());
        answered = serial.Transact(
            query, ExchangeTimes::Of(serial.GetBaudRate(), device.GetReadTimeout(), device.GetWriteTimeout()),
            response);
    } else if (!serial.IsLost()) {
        response.SetReply({});  // as silent as to the request itself
    }
    if (!serial.IsLost() && !serial.IsEnded()) state.ReportResult(answered != S_OK);  // that isn't the slave's fault
}
