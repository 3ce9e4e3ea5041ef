// Which requests may still be answered. An answer repeats its request's slave and function, but not which registers
// were asked for: so a request goes out only while no other one to that slave, of that function, is open. No port or
// clock inside.
#pragma once
#include "server/modbus/frame.h"
#include <chrono>
#include <map>
#include <optional>
#include <vector>

class CModbusLedger {
public:
    using Time = std::chrono::steady_clock::time_point;
    using Duration = std::chrono::steady_clock::duration;

    void OnLineOpened();  ///< it may be another adapter

    /// False: what is open must end first, by the answer to a fence.
    bool MayGo(const Bytes& request, Time now);
    Bytes MakeFence(BYTE slave) const;              ///< a read whose answer can't be taken for another's
    void Enter(const Bytes& request, Time sentBy);  ///< it goes out, and has left the line by then

    enum class Owner {
        Latest,  ///< the request that was entered last
        Ours,    ///< an earlier one
        Echo,    ///< nobody's answer
        Nobody,  ///< noise, or another master: the latest request has to be repeated, whatever comes now
    };
    Owner End(const Bytes& pdu, Time began);  ///< what was heard; empty when it isn't sound

    const Bytes& GetLatest() const { return m_latest; }  ///< empty before the first request
    bool IsDisturbed() const { return m_isDisturbed; }   ///< since the latest request
    std::optional<Time> GetAnswerBy(BYTE slave) const;   ///< the last one that is open should be answered by then
    /// The slave's longest of late, with a reserve. What it stores takes longer than what it tells.
    Duration GetAnswerTime(const Bytes& pdu) const;

private:
    struct Request {
        Bytes pdu;
        int answers;  ///< that may come: as many as it was sent
        Time firstSentBy, sentBy;
        Time begun = {};  ///< by the slave at the earliest, if something else was answered after that
    };
    const Request* FindLast(BYTE slave) const;

    std::vector<Request> m_open;                        ///< in the order in which they went out
    std::map<std::pair<BYTE, bool>, Duration> m_paces;  ///< by slave, and whether it is written to
    Bytes m_latest;
    std::optional<bool> m_echoes;  ///< whether the adapter hands back what it sends
    bool m_isEchoed = false, m_isDisturbed = false;
};
