#include "platform/base/folder.h"
#include <cstdlib>
#include <pwd.h>
#include <unistd.h>

std::filesystem::path ExecutableFolder() {
    std::error_code error;
    return std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
}
std::filesystem::path ProgramFolder() {
    std::error_code error;
    const auto installed = ExecutableFolder().parent_path() / "share/corvane/program";
    return is_directory(installed, error) ? installed : ExecutableFolder();
}

static std::filesystem::path Named(const char* variable) {
    const char* path = std::getenv(variable);
    return path && *path == '/' ? path : "";
}
std::filesystem::path HomeFolder() {
    const auto home = Named("HOME");
    const passwd* user = home.empty() ? getpwuid(getuid()) : nullptr;
    return user ? user->pw_dir : home.empty() ? "/" : home;
}
static std::filesystem::path Made(std::filesystem::path folder) {
    std::error_code ignored;  // whoever opens a file there finds out
    std::filesystem::create_directories(folder, ignored);
    return folder;
}
std::filesystem::path UserDataFolder() {
    const auto data = Named("XDG_DATA_HOME");
    return Made((data.empty() ? HomeFolder() / ".local/share" : data) / "corvane");
}
std::filesystem::path DocumentsFolder() { return Made(HomeFolder() / "Corvane"); }

std::filesystem::path FollowLinks(std::filesystem::path path) {
    constexpr int kMostLinks = 40;  // the system's own limit
    std::error_code error;
    for (int i = 0; i < kMostLinks && is_symlink(path, error); ++i)
        path = path.parent_path() / read_symlink(path, error);
    return path;
}
