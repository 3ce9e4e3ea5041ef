/*
 * Finds and makes the folders that the program uses, and opens files so that a new one gets the
 * right owner. What a root process makes is handed to the owner of the folder around it. The
 * user's folders come from the environment where it names an absolute path, else from the home
 * folder or the system's user record.
 */
#include "platform/base/folder.h"
#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

static void GiveToOwnerOf(const std::filesystem::path& folder, int made) {
    struct stat facts;
    const bool isUsers = geteuid() == 0 && stat(folder.empty() ? "." : folder.c_str(), &facts) == 0 && facts.st_uid;
    if (isUsers && fchown(made, facts.st_uid, facts.st_gid) != 0) return;  // a drive without owners
}
bool MakeFolder(const std::filesystem::path& folder, mode_t rights) {
    std::error_code error;
    if (folder.empty() || is_directory(folder, error)) return true;
    // Parents come first: for /a/b/c with just /a there, it makes /a/b and then /a/b/c. The
    // recursion ends at a folder that exists or at an empty path.
    if (!MakeFolder(folder.parent_path(), rights)) return false;
    if (mkdir(folder.c_str(), rights) != 0) return is_directory(folder, error);  // another program was faster
    const int made = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC);
    if (made < 0) return false;
    GiveToOwnerOf(folder.parent_path(), made);
    close(made);
    return true;
}
bool FlushFolder(const std::filesystem::path& folder) {
    const int opened = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    const bool isDone = opened >= 0 && fsync(opened) == 0;
    if (opened >= 0) close(opened);
    return isDone;
}
int OpenOrCreate(const std::filesystem::path& path, int flags, mode_t rights) {
    // O_EXCL tells a file made here from one that was there before, whose owner must stay.
    const int made = open(path.c_str(), flags | O_CREAT | O_EXCL | O_CLOEXEC, rights);
    if (made < 0 && errno == EEXIST) return open(path.c_str(), flags | O_CREAT | O_CLOEXEC, rights);
    if (made >= 0) GiveToOwnerOf(path.parent_path(), made);
    return made;
}

std::filesystem::path ExecutableFolder() {
    std::error_code error;
    return std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
}
std::filesystem::path ProgramFolder() {
    std::error_code error;
    // For /opt/x/bin/corvane this is /opt/x/share/corvane/program.
    const auto installed = ExecutableFolder().parent_path() / "share/corvane/program";
    return is_directory(installed, error) ? installed : ExecutableFolder();
}

static std::filesystem::path Named(const char* variable) {
    const char* path = std::getenv(variable);
    // A relative path counts as unset, since its meaning would change with the current folder.
    return path && *path == '/' ? path : "";
}
std::filesystem::path HomeFolder() {
    const auto home = Named("HOME");
    const passwd* user = home.empty() ? getpwuid(getuid()) : nullptr;
    return user ? user->pw_dir : home.empty() ? "/" : home;
}
std::filesystem::path UserDataFolder() {
    const auto data = Named("XDG_DATA_HOME");
    const auto folder = (data.empty() ? HomeFolder() / ".local/share" : data) / "corvane";
    MakeFolder(folder, kOwnFolder);  // without it, whoever opens a file there finds out
    return folder;
}
std::filesystem::path DocumentsFolder() {
    const auto folder = HomeFolder() / "Corvane";
    MakeFolder(folder);
    return folder;
}

std::filesystem::path FollowLinks(std::filesystem::path path) {
    constexpr int kMostLinks = 40;  // the system's own limit
    std::error_code error;
    // An absolute target replaces the whole path, a relative one is taken from the link's folder:
    // /a/b pointing to ../c gives /a/../c.
    for (int i = 0; i < kMostLinks && is_symlink(path, error); ++i)
        path = path.parent_path() / read_symlink(path, error);
    return path;
}
