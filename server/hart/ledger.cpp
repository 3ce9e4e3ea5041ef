/*
 * Decides which request a reply answers. Enter appends each request to m_entries, and that order
 * is what the rest relies on. Take looks among entries of the same kind for the open one that the
 * reply repeats best, and Settle then marks the earlier ones to that device as overtaken. A
 * doubtful reply to the latest request may be kept in m_rounded until TakeRounded, Enter or Forget
 * clears it. FindRival, HasOverdueRival and ChooseProbe only read the entries, to tell whether an
 * old reply could still be mistaken for a new one.
 */
#include "server/hart/ledger.h"
#include <algorithm>
#include <bit>
#include <cmath>
#include <utility>

namespace {
constexpr std::size_t kRemembered = 64;
constexpr BYTE kProbes[] = {0, 1, 2};  // every device has them
// Asked for 3 and told 4, the share is 1/4 and passes; 1 against 4 gives 3/4 and doesn't.
constexpr double kMostRounding = 0.5;  // damping values go in powers of two

using Data = std::span<const BYTE>;

/// The same command between the same master and device.
bool SameKind(const HartFrameRecord& a, const HartFrameRecord& b) {
    return a.command == b.command && a.FromPrimary() == b.FromPrimary() && CompareFrameAddress(a, b);
}

// Highest byte first: 41 20 00 00 is 10.0. The span must have four bytes.
double FloatOf(Data b) { return std::bit_cast<float>(DWORD(b[0]) << 24 | DWORD(b[1]) << 16 | b[2] << 8 | b[3]); }

struct Likeness {
    enum Grade { Unlike, Near, Same } grade = Same;  ///< near: floats differ, or the reply is too short to say
    double distance = 0;                             ///< of the float that is farthest off, as a share of its size
};

Likeness Compare(const HartFrameRecord& request, const ReplyMarks& marks, const HartFrameRecord& reply) {
    Likeness likeness;
    for (const ReplyMarks::Field& f : marks.repeated) {
        // Keeps subspan within the reply. The request isn't checked: its marks must fit it.
        if (std::size_t(f.inReply) + f.length > reply.Data().size()) {
            likeness.grade = Likeness::Near;
            continue;
        }
        const Data asked = request.Data().subspan(f.inRequest, f.length),
                   told = reply.Data().subspan(f.inReply, f.length);
        if (std::ranges::equal(asked, told)) continue;
        if (!f.isFloat) return {Likeness::Unlike};
        const double a = FloatOf(asked), b = FloatOf(told);
        // Equal values are caught first, as 0 and -0 differ in their bytes and would give 0/0.
        // Asked 10 and told 8 gives 2/10 = 0.2; a NaN counts as 1, wholly off.
        const double off = a == b ? 0 : std::abs(a - b) / std::max(std::abs(a), std::abs(b));
        likeness = {Likeness::Near, std::max(likeness.distance, std::isnan(off) ? 1 : off)};
    }
    return likeness;
}

/// Both ask for another variable or index at the same place of the reply.
bool AskApart(const HartFrameRecord& a, const ReplyMarks& ofA, const HartFrameRecord& b, const ReplyMarks& ofB) {
    for (const ReplyMarks::Field& f : ofA.repeated)
        for (const ReplyMarks::Field& g : ofB.repeated)
            if (f.inReply == g.inReply && f.length == g.length && !f.isFloat &&
                !std::ranges::equal(a.Data().subspan(f.inRequest, f.length), b.Data().subspan(g.inRequest, g.length)))
                return true;
    return false;
}
}  // namespace

void CRequestLedger::Enter(const HartFrameRecord& request, const ReplyMarks& marks, Time until, bool again) {
    if (m_entries.size() == kRemembered) MakeRoom();
    // Done before the new entry is added, so a write outdates the earlier requests but not itself.
    for (Entry& e : m_entries) e.outdated |= marks.confirms;
    m_entries.push_back({request, marks, until, {}, again});
    // It was weighed against the request that was the latest until now.
    m_rounded.reset();
}

/// Unanswered requests stay longest: a fast line goes through all entries before a late reply is there.
void CRequestLedger::MakeRoom() {
    const auto unanswered = [](const Entry& e) { return !e.reply; };
    // Of 64 entries, 33 unanswered ones are too many, and the oldest of them goes; with 32 or
    // fewer, the oldest answered one goes. Either way there is one to find, but only because the
    // ledger is full when this is called.
    const bool tooMany = std::size_t(std::ranges::count_if(m_entries, unanswered)) > kRemembered / 2;
    m_entries.erase(std::ranges::find(m_entries, tooMany, unanswered));
}

CRequestLedger::Owner CRequestLedger::Settle(Entry& entry, const HartFrameRecord& reply) {
    entry.reply = reply;
    for (Entry& earlier : m_entries) {
        if (&earlier == &entry) break;
        // Whatever their command: the device answers in order, so its earlier requests have had
        // their chance.
        if (CompareFrameAddress(earlier.request, reply)) earlier.overtaken = true;
    }
    return &entry == &m_entries.back() ? Owner::Latest : Owner::Earlier;
}

CRequestLedger::Owner CRequestLedger::Take(const HartFrameRecord& reply, Time now, bool isAwaited) {
    const Owner owner = FindOwner(reply, isAwaited);
    if (owner == Owner::Earlier)
        for (Entry& e : m_entries)
            if (!e.reply) e.until = std::max(e.until, now);
    return owner;
}

// True for the latest itself and back along an unbroken run of repeats. After A, B, B again, B
// again it holds for all three Bs, but not for A.
bool CRequestLedger::IsRepeatedByLatest(const Entry& entry) const {
    for (auto e = m_entries.rbegin(); e != m_entries.rend(); ++e) {
        if (&*e == &entry) return true;
        if (!e->again) break;
    }
    return false;
}

CRequestLedger::Owner CRequestLedger::FindOwner(const HartFrameRecord& reply, bool isAwaited) {
    Entry* best = nullptr;  // of equals the oldest
    Likeness::Grade grade = Likeness::Unlike;
    bool known = false;
    for (Entry& e : m_entries) {
        if (!SameKind(e.request, reply)) continue;
        known = true;
        const auto own = Compare(e.request, e.marks, reply).grade;
        // Only a better grade replaces the first open entry, so ties go to the oldest. Even an
        // unlike entry is taken when there is no better one.
        if (e.IsOpen() && (!best || own > grade)) best = &e, grade = own;
    }
    if (!best) {
        TakeOverdue(reply);
        return known ? Owner::Earlier : Owner::Nobody;
    }
    // Either copy's reply will do, so the latest gets it and the caller needn't wait on.
    if (isAwaited && IsRepeatedByLatest(*best)) best = &m_entries.back();
    if (best == &m_entries.back() && grade != Likeness::Same && IsAnEarlierOnes(reply)) return Owner::Earlier;
    return Settle(*best, reply);
}

/// Of a reply that no open request is left for.
void CRequestLedger::TakeOverdue(const HartFrameRecord& reply) {
    // With no entry of this kind open, an unanswered one has been overtaken.
    const auto late = std::ranges::find_if(m_entries, [&](const Entry& e) {
        return !e.reply && SameKind(e.request, reply) && Compare(e.request, e.marks, reply).grade != Likeness::Unlike;
    });
    if (late == m_entries.end()) return;
    late->reply = reply;
    ++m_overdueReplies;
}

/// Of a reply that doesn't quite repeat the latest request.
bool CRequestLedger::IsAnEarlierOnes(const HartFrameRecord& reply) {
    if (reply.Data().empty()) return false;
    const Entry& latest = m_entries.back();
    const Likeness ours = Compare(latest.request, latest.marks, reply);
    bool claimed = false, mayBeRounded = ours.grade == Likeness::Near && ours.distance <= kMostRounding;
    for (Entry& e : m_entries) {
        // Skips the latest itself too, and repeats of it, which can't be told from it.
        if (!SameKind(e.request, reply) || std::ranges::equal(e.request.Data(), latest.request.Data())) continue;
        const Likeness theirs = Compare(e.request, e.marks, reply);
        const bool hasItsReply = e.reply && !e.reply->Data().empty();
        // The same reply once more, as one may be delivered twice.
        const bool doubled =
            hasItsReply && e.reply->status[0] == reply.status[0] && std::ranges::equal(e.reply->Data(), reply.Data());
        const bool closer =
            theirs.grade > ours.grade || (theirs.grade == ours.grade && theirs.distance < ours.distance);
        // An entry that has its reply with data can claim another only if the reply doesn't fit
        // the latest at all. With 12 asked and overtaken, then 10 asked, a reply of 12 is 2/12 off
        // the latest but exact for the earlier, which claims it.
        if (!doubled && !(closer && (!hasItsReply || ours.grade == Likeness::Unlike))) continue;
        claimed = true;
        // An exact match for an unanswered request, or a claimant not yet overtaken, is too strong
        // to pass the reply off as rounded.
        if (!e.overtaken || (!hasItsReply && theirs.grade == Likeness::Same)) mayBeRounded = false;
        if (!hasItsReply) e.reply = reply;
    }
    if (claimed && mayBeRounded) m_rounded = reply;
    return claimed;
}

std::optional<HartFrameRecord> CRequestLedger::TakeRounded() {
    // Enter and Forget clear m_rounded, so the last entry is still the one it was compared with.
    if (m_rounded) Settle(m_entries.back(), *m_rounded);
    return std::exchange(m_rounded, std::nullopt);
}

std::optional<CRequestLedger::Time> CRequestLedger::FindRival(const HartFrameRecord& request,
                                                              const ReplyMarks& marks) const {
    std::optional<Time> until;
    for (const Entry& e : m_entries) {
        if (e.overtaken || !SameKind(e.request, request)) continue;
        if (e.IsOpen()) {  // a write's reply may come without data, or rounded
            // A read of another variable is no rival, since its reply shows which one it is for.
            // The last open rival sets the time.
            if (marks.confirms || !AskApart(e.request, e.marks, request, marks)) until = e.until;
        } else if (const BYTE code = e.reply->status[0]; marks.confirms && !until && (code == 0 || code == kBusy)) {
            // It may come twice.
            if (e.reply->Data().empty() || Compare(request, marks, *e.reply).grade == Likeness::Same) until = Time();
        }
    }
    return until;
}

bool CRequestLedger::HasOverdueRival(const HartFrameRecord& request, const ReplyMarks& marks, Time since) const {
    return std::ranges::any_of(m_entries, [&](const Entry& e) {
        // Requests given up by `since` no longer count, nor do those that StopWaiting set to zero.
        return !e.reply && (e.outdated || marks.confirms) && e.until > since && SameKind(e.request, request) &&
               !AskApart(e.request, e.marks, request, marks);
    });
}

BYTE CRequestLedger::ChooseProbe(const HartFrameRecord& request) const {
    std::vector<BYTE> open, openBefore;  // a reply to these may be older than the rival's
    for (const Entry& e : m_entries) {
        if (SameKind(e.request, request)) openBefore = open;
        if (e.IsOpen() && CompareFrameAddress(e.request, request)) open.push_back(e.request.command);
    }
    // The request's own command costs 64, more than the others can reach. If command 1 is to be
    // sent and a command 0 was open before its rival, the costs are 1, 64 and 0, so 2 is chosen.
    const auto cost = [&](BYTE c) { return c == request.command ? kRemembered : std::ranges::count(openBefore, c); };
    return *std::ranges::min_element(kProbes, {}, cost);
}

void CRequestLedger::StopWaiting() {
    for (Entry& e : m_entries) e.until = {};
}

void CRequestLedger::Forget(const HartFrameRecord& request) {
    std::erase_if(m_entries, [&](const Entry& e) { return SameKind(e.request, request); });
    // The last entry may be gone, and TakeRounded would settle the wrong one.
    m_rounded.reset();
}
