// A transmitter of the Veyra line has a few slots, each of which shows the variable that its index names. Our screens
// share them, and give them back. Other masters may use them too, so whoever reads a slot also reads its index.
#pragma once
#include "catalogue/standins.h"
#include "platform/base/text.h"
#include "platform/base/types.h"
#include <memory>
#include <optional>
#include <span>
#include <vector>

struct VariableSlot {
    int number, variable;
};
/// Whoever has one uses the slot. It is free when nobody does.
using SlotClaim = std::shared_ptr<const VariableSlot>;

namespace VariableSlots {
/// A slot for each variable, or null: the transmitter has refused it, or none is free. `mayFill`: else only those count
/// that show the variable anyway. Nothing while the transmitter is silent or busy.
std::optional<std::vector<SlotClaim>> Take(std::span<const StandIn* const>, bool mayFill);
/// Those that are free get their former indexes. Waits for the transmitter, but not in a silence: then they stay as
/// they are until the next call.
DWORD GiveBack();
bool AreOwed();  ///< a free one still shows what a screen wanted

CString IndexId(int slot);
CString ValueId(int slot);
}  // namespace VariableSlots
