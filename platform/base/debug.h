#pragma once
#include <string_view>

/// For whoever looks for a fault: shown on the error output when the environment has CORVANE_TRACE.
void OutputDebugString(std::wstring_view);
