/*
 * Wraps a file descriptor with a position of its own and a failure flag that lasts until the next
 * Open. Reads and writes start at that position and move it, so Seek needs no system call. Open
 * claims a file before it empties it.
 */
#include "platform/base/file.h"
#include "platform/base/folder.h"
#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

CFile::~CFile() { Close(); }

/// A plain file has one writer at a time. A file system without locks has no say in that.
static bool Claim(int file, bool toWrite, bool toEmpty) {
    struct stat facts;
    if (fstat(file, &facts) != 0 || S_ISDIR(facts.st_mode)) return false;
    if (!S_ISREG(facts.st_mode) || !toWrite) return true;
    // Doesn't wait for the other writer but refuses at once. Closing the file gives the lock up.
    if (flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) return false;
    // Emptied after the lock was tried, so a file that another writer has locked keeps its
    // content.
    return !toEmpty || ftruncate(file, 0) == 0;
}

bool CFile::Open(const CString& path, UINT flags) {
    Close();
    const int how = flags & modeReadWrite ? O_RDWR : flags & modeWrite ? O_WRONLY : O_RDONLY;
    const bool creates = flags & modeCreate;
    constexpr int kAlways = O_CLOEXEC | O_NOCTTY | O_NONBLOCK;  // a pipe must not hold us
    m_file = creates ? OpenOrCreate(ToUtf8(path), how | kAlways, 0666) : open(ToUtf8(path).c_str(), how | kAlways);
    if (IsOpen() && !Claim(m_file, how != O_RDONLY, creates && !(flags & modeNoTruncate))) Close();
    m_position = 0;
    // Also drops a failure left over from the file before.
    m_failed = !IsOpen();
    return IsOpen();
}
bool CFile::Close() {
    // m_file is -1 before close runs, so a second Close, such as the destructor's, closes nothing.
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
        // 0 is the end of the file and no failure.
        if (!Check(n >= 0) || n == 0) break;
        done += std::size_t(n), m_position += std::size_t(n);
    }
    return done;
}
bool CFile::Write(const void* bytes, std::size_t count) {
    for (std::size_t done = 0; done < count;) {
        const ssize_t n = pwrite(m_file, static_cast<const char*>(bytes) + done, count - done, off_t(m_position));
        if (n < 0 && errno == EINTR) continue;
        // 0 counts as a failure here, or the loop might not end.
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
