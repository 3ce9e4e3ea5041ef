/*
 * Checks that the transmitter on the line is still the one that was connected. Remember() keeps
 * the facts that identify it. Before reads and writes a group calls one of the Check methods, and
 * Ask() reads the facts again when a loss or, over Modbus, too long a time gives doubt; Compare()
 * judges the answers. Screen() empties reported values that can't be vouched for, and Trust() has
 * them read anew once the doubt is gone. Changes that the program itself makes are noted, so that
 * they aren't taken for another transmitter.
 */
#include "client/device/access/transmitterguard.h"
#include "catalogue/servers.h"
#include "client/device/access/busy.h"
#include "client/device/access/datacallback.h"
#include "client/device/access/groupconnection.h"
#include "client/device/access/identityregisters.h"
#include "client/device/access/servergroup.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/delivery/logfeed.h"
#include "client/device/delivery/messages.h"
#include "platform/base/letters.h"
#include "platform/com/loans.h"
#include <algorithm>

namespace {
/// A Modbus request names no transmitter, and a cable can be moved between two of them without a loss.
constexpr std::chrono::seconds kTrustForWrites{2}, kTrustForValues{15};
constexpr const wchar_t *kHartTag = L"COM1.Universal.C013_ReadTagDescriptorDate.strTag_Pck8",
                        *kHartTagWritten = L"COM1.Universal.C018_WriteTagDescriptorDate.strTag_Pck8";

std::vector<CString> IdentityItems() {
    if (CurrentConnection().IsHart())
        return {L"COM1.Universal.C000_ReadUniqueID.byMfgDevTypeCode", L"COM1.Universal.C000_ReadUniqueID.dwDeviceID",
                kHartTag};
    std::vector<CString> ids;
    for (Register r : kIdentityRegisters) ids.push_back(kRegisterBranch + FromUtf8(r.name));
    return ids;
}

/// A transmitter may keep a tag in capitals, filled up with blanks.
CString TextOf(VARIANT value) {
    // Numbers become decimal text, so that facts of both kinds compare alike. A tag "pump 7  "
    // gives "PUMP 7"; one of blanks only gives an empty text, as npos + 1 is 0.
    WholeNumberFromDouble(value);
    if (value.vt != VT_BSTR) return value.vt == VT_EMPTY ? CString() : std::to_wstring(value.ulVal);
    CString text = value.bstrVal.substr(0, value.bstrVal.find_last_not_of(L' ') + 1);
    std::ranges::transform(text, text.begin(), CapitalLetter);
    return text;
}
bool IsDeviceId(const CString& itemId) {
    return itemId.ends_with(L".dwDeviceID") || itemId.find(L"HartDevID") != itemId.npos;
}
bool IsTag(const CString& itemId) { return itemId == kHartTag || itemId.find(L"_Tag_") != itemId.npos; }
/// A device ID is given once, in the place of 0: no action turns it into another.
bool IsOtherDeviceId(const CString& itemId, const CString& was, const CString& is) {
    return IsDeviceId(itemId) && was != L"0" && is != L"0";
}
bool IsGood(WORD quality) { return (quality & OPC_QUALITY_MASK) == OPC_QUALITY_GOOD; }

struct Current {
    std::mutex lock;
    std::shared_ptr<TransmitterGuard> guard = std::make_shared<TransmitterGuard>();
}& g_current = *new Current;
thread_local auto t_inVain = std::chrono::steady_clock::time_point::min();
std::atomic<std::chrono::milliseconds> g_skipped = std::chrono::milliseconds(0);
}  // namespace

std::shared_ptr<TransmitterGuard> CurrentGuard() {
    std::lock_guard lock(g_current.lock);
    return g_current.guard;
}
// Groups made earlier keep the old guard, whose Ask() sees that it is no longer the current one
// and doesn't question the new connection's transmitter.
void RenewGuard() {
    std::lock_guard lock(g_current.lock);
    g_current.guard = std::make_shared<TransmitterGuard>();
}

void TransmitterGuard::AdvanceClock(std::chrono::milliseconds by) { g_skipped = g_skipped.load() + by; }
TransmitterGuard::Clock::time_point TransmitterGuard::Now() { return Clock::now() + g_skipped.load(); }

void TransmitterGuard::Remember(const std::function<VARIANT(const CString& itemId)>& told) {
    QorGroupLock lock;
    m_facts.clear();
    for (const CString& id : IdentityItems())
        if (const VARIANT value = told(id); value.vt != VT_EMPTY)
            m_facts.push_back({id, TextOf(value)});
        else if (id == kHartTag && !CurrentConnection().GetTag().empty())  // read a moment ago, and the line is slow
            m_facts.push_back({id, TextOf(CurrentConnection().GetTag())});
    m_checkedLosses = m_losses.load();
    m_checked = Now();
    m_isSilent = false;  // it may have been, before it could be connected
}

Loan::Fields TransmitterGuard::GetOwner() const {
    const std::span<const Fact> facts = FactsAtAGlance();
    Loan::Fields owner;
    const auto add = [&](const Fact& fact) { owner.push_back({fact.itemId, VARIANT(fact.value)}); };
    // At a glance there may be just a device ID, which alone doesn't name the transmitter, so the
    // first fact goes with it. When all the facts were chosen, it is among them already.
    if (facts.data() != m_facts.data()) add(m_facts.front());  // each type has device IDs of its own
    std::ranges::for_each(facts, add);
    return owner;
}

// ---- Asking

bool TransmitterGuard::HasDoubt(Clock::duration modbusTrust) const {
    // Over HART time alone gives no doubt. Over Modbus a check 5 seconds old is enough for a
    // value, trusted for 15, but not for a write, trusted for 2.
    return m_isExchanged || HasLoss() || (!CurrentConnection().IsHart() && m_checked.load() < Now() - modbusTrust);
}
TransmitterGuard::Verdict TransmitterGuard::AskAfter(Clock::duration modbusTrust) {
    QorGroupLock lock;
    return HasDoubt(modbusTrust) ? Ask() : Same;
}
TransmitterGuard::Verdict TransmitterGuard::Check() { return AskAfter(kTrustForValues); }
TransmitterGuard::Verdict TransmitterGuard::CheckBeforeWrite() { return AskAfter(kTrustForWrites); }
TransmitterGuard::Verdict TransmitterGuard::CheckInPassing() { return AskAfter(TrustInPassing()); }
std::span<const TransmitterGuard::Fact> TransmitterGuard::FactsAtAGlance() const {
    const auto id =
        std::ranges::find_if(m_facts, [](const Fact& f) { return IsDeviceId(f.itemId) && f.value != L"0"; });
    return id != m_facts.end() ? std::span(id, 1) : std::span(m_facts);
}
/// As short as for writes; on a slow or late line longer, so that asking takes no great share of it.
TransmitterGuard::Clock::duration TransmitterGuard::TrustInPassing() const {
    constexpr int kFast = 9600, kShare = 10;
    // At 9600 baud and above this is 1 and the trust 2 seconds; at 2400 it is 4, for 8 seconds; at
    // 1200 it is 8, and the 16 seconds are cut to 15. An answer that took 0.6 seconds raises the
    // trust to at least 6. The clamp also keeps a rate of 0 from being divided by.
    const int slowness = kFast / std::clamp(CurrentConnection().GetBaudRate(), 1, kFast);
    const Clock::duration trust = std::max<Clock::duration>(kTrustForWrites * slowness, m_answerTime.load() * kShare);
    return std::min<Clock::duration>(trust, kTrustForValues);
}
void TransmitterGuard::CheckAhead() {
    const Clock::duration trust = m_isQuestionOpen ? std::chrono::milliseconds(kAheadMs) : TrustInPassing();
    // Due at half the trust, so that the question is put before a read or write would have to.
    // After a loss nothing is asked here; the next of those does that.
    const auto isDue = [&] { return !HasLoss() && HasDoubt(trust / 2); };
    if (!isDue()) return;  // without waiting for the lock
    QorGroupLock lock;
    if (isDue() && !LineUse::IsAwaited()) Ask();  // who had the lock may have asked, or met a silence
}
bool TransmitterGuard::HasAskedInVain() {
    constexpr std::chrono::milliseconds kMoment{200};
    // A silence takes long to wait out. For 200 milliseconds the same thread gets NoAnswer at
    // once, so that a series of reads doesn't pay for it each time.
    return t_inVain > Now() - kMoment;
}
void TransmitterGuard::NoteNewWay() { t_inVain = Clock::time_point::min(); }
TransmitterGuard::Verdict TransmitterGuard::Ask() {
    if (m_facts.empty()) return Same;
    if (m_isExchanged) return Another;
    if (this != CurrentGuard().get()) return NoAnswer;  // its connection has ended
    if (HasAskedInVain()) return NoAnswer;
    const LineUse check(Need::Check);
    // Taken before the question: a loss that comes during it stays unchecked and makes the next
    // call ask again.
    unsigned losses = m_losses;
    const Clock::time_point begun = Now();  // a slow line's request may outlast the moving of a cable
    bool isSilent = false, isBusy = false;
    const std::span<const Fact> asked = HasLoss() ? m_facts : FactsAtAGlance();
    Answers answers = ReadFacts(asked, isSilent, isBusy);
    // No loss is noted here, as the missing answer may only mean that the check gave way to
    // someone waiting for the line.
    if (!answers[0] && LineUse::IsAwaited()) return NoAnswer;  // it may have been ended
    if (asked.size() < m_facts.size()) {
        if (answers[0] == asked[0].value) {
            m_answerTime = Now() - begun;
            return Trust(begun);
        }
        // Another one, our own change, or an answer that is garbled: a silence lasts longer.
        constexpr std::chrono::seconds kAtOnce{1};
        // No answer after 0.3 seconds counts as garbled, and all the facts are asked for; no
        // answer after 3 seconds is a silence and isn't waited out again.
        if (!isBusy && (answers[0] || Now() - begun < kAtOnce)) answers = ReadFacts(m_facts, isSilent, isBusy);
        answers.resize(m_facts.size());  // to what wasn't asked there is none
    }
    if (isSilent) NoteSilence();
    if (isSilent && CurrentConnection().FindHartDeviceAnew()) {
        // NoteSilence() has noted a loss of its own, which the new answers settle; with the count
        // from before it the doubt would stay.
        losses = m_losses;
        answers = ReadFacts(m_facts, isSilent, isBusy);
    }
    const Verdict verdict = Compare(answers);
    if (verdict == NoAnswer && isBusy) return Busy;
    if (verdict == NoAnswer) {
        NoteLoss();
        t_inVain = Now();
    }
    if (verdict == Another) {
        m_isExchanged = true;
        PostMessage(CurrentConnection().mainFrame, WM_TRANSMITTER_EXCHANGED);
    }
    if (verdict != Same) return verdict;
    m_checkedLosses = losses;
    m_isSilent = false;
    return Trust(begun);
}
TransmitterGuard::Verdict TransmitterGuard::Trust(Clock::time_point since) {
    m_checked = since;
    if (m_hasWithheld.exchange(false)) ServerGroup::RefreshAll();  // the server reports a change once
    return Same;
}
void TransmitterGuard::NoteSilence() {
    if (m_isSilent.exchange(true)) return;
    const LineUse end(Need::GivingUp);  // a read would wait for as long again
    m_hasWithheld = true;
    NoteLoss();
    LogFeed::ReportSilence();
    PostMessage(CurrentConnection().mainFrame, WM_DEVICE_STATUS_READ, QOR_S_NO_RESPONSE);
}
TransmitterGuard::Answers TransmitterGuard::ReadFacts(std::span<const Fact> facts, bool& isSilent, bool& isBusy) {
    Answers answers(facts.size());
    // Unguarded, or the read would ask the guard, which is asking already.
    ServerGroup group(ServerGroup::Unguarded);
    std::vector<OPCITEMDEF> definitions;
    for (const Fact& fact : facts) definitions.push_back({L"", fact.itemId, false, 0});
    std::vector<OPCITEMRESULT> added;
    std::vector<HRESULT> errors;
    bool joined = false;
    if (group.Create(L"IDENTITY", false, 1000, 0, joined) || group.AddItems(definitions, added, errors) ||
        added.size() != answers.size())
        return answers;
    for (std::size_t i = 0; i < answers.size();) {
        // All at once would wait for each silence. The first two come with one HART command.
        const std::size_t first = CurrentConnection().IsHart() ? 2 : 1;
        const std::size_t end = i ? answers.size() : std::min(first, answers.size());
        std::vector<OPCHANDLE> handles;
        for (std::size_t k = i; k < end; ++k) handles.push_back(added[k].hServer);
        std::vector<OPCITEMSTATE> states;
        if (group.Read(handles, states, errors)) break;
        if (!i) isSilent = IsLoss(states[0].wQuality);
        isBusy |= std::ranges::any_of(errors, IsNotYetRead);
        // Read() gives one state for each handle or fails, so `i` arrives at `end`. A value that
        // isn't good leaves its answer empty.
        for (const OPCITEMSTATE& state : states) {
            if (IsGood(state.wQuality)) answers[i] = TextOf(state.vDataValue);
            ++i;
        }
        if (!answers[0]) break;
    }
    return answers;
}
TransmitterGuard::Verdict TransmitterGuard::Compare(const Answers& answers) {
    const auto hasKept = [&](const Fact& f) { return answers[std::size_t(&f - m_facts.data())] == f.value; };
    const bool isSameDevice = std::ranges::any_of(
        m_facts, [&](const Fact& f) { return IsDeviceId(f.itemId) && f.value != L"0" && hasKept(f); });
    for (std::size_t i = 0; i < answers.size(); ++i) {
        const Fact& fact = m_facts[i];
        if (isSameDevice && IsTag(fact.itemId)) continue;  // another master may give it a new one
        if (!answers[i] || *answers[i] == fact.value || std::ranges::count(fact.written, *answers[i])) continue;
        // The first fact may not change even then. Others may differ during an own change or in
        // the first full answer after it, but a device ID can't go from one number to another: 0
        // to 1234 passes, 1234 to 5678 means another transmitter.
        if (!i || !(m_ownChanges || m_adoptsNext) || IsOtherDeviceId(fact.itemId, fact.value, *answers[i]))
            return Another;
    }
    // Comes after the loop, so that a single contradiction counts even when other answers are
    // missing. Only a complete set replaces the facts, which also empties their lists of written
    // values.
    if (std::count(answers.begin(), answers.end(), std::nullopt)) return NoAnswer;
    for (std::size_t i = 0; i < answers.size(); ++i) m_facts[i] = {m_facts[i].itemId, *answers[i]};
    m_adoptsNext = false;
    return Same;
}

void TransmitterGuard::Screen(ServerData& data) {
    if (!HasDoubt(TrustInPassing()) || std::ranges::none_of(data.items, IsGood, &ServerData::Item::quality)) return;
    QorGroupLock lock;
    const Verdict verdict = CheckInPassing();
    if (verdict == Same) return;
    // Makes Trust() refresh the groups once the doubt is gone, since the server wouldn't report
    // these values again until they change.
    m_hasWithheld = true;
    for (ServerData::Item& item : data.items) {
        item.value = {};
        item.quality = m_isSilent || m_isExchanged ? OPC_QUALITY_COMM_FAILURE : OPC_QUALITY_LAST_USABLE;  // busy
        if (verdict == Busy) item.error = BusyAnswer();
    }
}

// ---- What this program changes itself

void TransmitterGuard::NoteWrite(const CString& itemId, const VARIANT& value) {
    QorGroupLock lock;
    // The tag is written through one command and read back through another, under whose item the
    // fact is kept.
    const CString id = itemId == kHartTagWritten ? kHartTag : itemId;
    const auto fact = std::ranges::find(m_facts, id, &Fact::itemId);
    if (fact == m_facts.end() || fact == m_facts.begin()) return;
    // Added beside the old value, which is still accepted if the write fails.
    fact->written.push_back(TextOf(value));
    // Some models show one device ID in both registers.
    if (id.find(L"HartDevID") == id.npos) return;
    for (Fact& twin : m_facts)
        if (twin.itemId.find(L"HartDevID") != id.npos) twin.written.push_back(TextOf(value));
}
// An answer of true must be followed by EndOwnChange(), which takes the count back. A busy
// transmitter doesn't prevent the change.
bool TransmitterGuard::BeginOwnChange() {
    QorGroupLock lock;
    if (const Verdict verdict = CheckBeforeWrite(); verdict != Same && verdict != Busy) return false;
    ++m_ownChanges;
    return true;
}
void TransmitterGuard::EndOwnChange() {
    QorGroupLock lock;
    --m_ownChanges;
    m_adoptsNext = true;
    // Creates the doubt that makes Check() ask for all the facts rather than one device ID.
    // m_adoptsNext must be set by then; if answers are missing, it stays set for the next complete
    // ones.
    NoteLoss();
    Check();
}

// ---- Another transmitter

void TransmitterGuard::NoteLeft(const CString& sentence) {
    QorGroupLock lock;
    // A sentence that is already there isn't added again; the order is that of the first mention.
    if (!std::ranges::count(m_left, sentence)) m_left.push_back(sentence);
}
std::vector<CString> TransmitterGuard::GetLeft() const {
    QorGroupLock lock;
    return m_left;
}
