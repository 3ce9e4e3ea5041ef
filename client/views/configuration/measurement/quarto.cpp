// The tab "Quarto": the coefficients of a sensor of that series.
#include "client/views/configuration/measurement/quarto.h"
#include "client/shell/page/pagerows.h"

namespace {
using namespace QuartoDialog;
const ClientText IDS_CONFIG_QUARTO(10014, L"Configuration - Quarto Config Dialog");

constexpr Line kLines[] = {
    Row({1049, L"FTG"}, edit(FTG)),
    Row({1050, L"FFQ"}, edit(FFQ)),
    Row({1051, L"DTG"}, edit(DTG)),
    Row({1052, L"DFQ1"}, edit(DFQ1)),
    Row({1053, L"DFQ2"}, edit(DFQ2)),
    Column(),
    Box(1303, L"Note"),
    Row({1304, L"Change these parameters only in accordance with the manual or customer service direction.", Note}),
    Row({1060, L"K3"}, edit(K3), {2267, L"µSec"}),
    Row({1042, L"D3"}, edit(D3), {2270, L"g/cm3"}),
    Row({1043, L"D4"}, edit(D4), {2269, L"g/cm3"}),
    Row({1044, L"K4"}, edit(K4), {2268, L"µSec"}),
    EndBox(),
    kPageButtons,
};
constexpr DialogTemplate kDialog{175, L"Quarto", kLines};
}  // namespace

struct ConfigQuartoCfg : PageOf<ConfigQuartoCfgGroup> {
    ConfigQuartoCfg() : PageOf(kDialog, IDS_CONFIG_QUARTO) {}
};

static const OfferScreen<ConfigQuartoCfg> kOffer("ConfigQuartoCfg");
