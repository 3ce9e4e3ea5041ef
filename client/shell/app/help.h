#pragma once
#include "platform/base/types.h"

/// Opens the help at a topic, or at its contents when it has no such topic.
void ShowHelp(DWORD topic);
