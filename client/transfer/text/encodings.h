// The two encodings of the client's text files. The 8-bit one is code page 1252, whatever the locale.
#pragma once
#include "platform/base/text.h"

CString MultiByteToWide(std::string_view bytes);
std::string WideToMultiByte(std::wstring_view text);  ///< "#" for what the code page lacks
/// The text as a transmitter keeps it, each byte of the 8-bit form a character. What the code page lacks stays.
CString ToLineText(CString text);
CString FromUtf16(std::string_view bytes);  ///< little-endian; half a pair becomes U+FFFD
std::string ToUtf16(std::wstring_view text);
