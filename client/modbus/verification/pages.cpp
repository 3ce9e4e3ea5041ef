// Operating conditions, the stiffness test and its data over Modbus.
#include "catalogue/openregisters.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/numberdisplays.h"
#include "client/device/displays/statedisplays.h"
#include "client/device/kinds/verificationgroups.h"
#include "client/verification/wizard/pages.h"
#include <algorithm>

namespace {
// Binds mass flow, volume flow, density, temperature and pressure, each as a pair of value and
// unit. Dialog supplies the control ids, so the definition and run pages share the code as long as
// both name their controls alike.
template <class Kind, class Dialog>
class ModbusConditions : public ConditionsGroup<Kind> {
protected:
    using Kind::bind;
    // The density unit comes as a list because some pages repeat it beside expected values and
    // limits. All those fields then follow one register.
    explicit ModbusConditions(Controls densityUnits) {
        this->m_massFlow = {
            bind("sfp30247_MassFlowRate", {Dialog::MassFlow}),
            bind("wnc40039_StdOrSpclMassFlowRateUnitCode", {Dialog::MassFlowUnit}, ShowUnitCode{L"MassFlowUnit"})};
        this->m_volumeFlow = {
            bind("sfp30253_VolumeFlowRate", {Dialog::VolumeFlow}),
            bind("wnc40042_StdOrSpclVolumeFlowRateUnitCode", {Dialog::VolumeFlowUnit}, ShowUnitCode{L"VolFlowUnit"})};
        this->m_density = {bind("sfp30249_Density", {Dialog::Density}),
                           bind("wnc40040_DensityUnitCode", densityUnits, ShowUnitCode{L"DensityUnit"})};
        this->m_temperature = {
            bind("sfp30251_Temperature", {Dialog::Temperature}),
            bind("wnc40041_TemperatureUnitCode", {Dialog::TemperatureUnit}, ShowUnitCode{L"TemperatureUnit"})};
        const bool isTarn = Session().GetDeviceTypeCode() == DeviceType::Tarn;
        // A Tarn has a pressure register of its own; other models take the external pressure
        // input.
        this->m_pressure = {
            bind(isTarn ? Open("sfp30257_Pressure") : Register("sfp40451_External_PressureInput"), {Dialog::Pressure}),
            bind("wnc40044_PressureUnitCode", {Dialog::PressureUnit}, ShowUnitCode{L"PressureUnit"})};
        // The fields disappear only if the external input could not be bound. On a Tarn they stay
        // in any case.
        if (!this->m_pressure.value && !isTarn)
            this->hide({Dialog::PressureLabel, Dialog::Pressure, Dialog::PressureUnit});
    }
};

// Adds the items of a running test to any Kind. It inherits the constructors, so it can be stacked
// on ModbusConditions, as in QorGroupFcfvP3Verify, or directly on a plain group.
template <class Kind>
class ModbusStiffnessTest : public StiffnessTestGroup<Kind> {
public:
    using StiffnessTestGroup<Kind>::StiffnessTestGroup;

protected:
    using Kind::bind;
    // Not called by this class itself: each derived constructor has to call it, or the m_ items of
    // the test are never set here. Items bound without a control are there for the code, not for
    // display.
    void BindTest() {
        using namespace StiffnessDialog;
        this->m_state = bind("w33001_AlgorithmState", {State}, ShowFcfvAlgorithmState{});
        this->m_abortCode = bind("w33002_AbortCode", {AbortCode});
        this->m_stateAtAbort = bind("w33003_StateAtAbort", {AbortState});
        this->m_lpoOutOfLimits = bind("w33004_StiffnessOutOfLimitsLPO");
        this->m_rpoOutOfLimits = bind("w33005_StiffnessOutOfLimitsRPO");
        this->m_counter = bind("w33017_ZURValidationCounter", {Counter});
        this->m_progress = bind("w33020_AlgorithmProgress", {Percent});
        this->m_enable = bind("w43000_EnableZURVerification");
        this->m_outputState = bind("w43093_OutputStateDuringFCFV");
    }
};

/// Floats that are read together, and only when they are asked for.
template <class Kind>
class FloatBlock : public Kind {
protected:
    // Set inactive first, then bound: the values aren't wanted until ReadBlock asks for them. A
    // register that can't be bound stays in the list as null, so that positions don't shift.
    explicit FloatBlock(std::initializer_list<Register> registers) {
        this->SetInitialActive(false);
        for (const Register& name : registers) m_items.push_back(this->bind(name));
    }
    // Reads all registers and writes them to values in the order of the constructor's list. The
    // span must have exactly as many places as there are registers; a wrong size or a single null
    // item gives QOR_E_ITEM_NOT_FOUND before anything is read. If the read fails, its code is
    // returned and values stays untouched.
    DWORD ReadBlock(std::span<float> values) {
        if (std::ranges::count(m_items, nullptr) || values.size() != m_items.size()) return QOR_E_ITEM_NOT_FOUND;
        if (const DWORD result = this->ReadItems(m_items)) return result;
        std::ranges::transform(m_items, values.begin(), LiveFloat);
        return 0;
    }

private:
    std::vector<ClientSideItem*> m_items;
};
}  // namespace

class QorGroupFcfvP2TestDef : public ModbusConditions<FcfvP2TestDefGroup, DefinitionDialog> {
public:
    QorGroupFcfvP2TestDef() : ModbusConditions({DefinitionDialog::DensityUnit, DefinitionDialog::ExpectedUnit}) {}
};

class QorGroupFcfvP3DataCollect : public ModbusConditions<FcfvP3DataCollectGroup, RunDialog> {
public:
    // Four fields show the density unit on this page: the measured density, the expected one and
    // both limits.
    QorGroupFcfvP3DataCollect()
        : ModbusConditions({RunDialog::DensityUnit, RunDialog::ExpectedUnit, RunDialog::UpperLimitUnit,
                            RunDialog::LowerLimitUnit}) {}
    // The factor is held as text, so the number has to be taken out of the string.
    float GetFlowCalFactor() override { return FlowCalFactorOf(m_flowCalText); }

private:
    const ClientSideItem* m_flowCalText = bind("str40072_FlowCalFactor_Str10");
};

// Besides the conditions this page needs settings for the calculation. They are bound without
// controls by the member initialisers below, which run after the base constructor, so bind is
// ready by then.
class QorGroupFcfvP2TestDefSI : public ModbusConditions<FcfvP2TestDefSIGroup, DefinitionDialog> {
public:
    QorGroupFcfvP2TestDefSI() : ModbusConditions({DefinitionDialog::DensityUnit}) {}
    float GetDensityTemperatureCoefficient() override { return LiveFloat(m_coefficient); }
    float GetTemperatureDamping() override { return LiveFloat(m_damping); }
    float GetLowFlowCutoff() override { return LiveFloat(m_cutoff); }
    float GetFlowPressureCorrectionFactor() override { return LiveFloat(m_flowFactor); }
    float GetDensityPressureCorrectionFactor() override { return LiveFloat(m_densityFactor); }
    float GetFlowCalibrationPressure() override { return LiveFloat(m_calibrationPressure); }
    // GetBoolValue returns zero on success. A missing item, a failed call and a value of false all
    // count as not enabled.
    bool IsPressureCompensationEnabled() override {
        bool on = false;
        return m_compensation && !m_compensation->GetBoolValue(on) && on;
    }
    float GetFdCalDensity() override { return LiveFloat(m_fdDensity); }
    float GetFlowingDensityFactor() override { return LiveFloat(m_fd); }
    float GetStiffnessLimitSetpoint() override {
        // Unlike the getters above, this one reads the item first, so it gives the device's
        // present value. A missing item or a failed read passes null to LiveFloat, and an older
        // value is never returned.
        return LiveFloat(!m_limit || ReadItems({&m_limit, 1}) ? nullptr : m_limit);
    }
    DWORD WriteStiffnessLimitSetpoint(const CString& text) override { return WriteExactText(*this, m_limit, text); }

private:
    ClientSideItem* m_coefficient = bind("sfp40163_DensityTemperatureCoefficient");
    ClientSideItem* m_damping = bind("sfp40191_TemperatureInternalDamping");
    ClientSideItem* m_cutoff = bind("sfp40195_MassFlowCutoffForDigitalOutputs");
    ClientSideItem* m_flowFactor = bind("sfp40267_PressureCorrectionFactorForFlow");
    ClientSideItem* m_densityFactor = bind("sfp40269_PressureCorrectionFactorForDensity");
    ClientSideItem* m_calibrationPressure = bind("sfp40271_FlowCalibrationPressure");
    ClientSideItem* m_compensation = bind("b00082_EnableCoriolisPressureComp");
    ClientSideItem* m_fdDensity = bind("sfp40277_DensityK3");
    ClientSideItem* m_fd = bind("sfp40303_DensityFDCalibration");
    ClientSideItem* m_limit = bind("sfp43147_StiffnessLimitSetpoint");
};

// Stacks the test on the conditions in one group. The density unit control travels through the
// inherited constructor to ModbusConditions; then m_limit is bound, and BindTest comes last.
class QorGroupFcfvP3Verify : public ModbusStiffnessTest<ModbusConditions<FcfvP3VerifyGroup, RunDialog>> {
public:
    QorGroupFcfvP3Verify() : ModbusStiffnessTest(Controls{RunDialog::DensityUnit}) { BindTest(); }
    // Takes the value the item holds, without the separate read that the definition page makes.
    float GetStiffnessLimitSetpoint() override { return LiveFloat(m_limit); }

private:
    const ClientSideItem* m_limit = bind("sfp43147_StiffnessLimitSetpoint");
};

// The test without operating conditions, but with the identity of transmitter and sensor. The
// serial numbers use the same word-swapped display as the meter page.
class QorGroupFCFVStiffness : public ModbusStiffnessTest<FCFVStiffnessGroup> {
public:
    QorGroupFCFVStiffness() {
        using namespace StiffnessDialog;
        bind("dw40048_FinalAssemblyNumber", {TransmitterSerial}, ShowWordSwappedLong{});
        bind("str40425_SensorType_Str16", {SensorModel});
        bind("dw40127_SensorSerialNumber", {SensorSerial}, ShowWordSwappedLong{});
        BindTest();
    }
};

// Holds one data set of 23 floats: the names run from 33101 to 33145 in steps of two, and (33145 -
// 33101) / 2 + 1 = 23. ReadDataSet therefore needs a span of 23 places.
class QorGroupFcfvP4DataCollect : public FloatBlock<FcfvP4DataCollectGroup> {
public:
    QorGroupFcfvP4DataCollect()
        : FloatBlock({"sfp33101", "sfp33103", "sfp33105", "sfp33107", "sfp33109", "sfp33111", "sfp33113", "sfp33115",
                      "sfp33117", "sfp33119", "sfp33121", "sfp33123", "sfp33125", "sfp33127", "sfp33129", "sfp33131",
                      "sfp33133", "sfp33135", "sfp33137", "sfp33139", "sfp33141", "sfp33143", "sfp33145"}) {}
    /// Another master that reads the data, too, moves the index.
    DWORD ReadDataSet(int index, std::span<float> quantities) override {
        constexpr int kTries = 3;
        // The block goes into a buffer first, so the caller's values change only when the index
        // has been confirmed.
        std::vector<float> read(quantities.size());
        for (int tries = 0; tries < kTries; ++tries) {
            if (const DWORD r = SelectDataSet(index)) return r;
            if (const DWORD r = ReadBlock(read)) return r;
            if (const DWORD r = ReadItems({&m_index, 1})) return r;
            // The comma makes the copy first and returns 0 for success.
            if (ValueOf(m_index) == index) return std::ranges::copy(read, quantities.begin()), 0;
        }
        return QOR_E_UNIT_CHANGED;
    }

private:
    DWORD SelectDataSet(int index) { return WriteCode(*this, m_index, index); }
    ClientSideItem* m_index = bind("w43100_ZURVerificationDataSetIndex");
};

// One block of 36 floats: 31 from 33021 to 33081 and five from 43083 to 43091. The span given to
// ReadFrfValues must have that size, and its values follow the order of this list.
class QorGroupFcfvP5DataCollect : public FloatBlock<FcfvP5DataCollectGroup> {
public:
    QorGroupFcfvP5DataCollect()
        : FloatBlock({"sfp33021", "sfp33023", "sfp33025", "sfp33027", "sfp33029", "sfp33031", "sfp33033", "sfp33035",
                      "sfp33037", "sfp33039", "sfp33041", "sfp33043", "sfp33045", "sfp33047", "sfp33049", "sfp33051",
                      "sfp33053", "sfp33055", "sfp33057", "sfp33059", "sfp33061", "sfp33063", "sfp33065", "sfp33067",
                      "sfp33069", "sfp33071", "sfp33073", "sfp33075", "sfp33077", "sfp33079", "sfp33081", "sfp43083",
                      "sfp43085", "sfp43087", "sfp43089", "sfp43091"}) {}
    DWORD ReadFrfValues(std::span<float> values) override { return ReadBlock(values); }
};

static const OfferGroups<QorGroupFcfvP2TestDef, QorGroupFcfvP3DataCollect, QorGroupFcfvP2TestDefSI,
                         QorGroupFcfvP3Verify, QorGroupFCFVStiffness, QorGroupFcfvP4DataCollect,
                         QorGroupFcfvP5DataCollect>
    offered;
