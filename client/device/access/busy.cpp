/*
 * Recognises a busy transmitter from an item's result, makes such a result itself, and limits how
 * long a caller waits for one. Each thread remembers when it last waited in vain and whether it
 * has met a busy one.
 */
#include "client/device/access/busy.h"
#include "client/device/access/itemanswer.h"
#include "client/device/delivery/pause.h"
#include <chrono>
#include <utility>

namespace {
using std::chrono::steady_clock;
constexpr int kTries = 5, kPauseMs = 300;
thread_local steady_clock::time_point t_inVain;
thread_local bool t_hasMetBusy = false;

enum HartCode : int { Busy = 32, AnswerDelayed, AnswerStillDelayed };
enum ModbusException : int { Acknowledged = 5, DeviceBusy };

/// Over HART the response code, over Modbus the exception's; 0 without an answer.
int CodeIn(HRESULT result) {
    const ItemAnswer answer(result);
    return FAILED(result) || answer.hasFailed == CurrentConnection().IsHart() ? 0 : answer.code;
}
}  // namespace

bool IsBusy(HRESULT result) { return CodeIn(result) == (CurrentConnection().IsHart() ? int(Busy) : int(DeviceBusy)); }
// CodeIn() reads it back: over HART 0x0004A000 holds 32 in bits 8 to 14, over Modbus 0x40048006
// holds 6 with bit 30 set.
HRESULT BusyAnswer() {
    return CurrentConnection().IsHart() ? HRESULT(0x00048000 | Busy << 8) : HRESULT(0x40048000 | DeviceBusy);
}
bool IsAnsweredLater(HRESULT result) {
    const int code = CodeIn(result);
    return CurrentConnection().IsHart() ? code == AnswerDelayed || code == AnswerStillDelayed : code == Acknowledged;
}

BusyWait::BusyWait() {
    // Five pauses of 300 ms make 1500 ms before scaling. A thread that gave up less than that ago
    // gets no tries.
    const std::chrono::milliseconds all(ScaledPause(kTries * kPauseMs));
    m_triesLeft = steady_clock::now() - t_inVain < all ? 0 : kTries;
}
bool BusyWait::Pause() {
    t_hasMetBusy = true;
    if (m_triesLeft <= 0) {
        t_inVain = steady_clock::now();
        return false;
    }
    --m_triesLeft;
    PauseForDevice(kPauseMs);
    return true;
}
void BusyWait::Extend() {
    t_inVain = {};
    m_triesLeft = kTries;
}

bool TakeBusyNote() { return std::exchange(t_hasMetBusy, false); }
