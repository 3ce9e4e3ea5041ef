// How long an exchange waits for what.
#pragma once
#include "platform/base/types.h"
#include <chrono>

/// Milliseconds.
struct ExchangeTimes {
    DWORD read, write;  ///< the last attempt waits so long for its answer; a request has so long to go out
    DWORD attempt;      ///< after so long without an answer the request is sent again
    DWORD late;         ///< the slave's longest answer time
    DWORD pause;        ///< RTU: silence after an answer
    int attempts = 5;

    static ExchangeTimes Of(DWORD baudRate, DWORD read, DWORD write);
    /// For a slave that is known to be slow: it has its time before it is asked again, since behind a gateway each
    /// repetition brings one more answer. It counts as silent no later.
    ExchangeTimes AtPace(std::chrono::steady_clock::duration answerTime) const;
};
