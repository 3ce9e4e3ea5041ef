// Random faults on the line: no wrong value may be served as good, no lost write as done.
#pragma once
#include "benchmarks/adapter.h"
#include "server/core/component.h"
#include "server/core/serialport.h"
#include "tools/transmitter/transmitter.h"
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <sys/wait.h>
#include <thread>

// One number that the server reads and the transmitter holds. It is either written and read back,
// or moved by the transmitter, or chosen by a variable code that is written before the read.
struct FaultyValue {
    std::string name;  ///< in the transmitter's memory
    std::shared_ptr<COPCTag> read, write;
    int variable = -1;    ///< one that is only read: `write` takes its code
    float movesFrom = 0;  ///< rises from there and is only read, unless it is 0
    bool IsWritten() const { return variable < 0 && !movesFrom; }
};

struct FaultyLine {
    std::string protocol;
    int baudRate;
    bool echoes;
    unsigned seed;
    // Gives 0, 50 or 100 ms. Lines with consecutive seeds differ: seed 7 waits 50 ms, seed 8 waits
    // 100.
    std::chrono::milliseconds AnswerTime() const { return std::chrono::milliseconds(seed % 3 * 50); }
};

// A different number for each variable, so an answer that belongs to another variable's request
// shows up as wrong.
inline double HeldAt(int variable) { return 1 + variable; }

// Runs a server module against a simulated transmitter whose true numbers can be looked up
// directly, past the line. The caller fills `values` with at least two entries and then calls Go,
// which spoils the line, writes and reads, and compares what the server says with what the
// transmitter holds.
template <class Module>
class FaultRun {
public:
    /// `decode` makes the transmitter's number of what the server reads, `encode` the other way round.
    FaultRun(const FaultyLine& line, double (*decode)(const VARIANT&), VARIANT (*encode)(double))
        : m_line(line),
          m_adapter(transmitter.port(), line.baudRate, line.echoes, line.AnswerTime()),
          m_decode(decode),
          m_encode(encode) {
        // Without a server there is nothing to measure; the exit code makes OnEveryLine report a
        // failure.
        if (FAILED(m_module.Attach(OPCClient::DataAccess, m_component))) std::exit(2);
    }
    COPCMemoryAS& Items() { return m_component->GetAddressSpace(); }
    std::shared_ptr<COPCTag> Tag(const CString& id) {
        std::shared_ptr<COPCTag> tag;
        Items().GetTag(id, tag);
        return tag;
    }
    // Returns the item's own result, not that of the whole operation.
    HRESULT Write(const std::shared_ptr<COPCTag>& tag, VARIANT value) {
        const auto operation = m_component->GetScanner().CreateWriteOperation();
        std::vector<HRESULT> errors;
        operation->SetUp(std::vector{COPCItem{tag}});
        operation->Write({&value, 1}, errors);
        return errors.at(0);
    }
    /// `most`: answers in a row that a fault spoils; `timeout`: the server's, in ms; `isOrderly`: each answer comes
    /// once at most, and none after a later one.
    int Go(std::chrono::seconds time, int most, int timeout, bool isOrderly = false) {
        using Clock = std::chrono::steady_clock;
        using M = Misbehaviour;
        // Makes every fourth value a moving one, which is then no longer written. Their ranges
        // don't overlap: index 3 covers 600000 to 799999, index 7 covers 1400000 to 1599999. This
        // has to be done before the thread below starts, because it reads `values` without a lock.
        for (std::size_t i = 3; i < values.size(); i += 4)
            if (values[i].variable < 0) values[i].movesFrom = float(kMoves * i);
        // Moves these values on by one about every 10 ms until Go returns, when the jthread is
        // asked to stop and is joined.
        const std::jthread process([this](std::stop_token stop) {
            for (int step = 0; !stop.stop_requested(); step = (step + 1) % kMoves) {
                for (const FaultyValue& v : values)
                    if (v.movesFrom) transmitter.Set(v.name, v.movesFrom + step);
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
            }
        });
        for (const auto end = Clock::now() + time; Clock::now() < end; ++m_faults) {
            // From 0 to just under four timeouts, so some answers are only slow and others come
            // after the server has given up. With a timeout of 200 it is 0 to 799 ms.
            const std::chrono::milliseconds delay(m_random() % (4 * timeout));
            // The adapter's faults are numbered on from the transmitter's, so one draw chooses
            // among both. kNames is indexed by the same number and must keep this order; its first
            // entry is never drawn.
            enum { Held = M::Code + 1, TwiceLate, TwiceSoon, TwiceAtOnce, Strays };  // the adapter's
            static constexpr const char* kNames[] = {"",       "silence",    "late",       "turn",  "latest", "slow",
                                                     "pieces", "cut",        "changed",    "other", "busy",   "code",
                                                     "held",   "twice-late", "twice-soon", "twice", "strays"};
            int kind = 0;
            // Draws from 1 to Strays, and again if the caller ruled out answers that come late or
            // twice.
            do kind = 1 + int(m_random() % Strays);
            while (isOrderly && (kind == M::Late || (kind >= TwiceLate && kind <= TwiceAtOnce)));
            // Kept so that a wrong value can be printed together with the faults that led up to
            // it.
            m_history += ' ' + std::string(kNames[kind]) + '/' + std::to_string(delay.count());
            if (kind <= M::Code)
                transmitter.Misbehave(
                    {.kind = M::Kind(kind), .code = 6, .delay = delay, .times = 1 + int(m_random() % most)});
            else if (kind == Held)
                m_adapter.Hold(delay);
            else if (kind == Strays)
                m_adapter.strays = true;
            else
                m_adapter.Repeat(kind == TwiceLate ? delay : kind == TwiceSoon ? delay / 20 : delay * 0);
            // Two writes of the same item in a row: a late or repeated confirmation of the first
            // must not pass for that of the second. After an adapter's fault the transmitter is
            // also told to be busy in between, so the second may fail while the first one's
            // confirmation is still about.
            if (const FaultyValue& v = Another(); v.IsWritten() && m_random() % 2) {
                WriteOne(v);
                if (kind >= Held) transmitter.Misbehave({.kind = M::Busy, .times = 1, .writes = true});
                WriteOne(v);  // its confirmation is all but the same
            }
            // Two reads of a single value, then one that asks for up to three together.
            for (int i = 0; i < 3; ++i) Read(i == 2 ? 3 : 1);
            transmitter.Behave();
            m_adapter.strays = false;
            // The line is in order again, so a good value has to come within this time. With
            // `most` 2 and a timeout of 200 it is 14 seconds.
            const auto patience = Clock::now() + std::chrono::milliseconds(10000 + 10 * most * timeout);
            while (Read(1) == 0 && Clock::now() < patience) std::this_thread::sleep_for(std::chrono::milliseconds(500));
            if (Clock::now() >= patience) ++m_notRecovered;
        }
        std::printf(
            "%-5s %5d baud, %-7s, answers after %3d ms, seed %u: %3d faults; values %4d good, %3d bad; "
            "writes %3d confirmed, %3d not; wrong and good: %d; confirmed but not done: %d; no recovery: %d\n",
            m_line.protocol.c_str(), m_line.baudRate, m_line.echoes ? "echo" : "no echo",
            int(m_line.AnswerTime().count()), m_line.seed, m_faults, m_good, m_bad, m_written, m_unwritten, m_wrong,
            m_lost, m_notRecovered);
        // Bad quality and unconfirmed writes are allowed; only these three make the run fail.
        return m_wrong || m_lost || m_notRecovered;
    }

    // Members are built in the order of declaration: m_adapter needs this one's port, and m_random
    // needs the seed in m_line.
    Transmitter transmitter{{.moving = false}};
    std::vector<FaultyValue> values;

private:
    const FaultyValue& Another() {
        // Steps on by 1 to size - 1 places, so the same value never comes twice in a row. With
        // five values and the last at 4, the next is one of 0 to 3. A list of one would divide by
        // zero.
        m_last = (m_last + 1 + m_random() % (values.size() - 1)) % values.size();
        return values[m_last];
    }
    void WriteOne(const FaultyValue& v) {
        // Whole numbers from 2000 to 101999: a float holds them exactly, so they can be compared
        // with ==, and they lie below each moving range and above what HeldAt gives.
        const double value = 2000 + m_random() % 100000;
        const bool confirmed = Write(v.write, m_encode(value)) == 0x00048000;
        ++(confirmed ? m_written : m_unwritten);
        // A write that was done but not confirmed isn't counted here; only a false confirmation
        // is.
        if (confirmed && transmitter.Number(v.name) != value) ++m_lost;
    }
    int Read(std::size_t count) {
        std::vector<const FaultyValue*> asked;
        std::vector<COPCItem> items;
        for (std::size_t i = 0; i < count; ++i) {
            const FaultyValue& v = Another();
            // The code written here decides what the following read returns, so such a value is
            // read alone. If others are already on the list it is skipped, and fewer than `count`
            // are asked for; otherwise setting `count` to 1 ends the loop.
            if (v.variable >= 0) {  // its request has room for one
                if (!asked.empty()) continue;
                Write(v.write, v.variable);
                count = 1;
            }
            asked.push_back(&v);
            items.push_back({asked.back()->read});
        }
        const auto operation = m_component->GetScanner().CreateReadOperation();
        std::vector<OPCITEMSTATE> states;
        std::vector<HRESULT> errors;
        operation->SetUp(items);
        operation->Read(states, errors);
        int good = 0;
        for (std::size_t i = 0; i < asked.size(); ++i) {
            // A value marked as not good is no error, whatever it holds.
            if (states[i].wQuality != OPC_QUALITY_GOOD) continue;
            ++good;
            const FaultyValue& v = *asked[i];
            const double served = m_decode(states[i].vDataValue);
            const double held = v.variable < 0 ? transmitter.Number(v.name) : HeldAt(v.variable);
            // A moving value may have changed since it was read, so it only has to lie in its own
            // range: for index 3, 700123 passes and 800000 doesn't.
            if (v.movesFrom ? served >= v.movesFrom && served < v.movesFrom + kMoves : served == held) continue;
            ++m_wrong;
            std::printf("%s: %g served for %g; faults/ms: ...%s\n", ToUtf8(v.read->GetItemID()).c_str(), served, held,
                        m_history.substr(m_history.size() - std::min<std::size_t>(m_history.size(), 120)).c_str());
        }
        m_good += good;
        m_bad += int(asked.size()) - good;
        return good;
    }

    static constexpr int kMoves = 200000;  // more than any value that is written
    const FaultyLine m_line;
    Adapter m_adapter;
    double (*m_decode)(const VARIANT&);
    VARIANT (*m_encode)(double);
    Module m_module;
    std::shared_ptr<COPCComponent> m_component;
    std::string m_history;
    std::size_t m_last = 0;
    std::mt19937 m_random{m_line.seed};
    int m_faults = 0, m_good = 0, m_bad = 0, m_wrong = 0, m_written = 0, m_unwritten = 0, m_lost = 0,
        m_notRecovered = 0;
};

/// Every kind of line at the same time, each in a process of its own. The program's arguments: seconds, seed.
inline int OnEveryLine(int argc, char** argv, std::initializer_list<const char*> protocols,
                       int (*run)(const FaultyLine&, std::chrono::seconds)) {
    const std::chrono::seconds time(argc > 1 ? std::atoi(argv[1]) : 300);
    // Each line gets the next seed and prints it. With 7 as the argument the first line runs with
    // 8, so passing one less than a printed seed gives that seed to the first line.
    unsigned seed = argc > 2 ? unsigned(std::atoi(argv[2])) : std::random_device{}();
    for (const char* protocol : protocols)
        for (const int baudRate : {1200, 38400})
            for (const bool echoes : {false, true}) {
                ++seed;
                // The child leaves with its result, which becomes its exit status through main,
                // and so doesn't fork further.
                if (fork() == 0) return run({protocol, baudRate, echoes, seed}, time);
            }
    int failed = 0;
    // Runs until no child is left. A child that was killed by a signal has a nonzero status too
    // and counts as failed.
    for (int status; wait(&status) > 0;) failed |= status != 0;
    return failed;
}
