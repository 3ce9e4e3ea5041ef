// The client's core against the real servers and the simulated transmitter.
#pragma once
#include "client/device/connection/proxyserver.h"
#include "platform/base/ports.h"
#include "tests/registry.h"
#include "tools/transmitter/transmitter.h"

/// Puts the transmitter behind "COM1", for servers of this test's own.
inline void PlugIn(const TestRegistry& registry, const Transmitter& transmitter) {
    setenv("XDG_RUNTIME_DIR", registry.folder().c_str(), 1);
    CRegKey(kPortsKey).Set({{L"COM1", FromUtf8(transmitter.port())}});
    UseShippedServers();
}
