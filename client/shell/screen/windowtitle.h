#pragma once
#include "platform/base/resource.h"

/// A screen's caption: what it is, and of which transmitter.
CString BuildWindowTitle(const CString& base);
inline CString LoadWindowTitle(DWORD stringId) { return BuildWindowTitle(LoadString(stringId)); }
