// The selected curve to a file and back. Both ask for the file, and say how it went.
#pragma once
#include <functional>

class CWnd;
class QorGroup;

/// Asked once the file is chosen. It says why not.
using StillSelected = std::function<bool()>;

void SaveCurve(CWnd& page, QorGroup&, const StillSelected&);  ///< whole or not at all
/// Nothing is written unless the whole file is in order. `written` runs once the transmitter may have changed.
void LoadCurve(CWnd& page, QorGroup&, const StillSelected&, const std::function<void()>& written);
