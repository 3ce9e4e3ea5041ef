#pragma once
#include "platform/base/text.h"

/// The class that shows a screen for the connected transmitter over the present protocol. Empty: it has no such screen.
CString GetScreenClassName(const CString& screen);
