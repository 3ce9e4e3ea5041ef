// The tab "Density": unit, damping, slug flow and the calibration factors.
#include "client/views/configuration/measurement/density.h"
#include "client/shell/page/pagerows.h"

namespace {
using namespace DensityDialog;
const ClientText IDS_CONFIG_DENSITY(10022, L"Configuration - Density Dialog");
const ClientText IDS_CAL_NUMBER_INCOMPLETE(
    L"Please enter the whole density calibration number, like 12500142864.44: 14 characters, the first 10 of them "
    L"digits.");
// Length of the whole number and the count of leading digits it must have; the check in
// ShortDensityPage uses both.
constexpr std::size_t kNumberLength = 14, kPeriodDigits = 10;  // two periods of five

constexpr Line kSlugLimits[] = {
    Row({1071, L"Slug High Limit"}, edit(SlugHigh), {1074, L"g/cm3"}),
    Row({1072, L"Slug Low Limit"}, edit(SlugLow), {1075, L"g/cm3"}),
};
constexpr Line kFull[] = {
    Row({1063, L"Density Units"}, codes(DensityUnits, L"DensityUnit")),
    Row({1064, L"Density Damping"}, edit(Damping), {1066, L"Sec"}),
    Use(kSlugLimits),
    Row({1073, L"Slug Duration"}, edit(SlugDuration), {1076, L"Sec"}),
    Row({1086, L"Low Density Cutoff"}, edit(Cutoff), {CutoffUnit, L"g/cm3"}),
    Column(),
    Row({1056, L"K1"}, edit(K1), {1061, L"µSec"}),
    Row({1058, L"K2"}, edit(K2), {1062, L"µSec"}),
    Row({FlowingFactorLabel, L"FD"}, edit(FlowingFactor)),
    Row({1079, L"D1"}, edit(D1), {1083, L"g/cm3"}),
    Row({1080, L"D2"}, edit(D2), {1084, L"g/cm3"}),
    Row({1082, L"Temp Coeff (DT)"}, edit(TemperatureCoefficient)),
    kPageButtons,
};
// This layout takes the calibration as one combined number in place of the separate K, D and
// temperature coefficient edits of the full one.
constexpr Line kShort[] = {
    Row({1063, L"Dens Units"}, codes(DensityUnits, L"DensityUnit")),
    Row({1489, L"Density Cal"}, edit(CalFactor)),
    Use(kSlugLimits),
    kPageButtons,
};
constexpr DialogTemplate kFullDialog{169, L"Density", kFull}, kShortDialog{255, L"Density", kShort};
}  // namespace

class ConfigDensity : public PageOf<ConfigDensityGroup> {
public:
    ConfigDensity() : PageOf(kFullDialog, IDS_CONFIG_DENSITY) {}

protected:
    void UpdateControls() override {
        // The text "FD" in the template is a placeholder: the name of this factor depends on the
        // connected transmitter.
        SetDlgItemText(FlowingFactorLabel, Connected().GetDensityFactorName());
        // The cutoff row stays out of sight when the group has no item for it.
        ShowIf(HasItem(Cutoff), RowsOf({Cutoff}));
        // The cutoff is expressed in the density unit, so its edit is tied to a change of that
        // unit.
        Lock({DensityUnits}, {Cutoff});
    }
    // The question about the unit comes before anything is written; after ApplyChanges it would be
    // too late to ask.
    Applied Apply() override {
        ConfirmFieldbusUnitChange({DensityUnits});
        return ApplyChanges();
    }
};

// Serves the models that use the short dialog; they differ in the group and in what they enable.
// The base depends on the template parameter, so its members have to be reached through this->, or
// the compiler would not look for them there.
template <class Group>
class ShortDensityPage : public PageOf<Group> {
public:
    ShortDensityPage() : PageOf<Group>(kShortDialog, IDS_CONFIG_DENSITY) {}

protected:
    void DoDataExchange(CDataExchange& dx) override {
        this->CheckFactor(dx, CalFactor, kNumberLength);
        const CString number = this->GetDlgItemText(CalFactor);
        // Traced for 12500142864.44: the length is 14 and the first character that is no digit,
        // the point, sits at index 11, which is at least 10, so it passes. 125001428.6444 is also
        // 14 long, but its point at index 9 makes it fail. With digits alone the search returns
        // npos, the largest value, and the test holds too.
        const bool isWhole = number.size() == kNumberLength && number.find_first_not_of(L"0123456789") >= kPeriodDigits;
        // Limited to saving and to a number the user has edited, so an odd value read from the
        // transmitter does not keep the other settings from being applied.
        if (dx.m_bSaveAndValidate && this->IsHot({CalFactor}) && !isWhole)  // a digit less would move all others
            dx.Fail(CalFactor, LoadString(IDS_CAL_NUMBER_INCOMPLETE));
    }
};
struct ConfigDensitySorn : ShortDensityPage<ConfigDensitySornGroup> {
    // The unit can be read but not chosen on this page; the condition is constant, so no state of
    // the transmitter changes that.
    void UpdateControls() override { EnableIf(false, RowsOf({DensityUnits})); }
};
using ConfigDensityWend = ShortDensityPage<ConfigDensityWendGroup>;

static const OfferScreen<ConfigDensity> kOfferFull("ConfigDensity");
static const OfferScreen<ConfigDensitySorn> kOfferSorn("ConfigDensitySorn");
static const OfferScreen<ConfigDensityWend> kOfferWend("ConfigDensityWend");
