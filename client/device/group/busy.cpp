/*
 * Reads busy, delayed and write-protected answers out of results and limits how often a request is
 * repeated. The count of tries is kept per thread and works only within the life of a
 * RepeatWhenBusy; outside one, Pause refuses at once.
 */
#include "client/device/group/busy.h"
#include "client/device/delivery/pause.h"
#include "client/device/group/itemanswer.h"
#include <algorithm>
#include <utility>

namespace {
constexpr int kTries = 5, kPauseMs = 300, kImpatient = -1;
thread_local int t_triesLeft = kImpatient;
thread_local bool t_isProtected = false;

enum HartCode : int { InWriteProtectMode = 7, Busy = 32, AnswerDelayed, AnswerStillDelayed };
enum ModbusException : int { Acknowledged = 5, DeviceBusy };

/// Over HART the response code, over Modbus the exception's; 0 without an answer.
int CodeIn(HRESULT result) {
    const ItemAnswer answer(result);
    // A HART code counts only if the answer hasn't failed, a Modbus code only if it has, as it is
    // then an exception.
    return FAILED(result) || answer.hasFailed == CurrentConnection().IsHart() ? 0 : answer.code;
}
}  // namespace

bool IsBusy(HRESULT result) { return CodeIn(result) == (CurrentConnection().IsHart() ? int(Busy) : int(DeviceBusy)); }
bool IsAnsweredLater(HRESULT result) {
    const int code = CodeIn(result);
    return CurrentConnection().IsHart() ? code == AnswerDelayed || code == AnswerStillDelayed : code == Acknowledged;
}

bool IsWriteProtected() { return t_isProtected; }

// Saves the outer object's count for the destructor, so nested ones must end in reverse order.
RepeatWhenBusy::RepeatWhenBusy() : m_outer(std::exchange(t_triesLeft, kTries)) {}
RepeatWhenBusy::~RepeatWhenBusy() { t_triesLeft = m_outer; }
void RepeatWhenBusy::NoteWrites(std::span<const HRESULT> results) {
    const auto isRefused = [](HRESULT h) { return CodeIn(h) == InWriteProtectMode; };
    t_isProtected = CurrentConnection().IsHart() && std::ranges::any_of(results, isRefused);
    const auto isTaken = [](HRESULT h) { return SUCCEEDED(h) && !ItemAnswer(h).hasFailed && !IsDue(h); };
    // A write that got through restores all five tries, so only pauses without progress in between
    // use them up.
    if (t_triesLeft != kImpatient && std::ranges::any_of(results, isTaken)) t_triesLeft = kTries;
}
bool RepeatWhenBusy::Pause(std::span<const HRESULT> results) {
    if (t_triesLeft <= 0 || std::ranges::none_of(results, IsDue)) return false;
    --t_triesLeft;
    PauseForDevice(kPauseMs);
    return true;
}
