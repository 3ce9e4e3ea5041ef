#pragma once
#include "platform/base/text.h"

// Also of a variable that an option has taken off the lists, since an output may still have it: else the former one's
// name would stay, and its numbers would have no unit.
bool FindFactOfVariable(const wchar_t* table, const wchar_t* field, int code, CString&);
CString NameOfVariable(int code);
