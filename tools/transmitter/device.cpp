#include "tools/transmitter/device.h"

namespace {
constexpr int kBusyHart = 32, kBusyModbus = 6;
}

RegisterFacts RegisterNamed(std::string_view name) {
    const std::size_t digits = name.find_first_of("0123456789");
    const bool number = digits != name.npos && name.size() >= digits + 5 &&
                        name.substr(digits, 5).find_first_not_of("0123456789") == name.npos;
    return number ? registerFacts(name) : RegisterFacts{};
}

Device::Device(const TransmitterSettings& s)
    : process(s.moving),
      m_hart(factsOf(s.type, s.revision), process),
      m_registers(s.type, s.revision, process),
      m_links(s.type, m_hart, m_registers),
      m_slaveAddress(s.slaveAddress) {
    m_hart.Store("byMfgDevTypeCode", {std::uint8_t(s.type)});
    m_hart.Store("bySoftwareRevLevel", {std::uint8_t(s.revision)});
    m_hart.Store("byPollingAddress", {std::uint8_t(s.pollingAddress)});
    m_hart.Store("dwDeviceID", BytesOf(s.deviceId, 3));
    m_hart.Store("strTag_Pck8", PackText(s.tag, 6));
    if (s.type == DeviceType::Sorn) {  // temperature, total, density
        m_hart.Store("bySVCode", {1});
        m_hart.Store("byTVCode", {2});
        m_hart.Store("byQVCode", {3});
    }
    m_links.ToRegisters();
}

Bytes Device::Load(std::string_view name) {
    process.Advance(Process::Clock::now());
    m_registers.Refresh();
    const RegisterFacts f = RegisterNamed(name);
    return f.type ? m_registers.Load(f) : m_hart.Load(std::string(name));
}
void Device::Store(std::string_view name, Bytes bytes) {
    const RegisterFacts f = RegisterNamed(name);
    if (f.type) {
        m_registers.Store(f, bytes);
        m_links.ToHart();
    } else {
        m_hart.Store(std::string(name), std::move(bytes));
        m_links.ToRegisters();
    }
}

bool Device::IsFor(const Request& r) const {
    if (r.protocol != Protocol::Hart) return r.address[0] == m_slaveAddress;
    if (r.address.size() == 1) return r.command == 0 && (r.address[0] & 0x0F) == m_hart.Number("byPollingAddress");
    Bytes address = r.address;
    address[0] &= 0x3F;
    if (address == Bytes(5)) return r.command == 11 && r.data == m_hart.Load("strTag_Pck8");
    Bytes mine{std::uint8_t(m_hart.Number("byMfgIDCode") & 0x3F), m_hart.Load("byMfgDevTypeCode")[0]};
    Append(mine, m_hart.Load("dwDeviceID"));
    return address == mine;
}

Bytes Device::Encode(const Request& r, int refusal) {
    if (r.protocol != Protocol::Hart) {
        const Bytes refused{std::uint8_t(r.command | 0x80), std::uint8_t(refusal)};
        const Bytes reply = refusal ? refused : m_registers.Execute(r.data);
        if (r.command > 4) m_links.ToHart();
        return ModbusAnswer(r, reply);
    }
    HartCommands::Answer answer{std::uint8_t(refusal), {}};
    if (!refusal) {
        answer = m_hart.Execute(r.command == 11 ? 0 : r.command, r.data);
        if (m_hart.TakeChange()) m_links.ToRegisters();
    }
    return HartAnswer(r, m_hart.Number("byNumberOfPreambles"), answer.code, answer.data);
}
std::optional<Misbehaviour> Device::Misbehave(int command) {
    const Misbehaviour now = misbehaviour;
    if (now.kind == Misbehaviour::None || (now.command >= 0 && now.command != command)) return {};
    if (misbehaviour.times > 0 && --misbehaviour.times == 0) misbehaviour = {};
    return now;
}

std::optional<Device::Reply> Device::Answer(Request request) {
    process.Advance(Process::Clock::now());
    if (!IsFor(request)) return {};
    const Misbehaviour how = Misbehave(request.command).value_or(Misbehaviour{});
    int refusal = 0;
    if (how.kind == Misbehaviour::Busy) refusal = request.protocol == Protocol::Hart ? kBusyHart : kBusyModbus;
    if (how.kind == Misbehaviour::Code) refusal = how.code;
    if (how.kind == Misbehaviour::OtherDevice) request.address.back() ^= 1;
    Reply reply{Encode(request, refusal)};
    switch (how.kind) {
        case Misbehaviour::Silence:
            return {};
        case Misbehaviour::Late:
            reply.delay = how.delay;
            break;
        case Misbehaviour::Cut:
            reply.bytes.resize(reply.bytes.size() / 2);
            break;
        case Misbehaviour::ChangedByte: {
            const std::size_t start = request.protocol == Protocol::Hart ? reply.bytes.size() / 3 : 0;
            reply.bytes[start + m_random() % (reply.bytes.size() - start)] ^= std::uint8_t(1 + m_random() % 255);
            break;
        }
        default:
            break;
    }
    return reply;
}
