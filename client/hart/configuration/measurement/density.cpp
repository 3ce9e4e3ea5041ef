#include "catalogue/variables.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/variabledisplays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/measurement/density.h"

using namespace DensityDialog;

class HartQorGroupConfigDensity : public ConfigDensityGroup {
public:
    HartQorGroupConfigDensity() {
        bind(item(Opc::DensityFactor), {FlowingFactor}, through(Opc::DensityFactorWrite));
        bind(item(Opc::SlugDuration), {SlugDuration}, through(Opc::SlugDurationWrite));
        bind(m_factors["sfpDensCalConstantD1"], {D1}, through(m_writeFactors));
        bind(m_factors["sfpDensCalConstantD2"], {D2}, through(m_writeFactors));
        bind(m_factors["sfpDensCalConstantK1"], {K1}, through(m_writeFactors));
        bind(m_factors["sfpDensCalConstantK2"], {K2}, through(m_writeFactors));
        bind(m_factors["sfpTempCorrFactorForDensity"], {TemperatureCoefficient}, through(m_writeFactors));
        bind(m_info["sfpDampingValue"], {Damping}, through(m_writeDamping));
        bind(item(Opc::DensityHighLimit), {SlugHigh}, through(Opc::DensityHighLimitWrite));
        bind(item(Opc::DensityLowLimit), {SlugLow}, through(Opc::DensityHighLimitWrite));
        if (const ItemRef cutoff = item(Opc::DensityCutoff); cutoff && !Session().GetTransmitter()->Is("Tarn Ulme")) {
            bind(cutoff, {Cutoff}, through(Opc::DensityHighLimitWrite));
            bind(cutoff.command->GetField("byDensityCutoffUnitsCode"), {CutoffUnit}, ShowUnitCode{L"DensityUnit"});
        }
        bind(m_vars["byUnitsCode0"], {DensityUnits}, indexed(m_writeUnits, Variable::Density));
        if (ClientSideItem* api = bind(m_api["byEnableAPICalcs"], {}, RefillCodeCombos{DensityUnits}))
            api->isValueRequired = true;
        refresh(m_info, {Variable::Density});
        refresh(m_vars, {Variable::Density, Variable::Density, Variable::Density, Variable::Density});
    }

private:
    C198_ReadDensityParameters m_factors{*this};
    C199_WriteDensityParameters m_writeFactors{*this};
    C033_ReadTransmitterVars m_vars{*this};
    C053_WriteTransmitterVarUnits m_writeUnits{*this};
    C054_ReadTransmitterVarInfo m_info{*this};
    C055_WriteTransmitterVarDampingValue m_writeDamping{*this};
    C216_ReadAPIConfiguration m_api{*this};
};

template <class Kind>
class ShortDensityGroup : public Kind {
protected:
    ShortDensityGroup() {
        this->bind(m_setup["sfpDensityHighLimit"], {SlugHigh}, Kind::through(m_writeLimits));
        this->bind(m_setup["sfpDensityLowLimit"], {SlugLow}, Kind::through(m_writeLimits));
        this->bind(m_cal["strSensorDensityCalNumber_Str14"], {CalFactor}, Kind::through(m_writeCal));
    }

private:
    C131_ReadStaticDataSetupParameters m_setup{*this};
    C157_WriteDensityLimits m_writeLimits{*this};
    C153_ReadSensorDensityCalNumber m_cal{*this};
    C154_WriteSensorDensityCalNumber m_writeCal{*this};
};

class HartQorGroupConfigDensitySorn : public ShortDensityGroup<ConfigDensitySornGroup> {
public:
    HartQorGroupConfigDensitySorn() { bind(m_vars["byQVUnitsCode"], {DensityUnits}); }

private:
    C003_ReadDynVarsAndPVCurrent m_vars{*this};
};

class HartQorGroupConfigDensityWend : public ShortDensityGroup<ConfigDensityWendGroup> {
public:
    HartQorGroupConfigDensityWend() {
        bind(m_vars["byUnitsCode3"], {DensityUnits}, indexed(m_writeUnits, Variable::Density));
        refresh(m_vars, {Variable::MassFlow, Variable::Temperature, Variable::MassTotal, Variable::Density});
    }

private:
    C033_ReadTransmitterVars m_vars{*this};
    C053_WriteTransmitterVarUnits m_writeUnits{*this};
};

static const OfferGroups<HartQorGroupConfigDensity, HartQorGroupConfigDensitySorn, HartQorGroupConfigDensityWend>
    offered;
