// The client's core against the real servers and the simulated transmitter.
#pragma once
#include "platform/base/text.h"
#include "tests/registry.h"
#include "tests/run.h"
#include "tools/transmitter/transmitter.h"
#include <filesystem>

/// Registers a server's program for this test, with "COM1" on the transmitter.
inline bool RegisterServer(const TestRegistry& registry, const char* program, const wchar_t* key,
                           const Transmitter& transmitter) {
    setenv("XDG_RUNTIME_DIR", registry.folder().c_str(), 1);
    CRegKey(L"HKEY_LOCAL_MACHINE\\SOFTWARE\\QOR\\" + CString(key) + L"\\Ports")
        .Set({{L"COM1", FromUtf8(transmitter.port())}});
    return RunToItsEnd(std::filesystem::read_symlink("/proc/self/exe").parent_path() / program, "/RegServer") == 0;
}
