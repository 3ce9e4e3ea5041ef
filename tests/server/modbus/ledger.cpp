/*
 * Checks that CModbusLedger assigns what is heard on a serial line to the right request. Requests
 * are entered before they go out, whatever arrives is passed to End, and MayGo says whether a
 * query may go now or a fence, a harmless read, must be answered first. One test runs this against
 * Line, a simulated line with its own clock that numbers the requests, so that a wrong assignment
 * can be counted. The others play short sequences by hand, mostly about echoes, since the answer
 * to a single write may equal its request.
 */
#include "server/modbus/ledger.h"
#include "server/modbus/range.h"
#include <gtest/gtest.h>
#include <map>
#include <random>

using namespace std::chrono_literals;

namespace {
using enum RegisterClass;
using Owner = CModbusLedger::Owner;
using Time = CModbusLedger::Time;

Bytes Read(RegisterClass table, WORD start, BYTE slave = 1) {
    CBusgateRangeQuery query({false, table, start, 1});
    query.PackRead(slave);
    return query.Pdu();
}
Bytes Write(RegisterClass table, WORD start, WORD count) {
    CBusgateRangeQuery query({true, table, start, count});
    query.PackWrite(1);
    return query.Pdu();
}
// Reads are taken to ask for one register or bit, hence the fixed byte counts. A write is
// confirmed by its first six bytes, so a request of just six is indistinguishable from its answer.
Bytes AnswerTo(const Bytes& request, BYTE value) {
    if (request[1] > ModbusFunction::ReadInputRegisters) return {request.begin(), request.begin() + 6};
    if (request[1] <= ModbusFunction::ReadDiscreteInputs) return {request[0], request[1], 1, value};
    return {request[0], request[1], 2, 0, value};
}

/// A slave that loses and delays requests at will, an adapter that may echo, and another master.
class Line {
public:
    Line(unsigned seed, bool echoes) : m_random(seed), m_echoes(echoes) {}
    struct Words {
        Bytes pdu;
        int request;  ///< that it answers; 0: none of ours
    };
    bool Chance(unsigned oneIn) { return m_random() % oneIn == 0; }
    unsigned Any(unsigned below) { return m_random() % below; }

    int Send(const Bytes& request) {
        const int number = ++m_sent;
        // An echo carries 0, so the test counts it as wrong if the ledger takes it for the answer.
        if (m_echoes) m_words.insert({now, {request, 0}});
        if (Chance(30)) {  // the other master, whose own request may be heard as noise
            // Without echoes the same request would pass for one, until it is known that there are none.
            const bool isSame = m_echoes && request[1] == ModbusFunction::ReadHoldingRegisters && Any(2);
            const Bytes others = isSame ? request : Read(Any(2) ? HoldingRegister : InputRegister, 99);
            const Time asked = std::max(now + 1ms, m_isFree);
            m_words.insert({asked, {Any(2) ? others : Bytes(), 0}});
            // If the other master asked the very same, its answer is as good as the slave's own
            // and carries our number.
            m_words.insert({m_isFree = asked + 20ms, {AnswerTo(others, 99), isSame ? number : 0}});
            m_othersExchange = {asked, m_isFree};
        }
        // Usually 1 to 50 ms, but one time in 20 up to 5 s. That is beyond the 400 ms an attempt
        // waits, so such answers turn up during later requests.
        const Time answered = std::max(m_isFree, now) + 1ms + 1ms * (Chance(20) ? Any(5000) : Any(50));
        // The request is lost, though its echo and the other master's words are already under way.
        if (Chance(10) || now < m_powerOn) return number;
        // This exception comes ahead of the slave's answer and doesn't replace it, so it carries 0
        // as well.
        if (Chance(50)) m_words.insert({now + 1ms, {{request[0], BYTE(request[1] | kExceptionBit), 11}, 0}});
        const Bytes refusal{request[0], BYTE(request[1] | kExceptionBit), 2};
        // Later answers queue behind this one, so a long delay holds them back too.
        m_words.insert({m_isFree = answered, {Chance(10) ? refusal : AnswerTo(request, 1), number}});
        return number;
    }
    /// Nothing when all is silent until then.
    std::optional<Words> Hear(Time until) {
        if (m_words.empty() || m_words.begin()->first > until) {
            now = std::max(now, until);
            return {};
        }
        const auto first = m_words.extract(m_words.begin());
        // Words that fell due during a pause are heard now; the clock doesn't go back.
        now = std::max(now, first.key());
        return first.mapped();
    }
    void PowerOff(std::chrono::seconds time) { m_powerOn = now + time; }
    bool IsLeftToTheOther() const { return now >= m_othersExchange.first && now < m_othersExchange.second; }
    Time now{1h};

private:
    std::mt19937 m_random;
    const bool m_echoes;
    int m_sent = 0;
    Time m_isFree, m_powerOn;
    std::pair<Time, Time> m_othersExchange;
    std::multimap<Time, Words> m_words;
};
}  // namespace

/// As an exchange does it, but for the clock. --gtest_shuffle --gtest_repeat=100 makes millions of requests.
TEST(ModbusLedger, NoAnswerIsTakenForAnothers) {
    // Gives each test seed its own 100 line seeds: 7 leads to 700 up to 799.
    const unsigned seed = 100 * unsigned(testing::UnitTest::GetInstance()->random_seed());
    int good = 0, wrong = 0, all = 0;
    for (unsigned i = 0; i < 100; ++i) {
        Line line(seed + i, i % 2);
        CModbusLedger ledger;
        Bytes lastSent;
        int firstAlike = 0;  // since then nothing else was sent
        const auto exchange = [&](const Bytes& query) {
            int first = 0;
            for (int attempt = 0; attempt < 3; ++attempt) {
                // On a disturbed line, or during the other master's exchange, 50 ms must pass in
                // silence before sending. Otherwise only what is already due is heard.
                const auto silence = [&] { return ledger.IsDisturbed() || line.IsLeftToTheOther() ? 50ms : 0ms; };
                while (const auto words = line.Hear(line.now + silence())) ledger.End(words->pdu, line.now);
                ledger.Enter(query, line.now);
                const int number = line.Send(query);
                if (!first) first = number;
                if (lastSent != query) firstAlike = number;
                lastSent = query;
                const Time until = line.now + 400ms;
                while (const auto words = line.Hear(until)) {
                    if (ledger.End(words->pdu, line.now) == Owner::Latest) {
                        // A write must be answered by one of its own attempts, as an older equal
                        // write was another order. A read may get the answer to any request of the
                        // unbroken row of equal ones: if 5, 6 and 7 are alike, 5 may answer 7. The
                        // number 0 is wrong in both cases.
                        wrong += words->request < (IsWrite(query) ? first : firstAlike);
                        return true;
                    }
                    if (ledger.IsDisturbed()) break;
                }
            }
            return false;
        };
        for (int left = 1000; left > 0; --left, ++all) {
            const WORD start = WORD(1 + line.Any(3));
            const Bytes queries[] = {Read(HoldingRegister, start),
                                     Read(HoldingRegister, start),
                                     Read(InputRegister, start),
                                     Read(Coil, start),
                                     Write(HoldingRegister, start, 2),
                                     Write(HoldingRegister, start, 1),
                                     Write(Coil, start, 1)};
            const Bytes& query = queries[line.Any(std::size(queries))];
            // Fences go out until MayGo agrees, then the query itself. If either stays unanswered
            // the query is given up, and answered fences don't count as good.
            for (bool isFence = true; isFence;) {
                isFence = !ledger.MayGo(query, line.now);
                if (!exchange(isFence ? ledger.MakeFence(1) : query)) break;
                good += !isFence;
            }
            if (line.Chance(3)) line.now += 1ms * line.Any(1000);
            if (line.Chance(100)) line.PowerOff(5s);
            // The ledger starts afresh while answers to older requests are still on their way.
            if (line.Chance(100)) ledger.OnLineOpened();
        }
    }
    EXPECT_EQ(wrong, 0);
    // Without this a ledger that accepted nothing would pass.
    EXPECT_GT(good, 84000) << "of 100,000: a tenth of all is lost, and the power is off now and then";
}

TEST(ModbusLedger, OnlyTheReadThatWasAskedLastGoesOutAgainWithoutAFence) {
    CModbusLedger ledger;
    const Time now{1h};
    ledger.Enter(Read(HoldingRegister, 1), now);
    EXPECT_TRUE(ledger.MayGo(Read(HoldingRegister, 1), now));
    // The answer to a read doesn't name the register, so a late one for register 1 would pass for
    // register 2.
    EXPECT_FALSE(ledger.MayGo(Read(HoldingRegister, 2), now));
    EXPECT_TRUE(ledger.MayGo(Read(HoldingRegister, 2, 2), now)) << "another slave";
    EXPECT_TRUE(ledger.MayGo(Read(Coil, 1), now));
    ledger.Enter(Read(Coil, 1), now);
    EXPECT_FALSE(ledger.MayGo(Read(HoldingRegister, 1), now));
}

TEST(ModbusLedger, AnAnswerThatNobodyTookForAMinuteMakesNobodyWait) {
    CModbusLedger ledger;
    const Time now{1h};
    ledger.Enter(Read(HoldingRegister, 1), now);
    ledger.End(AnswerTo(ledger.GetLatest(), 1), now + 60s);
    ledger.Enter(Read(HoldingRegister, 1), now + 60s);
    // The minute mustn't be learnt as this slave's delay; 3 s are allowed from the new request on.
    EXPECT_LE(ledger.GetAnswerBy(1), now + 63s);
}

TEST(ModbusLedger, AnEchoIsNoAnswerThoughTheOneBeforeWasLost) {
    CModbusLedger ledger;
    const Time now{1h};
    const Bytes read = Read(HoldingRegister, 1), write = Write(HoldingRegister, 1, 1);
    ledger.Enter(read, now);
    ledger.End(read, now);
    ledger.End(AnswerTo(read, 1), now);
    ASSERT_TRUE(ledger.MayGo(write, now));
    ledger.Enter(write, now);  // while the line's power is off
    ledger.Enter(write, now + 1s);
    // The read has shown that the adapter echoes, so these bytes must not pass for the answer to
    // the first write.
    EXPECT_EQ(ledger.End(write, now + 1s), Owner::Echo);
}

TEST(ModbusLedger, AnAnswerThatComesTwiceTeachesNoEcho) {
    CModbusLedger ledger;
    const Time now{1h};
    const Bytes read = Read(HoldingRegister, 1), write = Write(HoldingRegister, 1, 1);
    ledger.Enter(read, now);
    ledger.End(AnswerTo(read, 1), now);
    // The answer to each write comes twice, the first one's copy just before the second write is
    // entered. Two equal words are also what an echo and an answer would look like.
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(ledger.MayGo(write, now));
        if (i) ledger.End(write, now);  // the second one comes just now
        ledger.Enter(write, now);
        ledger.End(write, now);
    }
    ledger.End(write, now);
    EXPECT_FALSE(ledger.MayGo(write, now)) << "a read must tell";
}

TEST(ModbusLedger, FindsOutWhetherTheAdapterEchoes) {
    CModbusLedger ledger;
    const Time now{1h};
    const Bytes write = Write(HoldingRegister, 1, 1), read = Read(HoldingRegister, 1);
    const Bytes answer = AnswerTo(read, 1);
    const auto hear = [&](const Bytes& query, const std::vector<Bytes>& words) {
        ledger.Enter(query, now);
        Owner owner = Owner::Nobody;
        for (const Bytes& pdu : words) owner = ledger.End(pdu, now);
        return owner;
    };
    EXPECT_FALSE(ledger.MayGo(write, now)) << "nobody knows yet";
    EXPECT_EQ(hear(read, {read, answer}), Owner::Latest);
    EXPECT_EQ(hear(read, {answer}), Owner::Latest) << "one echo was lost";
    EXPECT_TRUE(ledger.MayGo(write, now));
    // Only one word came, either the echo with the answer lost or the answer without an echo.
    EXPECT_EQ(hear(write, {write}), Owner::Echo);

    EXPECT_FALSE(ledger.MayGo(write, now)) << "or there are no echoes any more";
    // A read's answer differs from its request, so hearing it alone shows that the echoes have
    // stopped. The same write is then confirmed by the same bytes.
    EXPECT_EQ(hear(ledger.MakeFence(1), {{1, 4, 2, 0, 1}}), Owner::Latest);
    EXPECT_TRUE(ledger.MayGo(write, now));
    EXPECT_EQ(hear(write, {write}), Owner::Latest);

    EXPECT_EQ(hear(read, {read, answer}), Owner::Nobody) << "another master, or echoes again";
    EXPECT_EQ(hear(read, {read, answer}), Owner::Latest);

    ledger.OnLineOpened();
    ledger.Enter(read, now);
    EXPECT_EQ(hear(read, {answer}), Owner::Latest);
    EXPECT_FALSE(ledger.MayGo(write, now)) << "it may be the first one's, and the second one's echo is to come";
}
