// A transmitter of the Veyra line has a few slots, each of which shows the variable that its index names. Our screens
// share them, and give them back. Other masters may use them too, so whoever reads a slot also reads its index.
#pragma once
#include "catalogue/standins.h"
#include "platform/base/text.h"
#include <span>
#include <vector>

namespace VariableSlots {
/// The slot of each variable, or 0: the transmitter has refused it, or none is free. `mayFill`: else only those count
/// that show the variable anyway.
std::vector<int> Take(std::span<const StandIn* const>, bool mayFill);
/// By their variables. Those of a transmitter that doesn't answer stay as they are, until a slot is taken next.
void GiveBack(std::span<const int> variables);

CString IndexId(int slot);
CString ValueId(int slot);
}  // namespace VariableSlots
