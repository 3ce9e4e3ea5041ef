#include "server/hart/serialio.h"
#include "server/core/settings.h"
#include <algorithm>
#include <pthread.h>
#include <utility>

using std::chrono::milliseconds;
using Clock = std::chrono::steady_clock;

namespace {
constexpr milliseconds kUnansweredPause{610};
constexpr std::size_t kShortestFrame = 7;

bool Answers(const HartFrameRecord& frame, const HartFrameRecord& request) {
    return frame.command == request.command && CompareFrameAddress(frame, request);
}
}  // namespace

CLoopgateSerialIO::CLoopgateSerialIO() : m_converterTogglesRTS(::GetConverterTogglesRTS()) {
    BeginTimeouts();
    SetReadIntervalTimeout(MAXDWORD);  // a read takes what is there; the thread waits elsewhere
    EndTimeouts();
}
CLoopgateSerialIO::~CLoopgateSerialIO() { CLoopgateSerialIO::Close(); }

HRESULT CLoopgateSerialIO::Connect(const COPCSerialPort& node, const CString& portName) {
    m_node = static_cast<const CLoopgatePort*>(&node);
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
            GoTo(Step::None);
        }
        Wake();
        m_stateThread.join();
        m_stop = m_lineLost = false;
    }
    return CSerialPort::Close();
}

HRESULT CLoopgateSerialIO::SendRequest(std::span<const BYTE> request, WORD expected) {
    const auto record = ParseFrame(request);
    if (!record || FAILED(Reopen())) return E_FAIL;
    std::unique_lock held(m_link);
    if (DirectMode()) AwaitLateReply(held, *record);
    m_request.assign(request.begin(), request.end());
    m_requestRecord = *record;
    m_expected = expected;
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

void CLoopgateSerialIO::AwaitLateReply(std::unique_lock<std::mutex>& held, const HartFrameRecord& request) {
    for (;;) {
        std::erase_if(m_lateReplies, [now = Clock::now()](const LateReply& u) { return u.until <= now; });
        const auto same = std::ranges::find_if(m_lateReplies, [&](auto& u) { return Answers(request, u.request); });
        if (same == m_lateReplies.end()) return;
        m_changed.wait_until(held, Clock::time_point(same->until));
    }
}

HRESULT CLoopgateSerialIO::Exchange(std::span<const BYTE> request, WORD expected, HartFrameRecord& reply) {
    if (FAILED(SendRequest(request, expected))) return E_FAIL;
    std::unique_lock held(m_link);
    m_changed.wait_for(held, milliseconds(replyTime), [&] { return m_step >= Step::Answered; });
    const Step end = std::exchange(m_step, Step::None);  // a reply that comes now belongs to nobody
    if (end == Step::Sent && DirectMode())
        m_lateReplies.push_back({m_requestRecord, Clock::now() + milliseconds(replyTime) / 2});
    reply = m_reply;
    return end == Step::Answered ? S_OK : end == Step::LineFailed ? E_FAIL : S_FALSE;
}

HRESULT CLoopgateSerialIO::SendOnly(std::span<const BYTE> request) {
    if (FAILED(SendRequest(request, 0))) return E_FAIL;
    std::unique_lock held(m_link);
    const bool sent = m_changed.wait_for(held, milliseconds(replyTime), [&] { return m_step != Step::Pending; });
    if (sent) m_changed.wait_for(held, kUnansweredPause, [&] { return m_step == Step::LineFailed; });
    const Step end = std::exchange(m_step, Step::None);
    return end == Step::LineFailed ? E_FAIL : sent ? S_OK : S_FALSE;
}

void CLoopgateSerialIO::GoTo(Step step) {
    m_step = step;
    m_changed.notify_all();
}

bool CLoopgateSerialIO::Transmit() {
    Purge(PURGE_RXABORT | PURGE_RXCLEAR);
    m_receiver.Reset();
    const bool keyed = !DirectMode() && !m_converterTogglesRTS;
    if (keyed) EscapeFunction(SETRTS);
    DWORD written = 0;
    HRESULT hr = Write(m_request, written);
    if (SUCCEEDED(hr) && !DirectMode()) hr = Drain();
    if (keyed) {  // the modem would cut the last character off
        std::this_thread::sleep_for(milliseconds(1 + int(3000 * CharacterTime())));
        EscapeFunction(CLRRTS);
    }
    if (SUCCEEDED(hr)) GoTo(Step::Sent);
    return SUCCEEDED(hr);
}

void CLoopgateSerialIO::MatchResponse(const HartFrameRecord& frame) {
    const bool reply = frame.GetType() == HartFrameRecord::Reply;  // not the echo of our own request
    if (m_step == Step::Sent && reply && Answers(frame, m_requestRecord)) {
        m_reply = frame;
        GoTo(Step::Answered);
    } else if (!DirectMode()) {
        if (m_step == Step::Sent) GoTo(Step::Unanswered);
    } else if (reply && std::erase_if(m_lateReplies, [&](auto& u) { return Answers(frame, u.request); })) {
        m_changed.notify_all();
    }
}

void CLoopgateSerialIO::ProcessReceivedBlock(std::span<const BYTE> block) {
    for (; !block.empty(); block = block.subspan(1)) {
        const auto event = m_receiver.Take(block[0]);
        if (DirectMode()) {
            if (event == CHartDLL::Event::FrameComplete) MatchResponse(m_receiver.Frame());
        } else if (event == CHartDLL::Event::PreambleDetected) {
            m_master.OnPreambleDetected();
        } else if (event == CHartDLL::Event::FrameError) {
            m_master.OnFrameError();
        } else if (event == CHartDLL::Event::FrameComplete) {
            m_master.DispatchFrame(m_receiver.Frame());
        }
        // too few bytes for a frame are what a modem makes of its carrier's end
        if (event == CHartDLL::Event::FrameComplete && block.size() - 1 < kShortestFrame) return;
    }
}

void CLoopgateSerialIO::RunCycle() {
    std::array<BYTE, 572> block;
    DWORD count = 0;
    if (GetInQueueBytes() > 0 && SUCCEEDED(Read(block, count))) {
        ProcessReceivedBlock({block.data(), count});
    } else if (m_timer.IsExpired()) {
        m_timer.Restart();  // an event that no state answers comes again
        m_master.OnTimeout();
    }
    if (m_step == Step::Sent && !DirectMode() && m_master.IsIdle()) GoTo(Step::Unanswered);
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
        if (m_step != Step::None) GoTo(Step::LineFailed);
        m_changed.wait(held, [&] { return m_stop || !m_lineLost; });
    }
}
