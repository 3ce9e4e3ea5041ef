/*
 * Binds temperature units, damping, calibration and the external temperature to the temperature
 * page.
 */
#include "client/device/connection/transmitter.h"
#include "client/device/displays/displays.h"
#include "client/views/configuration/measurement/temperature.h"

using namespace TemperatureDialog;

class QorGroupConfigTemperature : public ConfigTemperatureGroup {
public:
    QorGroupConfigTemperature() {
        bind("wnc40041_TemperatureUnitCode", {ExternalUnit, TemperatureUnits}, ShowUnitCode{L"TemperatureUnit"});
        bind("sfp40191_TemperatureInternalDamping", {Damping});
        // Ostra transmitters get no binding for the external value, though its unit control is
        // still filled by the unit register above.
        if (!Session().GetTransmitter()->IsOstra()) bind("sfp40449_ExternalTemperatureInput", {External});
        bind("str40080_TemperatureCalSlopeAndOffset_Str16", {CalFactor});
        // Has no control; IsExternalTemperatureEnabled() reads it, with 0 as the fallback, so no
        // value means off.
        bind(kUsesExternal);
    }
    bool IsExternalTemperatureEnabled() override { return ValueOf(kUsesExternal, 0) != 0; }

private:
    static constexpr Register kUsesExternal = "b00086_EnableUseExternalTempForCalcs";
};

static const OfferGroups<QorGroupConfigTemperature> offered;
