// The one way to ask or tell the user something in a box.
#pragma once
#include "platform/base/messagebox.h"
#include "platform/ui/window.h"

using MessageBoxFunction = int (*)(HWND owner, const CString& text, const CString& caption, DWORD type);

/// Shows a box with the function that is installed: the system's, the program's own, or a test's recorder.
int ShowMessageBox(HWND owner, const CString& text, const CString& caption = L"", DWORD type = MB_OK);
MessageBoxFunction InstallMessageBox(MessageBoxFunction);  ///< the one before
int SystemMessageBox(HWND owner, const CString& text, const CString& caption, DWORD type);
