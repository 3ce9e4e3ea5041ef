// How long an exchange waits for what.
#pragma once
#include "platform/base/types.h"
#include <chrono>

constexpr std::chrono::milliseconds kAdapterDelay{20};  // USB adapters hand on what they have every 16 ms
/// After a longer silence the cable may be in another one, which a write isn't meant for.
constexpr std::chrono::seconds kSameTransmitter{2};

/// Milliseconds.
struct ExchangeTimes {
    DWORD read, write;  ///< an answer may come so long after the last attempt; a request has so long to go out
    DWORD attempt;      ///< after so long without an answer the request is sent again
    DWORD late;         ///< what comes unasked is listened to for so long
    DWORD pause;        ///< silence after an answer
    int attempts = 5;

    static ExchangeTimes Of(DWORD baudRate, DWORD read, DWORD write);
    /// For a request and all that has to come before it. Afterwards nothing is repeated.
    std::chrono::milliseconds Patience() const { return std::chrono::milliseconds(DWORD(attempts) * attempt + read); }
};

/// Some slaves and adapters are deaf for a while after each answer: what comes too soon is heard only when it is
/// repeated. So it is found out how long they must be left alone.
class CModbusRest {
public:
    static constexpr std::chrono::milliseconds kLongest{300};
    std::chrono::milliseconds Get() const { return m_isKept ? m_length : std::chrono::milliseconds(0); }
    /// Of a request that went out so long after the last answer. One that rested longer for another reason says nothing
    /// when it is heard.
    void Note(bool isHeardAtOnce, std::chrono::steady_clock::duration rested);

private:
    std::chrono::milliseconds m_length{25};
    bool m_isKept = false;
    int m_missed = 0;  ///< requests in a row
};
