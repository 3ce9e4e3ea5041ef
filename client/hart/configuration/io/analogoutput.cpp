// Brent has no group here: its output is set up over Modbus only.
#include "catalogue/variables.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/variabledisplays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/io/analogoutput.h"

using namespace AnalogOutputDialog;

namespace {
/// Each command has its own number for an output.
struct Numbers {
    // The numbers that Bind passes to the reads of range, low flow cutoff and fault output. They
    // aren't interchangeable: the first output is 1 for its range but 0 for the other two.
    int range, cutoff, fault;
};
// The second output is 2 for its range on both kinds of model, but its cutoff number is 3 on one
// and 1 on the other. The -1 is no output number and must not be sent; Bind returns before it uses
// the fault number on an Ostra.
constexpr Numbers kFirst = {1, 0, 0}, kSecond = {2, 3, 3}, kSecondOfOstra = {2, 1, -1};

// Holds what the two families of pages share: the binding of one unit to several controls, the
// limits of the primary variable and the commands that assign variables. NumberedOutputs passes an
// output number with its reads, while OnlyOutput uses commands that take none.
template <class Kind>
class HartOutputs : public Kind {
protected:
    /// Each command has its own code for the unit of its numbers.
    void BindUnits(const Output& o, const ItemRef& range, const ItemRef& cutoff, const DisplayPtr& display) {
        // One unit code covers both ends of the range, while the cutoff brings its own.
        this->bind(range, {o.lower.unit, o.upper.unit}, display);
        this->bind(cutoff, {o.cutoff.unit}, display);
    }
    void BindLimitUnits(const Output& o, const ItemRef& unit, const DisplayPtr& display) {
        this->bind(unit, {o.lowerLimit.unit, o.upperLimit.unit, o.minSpan.unit}, display);
    }
    // Takes the limits from the sensor information of the primary variable, with no output or
    // variable number. The pages with two outputs use BindLimits instead, which asks for a given
    // variable.
    void BindPrimaryLimits(const DisplayPtr& unit) {
        BindLimitUnits(kPrimary, m_sensor["byPVSensorLimSpanUnitsCode"], unit);
        this->bind(m_sensor["sfpPVLowerSensorLimit"], {kPrimary.lowerLimit.value});
        this->bind(m_sensor["sfpPVUpperSensorLimit"], {kPrimary.upperLimit.value});
        this->bind(m_sensor["sfpPVMinimumSpan"], {kPrimary.minSpan.value});
    }
    C050_ReadDynVarAssignments m_variables{*this};
    C051_WriteDynVarAssignments m_writeVariables{*this};

private:
    C014_ReadPVSensorInfo m_sensor{*this};
};

/// The models whose commands are told which output is meant.
template <class Kind>
class NumberedOutputs : public HartOutputs<Kind> {
protected:
    void BindPrimary() { Bind(kPrimary, kFirst, m_first, this->m_variables["byPVCode"]); }
    // Only the numbers of the second output differ between models, so they are the parameter; the
    // first output uses kFirst.
    void BindBoth(Numbers second) {
        BindPrimary();
        BindLimits(kPrimary, m_first, this->m_variables["byPVCode"]);
        Bind(kSecondary, second, m_second, this->m_variables["bySVCode"]);
        BindLimits(kSecondary, m_second, this->m_variables["bySVCode"]);
        this->showEachStep();
    }

private:
    // One set of reads for each output, so that the replies for the second don't replace those for
    // the first. The write commands below are shared by both.
    struct Reads {
        explicit Reads(QorGroup& g) : range(g), cutoff(g), limits(g), fault(g) {}
        C063_ReadAnalogOutInfo range;
        C195_ReadSpecifiedLowFlowCutoff cutoff;
        C054_ReadTransmitterVarInfo limits;
        C181_ReadFaultOutputParameters fault;
    };
    // Binds one output to its controls. The item in variable has two uses: it is shown in the
    // variable box, and it helps to find the text for the unit codes of range and cutoff. The
    // numbers go only into the refresh calls, each to the command it belongs to.
    void Bind(const Output& o, Numbers numbers, Reads& read, const ItemRef& variable) {
        this->bind(variable, {o.variable}, Kind::through(this->m_writeVariables));
        this->BindUnits(o, read.range["byAnalogOutUprLwrRngValsUnitsCode"], read.cutoff["byLowFlowCutoffUnitsCode"],
                        ShowVariableUnitText(variable));
        this->bind(read.range["sfpAnalogOutLowerRangeValue"], {o.lower.value}, Kind::through(m_writeRange));
        this->bind(read.range["sfpAnalogOutUpperRangeValue"], {o.upper.value}, Kind::through(m_writeRange));
        this->bind(read.range["sfpAnalogOutDampingValue"], {o.damping.value}, Kind::through(m_writeDamping));
        this->bind(read.cutoff["sfpLowFlowCutoff"], {o.cutoff.value}, Kind::through(m_writeCutoff));
        this->refresh(read.range, {numbers.range});
        this->refresh(read.cutoff, {numbers.cutoff});
        // On an Ostra the fault controls stay unbound and the fault number is never used. Whatever
        // all models need must therefore stand above this line.
        if (Session().GetTransmitter()->IsOstra()) return;
        this->bind(read.fault["byFaultSelectionCode"], {o.faultAction}, Kind::withFaultLevel(m_writeFault));
        this->bind(read.fault["sfpAnalogFaultLevel"], {o.faultLevel.value}, Kind::through(m_writeFault));
        // Compares addresses, so it holds only in the call for the first output. The page has a
        // single timeout control, which is thus bound once and not to both replies.
        if (&read == &m_first)  // all outputs have the same
            this->bind(read.fault["byLastMeasValFaultTimeout"], {FaultTimeout}, Kind::through(m_writeFault));
        this->refresh(read.fault, {numbers.fault});
    }
    void BindLimits(const Output& o, Reads& read, const ItemRef& variable) {
        this->BindLimitUnits(o, read.limits["bySensorLimSpanUnitsCode"], ShowVariableUnitText(variable));
        this->bind(read.limits["sfpLowerSensorLimit"], {o.lowerLimit.value});
        this->bind(read.limits["sfpUpperSensorLimit"], {o.upperLimit.value});
        this->bind(read.limits["sfpMinimumSpan"], {o.minSpan.value});
        // Asks by variable and not by output number, since the limits belong to the variable that
        // the output carries. The item itself is passed here, not a fixed code.
        this->refresh(read.limits, {variable});
    }

    Reads m_first{*this}, m_second{*this};
    C064_WriteAnalogOutAddlDampingValue m_writeDamping{*this};
    C065_WriteAnalogOutRangeVals m_writeRange{*this};
    C196_WriteSpecifiedLowFlowCutoff m_writeCutoff{*this};
    C180_WriteFaultOutputParameters m_writeFault{*this};
};

// For models with a single output, whose commands aren't told which one is meant. The caller gives
// the unit tables in which a code may be found, and the same display serves range, cutoff and
// limits.
template <class Kind>
class OnlyOutput : public HartOutputs<Kind> {
protected:
    explicit OnlyOutput(std::vector<Units> units) {
        this->bind(m_range["sfpPVLowerRangeValue"], {kPrimary.lower.value}, Kind::through(m_writeRange));
        this->bind(m_range["sfpPVUpperRangeValue"], {kPrimary.upper.value}, Kind::through(m_writeRange));
        this->bind(m_cutoff["sfpLowFlowCutoff"], {kPrimary.cutoff.value}, Kind::through(m_writeCutoff));
        // The list is moved into the display, so units must not be used after this line.
        const DisplayPtr unit = ShowUnitCode(std::move(units));
        this->BindUnits(kPrimary, m_range["byPVRngValUnitsCode"], m_cutoff["byLowFlowCutoffUnitsCode"], unit);
        this->BindPrimaryLimits(unit);
    }

private:
    C015_ReadPVOutputInfo m_range{*this};
    C035_WritePVRangeValues m_writeRange{*this};
    C138_ReadAnalogOut1LowFlowCutoff m_cutoff{*this};
    C139_WriteAnalogOut1LowFlowCutoff m_writeCutoff{*this};
};
}  // namespace

// Has only the primary output and takes its limits from the sensor information, so the reads in
// m_second stay unbound.
class HartQorGroupConfigAnalogOutput : public NumberedOutputs<ConfigAnalogOutputGroup> {
public:
    HartQorGroupConfigAnalogOutput() {
        BindPrimary();
        BindPrimaryLimits(ShowVariableUnitText(m_variables["byPVCode"]));
    }
};
class HartQorGroupConfigAnalogOutputTarn : public NumberedOutputs<ConfigAnalogOutputTarnGroup> {
public:
    HartQorGroupConfigAnalogOutputTarn() { BindBoth(kSecondOfOstra); }
};
class HartQorGroupConfigAnalogOutputIS : public NumberedOutputs<ConfigAnalogOutputISGroup> {
public:
    HartQorGroupConfigAnalogOutputIS() {
        BindBoth(kSecond);
        // The channel box is bound for this model only, and without a write command.
        if (Session().GetTransmitter()->Is("Kavikc Fjorda")) bind(m_channels["byChanAssignCodeB"], {ChannelB});
    }

private:
    C210_ReadOutputChannelSetup m_channels{*this};
};

// Binds no variable box, so the page shows range, cutoff and limits without offering a change of
// variable.
class HartQorGroupConfigAnalogOutputSorn : public OnlyOutput<ConfigAnalogOutputSornGroup> {
public:
    HartQorGroupConfigAnalogOutputSorn() : OnlyOutput({{L"MassFlowUnit"}, {L"VolFlowUnit"}}) {}
};
class HartQorGroupConfigAnalogOutputWend : public OnlyOutput<ConfigAnalogOutputWendGroup> {
public:
    HartQorGroupConfigAnalogOutputWend()
        : OnlyOutput({{L"MassFlowUnit", Opc::MassFlowText},
                      {L"VolFlowUnit", Opc::MassTotalText},
                      {L"TemperatureUnit"},
                      {L"DensityUnit"}}) {
        // The primary variable can't be written alone, as the command takes four codes. The write
        // therefore goes to WriteByGroup, which works out the other three.
        bind(m_variables["byPVCode"], {kPrimary.variable}, byGroup(m_writeVariables));
    }

protected:
    /// The other three go with a new primary variable, and follow from it.
    DWORD WriteByGroup(ClientSideItem&, const VARIANT& code) override {
        // Traced for three choices, in the order sent: mass flow gives mass flow, temperature,
        // mass total, density; temperature gives temperature, mass flow, mass total, density;
        // density gives density, temperature, mass total, mass flow. No code appears twice in any
        // of these.
        const int primary = code.lVal;
        const int secondary = primary == Variable::Temperature ? Variable::MassFlow : Variable::Temperature;
        const int quaternary =
            primary == Variable::MassFlow || primary == Variable::Temperature ? Variable::Density : Variable::MassFlow;
        // On success the assignments are read back, because the other three may have changed along
        // with the primary one. An error from the write is returned without that read.
        const DWORD result = execute(m_writeVariables, {code, secondary, int(Variable::MassTotal), quaternary});
        return result ? result : m_variables.ReadResponse();
    }
};

static const OfferGroups<HartQorGroupConfigAnalogOutput, HartQorGroupConfigAnalogOutputTarn,
                         HartQorGroupConfigAnalogOutputIS, HartQorGroupConfigAnalogOutputSorn,
                         HartQorGroupConfigAnalogOutputWend>
    offered;
