// The selected curve to a file and back. Both ask for the file, and say how it went.
#pragma once
#include <functional>

class CWnd;
class QorGroup;

void SaveCurve(CWnd& page, QorGroup&);  ///< whole or not at all
/// Nothing is written unless the whole file is in order and `mayWrite` then agrees; it says why not.
/// `written` runs once the transmitter may have changed.
void LoadCurve(CWnd& page, QorGroup&, const std::function<bool()>& mayWrite, const std::function<void()>& written);
