#pragma once
#include <filesystem>

enum : int { ParentLogo = 322, MakerLogo = 324 };  ///< of the program's picture table

bool SaveBitmapResource(int logo, const std::filesystem::path&);
