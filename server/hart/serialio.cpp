#include "server/hart/serialio.h"
#include "catalogue/hartstops.h"
#include "server/core/settings.h"
#include <pthread.h>
#include <utility>

using std::chrono::milliseconds;
using Clock = std::chrono::steady_clock;

namespace {
constexpr milliseconds kUnansweredPause{610};
constexpr milliseconds kBeginsWithin{305};          // a device's answer
constexpr int kMostAround = 30;                     // characters of a frame around its data
constexpr std::chrono::seconds kMostPatience{10};   // with others on the line, and with repeating
constexpr int kRepeats = 2, kRepeatsToPresent = 4;  // noise may well take three in a row
constexpr std::chrono::seconds kLately{10};         // who has answered is still there
constexpr std::size_t kShortestFrame = 7;
constexpr int kOverdue = 4;  // so many reply times after it was given up a reply may still turn up

/// Some modems and converters hand back what they send.
bool IsEcho(const HartFrameRecord& frame, const HartFrameRecord& request) {
    return frame.GetType() == HartFrameRecord::Request && frame.address == request.address &&
           frame.command == request.command;
}
}  // namespace

CLoopgateSerialIO::CLoopgateSerialIO() : m_converterTogglesRTS(::GetConverterTogglesRTS()) {}
CLoopgateSerialIO::~CLoopgateSerialIO() { CLoopgateSerialIO::Close(); }

HRESULT CLoopgateSerialIO::Connect(const COPCSerialPort& node, const CString& portName) {
    {
        std::lock_guard held(m_link);
        m_node = static_cast<const CLoopgatePort*>(&node);
        m_master.ForgetOtherMaster();
        m_unansweredSince = Clock::time_point();
    }
    const HRESULT hr = CSerialPort::Connect(node, portName);
    try {
        if (!m_stateThread.joinable()) m_stateThread = std::thread([this] { StateThreadProc(); });
    } catch (const std::system_error&) {
        CSerialPort::Close();
        return E_FAIL;
    }
    return hr;
}

HRESULT CLoopgateSerialIO::Close() {
    if (m_stateThread.joinable()) {
        {
            std::lock_guard held(m_link);
            m_stop = true;
            OnLineLost();
            GoTo(Step::None);
        }
        Wake();
        m_stateThread.join();
        m_stop = m_lineLost = false;
    }
    return CSerialPort::Close();
}

/// A modem's line may lose two or three in a row.
bool CLoopgateSerialIO::IsSilent(Clock::time_point now) const {
    constexpr std::chrono::seconds kSlowest{3};
    constexpr int kLongExchange = 100;  // characters
    const Clock::time_point since = m_unansweredSince;
    const std::chrono::duration<double> onLine(kLongExchange * CharacterTime());
    return since != Clock::time_point() && now > since + kSlowest + onLine;
}

HRESULT CLoopgateSerialIO::SendRequest(std::span<const BYTE> request, WORD expected, const ReplyMarks& marks,
                                       bool again) {
    const auto record = ParseFrame(request);
    if (!record || FAILED(Reopen())) return E_FAIL;
    std::unique_lock held(m_link);
    if (DirectMode()) {  // the one before may have been given up
        const auto latest = m_replyDue;
        m_changed.wait_until(held, latest, [&] { return m_replyDue == Clock::time_point() || IsEnded(); });
        if (IsEnded()) return E_FAIL;
    }
    m_request.assign(request.begin(), request.end());
    m_requestRecord = *record;
    m_expectedResponseLength = expected;
    m_marks = marks;
    m_isRepeated = again;
    m_lineLost = false;
    GoTo(Step::Pending);
    if (DirectMode()) {
        if (!Transmit()) {
            GoTo(Step::None);
            return E_FAIL;
        }
    } else if (m_master.IsIdle()) {
        m_master.Start();
    }
    Wake();  // the thread's timer has changed
    return S_OK;
}

/// A harmless other command: with its reply the earlier ones are over.
Bytes CLoopgateSerialIO::ProbeFor(const HartFrameRecord& request, std::size_t preambles) const {
    const auto address = std::span(request.address).first(request.AddressLength());
    return BuildRequest(preambles, address, m_ledger.ChooseProbe(request), {});
}

/// Lets the replies run out that could pass for this request's, and sends a probe if they don't come. S_FALSE when the
/// doubt remains.
HRESULT CLoopgateSerialIO::CatchUp(const HartFrameRecord& request, std::size_t preambles, const ReplyMarks& marks) {
    std::unique_lock held(m_link);
    const auto rival = [&] { return m_ledger.FindRival(request, marks); };
    for (auto until = rival(); until && Clock::now() < *until && !IsEnded(); until = rival())
        m_changed.wait_until(held, *until);
    if (!rival()) return S_OK;
    if (IsEnded()) return S_FALSE;
    HartFrameRecord ignored;
    if (FAILED(Ask(held, ProbeFor(request, preambles), 0, ignored))) return E_FAIL;
    return rival() ? S_FALSE : S_OK;
}

HRESULT CLoopgateSerialIO::Exchange(std::span<const BYTE> request, WORD expected, HartFrameRecord& reply,
                                    const ReplyMarks& marks) {
    const auto record = ParseFrame(request);
    if (!record) return E_FAIL;
    const std::size_t preambles = request.size() - record->Length();
    if (const HRESULT hr = CatchUp(*record, preambles, marks); hr != S_OK) return hr;
    std::unique_lock held(m_link);
    const bool overdue = m_ledger.HasOverdueRival(*record, marks, Clock::now() - kOverdue * milliseconds(replyTime));
    const unsigned turnedUp = m_ledger.CountOverdueReplies();
    if (const HRESULT hr = Ask(held, request, expected, reply, marks); hr != S_OK || !overdue) return hr;
    // It may answer an earlier write, and this one have been carried out. A stop may go out again.
    if (marks.confirms && reply.status[0] == kBusy && !StopsSomething(record->command, record->Data())) return S_FALSE;

    // If it was the overdue reply, the true one comes before a probe's.
    HartFrameRecord ignored;
    if (const HRESULT hr = Ask(held, ProbeFor(*record, preambles), 0, ignored); hr != S_OK) return hr;
    if (m_ledger.CountOverdueReplies() == turnedUp) return S_OK;
    held.unlock();
    return marks.confirms ? S_FALSE : Exchange(request, expected, reply, marks);
}

HRESULT CLoopgateSerialIO::Ask(std::unique_lock<std::mutex>& held, std::span<const BYTE> request, WORD expected,
                               HartFrameRecord& reply, const ReplyMarks& marks) {
    const auto patience = Clock::now() + kMostPatience;
    const Clock::time_point unansweredSince = m_unansweredSince;
    const bool isThere = Clock::now() - m_answered < kLately && CompareFrameAddress(m_reply, *ParseFrame(request));
    const int repeats = isThere && !DirectMode() ? kRepeatsToPresent : kRepeats;
    HRESULT hr = AskOnce(held, request, expected, reply, marks, false);
    for (int i = 0; i < repeats && IsWorthRepeating(hr, reply, isThere) && Clock::now() < patience && !IsEnded(); ++i)
        hr = AskOnce(held, request, expected, reply, marks, true);
    if (hr == S_FALSE && !marks.confirms && !IsEnded()) m_answered = {};  // it has had its chances
    if (IsEnded() && m_unansweredSince.load() != unansweredSince)
        m_unansweredSince = Clock::time_point();  // nobody waits for this one's answer
    return hr;
}

/// Only what reads, or stops something: a second one changes nothing.
bool CLoopgateSerialIO::IsWorthRepeating(HRESULT hr, const HartFrameRecord& reply, bool isThere) const {
    const bool stops = m_marks.confirms && StopsSomething(m_requestRecord.command, m_requestRecord.Data());
    if (m_marks.confirms && !stops) return false;
    if (hr == S_OK) return reply.status[0] & kMisheard;
    // On a line of our own silence means that nobody is there, unless somebody was a moment ago.
    const bool isSilenceAnAnswer = DirectMode() || IsSearch(m_requestRecord);
    return hr == S_FALSE && (!isSilenceAnAnswer || m_damagedFrames > 0 || stops || isThere);
}

HRESULT CLoopgateSerialIO::AskOnce(std::unique_lock<std::mutex>& held, std::span<const BYTE> request, WORD expected,
                                   HartFrameRecord& reply, const ReplyMarks& marks, bool again) {
    held.unlock();
    if (FAILED(SendRequest(request, expected, marks, again))) return E_FAIL;
    held.lock();
    m_changed.wait_for(held, kMostPatience, [&] { return m_step != Step::Pending || IsEnded(); });  // for our turn
    m_changed.wait_for(held, milliseconds(replyTime), [&] { return m_step >= Step::Answered || IsEnded(); });
    const Step end = std::exchange(m_step, Step::None);  // a reply that comes now is only noted
    if (end == Step::LineFailed) return E_FAIL;
    if (end == Step::Pending) return S_FALSE;
    const auto answer = end == Step::Answered ? m_reply : m_ledger.TakeRounded();
    if (answer) reply = *answer;
    return answer ? S_OK : S_FALSE;
}

HRESULT CLoopgateSerialIO::SendOnly(std::span<const BYTE> request) {
    if (FAILED(SendRequest(request, 0))) return E_FAIL;
    std::unique_lock held(m_link);
    const bool sent = m_changed.wait_for(held, kMostPatience, [&] { return m_step != Step::Pending; });
    if (sent) m_changed.wait_for(held, kUnansweredPause, [&] { return m_step == Step::LineFailed; });
    m_unansweredSince = Clock::time_point();
    const Step end = std::exchange(m_step, Step::None);
    return end == Step::LineFailed ? E_FAIL : sent ? S_OK : S_FALSE;
}

void CLoopgateSerialIO::OnEnded() {
    std::lock_guard held(m_link);
    m_changed.notify_all();
}

void CLoopgateSerialIO::GoTo(Step step) {
    m_step = step;
    m_changed.notify_all();
}

bool CLoopgateSerialIO::Transmit() {
    Purge(PURGE_RXABORT | PURGE_RXCLEAR);
    m_receiver.Reset();
    m_damagedFrames = 0;
    const bool keyed = !DirectMode() && !m_converterTogglesRTS;
    if (keyed) EscapeFunction(SETRTS);
    DWORD written = 0;
    HRESULT hr = Write(m_request, written);
    if (SUCCEEDED(hr) && !DirectMode()) hr = Drain();
    if (keyed) {  // the modem would cut the last character off
        std::this_thread::sleep_for(milliseconds(1 + int(3000 * CharacterTime())));
        EscapeFunction(CLRRTS);
    }
    if (FAILED(hr)) return false;
    m_ledger.Enter(m_requestRecord, m_marks, Clock::now() + milliseconds(replyTime) * 3 / 2, m_isRepeated);
    const double characters = double(m_request.size()) + m_expectedResponseLength + kMostAround;
    if (m_unansweredSince.load() == Clock::time_point() && !IsSearch(m_requestRecord)) m_unansweredSince = Clock::now();
    m_replyDue = Clock::now() + kBeginsWithin + milliseconds(int(1000 * characters * CharacterTime()));
    GoTo(Step::Sent);
    return true;
}

/// Others' frames may be longer than any wait of the master.
bool CLoopgateSerialIO::IsInputWaiting() {
    constexpr milliseconds kPause{50};  // of an adapter, within a frame
    return GetInQueueBytes() > 0 || (m_receiver.IsInFrame() && Clock::now() - m_heard < kPause);
}

bool CLoopgateSerialIO::MatchResponse(const HartFrameRecord& reply) {
    using Owner = CRequestLedger::Owner;
    const Owner owner = m_ledger.Take(reply, Clock::now(), m_step == Step::Sent);
    m_replyDue = {};
    m_unansweredSince = Clock::time_point();
    m_changed.notify_all();
    if (m_step != Step::Sent) return true;
    if (owner == Owner::Latest) {
        m_reply = reply;
        m_answered = Clock::now();
        GoTo(Step::Answered);
    } else if (owner == Owner::Nobody && !DirectMode() && reply.FromPrimary() == m_requestRecord.FromPrimary()) {
        GoTo(Step::Unanswered);  // a shared line isn't ours any longer
    }
    return m_step != Step::Sent;
}

/// What it may have changed isn't known any longer.
void CLoopgateSerialIO::HearOtherMaster(const HartFrameRecord& frame) {
    if (m_node->IsRead(frame.command)) return;
    for (CLoopgateDevice* device : m_node->GetDevices()) device->DropReplies();
}

void CLoopgateSerialIO::ProcessFrame(const HartFrameRecord& frame) {
    if (IsEcho(frame, m_requestRecord)) return;
    const bool isOurs = frame.GetType() == HartFrameRecord::Burst ||
                        (frame.GetType() == HartFrameRecord::Reply && frame.FromPrimary() == IsPrimary());
    if (!DirectMode() && !isOurs) HearOtherMaster(frame);
    const bool masterAsks = !DirectMode() && m_master.GetState() == StateIndex::Using;
    if (frame.GetType() == HartFrameRecord::Reply && !masterAsks) MatchResponse(frame);
    if (!DirectMode()) m_master.DispatchFrame(frame);
}

void CLoopgateSerialIO::ProcessReceivedBlock(std::span<const BYTE> block) {
    using enum CHartDLL::Event;
    for (; !block.empty(); block = block.subspan(1)) {
        const auto event = m_receiver.ReceiveFrameMachine(block[0]);
        if (event == PreambleDetected && !DirectMode()) m_master.OnPreambleDetected();
        if (event == FrameError && !DirectMode()) m_master.OnFrameError();
        if (event == PreambleDetected) ++m_damagedFrames;  // until the frame turns out whole
        if (event != FrameComplete) continue;
        --m_damagedFrames;
        ProcessFrame(m_receiver.Frame());
        // too few bytes for a frame are what a modem makes of its carrier's end, unless our reply is due
        if (m_step != Step::Sent && block.size() - 1 < kShortestFrame) return;
    }
}

void CLoopgateSerialIO::RunCycle() {
    std::array<BYTE, 572> block;
    DWORD count = 0;
    if (GetInQueueBytes() > 0 && SUCCEEDED(Read(block, count))) {
        m_heard = Clock::now();
        ProcessReceivedBlock({block.data(), count});
    } else if (m_timer.IsExpired()) {
        m_timer.Restart();  // an event that no state answers comes again
        m_master.OnTimeout();
    }
    if (m_step == Step::Sent && !DirectMode() && m_master.IsIdle()) GoTo(Step::Unanswered);
}

void CLoopgateSerialIO::OnLineLost() {
    m_ledger.StopWaiting();
    m_replyDue = {};
    for (CLoopgateDevice* device : m_node->GetDevices()) device->DropConfirmed();
}

void CLoopgateSerialIO::StateThreadProc() {
    const sched_param priority{.sched_priority = 1};
    pthread_setschedparam(pthread_self(), SCHED_FIFO, &priority);  // refused to most users: then without
    std::unique_lock held(m_link);
    while (!m_stop) {
        const DWORD ms = m_timer.GetRemaining();
        held.unlock();
        const HRESULT line = WaitForInput(1, ms);
        held.lock();
        if (SUCCEEDED(line)) {
            RunCycle();
            continue;
        }
        m_lineLost = true;
        OnLineLost();
        if (m_step != Step::None) GoTo(Step::LineFailed);
        m_changed.wait(held, [&] { return m_stop || !m_lineLost; });
    }
}
