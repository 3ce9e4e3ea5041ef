#pragma once
#include <string_view>

/// Whether it acts anew with each write of something other than 0, so that such a write must never be repeated.
bool ActsOnEachWrite(std::string_view registerName);
