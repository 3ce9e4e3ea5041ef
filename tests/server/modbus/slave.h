// A Modbus slave at the far end of a line, with registers that tell their own numbers and faults on demand.
#pragma once
#include "server/modbus/frame.h"
#include "tests/server/core/terminal.h"
#include <atomic>
#include <deque>
#include <functional>
#include <mutex>
#include <set>
#include <thread>

class Slave {
public:
    explicit Slave(CString port, ModbusMode mode = ModbusMode::Rtu)
        : m_mode(mode), m_line(std::move(port)), m_thread([this] { Serve(); }) {}
    ~Slave() { Stop(); }
    void Stop() {  ///< before what its faults use has gone
        m_stop = true;
        if (m_thread.joinable()) m_thread.join();
    }

    /// Takes the place of the answer to the next request, and so on. Gets the right answer's frame.
    using Fault = std::function<void(Terminal&, Bytes)>;
    void Next(std::vector<Fault> faults) {
        std::lock_guard held(m_guard);
        m_faults.assign(faults.begin(), faults.end());
    }
    std::vector<Bytes> Queries() const {
        std::lock_guard held(m_guard);
        return m_queries;
    }
    /// Registers that it refuses, and all from 9001 on.
    void Lacks(std::set<unsigned> registers) {
        std::lock_guard held(m_guard);
        m_missing = std::move(registers);
    }

    void Say(const Bytes& frame) { m_line.Send(frame); }  ///< without being asked

    std::atomic<bool> echoes = false;        ///< as some adapters do
    std::atomic<int> delay = 0;              ///< ms before each answer
    std::atomic<int> deaf = 0;               ///< ms after each answer, in which it hears nothing
    std::atomic<int> shortestPause = 10000;  ///< ms between an answer and the next request, so far

    static void Silence(Terminal&, Bytes) {}
    static void Answer(Terminal& line, Bytes frame) { line.Send(frame); }
    /// Answers when the request comes again.
    static void WhenRepeated(Terminal& line, Bytes frame) {
        line.WaitForMore();
        line.Send(frame);
    }
    /// Answers nothing at all until Release.
    Fault Stuck() {
        return [this](Terminal& line, Bytes frame) {
            m_released.Lock();
            line.Send(frame);
        };
    }
    void Release() { m_released.Unlock(); }
    static Fault Changed(std::size_t at) {
        return [at](Terminal& line, Bytes frame) {
            frame[at] ^= 0x10;
            line.Send(frame);
        };
    }
    static Fault Between(Bytes before, Bytes after) {
        return [=](Terminal& line, Bytes frame) {
            frame.insert(frame.begin(), before.begin(), before.end());
            frame.insert(frame.end(), after.begin(), after.end());
            line.Send(frame);
        };
    }
    static void Cut(Terminal& line, Bytes frame) { line.Send(std::span(frame).first(frame.size() / 2)); }
    static void Noise(Terminal& line, Bytes frame) {
        line.Send(Bytes{1, 3, 2, 0, 0, 0, 0});  // looks like an answer, but for its check sum
        line.Send(frame);
    }

private:
    Bytes Reply(const Bytes& query) {
        std::lock_guard held(m_guard);
        const unsigned start = query[2] << 8 | query[3], count = query[4] << 8 | query[5];
        Bytes reply(query.begin(), query.begin() + 2);
        if (query[1] > 4) return {query.begin(), query.begin() + 6};
        if (const auto missing = m_missing.upper_bound(start);
            start >= 9000 || missing != m_missing.upper_bound(start + count))
            return {query[0], BYTE(query[1] | 0x80), 2};
        reply.push_back(BYTE(query[1] <= 2 ? (count + 7) / 8 : 2 * count));
        for (unsigned i = 0; i < reply[2]; ++i) {
            const unsigned reg = start + 1 + (query[1] <= 2 ? i : i / 2);
            reply.push_back(BYTE(query[1] <= 2 || i % 2 ? reg : reg >> 8));
        }
        return reply;
    }
    void Serve() {
        using namespace std::chrono;
        Bytes frame, query;
        auto answered = steady_clock::now() - minutes(1), begun = answered;
        while (!m_stop) {
            const Bytes more = m_line.Receive(1, 20);
            if (more.empty()) frame.clear();
            if (frame.empty()) begun = steady_clock::now();
            frame.insert(frame.end(), more.begin(), more.end());
            if (frame.size() < 8 || !DecodeFrame(frame, m_mode, query)) continue;
            if (echoes) m_line.Send(frame);
            frame.clear();
            const auto pause = int(duration_cast<milliseconds>(begun - answered).count());
            shortestPause = std::min(int(shortestPause), pause);
            if (pause < deaf) continue;
            Fault answer = Answer;
            {
                std::lock_guard held(m_guard);
                m_queries.push_back(query);
                if (!m_faults.empty()) {
                    answer = m_faults.front();
                    m_faults.pop_front();
                }
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(delay));
            answered = steady_clock::now();  // a busy machine may interrupt it right after the answer
            answer(m_line, EncodeFrame(Reply(query), m_mode));
        }
    }
    const ModbusMode m_mode;
    Terminal m_line;
    mutable std::mutex m_guard;
    std::deque<Fault> m_faults;
    std::vector<Bytes> m_queries;
    std::set<unsigned> m_missing;
    CSemaphore m_released{0};
    std::atomic<bool> m_stop = false;
    std::thread m_thread;
};
