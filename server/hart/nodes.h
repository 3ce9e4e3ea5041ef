// HART's address space: port, device, command, data item. An item is one field of one command.
#pragma once
#include "platform/opc/dataitem.h"
#include "server/core/nodes.h"
#include "server/hart/ledger.h"
#include <chrono>
#include <map>
#include <mutex>
#include <optional>
#include <span>

class CLoopgateCommand;
class CLoopgateCommandResponse;
class CLoopgateDataItem;
class CLoopgateDevice;

class CLoopgatePort : public CServerPort {
public:
    static constexpr bool hasOneTransmitter = true;             ///< its devices are sets of one transmitter's commands
    DWORD GetMasterMode() const { return m_transmissionMode; }  ///< 1 primary master, else secondary
    void SetMasterMode(DWORD mode) { m_transmissionMode = mode; }
    std::vector<CLoopgateDevice*> GetDevices() const;
    bool IsRead(WORD command) const;  ///< it changes nothing, whatever the model
};

class CLoopgateDevice : public CServerDevice {
public:
    CLoopgatePort* GetPort() const { return GetParent<CLoopgatePort>(); }  ///< null for a device without a port

    // Other threads read it while identification sets it.
    std::optional<HartIdentity> GetIdentity() const;  ///< nothing until the transmitter was identified
    void SetIdentity(const HartIdentity&);
    /// Back to unidentified, and nothing left of what was written and confirmed. For a port that has another
    /// transmitter.
    void Forget();
    /// What was confirmed may not hold any longer: of all commands, or of all forms of one.
    void DropConfirmed(std::optional<WORD> command = {});

    // ---- Replies to what only reads. None outlives a write, another master's either: that is heard at any time.
    using Clock = std::chrono::steady_clock;
    using Question = std::pair<const CLoopgateCommand*, std::string>;  ///< with the request's data
    struct KeptReply {
        std::shared_ptr<const CLoopgateCommandResponse> response;
        Clock::time_point sent;  ///< its request
    };
    /// `isAsked`: the client has sent the request itself, and reads the reply next.
    void KeepReply(const Question&, const KeptReply&, bool isAsked);
    /// To a request that was sent later: one serves all who wait for it.
    std::optional<KeptReply> FindReply(const Question&, Clock::time_point than) const;
    /// Of a command that found the transmitter: the client reads it next.
    void KeepIdentification(const HartFrameRecord& reply, Clock::time_point heard);
    /// For the read that follows the client's own request, and no other.
    std::optional<KeptReply> TakeAskedReply(const Question&);
    void DropReplies();

private:
    struct Reply : KeptReply {
        Clock::time_point askedUntil;
    };
    std::map<Question, Reply> m_replies;
    Clock::time_point m_dropped;  ///< the last time
    mutable std::mutex m_lock;
    std::optional<HartIdentity> m_identity;
};

class CLoopgateCommand : public COPCMemoryFolder {
public:
    void LoadRecord(COPCRecord&, COPCConfiguration&) override;
    WORD GetNumber() const { return m_number; }  ///< 256 and 257: the server's own items
    CLoopgateDevice* GetDevice() const { return GetParent<CLoopgateDevice>(); }
    WORD GetRequestFieldCount() const { return m_requestFieldCount; }
    WORD GetRequestDataLength() const { return m_requestDataLength; }
    WORD GetScan() const { return m_scan; }                              ///< 0: reads leave the command out
    WORD GetResponseDataLength() const { return m_responseDataLength; }  ///< without the two status bytes

    using RequestFields = std::map<WORD, CLoopgateDataItem*>;
    void AddRequestField(WORD selector, CLoopgateDataItem&);
    RequestFields GetRequestFields() const;  ///< by selector; others may add to the command's own meanwhile
    ReplyMarks GetReplyMarks() const;

    /// A client may write the fields one call at a time. They are kept until the request is whole, and share its fate.
    void BeginCollecting() { m_collecting = true; }
    void EndCollecting(bool confirmed);

    /// What the transmitter confirmed last. Commands that reads leave out have no other way to show their state.
    std::shared_ptr<const CLoopgateCommandResponse> GetConfirmed() const;
    void SetConfirmed(std::shared_ptr<const CLoopgateCommandResponse>);

private:
    WORD m_number = 0, m_requestFieldCount = 0, m_requestDataLength = 0, m_scan = 0, m_responseDataLength = 0;
    mutable std::mutex m_lock;
    RequestFields m_requestFields;
    std::atomic<bool> m_collecting = false;
    std::shared_ptr<const CLoopgateCommandResponse> m_confirmed;
};

class CLoopgateDataItem : public COPCMemoryDataItem {
public:
    enum Kind : LONG { ResponseField = 0, RequestField = 1, BothFields = 2 };
    enum DataType : LONG { Byte = 1, Word = 2, Triple = 3, Float = 4, Text = 5, PackedText = 6 };

    void LoadRecord(COPCRecord&, COPCConfiguration&) override;
    CLoopgateCommand* GetCommand() const { return GetParent<CLoopgateCommand>(); }
    LONG GetKind() const { return m_kind; }
    WORD GetItemSelector() const { return m_selector; }  ///< the field's offset in the command's data
    LONG GetDataType() const { return m_dataType; }
    WORD GetLength() const { return m_length; }  ///< bytes in the command's data

    /// What requests of the command send for the field when they don't set it themselves; at most 64 bytes.
    HRESULT GetValueBytes(std::span<BYTE>) const;  ///< E_FAIL before the first SetValueBytes
    HRESULT SetValueBytes(std::span<const BYTE>);
    void ClearValueBytes();

private:
    HRESULT SetDataType(LONG);
    LONG m_kind = 0, m_dataType = 0;
    WORD m_selector = 0, m_length = 0;
    bool m_readOnly = false;
    mutable std::mutex m_lock;
    std::array<BYTE, 64> m_valueBytes{};
    bool m_hasValueBytes = false;
};
