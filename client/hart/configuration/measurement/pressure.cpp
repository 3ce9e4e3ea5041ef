#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/hart/connect/pressurevariable.h"
#include "client/views/configuration/measurement/pressure.h"

using namespace PressureDialog;

template <class Kind>
class HartQorGroupConfigPressureHelper : public Kind {
public:
    bool IsPressureCompensationEnabled() override {
        return this->FindItemByControl(External) && this->ValueOf(m_factors["byEnablePressCorrCode"], 0) != 0;
    }

protected:
    HartQorGroupConfigPressureHelper() {
        for (ClientSideItem* factor : {Bind(m_factors["sfpFlowPressCorrFactor"], FlowFactor),
                                       Bind(m_factors["sfpDensityPressCorrFactor"], DensityFactor)})
            if (factor) factor->SetPrecision(kFactorDecimals);
        Bind(m_factors["sfpZeroPressCorrPoint"], CalPressure);
        this->bind(m_factors["byZeroPressCorrPointPressUnits"], {CalPressureUnit}, ShowUnitCode{L"PressureUnit"});
        const int pressure = PressureVariable();
        this->bind(m_vars["byUnitsCode0"], {PressureUnits}, Kind::indexed(m_writeUnits, pressure));
        this->refresh(m_vars, {pressure, pressure, pressure, pressure});
    }
    ClientSideItem* Bind(ItemRef field, Id edit) { return this->bind(field, {edit}, Kind::through(m_writeFactors)); }
    void BindExternal() {
        Bind(m_factors["sfpStaticPressValue"], External);
        this->bind(m_factors["byStaticPressUnitsCode"], {ExternalUnit}, ShowUnitCode{L"PressureUnit"});
    }

    C205_ReadPressCompFactors m_factors{*this};

private:
    C204_WritePressCompFactors m_writeFactors{*this};
    C033_ReadTransmitterVars m_vars{*this};
    C053_WriteTransmitterVarUnits m_writeUnits{*this};
};

class HartQorGroupConfigPressure : public HartQorGroupConfigPressureHelper<ConfigPressureGroup> {
public:
    HartQorGroupConfigPressure() {
        BindExternal();
        bind(m_polling["byPollingControlCode1"]);
    }
    int GetPollingControlCode() override { return ValueOf(m_polling["byPollingControlCode1"]); }

private:
    C193_ReadPollingInfo m_polling{*this};
};
class HartQorGroupConfigPressureRevLT20 : public HartQorGroupConfigPressureHelper<ConfigPressureRevLT20Group> {};
class HartQorGroupConfigPressureFBus_PBus_Cobalt
    : public HartQorGroupConfigPressureHelper<ConfigPressureFBus_PBus_CobaltGroup> {
public:
    HartQorGroupConfigPressureFBus_PBus_Cobalt() { BindExternal(); }
};
class HartQorGroupConfigPressureTarn : public HartQorGroupConfigPressureHelper<ConfigPressureTarnGroup> {
public:
    HartQorGroupConfigPressureTarn() {
        Bind(m_factors["sfp04MilliampPressure"], PressureAt4mA);
        Bind(m_factors["sfp20MilliampPressure"], PressureAt20mA);
        bind(m_factors["byZeroPressCorrPointPressUnits"], {PressureAt4mAUnit, PressureAt20mAUnit},
             ShowUnitCode{L"PressureUnit"});
        bind(m_polling["byDPXPollControlCode"]);
    }
    int GetPollingControlCode() override { return ValueOf(m_polling["byDPXPollControlCode"]); }

private:
    C193_ReadViscosityInfo m_polling{*this};
};

static const OfferGroups<HartQorGroupConfigPressure, HartQorGroupConfigPressureRevLT20,
                         HartQorGroupConfigPressureFBus_PBus_Cobalt, HartQorGroupConfigPressureTarn>
    offered;
