/*
 * Turns a window into the bytes of its saved picture, by way of a temporary file.
 */
#pragma once
#include "platform/ui/window.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>
#include <unistd.h>

/// What it shows, to be compared.
inline std::string PictureOf(const CWnd& window) {
    // The process id keeps test programs that run side by side apart.
    const auto file = std::filesystem::temp_directory_path() / ("window" + std::to_string(getpid()) + ".png");
    EXPECT_TRUE(window.SavePicture(file.string()));
    std::ostringstream bytes;
    bytes << std::ifstream(file).rdbuf();
    std::filesystem::remove(file);
    return bytes.str();
}
