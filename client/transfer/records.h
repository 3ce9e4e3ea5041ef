// What the client database says about the connected transmitter's transfer.
#pragma once
#include "client/transfer/filter.h"
#include "platform/base/text.h"
#include <vector>

struct TransferRecord {
    CString name, id;  ///< of a register
};
/// The only registers that a transfer reads or writes, in their order. On the user-interface thread.
std::vector<TransferRecord> ReadTransferRecords();

CString FindHartFieldId(const TransferRecord&, Direction);  ///< empty when it doesn't travel over HART
CString FindHartItemId(const CString& fieldId);             ///< "COM1...."; empty when there is no such field
