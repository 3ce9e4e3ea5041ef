#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"

/// Calls back for each running process with its program file (empty when we may not see it) until the callback
/// returns false. `task` names a 16-bit task and is always 0 here. Returns 0 when the processes can't be listed.
using ProcessCallback = bool (*)(DWORD process, WORD task, const CString& file, LPARAM user);
int EnumProcs(ProcessCallback, LPARAM user);
