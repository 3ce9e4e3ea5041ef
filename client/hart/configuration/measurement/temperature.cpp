#include "catalogue/variables.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/measurement/temperature.h"

using namespace TemperatureDialog;

class HartQorGroupConfigTemperature : public ConfigTemperatureGroup {
public:
    HartQorGroupConfigTemperature() {
        bind(m_info["bySensorLimSpanUnitsCode"], {TemperatureUnits}, indexed(m_writeUnits, Variable::Temperature));
        bind(m_info["sfpDampingValue"], {Damping}, through(m_writeDamping));
        bind(m_cal["strSensorTempCalFactor_Str14"], {CalFactor}, through(m_writeCal));
        bind(m_external["sfpStaticTemp"], {External}, through(m_writeExternal));
        bind(m_external["byStaticTempUnitsCode"], {ExternalUnit}, ShowUnitCode{L"TemperatureUnit"});
        refresh(m_info, {Variable::Temperature});
    }
    bool IsExternalTemperatureEnabled() override { return ValueOf(m_external["byEnableExternTempInput"], 0) != 0; }

private:
    C054_ReadTransmitterVarInfo m_info{*this};
    C053_WriteTransmitterVarUnits m_writeUnits{*this};
    C055_WriteTransmitterVarDampingValue m_writeDamping{*this};
    C175_ReadSensorTempCalFactor m_cal{*this};
    C176_WriteSensorTempCalFactor m_writeCal{*this};
    C218_ReadExternTempConfiguration m_external{*this};
    C219_WriteExternTempConfiguration m_writeExternal{*this};
};

class HartQorGroupConfigTemperatureSorn : public ConfigTemperatureSornGroup {
public:
    HartQorGroupConfigTemperatureSorn() { bind(m_vars["bySVUnitsCode"], {TemperatureUnits}); }

private:
    C003_ReadDynVarsAndPVCurrent m_vars{*this};
};

class HartQorGroupConfigTemperatureWend : public ConfigTemperatureWendGroup {
public:
    HartQorGroupConfigTemperatureWend() {
        bind(m_vars["byUnitsCode1"], {TemperatureUnits}, indexed(m_writeUnits, Variable::Temperature));
        refresh(m_vars, {Variable::MassFlow, Variable::Temperature, Variable::MassTotal, Variable::Density});
    }

private:
    C033_ReadTransmitterVars m_vars{*this};
    C053_WriteTransmitterVarUnits m_writeUnits{*this};
};

static const OfferGroups<HartQorGroupConfigTemperature, HartQorGroupConfigTemperatureSorn,
                         HartQorGroupConfigTemperatureWend>
    offered;
