// The client's text file: 8-bit text, or UTF-16LE behind the signature FF FE.
#pragma once
#include "platform/base/file.h"

/// Writes go straight to the file, and nowhere while it is closed. Whether all of them arrived, HasFailed and Close
/// say.
class CFileStream : public CFile {
public:
    enum : UINT { writeUnicode = 0x20000 };

    /// Only a file that is opened with typeText, and neither to create nor only to write it, can be read as UTF-16.
    bool Open(const CString& path, UINT flags) override;
    /// Without its line end; false at the end of the file. An 8-bit line comes in pieces of 4095 bytes at most.
    bool ReadString(CString& line);

    bool WriteString(std::wstring_view text);
    using CFile::Write;
    bool Write(std::wstring_view text) { return WriteString(text); }
    bool WriteLine(std::wstring_view text) { return WriteString(CString(text) + L"\r\n"); }
    CFileStream& operator<<(std::wstring_view text) { return WriteString(text), *this; }
    CFileStream& operator<<(wchar_t c) { return *this << CString(1, c); }
    CFileStream& operator<<(int number) { return *this << Format(L"%d", number); }
    CFileStream& operator<<(unsigned number) { return *this << Format(L"%u", number); }
    CFileStream& operator<<(double number) { return *this << Format(L"%f", number); }

private:
    std::string ReadThrough(std::string_view lineFeed, std::size_t most);
    bool m_readsUnicode = false, m_writesUnicode = false;
};
