// What the client database says about the connected transmitter's transfer.
#pragma once
#include "client/transfer/filter.h"
#include "platform/base/text.h"
#include <vector>

struct TransferRecord {
    CString name;         ///< of a register
    CString hartFieldId;  ///< the field that reads or writes it; empty when it doesn't travel over HART
    CString hartItemId;   ///< "COM1...."; empty when the transmitter lacks that field
};
/// The only registers that a transfer reads or writes, in their order. On the user-interface thread.
std::vector<TransferRecord> ReadTransferRecords(Direction);
