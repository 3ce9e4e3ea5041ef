// For whoever shows that the transmitter is silent: the first good answer to any group ends that.
#pragma once
#include "platform/base/message.h"

void PostAtNextAnswer(HWND, UINT message);  ///< once; for one window at a time
void NoteGoodAnswer();
