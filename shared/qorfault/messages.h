#pragma once
#include "platform/base/resource.h"

extern const Module QorFaultTexts;  ///< messages of the result codes, and the texts of the error objects
CString MessageOf(DWORD code);      ///< one of them, in the program's language; empty when there is none
