#include "platform/base/namedmutex.h"
#include "platform/base/folder.h"
#include "platform/base/registry.h"
#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

CNamedMutex::CNamedMutex(std::wstring_view name) {
    const std::filesystem::path folder = RegistryFile().parent_path();  // tests have one of their own
    MakeFolder(folder, kOwnFolder);
    m_file = OpenOrCreate(folder / (ToUtf8(name) + ".lock"), O_RDWR, kOwnFile);
    m_owned = m_file < 0 || flock(m_file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}
CNamedMutex::~CNamedMutex() {
    if (m_file >= 0) close(m_file);
}
