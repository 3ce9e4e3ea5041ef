// The registers that the items of one operation need, joined into requests, and what the slaves answered.
#pragma once
#include "server/core/serialscanner.h"
#include "server/modbus/serialio.h"
#include <optional>

using CBusgateSerialScanner = CSerialScanner<CBusgatePort, CBusgateDevice, CBusgateSerialIO>;

class CBusgateRangeMap {
public:
    explicit CBusgateRangeMap(bool write) : m_write(write) {}

    void Clear();
    void AddItem(CBusgateDevice&, RegisterClass, WORD first, WORD count);
    HRESULT Join();  ///< once all items are known

    /// Quality and time stamp are the worst and the latest of the answers that the registers came with. Words of a bad
    /// quality aren't set.
    HRESULT GetRegisters(CBusgateDevice&, RegisterClass, WORD first, std::span<WORD>, FILETIME& timeStamp,
                         WORD& quality) const;
    HRESULT PutRegisters(CBusgateDevice&, RegisterClass, WORD first, std::span<const WORD>, bool acts = false);
    /// What the slave said to the request with the first register. A write counts when all of its requests were
    /// confirmed: else the first answer that says otherwise.
    HRESULT GetRangeResult(CBusgateDevice&, RegisterClass, WORD first, WORD count) const;

    HRESULT GetTagResult(COPCTag&) const;
    void OnTagFailed(COPCTag&) {}  ///< a register without a value holds its request back anyway

    /// Sends every request once, the ports side by side. A read that the slave refuses is taken apart.
    HRESULT ExecutePorts(const CBusgateSerialScanner&, const std::stop_token&, const std::stop_token& givesWay);

private:
    struct Range {
        CBusgateRangeQuery query;
        std::optional<CBusgateRangeResponse> response;
    };
    struct Slave {
        CBusgateDevice& device;
        CDeviceState& state;
        CBusgateSerialIO& serial;
        const std::stop_token& stop;
        CDeviceState::Operation& operation;
        const std::chrono::steady_clock::time_point asked = std::chrono::steady_clock::now();
    };
    const Range* FindRange(CBusgateDevice&, RegisterClass, DWORD reg) const;
    HRESULT JoinRegisterSet(CBusgateDevice&, RegisterClass, const RegisterItems&);
    void RunPort(const CBusgateSerialScanner&, CBusgatePort&, const std::stop_token&, const std::stop_token& givesWay);
    static void ExecuteRange(const Slave&, Range&);
    static void Transact(const Slave&, CBusgateRangeQuery&, CBusgateRangeResponse&);
    /// A read that the slave refuses, for a register that it lacks, is repeated in halves: the others are still to be
    /// had. The device remembers what must not travel together. True when the slave answered the request as it was.
    bool ExecuteParts(const Slave&, Range, std::vector<Range>& done) const;

    const bool m_write;
    std::map<CBusgateDevice*, std::map<RegisterClass, RegisterItems>> m_items;
    std::map<CBusgateDevice*, std::vector<Range>> m_ranges;
};
