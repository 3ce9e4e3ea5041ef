// How one setting gets from the transmitter or to it. What fails goes into the log.
#pragma once
#include "client/device/connection/proxyserver.h"
#include "client/device/delivery/pause.h"
#include "client/transfer/errorlog.h"
#include "client/transfer/records.h"
#include <atomic>
#include <functional>
#include <map>
#include <memory>

class QorGroup;

struct RoadContext {
    QorGroup& group;  ///< the road's alone
    QorTransmitter& transmitter;
    const ItemFilter& filter;
    const ConfigFile& file;  ///< of a send
    ErrorLog& log;
};

/// By a register's name, as the file has them.
using Settings = std::map<CString, CString>;

class Road : protected RoadContext {
public:
    explicit Road(const RoadContext& context) : RoadContext(context) {}
    virtual ~Road() = default;
    virtual std::optional<CString> Load(const TransferRecord&) = 0;  ///< the value for the file
    virtual bool Send(const TransferRecord&, const ItemLine&) = 0;   ///< true: confirmed
    /// After the last line: logs where the transmitter has another value, the nearest possible one, say. False when it
    /// doesn't answer any more, or the user stops. `tell` learns how many are through.
    virtual bool Compare(const Settings& ofFile, const std::atomic<bool>& stop,
                         const std::function<void(int)>& tell) = 0;
    virtual void Refuse(const ItemLine&) = 0;  ///< a line whose register is none of this transmitter's transfer
    bool isLocked = false;                     ///< the transmitter is write-protected, and says so

protected:
    static constexpr int kTries = 5;
    /// `step` answers a result code.
    template <class Step>
    static bool Retry(Step step, int tries = kTries, const std::atomic<bool>& stop = false) {
        constexpr int kPauseMs = 1000;
        for (int i = 0; i < tries && !stop; ++i) {
            if (!step()) return true;
            PauseForDevice(kPauseMs);
            GetProxyServer().LiftSuspension();
        }
        return false;
    }
};
std::unique_ptr<Road> MakeModbusRoad(const RoadContext&);
std::unique_ptr<Road> MakeHartRoad(const RoadContext&);
