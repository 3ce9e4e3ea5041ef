// Very many requests over bad lines, within seconds: the clock and the serial port are this program's own.
#include "platform/com/opctypes.h"
#include "server/modbus/serialio.h"
#include <ctime>
#include <functional>
#include <gtest/gtest.h>
#include <random>
#include <set>

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;
using Time = Clock::time_point;

namespace {
Time g_now{1h};
std::multimap<Time, std::function<void()>> g_events;

void After(Clock::duration wait, std::function<void()> event) { g_events.emplace(g_now + wait, std::move(event)); }
void PassUntil(Time end) {
    while (!g_events.empty() && g_events.begin()->first <= end) {
        const auto next = g_events.extract(g_events.begin());
        g_now = std::max(g_now, next.key());
        next.mapped()();
    }
    g_now = std::max(g_now, end);
}

struct Conditions {
    const char* name;
    ModbusMode mode = ModbusMode::Rtu;
    bool echoes = false;    ///< the adapter
    bool isJammed = false;  ///< now and then a gateway takes seconds for each of some answers
    bool isPulled = false;  ///< the adapter, now and then
    bool isEnded = false;   ///< a read now and then, by who asked
    int deaf = 0;           ///< ms after each answer
    unsigned seed = 1;
};

/// A slave that answers each request once at most, and in order.
class Line {
public:
    explicit Line(const Conditions& c) : conditions(c) {}
    unsigned Any(unsigned below) { return m_random() % below; }
    bool Chance(unsigned oneIn) { return Any(oneIn) == 0; }

    void Send(const Bytes& request) {
        const Time begun = g_now;
        After(TimeOf(request), [=, this] {
            if (conditions.echoes) Deliver(request);
            Bytes pdu;
            DecodeFrame(request, conditions.mode, pdu);
            if (begun >= m_hearsFrom && !Chance(15)) Queue(pdu);
        });
    }
    const Conditions conditions;
    Bytes arrived;
    bool isLost = false;
    std::map<int, WORD> held;
    std::set<std::pair<int, WORD>> shown;  ///< what the registers have held lately

private:
    static Clock::duration TimeOf(const Bytes& frame) { return 260us * int(frame.size()); }
    void Queue(const Bytes& request) {
        Clock::duration takes = 1ms * (Chance(12) ? Any(3000) : 1 + Any(20));
        if (conditions.isJammed && Chance(100)) m_jammed = int(Any(8)), m_jam = 1ms * Any(4000);
        if (m_jammed > 0) --m_jammed, takes = m_jam;
        m_isFree = std::max(m_isFree, g_now) + takes;
        After(m_isFree - g_now, [=, this] { Answer(request); });
    }
    void Answer(const Bytes& request) {
        Bytes frame = EncodeFrame(Chance(60) ? Bytes{1, BYTE(request[1] | kExceptionBit), SlaveBusy} : Do(request),
                                  conditions.mode);
        if (Chance(30)) return;
        if (Chance(30)) frame[Any(unsigned(frame.size()))] ^= 0x11;
        if (Chance(30)) frame.resize(1 + Any(unsigned(frame.size())));
        if (Chance(30)) frame.insert(frame.begin(), 1 + Any(kMostStrays), 0x7F);
        m_said = std::max(m_said, g_now) + TimeOf(frame);
        m_hearsFrom = m_said + 1ms * conditions.deaf;
        After(m_said - g_now, [=, this] { Deliver(frame); });
    }
    Bytes Do(const Bytes& request) {
        const int start = request[3] + 1;
        const bool isOne = request[1] == ModbusFunction::WriteRegister;
        if (isOne || request[1] == ModbusFunction::WriteRegisters) {
            for (int i = 0; i < (isOne ? 1 : request[5]); ++i) {
                const BYTE* value = &request[std::size_t(isOne ? 4 : 7 + 2 * i)];
                shown.emplace(start + i, held[start + i] = WORD(value[0] << 8 | value[1]));
            }
            return {request.begin(), request.begin() + 6};
        }
        if (request[1] != ModbusFunction::ReadHoldingRegisters) return {1, BYTE(request[1] | kExceptionBit), 1};
        Bytes answer{1, request[1], BYTE(2 * request[5])};
        for (int i = 0; i < request[5]; ++i)
            answer.insert(answer.end(), {BYTE(held[start + i] >> 8), BYTE(held[start + i])});
        return answer;
    }
    void Deliver(const Bytes& frame) {  // as a USB adapter does
        m_delivered = std::max(m_delivered, g_now + 1ms * Any(16));
        After(m_delivered - g_now, [=, this] {
            if (!isLost) arrived.insert(arrived.end(), frame.begin(), frame.end());
        });
    }
    std::mt19937 m_random{conditions.seed};
    int m_jammed = 0;
    Clock::duration m_jam{};
    Time m_isFree, m_said, m_hearsFrom, m_delivered;
};
Line* g_line = nullptr;
}  // namespace

Time Clock::now() noexcept { return g_now; }
extern "C" int nanosleep(const timespec* time, timespec*) {
    PassUntil(g_now + std::chrono::seconds(time->tv_sec) + std::chrono::nanoseconds(time->tv_nsec));
    return 0;
}

CSerialPort::CSerialPort() = default;
CSerialPort::~CSerialPort() = default;
HRESULT CSerialPort::Close() { return S_OK; }
HRESULT CSerialPort::Connect(const COPCSerialPort&, const CString&) { return S_OK; }
HRESULT CSerialPort::Reopen() {
    if (std::exchange(g_line->isLost, false)) OnOpened();
    return S_OK;
}
CString CSerialPort::GetPortName() const { return {}; }
DWORD CSerialPort::GetLastError() const { return 0; }
double CSerialPort::CharacterTime() const { return 0.00026; }
void CSerialPort::Wake() {}
CSerialPort::Endable::Endable(CSerialPort& port, const std::stop_token& stop) : m_port(port), m_onStop(stop, [] {}) {
    port.m_stop = stop;
    port.m_mayEnd = true;
}
HRESULT CSerialPort::Write(std::span<const BYTE> bytes, DWORD& written) {
    written = DWORD(bytes.size());
    g_line->Send({bytes.begin(), bytes.end()});
    return S_OK;
}
DWORD CSerialPort::GetInQueueBytes(DWORD) { return DWORD(g_line->arrived.size()); }
HRESULT CSerialPort::Read(std::span<BYTE> buffer, DWORD& count) {
    count = DWORD(buffer.size());
    std::copy_n(g_line->arrived.begin(), count, buffer.begin());
    g_line->arrived.erase(g_line->arrived.begin(), g_line->arrived.begin() + count);
    return S_OK;
}
HRESULT CSerialPort::WaitForInput(DWORD, DWORD ms) {
    const Time end = g_now + std::chrono::milliseconds(ms);
    PassUntil(g_now);
    while (g_line->arrived.empty() && g_now < end)
        PassUntil(g_events.empty() ? end : std::min(end, g_events.begin()->first));
    return g_line->arrived.empty() ? S_FALSE : S_OK;
}

class SimulatedLine : public testing::TestWithParam<Conditions> {};

TEST_P(SimulatedLine, ConfirmsOnlyWhatWasDoneAndTellsNoOtherValue) {
    constexpr int kRequests = 100000;
    Line line(GetParam());
    g_line = &line;
    CBusgateSerialIO serial;
    serial.SetProtocolMode(DWORD(line.conditions.mode));
    int answered = 0, falselyConfirmed = 0, wrong = 0;
    Clock::duration longest{};
    for (int left = kRequests; left > 0; --left) {
        if (line.Chance(3)) PassUntil(g_now + 1ms * line.Any(line.Chance(10) ? 12000 : 1000));
        if (line.conditions.isPulled && line.Chance(10)) line.isLost = true, line.arrived.clear();
        const WORD start = WORD(1 + line.Any(4)), count = WORD(1 + line.Any(2));
        CBusgateRangeQuery query({bool(line.Any(2)), RegisterClass::HoldingRegister, start, count});
        std::vector<WORD> words(count);
        if (query.write) {
            for (WORD i = 0; i < count; ++i) words[i] = WORD((start + i) * 100 + line.Any(3));  // back and forth
            query.PackWrite(1);
            query.PutRegisters(start, words);
        } else {
            query.PackRead(1);
        }
        query.EncodeQuery(line.conditions.mode);
        line.shown = {line.held.begin(), line.held.end()};
        std::stop_source stop;
        std::optional<CSerialPort::Endable> read;
        if (!query.write) read.emplace(serial, stop.get_token());
        if (line.conditions.isEnded && line.Chance(5))
            After(1ms * line.Any(500), [=]() mutable { stop.request_stop(); });
        CBusgateRangeResponse response(query, {});
        const Time begun = g_now;
        serial.Transact(query, ExchangeTimes::Of(38400, 1000, 1000), response);
        longest = std::max(longest, g_now - begun);
        if (response.GetResultCode() != kAnswered) continue;
        ++answered;
        response.GetRegisters(start, words, false);
        for (int i = 0; i < count; ++i)
            if (query.write)
                falselyConfirmed += line.held[start + i] != words[std::size_t(i)];
            else
                wrong += !line.shown.contains({start + i, words[std::size_t(i)]}) && words[std::size_t(i)];
    }
    EXPECT_EQ(falselyConfirmed, 0);
    EXPECT_EQ(wrong, 0);
    EXPECT_GT(answered, kRequests * 85 / 100);
    EXPECT_LT(longest, 30s) << "a window stands still for so long";
    g_events.clear();
}
INSTANTIATE_TEST_SUITE_P(
    , SimulatedLine,
    testing::Values(Conditions{.name = "Jammed", .isJammed = true},
                    Conditions{.name = "PulledOut", .mode = ModbusMode::Ascii, .isPulled = true},
                    Conditions{.name = "Echoing", .echoes = true, .isEnded = true, .deaf = 30},
                    Conditions{.name = "Deaf", .deaf = 350},
                    Conditions{
                        .name = "EchoingPulledOut", .echoes = true, .isPulled = true, .isEnded = true, .seed = 2}),
    [](const auto& test) { return std::string(test.param.name); });
