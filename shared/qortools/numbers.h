// Numbers travel in "C" form ("1234.5"); the user sees and types them in the form of his locale.
#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"
#include <span>

namespace QorUtility {
CString GetLocaleFormatedString(std::wstring_view number, int decimals);  ///< without grouping if there are decimals
CString GetWriteFormatString(CString userText);                           ///< back to "C" form
/// Takes the user's thousands separators out of the part before the decimal separator. Without one nothing changes:
/// "1,234" may be either.
void RemoveDigitSeperator(CString& userText);
/// Such a text, or "1,2.3": what the user meant can't be told.
bool IsAmbiguousNumber(const CString& userText);

CString FormatDouble(double value, int precision, bool localize);
/// False, with an empty text, when the buffer lacks room for the format and ten characters.
bool FormatStringInt(std::span<wchar_t> buffer, format::Literal<int> format, int value);
void TrimRight(CString&);  ///< blanks, tabs and line ends
}  // namespace QorUtility
