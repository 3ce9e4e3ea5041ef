#include "shared/qortools/numbers.h"
#include "platform/base/locale.h"
#include <algorithm>
#include <cmath>
#include <cstdio>

namespace {
CString Print(const char* format, int precision, double value) {
    char text[400];  // the largest double has 309 digits
    const int length = std::snprintf(text, sizeof text, format, precision, value);
    return CString(text, text + length);
}
}  // namespace

void QorUtility::RemoveDigitSeperator(CString& text) {
    const Locale::Numbers& user = UserLocale().numbers;
    const std::size_t decimal = text.rfind(user.decimal[0]);
    if (decimal == text.npos || user.thousands.empty()) return;
    const auto end = text.begin() + std::ptrdiff_t(decimal);
    text.erase(std::remove(text.begin(), end, user.thousands[0]), end);
}
bool QorUtility::IsAmbiguousNumber(const CString& text) {
    constexpr std::size_t kThousand = 3;
    const Locale::Numbers& user = UserLocale().numbers;
    const std::size_t separator = user.thousands.empty() ? text.npos : text.rfind(user.thousands);
    return separator != text.npos && text.find(user.decimal) != separator + user.thousands.size() + kThousand;
}
CString QorUtility::GetLocaleFormatedString(std::wstring_view number, int decimals) {
    CString text = GetNumberFormat(number, decimals).value_or(CString(number));
    RemoveDigitSeperator(text);
    return text;
}
CString QorUtility::GetWriteFormatString(CString text) {
    RemoveDigitSeperator(text);
    const CString& decimal = UserLocale().numbers.decimal;
    for (std::size_t at = 0; (at = text.find(decimal, at)) != text.npos; ++at) text.replace(at, decimal.size(), L".");
    return text;
}

CString QorUtility::FormatDouble(double value, int precision, bool localize) {
    precision = precision < 0 ? 5 : std::min(precision, 8);
    const double magnitude = std::abs(value);
    const bool isPlain = magnitude >= 1e-8 && magnitude <= 1e8;
    CString text = Print(isPlain ? "%#.*f" : "%#.*g", precision, value);
    if (!isPlain && text.find(L'e') != text.npos) text = Print("%#.*g", 10, value);
    if (!localize) return text;
    const Locale::Numbers& user = UserLocale().numbers;
    if (text.find(L'e') != text.npos)  // no number format knows an exponent
        return text.replace(text.find(L'.'), 1, user.decimal);
    text = GetLocaleFormatedString(text, precision);
    if (!precision) std::erase(text, user.thousands[0]);  // an edit would refuse it
    return text;
}
bool QorUtility::FormatStringInt(std::span<wchar_t> buffer, format::Literal<int> format, int value) {
    CString text;
    if (buffer.size() >= format.text.size() + 10) text = Format(format, value);
    if (text.size() >= buffer.size()) text.clear();
    if (!buffer.empty()) *std::copy(text.begin(), text.end(), buffer.begin()) = 0;
    return !text.empty();
}
void QorUtility::TrimRight(CString& text) { text.erase(text.find_last_not_of(L" \t\r\n") + 1); }
