// The status bar's codes, worked out the same way over both protocols.
#pragma once
#include <array>

class ClientSideItem;

/// By the quality of an item that is always read: 1 good, 3 communication error, 7 undetermined.
int ConnectionStatusOf(const ClientSideItem*);
bool IsPresent(const ClientSideItem*);  ///< its last answer brought a value: a busy transmitter's doesn't

/// The status bytes 00 to 05 and 15 of HART command 48. Over Modbus they are halves of the status words.
using StatusBytes = std::array<int, 7>;
/// 4 no alarm, 5 alarm, 6 undetermined. Which bits are alarms depends on the model.
int FaultStatusOf(const StatusBytes&);
