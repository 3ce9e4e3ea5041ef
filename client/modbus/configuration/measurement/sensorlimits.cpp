/*
 * Binds the lower limit, upper limit and minimum span of four measured quantities. Each call to
 * Bind() covers one quantity, and the control IDs are worked out from the quantity and the kind of
 * limit.
 */
#include "client/device/displays/displays.h"
#include "client/views/configuration/measurement/sensorlimits.h"

using namespace SensorLimitsDialog;

class QorGroupConfigSensorLimits : public ConfigSensorLimitsGroup {
public:
    QorGroupConfigSensorLimits() {
        Bind(MassFlow, "sfp30173_LowMassFlowLimitOfSensor", "sfp30165_HighMassFlowLimitOfSensor",
             "sfp30181_MassFlowMinimumRange", "wnc40039_StdOrSpclMassFlowRateUnitCode", L"MassFlowUnit");
        Bind(VolumeFlow, "sfp30179_LowVolumeFlowLimitOfSensor", "sfp30171_HighVolumeFlowLimitOfSensor",
             "sfp30187_VolumeFlowMinimumRange", "wnc40042_StdOrSpclVolumeFlowRateUnitCode", L"VolFlowUnit");
        Bind(Density, "sfp30177_LowDensityLimitOfSensor", "sfp30169_HighDensityLimitOfSensor",
             "sfp30185_DensityMinimumRange", "wnc40040_DensityUnitCode", L"DensityUnit");
        Bind(Temperature, "sfp30175_LowTempLimitOfSensor", "sfp30167_HighTempLimitOfSensor",
             "sfp30183_TempMinimumRange", "wnc40041_TemperatureUnitCode", L"TemperatureUnit");
    }

private:
    // Differs from the inherited bind() only by its capital letter. For Density, the lower
    // register goes to LimitOf(Density, Lower), and so on for upper and span. The register
    // parameters share one type, so the compiler won't notice swapped arguments.
    void Bind(Id quantity, Register lower, Register upper, Register span, Register unit, const wchar_t* units) {
        bind(lower, {LimitOf(quantity, Lower)});
        bind(upper, {LimitOf(quantity, Upper)});
        bind(span, {LimitOf(quantity, MinSpan)});
        // One unit register serves all three limits, so their unit controls change together.
        bind(unit, {UnitOf(quantity, Lower), UnitOf(quantity, Upper), UnitOf(quantity, MinSpan)}, ShowUnitCode{units});
    }
};

static const OfferGroups<QorGroupConfigSensorLimits> offered;
