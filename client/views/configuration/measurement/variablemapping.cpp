// The tab "Variable Mapping": which process variables are the four dynamic ones, and so drive the outputs.
#include "client/views/configuration/measurement/variablemapping.h"
#include "catalogue/variables.h"
#include "client/shell/page/pagerows.h"

namespace {
using namespace VariableMappingDialog;
const ClientText IDS_CONFIG_VARIABLE_MAPPING(10024, L"Configuration - Variable Mapping");
const ClientText IDS_RESCALES_CHANNEL_MILLIAMP(
    10323,
    L"Changing this assignment will rescale milliamp output #2 if the channel is configured for milliamp output.");
const ClientText IDS_RESCALES_CHANNEL_FREQUENCY(
    10324,
    L"Changing this assignment will rescale the frequency output if the channel is configured for frequency output.");

constexpr Line kThree[] = {
    Box(1308, L"PV Assignment"),
    Row({1300, L"PV is"}, codes(Primary, L"ProcVar_PV", Wide)),
    Row({PrimaryNote, L"Changing this assignment will rescale milliamp output #1.", Note}),
    EndBox(),
    Box(1312, L"SV Assignment"),
    Row({1301, L"SV is"}, codes(Secondary, L"ProcVar_SV", Wide)),
    Row({SecondaryNote, L"Changing this assignment will rescale milliamp output #2.", Note}),
    EndBox(),
    Box(1310, L"TV Assigment"),
    Row({1302, L"TV is"}, codes(Tertiary, L"ProcVar_TV", Wide)),
    Row({TertiaryNote, L"Changing this assignment will rescale the frequency output.", Note}),
    EndBox(),
};
constexpr Line kFour[] = {
    Use(kThree),  Box(1314, L"QV Assignment"), Row({-1, L"QV is"}, codes(Quaternary, L"ProcVar_QV", Wide)), EndBox(),
    kPageButtons,
};
constexpr Line kTarn[] = {Use(kThree), kPageButtons};
constexpr DialogTemplate kDialog{167, L"Variable Mapping", kFour}, kTarnDialog{212, L"Variable Mapping", kTarn};
}  // namespace

class ConfigVariableMapping : public PageOf<ConfigVariableMappingGroup> {
public:
    ConfigVariableMapping() : PageOf(kDialog, IDS_CONFIG_VARIABLE_MAPPING) {}

protected:
    void UpdateControls() override {
        const QorTransmitter& t = Connected();
        if (t.Is("Kavikc")) {
            SetDlgItemText(SecondaryNote, LoadString(IDS_RESCALES_CHANNEL_MILLIAMP));
            SetDlgItemText(TertiaryNote, LoadString(IDS_RESCALES_CHANNEL_FREQUENCY));
        }
        ShowIf(!t.HasEnhancedCore(), {PrimaryNote, SecondaryNote, TertiaryNote});
        ShowIf(!t.Is("Brent Larka Kavika"), {SecondaryNote});
        EnableIf(!t.Is("Brent Larki Larka"), {Tertiary});  // there it is the primary variable
        EnableIf(!(t.Is("Brent") && t.Has(Option::DiscreteBatcher)), {Secondary, Quaternary});
        if (t.GetAttachedCoreDeviceType() == DeviceType::Nickel && t.Has(Option::EnhancedDensity))
            for (const int id : {Primary, Secondary}) Combo(id).Withhold(Variable::EdDensityBaume);
    }
};

struct ConfigVariableMappingTarn : PageOf<ConfigVariableMappingTarnGroup> {
    ConfigVariableMappingTarn() : PageOf(kTarnDialog, IDS_CONFIG_VARIABLE_MAPPING) {}
};

static const OfferScreen<ConfigVariableMapping> kOffer("ConfigVariableMapping");
static const OfferScreen<ConfigVariableMappingTarn> kOfferTarn("ConfigVariableMappingTarn");
