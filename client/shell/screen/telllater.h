// A notice from code that may open no box: it holds the token, or its window is just opening.
#pragma once
#include "platform/ui/window.h"

inline const UINT WM_TELL = NewMessage();    ///< wParam: the text's number; a DeviceScreen shows it
inline const UINT WM_REPORT = NewMessage();  ///< wParam: a result code
inline void TellLater(const CWnd& screen, DWORD textId) { PostMessage(screen.GetSafeHwnd(), WM_TELL, textId); }
inline void ReportLater(const CWnd& screen, DWORD result) { PostMessage(screen.GetSafeHwnd(), WM_REPORT, result); }
