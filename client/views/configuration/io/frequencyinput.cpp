// The tab "Frequency Input": which flow the pulses of another meter stand for.
#include "client/views/configuration/io/scaling.h"

namespace {
using namespace FrequencyDialog;
const ClientText IDS_CONFIG_FREQUENCY_INPUT(10062, L"Configuration - Frequency Input");

constexpr Line kLines[] = {
    Row({1246, L"Units"}, codes(InputUnits, L"FrequencyInputUnit")),
    Use(kScaling<InputRateFactor, InputRateUnit>),
    Row({-1, L"K-Factor"}, edit(KFactor)),
    kPageButtons,
};
constexpr DialogTemplate kDialog{280, L"Frequency Input", kLines};
}  // namespace

struct ConfigFI : PageOf<ConfigFIGroup, ScalingPage> {
    ConfigFI() : PageOf(kDialog, IDS_CONFIG_FREQUENCY_INPUT) {}
    // Hands over the input's own rate factor so that the shared rule switches it together with
    // FrequencyFactor. The id has to match the one given to kScaling above, because that template
    // argument decides which edit the row holds.
    void UpdateControls() override { UpdateScaling(InputRateFactor); }
};

static const OfferScreen<ConfigFI> kOffer("ConfigFI");
