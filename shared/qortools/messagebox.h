// Every message box of the client goes through here.
#pragma once
#include "platform/base/message.h"
#include "platform/base/text.h"

enum : DWORD {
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
    MB_DEFBUTTON2 = 0x100
};

namespace QorUtility {
/// Asks the user and returns the id of the button that closed the box. An empty caption is the application's name.
int QorMessageBox(HWND owner, const CString& text, const CString& caption = {}, DWORD type = MB_OK);
int QorMessageBox(HWND owner, DWORD stringId, const CString& caption = {}, DWORD type = MB_OK);

/// The question before anything is written to a transmitter: only OK lets the write go on.
bool DeathByStupidity();

/// What shows the box. The window layer brings the real one and tests a recorder; without either the text goes to
/// the standard error stream and the answer is the one that does nothing. Returns the one before.
using MessageBoxFunction = int (*)(HWND owner, const CString& text, const CString& caption, DWORD type);
MessageBoxFunction SetMessageBoxFunction(MessageBoxFunction);
}  // namespace QorUtility
