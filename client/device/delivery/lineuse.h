// Who gives way to whom on the line to the transmitter.
#pragma once
#include "platform/base/message.h"
#include "platform/com/endofreads.h"
#include <atomic>

enum class Need {
    // Reads that give way
    Check,       ///< who the transmitter is
    Upkeep,      ///< what a worker looks after when values have come
    Refresh,     ///< of what a screen shows
    Status,      ///< the status bar's
    LateStatus,  ///< has given way for too long; it is also read between two steps of a refresh

    // Minutes, with an eye on the alarms
    Table,     ///< the status bar looks for nothing else
    Transfer,  ///< the server's scans rest

    // Who goes first, each before those above it
    Screen,    ///< its refresh waits for the worker
    Token,     ///< of somebody who waits for the processing token
    Opening,   ///< a page's first read
    Action,    ///< the user's: the server's scans rest, too
    End,       ///< of the connection: what gives way isn't taken up again
    GivingUp,  ///< what a silent transmitter keeps waiting
    Nobody
};

/// A read ends for the need that stands here, and for all below that one in the list above: after its step, or at once
/// with its request on the line.
// clang-format off
inline constexpr struct {
    Need read, afterStep, atOnce;
} kGivesWay[] = {
    {Need::Check,      Need::GivingUp, Need::GivingUp},
    {Need::Upkeep,     Need::End,      Need::End},
    {Need::Refresh,    Need::Token,    Need::End},
    {Need::Status,     Need::Screen,   Need::Opening},
    {Need::LateStatus, Need::Token,    Need::Opening},
};
// clang-format on

/// Its need counts while it lives, on a thread's stack or in a message. A read's use belongs to its thread, and within
/// another one the rules of both hold.
class LineUse : public Cargo {
public:
    /// Ends the read that gives way to it at once. A status read waits here until nobody goes before it, but not within
    /// a refresh, which has the token. `meanwhile` runs between the read's steps.
    explicit LineUse(Need, void (*meanwhile)() = nullptr);
    LineUse(const LineUse&) = delete;
    ~LineUse() override;
    static void UntilIdle(HWND, Need);  ///< until the window's thread is through with what it is doing

    static bool IsUnderWay(Need);
    static bool GivesWay();     ///< this thread's reads give way to others
    static bool MustGiveWay();  ///< between two steps
    static bool IsAwaited();    ///< the same within a step, where nothing else may be read
    bool HasGivenWay() const { return m_hasGivenWay; }

    static inline void (*pauseScans)(bool) = nullptr;  ///< ServerGroup's

private:
    friend class LineRequest;
    const Need m_need;
    void (*const m_meanwhile)();
    Need m_afterStep = Need::Nobody, m_atOnce = Need::Nobody;
    LineUse* m_outer = nullptr;
    bool m_hasGivenWay = false;
};

/// Around a read that the server has. There is one at a time, or another one within it.
class LineRequest {
public:
    explicit LineRequest(CComPtr<IEndOfReads>);  ///< null: it can't be ended
    LineRequest(const LineRequest&) = delete;
    ~LineRequest();
    /// For another need, which may be over by now. The thread's read has given way then.
    bool IsEnded() const;

private:
    friend class LineUse;
    const CComPtr<IEndOfReads> m_group;
    const Need m_atOnce;
    std::atomic<bool> m_isEnded = false;
    LineRequest* m_outer;
};
