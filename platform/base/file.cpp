#include "platform/base/file.h"
#include <cerrno>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

CFile::~CFile() { Close(); }

bool CFile::Open(const CString& path, UINT flags) {
    Close();
    int how = flags & modeReadWrite ? O_RDWR : flags & modeWrite ? O_WRONLY : O_RDONLY;
    if (flags & modeCreate) how |= O_CREAT | (flags & modeNoTruncate ? 0 : O_TRUNC);
    m_file = open(ToUtf8(path).c_str(), how | O_CLOEXEC | O_NOCTTY | O_NONBLOCK, 0666);  // a pipe must not hold us
    struct stat facts;
    if (IsOpen() && fstat(m_file, &facts) == 0 && S_ISDIR(facts.st_mode)) Close();
    m_position = 0;
    m_failed = !IsOpen();
    return IsOpen();
}
bool CFile::Close() {
    if (IsOpen()) Check(close(std::exchange(m_file, -1)) == 0);
    return !m_failed;
}
bool CFile::Check(bool succeeded) {
    if (!succeeded) m_failed = true;
    return succeeded;
}

std::size_t CFile::Read(void* into, std::size_t most) {
    std::size_t done = 0;
    while (done < most) {
        const ssize_t n = pread(m_file, static_cast<char*>(into) + done, most - done, off_t(m_position));
        if (n < 0 && errno == EINTR) continue;
        if (!Check(n >= 0) || n == 0) break;
        done += std::size_t(n), m_position += std::size_t(n);
    }
    return done;
}
bool CFile::Write(const void* bytes, std::size_t count) {
    for (std::size_t done = 0; done < count;) {
        const ssize_t n = pwrite(m_file, static_cast<const char*>(bytes) + done, count - done, off_t(m_position));
        if (n < 0 && errno == EINTR) continue;
        if (!Check(n > 0)) return false;
        done += std::size_t(n), m_position += std::size_t(n);
    }
    return true;
}
bool CFile::Flush() { return Check(fsync(m_file) == 0); }

std::uint64_t CFile::GetLength() const {
    struct stat facts;
    return fstat(m_file, &facts) == 0 ? std::uint64_t(facts.st_size) : 0;
}
bool CFile::SetLength(std::uint64_t length) { return Check(ftruncate(m_file, off_t(length)) == 0); }
