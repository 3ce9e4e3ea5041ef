// The outputs, their variables and the events over Modbus.
#include "catalogue/openregisters.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/statedisplays.h"
#include "client/device/displays/variabledisplays.h"
#include "client/views/monitoring/outputlevels.h"

namespace {
using namespace OutputLevelsDialog;
// Entry i of both event arrays belongs to kEvents[i], which BindEvents relies on.
constexpr Register kEventVariables[] = {"wnc40137_Event1VariableAssignment", "wnc40138_Event2VariableAssignment"},
                   kEventStates[] = {Open("b1xxxx_Event1State"), Open("b1xxxx_Event2State")},
                   kChannelB = "wnc41167_OutputChannelBTypeAssignment",
                   kChannelC = "wnc41168_OutputChannelCTypeAssignment";
// In step with kDiscreteEvents: BindDiscreteStates uses one index for both.
constexpr Register kDiscreteEventStates[] = {Open("b1xxxx_DiscreteEvent1State"), Open("b1xxxx_DiscreteEvent2State"),
                                             Open("b1xxxx_DiscreteEvent3State"), Open("b1xxxx_DiscreteEvent4State"),
                                             Open("b1xxxx_DiscreteEvent5State")};
constexpr Register kDiscreteOutputStates[] = {Open("b1xxxx_DiscreteOutput1State"), Open("b1xxxx_DiscreteOutput2State"),
                                              Open("b1xxxx_DiscreteOutput3State")};

/// The first milliamp output and the frequency output; each model adds what else it has.
template <class Kind>
class ModbusOutputLevels : public Kind {
public:
    // Depends on the derived group having bound the channel's register. The analog and Tarn groups
    // bind neither channel, and Fjorda binds one of the two.
    int GetChannelBAssignment() override { return this->AssignmentOf(this->FindItem(kChannelB)); }
    int GetChannelCAssignment() override { return this->AssignmentOf(this->FindItem(kChannelC)); }

protected:
    using Kind::bind;
    // Runs before the constructors of the derived groups, so these bindings come first for every
    // model.
    ModbusOutputLevels() {
        bind(Open("sfp3xxxx_Milliamp1Level"), {Milliamp1Level});
        BindVariable("wnc40012_PrimaryMAOVariableCode", Milliamp1Name, Milliamp1Value, Milliamp1Unit);
        bind(Open("sfp3xxxx_FrequencyLevel"), {FrequencyLevel});
        BindVariable("wnc40014_FreqPulseOutputVariableCode", FrequencyName, FrequencyValue, FrequencyUnit);
    }
    void BindMilliamp2() {
        bind(Open("sfp3xxxx_Milliamp2Level"), {Milliamp2Level});
        BindVariable("wnc40013_SecondaryVariableCodeHART", Milliamp2Name, Milliamp2Value, Milliamp2Unit);
    }
    // Binds the two events: the variable that each one watches goes into its caption, and its
    // state into its lamp.
    void BindEvents() {
        for (int i = 0; i < 2; ++i) {
            const Lamp& lamp = kEvents[i];
            // The register has no control of its own, as the display object writes the name to the
            // caption. The result is tested because bind may give no item.
            if (auto* variable = bind(kEventVariables[i], {}, AppendProcessVariableName{lamp.caption}))
                variable->isValueRequired = true;
            // An Ostra has a register for each event state. On the others both states are bits of
            // one register: 0x40 >> 0 is 0x40 for the first event, and 0x40 >> 1 is 0x20 for the
            // second.
            if (m_transmitter->IsOstra())
                bind(kEventStates[i], {lamp.light}, ShowEventState{lamp.state});
            else
                bind("wbf30421", {lamp.light}, ShowEventStateBit{0x40u >> i, lamp.state});
        }
    }
    // The five discrete events are bound for every model that calls this, but the discrete outputs
    // depend on the device type.
    void BindDiscreteStates() {
        for (int i = 0; i < 5; ++i)
            bind(kDiscreteEventStates[i], {kDiscreteEvents[i].light}, ShowEventState{kDiscreteEvents[i].state});
        const int outputs = CountDiscreteOutputs(m_transmitter->GetDeviceTypeCode());
        // Outputs that the device lacks disappear with caption, light and state. With one output,
        // i = 0 is bound while 1 and 2 are hidden. The lamp declared in the condition is still in
        // scope in the else branch.
        for (int i = 0; i < 3; ++i)
            if (const Lamp& lamp = kDiscreteOutputs[i]; i < outputs)
                bind(kDiscreteOutputStates[i], {lamp.light}, ShowDOState{lamp.state});
            else
                this->hide({lamp.caption, lamp.light, lamp.state});
    }
    // Set before any constructor body runs, so BindEvents, BindDiscreteStates and the derived
    // constructors can use it.
    const std::shared_ptr<QorTransmitter> m_transmitter = Session().GetTransmitter();

private:
    // The register tells which variable is assigned to the output, not its value. From that code
    // the display object fills three controls: name, value and unit.
    void BindVariable(Register code, Id name, Id value, Id unit) {
        bind(code, {name},
             ShowVariableFields{
                 {VariableField::Name, {name}}, {VariableField::Value, {value}}, {VariableField::Units, {unit}}});
    }
};
}  // namespace

class QorGroupOutputLevelsAnalog : public ModbusOutputLevels<OutputLevelsAnalogGroup> {
public:
    QorGroupOutputLevelsAnalog() { BindEvents(); }
};
class QorGroupOutputLevelsTarn : public ModbusOutputLevels<OutputLevelsTarnGroup> {
public:
    QorGroupOutputLevelsTarn() {
        BindMilliamp2();
        BindEvents();
    }
};
class QorGroupOutputLevelsKavikc : public ModbusOutputLevels<OutputLevelsKavikcGroup> {
public:
    QorGroupOutputLevelsKavikc() {
        BindMilliamp2();
        BindEvents();
        // Bound without controls, so that GetChannelBAssignment and GetChannelCAssignment find
        // their items.
        for (const Register channel : {kChannelB, kChannelC}) bind(channel);
    }
};
class QorGroupOutputLevelsPike : public ModbusOutputLevels<OutputLevelsPikeGroup> {
public:
    QorGroupOutputLevelsPike() {
        BindMilliamp2();
        BindDiscreteStates();
        // This group also serves models other than the Pike itself, and only for those are the
        // channel assignments bound.
        if (!m_transmitter->Is("Pike"))
            for (const Register channel : {kChannelB, kChannelC}) bind(channel);
    }
};
// Has no second milliamp output and no events of the older kind, just the discrete ones.
class QorGroupOutputLevelsFjorda : public ModbusOutputLevels<OutputLevelsFjordaGroup> {
public:
    QorGroupOutputLevelsFjorda() {
        BindDiscreteStates();
        // One channel is bound: C on a Brent, B on the others. The getter of the other channel has
        // no item from here.
        bind(m_transmitter->Is("Brent") ? kChannelC : kChannelB);
    }
};

static const OfferGroups<QorGroupOutputLevelsAnalog, QorGroupOutputLevelsTarn, QorGroupOutputLevelsKavikc,
                         QorGroupOutputLevelsPike, QorGroupOutputLevelsFjorda>
    offered;
