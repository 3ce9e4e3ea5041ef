/*
 * Runs the first page, which shows the configuration of sensor and transmitter. OnRead copies the
 * shown texts and numbers into the shared MeterSetup. Both ways on, Next and the button for
 * previous results, pass through EnsureRead and set isViewing, which tells a new test from a look
 * at old ones.
 */
#include "client/verification/wizard/meterpage.h"
#include "client/device/connection/transmitter.h"
#include "client/verification/wizard/meter.h"

using namespace MeterDialog;

namespace {
// Label and unit come by value, so the style can be set on these copies. One style then covers the
// whole row: Hidden on the previous zero hides label, number and unit together.
constexpr Line Shows(Control label, int edit, Control unit = {}, unsigned style = 0) {
    label.style = unit.style = style;
    return Row(label, Ctl<CEdit>(edit, L"", ReadOnly | style), unit);
}
constexpr Line kLines[] = {
    Box(-1, L"Transmitter Identification"),
    Shows({-1, L"Transmitter Tag"}, Tag),
    Shows({-1, L"Transmitter Model"}, TransmitterModel),
    Shows({CoreIdLabel, L"Core Processor Unique ID"}, CoreId),
    Shows({TransmitterSerialLabel, L"Transmitter Serial Number"}, TransmitterSerial),
    EndBox(),
    Box(-1, L"Flow Configuration"),
    Shows({3004, L"Flow Damp"}, FlowDamping, {3005, L"Sec"}),
    Shows({-1, L"Flow Cal"}, FlowCal),
    Shows({MassFactorLabel, L"Mass Factor"}, MassFactor),
    Shows({DensityFactorLabel, L"Dens Factor"}, DensityFactor),
    Shows({VolumeFactorLabel, L"Vol Factor"}, VolumeFactor),
    EndBox(),
    Box(ZeroBox, L"Zero Information"),
    Shows({CurrentZeroLabel, L"Current Zero"}, CurrentZero, {CurrentZeroUnit, L"µSec"}),
    Shows({FactoryZeroLabel, L"Factory Zero"}, FactoryZero, {FactoryZeroUnit, L"µSec"}),
    Shows({PreviousZeroLabel, L"Previous Test Zero"}, PreviousZero, {PreviousZeroUnit, L"µSec"}, Hidden),
    EndBox(),
    Column(),
    Box(-1, L"Sensor Identification"),
    Shows({-1, L"Sensor Serial Number"}, SensorSerial),
    Shows({SensorModelLabel, L"Sensor Model"}, SensorModel),
    Row({-1, L"Click Next to begin a new test, or"}),
    Row(Ctl<CButton>(ViewResults, L"View Previous Test Results for this Sensor...", Disabled)),
    EndBox(),
    Box(-1, L"Density Configuration"),
    Shows({DensityDampingLabel, L"Dens Damping"}, DensityDamping, {DensityDampingUnit, L"Sec"}),
    Shows({K1Label, L"K1"}, K1, {K1Unit, L"µSec"}),
    Shows({K2Label, L"K2"}, K2, {K2Unit, L"µSec"}),
    Shows({D1Label, L"D1"}, D1, {D1Unit, L"g/cm3"}),
    Shows({D2Label, L"D2"}, D2, {D2Unit, L"g/cm3"}),
    Shows({DensityCalLabel, L"Density Cal"}, DensityCal),
    EndBox(),
};
}  // namespace
// Both templates use the same lines, so the code of this page serves either wizard; only number
// and title differ.
constexpr DialogTemplate kDensityMeterDialog{
    333, L"Known Density Meter Verification - Sensor and Transmitter Configuration", kLines};
constexpr DialogTemplate kStiffnessMeterDialog{
    359, L"Structural Integrity Meter Verification - Sensor and Transmitter Configuration", kLines};

MeterPage::MeterPage(const DialogTemplate& t, Verification& verification, MeterSetup& setup)
    : PageOf(t, verification), m_verification(verification), m_setup(setup) {
    m_isSubscribed = !GetGroup()->IsHart();  // settings: a slow line has better to do
    m_isReadOnArrival = true;
}

bool MeterPage::OnInitDialog() {
    WizardPage::OnInitDialog();
    // The model name comes from the connection. OnRead takes it back from this control, so it must
    // be set before a read.
    SetDlgItemText(TransmitterModel, Connected().GetModelName());
    // Label and value go together, or a model without the ID would show a label beside nothing.
    ShowItems({CoreIdLabel, CoreId}, HasItem(CoreId));
    // Kept in the shared meter data, so that code beyond this page can know it without this
    // control.
    m_verification.meter.hasFactoryZero = HasItem(FactoryZero);
    return true;
}
bool MeterPage::OnPageMessage(MSG& m) {
    return bool(On(m, this).Clicked(ViewResults, &MeterPage::OnViewPreviousResults));
}

// A missing item gives an empty text, so whatever the control happens to show isn't stored as a
// value.
CString MeterPage::TextIn(int control) const { return IsMissing(control) ? CString() : GetDlgItemText(control); }
/// What this model doesn't have counts as 0.
float MeterPage::NumberIn(int control) const { return HasItem(control) ? ParseUserNumber(TextIn(control)) : 0; }

// Returns false without a sensor serial number, though the rest of m_setup has been overwritten by
// then.
bool MeterPage::OnRead() {
    using S = MeterSetup;
    static constexpr std::pair<int, CString S::*> kTexts[] = {{CoreId, &S::txtCPHartDeviceID},
                                                              {Tag, &S::txtTransTag},
                                                              {TransmitterModel, &S::txtTransModel},
                                                              {TransmitterSerial, &S::txtTransSerial},
                                                              {SensorSerial, &S::txtSensorSerial},
                                                              {SensorModel, &S::txtSensorModel},
                                                              {FlowCal, &S::txtFlowCal}};
    // The source is the text on the page, so these numbers have the precision shown there. The
    // previous zero isn't copied.
    static constexpr std::pair<int, float S::*> kNumbers[] = {{FlowDamping, &S::dfpMassFlowDamping},
                                                              {DensityDamping, &S::dfpDensityDamping},
                                                              {MassFactor, &S::dfpMassFactor},
                                                              {DensityFactor, &S::dfpDensityFactor},
                                                              {VolumeFactor, &S::dfpVolFactor},
                                                              {K1, &S::dfpK1},
                                                              {K2, &S::dfpK2},
                                                              {D1, &S::dfpD1},
                                                              {D2, &S::dfpD2},
                                                              {CurrentZero, &S::dfpCurrentZero},
                                                              {FactoryZero, &S::dfpFactoryZero}};
    for (const auto& [control, text] : kTexts) m_setup.*text = TextIn(control);
    // Must come before the density calibration below, because it writes K1 and K2 too, with 0 for
    // a model that lacks them.
    for (const auto& [control, number] : kNumbers) m_setup.*number = NumberIn(control);
    // Some models hold K1 and K2 in one text of 5 + 5 + 4 characters: "10000200004.50" gives K1 =
    // 10000 and K2 = 20000, and the last four characters are left unused. A text of another length
    // leaves the values from the loop.
    if (const CString both = TextIn(DensityCal); both.size() == 14) {  // K1, K2, a temperature coefficient
        m_setup.dfpK1 = ParseUserNumber(both.substr(0, 5));
        m_setup.dfpK2 = ParseUserNumber(both.substr(5, 5));
    }
    return !m_setup.txtSensorSerial.empty();
}

bool MeterPage::OnLeaveForward() {
    // Cleared before the read, since an earlier visit to previous results leaves it set. The
    // result of EnsureRead is passed on as the answer to leaving.
    m_verification.isViewing = false;
    return EnsureRead();
}
void MeterPage::OnViewPreviousResults() {
    // The choice of results comes after a successful read, so m_setup already describes this
    // sensor.
    if (!EnsureRead()) return;
    ChooseResultsToView();
    // Set before GoTo, so that the results page finds it on arrival.
    m_verification.isViewing = true;
    // The window may have gone while results were being chosen; without one there is no page to
    // leave.
    if (GetSafeHwnd()) GoTo(ResultsPlace);
}
