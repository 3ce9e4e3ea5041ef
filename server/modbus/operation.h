// Reading and writing items: their registers travel in joined requests.
#pragma once
#include "server/core/plannedoperation.h"
#include "server/modbus/rangemap.h"

class CBusgateScanner;
using CBusgateReadOperation = CPlannedOperation<COPCReadOperation, CBusgateRangeMap, CBusgateScanner>;
using CBusgateWriteOperation = CPlannedOperation<COPCWriteOperation, CBusgateRangeMap, CBusgateScanner>;

class CBusgateScanner : public CBusgateSerialScanner {
public:
    std::unique_ptr<COPCReadOperation> CreateReadOperation() override {
        return std::make_unique<CBusgateReadOperation>(*this);
    }
    std::unique_ptr<COPCWriteOperation> CreateWriteOperation() override {
        return std::make_unique<CBusgateWriteOperation>(*this);
    }
};
