/*
 * Prints a text as UTF-8 to stderr, if the variable was set at the first call.
 */
#include "platform/base/debug.h"
#include "platform/base/text.h"
#include <cstdio>
#include <cstdlib>

void OutputDebugString(std::wstring_view text) {
    static const bool on = std::getenv("CORVANE_TRACE") != nullptr;
    if (on) std::fprintf(stderr, "%s\n", ToUtf8(text).c_str());
}
