/*
 * Counts, for each need, who wants the line now, and lets reads compare those counts with their
 * own limits. A LineUse raises its count while it lives. A read listed in kGivesWay also becomes
 * its thread's current read and learns between steps whether it must stop; other needs end the
 * request on the line themselves. The counts and the current request are shared by all threads,
 * the current read is not, and nested uses must end in reverse order.
 */
#include "client/device/delivery/lineuse.h"
#include "platform/base/queue.h"
#include "platform/base/sync.h"
#include <algorithm>
#include <array>

namespace {
std::array<std::atomic<int>, std::size_t(Need::Nobody)> g_uses;
thread_local LineUse* t_read = nullptr;
std::mutex g_requestLock;
LineRequest* g_request = nullptr;

// Relies on the order of Need: the given need and all after it count.
bool IsUsedFrom(Need least) {
    return std::any_of(g_uses.begin() + int(least), g_uses.end(), [](const auto& uses) { return uses > 0; });
}
constexpr bool PausesScans(Need need) { return need == Need::Transfer || need == Need::Action; }

struct FreeLine : CSyncObject {
    /// At the end of the connection nobody waits.
    bool TryTake() override { return !IsUsedFrom(Need::Token) || LineUse::IsUnderWay(Need::End); }
    void Count(Need need, int by) {
        const QueueLock lock(QueueMutex());
        g_uses[std::size_t(need)] += by;
        Changed();
    }
} g_freeLine;
}  // namespace

LineUse::LineUse(Need need, void (*meanwhile)()) : m_need(need), m_meanwhile(meanwhile) {
    g_freeLine.Count(need, 1);
    if (const auto rule = std::ranges::find(kGivesWay, need, [](auto& r) { return r.read; });
        rule != std::end(kGivesWay)) {
        m_outer = std::exchange(t_read, this);
        // The stricter limit wins: a Status read within a Refresh stops after its step for Screen,
        // not only for Token.
        m_afterStep = m_outer ? std::min(m_outer->m_afterStep, rule->afterStep) : rule->afterStep;
        m_atOnce = m_outer ? std::min(m_outer->m_atOnce, rule->atOnce) : rule->atOnce;
        if (!m_outer && rule->atOnce < Need::End) g_freeLine.Lock();
        return;
    }
    CComPtr<IEndOfReads> ended;
    {
        const std::lock_guard lock(g_requestLock);
        if (g_request && g_request->m_atOnce <= need) {
            g_request->m_isEnded = true;
            // Keeps the group alive so that EndReads can run after the lock is released.
            ended = g_request->m_group;
        }
    }
    if (ended) ended->EndReads();
    if (PausesScans(need)) pauseScans(true);
}
LineUse::~LineUse() {
    if (t_read == this) t_read = m_outer;
    if (PausesScans(m_need)) pauseScans(false);
    g_freeLine.Count(m_need, -1);
}
void LineUse::UntilIdle(HWND window, Need need) {
    constexpr UINT kNoMessage = 0;  // only its cargo counts
    PostMessage(window, kNoMessage, 0, 0, std::make_unique<LineUse>(need));
}

bool LineUse::IsUnderWay(Need need) { return g_uses[std::size_t(need)] > 0; }
bool LineUse::GivesWay() { return t_read; }
bool LineUse::MustGiveWay() {
    if (t_read && t_read->m_meanwhile) t_read->m_meanwhile();
    return IsAwaited();
}
bool LineUse::IsAwaited() {
    LineUse* const read = t_read;
    if (!read) return false;
    const bool isAwaited = IsUsedFrom(read->m_afterStep);
    // The mark outlasts the need, so a read that was told to stop isn't told to go on when the
    // need is over a moment later.
    if (isAwaited && !IsUnderWay(Need::End)) read->m_hasGivenWay = true;
    return isAwaited || read->m_hasGivenWay;
}

// Without a read on this thread the limit is Nobody, which no need reaches.
LineRequest::LineRequest(CComPtr<IEndOfReads> group)
    : m_group(std::move(group)), m_atOnce(t_read ? t_read->m_atOnce : Need::Nobody) {
    const std::lock_guard lock(g_requestLock);
    m_outer = std::exchange(g_request, this);
}
LineRequest::~LineRequest() {
    const std::lock_guard lock(g_requestLock);
    g_request = m_outer;
}
bool LineRequest::IsEnded() const {
    if (!m_isEnded && !IsUsedFrom(m_atOnce)) return false;
    if (!LineUse::IsUnderWay(Need::End))
        for (LineUse* read = t_read; read; read = read->m_outer) read->m_hasGivenWay = true;
    return true;
}
