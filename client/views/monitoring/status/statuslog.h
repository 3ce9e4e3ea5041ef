// The file "staterr.log" in the user's documents: a line for each active alarm whenever its page has news.
#pragma once
#include "platform/base/time.h"
#include <filesystem>
#include <span>

std::filesystem::path StatusLogFile();
bool AppendToStatusLog(std::span<const CString> alarms, const SYSTEMTIME& = GetLocalTime());
