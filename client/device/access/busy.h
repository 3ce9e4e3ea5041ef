// A busy transmitter does nothing of what it is asked, but soon may.
#pragma once
#include "platform/base/types.h"
#include "shared/qorfault/resultcodes.h"

bool IsBusy(HRESULT itemResult);
HRESULT BusyAnswer();                      ///< the item result that says so
bool IsAnsweredLater(HRESULT itemResult);  ///< the transmitter has taken the request, and is still at it
inline bool IsNotYetRead(HRESULT itemResult) { return IsBusy(itemResult) || IsAnsweredLater(itemResult); }

/// Of a write: the transmitter has answered, and done nothing.
constexpr bool IsRefusal(DWORD result) {
    return result == QOR_S_VALUE_REJECTED || result == QOR_E_WRITE_PROTECTED || result == QOR_E_ALREADY_BUSY;
}
/// No answer, or a damaged one: a write may have been carried out.
constexpr bool IsUnheard(DWORD result) { return result == QOR_S_NO_RESPONSE || result == QOR_S_COMM_ERROR; }
/// Of a read after a write that was taken: a transmitter that is busy by now hasn't refused it.
constexpr DWORD AsReadBack(DWORD result) { return result == QOR_E_ALREADY_BUSY ? QOR_E_SYNC_READ_FAILED : result; }

/// How long whoever reads or writes waits for a busy transmitter: a second or two. A thread that has just done so in
/// vain doesn't wait again for as long.
class BusyWait {
public:
    BusyWait();
    bool Pause();   ///< true: ask again
    void Extend();  ///< it has taken something, and may be busy with that

private:
    int m_triesLeft;
};
/// Whether this thread has met a busy one since the last call: between two steps of a long series others have the line.
bool TakeBusyNote();
