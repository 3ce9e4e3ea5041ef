#pragma once
#include <filesystem>

std::filesystem::path ProgramFolder();  ///< where the running program lies
// The user's own two, made when they are asked for.
std::filesystem::path UserDataFolder();   ///< what the program keeps for itself: $XDG_DATA_HOME/corvane
std::filesystem::path DocumentsFolder();  ///< logs, reports, saved configurations: ~/Corvane
