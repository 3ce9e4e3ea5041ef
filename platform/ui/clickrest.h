#pragma once
#include "platform/ui/window.h"

/// For half a second this window's buttons can't be pressed: something else has moved under the pointer.
void LetClicksRest(const CWnd&);
