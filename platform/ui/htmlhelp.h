#pragma once
#include "platform/base/types.h"
#include <filesystem>

/// Shows a help file beside the program's windows. The file is a page of HTML, in which <a name="131385"> begins the
/// topic of that number; 0 is its beginning. False when there is no such file or topic.
bool HtmlHelp(const std::filesystem::path& file, DWORD topic);
