#pragma once
#include "platform/base/message.h"
#include <functional>

class CWnd;

/// For a start or a reset: if its answer was lost, tells the user that it may have acted, for it isn't sent again.
/// False for any other result, which is still to be reported.
bool TellIfUnconfirmed(HWND owner, DWORD result);
/// What a button has the transmitter do. If it `stops` something, it is sent again after a lost answer, and the user is
/// told to press the button again when that didn't help. Gives what is still to be reported.
DWORD ActAndTell(CWnd& screen, int button, bool stops, const std::function<DWORD()>& command);
