#pragma once
#include "platform/base/types.h"

constexpr DWORD DialogHelpId(int dialog) { return 0x20000 + DWORD(dialog); }
/// Opens the help at a topic, or at its contents when it has no such topic.
void ShowHelp(DWORD topic);
