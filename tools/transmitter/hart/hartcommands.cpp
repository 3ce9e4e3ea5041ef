#include "tools/transmitter/hart/hartcommands.h"
#include "tools/transmitter/state/initial.h"
#include <algorithm>
#include <set>

namespace {
enum ResponseCode : std::uint8_t { TooFewBytes = 5, AccessRestricted = 16, NotImplemented = 64 };
constexpr std::uint8_t kMilliampere = 39, kNotUsed = 250;

std::string_view PrefixOf(std::string_view field) {
    for (const std::string_view prefix : {"by", "sfp", "dw", "w", "str"})
        if (field.starts_with(prefix)) return prefix;
    return {};
}
HartField FieldNamed(std::string_view name) {
    HartField f;
    typeOf(name, f);
    return f;
}
/// Fields that say which one a read command is to tell about.
const std::set<std::string>& Selectors() {
    static const std::set<std::string> all = [] {
        std::set<std::string> names;
        for (const HartRow& row : kHartRows)
            if (row.isRead())
                eachField(row.request, [&](const HartField& f) {
                    if (f.offset == 0) names.insert(f.name());
                });
        return names;
    }();
    return all;
}
}  // namespace

HartCommands::HartCommands(ModelFacts model, Process& process) : m_model(model), m_process(process) {
    for (std::size_t i = 0; i < std::size(kHartRows); ++i) {
        const bool last = i + 1 == std::size(kHartRows) || kHartRows[i + 1].name != kHartRows[i].name;
        if (!last) continue;
        const HartRow& row = rowFor(rowsOf(HartSet(i)), model);
        if (holds(row.when, model)) m_rows.emplace(row.number(), &row);
    }
}

Bytes HartCommands::Load(const std::string& key) const {
    const auto stored = m_values.find(key);
    if (stored != m_values.end()) return stored->second;
    const std::string name = key.substr(key.find(' ') + 1);
    const HartField f = FieldNamed(name);
    const std::string_view prefix = PrefixOf(name);
    switch (f.type) {
        case Wire::Float:
            return BytesOfFloat(InitialNumber(prefix, name));
        case Wire::Text:
            return BytesOfText(InitialText(name), std::size_t(f.length));
        case Wire::Packed:
            return PackText(InitialText(name), std::size_t(f.length));
        default:
            return BytesOf(std::uint32_t(InitialNumber(prefix, name)), std::size_t(f.length));
    }
}

/// Where several item sets share a number, the longest that the request fills: the others are its beginning.
const HartRow* HartCommands::FindRow(int command, std::size_t size, Answer& refusal) const {
    const HartRow* found = nullptr;
    refusal.code = NotImplemented;
    const auto [first, end] = m_rows.equal_range(command);
    for (auto it = first; it != end; ++it) {
        const HartRow& row = *it->second;
        refusal.code = TooFewBytes;
        if (std::size_t(sizeOf(row.request, m_model.type)) > size) continue;
        const auto length = [&](const HartRow& r) {
            return sizeOf(r.request, m_model.type) + sizeOf(r.response, m_model.type);
        };
        if (!found || length(row) > length(*found)) found = &row;
    }
    return found;
}
std::string HartCommands::SelectorOf(const HartRow& row, const Fields& request) const {
    if (row.number() == 152 || row.number() == 153) return "FrequencyInput ";  // its fields are named like the output's
    std::string first;
    eachField(row.request, m_model.type, [&](const HartField& f) {
        if (f.offset == 0) first = f.name();
    });
    if (!Selectors().count(first) || (request.size() < 2 && !row.isRead())) return {};
    return first + "=" + std::to_string(WholeOf(request.at(first))) + " ";
}

HartCommands::Answer HartCommands::Execute(int command, ByteView data) {
    if (command == 33 && !data.empty()) return ReadVariables(data);
    if (command == 62 && !data.empty()) return ReadOutputs(data);
    Answer answer;
    const HartRow* row = FindRow(command, data.size(), answer);
    if (!row) return answer;
    answer.code = 0;

    Fields request;
    eachField(row->request, m_model.type, [&](const HartField& f) {
        const ByteView bytes = data.subspan(std::size_t(f.offset), std::size_t(f.length));
        request[f.name()] = Bytes(bytes.begin(), bytes.end());
    });
    const auto guard = request.find("p_dwPassword");
    if (guard != request.end() && guard->second != Load("dwFinalAssyNumber")) return {AccessRestricted};
    const std::string selector = SelectorOf(*row, request);
    if (!row->isRead()) {
        for (const auto& [name, bytes] : request)
            if (!name.starts_with("p_") && !selector.starts_with(name + "=")) Store(selector + name, bytes);
        Act(command, request);
    }
    // the answer to a write repeats it, whether the client looks at it or not
    const bool repeats = row->repeatsRequest() || (!row->isRead() && row->response.empty());
    eachField(repeats ? row->request : row->response, m_model.type, [&](const HartField& f) {
        const Bytes value = Value(f.name(), request, selector);
        answer.data.resize(std::max(answer.data.size(), std::size_t(f.offset + f.length)));
        std::copy_n(value.begin(), f.length, answer.data.begin() + f.offset);
    });
    return answer;
}
Bytes HartCommands::Value(const std::string& name, const Fields& request, const std::string& selector) const {
    for (const std::string& echoed : {name, "p_" + name})
        if (const auto sent = request.find(echoed); sent != request.end()) return sent->second;
    const std::size_t equals = selector.find('=');
    const int selected = equals == selector.npos ? 0 : std::stoi(selector.substr(equals + 1));
    if (const auto live = Live(name, selected)) return *live;
    return Load(selector + name);
}

int HartCommands::Assigned(int output) const {
    constexpr const char* fields[] = {"byPVCode", "bySVCode", "byTVCode", "byQVCode"};
    return Number(fields[std::clamp(output, 0, 3)]);
}
double HartCommands::Percent(int output) const {
    const std::string selector = "byAnalogOutNumCode=" + std::to_string(output + 1) + " ";
    const double low = FloatOf(output ? Load(selector + "sfpAnalogOutLowerRangeValue") : Load("sfpPVLowerRangeValue"));
    const double high = FloatOf(output ? Load(selector + "sfpAnalogOutUpperRangeValue") : Load("sfpPVUpperRangeValue"));
    return high == low ? 0 : (m_process.Value(Assigned(output)) - low) / (high - low) * 100;
}
double HartCommands::Current(int output) const {
    const auto fixed = m_fixed.find(output);
    return fixed != m_fixed.end() ? fixed->second : std::clamp(4 + Percent(output) * 0.16, 3.8, 20.5);
}

/// What changes by itself, or is another view of something.
std::optional<Bytes> HartCommands::Live(const std::string& name, int selected) const {
    constexpr std::string_view outputs[] = {"PV", "SV", "TV", "QV"};
    for (int i = 0; i < 4; ++i) {
        const std::string output(outputs[i]);
        if (name == "sfp" + output + "DataValue") return BytesOfFloat(m_process.Value(Assigned(i)));
        if (name == "by" + output + "UnitsCode") return BytesOf(std::uint32_t(m_process.Unit(Assigned(i))), 1);
    }
    const struct {
        std::string_view name;
        double value;
    } numbers[] = {
        {"sfpPVCurrent", Current(0)},
        {"sfpPVAnalogOutDataValue", Current(0)},
        {"sfpPVPercentRange", Percent(0)},
        {"sfpAnalogOutLevel", Current(selected - 1)},
        {"sfpAnalogOutPercentRange", Percent(selected - 1)},
        {"sfpMassFlowRate", m_process.Value(0)},
        {"sfpTubeFrequency", m_process.Value(46)},
        {"sfpDriveGain", m_process.Value(47)},
        {"sfpLeftPickoff", m_process.Value(49)},
        {"sfpRightPickoff", m_process.Value(50)},
        {"sfpCoreProcBoardTemp", m_process.Value(51)},
    };
    for (const auto& n : numbers)
        if (n.name == name) return BytesOfFloat(n.value);
    if (name == "byPVAnalogOutUnitsCode" || name == "byAnalogOutUnitsCode") return Bytes{kMilliampere};
    if (name == "byMassFlowUnitsCode") return BytesOf(std::uint32_t(m_process.Unit(0)), 1);
    if (name == "bySensorLimSpanUnitsCode") return BytesOf(std::uint32_t(m_process.Unit(selected)), 1);
    if (name == "byStatus02") return Bytes{std::uint8_t(Load(name)[0] | (m_process.IsZeroing() ? 1 : 0))};
    if (name == "wStatusWord421") return BytesOf(WholeOf(Load(name)) | (m_process.IsZeroing() ? 0x100u : 0u), 2);
    return {};
}

HartCommands::Answer HartCommands::ReadVariables(ByteView codes) const {
    Answer answer;
    for (const std::uint8_t code : codes.first(std::min<std::size_t>(codes.size(), 4))) {
        answer.data.push_back(code);
        answer.data.push_back(std::uint8_t(m_process.Unit(code)));
        Append(answer.data, BytesOfFloat(m_process.Value(code)));
    }
    return answer;
}
HartCommands::Answer HartCommands::ReadOutputs(ByteView numbers) const {
    Answer answer;
    for (const std::uint8_t number : numbers.first(std::min<std::size_t>(numbers.size(), 4))) {
        const bool exists = number >= 1 && number <= 2;
        answer.data.push_back(number);
        answer.data.push_back(exists ? kMilliampere : kNotUsed);
        Append(answer.data, BytesOfFloat(exists ? Current(number - 1) : 0));
    }
    return answer;
}

void HartCommands::Act(int command, const Fields& request) {
    const auto number = [&](const char* field) { return int(WholeOf(request.at(field))); };
    const auto fix = [&](int output, double level) {
        if (level > 0)
            m_fixed[output] = level;
        else
            m_fixed.erase(output);  // 0 and the special NaN release it
    };
    switch (command) {
        case 40:
            return fix(0, FloatOf(request.at("sfpFixedPVCurrentLevel")));
        case 66:
            return fix(number("byAnalogOutNumCode") - 1, FloatOf(request.at("sfpFixedAnalogOutLevel")));
        case 43:
        case 52:
            return m_process.StartZeroing(Process::Clock::now());
        case 184:
            return m_process.StopZeroing();
        case 44:
            return m_process.SetUnit(Assigned(0), number("byPVUnitsCode"));
        case 53:
            return m_process.SetUnit(number("byVarCode"), number("byUnitsCode"));
        case 242:
            return m_process.ResetTotals(true);
        case 146:
            return m_process.ControlTotals(number("byTotalizerControlCode"));
        default:
            break;
    }
}
