// Starting a server's program.
#pragma once
#include "platform/base/text.h"
#include <functional>

namespace com {
/// `command` as it is registered: a path, or a path in quotes with arguments behind it. No shell is involved.
/// Empty when it fails; else a function that kills the program, if it still runs.
std::function<void()> Launch(const CString& command, int listeningSocket);
/// The socket that this process was started with, or -1.
int InheritedSocket();
}  // namespace com
