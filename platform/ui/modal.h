#pragma once
#include "platform/base/message.h"

/// A dialog, a message box or PumpMessages is handling messages: some window's code waits further up the stack.
bool IsLoopNested();
HWND GetModalDialog();  ///< the innermost modal window, if it is a CDialog
