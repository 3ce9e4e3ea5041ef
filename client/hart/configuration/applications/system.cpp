// The full page has no group here: no command reaches the clock or the passwords.
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/applications/system.h"

class HartQorGroupConfigSystemFjorda : public ConfigSystemFjordaGroup {
public:
    HartQorGroupConfigSystemFjorda() {
        using namespace SystemDialog;
        bind(item(Opc::TotalizerResetOption), {ResetOption}, through(Opc::FlowDirectionWrite));  // one command for both
        if (const ItemRef key = item(Opc::FeatureKey))
            bind(key.command->GetField("byWorldAreaForWAMSecurity"), {Approval});
    }
};

static const OfferGroups<HartQorGroupConfigSystemFjorda> offered;
