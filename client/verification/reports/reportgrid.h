#pragma once
#include "client/verification/reports/content.h"
#include "platform/ui/grid/grid.h"

/// The report on two pages: the test, then the chart and the notes.
Grid LayOutReport(const TestReport&, const std::optional<Chart>&);
