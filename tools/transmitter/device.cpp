#include "tools/transmitter/device.h"
#include "catalogue/registernumbers.h"
#include <charconv>

namespace {
constexpr int kBusyHart = 32, kBusyModbus = 6;

ReceivedRequest Describe(const Request& r) {
    ReceivedRequest seen{.hart = r.protocol == Protocol::Hart, .command = r.command, .data = r.data};
    if (seen.hart) {
        for (const HartRow& row : kHartRows) seen.writes |= row.number() == r.command && !row.isRead();
        for (const HartRow& row : kHartRows)
            if (row.number() == r.command && row.isRead() && r.data.size() == std::size_t(sizeOf(row.request)))
                seen.writes = false;
    } else if (r.data.size() >= 5) {
        const int f = r.command, table = f == 2 ? 1 : f == 4 ? 3 : f == 3 || f == 6 || f == 16 ? 4 : 0;
        seen.first = table * 10000 + int(WholeOf(ByteView(r.data).subspan(1, 2))) + 1;
        seen.count = f == 5 || f == 6 ? 1 : int(WholeOf(ByteView(r.data).subspan(3, 2)));
        seen.writes = f >= 5;
    }
    return seen;
}
}  // namespace

RegisterFacts RegisterNamed(std::string_view name) {
    const std::size_t digits = name.find_first_of("0123456789");
    const bool number = digits != name.npos && name.size() >= digits + 5 &&
                        name.substr(digits, 5).find_first_not_of("0123456789") == name.npos;
    return number || FindOpenRegister(name) ? SimulatedFacts(name) : RegisterFacts{};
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

Snapshot Device::TakeSnapshot() {
    Snapshot all;
    m_registers.Refresh();
    for (const std::string_view name : AllRegisters()) {
        const RegisterFacts f = SimulatedFacts(name);
        if ((f.table != 4 && f.table != 0) || name == "b00005_PerformAutoFlowZero") continue;
        const Bytes bytes = m_registers.Load(f);
        char number[32];
        const char* end = std::to_chars(number, number + 32, float(FloatOf(bytes))).ptr;
        (f.table == 4 && Banks::IsIndex(f.number) ? all.indexes : all.settings)[std::string(name)] =
            f.type == 16   ? TextOf(bytes)
            : f.type == 10 ? std::string(&*number + 0, std::size_t(end - number))
                           : std::to_string(WholeOf(bytes));
    }
    return all;
}
void Device::Scramble() {
    for (const std::string_view name : AllRegisters())
        if (name.starts_with("sfp4")) Store(name, BytesOfFloat(FloatOf(Load(name)) * 1.125 + 0.25));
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
std::optional<Misbehaviour> Device::Misbehave(const ReceivedRequest& r) {
    const Misbehaviour now = misbehaviour;
    if (now.kind == Misbehaviour::None || (now.command >= 0 && now.command != r.command)) return {};
    if (now.writes && !r.writes) return {};
    if (now.address >= 0 && (now.address < r.first || now.address >= r.first + r.count)) return {};
    if (now.after > 0) {
        --misbehaviour.after;
        return {};
    }
    if (misbehaviour.times > 0 && --misbehaviour.times == 0) misbehaviour = {};
    return now;
}

std::optional<Device::Reply> Device::Answer(Request request) {
    process.Advance(Process::Clock::now());
    if (!IsFor(request)) return {};
    const ReceivedRequest& seen = received.emplace_back(Describe(request));
    const Misbehaviour how = Misbehave(seen).value_or(Misbehaviour{});
    int refusal = 0;
    if (refusesWrites && seen.writes && !Banks::IsIndex(seen.first - 40000)) refusal = seen.hart ? 7 : 4;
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
