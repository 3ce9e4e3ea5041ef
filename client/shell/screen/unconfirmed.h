#pragma once
#include "platform/base/message.h"

bool IsUnconfirmed(DWORD result);  ///< of a write: the transmitter may have taken it
/// For a start or a reset, which goes out once: if its answer was lost, tells the user that it may have acted. False
/// for any other result, which is still to be reported.
bool TellIfUnconfirmed(HWND owner, DWORD result);
