/*
 * Judges whether a frame that has just arrived may be an earlier answer delivered again. Add keeps
 * a bounded history, and MayBeCopy searches it from the newest entry back, so entries must be
 * added in the order they came. A frame that matches the last known state of its registers is
 * accepted first; only then do equal bytes or signs of a lagging copy raise suspicion.
 */
#include "server/modbus/recentanswers.h"
#include <algorithm>

namespace {
constexpr std::size_t kRemembered = 256;
constexpr std::chrono::seconds kLatestCopy{30};
}  // namespace

bool CRecentAnswers::Answer::IsOfSame(const Answer& other) const {
    const CBusgateRangeData &a = request, &b = other.request;
    return slave == other.slave && a.write == b.write && a.registerClass == b.registerClass && a.start == b.start;
}

// Both ranges exclude their end: registers 100 to 103 overlap a request that starts at 103, but
// not one at 104.
bool CRecentAnswers::Answer::Overlaps(const Answer& other) const {
    const CBusgateRangeData &a = request, &b = other.request;
    return slave == other.slave && a.registerClass == b.registerClass && a.start < DWORD(b.start) + b.count &&
           b.start < DWORD(a.start) + a.count;
}

void CRecentAnswers::Add(BYTE slave, const CBusgateRangeData& request, const Bytes& frame, Time now) {
    if (m_answers.size() == kRemembered) m_answers.pop_front();
    m_answers.push_back({slave, request, frame, now});
}

bool CRecentAnswers::MayBeCopy(BYTE slave, const CBusgateRangeData& request, const Bytes& frame, Time now,
                               bool isOdd) const {
    const Answer answer{slave, request, frame, now};
    const auto isLike = [&](const Answer& a) { return a.frame == frame && now - a.came < kLatestCopy; };
    return !IsAsBefore(answer) && ((isOdd && std::ranges::any_of(m_answers, isLike)) || MayLag(answer));
}

/// Most values stay as they are until they are written.
bool CRecentAnswers::IsAsBefore(const Answer& answer) const {
    if (answer.request.write) return false;
    // An overlapping write ends the search, so a value read before it can't vouch for the frame
    // any more.
    const auto last = std::find_if(m_answers.rbegin(), m_answers.rend(), [&](const Answer& a) {
        return a.request.write ? a.Overlaps(answer) : a.IsOfSame(answer);
    });
    return last != m_answers.rend() && last->frame == answer.frame;
}

/// While the same is asked again and again, a copy among the answers does no harm. But then the next request may get
/// the last of them.
bool CRecentAnswers::MayLag(const Answer& answer) const {
    if (answer.request.write || m_answers.empty()) return false;
    const Answer& last = m_answers.back();
    // A late copy matters only if it could pass for this answer: same slave, class and length, but
    // other registers.
    if (last.slave != answer.slave || last.request.registerClass != answer.request.registerClass ||
        last.frame.size() != answer.frame.size() || last.IsOfSame(answer))
        return false;
    // Looks for two equal neighbours in the unbroken run of answers to the last request. Frames x,
    // y, y give true; x, y, x or a single answer give false.
    for (auto a = m_answers.rbegin(); a + 1 != m_answers.rend() && (a + 1)->IsOfSame(last); ++a)
        if (a->frame == (a + 1)->frame) return true;
    return false;
}
