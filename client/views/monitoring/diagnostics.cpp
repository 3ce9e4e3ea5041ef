// What the sensor's coils and tubes do.
#include "client/views/monitoring/diagnostics.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/winformview.h"
#include "client/texts/clienttexts.h"
#include "platform/ui/readout.h"

namespace {
using namespace DiagnosticsDialog;
const ClientText IDS_DIAGNOSTIC_INFO(10006, L"Diagnostic Info Dialog");
const ClientText IDS_DIAGNOSTIC_INFO_TITLE(10702, L"Diagnostic Information - ");

// The other labels have -1, but this one needs an id because OnInitialUpdate shows or hides it
// together with its value.
constexpr int kSensorModelLabel = 1154;
// Frequency and pickoffs have fixed unit texts. The two Measured rows name a unit control instead.
constexpr Line kLines[] = {
    Row({-1, L"Tube Frequency"}, Value(TubeFrequency), {-1, L"Hz"}),
    Row({-1, L"Left Pickoff"}, Value(LeftPickoff), {-1, L"Volts"}),
    Row({-1, L"Right Pickoff"}, Value(RightPickoff), {-1, L"Volts"}),
    Measured({-1, L"Drive Gain"}, DriveGain, PickoffUnit),
    Measured({-1, L"Live Zero"}, LiveZero, MassFlowUnit),
    Row({kSensorModelLabel, L"Sensor Model"}, Value(SensorModel)),
};
constexpr DialogTemplate kDialog{187, L"Diagnostic Information", kLines};
}  // namespace

class DiagnosticInfo : public PageOf<DiagnosticInfoGroup, WinFormView> {
public:
    DiagnosticInfo() : PageOf(kDialog, IDS_DIAGNOSTIC_INFO, IDS_DIAGNOSTIC_INFO_TITLE, true) {}

protected:
    void OnInitialUpdate() override {
        WinFormView::OnInitialUpdate();
        // If the group has no item for the sensor model, the null pointer becomes false and both
        // label and value are hidden. This follows the base call, because the controls must exist
        // by then.
        ShowItems({kSensorModelLabel, SensorModel}, GetGroup()->FindItemByControl(SensorModel));
    }
};

static const OfferScreen<DiagnosticInfo> kOffer("DiagnosticInfo");
