// One HART command of an operation: its request with all fields that were asked for, and what came back.
#pragma once
#include "platform/com/opctypes.h"
#include "server/core/answers.h"
#include "server/core/devicestate.h"
#include "server/hart/nodes.h"
#include "server/hart/serialio.h"
#include <stop_token>

class CLoopgateCommandResponse {
public:
    enum class State { Answered, Suspended, LineFailed, NoReply };

    CLoopgateCommandResponse(FILETIME begun, State state) : m_timeStamp(begun), m_state(state) {}
    CLoopgateCommandResponse(FILETIME begun, const HartFrameRecord& reply)
        : m_timeStamp(begun), m_state(State::Answered), m_reply(reply) {}

    HRESULT GetStatusCode() const;
    bool HasData() const { return GetStatusQuality() == OPC_QUALITY_GOOD; }
    bool IsConfirmed() const;  ///< the transmitter did as it was asked, perhaps with a remark
    /// Succeeds without bytes when there are none: the quality says why. E_FAIL for a field beyond the reply's end.
    HRESULT GetItemBytes(WORD offset, std::span<BYTE> bytes, FILETIME& timeStamp, WORD& quality) const;

private:
    WORD GetStatusQuality() const;
    FILETIME m_timeStamp;
    State m_state;
    std::optional<HartFrameRecord> m_reply;
};

class CLoopgateCommandQuery {
public:
    CLoopgateCommandQuery(CLoopgateCommand& command, bool write) : m_command(command), m_write(write) {}
    void AttachField(CLoopgateDataItem&);

    // ---- before a write
    HRESULT SetValueBytes(CLoopgateDataItem&, std::span<const BYTE>);
    void Spoil() { m_spoilt = true; }  ///< a value couldn't be placed: the next execution sends nothing

    using Clock = std::chrono::steady_clock;
    /// Null for either: nothing is sent. What only asks may get the answer to the same request of another, or an
    /// earlier one, if that was sent after `since`.
    void Execute(CDeviceState*, CLoopgateSerialIO*, const std::stop_token& = {},
                 Clock::time_point since = Clock::now());

    // ---- of the last execution
    Clock::time_point GetSent() const { return m_sent; }  ///< the request that its answer belongs to
    Clock::duration GetCost() const { return m_cost; }    ///< what the last request of its own took, with its turn
    HRESULT GetStatusCode() const { return m_response ? m_response->GetStatusCode() : m_notSent; }
    HRESULT GetItemBytes(WORD offset, std::span<BYTE> bytes, FILETIME& timeStamp, WORD& quality) const;

private:
    struct Field {
        CLoopgateDataItem* item;
        Bytes written = {};  ///< in this operation; else what the item holds from earlier ones counts
    };
    void KeepWritten();
    HRESULT PackRequest(Bytes& data) const;
    bool UseReply(const std::optional<CLoopgateDevice::KeptReply>&);
    std::optional<CLoopgateDevice::Question> GetQuestion() const;  ///< none for what changes something
    void ShareReply(const std::optional<CLoopgateDevice::Question>&);
    HRESULT RunTransaction(CDeviceState&, CLoopgateSerialIO&, const std::stop_token&,
                           const std::optional<CLoopgateDevice::Question>&);

    CLoopgateCommand& m_command;
    const bool m_write;
    std::map<WORD, Field> m_requestFields;     // by selector
    std::optional<HartIdentity> m_writtenFor;  ///< whom the client has written to, if that was known
    bool m_spoilt = false;
    Clock::time_point m_sent = Clock::now();
    Clock::duration m_cost{};
    HRESULT m_result = E_FAIL;  ///< a read that wasn't sent for want of request data still succeeds, without a response
    HRESULT m_notSent = kNotAnswered;
    std::optional<CLoopgateCommandResponse> m_response;
};
