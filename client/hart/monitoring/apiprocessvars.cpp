// Petroleum measurement over HART.
#include "catalogue/variables.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/monitoring/apiprocessvars.h"

// Two requests of command 33 supply the measured values. A control is tied to a slot, so the
// argument lists at the end of the constructor decide which variable lands in it; changing their
// order means changing the bindings too.
class HartQorGroupApiProcessVars : public ApiProcessVarsGroup {
public:
    HartQorGroupApiProcessVars() {
        using namespace ApiProcessVarsDialog;
        bind(m_configuration["sfpAPIRefTemp"], {ReferenceTemperature, ReferenceTemperature2});
        bind(m_second["byUnitsCode0"], {ReferenceTemperatureUnit, ReferenceTemperature2Unit},
             ShowUnitCode{L"TemperatureUnit"});
        bind(m_first["sfpDataValue0"], {VolumeFlow});
        // The unit is that of VolumeFlow, the fourth argument of m_second, while the value is slot
        // 0 of m_first. That argument must stay although its own value is bound to no control.
        bind(m_second["byUnitsCode3"], {VolumeFlowUnit}, ShowUnitCode{L"VolFlowUnit", Opc::VolumeFlowText});
        bind(m_first["sfpDataValue1"], {VolumeTotal});
        bind(m_first["byUnitsCode1"], {VolumeTotalUnit, VolumeInventoryUnit},
             ShowUnitCode{L"VolTotInvUnit", Opc::VolumeTotalText});
        bind(m_first["sfpDataValue2"], {VolumeInventory});
        // Without a bound item the light would tell nothing, so it is hidden together with its
        // text. Masks 1 and 2 pick the two lowest bits of the same status byte.
        if (!bind(m_status["byStatus05"], {TemperatureOutside}, ShowStatusBit{1}))
            hide({TemperatureOutside, TemperatureOutsideText});
        if (!bind(m_status["byStatus05"], {DensityOutside}, ShowStatusBit{2}))
            hide({DensityOutside, DensityOutsideText});
        bind(m_first["sfpDataValue3"], {AverageDensity});
        // One code serves both densities: it belongs to slot 3 of m_first, though the reference
        // density's value comes from m_second.
        bind(m_first["byUnitsCode3"], {AverageDensityUnit, ReferenceDensityUnit}, ShowUnitCode{L"DensityUnit"});
        bind(m_second["sfpDataValue0"], {AverageTemperature});
        bind(m_second["byUnitsCode0"], {AverageTemperatureUnit}, ShowUnitCode{L"TemperatureUnit"});
        bind(m_second["sfpDataValue1"], {ReferenceDensity});
        bind(m_second["sfpDataValue2"], {CtlFactor});
        // Not subscribed: on a silent line the lights would stay green while the refresh waits for its timeouts.
        refresh(m_status, {});
        refresh(m_configuration, {});
        refresh(m_first, {Variable::ApiVolumeFlow, Variable::ApiVolumeTotal, Variable::ApiVolumeInventory,
                          Variable::ApiAverageDensity});
        refresh(m_second,
                {Variable::ApiAverageTemperature, Variable::ApiDensity, Variable::ApiCTL, Variable::VolumeFlow});
    }

private:
    C033_ReadTransmitterVars m_first{*this}, m_second{*this};
    C048_ReadAddlTransmitterStatus m_status{*this};
    C216_ReadAPIConfiguration m_configuration{*this};
};

static const OfferGroups<HartQorGroupApiProcessVars> offered;
