// The one way to ask or tell the user something in a box.
#pragma once
#include "platform/ui/window.h"

enum : UINT {
    MB_OK = 0,
    MB_OKCANCEL = 1,
    MB_ABORTRETRYIGNORE = 2,
    MB_YESNOCANCEL = 3,
    MB_YESNO = 4,
    MB_RETRYCANCEL = 5,
    MB_ICONSTOP = 0x10,
    MB_ICONQUESTION = 0x20,
    MB_ICONEXCLAMATION = 0x30,
    MB_ICONINFORMATION = 0x40,
    MB_SYSTEMMODAL = 0x1000
};
using MessageBoxFunction = int (*)(CWnd* owner, const CString& text, const CString& caption, UINT type);

/// Shows a box with the function that is installed: the system's, the program's own, or a test's recorder.
int ShowMessageBox(CWnd* owner, const CString& text, const CString& caption = L"", UINT type = MB_OK);
MessageBoxFunction InstallMessageBox(MessageBoxFunction);  ///< the one before
int SystemMessageBox(CWnd* owner, const CString& text, const CString& caption, UINT type);
