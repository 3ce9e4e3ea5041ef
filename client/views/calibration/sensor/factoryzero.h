#pragma once
#include "client/device/connection/transmitter.h"

/// Whether the connected transmitter keeps the zero that the factory found, and can go back to it.
inline bool HasFactoryZero() {
    const auto t = Session().GetTransmitter();
    return t && t->IsLaterGeneration() && !t->HasEnhancedCore();
}
