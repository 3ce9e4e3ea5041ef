// Operating conditions and the stiffness test over HART. Command 246 tells all about the test, command 245 steers it.
#include "catalogue/variables.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/statedisplays.h"
#include "client/device/group/hartcommand.h"
#include "client/device/kinds/verificationgroups.h"
#include "client/hart/connect/pressurevariable.h"
#include "client/verification/wizard/pages.h"

namespace {
// Binds the operating conditions for several wizard pages. Kind is the page's group and Dialog the
// set of control names, so one constructor serves dialogs with different numbers.
template <class Kind, class Dialog>
class HartConditions : public ConditionsGroup<Kind> {
protected:
    using Kind::bind, Kind::hide, Kind::refresh;
    // The density unit is passed in as a list because the pages repeat it beside different fields,
    // such as the expected density or the limits.
    explicit HartConditions(Controls densityUnits) {
        const auto t = Session().GetTransmitter();
        const bool isSorn = t->Is("Sorn"), isFlowOnly = t->Is("Sorn Wend");
        // Chooses the source of a quantity: the dynamic variables for a Sorn, otherwise a slot of
        // m_process. Mass flow, for instance, is sfpPVDataValue in the first and sfpDataValue0 in
        // the second.
        const auto field = [&](const char* dynamic, const char* chosen) {
            return isSorn ? m_dynamic.GetField(dynamic) : m_process.GetField(chosen);
        };
        ShowUnitCode flowUnit{L"MassFlowUnit", Opc::MassFlowText};
        if (isFlowOnly) flowUnit.units.push_back({L"VolFlowUnit", Opc::MassFlowText});
        // Comes last since it replaces the whole list, including what the line before may have
        // added. These tables carry no catalogue text.
        if (isSorn) flowUnit.units = {{L"MassFlowUnit"}, {L"VolFlowUnit"}};
        this->m_massFlow = {bind(field("sfpPVDataValue", "sfpDataValue0"), {Dialog::MassFlow}),
                            bind(field("byPVUnitsCode", "byUnitsCode0"), {Dialog::MassFlowUnit}, flowUnit)};
        this->m_density = {bind(field("sfpQVDataValue", "sfpDataValue1"), {Dialog::Density}),
                           bind(field("byQVUnitsCode", "byUnitsCode1"), densityUnits, ShowUnitCode{L"DensityUnit"})};
        this->m_temperature = {
            bind(field("sfpSVDataValue", "sfpDataValue2"), {Dialog::Temperature}),
            bind(field("bySVUnitsCode", "byUnitsCode2"), {Dialog::TemperatureUnit}, ShowUnitCode{L"TemperatureUnit"})};
        // The slots must match the field names bound above: 0 mass flow, 1 density, 2 temperature.
        // Slot 3 is the volume flow; a flow-only meter has none, so temperature is repeated to
        // fill the request.
        if (!isSorn)
            refresh(m_process, {Variable::MassFlow, Variable::Density, Variable::Temperature,
                                isFlowOnly ? Variable::Temperature : Variable::VolumeFlow});
        // Ends the constructor early. Volume flow and pressure get no bindings, and showEachStep
        // isn't called.
        if (isFlowOnly) {
            hide({Dialog::VolumeFlowLabel, Dialog::VolumeFlow, Dialog::VolumeFlowUnit});
            hide({Dialog::PressureLabel, Dialog::Pressure, Dialog::PressureUnit});
            return;
        }
        this->m_volumeFlow = {bind(m_process["sfpDataValue3"], {Dialog::VolumeFlow}),
                              bind(m_process["byUnitsCode3"], {Dialog::VolumeFlowUnit},
                                   ShowUnitCode{L"VolFlowUnit", Opc::VolumeFlowText})};
        this->m_pressure = {bind(m_external["sfpDataValue0"], {Dialog::Pressure}),
                            bind(m_external["byUnitsCode0"], {Dialog::PressureUnit}, ShowUnitCode{L"PressureUnit"})};
        // Only slot 0, the pressure, is bound; the other three codes fill up the request.
        // PressureVariable is asked once, when the group is built.
        refresh(m_external, {PressureVariable(), Variable::VolumeFlow, Variable::Density, Variable::Temperature});
        this->showEachStep();
    }

private:
    C003_ReadDynVarsAndPVCurrent m_dynamic{*this};
    // Two command 33 objects, as the five quantities don't fit into the four slots of one.
    C033_ReadTransmitterVars m_process{*this}, m_external{*this};
};
}  // namespace

class HartQorGroupFcfvP2TestDef : public HartConditions<FcfvP2TestDefGroup, DefinitionDialog> {
public:
    HartQorGroupFcfvP2TestDef() : HartConditions({DefinitionDialog::DensityUnit, DefinitionDialog::ExpectedUnit}) {}
};

// Adds the flow calibration factor to the conditions. It is needed as a number, not on the screen,
// so its text is bound to no control.
class HartQorGroupFcfvP3DataCollect : public HartConditions<FcfvP3DataCollectGroup, RunDialog> {
public:
    HartQorGroupFcfvP3DataCollect()
        : HartConditions(
              {RunDialog::DensityUnit, RunDialog::ExpectedUnit, RunDialog::UpperLimitUnit, RunDialog::LowerLimitUnit}) {
        onDemand(m_flowCal);
    }
    // Reads the text at first need and afterwards works from the item. As long as the item has no
    // good value, each call tries the read again.
    float GetFlowCalFactor() override {
        if (m_flowCalText && !m_flowCalText->HasGoodValue()) m_flowCal.Read();  // once: it doesn't change by itself
        return FlowCalFactorOf(m_flowCalText);
    }

private:
    C132_ReadSensorFlowCalNumber m_flowCal{*this};
    // Must stay below m_flowCal: members are initialised in the order of declaration, and this
    // bind uses that command.
    const ClientSideItem* m_flowCalText = bind(m_flowCal["strSensorFlowCalNumber_Str10"]);
};

// Supplies the transmitter's settings that bear on the test, each as a number through Live. Apart
// from the stiffness limit, the getters take what the refreshed commands last brought and send
// nothing themselves.
class HartQorGroupFcfvP2TestDefSI : public HartConditions<FcfvP2TestDefSIGroup, DefinitionDialog> {
public:
    HartQorGroupFcfvP2TestDefSI() : HartConditions({DefinitionDialog::DensityUnit}) {
        constexpr int kDigitalOutputs = 1;
        // Command 54 answers for the variable asked for, so this damping is that of the
        // temperature.
        refresh(m_damping, {Variable::Temperature});
        refresh(m_cutoff, {kDigitalOutputs});
        refresh(m_constants, {});
        refresh(m_flowing, {});
        refresh(m_compensation, {});
        onDemand(m_test);
    }
    float GetDensityTemperatureCoefficient() override { return Live(m_constants["sfpTempCorrFactorForDensity"]); }
    float GetTemperatureDamping() override { return Live(m_damping["sfpDampingValue"]); }
    float GetLowFlowCutoff() override { return Live(m_cutoff["sfpLowFlowCutoff"]); }
    float GetFlowPressureCorrectionFactor() override { return Live(m_compensation["sfpFlowPressCorrFactor"]); }
    float GetDensityPressureCorrectionFactor() override { return Live(m_compensation["sfpDensityPressCorrFactor"]); }
    float GetFlowCalibrationPressure() override { return Live(m_compensation["sfpZeroPressCorrPoint"]); }
    // Without a value the default 0 applies, and compensation counts as off.
    bool IsPressureCompensationEnabled() override { return ValueOf(m_compensation["byEnablePressCorrCode"], 0) != 0; }
    float GetFlowingDensityFactor() override { return Live(m_flowing["sfpFlowEffectOnDensCorrFactor"]); }
    // Reads the test data first. If that fails, LiveFloat gets a null pointer instead of the item,
    // so a setpoint from an earlier read isn't passed off as current.
    float GetStiffnessLimitSetpoint() override { return LiveFloat(m_test.Read() ? nullptr : m_limit); }
    // The text goes out by command 245, because m_limit was bound through m_write.
    DWORD WriteStiffnessLimitSetpoint(const CString& text) override { return WriteExactText(*this, m_limit, text); }

private:
    // Goes from a command's field to the item made for it, then to its value.
    float Live(const ItemRef& field) const { return LiveFloat(FindItem(field)); }
    C054_ReadTransmitterVarInfo m_damping{*this};
    C188_ReadFlowingDensityParameters m_flowing{*this};
    C195_ReadSpecifiedLowFlowCutoff m_cutoff{*this};
    C198_ReadDensityParameters m_constants{*this};
    C205_ReadPressCompFactors m_compensation{*this};
    C245_WriteMeterVerificationData m_write{*this};
    C246_ReadMeterVerificationData m_test{*this};
    // Declared after both commands it uses. It isn't const, unlike the limit in
    // HartQorGroupFcfvP3Verify, since this group also writes through it.
    ClientSideItem* m_limit = bind(m_test["sfpStiffnessLimitSetpoint"], {}, through(m_write));
};

// Runs the stiffness test on top of the conditions. StiffnessTestGroup owns the item pointers set
// in the constructor and does its work through them; this class only says which fields of command
// 246 they stand for.
class HartQorGroupFcfvP3Verify : public StiffnessTestGroup<HartConditions<FcfvP3VerifyGroup, RunDialog>> {
public:
    HartQorGroupFcfvP3Verify() : StiffnessTestGroup(Controls{RunDialog::DensityUnit}) {
        using namespace StiffnessDialog;
        m_state = bind(m_test["byCurrentAlgorithmState"], {State}, ShowFcfvAlgorithmState{});
        m_progress = bind(m_test["byAlgorithmProgress"], {Percent});
        m_counter = bind(m_test["wValidationCounter"], {Counter});
        // This item and the three after it have no control; they are bound so that the base can
        // get at their values.
        m_abortCode = bind(m_test["byAbortCode"]);
        m_stateAtAbort = bind(m_test["byAlgorithmStateAtAbort"]);
        m_lpoOutOfLimits = bind(m_test["byLPOStiffnessOutOfLimits"]);
        m_rpoOutOfLimits = bind(m_test["byRPOStiffnessOutOfLimits"]);
        // Read from command 246 but written by command 245, which steers the test.
        m_enable = bind(m_test["byEnableMeterVerification"], {}, through(m_write));
        whole(m_write);
    }
    /// Its answer will do: the start reads it anyway.
    DWORD SetOutputStateDuringVerification(int state) override {
        // Command 245 carries the enable code, the output state and the stiffness limit together.
        // The first and last are read just before, so that they go back unchanged.
        if (const DWORD r = m_test.Read()) return r;
        // If the device holds enable code 0 and a limit of 0.04, state 2 is sent as {0, 2, 0.04}.
        // The order of the values is that of the request.
        return execute(m_write, {m_test["byEnableMeterVerification"], state, m_test["sfpStiffnessLimitSetpoint"]});
    }
    // Sends nothing, unlike the method of the same name in HartQorGroupFcfvP2TestDefSI: it gives
    // the limit from the last reading of m_test.
    float GetStiffnessLimitSetpoint() override { return LiveFloat(m_limit); }

private:
    C245_WriteMeterVerificationData m_write{*this};
    C246_ReadMeterVerificationData m_test{*this};
    const ClientSideItem* m_limit = bind(m_test["sfpStiffnessLimitSetpoint"]);
};

// Collects the results of the test and the factory's reference values, all of which come in the
// one answer of command 246.
class HartQorGroupFcfvP4DataCollect : public FcfvP4DataCollectGroup {
public:
    HartQorGroupFcfvP4DataCollect() { whole(m_test); }
    // Fills one set of five quantities, chosen by index. The caller must pass an index of 0 or
    // more and room for at least five numbers; they keep the order of kQuantities, from
    // LPOStiffness at 0 to RPOMass at 4.
    DWORD ReadDataSet(int index, std::span<float> quantities) override {
        static constexpr std::string_view kQuantities[] = {"LPOStiffness", "RPOStiffness", "Damping", "LPOMass",
                                                           "RPOMass"};
        static constexpr std::pair<const char*, const char*> kSets[] = {{"sfpCurrent", "Mean"},
                                                                        {"sfpCurrent", "StdDev"},
                                                                        {"sfp", "FactoryCalAirMean"},
                                                                        {"sfp", "FactoryCalWaterMean"}};
        // There are four sets. From index 4 on the method reports success and leaves the numbers
        // as they were.
        if (index >= std::ssize(kSets)) return 0;
        // Each set is read anew. On an error the numbers are likewise left alone.
        if (const DWORD result = m_test.Read()) return result;
        const auto [before, after] = kSets[index];
        // Field names are put together from three parts: set 1 and quantity 2 give
        // sfpCurrentDampingStdDev, set 3 and quantity 0 give sfpLPOStiffnessFactoryCalWaterMean.
        for (std::size_t q = 0; q < std::size(kQuantities); ++q)
            quantities[q] = LiveFloat(FindItem(m_test.GetField(before + std::string(kQuantities[q]) + after)));
        return 0;
    }

private:
    C246_ReadMeterVerificationData m_test{*this};
};

static const OfferGroups<HartQorGroupFcfvP2TestDef, HartQorGroupFcfvP3DataCollect, HartQorGroupFcfvP2TestDefSI,
                         HartQorGroupFcfvP3Verify, HartQorGroupFcfvP4DataCollect>
    offered;
