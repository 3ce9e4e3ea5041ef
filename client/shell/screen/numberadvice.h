#pragma once
#include "client/shell/screen/advice.h"

class CWnd;
class QorGroup;

/// The line that says why fields are grey stands as long as one of them is shown.
void ShowNumberAdvice(CWnd& screen, const QorGroup&);
/// Of the help, with F1 beside that line.
inline constexpr DWORD kNumbersTopic = 0x20000 + TemplateWithAdvice::NumberAdvice;
