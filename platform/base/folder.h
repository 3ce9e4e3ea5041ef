#pragma once
#include <filesystem>

std::filesystem::path ProgramFolder();  ///< where the running program lies
