// One request of consecutive registers of one slave, and its answer.
#pragma once
#include "server/core/answers.h"
#include "server/modbus/frame.h"
#include <map>
#include <set>
#include <span>

struct BlockLimits {
    WORD count = 0;                ///< most in one request; 0 counts as 1
    WORD gap = 0;                  ///< unrequested registers that a request may bridge
    WORD page = 0;                 ///< no request crosses a multiple of it; 0: no pages
    std::set<DWORD> borders = {};  ///< a request that reaches one of these registers begins there
};

struct CBusgateRangeData {
    bool write = false;
    RegisterClass registerClass = RegisterClass::HoldingRegister;
    WORD start = 0;  ///< numbered from 1; the line counts from 0
    WORD count = 0;

    bool Holds(RegisterClass c, DWORD reg) const {
        return c == registerClass && reg >= start && reg < DWORD(start) + count;
    }
};

/// Items of one table: how many registers each has, by its first one.
using RegisterItems = std::map<WORD, WORD>;

/// Joins items into as few ranges as the limits allow, in ascending order. An item that fits into one isn't divided:
/// its registers would be of different moments.
std::vector<CBusgateRangeData> JoinItems(const RegisterItems&, RegisterClass, bool write, const BlockLimits&);
/// Two ranges that have about half of the registers each and divide no item; none when there is but one item.
std::vector<CBusgateRangeData> Halve(const CBusgateRangeData&, const RegisterItems&);

class CBusgateRangeQuery : public CBusgateRangeData {
public:
    explicit CBusgateRangeQuery(const CBusgateRangeData& range) : CBusgateRangeData(range) {}

    HRESULT PackRead(BYTE slave);
    HRESULT PackWrite(BYTE slave);
    void SetAddress(BYTE slave) { m_pdu[0] = slave; }  ///< keeps the values placed so far
    void ForgetValues() {
        m_placed.assign(write ? count : 0, false);
        acts = false;
    }
    bool acts = false;  ///< it is sent once: when the answer is lost, it may have acted all the same

    HRESULT PutRegisters(DWORD reg, std::span<const WORD> words);
    HRESULT PutCoils(DWORD reg, std::span<const WORD> values);  ///< anything but 0 is on
    /// A write may only be sent when every register of it was given a value.
    bool IsComplete() const;

    const Bytes& Pdu() const { return m_pdu; }

private:
    bool Place(DWORD reg, std::size_t values, std::size_t& index);
    Bytes m_pdu;
    std::size_t m_values = 0;  ///< where the first value stands in the PDU
    std::vector<bool> m_placed;
};

class CBusgateRangeResponse : public CBusgateRangeData {
public:
    CBusgateRangeResponse(const CBusgateRangeData& query, FILETIME begun)
        : CBusgateRangeData(query), m_timeStamp(begun) {}

    void SetReply(const Bytes& pdu) { m_isAsked = true, m_pdu = pdu; }  ///< empty: none came

    FILETIME GetTimeStamp() const { return m_timeStamp; }
    WORD GetQuality() const;
    HRESULT GetResultCode() const;

    /// Both succeed without values when there are none: the quality says why.
    HRESULT GetRegisters(DWORD reg, std::span<WORD> words, bool reverseBits) const;
    HRESULT GetBits(DWORD reg, std::span<WORD> bits) const;

private:
    bool IsException() const { return m_pdu[1] & kExceptionBit; }
    bool HasValues() const { return !m_pdu.empty() && !IsException(); }
    bool Covers(DWORD reg, std::size_t n) const { return !write && reg >= start && reg - start + n <= count; }
    FILETIME m_timeStamp;
    bool m_isAsked = false;
    Bytes m_pdu;
};
