#pragma once
#include "platform/base/text.h"

/// For a unit's code that no table has. Empty for those that stand for no unit.
CString NameUnknownUnit(int code);
