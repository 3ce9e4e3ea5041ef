// The client's text file. A new one is 8-bit text or, behind the signature FF FE, UTF-16LE.
#pragma once
#include "platform/base/encodings.h"
#include "platform/base/file.h"

/// Writes go straight to the file, and nowhere while it is closed. Whether all of them arrived, HasFailed and Close
/// say.
class CFileStream : public CFile {
public:
    enum : UINT { writeUnicode = 0x20000 };  ///< a new file, else in code page 1252

    /// What stands there is read, and with modeNoTruncate goes on, in whatever it is written.
    bool Open(const CString& path, UINT flags) override;
    /// Without its line end; false at the end of the file. An 8-bit line comes in pieces of 4095 bytes at most.
    bool ReadString(CString& line);

    Encoding GetEncoding() const { return m_encoding; }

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
    Encoding m_encoding = Encoding::CodePage;
};
