// What text files are written in. A user's file may have been through an editor or a spreadsheet since the program
// wrote it.
#pragma once
#include "platform/base/text.h"

class CFile;

enum class Encoding {
    CodePage,  ///< 8-bit: code page 1252, whatever the locale
    Utf8,
    Utf16,  ///< little-endian
};
Encoding EncodingOf(std::string_view text);
Encoding EncodingOf(CFile&, Encoding ofNew);  ///< `ofNew`: while it has no text yet

inline constexpr wchar_t kByteOrderMark = L'\uFEFF';      ///< a file's signature, in either Unicode form
CString Decode(std::string_view bytes, Encoding);         ///< without a signature
std::string Encode(std::wstring_view text, Encoding);     ///< "#" for what the code page lacks
std::wstring_view CutFirstLine(std::wstring_view& text);  ///< without its line end, whichever system's it is

/// The text as a transmitter keeps it, each byte of the 8-bit form a character. What the code page lacks stays.
CString ToLineText(CString text);
