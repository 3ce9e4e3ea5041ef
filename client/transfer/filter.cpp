/*
 * Decides for each register whether a transfer includes it and, if not, which other outcome it
 * gets. Decide goes through kRules from the top; the first rule that fits the model, the name and
 * its own condition settles the matter, and a register that no rule fits is included. The tests
 * read the ItemFilter alone: direction, protocol, options, revisions and scaling. TakeScalingFrom
 * sets the scaling from a file, so it has to run before Decide where the file's method is to
 * count.
 */
#include "client/transfer/filter.h"
#include "catalogue/modbuscatalogue.h"
#include "client/device/connection/transmitter.h"
#include "client/transfer/configfile.h"
#include "client/transfer/values.h"
#include <algorithm>
#include <optional>
#include <vector>

namespace {
using F = const ItemFilter&;
using Test = bool (*)(F);
using Names = std::vector<Register>;
using enum Outcome;

bool IsLoad(F f) { return f.direction == Direction::Load; }
// Told by the type of the core, not by the model of the transmitter.
bool HasEnhancedCore(F f) { return f.coreType == DeviceType::Nickel; }
// A matter of the option board, so one model can be on either side of this test.
bool IsHeron(F f) { return f.optionBoard == OutputBoard::Rs485; }

// ---- What is included
bool Never(F) { return false; }
bool OverHart(F f) { return f.isHart; }
// The user's options count only in the other direction; a load includes these registers in any
// case. Trim and Zero work alike.
bool Address(F f) { return IsLoad(f) || f.options.address; }
bool Trim(F f) { return IsLoad(f) || f.options.trim; }
bool Zero(F f) { return IsLoad(f) || f.options.zeroOffset; }
// Core and NotCore are opposites except in a load, where both hold.
bool Core(F f) { return IsLoad(f) || HasEnhancedCore(f); }
bool NotCore(F f) { return IsLoad(f) || !HasEnhancedCore(f); }
bool Api(F f) { return IsLoad(f) || f.hasApi; }
// Outside a load at most one register of each scaling pair is included, the one that the method
// uses. With Factors it is neither.
bool OutputPulses(F f) { return IsLoad(f) || f.output == ItemFilter::PulsesPerUnit; }
bool OutputUnits(F f) { return IsLoad(f) || f.output == ItemFilter::UnitsPerPulse; }
bool InputPulses(F f) { return IsLoad(f) || f.input == ItemFilter::PulsesPerUnit; }
bool InputUnits(F f) { return IsLoad(f) || f.input == ItemFilter::UnitsPerPulse; }

// clang-format off
const Names kDisplay = {
    "b00094_EnableDisplayTotalizerReset", "b00095_EnableDisplayAutoScroll", "b00096_EnableDisplayOfflineMenu",
    "b00097_EnableDisplayOfflinePassword", "b00098_EnableDisplayAlarmMenu", "b00099_EnableDisplayAckAllAlarms",
    "w41115_DisplayOfflinePassword", "w41116_DisplayAutoScrollRate", "wnc41117_DisplayProcessVariable1",
    "wnc41118_DisplayProcessVariable2", "wnc41119_DisplayProcessVariable3", "wnc41120_DisplayProcessVariable4",
    "wnc41121_DisplayProcessVariable5", "wnc41122_DisplayProcessVariable6", "wnc41123_DisplayProcessVariable7",
    "wnc41124_DisplayProcessVariable8", "wnc41125_DisplayProcessVariable9", "wnc41126_DisplayProcessVariable10",
    "wnc41127_DisplayProcessVariable11", "wnc41128_DisplayProcessVariable12", "wnc41129_DisplayProcessVariable13",
    "wnc41130_DisplayProcessVariable14", "wnc41131_DisplayProcessVariable15"};
// Apart from kDisplay because the rule for Brent excludes that list alone, while Kavikc with the
// Rs485 board loses both.
const Names kDisplayExtras = {
    "b00091_EnableDisplayTotalizerStartStop", "w42621_DisplayUpdatePeriod", "b00050_DisplayBacklightControl",
    "w42622_BacklightIntensity", "wnc41359_PPILanguageSelectCode", "b00235_EnableLDOStatusLEDBlinking",
    "b00236_EnableLDOAlarmScreenPassword"};
// The slave address also has a rule of its own further down. For Kavikc without the Rs485 board
// the port's rule comes first and gives Kept, whatever the address option says; with the board it
// doesn't apply, and the option decides.
const Names kModbusPort = {
    "wnc41132_RS485ProtocolSetting", "wnc41133_RS485BaudRateSetting", "wnc41134_RS485ParitySetting",
    "wnc41135_RS485StopBitsSetting", "w40313_ModbusSlaveAddress"};
constexpr Register kApiTable = "wnc40351_API2540CTLTableType", kExpansion = "sfp40323_APIThermalExpansionCoeff";
// A model that isn't named here has no rule for the output pair, so both registers are included
// whatever the scaling.
constexpr ModelNames kWithFrequencyOutput =
    "Tarn Kavikc Brent Kaviki Larki Cobalt Larka Kavika Nickel Fjorda FjordFilling Pike";
// For these models the core's type and revision choose between the two b00087 names: revision 21
// takes the K1 one, 22 the modulus one, 19 neither. An enhanced core takes the modulus one at any
// revision. This holds for a load too.
constexpr ModelNames kWithSeparateCore = "Kavikc Brent Kaviki Larki Larka Kavika Kavikf Kavikp Pike";

// One row of the table. The name lists are copied into the rows at start-up, in order of
// definition, so they must stay above kRules.
struct Rule {
    std::optional<ModelNames> models;  // none: all
    Names names;
    // When this fails the search is over and `otherwise` is the answer. Tarn at revision 25 thus
    // gets Kept for wnc40302_PollingControlCode1.
    Test isIncluded;
    Outcome otherwise = Kept;
    // When this fails the rule is passed over and later ones are tried. Tarn at revision 25 thus
    // has wnc40124_DigitalCommFaultActionCode included, as no other rule names it. Null means that
    // the rule applies.
    Test applies = nullptr;
};
// The first rule that applies decides; a register without one is included.
const Rule kRules[] = {
    {ModelNames("Tarn"), {"wnc40124_DigitalCommFaultActionCode"}, IsLoad, Kept, [](F f) { return f.revision >= 30; }},
    {ModelNames("Tarn"), {"wnc40302_PollingControlCode1", "str40298_PollingTag1_Str8"},
     [](F f) { return f.revision >= 30; }},
    {ModelNames("Tarn"), {"wnc40015_QuaternaryVariableCodeHART"}, OverHart, Foreign},
    {ModelNames("Tarn"), {"str40425_SensorType_Str16"}, Never},
    {ModelNames("Fjorda"), {"wnc41144_PollingControlCode2"}, [](F f) { return IsLoad(f) || !f.isHart; }, LeftOut},
    {ModelNames("Ulme"), {"sfp40449_ExternalTemperatureInput"}, OverHart, Foreign},

    {ModelNames("Brent"), kDisplay, Never},
    {ModelNames("Kavikc"), kDisplay, Never, Kept, IsHeron},
    {ModelNames("Kavikc"), kDisplayExtras, Never, Kept, IsHeron},
    {ModelNames("Kavikc"), kModbusPort, Never, Kept, [](F f) { return !IsHeron(f); }},
    {ModelNames("Kavikc Kaviki Larki Larka Kavika Kavikf Kavikp"), {"wnc41117_DisplayProcessVariable1"}, Never},

    {{}, {"w40313_ModbusSlaveAddress", "w40047_HARTSlaveAddressNickname"}, Address, LeftOut},
    {{}, {"sfp41189_MAO1TrimConstant_4mA", "sfp41191_MAO1TrimConstant_20mA", "sfp41193_MAO2TrimConstant_4mA",
          "sfp41195_MAO2TrimConstant_20mA"}, Trim, LeftOut},
    {{}, {"sfp40233_FlowSignalOffsetAtZeroFlow"}, Zero, LeftOut},

    {kWithFrequencyOutput, {"sfp41101_FrequencyOutputPulsesPerUnit"}, OutputPulses, LeftOut},
    {kWithFrequencyOutput, {"sfp41103_FrequencyOutputUnitsPerPulse"}, OutputUnits, LeftOut},
    {ModelNames("Pike"), {"sfp41453_FrequencyInputPulsesPerUnit"}, InputPulses, LeftOut},
    {ModelNames("Pike"), {"sfp41455_FrequencyInputUnitsPerPulse"}, InputUnits, LeftOut},
    {ModelNames("Pike"), {"w41436_LinesPerPage"}, IsLoad},

    {ModelNames("Kavikc Brent Kaviki Larki Larka Kavika Fjordd Fjordp Pike"), {kApiTable, kExpansion}, Api},

    {ModelNames("Kavikc Brent Kaviki Larki Larka Kavika Pike"),
     {"sfp41043_OverrideDrivePCoefficient", "sfp41045_OverrideDriveICoefficient", "sfp40461_GSVFlowCutOff",
      "sfp41061_ChainFrequencyFilter", "sfp41063_ChainPhaseFilter"}, Core},
    {kWithSeparateCore,
     {"b00079_EnableCopperRTD", "sfp40403_Target_Frequency_Override", "wnc40625_MeterFingerPrintUnits",
      "wnc40626_MeterFingerPrintPVIndex", "wnc40627_FingerPrintType"}, NotCore},
    {kWithSeparateCore, {"b00087_EnableAutoFreqTargetBasedOnK1"},
     [](F f) { return !HasEnhancedCore(f) && (f.coreRevision == 20 || f.coreRevision == 21); },
     Foreign},
    {kWithSeparateCore, {"b00087_EnableExternTempForModulusComp"},
     [](F f) { return HasEnhancedCore(f) || f.coreRevision >= 22; },
     Foreign},
};
// clang-format on
}  // namespace

// A method that is absent from the file, or isn't a whole number from Factors to UnitsPerPulse,
// counts as Factors.
void ItemFilter::TakeScalingFrom(const ConfigFile& file) {
    const auto methodIn = [&](Register name) {
        return Scaling(
            ParseWhole(file.GetFileValue(name.name).value_or(L""), Factors, UnitsPerPulse).value_or(Factors));
    };
    output = methodIn("wnc41108_FrequencyOutputScalingMethod");
    input = methodIn("wnc41222_FrequencyInputScalingMethod");
}
// Order matters where rules overlap, so a narrower rule has to stand above a general one for the
// same register. Names are compared whole, which keeps the two b00087 registers apart.
Outcome ItemFilter::Decide(std::string_view registerName) const {
    for (const Rule& rule : kRules)
        if ((!rule.models || rule.models->Contain(model)) && (!rule.applies || rule.applies(*this)) &&
            std::ranges::any_of(rule.names, [&](Register r) { return r.name == registerName; }))
            return rule.isIncluded(*this) ? Included : rule.otherwise;
    return Included;
}
