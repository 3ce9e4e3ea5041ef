// The codes of kinds/statuscode.h, worked out the same way over both protocols.
#pragma once
#include <array>

class ClientSideItem;

/// By the quality of an item that is always read.
int ConnectionStatusOf(const ClientSideItem*);
bool IsPresent(const ClientSideItem*);  ///< its last answer brought a value: a busy transmitter's doesn't

/// The status bytes 00 to 05 and 15 of HART command 48. Over Modbus they are halves of the status words.
using StatusBytes = std::array<int, 7>;
/// Which bits are alarms depends on the model.
int FaultStatusOf(const StatusBytes&);
