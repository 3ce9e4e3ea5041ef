// Why the transmitter doesn't do what it should, as far as the program knows: the number of a text, else `otherwise`.
#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"

DWORD ReasonOfSilence(DWORD otherwise);
/// Of a failed read or write, right after it and on its thread.
DWORD ReasonOfFailure(DWORD result, DWORD otherwise);
CString AdviceOn(DWORD failure);  ///< for a screen's banner, after a failed read
