// Every message box of the client goes through here.
#pragma once
#include "platform/base/message.h"
#include "platform/base/messagebox.h"
#include "platform/base/text.h"

namespace QorUtility {
/// Asks the user and returns the id of the button that closed the box, or Cancel's if the owner has gone meanwhile. An
/// empty caption is the application's name.
int QorMessageBox(HWND owner, const CString& text, const CString& caption = {}, DWORD type = MB_OK);
int QorMessageBox(HWND owner, DWORD stringId, const CString& caption = {}, DWORD type = MB_OK);

/// The question before anything is written to a transmitter: only OK lets the write go on.
bool ConfirmWrite(HWND owner = {});

/// What shows the box. The window layer brings the real one and tests a recorder; without either the text goes to
/// the standard error stream and the answer is the one that does nothing. Returns the one before.
using MessageBoxFunction = int (*)(HWND owner, const CString& text, const CString& caption, DWORD type);
MessageBoxFunction SetMessageBoxFunction(MessageBoxFunction);
}  // namespace QorUtility
