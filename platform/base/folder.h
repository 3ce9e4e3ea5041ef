#pragma once
#include <filesystem>
#include <sys/types.h>

// What root makes in a user's folder ("sudo -E") belongs to that user, who would be locked out of it otherwise.
/// A folder and those above it that are missing; false when there is none in the end.
bool MakeFolder(const std::filesystem::path&, mode_t rights = 0777);
bool FlushFolder(const std::filesystem::path&);                            ///< waits until the disk has the names in it
int OpenOrCreate(const std::filesystem::path&, int flags, mode_t rights);  ///< open(2)'s answer
inline constexpr mode_t kOwnFolder = 0700, kOwnFile = 0600;                ///< the user's alone

/// Where a file that replaces this one belongs: a link stays a link, also to a file that isn't there yet.
std::filesystem::path FollowLinks(std::filesystem::path);

std::filesystem::path ExecutableFolder();  ///< where the running program lies
/// The files that came with it, to be read only: beside it in a build, in share/corvane once it is installed.
std::filesystem::path ProgramFolder();
std::filesystem::path HomeFolder();  ///< $HOME, else the one that the system has for the user
// The user's own two, made when they are asked for.
std::filesystem::path UserDataFolder();   ///< what the program keeps for itself: $XDG_DATA_HOME/corvane
std::filesystem::path DocumentsFolder();  ///< logs, reports, saved configurations: ~/Corvane
