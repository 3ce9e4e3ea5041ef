#include "platform/base/namedmutex.h"
#include "platform/base/registry.h"
#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

CNamedMutex::CNamedMutex(std::wstring_view name) {
    const std::filesystem::path folder = RegistryFile().parent_path();  // tests have one of their own
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    m_file = open((folder / (ToUtf8(name) + ".lock")).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    m_owned = m_file < 0 || flock(m_file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}
CNamedMutex::~CNamedMutex() {
    if (m_file >= 0) close(m_file);
}
