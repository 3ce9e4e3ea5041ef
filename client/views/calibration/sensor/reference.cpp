// The calibrations against a value that the user types: flowing density, temperature and viscosity.
#include "client/shell/app/commands.h"
#include "client/views/calibration/sensor/calibrationdialog.h"

namespace {
using namespace CalibrationControls;
using namespace FlowingDensityDialog;
using namespace TemperatureCalDialog;
using namespace ViscosityCalDialog;
const ClientText IDS_CAL_FLOWING_DENSITY(10047, L"Calibration - Density (Flowing Density)");
const ClientText IDS_CAL_TEMPERATURE_OFFSET(L"Calibration - Temperature Offset");
const ClientText IDS_CAL_TEMPERATURE_SLOPE(L"Calibration - Temperature Slope");
const ClientText IDS_CAL_VISCOSITY_OFFSET(L"Calibration - Viscosity Offset");
const ClientText IDS_CAL_VISCOSITY_SLOPE(L"Calibration - Viscosity Slope");
const ClientText IDS_PREPARE_FLOWING_DENSITY(
    L"Let a fluid of known density flow steadily, above the minimum flow rate. Type its density, then calibrate.");
const ClientText IDS_PREPARE_TEMPERATURE_OFFSET(
    L"Fill the sensor with the cold fluid and let it settle. Type the temperature that you measure, then calibrate.");
const ClientText IDS_PREPARE_TEMPERATURE_SLOPE(
    L"After the offset, fill the sensor with the warm fluid and let it settle. Type the temperature that you "
    L"measure, in the unit beside it, then calibrate.");
const ClientText IDS_PREPARE_VISCOSITY_OFFSET(L"Let the thin fluid flow steadily. Type its viscosity, then calibrate.");
const ClientText IDS_PREPARE_VISCOSITY_SLOPE(
    L"After the offset, let the thick fluid flow steadily. Type its viscosity, then calibrate.");

// Closes all three templates, so a change to the run rows or buttons here reaches every dialog of
// this file.
constexpr Line kLast[] = {Use(kRunRows), kCalibrateButtons};
// The unit of the typed density is fixed text here, under id 1025, so this template has no
// ReferenceUnit control. StartCalibration relies on that difference when it looks for a unit.
constexpr Line kFlowing[] = {
    Paragraph(Instruction),
    Measured({-1, L"Mass Flow Rate"}, MassFlow, MassFlowUnit),
    Measured({-1, L"Minimum Flow Rate"}, LeastFlow, LeastFlowUnit),
    Measured({-1, L"Density"}, Density, DensityUnit),
    Row({-1, L"Density of the Fluid"}, entry(Reference), {1025, L"g/cm3"}),
    Row({-1, L"Flowing Density Factor"}, Value(Factor)),
    Use(kLast),
};
// Serves both offset and slope. The typed temperature has a ReferenceUnit control beside it, and
// StartCalibration refuses to send the number while that control is blank.
constexpr Line kTemperature[] = {
    Paragraph(Instruction),
    Measured({-1, L"Temperature"}, Temperature, TemperatureUnit),
    Row({-1, L"Measured Temperature"}, entry(Reference), {ReferenceUnit}),
    Use(kLast),
};
constexpr Line kViscosity[] = {
    Paragraph(Instruction),
    Measured({-1, L"Viscosity"}, Viscosity, ViscosityUnit),
    Measured({-1, L"Pressure"}, Pressure, PressureUnit),
    Row({-1, L"Viscosity of the Fluid"}, entry(Reference), {ReferenceUnit}),
    Use(kLast),
};
// The captions are empty because the temperature and viscosity templates each serve two
// calibrations. ReferenceDialog sets the caption when it opens.
constexpr DialogTemplate kFlowingDialog{1906, L"", kFlowing}, kTemperatureDialog{1907, L"", kTemperature},
    kViscosityDialog{1908, L"", kViscosity};

// One class serves all five calibrations. What differs between them comes in through the
// constructor: the template, the title, the instruction and the group that talks to the
// transmitter. The typed number goes from the Reference control through DoDataExchange into
// m_reference, and from there to the group in StartCalibration.
class ReferenceDialog : public CalibrationDialog {
public:
    ReferenceDialog(const DialogTemplate& t, DWORD titleId, DWORD instructionId, ScreenGroup<> group)
        : CalibrationDialog(t, titleId, std::move(group)), m_instructionId(instructionId) {}

protected:
    bool OnInitDialog() override {
        SetWindowText(LoadString(m_contextId));
        SetDlgItemText(Instruction, LoadString(m_instructionId));
        return CalibrationDialog::OnInitDialog();
    }
    // StartCalibration sends m_reference and not the text of the control, so this exchange has to
    // run before it. Until then the value is 0.
    void DoDataExchange(CDataExchange& dx) override { DDX_Number(dx, Reference, m_reference); }
    DWORD StartCalibration() override {
        // A number means nothing while the user can't see its unit.
        if (GetDlgItem(ReferenceUnit) && GetDlgItemText(ReferenceUnit).empty()) return QOR_E_ITEM_HAS_NO_DATA;
        // The cast is to a reference, so a group that does not implement ICal2 throws
        // std::bad_cast here. Every group named in kOffers must therefore implement it. The number
        // goes out as typed, without conversion, in the unit shown beside it.
        return dynamic_cast<ICal2&>(*GetGroup()).PerformCalibration(VARIANT(m_reference));
    }

private:
    const DWORD m_instructionId;
    float m_reference = 0;
};

// Everything that varies is a template argument, so each instantiation is a plain function without
// parameters that fits into a row of kOffers. Template, Title and Prepare are bound by reference,
// which the language allows only for objects with static storage, such as the constants above.
template <class Group, const DialogTemplate& Template, const ClientText& Title, const ClientText& Prepare>
void Run() {
    PageOf<Group, ReferenceDialog>(Template, Title, Prepare).DoModal();
}
// Ties each menu command to its group, template and texts. Offset and slope of one quantity share
// the template and differ in the group and the two texts, so a mixed-up row would still compile
// but calibrate something other than its title says.
const OfferCommand kOffers[] = {
    {ID_CAL_FLOWING_DENSITY,
     Run<CalDensityFDGroup, kFlowingDialog, IDS_CAL_FLOWING_DENSITY, IDS_PREPARE_FLOWING_DENSITY>},
    {ID_CAL_TEMPERATURE_OFFSET,
     Run<CalTemperatureOffsetGroup, kTemperatureDialog, IDS_CAL_TEMPERATURE_OFFSET, IDS_PREPARE_TEMPERATURE_OFFSET>},
    {ID_CAL_TEMPERATURE_SLOPE,
     Run<CalTemperatureSlopeGroup, kTemperatureDialog, IDS_CAL_TEMPERATURE_SLOPE, IDS_PREPARE_TEMPERATURE_SLOPE>},
    {ID_CAL_VISCOSITY_OFFSET,
     Run<CalViscosityOffsetGroup, kViscosityDialog, IDS_CAL_VISCOSITY_OFFSET, IDS_PREPARE_VISCOSITY_OFFSET>},
    {ID_CAL_VISCOSITY_SLOPE,
     Run<CalViscositySlopeGroup, kViscosityDialog, IDS_CAL_VISCOSITY_SLOPE, IDS_PREPARE_VISCOSITY_SLOPE>},
};
}  // namespace
