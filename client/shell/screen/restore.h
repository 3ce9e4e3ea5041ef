// What a screen has changed in the transmitter for a while, such as a fixed output, goes back to what it was.
#pragma once
#include "platform/ui/window.h"
#include <functional>

enum class Patience {
    FewTries,      ///< the screen stays, and can try again
    UntilAnswered  ///< nobody will: a silent or busy transmitter is waited for, until the user gives up
};
struct RestoreTexts {
    CString underWay;     ///< "mA output 1 is being released."
    CString leftAsItWas;  ///< see MayRestore
};
/// Takes the token, and runs `restore` on a thread of its own: if that takes long, a window says what the program waits
/// for. False: the transmitter has not confirmed it, and the user has to be told.
bool Restore(CWnd* screen, const RestoreTexts&, const std::function<DWORD()>& restore, Patience);

extern DWORD restoreNoticeMs;  ///< after so long the window opens
