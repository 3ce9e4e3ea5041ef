#include "client/device/access/busy.h"
#include "client/device/access/itemanswer.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/delivery/pause.h"
#include <algorithm>
#include <chrono>

namespace {
using std::chrono::steady_clock;
constexpr int kTries = 5, kPauseMs = 300;
thread_local steady_clock::time_point t_inVain, t_written;
thread_local bool t_isProtected = false;

/// Within the time that one waits for a busy transmitter.
bool IsRecent(steady_clock::time_point time) {
    return steady_clock::now() - time < std::chrono::milliseconds(ScaledPause(kTries * kPauseMs));
}

enum HartCode : int { InWriteProtectMode = 7, Busy = 32, AnswerDelayed, AnswerStillDelayed };
enum ModbusException : int { Acknowledged = 5, DeviceBusy };

/// Over HART the response code, over Modbus the exception's; 0 without an answer.
int CodeIn(HRESULT result) {
    const ItemAnswer answer(result);
    return FAILED(result) || answer.hasFailed == CurrentConnection().IsHart() ? 0 : answer.code;
}
}  // namespace

bool IsBusy(HRESULT result) { return CodeIn(result) == (CurrentConnection().IsHart() ? int(Busy) : int(DeviceBusy)); }
bool IsAnsweredLater(HRESULT result) {
    const int code = CodeIn(result);
    return CurrentConnection().IsHart() ? code == AnswerDelayed || code == AnswerStillDelayed : code == Acknowledged;
}

bool IsWriteProtected() { return t_isProtected; }
void NoteWriteProtection(std::span<const HRESULT> results) {
    const auto isRefused = [](HRESULT h) { return CodeIn(h) == InWriteProtectMode; };
    t_isProtected = CurrentConnection().IsHart() && std::ranges::any_of(results, isRefused);
}

bool MayBeStoring() { return IsRecent(t_written); }
void NoteStoring(bool may) { t_written = may ? steady_clock::now() : steady_clock::time_point(); }

BusyWait::BusyWait(bool writes) {
    const bool comesAgain = LineUse::GivesWay() && !writes && !MayBeStoring();
    m_triesLeft = IsRecent(t_inVain) || comesAgain ? 0 : kTries;
}
bool BusyWait::Pause(std::span<const HRESULT> results) {
    if (std::ranges::none_of(results, IsDue)) return false;
    if (m_triesLeft <= 0) {
        t_inVain = steady_clock::now();
        return false;
    }
    --m_triesLeft;
    PauseForDevice(kPauseMs);
    return true;
}
void BusyWait::NoteWrites(std::span<const HRESULT> results) {
    const auto isTaken = [](HRESULT h) { return SUCCEEDED(h) && !ItemAnswer(h).hasFailed && !IsDue(h); };
    if (std::ranges::none_of(results, isTaken)) return;
    t_inVain = {};
    m_triesLeft = kTries;
}
