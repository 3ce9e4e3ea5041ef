// What error and exception objects share.
#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"
#include <span>

int CopyCut(CString text, std::span<wchar_t> buffer);  ///< cut to fit, without blanks at its end; 0 when it is empty
int ShowReport(CString text, DWORD type, DWORD stringId);
