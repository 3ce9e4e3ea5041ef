#pragma once
#include <string_view>

/// For whoever looks for a fault: goes to the error output when the environment has CORVANE_TRACE. Never shown to users.
void OutputDebugString(std::wstring_view);
