#include "client/device/connection/transmitter.h"
#include "client/device/displays/numberdisplays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/measurement/specialunits.h"

using namespace SpecialUnitsDialog;

template <class Kind>
class SpecialMassUnit : public Kind {
protected:
    SpecialMassUnit() {
        const WriteRoad write = Kind::through(m_writeMass);
        this->bind(m_mass["byBaseMassFlowUnitsCode"], {MassBase}, write);
        this->bind(m_mass["byBaseMassTimeUnitsCode"], {MassTime}, write);
        this->bind(m_mass["sfpSpecialMassFlowUnitsConversion"], {MassFactor}, ShowConversionFactor(), write);
        this->bind(ItemRef{&m_mass, Kind::GetOpcItemId(Opc::MassFlowText)}, {MassFlowText}, write);
        this->bind(ItemRef{&m_mass, Kind::GetOpcItemId(Opc::MassTotalText)}, {MassTotalText}, write);
    }

private:
    C130_ReadStaticDataSpecialMassUnits m_mass{*this};
    C133_WriteStaticDataSpecialMassUnits m_writeMass{*this};
};

class HartQorGroupConfigSpecialUnits : public SpecialMassUnit<ConfigSpecialUnitsGroup> {
public:
    HartQorGroupConfigSpecialUnits() {
        bind(m_volume["byBaseVolumeFlowUnitsCode"], {VolumeBase}, through(m_writeVolume));
        bind(m_volume["byBaseVolumeTimeUnitsCode"], {VolumeTime}, through(m_writeVolume));
        bind(m_volume["sfpSpecialVolumeFlowUnitsConversion"], {VolumeFactor}, ShowConversionFactor(),
             through(m_writeVolume));
        bind(ItemRef{&m_volume, GetOpcItemId(Opc::VolumeFlowText)}, {VolumeFlowText}, through(m_writeVolume));
        bind(ItemRef{&m_volume, GetOpcItemId(Opc::VolumeTotalText)}, {VolumeTotalText}, through(m_writeVolume));
        if (!Session().GetTransmitter()->IsLaterGeneration()) return;
        bind(m_gas["byBaseGSVFlowUnitsCode"], {GasBase}, through(m_writeGas));
        bind(m_gas["byBaseGSVTimeUnitsCode"], {GasTime}, through(m_writeGas));
        bind(m_gas["sfpSpecialGSVFlowUnitsConversion"], {GasFactor}, ShowConversionFactor(), through(m_writeGas));
        bind(m_gas["strSpecialGSVFlowUnitsString_Str8"], {GasFlowText}, through(m_writeGas));
        bind(m_gas["strSpecialGSVTotalString_Str8"], {GasTotalText}, through(m_writeGas));
    }

private:
    C140_ReadStaticDataSpecialVolumeUnits m_volume{*this};
    C141_WriteStaticDataSpecialVolumeUnits m_writeVolume{*this};
    C212_ReadGSVParameters m_gas{*this};
    C213_WriteGSVParameters m_writeGas{*this};
};
class HartQorGroupConfigSpecialUnitsWend : public SpecialMassUnit<ConfigSpecialUnitsWendGroup> {};

static const OfferGroups<HartQorGroupConfigSpecialUnits, HartQorGroupConfigSpecialUnitsWend> offered;
