#include "server/hart/command.h"
#include "platform/base/time.h"
#include <algorithm>

namespace {
constexpr WORD kQualityStatusOnly = 0x50, kQualityNotSent = 0x58;
constexpr std::size_t kLongestRequest = 255;  // preambles included
}  // namespace

WORD CLoopgateCommandResponse::GetStatusQuality() const {
    if (m_state == State::Suspended || m_state == State::LineFailed) return OPC_QUALITY_COMM_FAILURE;
    if (m_state != State::Answered) return OPC_QUALITY_BAD;
    if (m_reply->Data().empty()) return kQualityStatusOnly;
    return m_reply->status[0] & kMisheard ? OPC_QUALITY_BAD : OPC_QUALITY_GOOD;
}

bool CLoopgateCommandResponse::IsConfirmed() const {
    return HasData() || (m_state == State::Answered && m_reply->status[0] == 0);
}

HRESULT CLoopgateCommandResponse::GetStatusCode() const {
    if (!m_reply) return kNotAnswered;
    const auto [code, device] = m_reply->status;
    return (code & kMisheard ? kNotAnswered : kAnswered) | (code & ~kMisheard) << 8 | device;
}

HRESULT CLoopgateCommandResponse::GetItemBytes(WORD offset, std::span<BYTE> bytes, FILETIME& timeStamp,
                                               WORD& quality) const {
    timeStamp = m_timeStamp;
    quality = GetStatusQuality();
    if (quality != OPC_QUALITY_GOOD) return S_OK;
    const auto data = m_reply->Data();
    if (offset + bytes.size() > data.size()) return E_FAIL;
    std::copy_n(data.begin() + offset, bytes.size(), bytes.begin());
    return S_OK;
}

void CLoopgateCommandQuery::AttachField(CLoopgateDataItem& item) {
    if (item.GetKind() == CLoopgateDataItem::ResponseField) return;
    m_command.AddRequestField(item.GetItemSelector(), item);
    if (item.GetAccessRights() & OPC_WRITEABLE) m_requestFields.insert_or_assign(item.GetItemSelector(), Field{&item});
}

HRESULT CLoopgateCommandQuery::SetValueBytes(CLoopgateDataItem& item, std::span<const BYTE> bytes) {
    for (const CLoopgateDevice* device : m_command.GetDevice()->GetPort()->GetDevices())  // all are one transmitter
        if (const auto identity = device->GetIdentity()) m_writtenFor = identity;
    if (m_command.GetRequestFieldCount() == 0) return S_OK;  // writing anything sends the command
    const auto field = m_requestFields.find(item.GetItemSelector());
    if (field == m_requestFields.end() || field->second.item != &item) return E_FAIL;
    field->second.written.assign(bytes.begin(), bytes.end());
    return S_OK;
}

/// For later requests that leave these fields out.
void CLoopgateCommandQuery::KeepWritten() {
    for (auto& [selector, field] : m_requestFields)
        if (!field.written.empty()) field.item->SetValueBytes(field.written);
}

HRESULT CLoopgateCommandQuery::PackRequest(Bytes& data) const {
    data.assign(m_command.GetRequestDataLength(), 0);
    const WORD count = m_command.GetRequestFieldCount();
    if (count == 0) return S_OK;
    auto fields = m_requestFields;
    if (fields.size() != count)
        for (const auto& [selector, item] : m_command.GetRequestFields())
            if (item->GetAccessRights() & OPC_WRITEABLE) fields.try_emplace(selector, Field{item});
    if (fields.size() != count) return E_FAIL;
    for (const auto& [selector, field] : fields) {
        Bytes value = field.written;
        if (value.empty()) {
            value.resize(field.item->GetLength());
            if (const HRESULT hr = field.item->GetValueBytes(value); FAILED(hr)) return hr;
        }
        if (selector + value.size() > data.size()) return E_FAIL;
        std::copy(value.begin(), value.end(), data.begin() + selector);
    }
    return S_OK;
}

bool CLoopgateCommandQuery::UseReply(const std::optional<CLoopgateDevice::KeptReply>& reply) {
    if (!reply) return false;
    m_response = *reply->response;
    m_sent = reply->sent;
    m_result = S_OK;
    return true;
}
std::optional<CLoopgateDevice::Question> CLoopgateCommandQuery::GetQuestion() const {
    Bytes data;
    if (m_spoilt || !m_command.GetScan() || FAILED(PackRequest(data))) return {};
    return {{&m_command, {data.begin(), data.end()}}};
}
/// After a failure or a change the others' may be wrong.
void CLoopgateCommandQuery::ShareReply(const std::optional<CLoopgateDevice::Question>& question) {
    if (question && m_response && m_response->HasData())
        m_command.GetDevice()->KeepReply(*question, {std::make_shared<CLoopgateCommandResponse>(*m_response), m_sent},
                                         m_write);
    else
        for (CLoopgateDevice* device : m_command.GetDevice()->GetPort()->GetDevices()) device->DropReplies();
}

void CLoopgateCommandQuery::Execute(CDeviceState* state, CLoopgateSerialIO* serial, const std::stop_token& stop,
                                    Clock::time_point since) {
    m_response.reset();
    m_notSent = m_spoilt ? E_FAIL : kNotAnswered;
    // What is asked for counts at once, what is to be set once it was confirmed.
    if (!m_spoilt && m_command.GetScan()) KeepWritten();
    CLoopgateDevice& device = *m_command.GetDevice();
    if (m_write && !m_command.GetScan()) device.DropConfirmed(m_command.GetNumber());
    auto question = GetQuestion();
    if (m_write || !question || !UseReply(device.TakeAskedReply(*question))) {
        std::optional<CSingleLock<CDeviceState>> oneAtATime;
        if (state) oneAtATime.emplace(*state);
        question = GetQuestion();  // others may have written fields meanwhile
        if (!question || !UseReply(device.FindReply(*question, since))) {
            m_sent = Clock::now();
            m_result = m_spoilt || !state || !serial ? E_FAIL : RunTransaction(*state, *serial, stop, question);
            if (m_result == E_ABORT) return;
            m_cost = Clock::now() - m_sent;
        }
        ShareReply(question);
    }
    m_spoilt = false;
    for (auto& [selector, field] : m_requestFields) field.written.clear();
}

HRESULT CLoopgateCommandQuery::RunTransaction(CDeviceState& state, CLoopgateSerialIO& serial,
                                              const std::stop_token& stop,
                                              const std::optional<CLoopgateDevice::Question>& question) {
    using State = CLoopgateCommandResponse::State;
    const FILETIME begun = CoFileTimeNow();
    if (!state.IsAvailable()) {
        m_response.emplace(begun, State::Suspended);
        return S_OK;
    }
    CSingleLock exchange(serial);
    std::optional<CSerialPort::Endable> read;
    if (!m_write || m_command.GetScan()) read.emplace(serial, stop);
    if (serial.IsEnded()) return E_ABORT;  // while it waited for its turn
    CLoopgateDevice& device = *m_command.GetDevice();
    if (!device.GetIdentity())
        if (const HRESULT hr = serial.IdentifyDevice(device); FAILED(hr)) {
            if (serial.IsEnded()) return E_ABORT;
            if (hr == kDeviceBusy) {  // as it would have answered the request itself
                state.ReportResult(false);
                m_response.emplace(
                    begun, HartFrameRecord{
                               .delimiter = HartFrameRecord::Reply, .byteCount = kStatusBytes, .status = {kBusy, 0}});
                return S_OK;
            }
            if (serial.IsOpen() && !serial.IsLost()) {
                state.ReportResult(true);
                return hr;
            }
            m_response.emplace(begun, State::LineFailed);
            return S_OK;
        }
    if (!m_write && UseReply(device.TakeAskedReply({&m_command, {}}))) return S_OK;  // of the identification
    const HartIdentity identity = *device.GetIdentity();
    if (m_write && m_writtenFor && LongAddress(*m_writtenFor, true) != LongAddress(identity, true)) return E_FAIL;
    Bytes data;
    if (question) {
        data.assign(question->second.begin(), question->second.end());
    } else if (const HRESULT hr = PackRequest(data); FAILED(hr)) {
        if (m_write && !m_command.GetScan()) {
            KeepWritten();
            m_command.BeginCollecting();
        }
        return m_write ? hr : S_OK;
    }
    const Bytes request = BuildRequest(PreambleCount(identity), LongAddress(identity, serial.IsPrimary()),
                                       BYTE(m_command.GetNumber()), data);
    if (request.size() > kLongestRequest) return E_FAIL;

    HartFrameRecord reply;
    const WORD expected = m_command.GetResponseDataLength();
    const HRESULT hr =
        expected ? serial.Exchange(request, expected, reply, m_command.GetReplyMarks()) : serial.SendOnly(request);
    if (hr != S_OK && serial.IsEnded()) return E_ABORT;
    state.ReportResult(hr == S_FALSE);
    if (FAILED(hr))
        m_response.emplace(begun, State::LineFailed);
    else if (hr == S_FALSE || expected == 0)
        m_response.emplace(begun, State::NoReply);
    else
        m_response.emplace(begun, reply);
    if (m_write && m_response->IsConfirmed()) KeepWritten();
    if (m_write) m_command.EndCollecting(m_response->IsConfirmed());
    if (m_write && m_response->HasData())
        m_command.SetConfirmed(std::make_shared<CLoopgateCommandResponse>(*m_response));
    if (serial.IsLost()) m_command.SetConfirmed(nullptr);  // right after the reply
    return S_OK;
}

HRESULT CLoopgateCommandQuery::GetItemBytes(WORD offset, std::span<BYTE> bytes, FILETIME& timeStamp,
                                            WORD& quality) const {
    if (FAILED(m_result) || m_command.GetResponseDataLength() == 0) return E_FAIL;
    if (m_response) return m_response->GetItemBytes(offset, bytes, timeStamp, quality);
    timeStamp = CoFileTimeNow();
    quality = kQualityNotSent;
    return S_OK;
}
