/*
 * Gives registers that depend on index registers a separate content for each choice of indexes.
 * The constructor picks them from the catalogue by name. Around a write to an index, Keep must run
 * first to file the present contents under the present indexes; Change then stores those of the
 * new choice, or fresh ones if it was never kept.
 */
#include "tools/transmitter/modbus/banks.h"
#include "tools/transmitter/state/initial.h"
#include "tools/transmitter/modbus/registers.h"

namespace {
constexpr int kPreset[] = {1263}, kComparator[] = {609}, kAlarm[] = {1237}, kVariable[] = {1367}, kBlock[] = {1505},
              kStored[] = {2831}, kCurve[] = {527}, kTemperature[] = {527, 528}, kConcentration[] = {527, 529},
              kCell[] = {527, 528, 529};
// The first match wins, so a longer beginning must stand before a shorter one that it contains:
// "CurveN" comes last, or it would claim the other curve registers with too few indexes.
constexpr struct {
    std::string_view names;  // begin with this, behind the register's number
    std::span<const int> indexes;
} kBanks[] = {
    {"DiscreteBatchPresetX", kPreset},
    {"ProcessComparatorX", kComparator},
    {"AlarmSeverityCode", kAlarm},
    {"AlarmStatusCode", kAlarm},
    {"ProcessVariableDigitsForIndex", kVariable},
    {"ProcessVariableIndexCTApproved", kVariable},
    {"FieldbusAI", kBlock},
    {"TriggerStorageTypeValue", kStored},
    {"CurveN5x5TemperatureXValue", kTemperature},
    {"CurveN5x5DensityAtTempXConcY", kCell},
    {"CurveN5x5CoeffAtTempXConcY", kCell},
    {"CurveN5x5ConcYValue", kConcentration},
    {"CurveN5x1", kConcentration},
    {"CurveNSpecialDensityAtConcY", kConcentration},
    {"CurveN", kCurve},
};
}  // namespace

bool Banks::IsIndex(int holding) {
    for (const auto& bank : kBanks)
        for (const int index : bank.indexes)
            if (index == holding) return true;
    return false;
}
Banks::Banks(Registers& registers) : m_registers(registers) {
    for (const std::string_view name : kRegisters) {
        const RegisterFacts f = registerFacts(name);
        // An index must not be shown by a bank itself, or changing it would replace the value just
        // written.
        if (f.table != 4 || IsIndex(f.number)) continue;
        for (const auto& bank : kBanks)
            if (MeaningOf(name).starts_with(bank.names)) {
                m_shown.push_back({name, f, bank.indexes});
                break;
            }
    }
}
// The values are in the order of the bank's indexes, so {2, 3} and {3, 2} are different keys.
std::vector<int> Banks::Selected(const Shown& s) const {
    std::vector<int> values;
    for (const int index : s.indexes) values.push_back(int(WholeOf(m_registers.Load({7, 4, index, 0}))));
    return values;
}
void Banks::Keep() {
    for (Shown& s : m_shown) {
        s.selected = Selected(s);
        s.kept[s.selected] = m_registers.Load(s.what);
    }
}
void Banks::Change() {
    for (Shown& s : m_shown) {
        const std::vector<int> now = Selected(s);
        // A write that left this register's indexes as they were must not replace its content.
        if (now == s.selected) continue;
        const auto kept = s.kept.find(now);
        m_registers.Store(s.what, kept == s.kept.end() ? Fresh(s, now) : kept->second);
    }
}
/// What was never written: numbers differ from place to place, so that a mix-up shows.
Bytes Banks::Fresh(const Shown& s, const std::vector<int>& selected) const {
    // Only this type is treated as a float and shifted; others start with the same initial value
    // everywhere.
    if (s.what.type != 10) return m_registers.Initial(s.name);
    double place = 0;
    // The indexes are read as decimal digits: 2 and 3 make 23, so an initial 1.5 becomes 24.5.
    for (const int index : selected) place = place * 10 + index;
    return BytesOfFloat(FloatOf(m_registers.Initial(s.name)) + place);
}
