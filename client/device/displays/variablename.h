#pragma once
#include "platform/base/text.h"

/// Also of one that an option has taken off the lists: else the former variable's name would stay. Empty: unknown.
CString NameOfVariable(int code);
