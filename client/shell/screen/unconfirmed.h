#pragma once
#include "platform/base/message.h"

/// For a start or a reset, which goes out once: if its answer was lost, tells the user that it may have acted. False
/// for any other result, which is still to be reported.
bool TellIfUnconfirmed(HWND owner, DWORD result);
