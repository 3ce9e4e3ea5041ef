/*
 * Gives the clients and the server of one application a common meeting point: a Unix socket and a
 * lock file in a folder owned by the effective user and closed to others. The constructor opens
 * the folder, then waits for an exclusive lock on the lock file, which stays held until the
 * destructor. Connect, Listen and Remove reach their files through the folder's descriptor, so
 * they depend on the constructor having opened it.
 */
#include "platform/com/place.h"
#include "platform/base/folder.h"
#include "platform/base/registry.h"
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

namespace com {
// Each half is padded to 16 digits, so the length is fixed and callers may cut the text by
// position.
std::string ToText(const GUID& g) {
    char text[33];
    std::snprintf(text, sizeof text, "%016llX%016llX", static_cast<unsigned long long>(g.hi),
                  static_cast<unsigned long long>(g.lo));
    return text;
}

/// After "su" the environment still names the first user's folder.
static bool IsOurs(const char* folder) {
    struct stat s;
    return folder && *folder && stat(folder, &s) == 0 && s.st_uid == geteuid();
}
static int OpenPrivate(const std::filesystem::path& path) {
    mkdir(path.c_str(), 0700);
    // The checks below look at the opened descriptor, not at the path, so what was checked is what
    // gets used. A symbolic link in the folder's place is refused.
    const int folder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC);
    struct stat s {};
    if (folder >= 0 && fstat(folder, &s) == 0 && s.st_uid == geteuid() && !(s.st_mode & 077)) return folder;
    if (folder >= 0) close(folder);
    return -1;
}
static int OpenFolder() {
    const char* base = std::getenv("XDG_RUNTIME_DIR");
    if (IsOurs(base)) return OpenPrivate(std::filesystem::path(base) / "corvane");
    const std::string name = "corvane-" + std::to_string(geteuid());
    const int folder = OpenPrivate("/tmp/" + name);
    return folder >= 0 ? folder : OpenPrivate(UserDataFolder() / name);  // another user may have taken the first
}
/// A server that runs with other settings has other ports behind the same names: it isn't ours.
static std::string NameOf(const GUID& application) {
    return ToText(application) + '-' + std::to_string(hash_value(RegistryFile()));
}
Place::Place(const GUID& application) : m_name(NameOf(application)), m_folder(OpenFolder()) {
    if (m_folder < 0) return;
    struct stat s {};
    // A lock can be won on a file that Remove has unlinked during the wait. Its link count is then
    // 0 and newcomers would lock another file, so the name is opened again.
    do {
        if (m_guard >= 0) close(m_guard);  // whoever held it has removed it
        m_guard = openat(m_folder, (m_name + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC | O_NOFOLLOW, 0600);
    } while (m_guard >= 0 && flock(m_guard, LOCK_EX) == 0 && fstat(m_guard, &s) == 0 && !s.st_nlink);
}
Place::~Place() {
    if (m_guard >= 0) close(m_guard);
    if (m_folder >= 0) close(m_folder);
}

template <class F>
static int WithSocket(int folder, const std::string& name, F f) {
    sockaddr_un address{AF_UNIX, {}};  // by way of the open folder: its own path may be too long for a socket
    const std::string path = "/proc/self/fd/" + std::to_string(folder) + "/" + name;
    path.copy(address.sun_path, sizeof address.sun_path - 1);
    const int s = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (s < 0 || f(s, reinterpret_cast<const sockaddr*>(&address), socklen_t(sizeof address))) return s;
    close(s);
    return -1;
}
int Place::Connect() const {
    return WithSocket(m_folder, m_name, [](int s, auto* address, auto size) { return connect(s, address, size) == 0; });
}
int Place::Listen() const {
    // A socket file outlives its server, and bind fails while the name exists.
    unlinkat(m_folder, m_name.c_str(), 0);
    return WithSocket(m_folder, m_name, [](int s, auto* address, auto size) {
        return bind(s, address, size) == 0 && listen(s, 64) == 0;
    });
}
void Place::Remove() const {
    for (const std::string& file : {m_name, m_name + ".lock"}) unlinkat(m_folder, file.c_str(), 0);
}
}  // namespace com
