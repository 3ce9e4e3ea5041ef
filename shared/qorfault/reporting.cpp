/*
 * Cuts a text to fit a buffer, and shows a report with a fallback text when it is empty.
 */
#include "shared/qorfault/reporting.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qortools/messagebox.h"
#include "shared/qortools/numbers.h"
#include <algorithm>

int CopyCut(CString text, std::span<wchar_t> buffer) {
    if (buffer.empty()) return 0;
    // The closing zero needs a place: a buffer of 8 keeps 7 characters. Trimming follows, as the
    // cut may end on a blank.
    if (text.size() >= buffer.size()) text.resize(buffer.size() - 1);
    QorUtility::TrimRight(text);
    *std::copy(text.begin(), text.end(), buffer.begin()) = 0;
    return int(text.size());
}
int ShowReport(CString text, DWORD type, DWORD stringId) {
    constexpr std::size_t longest = 11285;
    constexpr DWORD noMessage = 6;
    if (text.empty()) text = stringId ? LoadString(stringId) : LoadString(QorError::GetResourceInstance(), noMessage);
    if (text.size() > longest) text.resize(longest);
    return QorUtility::QorMessageBox({}, text, {}, type);
}
