#include "client/transfer/text/filestream.h"
#include "client/transfer/text/encodings.h"
#include <algorithm>

namespace {
constexpr std::string_view kSignature = "\xFF\xFE", kWideLineFeed("\n\0", 2);
constexpr std::size_t kLongestPiece = 4095;
}  // namespace

bool CFileStream::Open(const CString& path, UINT flags) {
    m_readsUnicode = false;
    m_writesUnicode = flags & writeUnicode;
    if (!CFile::Open(path, flags)) return false;
    if ((flags & (typeText | modeCreate | modeWrite)) == typeText) {
        char first[2];
        m_readsUnicode = std::string_view(first, Read(first, sizeof first)) == kSignature;
        Seek(0);
    }
    return true;
}

/// The bytes up to and with the next line feed, which is as wide as a character.
std::string CFileStream::ReadThrough(std::string_view lineFeed, std::size_t most) {
    const std::uint64_t start = GetPosition();
    std::string bytes;
    char block[256];
    for (std::size_t at = 0; const std::size_t count = Read(block, std::min(sizeof block, most - bytes.size()));) {
        bytes.append(block, count);
        for (; at < bytes.size(); at += lineFeed.size())
            if (bytes.compare(at, lineFeed.size(), lineFeed) == 0) {
                bytes.resize(at + lineFeed.size());
                Seek(start + bytes.size());
                return bytes;
            }
    }
    return bytes;
}
bool CFileStream::ReadString(CString& line) {
    if (m_readsUnicode && GetPosition() == 0) Seek(kSignature.size());
    line = m_readsUnicode ? FromUtf16(ReadThrough(kWideLineFeed, std::string::npos))
                          : MultiByteToWide(ReadThrough("\n", kLongestPiece));
    if (line.empty()) return false;
    if (line.ends_with(L'\n')) line.pop_back();
    if (line.ends_with(L'\r')) line.pop_back();
    return true;
}

bool CFileStream::WriteString(std::wstring_view text) {
    if (!IsOpen()) return false;
    std::string bytes = m_writesUnicode ? ToUtf16(text) : WideToMultiByte(text);
    if (m_writesUnicode && GetPosition() == 0) bytes.insert(0, kSignature);
    return CFile::Write(bytes.data(), bytes.size());
}
