// Starting a server's program.
#pragma once
#include "platform/base/text.h"

namespace com {
/// `command` as it is registered: a path, or a path in quotes with arguments behind it. No shell is involved.
bool Launch(const CString& command, int listeningSocket);
/// The socket that this process was started with, or -1.
int InheritedSocket();
}  // namespace com
