// A busy transmitter does nothing of what it is asked, but soon may.
#pragma once
#include "platform/base/types.h"
#include "shared/qorfault/resultcodes.h"
#include <span>

bool IsBusy(HRESULT itemResult);
bool IsAnsweredLater(HRESULT itemResult);  ///< the transmitter has taken the request, and is still at it

/// Of a write: the transmitter has answered, and done nothing.
constexpr bool IsRefusal(DWORD result) { return result == QOR_S_VALUE_REJECTED || result == QOR_E_ALREADY_BUSY; }

/// The answer to this thread's last write says so, over HART: no other will pass either.
bool IsWriteProtected();

/// While it lives, this thread asks a busy transmitter again, for a second or two after each setting that it has taken.
/// For settings and stops: a reset or a calibration might be carried out twice.
class RepeatWhenBusy {
public:
    RepeatWhenBusy();
    RepeatWhenBusy(const RepeatWhenBusy&) = delete;
    ~RepeatWhenBusy();
    /// Waits if one of these is to be asked for again.
    static bool Pause(std::span<const HRESULT> itemResults);
    static void NoteWrites(std::span<const HRESULT> itemResults);  ///< it may be busy with what it has taken
    static bool IsDue(HRESULT itemResult) { return IsBusy(itemResult) || IsAnsweredLater(itemResult); }

private:
    const int m_outer;
};
