// Reading and writing items of HART devices: what is asked of one command travels in one exchange.
#pragma once
#include "server/core/plannedoperation.h"
#include "server/core/serialscanner.h"
#include "server/hart/command.h"

class CLoopgateScanner;

class CLoopgatePlan {
public:
    explicit CLoopgatePlan(bool write) : m_write(write) {}
    void Clear() { m_ports.clear(); }
    /// E_FAIL when the device takes part with another form of the same command already.
    HRESULT AddItem(CLoopgateDataItem&);
    HRESULT Join() { return S_OK; }
    CLoopgateCommandQuery* FindQuery(const CLoopgateCommand&);

    /// The ports side by side, the commands of each one after the other. E_FAIL when the only port isn't served.
    HRESULT ExecutePorts(const CLoopgateScanner&, const std::stop_token&, const std::stop_token& givesWay);
    HRESULT GetTagResult(COPCTag&);
    void OnTagFailed(COPCTag&);

private:
    using Queries = std::map<const CLoopgateCommand*, CLoopgateCommandQuery>;
    static void RunPort(const CLoopgateScanner&, const CLoopgatePort&, Queries&, const std::stop_token&,
                        const std::stop_token& givesWay, CLoopgateCommandQuery::Clock::time_point since);
    const bool m_write;
    std::map<const CLoopgatePort*, Queries> m_ports;
};
using CLoopgateReadOperation = CPlannedOperation<COPCReadOperation, CLoopgatePlan, CLoopgateScanner>;
using CLoopgateWriteOperation = CPlannedOperation<COPCWriteOperation, CLoopgatePlan, CLoopgateScanner>;

class CLoopgateScanner : public CSerialScanner<CLoopgatePort, CLoopgateDevice, CLoopgateSerialIO> {
public:
    std::unique_ptr<COPCReadOperation> CreateReadOperation() override {
        return std::make_unique<CLoopgateReadOperation>(*this);
    }
    std::unique_ptr<COPCWriteOperation> CreateWriteOperation() override {
        return std::make_unique<CLoopgateWriteOperation>(*this);
    }
};
