#include "tools/transmitter/modbus/registers.h"
#include "catalogue/registernumbers.h"
#include "tools/transmitter/state/initial.h"

namespace {
enum Exception : std::uint8_t { IllegalFunction = 1, IllegalAddress = 2, IllegalValue = 3 };

constexpr struct {
    int input, variable;
} kMeasured[] = {{247, 0},   {249, 3},   {251, 1},  {253, 5},  {255, 8},  {257, 53}, {259, 2},
                 {261, 6},   {263, 4},   {265, 7},  {455, 62}, {457, 63}, {459, 64}, {1229, 91},
                 {1231, 92}, {1233, 93}, {285, 46}, {289, 50}, {291, 47}, {293, 54}, {325, 15},
                 {329, 33},  {331, 16},  {333, 17}, {335, 18}, {337, 19}, {339, 20}, {379, 49}};
constexpr struct {
    int holding, variable;
} kUnits[] = {{39, 0}, {40, 3}, {41, 1}, {42, 5}, {43, 8}, {44, 53}, {1221, 91}, {2601, 62}, {2602, 63}};
constexpr struct { int input, variable; } kTotalUnits[] = {{45, 2}, {46, 6}, {1235, 92}};
constexpr int kZeroingCoil = 5, kFloatOrder = 521;

/// Where the bytes of a float go, by the code of its order; each order undoes itself.
constexpr std::size_t kFloatOrders[][4] = {{0, 1, 2, 3}, {2, 3, 0, 1}, {1, 0, 3, 2}, {3, 2, 1, 0}};
Bytes Reorder(ByteView bytes, int code) {
    Bytes out(4);
    for (std::size_t i = 0; i < 4; ++i) out[i] = bytes[kFloatOrders[code & 3][i]];
    return out;
}
std::size_t WordsOf(const RegisterFacts& f) {
    return f.type == 16 ? std::size_t(f.length + 1) / 2 : f.type == 8 || f.type == 10 ? 2 : 1;
}
Bytes Refuse(std::uint8_t function, Exception code) { return {std::uint8_t(function | 0x80), code}; }
}  // namespace

Registers::Registers(int type, int revision, Process& process)
    : m_process(process), m_type(type), m_revision(revision), m_banks(*this) {
    for (const std::string_view name : AllRegisters()) Store(SimulatedFacts(name), Initial(name));
}
Bytes Registers::Initial(std::string_view name) const {
    const RegisterFacts f = SimulatedFacts(name);
    const std::string_view meaning = MeaningOf(name);
    if (f.type == 16) return BytesOfText(InitialText(meaning), 2 * WordsOf(f));
    double number = InitialNumber(name.substr(0, name.find_first_of("0123456789")), meaning);
    if (meaning == "DeviceTypeCode") number = m_type;
    if (meaning == "FloatingPointByteOrderCode") number = m_floatOrder;
    if (meaning == "TransmitterSoftwareRevision") number = m_revision;
    if (meaning == "TransmitterSoftwareVersionNumber") number = m_revision * 10;
    return f.type == 10 ? BytesOfFloat(number) : BytesOf(std::uint32_t(number), 2 * WordsOf(f));
}

Bytes Registers::Load(const RegisterFacts& f) const {
    if (f.table <= Discretes) return {m_bits[std::size_t(f.table)][std::size_t(f.number)]};
    Bytes bytes;
    for (int i = 0; i < int(WordsOf(f)); ++i) Append(bytes, BytesOf(Word(f.table, f.number + i), 2));
    return f.type == 10 ? Reorder(bytes, m_floatOrder) : bytes;
}
void Registers::Store(const RegisterFacts& f, ByteView value) {
    if (f.table <= Discretes) {
        m_bits[std::size_t(f.table)][std::size_t(f.number)] = WholeOf(value) != 0;
        return;
    }
    const Bytes bytes = f.type == 10 ? Reorder(value, m_floatOrder) : Bytes(value.begin(), value.end());
    for (std::size_t i = 0; i + 1 < bytes.size(); i += 2)
        Word(f.table, f.number + int(i / 2)) = std::uint16_t(bytes[i] << 8 | bytes[i + 1]);
}
void Registers::SetFloatOrder(int code) {
    std::vector<std::pair<RegisterFacts, Bytes>> floats;
    for (const std::string_view name : AllRegisters())
        if (const RegisterFacts f = SimulatedFacts(name); f.type == 10) floats.emplace_back(f, Load(f));
    m_floatOrder = code;
    for (const auto& [f, bytes] : floats) Store(f, bytes);
}

void Registers::Refresh() {
    const auto show = [&](int input, double value) { Store({10, Inputs, input, 0}, BytesOfFloat(value)); };
    for (const auto& m : kMeasured) show(m.input, m_process.Value(m.variable));
    for (int slot = 3; slot <= 17; ++slot)  // each shows the variable that its register names
        show(783 + 2 * slot, m_process.Value(Word(Holdings, 751 + slot)));
    for (const auto& u : kUnits) Word(Holdings, u.holding) = std::uint16_t(m_process.Unit(u.variable));
    for (const auto& u : kTotalUnits) Word(Inputs, u.input) = std::uint16_t(m_process.Unit(u.variable));
    m_bits[Coils][kZeroingCoil] = m_process.IsZeroing();
}
void Registers::Act(int first, int count, bool coils) {
    const auto written = [&](int number) { return number >= first && number < first + count; };
    if (coils) {
        if (!written(kZeroingCoil)) return;
        if (m_bits[Coils][kZeroingCoil])
            m_process.StartZeroing(Process::Clock::now());
        else
            m_process.StopZeroing();
        return;
    }
    if (written(kFloatOrder) && m_floatOrder != Word(Holdings, kFloatOrder)) SetFloatOrder(Word(Holdings, kFloatOrder));
    for (const auto& u : kUnits)
        if (written(u.holding)) m_process.SetUnit(u.variable, Word(Holdings, u.holding));
}

Bytes Registers::Execute(ByteView request) {
    constexpr int kMostBitsRead = 2000, kMostBitsWritten = 1968, kMostWordsRead = 125, kMostWordsWritten = 123;
    const std::uint8_t function = request[0];
    const bool known = (function >= 1 && function <= 6) || function == 15 || function == 16;
    if (!known || request.size() < 5) return Refuse(function, known ? IllegalValue : IllegalFunction);
    Refresh();
    const int first = int(WholeOf(request.subspan(1, 2))) + 1, value = int(WholeOf(request.subspan(3, 2)));
    const int count = function == 5 || function == 6 ? 1 : value;
    const bool bits = function <= 2 || function == 5 || function == 15, writes = function >= 5;
    const int most = bits ? writes ? kMostBitsWritten : kMostBitsRead : writes ? kMostWordsWritten : kMostWordsRead;
    if (count < 1 || count > most) return Refuse(function, IllegalValue);
    if (first + count > 0x10001) return Refuse(function, IllegalAddress);

    const std::size_t size = std::size_t(bits ? (count + 7) / 8 : 2 * count);
    if (!writes) {
        Bytes reply{function, std::uint8_t(size)};
        reply.resize(2 + size);
        const int table = function == 1 ? Coils : function == 2 ? Discretes : function == 3 ? Holdings : Inputs;
        for (int i = 0; i < count; ++i)
            if (!bits) {
                reply[std::size_t(2 + 2 * i)] = std::uint8_t(Word(table, first + i) >> 8);
                reply[std::size_t(3 + 2 * i)] = std::uint8_t(Word(table, first + i));
            } else if (m_bits[std::size_t(table)][std::size_t(first + i)])
                reply[std::size_t(2 + i / 8)] |= std::uint8_t(1 << i % 8);
        return reply;
    }
    if (function == 5 && value != 0xFF00 && value != 0) return Refuse(function, IllegalValue);
    if (function >= 15 && (request.size() != 6 + size || request[5] != size)) return Refuse(function, IllegalValue);
    Write(request, first, count);
    Act(first, count, bits);
    return Bytes(request.begin(), request.begin() + 5);
}
void Registers::Write(ByteView request, int first, int count) {
    const std::uint8_t function = request[0];
    const ByteView data = request.subspan(function >= 15 ? 6 : 3);
    for (int i = 0; i < count; ++i)
        if (function == 6 || function == 16) {
            const bool index = Banks::IsIndex(first + i);
            if (index) m_banks.Keep();
            Word(Holdings, first + i) = std::uint16_t(WholeOf(data.subspan(std::size_t(2 * i), 2)));
            if (index) m_banks.Change();
        } else
            m_bits[Coils][std::size_t(first + i)] =
                function == 5 ? data[0] != 0 : data[std::size_t(i / 8)] >> i % 8 & 1;
}
