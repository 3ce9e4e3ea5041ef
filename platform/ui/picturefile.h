#pragma once
#include "platform/ui/picture.h"
#include <filesystem>
#include <functional>

/// Draws on white and writes the file, whole or not at all. Its ending chooses the format: .png, .jpg or .bmp.
bool SaveDrawing(const std::filesystem::path&, CPoint size, const std::function<void(CDC&)>& draw);
