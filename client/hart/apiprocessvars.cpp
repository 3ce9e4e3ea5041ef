// Petroleum measurement over HART.
#include "client/device/displays.h"
#include "client/device/groups.h"
#include "client/device/hartcommand.h"
#include "client/views/apiprocessvars.ids.h"

// Shows values from two requests for four variables each, and from the status and the
// configuration. Where two quantities share a unit control list, one unit code serves both: the
// inventory takes the total's, the reference density the average density's.
class HartQorGroupApiProcessVars : public ApiProcessVarsGroup {
public:
    HartQorGroupApiProcessVars() {
        using namespace ApiProcessVarsDialog;
        bind(m_configuration["sfpAPIRefTemp"], {ReferenceTemperature, ReferenceTemperature2});
        bind(m_second["byUnitsCode0"], {ReferenceTemperatureUnit, ReferenceTemperature2Unit},
             ShowUnitCode{L"TemperatureUnit"});
        bind(m_first["sfpDataValue0"], {VolumeFlow});
        bind(m_second["byUnitsCode3"], {VolumeFlowUnit}, ShowUnitCode{L"VolFlowUnit"});
        bind(m_first["sfpDataValue1"], {VolumeTotal});
        bind(m_first["byUnitsCode1"], {VolumeTotalUnit, VolumeInventoryUnit}, ShowUnitCode{L"VolTotInvUnit"});
        bind(m_first["sfpDataValue2"], {VolumeInventory});
        // A transmitter without this status byte gives nothing to bind; the light and its caption
        // then vanish together.
        if (!bind(m_status["byStatus05"], {TemperatureOutside}, ShowStatusBit{1}))
            hide({TemperatureOutside, TemperatureOutsideText});
        if (!bind(m_status["byStatus05"], {DensityOutside}, ShowStatusBit{2}))
            hide({DensityOutside, DensityOutsideText});
        bind(m_first["sfpDataValue3"], {AverageDensity});
        bind(m_first["byUnitsCode3"], {AverageDensityUnit, ReferenceDensityUnit}, ShowUnitCode{L"DensityUnit"});
        bind(m_second["sfpDataValue0"], {AverageTemperature});
        bind(m_second["byUnitsCode0"], {AverageTemperatureUnit}, ShowUnitCode{L"TemperatureUnit"});
        bind(m_second["sfpDataValue1"], {ReferenceDensity});
        bind(m_second["sfpDataValue2"], {Ctl});
        // The order decides what the binds above show: slot 0 of m_first is variable 16, the
        // volume flow, and slot 3 is 19, the average density. In m_second the last slot, variable
        // 5, is there for its unit code alone.
        refresh(m_first, {16, 17, 18, 19});
        refresh(m_second, {20, 15, 33, 5});
    }

private:
    C033_ReadTransmitterVars m_first{*this}, m_second{*this};
    C048_ReadAddlTransmitterStatus m_status{*this};
    C216_ReadAPIConfiguration m_configuration{*this};
};

static const OfferGroups<HartQorGroupApiProcessVars> offered;
