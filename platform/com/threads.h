// The layer's own threads. They are counted, so that a program can wait for the last one before its globals die.
#pragma once
#include "platform/base/types.h"
#include <functional>

namespace com {
bool Spawn(std::function<void()>);  ///< false: no thread could be had
bool WaitForThreads(DWORD ms);      ///< serves messages sent to the caller meanwhile
}  // namespace com
