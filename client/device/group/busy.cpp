#include "client/device/group/busy.h"
#include "client/device/delivery/pause.h"
#include "client/device/group/groupconnection.h"
#include <algorithm>
#include <utility>

namespace {
constexpr int kTries = 5, kPauseMs = 300;
thread_local int t_triesLeft = 0;

/// Over HART the response code, over Modbus the exception's; 0 without an answer.
int CodeIn(HRESULT result) {
    const bool isCommError = DWORD(result) & 1u << 30;
    if (FAILED(result) || CurrentConnection().IsHart() == isCommError) return 0;
    return CurrentConnection().IsHart() ? DWORD(result) >> 8 & 0x7F : DWORD(result) & 0xFF;
}
}  // namespace

bool IsBusy(HRESULT result) { return CodeIn(result) == (CurrentConnection().IsHart() ? 32 : 6); }
bool IsAnsweredLater(HRESULT result) {
    const int code = CodeIn(result);
    return CurrentConnection().IsHart() ? code == 33 || code == 34 : code == 5;
}

RepeatWhenBusy::RepeatWhenBusy() : m_outer(std::exchange(t_triesLeft, kTries)) {}
RepeatWhenBusy::~RepeatWhenBusy() { t_triesLeft = m_outer; }
bool RepeatWhenBusy::Pause(std::span<const HRESULT> results) {
    if (t_triesLeft <= 0 || std::ranges::none_of(results, IsDue)) return false;
    --t_triesLeft;
    PauseForDevice(kPauseMs);
    return true;
}
