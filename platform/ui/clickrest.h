#pragma once
#include "platform/ui/window.h"

/// For half a second no click counts in this window: something else has moved under the pointer.
void LetClicksRest(const CWnd&);
