// The HART data link of one serial port: exchanges of a request and its reply, and the transmitters found on the line.
#pragma once
#include "server/core/serialport.h"
#include "server/hart/hartdll.h"
#include "server/hart/ledger.h"
#include "server/hart/master.h"
#include "server/hart/nodes.h"
#include <condition_variable>
#include <map>
#include <optional>
#include <thread>

/// At 1200 baud (a modem's line, shared with other masters) a request waits for its turn. At any other rate there is
/// nobody else, and it goes out at once. All but the getters want the port's lock.
class CLoopgateSerialIO final : public CSerialPort, private IHartLink {
public:
    CLoopgateSerialIO();
    ~CLoopgateSerialIO() override;

    HRESULT Connect(const COPCSerialPort& node, const CString& portName) override;  ///< a CLoopgatePort
    HRESULT Close() override;

    bool IsPrimary() const { return m_node->GetMasterMode() == 1; }
    /// A request went out so long ago that its reply should be here by now, and nobody has answered anything since.
    bool IsSilent(std::chrono::steady_clock::time_point now = std::chrono::steady_clock::now()) const;
    bool GetConverterTogglesRTS() const { return m_converterTogglesRTS; }
    void SetConverterTogglesRTS(bool toggles) { m_converterTogglesRTS = toggles; }

    /// Sends a request frame and waits for its reply; `expected` counts the reply's data bytes. What may be sent again
    /// is repeated twice, on a modem's line four times if the device has answered lately. S_FALSE when nobody answered
    /// in time; E_FAIL when the line failed, or the request is none.
    HRESULT Exchange(std::span<const BYTE> request, WORD expected, HartFrameRecord& reply, const ReplyMarks& = {});
    /// For a command that isn't answered: comes back when the device has had its time.
    HRESULT SendOnly(std::span<const BYTE> request);

    static inline std::atomic<DWORD> replyTime{2000};  ///< ms, from the request's end to the reply's

    // ---- identification
    HRESULT IdentifyByPollingAddress(BYTE address);
    HRESULT IdentifyByTag(const CString& tag);
    /// Tells the node which transmitter it stands for, asking the line when that isn't known yet.
    HRESULT IdentifyDevice(CLoopgateDevice&);
    CString GetIdentifyResult() const {
        return m_identifyResultText;
    }                                 ///< "003:FT-101  ,42" of the last identification
    HRESULT SetPollingAddress(BYTE);  ///< whom the port's nodes stand for; 0 for one found by its tag
    BYTE GetPollingAddress() const { return m_pollingAddress; }

private:
    enum class Step { None, Pending, Sent, Answered, Unanswered, LineFailed };
    struct CachedIdentity {
        HartIdentity identity{};
        std::array<BYTE, 21> tagData{};  ///< of command 13: packed tag, packed descriptor, date
        std::array<HartFrameRecord, 2> replies{};
        std::chrono::steady_clock::time_point heard;
    };

    bool DirectMode() const { return GetBaudRate() != 1200; }
    HRESULT SendRequest(std::span<const BYTE> request, WORD expected, const ReplyMarks& = {}, bool again = false);
    HRESULT Ask(std::unique_lock<std::mutex>& link, std::span<const BYTE> request, WORD expected,
                HartFrameRecord& reply, const ReplyMarks& = {});
    HRESULT AskOnce(std::unique_lock<std::mutex>& link, std::span<const BYTE> request, WORD expected,
                    HartFrameRecord& reply, const ReplyMarks&, bool again);
    bool IsWorthRepeating(HRESULT, const HartFrameRecord& reply, bool isThere) const;
    Bytes ProbeFor(const HartFrameRecord& request, std::size_t preambles) const;
    HRESULT CatchUp(const HartFrameRecord& request, std::size_t preambles, const ReplyMarks&);
    void GoTo(Step);
    void OnEnded() override;
    void OnOpened() override { EscapeFunction(CLRRTS); }  // a modem that is keyed keeps others off the line
    void StateThreadProc();
    void RunCycle();
    void ProcessReceivedBlock(std::span<const BYTE>);
    void ProcessFrame(const HartFrameRecord&);
    void OnLineLost();
    void HearOtherMaster(const HartFrameRecord&);

    const HartFrameRecord* GetPendingRequest() const override {
        return m_step == Step::Pending ? &m_requestRecord : nullptr;
    }
    bool Transmit() override;
    bool IsInputWaiting() override;
    bool IsLongReplyExpected() const override { return m_step == Step::Sent && m_expectedResponseLength > 60; }
    bool MatchResponse(const HartFrameRecord&) override;

    bool IsSearch(const HartFrameRecord& request) const;
    bool AskIdentity(const Bytes& request, std::size_t atLeast, std::span<BYTE> data, HartFrameRecord& reply);
    std::optional<CachedIdentity> Identify(const Bytes& request);
    HRESULT SearchTag();
    HRESULT Keep(BYTE key, const std::optional<CachedIdentity>&);
    void SelectTransmitter();

    std::atomic<bool> m_converterTogglesRTS;
    std::atomic<std::chrono::steady_clock::time_point> m_unansweredSince{};  ///< none: somebody has answered last

    std::mutex m_link;  ///< all of this paragraph; the thread holds it while it works
    std::condition_variable m_changed;
    Step m_step = Step::None;
    Bytes m_request;
    HartFrameRecord m_requestRecord, m_reply;
    std::chrono::steady_clock::time_point m_answered;  ///< with m_reply
    std::chrono::steady_clock::time_point m_replyDue;  ///< talking sooner would garble it; nothing: it has come
    ReplyMarks m_marks;
    bool m_isRepeated = false;  ///< the request
    int m_damagedFrames = 0;    ///< heard since it was sent
    CRequestLedger m_ledger;
    WORD m_expectedResponseLength = 0;
    CTimer m_timer;
    CHartDLL m_receiver;
    std::chrono::steady_clock::time_point m_heard;  ///< its last byte
    CHartMasterStateMachine m_master{*this, m_timer};
    bool m_stop = false, m_lineLost = false;
    std::thread m_stateThread;

    // under the port's lock
    const CLoopgatePort* m_node = nullptr;           ///< from the first Connect on; set under both locks
    std::map<BYTE, CachedIdentity> m_identityCache;  ///< by polling address; 0 also stands for one found by its tag
    std::optional<HartIdentity> m_selected;          ///< whom the port's nodes stand for, once known
    BYTE m_pollingAddress = 0;
    std::optional<BYTE> m_expectedAddress;  ///< somebody is expected where the client asks again
    bool m_isBusy = false;                  ///< who was asked for his identity last
    CString m_identifyResultText = L"000:NODEVICE,00";
    bool m_identifyByTagMode = false;
    std::string m_identifyTag;
};
