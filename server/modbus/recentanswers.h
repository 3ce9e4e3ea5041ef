// The answers that have come lately. A gateway or a radio may hand one on twice, and the second may come when another
// request's is due.
#pragma once
#include "server/modbus/range.h"
#include <chrono>
#include <deque>

class CRecentAnswers {
public:
    using Time = std::chrono::steady_clock::time_point;

    /// What was believed; an empty frame for a write that wasn't confirmed.
    void Add(BYTE slave, const CBusgateRangeData& request, const Bytes& frame, Time now);
    /// The frame that has just come for the request could be an earlier one once more. Different registers often hold
    /// the same: when nothing else is odd about the frame, that doesn't count.
    bool MayBeCopy(BYTE slave, const CBusgateRangeData& request, const Bytes& frame, Time now, bool isOdd) const;

private:
    struct Answer {
        BYTE slave;
        CBusgateRangeData request;
        Bytes frame;
        Time came;
        bool IsOfSame(const Answer& other) const;  ///< the same registers, if the frames are as long
        bool Overlaps(const Answer& other) const;  ///< they share a register
    };
    bool IsAsBefore(const Answer&) const;
    bool MayLag(const Answer&) const;
    std::deque<Answer> m_answers;  ///< oldest first
};
