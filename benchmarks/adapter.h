// An adapter and its wire between a server and the simulated transmitter: characters take their time, and what real
// ones do wrong can be switched on.
#pragma once
#include "tests/server/core/terminal.h"
#include <algorithm>
#include <atomic>
#include <chrono>
#include <mutex>
#include <optional>
#include <thread>
#include <utility>

class Adapter {
public:
    using Bytes = std::vector<BYTE>;

    Adapter(const std::string& transmitter, int baudRate, bool echoes, std::chrono::milliseconds answerTime)
        : m_character(11'000'000 / baudRate),
          m_answerTime(answerTime),
          m_echoes(echoes),
          m_device(open(transmitter.c_str(), O_RDWR | O_NOCTTY)),
          m_requests([this](std::stop_token stop) { CarryRequests(stop); }),
          m_replies([this](std::stop_token stop) { CarryReplies(stop); }) {}

    /// The next reply comes a second time, after that pause.
    void Repeat(std::chrono::milliseconds pause) {
        std::lock_guard held(m_guard);
        m_pause = pause;
    }
    /// The next reply comes so late, and the others wait behind it.
    void Hold(std::chrono::milliseconds delay) { m_delay = delay; }
    std::atomic<bool> strays = false;  ///< a 00 before each reply, an FF behind it

private:
    void CarryRequests(std::stop_token stop) {
        while (!stop.stop_requested()) {
            if (!m_server.WaitForMore(20)) continue;
            const Bytes request = m_server.Receive(600, 0);
            if (request.empty()) std::this_thread::sleep_for(m_character);  // the port isn't open yet
            Pass(request, m_echoes);
            std::this_thread::sleep_for(m_answerTime);
            [[maybe_unused]] const auto n = write(m_device, request.data(), request.size());
        }
    }
    void CarryReplies(std::stop_token stop) {
        for (pollfd line{m_device, POLLIN, 0}; !stop.stop_requested();) {
            Bytes reply(2000);
            if (poll(&line, 1, 20) <= 0) continue;
            reply.resize(std::size_t(std::max<ssize_t>(0, read(m_device, reply.data(), reply.size()))));
            std::unique_lock held(m_guard);
            const auto pause = std::exchange(m_pause, {});
            held.unlock();
            std::this_thread::sleep_for(m_delay.exchange({}));
            if (strays) Pass({0x00});
            Pass(reply);
            if (strays) Pass({0xFF});
            if (!pause) continue;
            std::this_thread::sleep_for(*pause);
            Pass(reply);
        }
    }
    /// One at a time has the wire.
    void Pass(const Bytes& bytes, bool toServer = true) {
        std::lock_guard held(m_wire);
        auto due = std::chrono::steady_clock::now();
        for (const BYTE& b : bytes) {
            std::this_thread::sleep_until(due += m_character);
            if (toServer) m_server.Send({&b, 1});
        }
    }

    const std::chrono::microseconds m_character;
    const std::chrono::milliseconds m_answerTime;  ///< the transmitter's, one request after the other
    const bool m_echoes;
    const int m_device;
    Terminal m_server{L"COM1"};
    std::mutex m_wire, m_guard;
    std::optional<std::chrono::milliseconds> m_pause;
    std::atomic<std::chrono::milliseconds> m_delay{};
    std::jthread m_requests, m_replies;
};
