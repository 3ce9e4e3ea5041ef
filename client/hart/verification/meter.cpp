// The meter's identity and calibration over HART.
#include "catalogue/variables.h"
#include "client/device/connection/transmitter.h"
#include "client/device/group/hartcommand.h"
#include "client/device/kinds/verificationgroups.h"
#include "client/verification/wizard/meter.h"

using namespace MeterDialog;

// Fills the wizard's page about the meter. The constructor settles by the kind of transmitter
// which commands supply the values, and hides the controls that get none.
class HartQorGroupFcfvP1DeviceConfig : public FcfvP1DeviceConfigGroup {
public:
    HartQorGroupFcfvP1DeviceConfig() {
        const auto t = Session().GetTransmitter();
        bind(m_tag["strTag_Pck8"], {Tag});
        bind(m_sensor["dwPVSensorSerialNumber"], {SensorSerial});
        bind(m_flowCal["strSensorFlowCalNumber_Str10"], {FlowCal});
        if (t->Is("Sorn")) {
            hide({TransmitterSerialLabel, TransmitterSerial, SensorModelLabel, SensorModel});
        } else {
            bind(m_assembly["dwFinalAssyNumber"], {TransmitterSerial});
            bind(item(Opc::SensorModel), {SensorModel});
        }
        // With an enhanced core the identity answer supplies the core's number; otherwise it comes
        // from the command behind the feature key row, which may be absent.
        bind(t->HasEnhancedCore() ? m_identity["dwDeviceID"] : FieldOf(Opc::FeatureKey, "dwCoreProcessorHartDeviceID"),
             {CoreId});
        t->Is("Sorn Wend") ? BindCalibrationText() : BindCalibration();
        // A failed bind means there is no zero to show, so the box goes together with its label
        // and unit.
        if (!bind(FieldOf(Opc::ZeroingInfo, "sfpZeroOffset"), {CurrentZero}))
            hide({ZeroBox, CurrentZeroLabel, CurrentZero, CurrentZeroUnit});
        // Hidden for each transmitter, as no command here supplies a factory zero.
        hide({FactoryZeroLabel, FactoryZero, FactoryZeroUnit});
    }
    DWORD GetLowDensityCutoff(CString* text) override { return m_cutoff.Read(*this, text); }
    DWORD WriteLowDensityCutoff(const CString& text) override { return m_cutoff.Write(*this, text); }
    DWORD DescribeCutoffLoan(const CString& former, Loan& loan) override {
        return m_cutoff.DescribeLoan(*this, former, loan);
    }
    int GetLowDensityCutoffUnit() override { return m_cutoff.GetUnit(); }

private:
    // Gets at another field of the command that serves a catalogue row. If the row is missing, the
    // result is an empty reference, which bind receives in place of a field.
    ItemRef FieldOf(Opc row, const char* field) {
        const ItemRef named = item(row);
        return named ? named.command->GetField(field) : ItemRef();
    }
    // For meters whose density calibration is one string: that string is shown and the separate
    // constants, factors and density damping are hidden. The flow damping is then that of the
    // primary variable.
    void BindCalibrationText() {
        bind(m_output["sfpPVDampingValue"], {FlowDamping});
        bind(m_densityCal["strSensorDensityCalNumber_Str14"], {DensityCal});
        hide({MassFactorLabel, MassFactor, DensityFactorLabel, DensityFactor, VolumeFactorLabel, VolumeFactor});
        hide({DensityDampingLabel, DensityDamping, DensityDampingUnit, K1Label, K1, K1Unit, K2Label, K2, K2Unit});
        hide({D1Label, D1, D1Unit, D2Label, D2, D2Unit});
    }
    // The counterpart of BindCalibrationText: the string is hidden and the constants K1, K2, D1
    // and D2 are shown singly.
    void BindCalibration() {
        hide({DensityCalLabel, DensityCal});
        bind(m_flow["sfpDampingValue"], {FlowDamping});
        // Both dampings come from a field of the same name. The variable asked for makes the
        // difference: mass flow here, density in the other command.
        refresh(m_flow, {Variable::MassFlow});
        bind(m_density["sfpDampingValue"], {DensityDamping});
        refresh(m_density, {Variable::Density});
        bind(m_constants["sfpDensCalConstantK1"], {K1});
        bind(m_constants["sfpDensCalConstantK2"], {K2});
        bind(m_constants["sfpDensCalConstantD1"], {D1});
        bind(m_constants["sfpDensCalConstantD2"], {D2});
        bind(item(Opc::MassFactor), {MassFactor});
        bind(item(Opc::VolumeFactor), {VolumeFactor});
        bind(item(Opc::DensityMeterFactor), {DensityFactor});
        // The cutoff has no control in these bindings. Its value is read from one row and written
        // through another; its unit comes from the command that reads the value.
        m_cutoff = {bind(item(Opc::DensityCutoff), {}, through(Opc::DensityCutoffWrite)),
                    bind(FieldOf(Opc::DensityCutoff, "byDensityCutoffUnitsCode"))};
    }

    C000_ReadUniqueID m_identity{*this};
    C013_ReadTagDescriptorDate m_tag{*this};
    C014_ReadPVSensorInfo m_sensor{*this};
    C015_ReadPVOutputInfo m_output{*this};
    C016_ReadFinalAssyNumber m_assembly{*this};
    // Two objects of one command, because each keeps the answer for its own variable.
    C054_ReadTransmitterVarInfo m_flow{*this}, m_density{*this};
    C132_ReadSensorFlowCalNumber m_flowCal{*this};
    C153_ReadSensorDensityCalNumber m_densityCal{*this};
    C198_ReadDensityParameters m_constants{*this};
    // Filled by BindCalibration alone. After BindCalibrationText it stays as default-constructed,
    // and the four cutoff methods pass their calls to it in that state.
    LowDensityCutoff m_cutoff;
};

static const OfferGroups<HartQorGroupFcfvP1DeviceConfig> offered;
