#pragma once
#include "platform/ui/window.h"

/// For half a second this window's buttons can't be pressed: something else has moved under the pointer.
void LetClicksRest(const CWnd&);
/// The second half of a double click no longer counts: something else is under the pointer now, or the first half has
/// started what mustn't run twice.
void ForgetClick();
