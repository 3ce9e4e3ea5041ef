// Very many requests over bad lines, within seconds: the clock and the serial port are this program's own.
// --gtest_shuffle --gtest_repeat=100 makes millions of them.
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
// Starts at an hour, so that the times in Line, which begin at zero, lie in the past.
Time g_now{1h};
// What is still to happen, by time; events for the same moment run in the order they were added.
std::multimap<Time, std::function<void()>> g_events;

void After(Clock::duration wait, std::function<void()> event) { g_events.emplace(g_now + wait, std::move(event)); }
// Runs what is due up to the end, including events that other events add on the way. Each one is
// taken out before it runs, because it may change the map, and sees its own time as g_now.
void PassUntil(Time end) {
    while (!g_events.empty() && g_events.begin()->first <= end) {
        const auto next = g_events.extract(g_events.begin());
        g_now = std::max(g_now, next.key());
        next.mapped()();
    }
    g_now = std::max(g_now, end);
}

struct Conditions {
    const char* name = "";
    ModbusMode mode = ModbusMode::Rtu;
    bool echoes = false;    ///< the adapter
    bool isJammed = false;  ///< now and then a gateway takes seconds for each of some answers
    bool isPulled = false;  ///< the adapter, now and then
    bool isEnded = false;   ///< a read now and then, by who asked
    int deaf = 0;           ///< ms after each answer
    int slow = 0;           ///< ms before each answer, and deaf meanwhile
    bool isClean = false;   ///< nothing else goes wrong
    unsigned seed = 1;
};

/// A slave that answers each request once at most, and in order.
class Line {
public:
    explicit Line(const Conditions& c) : conditions(c) {}
    // From 0 to below - 1, so below may not be 0.
    unsigned Any(unsigned below) { return m_random() % below; }
    bool Chance(unsigned oneIn) { return Any(oneIn) == 0; }
    bool Fails(unsigned oneIn) { return !conditions.isClean && Chance(oneIn); }

    void Send(const Bytes& request) {
        const Time begun = g_now;
        sent.push_back(begun);
        // The slave has the request only when its last byte has passed; eight bytes take about 2
        // ms.
        After(TimeOf(request), [=, this] {
            // The echo comes from the adapter, so it arrives even if the cable behind it is cut.
            if (conditions.echoes) Deliver(request);
            Bytes pdu;
            DecodeFrame(request, conditions.mode, pdu);
            // A request is lost if it began while the slave was still talking or deaf, even if the
            // slave hears again before its end.
            const bool isDeaf = isCut || begun < m_hearsFrom || (conditions.slow && begun < m_isFree);
            if (!isDeaf && !Fails(15)) Queue(pdu);
        });
    }
    Conditions conditions;
    Bytes arrived;
    bool isLost = false;
    bool isCut = false;  ///< between the adapter and the slave
    std::vector<Time> sent;
    std::map<int, WORD> held;
    std::set<std::pair<int, WORD>> shown;  ///< what the registers have held lately

private:
    // Ten bits a byte at 38400 baud, the same as CharacterTime() below.
    static Clock::duration TimeOf(const Bytes& frame) { return 260us * int(frame.size()); }
    void Queue(const Bytes& request) {
        // Usually 1 to 20 ms, but one request in twelve takes up to three seconds, by which time
        // it may have been repeated.
        Clock::duration takes = 1ms * (Fails(12) ? Any(3000) : 1 + Any(20));
        if (conditions.isJammed && Fails(100)) m_jammed = int(Any(8)), m_jam = 1ms * Any(4000);
        // Up to seven answers in a row take the same time, which may be almost four seconds each.
        if (m_jammed > 0) --m_jammed, takes = m_jam;
        takes += 1ms * conditions.slow;
        // Requests queue up: if the slave is busy for another 50 ms and this one takes 20, its
        // answer comes after 70.
        m_isFree = std::max(m_isFree, g_now) + takes;
        After(m_isFree - g_now, [=, this] { Answer(request); });
    }
    void Answer(const Bytes& request) {
        // Do() carries the request out before the answer can get lost below, so a write may be
        // done without being confirmed. A busy slave does nothing.
        Bytes frame = EncodeFrame(Fails(60) ? Bytes{1, BYTE(request[1] | kExceptionBit), SlaveBusy} : Do(request),
                                  conditions.mode);
        if (Fails(30)) return;
        // The answer may be damaged, cut short or preceded by stray bytes, and more than one of
        // these may happen to the same frame.
        if (Fails(30)) frame[Any(unsigned(frame.size()))] ^= 0x11;
        if (Fails(30)) frame.resize(1 + Any(unsigned(frame.size())));
        if (Fails(30)) frame.insert(frame.begin(), 1 + Any(kMostStrays), 0x7F);
        m_said = std::max(m_said, g_now) + TimeOf(frame);
        m_hearsFrom = m_said + 1ms * conditions.deaf;
        After(m_said - g_now, [=, this] { Deliver(frame); });
    }
    Bytes Do(const Bytes& request) {
        // The low byte of the address is enough, as the tests stay within the first ten registers.
        const int start = request[3] + 1;
        const bool isOne = request[1] == ModbusFunction::WriteRegister;
        if (isOne || request[1] == ModbusFunction::WriteRegisters) {
            for (int i = 0; i < (isOne ? 1 : request[5]); ++i) {
                // The value follows the address in a single write. In a longer one the count and
                // the number of bytes come between, so the words begin at 7, 9 and so on.
                const BYTE* value = &request[std::size_t(isOne ? 4 : 7 + 2 * i)];
                // The value is also noted as shown, because a late request may change the register
                // while a read is under way, and that read may rightly see either value.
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
        // Bytes come up to 15 ms late but in order; a frame can't overtake the one before.
        m_delivered = std::max(m_delivered, g_now + 1ms * Any(16));
        After(m_delivered - g_now, [=, this] {
            // Asked on arrival, so what was under way when the adapter was pulled out is lost too.
            if (!isLost) arrived.insert(arrived.end(), frame.begin(), frame.end());
        });
    }
    // Each run of a repeated, shuffled test gets other numbers, since googletest changes its seed.
    // conditions is declared further up and therefore already set here.
    std::mt19937 m_random{conditions.seed + unsigned(testing::UnitTest::GetInstance()->random_seed())};
    int m_jammed = 0;
    Clock::duration m_jam{};
    Time m_isFree, m_said, m_hearsFrom, m_delivered;
};
// The line behind each CSerialPort of this program; a test sets it before it uses a port.
Line* g_line = nullptr;
}  // namespace

// Takes the place of the library's clock, so waiting costs no real time and durations are measured
// in simulated time.
Time Clock::now() noexcept { return g_now; }
// A sleeping thread moves the clock on itself, and what the line does meanwhile happens within
// this call.
extern "C" int nanosleep(const timespec* time, timespec*) {
    PassUntil(g_now + std::chrono::seconds(time->tv_sec) + std::chrono::nanoseconds(time->tv_nsec));
    return 0;
}

CSerialPort::CSerialPort() = default;
CSerialPort::~CSerialPort() = default;
HRESULT CSerialPort::Close() { return S_OK; }
HRESULT CSerialPort::Connect(const COPCSerialPort&, const CString&) { return S_OK; }
HRESULT CSerialPort::Reopen() {
    // OnOpened() is called only if the adapter had been lost; otherwise the port counts as still
    // open.
    if (std::exchange(g_line->isLost, false)) OnOpened();
    return S_OK;
}
CString CSerialPort::GetPortName() const { return {}; }
DWORD CSerialPort::GetLastError() const { return 0; }
double CSerialPort::CharacterTime() const { return 0.00026; }
void CSerialPort::Wake() {}
// The callback is empty because there is no blocked thread to wake: a stop is requested by an
// event, on this same thread.
CSerialPort::Endable::Endable(CSerialPort& port, const std::stop_token& stop) : m_port(port), m_onStop(stop, [] {}) {
    port.m_stop = stop;
    port.m_mayEnd = true;
}
HRESULT CSerialPort::Write(std::span<const BYTE> bytes, DWORD& written) {
    // The whole frame is accepted at once and no time passes; Line::Send() accounts for the time
    // on the wire.
    written = DWORD(bytes.size());
    g_line->Send({bytes.begin(), bytes.end()});
    return S_OK;
}
DWORD CSerialPort::GetInQueueBytes(DWORD) { return DWORD(g_line->arrived.size()); }
HRESULT CSerialPort::Read(std::span<BYTE> buffer, DWORD& count) {
    // Fills the whole buffer, so a caller may ask for no more than GetInQueueBytes() has reported.
    count = DWORD(buffer.size());
    std::copy_n(g_line->arrived.begin(), count, buffer.begin());
    g_line->arrived.erase(g_line->arrived.begin(), g_line->arrived.begin() + count);
    return S_OK;
}
HRESULT CSerialPort::WaitForInput(DWORD, DWORD ms) {
    const Time end = g_now + std::chrono::milliseconds(ms);
    // Runs what is due already, so that even a wait of 0 ms sees bytes that arrive at this moment.
    PassUntil(g_now);
    while (g_line->arrived.empty() && g_now < end)
        PassUntil(g_events.empty() ? end : std::min(end, g_events.begin()->first));
    return g_line->arrived.empty() ? S_FALSE : S_OK;
}

namespace {
CBusgateRangeQuery Read(WORD start, WORD count) {
    CBusgateRangeQuery query({false, RegisterClass::HoldingRegister, start, count});
    query.PackRead(1);
    return query;
}
CBusgateRangeQuery Write(WORD start, std::span<const WORD> words) {
    CBusgateRangeQuery query({true, RegisterClass::HoldingRegister, start, WORD(words.size())});
    // Packed first, since PutRegisters() fills in the values of a request that already has its
    // range.
    query.PackWrite(1);
    query.PutRegisters(start, words);
    return query;
}

/// The adapter echoes or not.
struct CleanLine : testing::TestWithParam<bool> {
    CleanLine() { g_line = &line; }
    // The events left over point to this line, and g_events outlives it.
    ~CleanLine() override { g_events.clear(); }
    HRESULT Transact(CBusgateRangeQuery query, DWORD baudRate = 38400) {
        // Without a reply the response keeps its code for an unanswered request, which is then
        // returned.
        CBusgateRangeResponse response(query, {});
        const Time begun = g_now;
        serial.Transact(query, ExchangeTimes::Of(baudRate, 1000, 1000), response);
        took = g_now - begun;
        return response.GetResultCode();
    }
    Line line{{.echoes = GetParam(), .isClean = true}};
    CBusgateSerialIO serial;
    Clock::duration took{};
};
INSTANTIATE_TEST_SUITE_P(, CleanLine, testing::Bool(), [](auto& i) { return i.param ? "Echoing" : "Quiet"; });
}  // namespace

TEST_P(CleanLine, ATransmitterThatBecomesSlowIsSoonAskedOnce) {
    for (const int slow : {410, 450, 600, 900, 1300, 2000}) {
        line.conditions.slow = slow;
        // These ten rounds let the exchange get used to the new delay. They may fail, but none may
        // take long.
        for (WORD i = 1; i <= 10; ++i) {
            Transact(Write(i, std::array{i}));
            EXPECT_LT(took, 6s) << slow;
            Transact(Read(i, 1));
            EXPECT_LT(took, 6s) << slow;
        }
        line.sent.clear();
        for (WORD i = 1; i <= 10; ++i) EXPECT_EQ(Transact(Read(i, 1)), kAnswered) << slow;
        // Ten reads with at most two requests too many: a server that repeated each one before the
        // slow answer came would send twenty.
        EXPECT_LE(line.sent.size(), 12u) << slow;  // now and then it is mistaken about one
    }
}

TEST_P(CleanLine, NothingIsWrittenOnceTheCableMayBeInAnotherTransmitter) {
    Transact(Read(1, 1));  // it finds out whether the adapter echoes
    line.isCut = true;
    // The slower the line, the fewer repetitions fit into the two seconds checked below.
    for (const auto& [baudRate, times] : std::map<DWORD, std::size_t>{{1200, 2}, {2400, 3}, {4800, 4}, {9600, 5}}) {
        // A minute's pause ends whatever the previous baud rate left behind. The second write of
        // each pair follows the first without such a pause and has to behave the same.
        PassUntil(g_now + 1min);
        for (const bool needsFence : {false, true}) {
            line.sent.clear();
            EXPECT_EQ(Transact(Write(1, std::array<WORD, 2>{1, 2}), baudRate), kNotAnswered);
            ASSERT_EQ(line.sent.size(), times) << baudRate << needsFence;
            EXPECT_LE(line.sent.back() - line.sent.front(), 2s) << baudRate << needsFence;
        }
    }
}

TEST_P(CleanLine, NobodyIsFoundToBeSilentAfterThreeSecondsAndFoundAtOnceWhenHeIsThere) {
    serial.SetSlaveAddress(1);
    const auto scan = [&] {
        const Time begun = g_now;
        const HRESULT found = serial.ScanSlave(1);
        took = g_now - begun;
        return found;
    };
    // Silence and presence alternate, so a search that found nobody may not slow down the next
    // one.
    for (int i = 0; i < 10; ++i) {
        line.isCut = true;
        EXPECT_EQ(scan(), E_FAIL);
        EXPECT_GT(took, 2900ms);
        EXPECT_LT(took, 3300ms);
        line.isCut = false;
        EXPECT_EQ(scan(), S_OK);
        EXPECT_LT(took, 1s);
    }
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
        // One time in three there is a pause, mostly below a second and sometimes up to twelve, so
        // late answers meet a new request at very different moments.
        if (line.Chance(3)) PassUntil(g_now + 1ms * line.Any(line.Chance(10) ? 12000 : 1000));
        // What had arrived but wasn't read goes with the adapter.
        if (line.conditions.isPulled && line.Chance(10)) line.isLost = true, line.arrived.clear();
        const WORD start = WORD(1 + line.Any(4)), count = WORD(1 + line.Any(2));
        std::vector<WORD> words(count);
        // A value tells its register: 3 holds 300, 301 or 302. An answer meant for another
        // register is thus noticed, while an old value often returns and can hide a lost write
        // from a careless check.
        for (WORD i = 0; i < count; ++i) words[i] = WORD((start + i) * 100 + line.Any(3));  // back and forth
        CBusgateRangeQuery query = line.Any(2) ? Write(start, words) : Read(start, count);
        // Begins with what the registers hold now; Do() adds what they take on during this
        // exchange. A read may give any of these.
        line.shown = {line.held.begin(), line.held.end()};
        std::stop_source stop;
        std::optional<CSerialPort::Endable> read;
        // Only reads may be ended early. read is declared after stop and so goes first.
        if (!query.write) read.emplace(serial, stop.get_token());
        // The event holds its own copy of the stop source, as it may come after this round is
        // over.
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
    // Without a lower bound, an exchange that gave up on everything would pass the two checks
    // above.
    EXPECT_GT(answered, kRequests * 85 / 100);
    EXPECT_LT(longest, 12s) << "a window stands still for so long";
    // The events refer to the local line, which is about to go.
    g_events.clear();
}
INSTANTIATE_TEST_SUITE_P(
    , SimulatedLine,
    testing::Values(Conditions{.name = "Jammed", .isJammed = true},
                    Conditions{.name = "PulledOut", .mode = ModbusMode::Ascii, .isPulled = true},
                    Conditions{.name = "Echoing", .echoes = true, .isEnded = true, .deaf = 30},
                    Conditions{.name = "Deaf", .deaf = 350},
                    Conditions{.name = "BecomesSlow", .echoes = true, .slow = 450},
                    Conditions{
                        .name = "EchoingPulledOut", .echoes = true, .isPulled = true, .isEnded = true, .seed = 2}),
    [](const auto& test) { return std::string(test.param.name); });
