// The tab "Totals/Inventories Label": the user's names for them. No register is known for the last five pairs.
#include "client/views/configuration/measurement/totallabels.h"
#include "client/device/connection/transmitter.h"
#include "client/device/delivery/messages.h"
#include "client/shell/page/pagerows.h"

namespace {
using namespace TotalLabelsDialog;
const ClientText IDS_CONFIG_TOTAL_LABELS(L"Totals/Inventories Label");

template <int total, int inventory>
constexpr Line kPair[] = {
    Row({total + 10000, L"Total "}, edit(total, Wide)),
    Row({inventory + 10000, L"Inventory"}, edit(inventory, Wide)),
};
// clang-format off
constexpr Line kLines[] = {
    Box(-1, L"Mass Flow"), Use(kPair<MassTotal, MassInventory>), EndBox(),
    Box(-1, L"Volume Flow"), Use(kPair<VolumeTotal, VolumeInventory>), EndBox(),
    Box(-1, L"Frequency Input"), Use(kPair<InputTotal, InputInventory>), EndBox(),
    Box(-1, L"Gas Standard Volume Flow"), Use(kPair<2661, 2663>), EndBox(),
    Column(),
    Box(-1, L"API Corrected Volume"), Use(kPair<1058, 1062>), EndBox(),
    Box(-1, L"ED Standard Volume "), Use(kPair<1063, 1065>), EndBox(),
    Box(-1, L"ED Net Mass "), Use(kPair<1067, 1069>), EndBox(),
    Box(-1, L"ED Net Volume "), Use(kPair<1071, 1073>), EndBox(),
    kPageButtons,
};
// clang-format on
constexpr DialogTemplate kDialog{360, L"Totals/Inventories Label", kLines};
}  // namespace

struct ConfigTotInvLabel : PageOf<ConfigTotInvLabelGroup> {
    ConfigTotInvLabel() : PageOf(kDialog, IDS_CONFIG_TOTAL_LABELS) {}
    Applied Apply() override {
        const Applied applied = ApplyChanges();
        if (applied != Applied::Written) return applied;
        Session().GetTransmitter()->LoadTotalizerLabels();
        PostMessage(Session().mainFrame, WM_DEVICE_STATUS_CHANGED);  // which tells the other screens
        return applied;
    }
};

static const OfferScreen<ConfigTotInvLabel> kOffer("ConfigTotInvLabel");
