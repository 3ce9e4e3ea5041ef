#pragma once
#include "platform/base/text.h"

/// The user's language for a control of a dialog; id 0 is the dialog's caption.
CString DialogText(int dialog, int id, const wchar_t* otherwise);
