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

/// Reads the slots in use, or writes them all.
struct SlotSeries {
    std::optional<std::vector<int>> wanted = {};  ///< variables to write; the slots behind are emptied
    std::vector<StorageSlot> found = {};          ///< by a read. One that is refused is skipped
    int next = 0;
    DWORD result = 0;  ///< the first failure
    std::atomic<bool> isOver = false;

    /// Asks before each slot. After a no it answers QOR_S_READ_SUSPENDED, and the next call goes on there.
    DWORD Run(DeviceDataLoggerGroup&, const std::function<bool()>& mayGoOn);
};
