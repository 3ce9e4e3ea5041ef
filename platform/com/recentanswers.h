// Beside the standard's interfaces: so that a slow line isn't asked the same twice for one thing that the user does.
#pragma once
#include "platform/com/com.h"
#include <algorithm>
#include <chrono>
#include <cstdint>
#include <utility>

struct IRecentAnswers : virtual IUnknown {
    static constexpr IID iid{"6E0B7D52-93C4-4B0E-8F5A-2D1C7A94E3B8"};
    /// Answers to requests that were sent after `since`, by the steady clock that all processes share, serve the
    /// group's next read, question or scan, if that follows at once. None outlives a write.
    virtual HRESULT AcceptAnswers(std::int64_t since) { return Call<&IRecentAnswers::AcceptAnswers>(since); }
};

/// While it lives, answers to requests that were sent later serve this thread, too. The innermost counts.
class AnswersSince {
public:
    using Clock = std::chrono::steady_clock;
    explicit AnswersSince(Clock::time_point since = Clock::now()) : m_outer(std::exchange(s_since, since)) {}
    AnswersSince(const AnswersSince&) = delete;
    ~AnswersSince() { s_since = m_outer; }
    static bool IsGiven() { return s_since != Clock::time_point::max(); }
    static Clock::time_point Get() { return std::min(s_since, Clock::now()); }  ///< without one: now

private:
    const Clock::time_point m_outer;
    static inline thread_local Clock::time_point s_since = Clock::time_point::max();
};
