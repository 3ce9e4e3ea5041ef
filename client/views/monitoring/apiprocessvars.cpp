// What petroleum measurement makes of the process.
#include "client/views/monitoring/apiprocessvars.h"
#include "catalogue/variables.h"
#include "client/device/alarms/faults.h"
#include "client/device/connection/transmitter.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/winformview.h"
#include "client/texts/clienttexts.h"
#include "client/views/monitoring/totals.h"
#include "platform/ui/readout.h"
#include "shared/qorwidgets/qoronoffpic.h"

namespace {
using namespace ApiProcessVarsDialog;
// The name of the page; the title below ends in a dash for what follows it.
const ClientText IDS_API_VARS(10055, L"API Process Variables");
const ClientText IDS_API_VARS_TITLE(10742, L"API Process Variables - ");

// These two labels have names because OnValuesShown looks them up to replace their texts.
enum : int { TotalLabel = 1014, InventoryLabel = 1015 };
// Each Box needs its EndBox. A measured row joins a label, a value and a unit, and -1 marks a
// label that no code addresses. The reference temperature stands in two boxes, with control
// numbers of its own in each, since a number must be unique within the dialog.
constexpr Line kLines[] = {
    Box(1012, L"Volume At Ref Temp"),
    Measured({1016, L"Ref Temp"}, ReferenceTemperature, ReferenceTemperatureUnit),
    Measured({1013, L"Vol Flow at Ref Temp"}, VolumeFlow, VolumeFlowUnit),
    Measured({TotalLabel, L"Vol Total at Ref Temp"}, VolumeTotal, VolumeTotalUnit),
    Measured({InventoryLabel, L"Vol Inventory at Ref Temp"}, VolumeInventory, VolumeInventoryUnit),
    EndBox(),
    Box(1468, L"Batch Weighted Average"),
    Measured({-1, L"Average Observed Density"}, AverageDensity, AverageDensityUnit),
    Measured({1470, L"Average Observed Temp"}, AverageTemperature, AverageTemperatureUnit),
    EndBox(),
    Box(1027, L"Other"),
    Measured({1028, L"Ref Temp"}, ReferenceTemperature2, ReferenceTemperature2Unit),
    Measured({1023, L"Density At Ref Temp"}, ReferenceDensity, ReferenceDensityUnit),
    Row({1029, L"CTL"}, Value(CtlFactor)),
    EndBox(),
    Row(Ctl<QorOnOffPic>(DensityOutside), {DensityOutsideText, L"Observed Density outside of defined table range"}),
    Row(Ctl<QorOnOffPic>(TemperatureOutside),
        {TemperatureOutsideText, L"Observed Temperature outside of defined table range"}),
};
constexpr DialogTemplate kDialog{196, L"API Process Variables", kLines};
}  // namespace

class ApiProcessVars : public PageOf<ApiProcessVarsGroup, WinFormView> {
public:
    ApiProcessVars() : PageOf(kDialog, IDS_API_VARS, IDS_API_VARS_TITLE, true) {}

protected:
    void OnInitialUpdate() override {
        // The labels are loaded before the base class fills the page, so that they are at hand
        // when the totals are first named. Without a transmitter this is skipped.
        if (const auto t = Session().GetTransmitter()) t->LoadTotalizerLabels();
        WinFormView::OnInitialUpdate();
        // Sets the labels and the fault light once at the start, without waiting for values to
        // arrive.
        OnValuesShown();
    }
    void OnValuesShown() override {
        ShowTotalLabel(*this, TotalLabel, Variable::ApiVolumeTotal);
        ShowTotalLabel(*this, InventoryLabel, Variable::ApiVolumeInventory);
        // State 0 is the red one. The lamp must be a QorOnOffPic of this page, as the result of
        // the lookup is used unchecked.
        const auto isRed = [this](int lamp) { return Item<QorOnOffPic>(lamp)->GetState() == 0; };
        // Both lamps share one light: if the density lamp is at 1 and the temperature lamp at 0,
        // it is on, and it goes off only when neither is at 0.
        m_fault.Switch(isRed(DensityOutside) || isRed(TemperatureOutside));
    }

private:
    FaultLight m_fault;
};

// Built at program start, which offers the page under this name.
static const OfferScreen<ApiProcessVars> kOffer("ApiProcessVars");
