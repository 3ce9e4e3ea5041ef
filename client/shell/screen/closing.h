#pragma once
#include "client/device/delivery/requestqueue.h"

class CWnd;

/// The processing token, for a window that is about to go. A message says why, should it take longer.
ProcessingToken TakeTokenToClose(CWnd* owner);
