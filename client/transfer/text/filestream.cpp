/*
 * Reads and writes text lines in the encoding that Open settles on, which is detected where the
 * file can be read and else follows the flags. Reading collects bytes up to a line feed and
 * decodes them together; writing encodes the text and puts the signature before the first UTF-16
 * text.
 */
#include "client/transfer/text/filestream.h"
#include <algorithm>

bool CFileStream::Open(const CString& path, UINT flags) {
    // Appending needs the encoding of what is there already, and finding it needs read access.
    if (flags & modeNoTruncate) flags |= modeReadWrite;
    if (!CFile::Open(path, flags)) return false;
    m_encoding = flags & writeUnicode ? Encoding::Utf16 : Encoding::CodePage;
    const bool isReadable = flags & modeReadWrite || !(flags & modeWrite);
    if (isReadable) m_encoding = EncodingOf(*this, m_encoding);
    Seek(0);
    return true;
}

/// The bytes up to and with the next line feed, which is as wide as a character.
std::string CFileStream::ReadThrough(std::string_view lineFeed, std::size_t most) {
    const std::uint64_t start = GetPosition();
    std::string bytes;
    char block[256];
    for (std::size_t at = 0; const std::size_t count = Read(block, std::min(sizeof block, most - bytes.size()));) {
        bytes.append(block, count);
        // Steps as wide as a character keep UTF-16 aligned: in 05 0A 00 01 the bytes 0A 00 belong
        // to two characters and are no line feed.
        for (; at < bytes.size(); at += lineFeed.size())
            if (bytes.compare(at, lineFeed.size(), lineFeed) == 0) {
                bytes.resize(at + lineFeed.size());
                // The block may reach into the next lines, so the position goes back to just
                // behind this one.
                Seek(start + bytes.size());
                return bytes;
            }
    }
    return bytes;
}
bool CFileStream::ReadString(CString& line) {
    constexpr std::size_t kLongestPiece = 4095;
    const std::size_t most = m_encoding == Encoding::Utf16 ? CString::npos : kLongestPiece;
    line = Decode(ReadThrough(Encode(L"\n", m_encoding), most), m_encoding);
    // Tested before the line end is cut off, so an empty line still counts as read.
    if (line.empty()) return false;
    if (line.ends_with(L'\n')) line.pop_back();
    if (line.ends_with(L'\r')) line.pop_back();
    return true;
}

bool CFileStream::WriteString(std::wstring_view text) {
    if (!IsOpen()) return false;
    std::string bytes = Encode(text, m_encoding);
    if (m_encoding == Encoding::Utf16 && GetPosition() == 0) bytes.insert(0, Encode({&kByteOrderMark, 1}, m_encoding));
    return CFile::Write(bytes.data(), bytes.size());
}
