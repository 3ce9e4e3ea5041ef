/*
 * Binds the installed options page: two enable flags and the feature key, each to one control,
 * with no methods beyond the constructor.
 */
#include "client/device/displays/displays.h"
#include "client/views/configuration/installedoptions.h"

class QorGroupInstalledOptions : public InstalledOptionsGroup {
public:
    QorGroupInstalledOptions() {
        using namespace InstalledOptionsDialog;
        bind("b00072_EnableAPI2540", {ApiEnabled});
        bind("b00073_EnableEnhancedDensity", {EnhancedDensityEnabled});
        bind("wbf45000_FeatureKeyCode", {FeatureKey});
    }
};

static const OfferGroups<QorGroupInstalledOptions> offered;
