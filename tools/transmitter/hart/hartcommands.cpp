#include "tools/transmitter/hart/hartcommands.h"

namespace simulated {
namespace {
enum ResponseCode : std::uint8_t {
    InvalidSelection = 2,
    TooFewBytes = 5,
    TooManyBytes = 6,  // "device-specific error": there is no code of its own
    AccessRestricted = 16,
    NotImplemented = 64
};
constexpr int kReadIdentity = 0, kReadVariables = 33, kReadOutputs = 62;

/// Fields that say which one a read command is to tell about.
const std::set<std::string>& Selectors() {
    static const std::set<std::string> all = [] {
        std::set<std::string> names;
        for (const HartRow& row : kHartRows)
            if (row.isRead() && row.number() != kReadVariables)
                eachField(row.request, [&](const HartField& f) {
                    if (f.offset == 0) names.insert(f.name());
                });
        return names;
    }();
    return all;
}
Bytes ToWire(const HartField& f, const Bytes& value) {
    const std::size_t size = std::size_t(f.length);
    if (f.type != Wire::Packed && f.type != Wire::Text) return BytesOf(WholeOf(value), size);
    const std::string text(value.begin(), std::ranges::find(value, 0));
    return f.type == Wire::Packed ? PackText(text, size) : BytesOfText(text, size);
}
Bytes FromWire(const HartField& f, ByteView bytes) {
    if (f.type != Wire::Packed) return {bytes.begin(), bytes.end()};
    const std::string text = UnpackText(bytes);
    return {text.begin(), text.end()};
}
}  // namespace

HartCommands::HartCommands(State& state) : m_state(state) {
    eachCommand([&](std::span<const HartRow> forms) {
        if (const HartRow* form = formOf(forms, state.model)) m_forms.emplace(form->number(), form);
    });
}
const HartRow* HartCommands::FormOf(int command) const {
    const auto found = m_forms.find(command);
    return found == m_forms.end() ? nullptr : found->second;
}
bool HartCommands::Writes(int command) const {
    const HartRow* form = FormOf(command);
    return form && !form->isRead();
}
std::string HartCommands::SelectorOf(const HartRow& row, const Fields& request) const {
    if (row.name.ends_with("FrequencyInputFactors"))
        return "FrequencyInput ";  // its fields are named like the output's
    std::string first;
    eachField(row.request, m_state.model.type, [&](const HartField& f) {
        if (f.offset == 0) first = f.name();
    });
    if (!Selectors().count(first) || (request.bytes.size() < 2 && !row.isRead())) return {};
    return first + "=" + std::to_string(request.Whole(first)) + " ";
}

HartCommands::Answer HartCommands::Execute(int command, ByteView data) {
    if ((command == kReadVariables || command == kReadOutputs) && !data.empty()) return ReadSeveral(command, data);
    const HartRow* row = FormOf(command);
    if (!row) return {NotImplemented};
    const std::size_t size = std::size_t(sizeOf(row->request, m_state.model.type));
    if (data.size() < size) return {TooFewBytes};
    if (data.size() > size && command != kReadIdentity) return {TooManyBytes};

    Fields request;
    eachField(row->request, m_state.model.type, [&](const HartField& f) {
        request.bytes[f.name()] = FromWire(f, data.subspan(std::size_t(f.offset), std::size_t(f.length)));
    });
    const std::string selector = SelectorOf(*row, request);
    Answer answer{std::uint8_t(Act(*row, request, selector))};
    if (answer.code) return answer;

    // the answer to a write repeats it, whether the client looks at it or not
    const bool repeats = row->repeatsRequest() || (!row->isRead() && row->response.empty());
    const auto other = m_state.answers.find(command);
    const std::string_view fields = other != m_state.answers.end() ? other->second
                                    : repeats                      ? row->request
                                                                   : row->response;
    eachField(fields, m_state.model.type, [&](const HartField& f) {
        auto sent = request.bytes.find(f.name());
        if (sent == request.bytes.end()) sent = request.bytes.find("p_" + f.name());
        const Bytes value =
            ToWire(f, sent != request.bytes.end() ? sent->second : m_state.memory.Load(selector + f.name()));
        answer.data.resize(std::max(answer.data.size(), std::size_t(f.offset + f.length)));
        std::ranges::copy(value, answer.data.begin() + f.offset);
    });
    return answer;
}
int HartCommands::Act(const HartRow& row, const Fields& request, const std::string& selector) {
    Memory& memory = m_state.memory;
    if (request.bytes.contains("p_dwPassword") &&
        request.Whole("p_dwPassword") != (memory.Whole("dwFinalAssyNumber") & 0xFFFFFF))
        return AccessRestricted;
    for (auto [it, end] = m_state.commands.equal_range(row.number()); it != end; ++it)
        if (const int refusal = it->second(request)) return refusal;
    if (row.isRead()) return 0;
    const bool sets = row.name.find("_Write") != row.name.npos;
    for (const auto& [name, bytes] : request.bytes) {
        if (name.starts_with("p_") || selector.starts_with(name + "=")) continue;
        const bool setting = sets && name.find("Reserved") == name.npos;
        if (!memory.Write(selector + name, bytes, setting ? Role::Setting : Role::Other)) return InvalidSelection;
    }
    return 0;
}

/// Code, unit and value of up to four variables or outputs.
HartCommands::Answer HartCommands::ReadSeveral(int command, ByteView codes) const {
    const bool outputs = command == kReadOutputs;
    const bool fromZero = outputs && m_state.model.type == DeviceType::Pike && !m_state.model.later;
    Answer answer;
    for (const std::uint8_t code : codes.first(std::min<std::size_t>(codes.size(), 4))) {
        if (!outputs && m_state.lacking.contains(code)) return {InvalidSelection};
        const std::string selector = (outputs ? "byAnalogOutNumCode=" : "byVarCode=") + std::to_string(code + fromZero);
        answer.data.push_back(code);
        answer.data.push_back(
            std::uint8_t(m_state.memory.Whole(selector + (outputs ? " byAnalogOutUnitsCode" : " byUnitsCode"))));
        Append(answer.data, m_state.memory.Load(selector + (outputs ? " sfpAnalogOutLevel" : " sfpDataValue")));
    }
    return answer;
}
}  // namespace simulated
