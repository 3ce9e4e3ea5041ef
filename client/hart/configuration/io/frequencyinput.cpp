#include "catalogue/variables.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/hart/configuration/unitwrite.h"
#include "client/views/configuration/io/frequency.h"

using namespace FrequencyDialog;

class HartQorGroupConfigFI : public ConfigFIGroup {
public:
    HartQorGroupConfigFI() {
        bind(m_factors["byFlowRateFactorUnitsCode"], {InputUnits, InputRateUnit}, ShowUnitCode{L"FrequencyInputUnit"},
             byGroup(m_write));
        bind(m_factors["byFlowRateFactorUnitsCode"], {PulsesUnit, PulseUnit},
             ShowTotalUnit{Variable::FrequencyInputFlow});
        bind(m_factors["byFrequencyScalingMethod"], {Scaling}, through(m_write));
        bind(m_factors["sfpFrequencySetpoint"], {FrequencyFactor}, through(m_write));
        bind(m_factors["sfpFlowRateFactor"], {InputRateFactor}, through(m_write));
        bind(m_factors["sfpKFactor"], {KFactor}, through(m_write));
        bind(m_factors["sfpPulsesPerUnit"], {PulsesPerUnit}, through(m_write));
        bind(m_factors["sfpUnitsPerPulse"], {UnitsPerPulse}, through(m_write));
    }

protected:
    DWORD WriteByGroup(ClientSideItem& unit, const VARIANT& code) override {
        return WriteUnit(unit, code,
                         {{"sfpFlowRateFactor"},
                          {"sfpPulsesPerUnit", NumberInUnit::PerTotal},
                          {"sfpUnitsPerPulse", NumberInUnit::OfTotal}});
    }

private:
    C152_ReadFrequencyInputFactors m_factors{*this};
    C153_WriteFrequencyInputFactors m_write{*this};
};

static const OfferGroups<HartQorGroupConfigFI> offered;
