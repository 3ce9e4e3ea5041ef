#include "client/device/displays/statedisplays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/tools/options.h"

/// Only tells: no command writes the feature key.
class HartQorGroupConfigTransmitterOptions : public ConfigTransmitterOptionsGroup {
public:
    HartQorGroupConfigTransmitterOptions() {
        using namespace OptionsDialog;
        bind(m_api["byEnableAPICalcs"], {Api}, PostBoolChanged{});
        bind(m_pressure["byEnablePressCorrCode"], {PressureCompensation});
    }

private:
    C216_ReadAPIConfiguration m_api{*this};
    C205_ReadPressCompFactors m_pressure{*this};
};

static const OfferGroups<HartQorGroupConfigTransmitterOptions> offered;
