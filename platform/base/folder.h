#pragma once
#include <filesystem>

/// Where a file that replaces this one belongs: a link stays a link, also to a file that isn't there yet.
std::filesystem::path FollowLinks(std::filesystem::path);

std::filesystem::path ExecutableFolder();  ///< where the running program lies
/// The files that came with it, to be read only: beside it in a build, in share/corvane once it is installed.
std::filesystem::path ProgramFolder();
std::filesystem::path HomeFolder();  ///< $HOME, else the one that the system has for the user
// The user's own two, made when they are asked for.
std::filesystem::path UserDataFolder();   ///< what the program keeps for itself: $XDG_DATA_HOME/corvane
std::filesystem::path DocumentsFolder();  ///< logs, reports, saved configurations: ~/Corvane
