/*
 * Works out valid contents for a register or HART field from its name and the device type: a value
 * to start with, and another one to change it to. The constructor settles form, number and rule
 * once. Start and Another then try text first, next the rule's list, and last what the prefix
 * allows. Numbers without a rule come from a hash of the meaning rather than from chance, so they
 * are the same in each run.
 */
#include "tools/transmitter/state/values.h"
#include "tools/transmitter/state/registermap.h"
#include "tools/transmitter/state/valuerules.h"

namespace simulated {
namespace {
std::uint32_t HashOf(std::string_view name) {
    std::uint32_t hash = 2166136261u;
    for (const char c : name) hash = (hash ^ std::uint8_t(c)) * 16777619u;
    return hash % 100000;
}
bool IsCount(std::string_view name) {  // and no code, bits or switch
    return name.starts_with("dw") || (name[0] == 'w' && !name.starts_with("wnc") && !name.starts_with("wbf"));
}
Bytes Characters(std::string_view text) { return {text.begin(), text.end()}; }
}  // namespace

Form FormOf(std::string_view name) {
    // Without a space, find gives npos and npos + 1 is 0, so a plain name stays whole;
    // "byCutoffTypeCode=1 sfpLowFlowCutoff" is judged by its sfp.
    name.remove_prefix(name.find(' ') + 1);
    return name.starts_with("sfp") ? Form::Float : name.starts_with("str") ? Form::Text : Form::Whole;
}

Values::Values(std::string_view name, int type)
    : m_name(name),
      m_meaning(MeaningOf(name)),
      m_form(FormOf(name)),
      m_number(m_meaning == name ? 0 : registerFacts(name).number),
      m_rule(RuleFor(m_meaning, type)) {}

Role Values::role() const {
    if (m_rule) return m_rule->role;
    if (!m_number || m_meaning == m_name) return Role::Other;  // open ones and those that bear only a number act
    return m_name[0] != 'b' || m_meaning.starts_with("Enable") ? Role::Setting : Role::Other;
}
Bytes Values::Encode(double value) const {
    return m_form == Form::Float ? BytesOfFloat(value) : BytesOf(std::uint32_t(value), 4);
}

Bytes Values::Start(int place) const {
    const std::uint32_t own = HashOf(m_meaning);
    if (m_form == Form::Text) {
        const std::string_view text = StartText(m_meaning);
        // The conditional yields a view, in the first case of a temporary string, so Characters
        // has to copy it within this statement.
        return Characters(text.empty() ? "T" + std::to_string(100 + (own + std::uint32_t(place)) % 900) : text);
    }
    if (m_rule && !m_rule->values.empty()) {
        const int turn = place + (m_rule->family ? m_number : 0);
        return Encode(m_rule->values[std::size_t(turn) % m_rule->values.size()]);
    }
    // A hash of 12345 gives 5.345 at place 0 and 7.345 at place 2.
    if (m_form == Form::Float) return Encode(1 + own % 8000 / 1000.0 + place);
    return Encode(IsCount(m_name) ? 1 + (own + std::uint32_t(place)) % 99 : std::uint32_t(place) % 2);
}

Bytes Values::Another(ByteView present) const {
    if (m_form == Form::Text) {  // another digit keeps the form of a calibration factor
        std::string text = TextOf(present);
        const std::size_t digit = text.find_first_of("0123456789");
        if (digit == text.npos) return Characters("1" + text);
        text[digit] = text[digit] == '9' ? '1' : char(text[digit] + 1);
        return Characters(text);
    }
    const double value = m_form == Form::Float ? FloatOf(present) : WholeOf(present);
    if (m_rule && !m_rule->values.empty()) {
        const std::vector<double>& all = m_rule->values;
        // Compared as floats, since a 0.1 that went through four bytes no longer equals the double
        // 0.1. Of 1, 2, 3 a present 2 gives 3, while 3 and an unlisted 7 both give 1.
        const auto found = std::ranges::find_if(all, [&](double v) { return float(v) == float(value); });
        return Encode(all[found == all.end() ? 0 : std::size_t(found - all.begin() + 1) % all.size()]);
    }
    if (m_form == Form::Float) return Encode(value + 0.125);
    // A count of 5 becomes 6 and 99 goes back to 1, so it never becomes 0.
    return Encode(IsCount(m_name) ? WholeOf(present) % 99 + 1 : value == 0);
}
}  // namespace simulated
