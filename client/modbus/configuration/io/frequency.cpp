/*
 * Connects the frequency output registers to the pages of six transmitter variants. Two template
 * layers carry the shared part: FrequencyOutput binds the variable and its basic scaling numbers,
 * and ScaledOutput adds the scaling method, polarity, fault settings and channel getters.
 * Constructors run from base to derived, so a variant's own bindings come after the shared ones.
 * The getters read registers that a variant may or may not have bound.
 */
#include "client/device/connection/transmitter.h"
#include "client/device/displays/variabledisplays.h"
#include "client/modbus/configuration/io/channels.h"
#include "client/views/configuration/io/frequency.h"

using namespace FrequencyDialog;

namespace {
/// The variable in its box, with the units of its rate and of its total.
struct ShowBothUnits : ShowUnitsOfVariable {
    // Handles the pulse unit controls, while the base class handles RateUnit; both work from the
    // same variable register.
    ShowVariableTotalUnits ofTotal{{PulsesUnit, PulseUnit}};
    ShowBothUnits() : ShowUnitsOfVariable{RateUnit} {}
    // Both displays must run, or one set of units would go stale. Only the base's result is
    // returned, and that of the total units is dropped.
    DWORD Show(Shown& s) const override {
        ofTotal.Show(s);
        return ShowUnitsOfVariable::Show(s);
    }
    // A control counts as a unit if either display claims it, which keeps this in step with the
    // two sets that Show() fills.
    bool TellsUnit(const ClientSideItem& item, int control) const override {
        return ofTotal.TellsUnit(item, control) || ShowUnitsOfVariable::TellsUnit(item, control);
    }
};

template <class Kind>
class FrequencyOutput : public Kind {
protected:
    // By default only the rate unit follows the variable. ScaledOutput passes ShowBothUnits
    // instead, as its pages have pulse units too.
    explicit FrequencyOutput(DisplayPtr units = ShowUnitsOfVariable{RateUnit}) {
        this->bind("wnc40014_FreqPulseOutputVariableCode", {Tertiary}, std::move(units));
        this->bind("sfp40223_FrequencyOutputFrequency", {FrequencyFactor});
        this->bind("sfp40225_FrequencyOutputFlowrate", {RateFactor});
        this->bind("sfp40227_FreqOutputMaxPulseWidth", {PulseWidth});
    }
};

/// A channel that a variant doesn't bind answers -1.
template <class Kind>
class ScaledOutput : public FrequencyOutput<Kind> {
public:
    int GetChannelAAssignment() override { return this->ValueOf(kChannelA); }
    int GetChannelBAssignment() override { return this->ValueOf(kChannelB); }
    int GetChannelCAssignment() override { return this->ValueOf(kChannelC); }

protected:
    // The display has to go through the base constructor, because that is where the variable
    // register is bound.
    ScaledOutput() : FrequencyOutput<Kind>(ShowBothUnits()) {
        this->bind("wnc41108_FrequencyOutputScalingMethod", {Scaling});
        this->bind("sfp41101_FrequencyOutputPulsesPerUnit", {PulsesPerUnit});
        this->bind("sfp41103_FrequencyOutputUnitsPerPulse", {UnitsPerPulse});
        this->bind("wnc41197_FrequencyOutputPolarity", {Polarity});
        this->bind("wnc41107_FrequencyOutputFaultCode", {Fault});
        this->bind("sfp41105_FrequencyOutputFault", {FaultLevel});
        this->bind("w40314_LastMeasuredValueFaultTimeout", {FaultTimeout});
    }
};
}  // namespace

// Needs nothing beyond the four registers that the base binds.
class QorGroupConfigFrequencyTarn : public FrequencyOutput<ConfigFrequencyTarnGroup> {};
class QorGroupConfigFrequencyCobalt : public FrequencyOutput<ConfigFrequencyCobaltGroup> {
public:
    QorGroupConfigFrequencyCobalt() { bind("sfp40147_FixedFrequency", {FixedFrequency}); }
};
class QorGroupConfigFrequencyLarkXX : public ScaledOutput<ConfigFrequencyLarkXXGroup> {
public:
    QorGroupConfigFrequencyLarkXX() {
        // Bound without a control, just to feed GetChannelBAssignment(). On other transmitters
        // that getter answers -1, as those for A and C do here in either case.
        if (Session().GetTransmitter()->Is("Fjorda FjordFilling")) bind(kChannelB);
        if (Session().GetTransmitter()->Is("Brent")) bind("wnc41175_ChannelCPower", {ChannelCPower});
    }
};
class QorGroupConfigFrequencyPike : public ScaledOutput<ConfigFrequencyPikeGroup> {
public:
    QorGroupConfigFrequencyPike() { bind("wnc41198_FrequencyOutputPower", {Power}); }
};
class QorGroupConfigFrequencyConfigIO : public ScaledOutput<ConfigFrequencyConfigIOGroup> {
public:
    QorGroupConfigFrequencyConfigIO() {
        bind("wnc41181_FrequencyOutputMode", {Mode});
        // This variant binds all three channels, so each of the three getters has a register to
        // read.
        for (const Register channel : {kChannelA, kChannelB, kChannelC}) bind(channel);
    }
};
class QorGroupConfigFrequencyKavikXX : public ScaledOutput<ConfigFrequencyKavikXXGroup> {
public:
    QorGroupConfigFrequencyKavikXX() {
        // Serves twice: the user sees the channel's use in a control, and GetChannelBAssignment()
        // reads the same register.
        bind(kChannelB, {ChannelUse});
        bind("wnc41151_DiscreteOutput1Assignment", {DiscreteAssignment});
        bind("wnc41152_DiscreteOutput1Polarity", {DiscretePolarity});
        bind("wnc42615_DO1FaultActionCode", {DiscreteFault});
    }
};

static const OfferGroups<QorGroupConfigFrequencyTarn, QorGroupConfigFrequencyCobalt, QorGroupConfigFrequencyLarkXX,
                         QorGroupConfigFrequencyPike, QorGroupConfigFrequencyConfigIO, QorGroupConfigFrequencyKavikXX>
    offered;
