// The selected curve to a file and back. Both ask for the file, and say how it went.
#pragma once
#include "platform/base/text.h"
#include <functional>

class CWnd;
class QorGroup;

/// Asked once the file is chosen, right before the copy. It says why not.
using StillSelected = std::function<bool()>;

/// Whole or not at all. `columns` are those of the core's table; `remark` goes with the good news.
void SaveCurve(CWnd& page, QorGroup&, int columns, const StillSelected&, const CString& remark);
/// Nothing is written unless the whole file is in order. Columns that it lacks are unused then. `written` runs once the
/// transmitter may have changed.
void LoadCurve(CWnd& page, QorGroup&, int columns, const StillSelected&, const std::function<void()>& written);
