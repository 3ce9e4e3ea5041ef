// Cobalt has no group here: it speaks Modbus only.
#include "client/device/connection/transmitter.h"
#include "client/device/displays/displays.h"
#include "client/hart/configuration/io/discreteoutputs.h"
#include "client/views/configuration/io/frequency.h"

using namespace FrequencyDialog;

namespace {
template <class Kind>
class HartQorGroupConfigFrequencyHelper1 : public Kind {
protected:
    HartQorGroupConfigFrequencyHelper1() {
        this->bind(m_tertiary, {Tertiary}, Kind::through(m_writeVariables));
        if (Session().GetTransmitter()->Is("Wend"))  // whatever its variable
            BindUnit({RateUnit},
                     ShowUnitCode({{L"MassFlowUnit", Opc::MassFlowText}, {L"VolFlowUnit", Opc::MassFlowText}}));
        else
            BindUnit({RateUnit}, ShowUnitTextForCode(m_tertiary));
        this->bind(m_width["sfpMaxPulseWidth"], {PulseWidth}, Kind::through(m_writeWidth));
        BindFactor("sfpFrequencySetpoint", FrequencyFactor);
        BindFactor("sfpFlowRateFactor", RateFactor);
    }
    /// They all go through one pair of commands, so none brings back an older value of another.
    void BindFactor(std::string_view field, Id control) {
        if (const HartCommand* factors = this->item(Opc::FrequencyFactor).command)
            this->bind(factors->GetField(field), {control}, this->through(Opc::FrequencyFactorWrite));
    }
    void BindTotalUnit() { BindUnit({PulsesUnit, PulseUnit}, ShowTotalUnitTextForCode(m_tertiary)); }

private:
    void BindUnit(Controls labels, DisplayPtr display) {
        if (const HartCommand* factors = this->item(Opc::FrequencyFactor).command)
            this->bind(factors->GetField("byFlowRateFactorUnitsCode"), labels, std::move(display));
    }
    C050_ReadDynVarAssignments m_variables{*this};
    C051_WriteDynVarAssignments m_writeVariables{*this};
    C170_ReadMaxPulseWidth m_width{*this};
    C169_WriteMaxPulseWidth m_writeWidth{*this};
    const ItemRef m_tertiary = m_variables["byTVCode"];
};

/// A channel that a variant doesn't bind answers -1.
template <class Kind>
class HartQorGroupConfigFrequencyHelper2 : public HartQorGroupConfigFrequencyHelper1<Kind> {
public:
    int GetChannelAAssignment() override { return this->ValueOf(m_channels["byChanAssignCodeA"]); }
    int GetChannelBAssignment() override { return this->ValueOf(m_channels["byChanAssignCodeB"]); }
    int GetChannelCAssignment() override { return this->ValueOf(m_channels["byChanAssignCodeC"]); }

protected:
    HartQorGroupConfigFrequencyHelper2() {
        constexpr int kFrequencyOutput = 1;
        this->BindFactor("byFrequencyScalingMethod", Scaling);
        this->BindFactor("sfpPulsesPerUnit", PulsesPerUnit);
        this->BindFactor("sfpUnitsPerPulse", UnitsPerPulse);
        this->BindFactor("byPolarityCode", Polarity);
        this->BindTotalUnit();
        this->bind(m_fault["byFaultSelectionCode"], {Fault}, Kind::withFaultLevel(m_writeFault));
        this->bind(m_fault["sfpAnalogFaultLevel"], {FaultLevel}, Kind::through(m_writeFault));
        this->bind(m_fault["byLastMeasValFaultTimeout"], {FaultTimeout}, Kind::through(m_writeFault));
        this->refresh(m_fault, {kFrequencyOutput});
    }
    C210_ReadOutputChannelSetup m_channels{*this};

private:
    C181_ReadFaultOutputParameters m_fault{*this};
    C180_WriteFaultOutputParameters m_writeFault{*this};
};
}  // namespace

class HartQorGroupConfigFrequencySorn : public ConfigFrequencySornGroup {
public:
    HartQorGroupConfigFrequencySorn() {
        bind(m_setup["sfpFrequencySetpoint"], {FrequencyFactor}, through(m_write));
        bind(m_setup["sfpFlowRateFactor"], {RateFactor}, through(m_write));
        bind(m_setup["byFlowRateFactorUnitsCode"], {RateUnit},
             ShowUnitCode({{L"MassFlowUnit", Opc::MassFlowText}, {L"VolFlowUnit", Opc::MassFlowText}}));
    }

private:
    C131_ReadStaticDataSetupParameters m_setup{*this};
    C135_WriteFrequencyOutputFactors m_write{*this};
};

class HartQorGroupConfigFrequencyTarn : public HartQorGroupConfigFrequencyHelper1<ConfigFrequencyTarnGroup> {};

class HartQorGroupConfigFrequencyLarkXX : public HartQorGroupConfigFrequencyHelper2<ConfigFrequencyLarkXXGroup> {
public:
    HartQorGroupConfigFrequencyLarkXX() {
        if (Session().GetTransmitter()->Is("Fjorda")) whole(m_channels);
    }
};
class HartQorGroupConfigFrequencyPike : public HartQorGroupConfigFrequencyHelper2<ConfigFrequencyPikeGroup> {
public:
    HartQorGroupConfigFrequencyPike() { BindFactor("byPowerSourceCode", Power); }
};
class HartQorGroupConfigFrequencyConfigIO : public HartQorGroupConfigFrequencyHelper2<ConfigFrequencyConfigIOGroup> {
public:
    HartQorGroupConfigFrequencyConfigIO() {
        BindFactor("byModeCode", Mode);
        whole(m_channels);
    }
};
class HartQorGroupConfigFrequencyKavikXX
    : public WithDiscreteOutputs<HartQorGroupConfigFrequencyHelper2<ConfigFrequencyKavikXXGroup>> {
public:
    HartQorGroupConfigFrequencyKavikXX() {
        bind(m_channels["byChanAssignCodeB"], {ChannelUse}, through(m_writeChannels));
        BindDiscreteOutput(0, DiscreteAssignment, DiscretePolarity, DiscreteFault);
    }

private:
    C211_WriteOutputChannelSetup m_writeChannels{*this};
};

static const OfferGroups<HartQorGroupConfigFrequencySorn, HartQorGroupConfigFrequencyTarn,
                         HartQorGroupConfigFrequencyLarkXX, HartQorGroupConfigFrequencyPike,
                         HartQorGroupConfigFrequencyConfigIO, HartQorGroupConfigFrequencyKavikXX>
    offered;
