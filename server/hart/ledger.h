// Which request a reply belongs to. HART frames have no serial number: all there is to go by is what a reply repeats of
// its request, and that a device answers in the order in which it was asked. No port, clock or thread inside.
#pragma once
#include "server/hart/frame.h"
#include <chrono>
#include <deque>

/// What the replies to a command look like.
struct ReplyMarks {
    struct Field {
        WORD inRequest, inReply, length;
        bool isFloat;  ///< the device may round it
    };
    std::vector<Field> repeated;
    bool confirms = false;  ///< the request writes or acts
};

class CRequestLedger {
public:
    using Time = std::chrono::steady_clock::time_point;
    enum class Owner { Latest, Earlier, Nobody };

    /// The request has gone out; `until`: how long its reply is worth waiting for. `again`: it repeats the latest, and
    /// as long as it `isAwaited` the reply to either will do.
    void Enter(const HartFrameRecord& request, const ReplyMarks&, Time until, bool again = false);
    /// An earlier request's reply shows that others may come as late: they are awaited from `now` on.
    Owner Take(const HartFrameRecord& reply, Time now = {}, bool isAwaited = true);
    /// For when nothing better came: a reply that looked like an earlier request's, but can't be that any more, and
    /// may be the latest one's value rounded.
    std::optional<HartFrameRecord> TakeRounded();

    /// Nothing when no reply that may still come could pass for this request's. Else until when it is worth waiting;
    /// from then on only the reply to another command shows that it won't come.
    std::optional<Time> FindRival(const HartFrameRecord& request, const ReplyMarks&) const;
    BYTE ChooseProbe(const HartFrameRecord& request) const;  ///< that other command; it only reads
    void StopWaiting();                                      ///< the line was lost
    void Forget(const HartFrameRecord& request);  ///< the earlier ones of its kind: their replies are as good

    /// A gateway may hand on a reply even after later ones. True when one that was given up since then could pass for
    /// this request's, and tells of the time before a write, or confirms another.
    bool HasOverdueRival(const HartFrameRecord& request, const ReplyMarks&, Time since) const;
    unsigned CountOverdueReplies() const { return m_overdueReplies; }  ///< that have turned up so far

private:
    struct Entry {
        HartFrameRecord request;
        ReplyMarks marks;
        Time until;
        std::optional<HartFrameRecord> reply = {};
        bool again = false;      ///< the same as the one before
        bool overtaken = false;  ///< a later request was answered
        bool outdated = false;   ///< a write has followed
        bool IsOpen() const { return !reply && !overtaken; }
    };
    void MakeRoom();
    Owner FindOwner(const HartFrameRecord& reply, bool isAwaited);
    bool IsRepeatedByLatest(const Entry&) const;
    Owner Settle(Entry&, const HartFrameRecord& reply);
    bool IsAnEarlierOnes(const HartFrameRecord& reply);
    void TakeOverdue(const HartFrameRecord& reply);

    std::deque<Entry> m_entries;  ///< the last ones, oldest first
    std::optional<HartFrameRecord> m_rounded;
    unsigned m_overdueReplies = 0;
};
