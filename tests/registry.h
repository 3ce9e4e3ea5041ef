// A settings file and a home folder of the test's own, also for the programs that it starts.
#pragma once
#include "platform/base/registry.h"
#include <cstdlib>
#include <fstream>

class TestRegistry {
public:
    TestRegistry() {
        if (const char* before = std::getenv("CORVANE_SETTINGS")) m_before = before;
        char name[] = "/tmp/corvane-settings-XXXXXX";
        m_folder = mkdtemp(name);
        setenv("CORVANE_SETTINGS", (m_folder / "settings").c_str(), 1);
        setenv("HOME", m_folder.c_str(), 1);  // for good: no test goes back to the user's
        unsetenv("XDG_DATA_HOME");
    }
    TestRegistry(const TestRegistry&) = delete;
    ~TestRegistry() {
        std::error_code error;
        do std::filesystem::remove_all(m_folder, error);
        while (error == std::errc::directory_not_empty);  // a server that ends still writes there
        setenv("CORVANE_SETTINGS", m_before.c_str(), 1);
    }
    const std::filesystem::path& folder() const { return m_folder; }
    std::string Read() const {
        std::ifstream file(RegistryFile());
        return {std::istreambuf_iterator<char>(file), {}};
    }
    void Write(std::string_view text) const { std::ofstream(RegistryFile()) << text; }

private:
    std::filesystem::path m_folder;
    std::string m_before = "/dev/null/settings";  // never the user's own
};
