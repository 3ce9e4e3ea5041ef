// Which variables the transmitter's chosen trigger captures. An index register chooses the slot, so that all of them
// together take seconds.
#pragma once
#include "client/logging/devicedatalogger.h"
#include <atomic>
#include <functional>
#include <optional>

inline constexpr int kStorageSlots = 32;
struct StorageSlot {
    int slot, variable;
};

/// Reads the slots in use, or writes what they shall hold.
struct SlotSeries {
    const int trigger;                            ///< whose slots they are
    std::optional<std::vector<int>> wanted = {};  ///< variables to write; the slots behind are emptied
    std::vector<StorageSlot> found = {};          ///< by a read
    DWORD result = 0;                             ///< a failure ends it
    std::atomic<int> next = 0;
    bool IsOver() const { return next >= kStorageSlots; }

    /// Asks before each slot. After a no it answers QOR_S_READ_SUSPENDED, and the next call goes on there.
    DWORD Run(DeviceDataLoggerGroup&, const std::function<bool()>& mayGoOn);
};
