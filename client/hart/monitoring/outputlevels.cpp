// The outputs, their variables and the events over HART.
#include "catalogue/units.h"
#include "catalogue/variables.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/statedisplays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/monitoring/outputlevels.h"
#include "platform/base/time.h"

namespace {
using namespace OutputLevelsDialog;

/// Beneath another name the former variable's value and unit go: their commands are read a moment later.
struct ShowOutputVariable : ShowProcessVariableName {
    // The controls to be emptied; the name itself goes to the control this display is bound to.
    Id value, unit;
    ShowOutputVariable(Id v, Id u) : value(v), unit(u) {}
    DWORD Show(Shown& s) const override {
        // The name is compared as text before and after the base class shows it, so a repeated
        // read of the same variable leaves value and unit alone. Without a screen there is nothing
        // to compare or clear. The binding must name at least one control, as controls[0] is used.
        const CString former = s.screen ? s.screen->GetText(s.item.controls[0]) : CString();
        const DWORD result = ShowProcessVariableName::Show(s);
        if (s.screen && s.screen->GetText(s.item.controls[0]) != former)
            for (const Id control : {value, unit}) s.screen->SetText(control, {});
        return result;
    }
};
/// An output may have no variable. What the transmitter says of that one is no value; nor is one whose unit another
/// variable has, because the output's was changed just now.
struct ShowValueOf : Display {
    // References and not codes, so that each showing goes by the codes held at that moment.
    ItemRef variable, unit;
    ShowValueOf(ItemRef v, ItemRef u) : variable(std::move(v)), unit(std::move(u)) {}
    DWORD Show(Shown& s) const override {
        s.text.clear();
        const int variableCode = s.group.ValueOf(variable), unitCode = s.group.ValueOf(unit);
        CString name;
        // A code outside the standard table can't be checked against the variable, so it is let
        // through and the value is shown.
        const bool isUnknown = unitCode > 0 && unitCode < kUnitNotUsed && !IsStandardUnit(unitCode);
        // A result of 0 from GetUnitText means that the unit fits the variable. If an output goes
        // from mass flow to temperature while the old flow unit is still held, the pair doesn't
        // fit and the value stays blank until the new unit is read.
        const bool isItsUnit = isUnknown || unitCode == kUnitless || !GetUnitText(unitCode, variableCode, name);
        // Leaving the text empty counts as success: 0 is returned with the text cleared above.
        return variableCode == Variable::None || !isItsUnit ? 0 : s.item.GetValueText(s.text);
    }
};

/// The first milliamp output's variable and the frequency output; each model adds what else it has.
template <class Kind>
class HartOutputLevels : public Kind {
public:
    /// The frequency output's variable is read by its code.
    DWORD ReadSpecialData() override {
        // The base read comes first because it brings the assignment that the rest depends on. If
        // it was suspended, nothing more is sent. If the output has no variable, the three
        // controls are filled here without a request.
        const DWORD result = Kind::ReadSpecialData();
        const ItemRef code = m_assignments["byTVCode"];
        if (result == QOR_S_READ_SUSPENDED) return result;
        if (this->ValueOf(code) == Variable::None) return ShowNoFrequencyVariable(), result;
        // The same code fills all four arguments; only slot 0 is bound to controls.
        const DWORD last = this->ask(m_frequencyVariable, {code, code, code, code});
        // A suspension of the second request outranks an earlier failure, and an earlier failure
        // outranks the second result. With a failure first and success after, the failure is
        // returned; with success first, whatever the second request gave.
        return result && last != QOR_S_READ_SUSPENDED ? result : last;
    }

protected:
    using Kind::bind, Kind::refresh;
    HartOutputLevels() {
        bind(m_assignments["byPVCode"], {Milliamp1Name}, ShowOutputVariable{Milliamp1Value, Milliamp1Unit});
        // Has no control: the name is shown from m_frequencyVariable, but ReadSpecialData needs
        // this item for its code.
        bind(m_assignments["byTVCode"]);
        bind(m_primary["byPVUnitsCode"], {Milliamp1Unit}, ShowUnitTextForCode{m_assignments["byPVCode"]});
        bind(m_primary["sfpPVDataValue"], {Milliamp1Value},
             ShowValueOf{m_assignments["byPVCode"], m_primary["byPVUnitsCode"]});
        bind(m_frequency["sfpFrequency"], {FrequencyLevel});
        bind(m_frequencyVariable["byVarCode0"], {FrequencyName}, ShowProcessVariableName{});
        bind(m_frequencyVariable["sfpDataValue0"], {FrequencyValue});
        bind(m_frequencyVariable["byUnitsCode0"], {FrequencyUnit},
             ShowUnitTextForCode{m_frequencyVariable["byVarCode0"]});
        // Nothing is subscribed: on a silent line a subscription and the refresh would wait for each other's timeouts,
        // and the lights would stay green for a minute.
        refresh(m_status, {});
        // Assignments go before the values: ShowOutputVariable clears the old value and unit when
        // the name changes, and the later reads fill them again.
        refresh(m_assignments, {});
        refresh(m_primary, {});
        refresh(m_frequency, {});
        // Its arguments are known only once the assignments have been read, so it is left to
        // ReadSpecialData.
        this->onDemand(m_frequencyVariable);
        this->showEachStep();
    }
    void BindFirstCurrent() {
        bind(m_current["sfpPVCurrent"], {Milliamp1Level});
        refresh(m_current, {});
    }
    // Models number their outputs from 0 or from 1. This changes the request alone, {0, 1} or {1,
    // 2}; the answers are in slots 0 and 1 either way.
    void BindBothCurrents(int firstNumber) {
        bind(m_currents["sfpAnalogOutDataValue0"], {Milliamp1Level});
        bind(m_currents["sfpAnalogOutDataValue1"], {Milliamp2Level});
        refresh(m_currents, {firstNumber, firstNumber + 1});
    }
    // The second variable's value and unit come from command 3, as m_primary has the primary
    // variable only. The checks against the assignment are the same as for the first output.
    void BindSecondVariable() {
        bind(m_assignments["bySVCode"], {Milliamp2Name}, ShowOutputVariable{Milliamp2Value, Milliamp2Unit});
        bind(m_dynamic["bySVUnitsCode"], {Milliamp2Unit}, ShowUnitTextForCode{m_assignments["bySVCode"]});
        bind(m_dynamic["sfpSVDataValue"], {Milliamp2Value},
             ShowValueOf{m_assignments["bySVCode"], m_dynamic["bySVUnitsCode"]});
        refresh(m_dynamic, {});
    }
    void BindLamp(const Lamp& lamp, const ItemRef& status, DWORD mask) {
        bind(status, {lamp.light}, ShowEventStateBit{mask, lamp.state});
    }
    void BindOutputLamp(const Lamp& lamp, const ItemRef& status, DWORD mask) {
        bind(status, {lamp.light}, ShowEventStateBit{mask, lamp.state, L"DOState"});
    }
    void BindEvents() {
        for (int i = 0; i < 2; ++i) {
            // The bits run downwards: event 0 has 0x40, event 1 has 0x20.
            BindLamp(kEvents[i], m_status["byStatus03"], 0x40u >> i);
            if (auto* variable = bind(m_events[i]["byEventVarCode"], {}, AppendProcessVariableName{kEvents[i].caption}))
                variable->isValueRequired = true;
            refresh(m_events[i], {i});
        }
    }
    // Takes five neighbouring bits upwards, so firstMask may be 0x08 at most within a byte: 0x08,
    // 0x10, 0x20, 0x40, 0x80.
    void BindDiscreteEvents(const ItemRef& status, DWORD firstMask) {
        for (int i = 0; i < 5; ++i) BindLamp(kDiscreteEvents[i], status, firstMask << i);
    }
    /// Of the later generation.
    void BindDiscreteStates() {
        BindDiscreteEvents(m_status["byStatus19"], 0x01);
        const bool isOverModbusOnly = m_transmitter->Is("Brent Larki Larka");
        const int outputs = isOverModbusOnly ? 0 : CountDiscreteOutputs(m_transmitter->GetDeviceTypeCode());
        // The outputs follow the five events in the same byte, which use 0x01 to 0x10: output 0
        // has 0x20, output 1 has 0x40, output 2 has 0x80.
        for (int i = 0; i < outputs; ++i) BindOutputLamp(kDiscreteOutputs[i], m_status["byStatus19"], 0x20u << i);
        // Lamps beyond the model's count are hidden, all of them if it is 0. The count must not
        // exceed the size of kDiscreteOutputs, or subspan has no valid range.
        for (const Lamp& lamp : std::span(kDiscreteOutputs).subspan(std::size_t(outputs)))
            this->hide({lamp.caption, lamp.light, lamp.state});
        if (!outputs) this->hide({DiscreteOutputsBox});
    }

    const std::shared_ptr<QorTransmitter> m_transmitter = Session().GetTransmitter();
    C048_ReadAddlTransmitterStatus m_status{*this};

private:
    // Stores made-up readings of good quality, so the controls are updated as after a real read.
    // The name gets the code None, which its display turns into text; value and unit get empty
    // variants, which removes what the former variable left.
    void ShowNoFrequencyVariable() {
        const auto show = [this](Id control, const VARIANT& value) {
            if (ClientSideItem* item = this->FindItemByControl(control))
                item->StoreRead(value, OPC_QUALITY_GOOD, CoFileTimeNow());
        };
        show(FrequencyName, VARIANT(BYTE(Variable::None)));
        show(FrequencyValue, {});
        show(FrequencyUnit, {});
    }
    C001_ReadPrimaryVar m_primary{*this};
    C002_ReadPVCurrentAndPctRange m_current{*this};
    C003_ReadDynVarsAndPVCurrent m_dynamic{*this};
    C033_ReadTransmitterVars m_frequencyVariable{*this};
    C050_ReadDynVarAssignments m_assignments{*this};
    C062T2_ReadAnalogOutputs m_currents{*this};
    C197_ReadPresentFrequency m_frequency{*this};
    C203_ReadEventVarAssignment m_events[2] = {C203_ReadEventVarAssignment{*this}, C203_ReadEventVarAssignment{*this}};
};

// Adds the channel setup for models whose channels can be assigned. Its items have no controls;
// the two getters look them up. A derived constructor must call BindChannels for the command to be
// refreshed.
template <class Kind>
class WithChannels : public HartOutputLevels<Kind> {
public:
    int GetChannelBAssignment() override { return this->AssignmentOf(this->FindItem(m_channels["byChanAssignCodeB"])); }
    int GetChannelCAssignment() override { return this->AssignmentOf(this->FindItem(m_channels["byChanAssignCodeC"])); }

protected:
    void BindChannels() { this->refresh(m_channels, {}); }

private:
    C210_ReadOutputChannelSetup m_channels{*this};
};
}  // namespace

class HartQorGroupOutputLevelsAnalog : public HartOutputLevels<OutputLevelsAnalogGroup> {
public:
    HartQorGroupOutputLevelsAnalog() {
        BindFirstCurrent();
        BindEvents();
    }
};

class HartQorGroupOutputLevelsKavikc : public WithChannels<OutputLevelsKavikcGroup> {
public:
    HartQorGroupOutputLevelsKavikc() {
        BindChannels();
        BindFirstCurrent();
        bind(m_second["sfpAnalogOutLevel"], {Milliamp2Level});
        // The argument is the number of the output, here counted from 1.
        refresh(m_second, {2});
        BindSecondVariable();
        BindEvents();
    }

private:
    C060_ReadAnalogOutAndPctRange m_second{*this};
};

class HartQorGroupOutputLevelsTarn : public HartOutputLevels<OutputLevelsTarnGroup> {
public:
    HartQorGroupOutputLevelsTarn() {
        BindBothCurrents(1);
        BindSecondVariable();
        BindEvents();
    }
};

class HartQorGroupOutputLevelsPike : public WithChannels<OutputLevelsPikeGroup> {
public:
    HartQorGroupOutputLevelsPike() {
        // The generation decides both the numbering of the outputs and the status bytes: the later
        // one has events and outputs together in byStatus19, the earlier one has them spread over
        // bytes 15 and 16.
        const bool isLater = m_transmitter->IsLaterGeneration();
        if (m_transmitter->Is("Kavikc Kaviki Fjorda")) BindChannels();
        BindBothCurrents(isLater ? 1 : 0);
        BindSecondVariable();
        if (isLater) {
            BindDiscreteStates();
            return;
        }
        BindDiscreteEvents(m_status["byStatus16"], 0x08);
        // These bits don't follow one another, so each output is bound singly: the third is in
        // byte 16, below the events, which start at 0x08.
        BindOutputLamp(kDiscreteOutputs[0], m_status["byStatus15"], 0x10);
        BindOutputLamp(kDiscreteOutputs[1], m_status["byStatus15"], 0x20);
        BindOutputLamp(kDiscreteOutputs[2], m_status["byStatus16"], 0x02);
    }
};

class HartQorGroupOutputLevelsFjorda : public WithChannels<OutputLevelsFjordaGroup> {
public:
    HartQorGroupOutputLevelsFjorda() {
        BindFirstCurrent();
        BindDiscreteStates();
        BindChannels();
    }
};

// Built on the view group directly, without HartOutputLevels: no assignments are read, and the
// frequency output's value is the tertiary variable of command 3.
class HartQorGroupOutputLevelsSorn : public OutputLevelsSornGroup {
public:
    HartQorGroupOutputLevelsSorn() {
        bind(m_vars["sfpPVCurrent"], {Milliamp1Level});
        bind(m_vars["sfpPVDataValue"], {Milliamp1Value});
        // With no variable code to go by, the unit code is looked up among the mass units and the
        // volume units.
        bind(m_vars["byPVUnitsCode"], {Milliamp1Unit}, ShowUnitCode{{{L"MassFlowUnit"}, {L"VolFlowUnit"}}});
        bind(m_frequency["sfpFrequency"], {FrequencyLevel});
        bind(m_vars["sfpTVDataValue"], {FrequencyValue});
        bind(m_vars["byTVUnitsCode"], {FrequencyUnit}, ShowUnitCode{{{L"MassTotInvUnit"}, {L"VolTotInvUnit"}}});
    }

private:
    C003_ReadDynVarsAndPVCurrent m_vars{*this};
    C197_ReadPresentFrequency m_frequency{*this};
};

class HartQorGroupOutputLevelsWend : public OutputLevelsWendGroup {
public:
    HartQorGroupOutputLevelsWend() {
        bind(m_assignments["byPVCode"], {Milliamp1Name}, ShowOutputVariable{Milliamp1Value, Milliamp1Unit});
        bind(m_vars["sfpPVCurrent"], {Milliamp1Level});
        bind(m_vars["sfpPVDataValue"], {Milliamp1Value},
             ShowValueOf{m_assignments["byPVCode"], m_vars["byPVUnitsCode"]});
        // The primary variable may be a flow, a temperature or a density, so four tables are
        // offered for its unit code.
        bind(m_vars["byPVUnitsCode"], {Milliamp1Unit},
             ShowUnitCode{{{L"MassFlowUnit", Opc::MassFlowText},
                           {L"VolFlowUnit", Opc::MassFlowText},
                           {L"TemperatureUnit"},
                           {L"DensityUnit"}}});
        bind(m_total["sfpDataValue2"], {FrequencyValue});
        bind(m_total["byUnitsCode2"], {FrequencyUnit},
             ShowUnitCode{{{L"MassTotInvUnit", Opc::MassTotalText}, {L"VolTotInvUnit", Opc::MassTotalText}}});
        // All four arguments name MassTotal, so slot 2 bound above holds it like any other. The
        // unit code then tells whether mass or volume is totalled.
        refresh(m_total, Arguments(4, Variable::MassTotal));
    }

private:
    C003_ReadDynVarsAndPVCurrent m_vars{*this};
    C033_ReadTransmitterVars m_total{*this};
    C050_ReadDynVarAssignments m_assignments{*this};
};

static const OfferGroups<HartQorGroupOutputLevelsAnalog, HartQorGroupOutputLevelsKavikc, HartQorGroupOutputLevelsTarn,
                         HartQorGroupOutputLevelsPike, HartQorGroupOutputLevelsFjorda, HartQorGroupOutputLevelsSorn,
                         HartQorGroupOutputLevelsWend>
    offered;
