// Saves a report as an HTML file with its pictures, in a folder of its own.
#pragma once
#include "client/verification/reports/content.h"
#include "platform/ui/chart/chart.h"
#include <map>

using ReportValueMap = std::map<std::string, CString>;  ///< HTML by placeholder

namespace ReportGenerator {
/// Asks for the folder, below the meter's own. False: something couldn't be written; a user who cancels is no failure.
bool SaveReport(const TestReport&, const std::optional<Chart>&, CWnd* parent);

ReportValueMap ValuesOf(const TestReport&);
/// Tabs and carriage returns are dropped. A key that the map lacks gives no text, and is added to it.
std::string FillTemplate(std::string_view html, ReportValueMap&);
}  // namespace ReportGenerator
