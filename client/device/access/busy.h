// A busy transmitter does nothing of what it is asked, but soon may.
#pragma once
#include "platform/base/types.h"
#include "shared/qorfault/resultcodes.h"
#include <span>

bool IsBusy(HRESULT itemResult);
bool IsAnsweredLater(HRESULT itemResult);  ///< the transmitter has taken the request, and is still at it

/// Of a write: the transmitter has answered, and done nothing.
constexpr bool IsRefusal(DWORD result) { return result == QOR_S_VALUE_REJECTED || result == QOR_E_ALREADY_BUSY; }
/// Of a read after a write that was taken: a transmitter that is busy by now hasn't refused it.
constexpr DWORD AsReadBack(DWORD result) { return result == QOR_E_ALREADY_BUSY ? QOR_E_SYNC_READ_FAILED : result; }

/// The answer to this thread's last write says so, over HART: no other will pass either.
bool IsWriteProtected();
void NoteWriteProtection(std::span<const HRESULT> itemResults);

/// This thread has written a moment ago and read nothing since: the transmitter may be busy with that.
bool MayBeStoring();
void NoteStoring(bool may);

/// How long whoever reads or writes waits for a busy transmitter: a second or two. A thread that has just done so in
/// vain doesn't wait again for as long, and a read that gives way comes again anyway, but not the index that it writes.
class BusyWait {
public:
    explicit BusyWait(bool writes = false);
    static bool IsDue(HRESULT itemResult) { return IsBusy(itemResult) || IsAnsweredLater(itemResult); }
    bool Pause(std::span<const HRESULT> itemResults);       ///< true: ask again for those that are due
    void NoteWrites(std::span<const HRESULT> itemResults);  ///< it may be busy with what it has taken

private:
    int m_triesLeft;
};
