#include "tools/transmitter/device.h"
#include "tools/transmitter/modbus/registers.h"
#include <cmath>
#include <sstream>
#include <stdexcept>

namespace simulated {
namespace {
constexpr std::uint8_t kBurstMode = 0x40;  // of the first address byte
constexpr int kBusyHart = 32, kBusyModbus = 6, kProtectedHart = 7, kFailureModbus = 4;

bool ChangesSomething(const ReceivedRequest& r) {
    bool indexesOnly = !r.hart;
    for (int i = 0; indexesOnly && i < r.count; ++i) indexesOnly = IsIndexRegister(r.first + i);
    return r.writes && !indexesOnly;
}
}  // namespace

Device::Device(const TransmitterSettings& s) : m_state(s) {
    m_state.answer = [this](const Request& r) { return AnswerOther(r); };
    for (const BehaviourMaker make : AllBehaviours()) m_behaviours.push_back(make(m_state));
    for (const std::string& order : s.orders) Tell(order);
    m_state.memory.LeaveFactory();
}

int Device::StepsFor(Seconds time) { return int(std::clamp(std::ceil(time.count() / 0.1), 1.0, 1000.0)); }
void Device::Step(Seconds time) {
    m_state.seconds += time.count();
    for (const auto& behaviour : m_behaviours) behaviour->Pass(time.count());
}
State& Device::Now(std::chrono::milliseconds pushed) {
    const auto now = std::chrono::steady_clock::now();
    Seconds passed = pushed;
    if (m_state.settings.clockRuns) passed += now - m_last;
    m_last = now;
    const int steps = StepsFor(passed);
    for (int i = 0; i < steps; ++i) Step(passed / steps);
    return m_state;
}
void Device::Tell(std::string_view text) {
    std::istringstream words{std::string(text)};
    words.imbue(std::locale::classic());
    std::string word;
    words >> word;
    const auto order = Now().orders.find(word);
    if (order != m_state.orders.end() && order->second.obey(words)) return;
    std::string help = text.empty() ? "" : "not understood: " + std::string(text) + "\n";
    for (const auto& [name, known] : m_state.orders) help += "  " + name + " " + known.help + "\n";
    throw std::invalid_argument(help);
}

const ReceivedRequest& Device::Note(const Request& r) {
    constexpr std::size_t kRemembered = 100000;
    if (received.size() == kRemembered) received.pop_front();
    const bool hart = r.protocol == Protocol::Hart;
    const ModbusRange range = hart ? ModbusRange{} : RangeOf(r.data);
    const bool writes = hart ? m_hart.Writes(r.command) : range.writes;
    return received.emplace_back(ReceivedRequest{hart, r.command, range.first, range.count, writes, r.data, r.begun});
}
Misbehaviour Device::Misbehave(const ReceivedRequest& r) {
    const Misbehaviour now = misbehaviour;
    if (now.kind == Misbehaviour::None || (now.command >= 0 && now.command != r.command)) return {};
    if (now.first >= 0 && (r.data.empty() || now.first != r.data[0])) return {};
    if (now.writes && !r.writes) return {};
    if (now.address >= 0 && (now.address < r.first || now.address >= r.first + r.count)) return {};
    if (now.alarm >= 0 && now.alarm != m_state.memory.Whole("wnc41237_AlarmIndexCode")) return {};
    if (now.after > 0) {
        --misbehaviour.after;
        return {};
    }
    if (misbehaviour.times > 0 && --misbehaviour.times == 0) misbehaviour = {};
    return now;
}

Bytes Device::Encode(Request r, int refusal, int remark) {
    if (r.protocol != Protocol::Hart) {
        const Bytes done = refusal ? Bytes() : ExecuteModbus(m_state.memory, r.data);
        const Bytes refused{std::uint8_t(r.command | 0x80), std::uint8_t(refusal ? refusal : remark)};
        return ModbusAnswer(r, refusal || remark ? refused : done);
    }
    if (m_state.IsBursting()) r.address[0] |= kBurstMode;
    HartCommands::Answer answer{std::uint8_t(refusal), {}};
    if (!refusal) answer = m_hart.Execute(r.command == kIdentifyByTag ? kIdentify : r.command, r.data);
    if (!answer.code) answer.code = std::uint8_t(remark);
    return HartAnswer(r, m_state.memory.Whole("byNumberOfPreambles"), answer.code, answer.data);
}

bool Device::IsHeard(const Request& request) {
    Now();
    return std::ranges::all_of(m_behaviours, [&](const auto& b) { return b->Hears(request); });
}
Bytes Device::AnswerOther(const Request& request) { return IsHeard(request) ? Encode(request) : Bytes(); }
std::optional<Device::Reply> Device::Answer(Request request) {
    if (!IsHeard(request)) return {};
    const ReceivedRequest& seen = Note(request);
    const Misbehaviour how = Misbehave(seen);
    int refusal = 0;
    if (refusesWrites && ChangesSomething(seen)) refusal = seen.hart ? kProtectedHart : kFailureModbus;
    const bool isBusy = m_state.busy == State::Busy::Wholly || (m_state.busy == State::Busy::ForWrites && seen.writes);
    if (how.kind == Misbehaviour::Busy || isBusy) refusal = seen.hart ? kBusyHart : kBusyModbus;
    if (how.kind == Misbehaviour::Code) refusal = how.code;
    received.back().isRefused = refusal != 0;
    if (seen.writes && !refusal) m_state.lastWrite = m_state.seconds;
    if (how.kind == Misbehaviour::OtherDevice) request.address.back() ^= seen.hart ? 1 : 64;  // no slave has address 0
    Reply reply{Encode(request, refusal, how.kind == Misbehaviour::Remark ? how.code : 0), how};
    switch (how.kind) {
        case Misbehaviour::Silence:
            return {};
        case Misbehaviour::Cut:
            reply.bytes.resize(reply.bytes.size() / 2);
            break;
        case Misbehaviour::ChangedByte: {
            const std::size_t start = request.protocol == Protocol::Hart ? reply.bytes.size() / 3 : 0;
            reply.bytes[start + m_random() % (reply.bytes.size() - start)] ^= std::uint8_t(1 + m_random() % 255);
            break;
        }
        case Misbehaviour::Stray:
            reply.bytes.insert(reply.bytes.begin(), std::size_t(how.strays), std::uint8_t(how.code));
            break;
        default:
            break;
    }
    return reply;
}
}  // namespace simulated
