/*
 * Gathers the facts about tabs, the transmitters to sweep and the settings that configuration
 * files leave out, and answers the sweep's questions about them. The static SweepTable objects of
 * the areas append their entries to one shared Tables object while the program initializes its
 * statics. After that it has to stay unchanged, since FactsOf and SweepRows hand out references
 * into its vectors. Which tabs and classes take part is read from the environment at each question
 * and isn't stored.
 */
#include "tests/client/views/configuration/sweep/tables.h"

namespace {
constexpr const char *kCore = "w31202_CoreProcessorDeviceType", *kChannelC = "wnc41168_OutputChannelCTypeAssignment";
constexpr int kDiscreteInput = 5;

/// Parts of their names, with blanks between.
constexpr struct {
    std::string_view parts;
    // Without a value the entry holds for every model.
    std::optional<ModelNames> onlyOn = {};
    bool onlyHart = false;
} kNeverInFile[] = {
    {"PresetX CurveN ComparatorX FieldbusAI AlarmSeverity ForIndex IndexCT"},  // an index chooses which one they are
    {"MaxCurveFitOrder"},                                                      // curves have files of their own
    {"SimMode SineTriWave WaveformCode SimulationMode FixedStatus"},
    {"RTC Pwd EnableWriteProtection IrDA FeatureKey HartDevID FieldbusTag DeviceOrderNumber"},
    {"TotalizerStartStop EnableLDO BacklightIntensity"},  // only the later generation is sure to have them
    {"Display PPILanguage Backlight", ModelNames("Brent")},
    {"InhibitSlugFlow NoFlowTimeout BatchAlarmTimeout"},  // only those that fill are sure to have them
    {"Viscosity", ModelNames("Kavikc")},                  // few have the option
    {"Burst LoopCurrentMode", {}, true},                  // most transmitters don't tell them
    {"ExternalTemperature", ModelNames("Tarn")},          // the preferences don't offer it there
    {"ControlOutput", ModelNames("Ulme")},                // its register holds a variable there
};

struct Tables {
    // Declared before the rows, which copy them: members are initialized in this order.
    const Presets kNoOptions = {{kFeatureKey, 0}}, kEarlierCore = {{kCore, DeviceType::Cobalt}};
    std::vector<TabFacts> facts;
    std::set<std::string> unoffered;
    /// Without presets a transmitter has API, enhanced density and the batcher, and the later core processor.
    std::vector<SweepRow> rows = {
        {"Wend", DeviceType::Wend, 30, {}, SweepRow::Hart},
        {"Sorn", DeviceType::Sorn, 30, {}, SweepRow::Hart},
        {"Tarn29", DeviceType::Tarn, 29},
        {"Tarn35", DeviceType::Tarn, 35},
        {"Tarn38", DeviceType::Tarn, 38},
        {"Ulme", DeviceType::Ulme, 36},
        {"Kavikc19", DeviceType::Kavikc, 19, kEarlierCore},
        {"Kavikc25", DeviceType::Kavikc, 25, kEarlierCore},
        {"Kavikc44", DeviceType::Kavikc, 44, {{kCore, DeviceType::Cobalt}, {kChannelC, kDiscreteInput}}},
        {"Kavikc50", DeviceType::Kavikc, 50},
        {"Kavikc50Plain", DeviceType::Kavikc, 50, kNoOptions},
        {"Kavikc50ServicePort", DeviceType::Kavikc, 50, {}, SweepRow::ServicePort},
        {"BrentFilling", DeviceType::Brent, 44, kEarlierCore},
        {"BrentPlain", DeviceType::Brent, 50, kNoOptions},
        {"Kaviki", DeviceType::Kaviki, 44, kEarlierCore},
        {"Larki", DeviceType::Larki, 33, kEarlierCore},
        {"Larka", DeviceType::Larka, 50},
        {"Kavika", DeviceType::Kavika, 45},
        {"Cobalt", DeviceType::Cobalt, 25, kEarlierCore, SweepRow::Modbus},
        {"Kavikf30", DeviceType::Kavikf, 30, kEarlierCore, SweepRow::ServicePort},
        {"Kavikf", DeviceType::Kavikf, 40, {}, SweepRow::ServicePort},
        {"Kavikp", DeviceType::Kavikp, 22, kEarlierCore, SweepRow::ServicePort},
        {"Nickel", DeviceType::Nickel, 30, {}, SweepRow::Modbus},
        {"Quilla", DeviceType::Quilla, 10},
        {"Fjorda", DeviceType::Fjorda, 20},
        {"Fjordf", DeviceType::Fjordf, 10, {}, SweepRow::ServicePort},
        {"Fjordd", DeviceType::Fjordd, 10, {}, SweepRow::ServicePort},
        {"FjordFilling", DeviceType::FjordFilling, 10, {}, SweepRow::Modbus},
        {"CalderNOC", DeviceType::CalderNOC, 20, {}, SweepRow::Modbus},
        {"Pike60", DeviceType::Pike, 60, kEarlierCore},
        {"Pike70", DeviceType::Pike, 70},
    };
};
// Made at the first call, so that the static tables of other files can register themselves in
// whatever order they are initialized.
Tables& All() {
    static Tables tables;
    return tables;
}
std::string Chosen() {
    // Commas at both ends let IsChosen look for whole names: with SWEEP=ConfigFlowSorn the text is
    // ",ConfigFlowSorn,", in which ",ConfigFlow," isn't found. A blank beside a comma would
    // prevent the match. An empty variable counts as unset.
    const char* names = std::getenv("SWEEP");
    return names && *names ? "," + std::string(names) + "," : "";
}
}  // namespace

SweepTable::SweepTable(std::vector<TabFacts> facts, std::vector<SweepRow> rows, std::set<std::string> unoffered) {
    All().facts.insert(All().facts.end(), facts.begin(), facts.end());
    All().rows.insert(All().rows.end(), rows.begin(), rows.end());
    All().unoffered.merge(unoffered);
}
// The first entry for a tab wins, so facts spread over two tables would be partly ignored. A tab
// without an entry gets the defaults: no presets, and a question before it writes.
const TabFacts& FactsOf(std::wstring_view tab) {
    static const TabFacts none{L""};
    for (const TabFacts& facts : All().facts)
        if (facts.tab == tab) return facts;
    return none;
}
const std::vector<SweepRow>& SweepRows() { return All().rows; }
bool IsUnoffered(const std::string& pageClass) { return All().unoffered.count(pageClass) != 0; }
bool IsNeverInFile(const std::string& setting, const Model& model) {
    // A part may stand anywhere in the name, in the same case: b00077_EnableFixedStatusMode is
    // left out on every model because of FixedStatus. Entries for other models, and those for HART
    // on another line, are passed over first.
    for (const auto& [parts, onlyOn, onlyHart] : kNeverInFile) {
        if ((onlyOn && !onlyOn->Contain(model)) || (onlyHart && !IsHartProtocol())) continue;
        // takeWord shortens the rest by the word it returns, which ends the loop.
        for (std::string_view rest = parts; !rest.empty();)
            if (setting.find(takeWord(rest)) != setting.npos) return true;
    }
    return false;
}
bool AreAllChosen() { return Chosen().empty(); }
bool IsChosen(const std::string& tab, const std::string& pageClass) {
    const std::string chosen = Chosen();
    return chosen.empty() || chosen.find("," + tab + ",") != chosen.npos ||
           chosen.find("," + pageClass + ",") != chosen.npos;
}
