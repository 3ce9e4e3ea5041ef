// The box of operating conditions on the second and third pages.
#pragma once
#include "catalogue/units.h"
#include "client/device/displays/displays.h"
#include "client/verification/evaluation/meterkind.h"
#include "client/verification/wizard/pages.h"
#include "platform/base/resource.h"
#include "platform/ui/readout.h"

// The dialog type supplies the control numbers, so a page can take this box if its dialog defines
// all these names. Labels numbered -1 keep their text; the numbered ones can be found again, as
// NameConditions does for mass flow and pressure.
template <class Dialog>
inline constexpr Line kConditionRows[] = {
    Box(-1, L"Sensor Operating Conditions"),
    Measured({Dialog::MassFlowLabel, L"Mass Flow"}, Dialog::MassFlow, Dialog::MassFlowUnit),
    Measured({Dialog::VolumeFlowLabel, L"Volume Flow"}, Dialog::VolumeFlow, Dialog::VolumeFlowUnit),
    Measured({-1, L"Density"}, Dialog::Density, Dialog::DensityUnit),
    Measured({-1, L"Temperature"}, Dialog::Temperature, Dialog::TemperatureUnit),
    Measured({Dialog::PressureLabel, L"External Pressure"}, Dialog::Pressure, Dialog::PressureUnit),
    EndBox(),
};

template <class Dialog>
void NameConditions(CWnd& page, MeterKind meter) {
    // The wording depends on the meter, so the texts in kConditionRows last only until this call.
    // The controls must exist by then.
    page.SetDlgItemText(Dialog::MassFlowLabel, LoadString(meter.FlowLabel()));
    page.SetDlgItemText(Dialog::PressureLabel, LoadString(meter.PressureLabel()));
}

// The braces fill by position: mass flow, volume flow, density, temperature, pressure, each as
// value then unit. A change of order in Conditions must be repeated here.
inline Conditions ConditionsOf(IFcfvP2TestDef& device) {
    return {{device.GetMassFlowRate(), device.GetMassFlowUnit()},
            {device.GetVolumeFlowRate(), device.GetVolumeFlowUnit()},
            {device.GetDensity(), device.GetDensityUnit()},
            {device.GetTemperature(), device.GetTemperatureUnit()},
            {device.GetPressure(), device.GetPressureUnit()}};
}
/// With the names that the page shows for special units.
template <class Dialog>
Conditions ConditionsOn(const CWnd& page, IFcfvP2TestDef& device) {
    Conditions all = ConditionsOf(device);
    // The code kSpecialUnit doesn't say which unit is meant, so the name comes from the unit
    // control, which must show it already.
    if (all.massFlow.unit == kSpecialUnit) all.massFlow.special = page.GetDlgItemText(Dialog::MassFlowUnit);
    if (all.volumeFlow.unit == kSpecialUnit) all.volumeFlow.special = page.GetDlgItemText(Dialog::VolumeFlowUnit);
    return all;
}
