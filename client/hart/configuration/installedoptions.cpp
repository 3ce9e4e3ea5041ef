/*
 * Shows the feature key and whether the API option is enabled, using the API configuration where
 * it has the field and the feature key otherwise.
 */
#include "client/device/connection/session.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/device/kinds/options.h"
#include "client/views/configuration/installedoptions.h"

class HartQorGroupInstalledOptions : public InstalledOptionsGroup {
public:
    HartQorGroupInstalledOptions() {
        using namespace InstalledOptionsDialog;
        disable({EnhancedDensityEnabled});
        const ItemRef api = m_api["byEnableAPICalcs"];
        if (api) bind(api, {ApiEnabled});
        if (m_featureKey) {
            const ItemRef key = m_featureKey.command->GetField("wFeatureKeyBits");
            bind(key, {FeatureKey});
            // The API command's own field comes first. Only without it is the control bound to the
            // option's bit in the feature key; if both are missing, it stays unbound.
            if (!api) bind(key, {ApiEnabled}, ShowStatusBit(KeyBitOf(Option::API)));
        }
        whole(m_api);
    }

private:
    C216_ReadAPIConfiguration m_api{*this};
    const ItemRef m_featureKey = item(Opc::FeatureKey);
};

static const OfferGroups<HartQorGroupInstalledOptions> offered;
