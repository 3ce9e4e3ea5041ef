/*
 * Binds the flow page in stages, from registers that each transmitter gets to those of narrower
 * families. The constructor returns early once a transmitter has no further stages, so the order
 * of its statements decides who gets what. The two query methods then combine channel assignments
 * with fault and update settings to tell how the outputs are used.
 */
#include "catalogue/variables.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/variabledisplays.h"
#include "client/device/kinds/channeltype.h"
#include "client/views/configuration/measurement/flow.h"

using namespace FlowDialog;

class QorGroupConfigFlow : public ConfigFlowGroup {
public:
    QorGroupConfigFlow() {
        bind("wnc40017_FlowDirectionCode", {Direction});
        bind("sfp40189_FlowRateInternalDamping", {Damping});
        bind("str40072_FlowCalFactor_Str10", {CalFactor});
        bind("sfp40195_MassFlowCutoffForDigitalOutputs", {MassCutoff});
        bind("sfp40197_VolumeFlowCutoffForDigitalOutputs", {VolumeCutoff});
        bind(kMassUnit, {MassCutoffUnit, MassUnits}, ShowUnitCode{L"MassFlowUnit"});
        bind("wnc40042_StdOrSpclVolumeFlowRateUnitCode", {VolumeCutoffUnit, VolumeUnits}, ShowUnitCode{L"VolFlowUnit"});
        // Ends the list for the oldest Tarn software: revision 29 stops here, and revision 30 goes
        // on to the factors.
        if (m_transmitter->Is("Tarn") && m_transmitter->GetSoftwareRevision() < 30) return;
        bind("sfp40279_MassRateFactor", {MassFactor});
        bind("sfp40281_VolumeRateFactor", {VolumeFactor});
        bind("sfp40283_DensityFactor", {DensityFactor});
        if (!m_transmitter->IsVeyra()) return;
        bind("sfp41159_FlowRateSwitchSetpoint", {SwitchSetpoint});
        // Later generations can choose the switch variable, so BindGas() lets the unit follow that
        // choice. On the others the switch always shows the mass flow unit.
        if (m_transmitter->IsLaterGeneration())
            BindGas();
        else
            bind(kMassUnit, {SwitchUnit}, ShowUnitCode{L"MassFlowUnit"});
        // The channel registers are bound only in here, so other transmitters have none for
        // HasFrequencyOutput() to read.
        if (m_transmitter->IsLarkKavik()) BindEntrainedGas();
    }
    // A frequency output on channel B is always enough. Kavikc may have it on C instead. For the
    // rest, only the transmitters named in the last test depend on B: with B set to milliamp they
    // answer false, and a transmitter outside that list answers true.
    bool HasFrequencyOutput() override {
        const bool onB = ValueOf(kChannelB) == ChannelType::FrequencyOutput;
        if (m_transmitter->Is("Kavikc")) return onB || ValueOf(kChannelC) == ChannelType::FrequencyOutput;
        return onB || !m_transmitter->Is("Kaviki Kavika Fjorda FjordFilling");
    }
    // True only if every setting that applies holds its special value. Outputs not in use are left
    // out: with channel B as a frequency output, the secondary fault action is ignored, but the
    // frequency fault action must be kNoFaultAction.
    bool IsEntrainedGasHandlingConfigured() override {
        const auto holds = [this](Id control, int value) { return ValueOf(FindItemByControl(control)) == value; };
        return holds(PrimaryFaultAction, kNoFaultAction) &&
               (ValueOf(kChannelB) != ChannelType::MilliampOutput || holds(SecondaryFaultAction, kNoFaultAction)) &&
               (!HasFrequencyOutput() || holds(FrequencyFaultAction, kNoFaultAction)) &&
               holds(DigitalFaultAction, kNoDigitalFaultAction) && holds(UpdateRate, kSpecialRate) &&
               holds(FastVariable, Variable::MassFlow);
    }

private:
    void BindGas() {
        bind("b00078_EnableGasStdVolCalcs", {VolumeType});
        bind("sfp40461_GSVFlowCutOff", {GasCutoff});
        bind("wnc42601_GSVFlowRateUnitCode", {GasCutoffUnit, GasUnits}, ShowUnitCode{L"GasStdVolFlowUnit"});
        bind("sfp40453_GSVDensityForCalculation", {GasDensity});
        // SwitchUnit is filled from the chosen variable, which is why the constructor doesn't bind
        // it to the mass unit as well.
        bind("wnc41161_FlowRateSwitchProcessVariable", {SwitchVariable}, ShowUnitsOfVariable{SwitchUnit});
        bind("wnc40040_DensityUnitCode", {GasDensityUnit}, ShowUnitCode{L"DensityUnit"});
    }
    void BindEntrainedGas() {
        bind("wnc41113_PrimaryOutputFaultCode", {PrimaryFaultAction});
        bind("wnc41114_SecondaryOutputFaultCode", {SecondaryFaultAction});
        bind("wnc41107_FrequencyOutputFaultCode", {FrequencyFaultAction});
        bind("wnc40124_DigitalCommFaultActionCode", {DigitalFaultAction});
        bind("ns40366_DSPBasicCalcUpdateRate", {UpdateRate});
        bind("wnc41164_100HzUpdateRateVariableAssignment", {FastVariable});
        // Channels B and C have no controls here; they are bound for the two query methods.
        bind(kChannelB);
        bind(kChannelC);
    }

    static constexpr Register kMassUnit = "wnc40039_StdOrSpclMassFlowRateUnitCode",
                              kChannelB = "wnc41167_OutputChannelBTypeAssignment",
                              kChannelC = "wnc41168_OutputChannelCTypeAssignment";
    // Initialized before the constructor body, which relies on it, and kept so that
    // HasFrequencyOutput() asks the same transmitter that decided the bindings.
    const std::shared_ptr<QorTransmitter> m_transmitter = Session().GetTransmitter();
};

static const OfferGroups<QorGroupConfigFlow> offered;
