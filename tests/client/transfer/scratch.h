/*
 * Gives a test a fresh directory below the system's temporary folder and removes it with its
 * contents at the end. Files go in and come out as raw bytes, so encodings and line ends can be
 * compared exactly.
 */
#pragma once
#include "platform/base/text.h"
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

/// A folder of one test's own.
class Scratch {
public:
    Scratch() {
        if (!mkdtemp(m_folder.data())) std::abort();
    }
    ~Scratch() { std::filesystem::remove_all(m_folder); }
    CString Path(const std::string& name) const { return FromUtf8(m_folder + "/" + name); }
    CString Put(const std::string& name, std::string_view bytes) const {
        std::ofstream(m_folder + "/" + name, std::ios::binary) << bytes;
        return Path(name);
    }
    bool Has(const std::string& name) const { return std::filesystem::exists(m_folder + "/" + name); }
    std::string Get(const std::string& name) const {
        std::ifstream file(m_folder + "/" + name, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

private:
    // The name has to end in six X, which mkdtemp replaces in place.
    std::string m_folder = std::filesystem::temp_directory_path() / "transferXXXXXX";
};
