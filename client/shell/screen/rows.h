#pragma once
#include "platform/ui/layout.h"
#include <vector>

/// These controls with all that share a row with one of them.
std::vector<int> RowsOf(const DialogTemplate&, const std::vector<int>& ids);
