#include "client/device/connection/session.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/installedoptions.h"

class HartQorGroupInstalledOptions : public InstalledOptionsGroup {
public:
    HartQorGroupInstalledOptions() {
        using namespace InstalledOptionsDialog;
        bind(m_api["byEnableAPICalcs"], {ApiEnabled});
        disable({EnhancedDensityEnabled});
        if (m_featureKey) bind(m_featureKey.command->GetField("wFeatureKeyBits"), {FeatureKey});
        whole(m_api);
    }

private:
    C216_ReadAPIConfiguration m_api{*this};
    const ItemRef m_featureKey = item(Opc::FeatureKey);
};

static const OfferGroups<HartQorGroupInstalledOptions> offered;
