/*
 * Builds the registers of one model from the catalogue and finds them by full name, by type and
 * number, or by address. The entries hold the data, and the address map points into them with one
 * item for each 16-bit word. Where two names share a number, the model decides which one gets the
 * address. The beginning of a register's meaning decides which index registers choose what it
 * shows.
 */
#include "tools/transmitter/state/registermap.h"
#include "catalogue/models.h"
#include "catalogue/registernumbers.h"
#include <algorithm>

namespace simulated {
namespace {
constexpr BankIndex kCurve{40527, 0, 5}, kTemperature{40528, 0, 5}, kConcentration{40529, 0, 5}, kAlarm{41237, 1, 75},
    kVariable{41367, 0, 93};
// The first match counts, so "CurveN" must stay last: it would also fit the longer names above it
// and give them too few indexes. Unused places have address 0 and are skipped.
constexpr struct {
    std::string_view names;  // their meaning begins with this
    BankIndex indexes[3];
} kBanks[] = {
    {"DiscreteBatchPresetX", {{41263, 0, 5}}},
    {"ProcessComparatorX", {{40609, 0, 4}}},
    {"AlarmSeverityCode", {kAlarm}},
    {"AlarmStatusCode", {kAlarm}},
    {"ProcessVariableDigitsForIndex", {kVariable}},
    {"ProcessVariableIndexCTApproved", {kVariable}},
    {"FieldbusAI", {{41505, 0, 7}}},
    {"TriggerStorageTypeValue", {{42831, 0, 31}}},
    {"CurveN5x5TemperatureXValue", {kCurve, kTemperature}},
    {"CurveN5x5DensityAtTempXConcY", {kCurve, kTemperature, kConcentration}},
    {"CurveN5x5CoeffAtTempXConcY", {kCurve, kTemperature, kConcentration}},
    {"CurveN5x5ConcYValue", {kCurve, kConcentration}},
    {"CurveN5x1", {kCurve, kConcentration}},
    {"CurveNSpecialDensityAtConcY", {kCurve, kConcentration}},
    {"CurveN", {kCurve}},
};

/// Of two names for one number, a model answers with one.
bool IsAddressed(std::string_view name, int type) {
    // A name that isn't addressed still has its entry and is found by its full name. On a Tarn,
    // 40015 answers as `ControlOutput`, on other models as `QuaternaryVariableCodeHART`.
    const bool core = type == DeviceType::Cobalt || type == DeviceType::Nickel;
    const struct {
        std::string_view name;
        bool addressed;
    } shared[] = {
        {"b00083_EnableExternTempForModulusComp", core},
        {"b00083_EnableHARTBurstMode", !core},
        {"b00084_EnableDrivePowerCompensation", type == DeviceType::Cobalt},
        {"b00084_EnableFieldbusSimMode", type != DeviceType::Cobalt},
        {"b00085_EnablePulseOutput", type == DeviceType::Cobalt},
        {"b00085_EnableLockedEDCurves", type != DeviceType::Cobalt},
        {"b00087_EnableAutoFreqTargetBasedOnK1", core},
        {"b00087_EnableExternTempForModulusComp", !core},
        {"wnc40015_ControlOutput_Tarn", type == DeviceType::Tarn},
        {"wnc40015_QuaternaryVariableCodeHART", type != DeviceType::Tarn},
        {"dw40050_DateDayMonthYear_Tarn", false},  // the two date registers together
    };
    for (const auto& s : shared)
        if (s.name == name) return s.addressed;
    return true;
}
// Names whose meaning starts with a digit stand for single bits; the constructor adds their word
// once, under the part before the underscore.
bool IsBitOfWord(std::string_view name) {
    const std::string_view meaning = MeaningOf(name);
    return name.starts_with("wbf") && registerFacts(name).number && meaning[0] >= '0' && meaning[0] <= '9';
}
// Requires five characters, digits or "x", from the first digit on. This keeps names such as
// "Density1" or "100HzUpdateRateVariable" from being taken for registers.
RegisterFacts FactsInName(std::string_view name) {
    const std::size_t digits = name.find_first_of("0123456789");
    if (digits == name.npos || name.size() < digits + 5) return {};
    const bool number = name.substr(digits, 5).find_first_not_of("0123456789x") == name.npos;
    return number ? registerFacts(name) : RegisterFacts{};
}
}  // namespace

std::string_view MeaningOf(std::string_view name) {
    return FactsInName(name).type != ModbusType() ? name.substr(name.find('_') + 1) : name;
}
bool IsIndexRegister(int address) {
    constexpr int kOthers[] = {40625, 40626, 40627, 42800, 42834, 43100};  // fingerprint, capture, verification
    // The slots cover 40751 to 40782.
    const bool slot = address >= kSlotIndexes && address < kSlotIndexes + kSlots;
    for (const auto& bank : kBanks)
        for (const BankIndex& index : bank.indexes)
            if (index.address && index.address == address) return true;
    return slot || std::ranges::count(kOthers, address);
}

// Bits come second because `Add` by name alone skips a word that is already there, whether from
// the first pass or from another of its bits.
RegisterMap::RegisterMap(int type) {
    const std::vector<std::string_view> all = AllRegisters();
    for (const std::string_view name : all)
        if (!IsBitOfWord(name)) Add(name, SimulatedFacts(name), IsAddressed(name, type));
    for (const std::string_view name : all)
        if (IsBitOfWord(name)) Add(name.substr(0, name.find('_')));
}
void RegisterMap::Add(std::string_view name) {
    if (const RegisterFacts f = FactsInName(name); f.number && !Find(name)) Add(name, f, true);
}
void RegisterMap::Add(std::string_view name, RegisterFacts facts, bool addressed) {
    // Pointers to map elements stay valid as more are added, so `m_words` can hold them.
    RegisterEntry& entry = m_entries[std::string(name)] = {std::string(name), facts, {}};
    const std::string_view meaning = MeaningOf(name);
    const auto bank = std::ranges::find_if(kBanks, [&](const auto& b) { return meaning.starts_with(b.names); });
    // An index register must not get indexes itself: to find its value, one would have to read it
    // first, without end.
    if (bank != std::end(kBanks) && facts.table == 4 && !IsIndexRegister(AddressOf(facts)))
        for (const BankIndex& index : bank->indexes)
            if (index.address) entry.indexes.push_back(index);
    // A two-word register at 41285 takes 41285 with offset 0 and 41286 with offset 1. An address
    // already taken keeps its first owner.
    for (int i = 0; addressed && i < entry.words(); ++i) m_words.try_emplace(AddressOf(facts) + i, Word{&entry, i});
}

RegisterMap::Word RegisterMap::At(int address) const {
    const auto found = m_words.find(address);
    return found == m_words.end() ? Word{} : found->second;
}
const RegisterEntry* RegisterMap::Find(std::string_view name) const {
    if (const auto found = m_entries.find(name); found != m_entries.end()) return &found->second;
    const RegisterFacts f = FactsInName(name);
    return f.number ? At(AddressOf(f)).entry : nullptr;
}
}  // namespace simulated
