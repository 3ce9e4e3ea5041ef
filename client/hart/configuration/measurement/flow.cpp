#include "catalogue/settingunits.h"
#include "catalogue/variables.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/hart/configuration/unitwrite.h"
#include "client/views/configuration/measurement/flow.h"

using namespace FlowDialog;

class HartQorGroupConfigFlow : public ConfigFlowGroup {
public:
    HartQorGroupConfigFlow() {
        const auto t = Session().GetTransmitter();
        const bool hasGas = t->IsLaterGeneration();
        bind(m_vars["byUnitsCode0"], {MassUnits}, indexed(m_writeUnits, Variable::MassFlow));
        bind(m_vars["byUnitsCode1"], {VolumeUnits}, indexed(m_writeUnits, Variable::VolumeFlow));
        bind(m_massCutoff["sfpLowFlowCutoff"], {MassCutoff}, through(m_writeCutoff));
        bind(m_massCutoff["byLowFlowCutoffUnitsCode"], {MassCutoffUnit},
             ShowUnitCode{L"MassFlowUnit", Opc::MassFlowText});
        bind(m_volumeCutoff["sfpLowFlowCutoff"], {VolumeCutoff}, through(m_writeCutoff));
        bind(m_volumeCutoff["byLowFlowCutoffUnitsCode"], {VolumeCutoffUnit},
             ShowUnitCode{L"VolFlowUnit", Opc::VolumeFlowText});
        bind(m_info["sfpDampingValue"], {Damping}, through(m_writeDamping));
        bind(m_cal["strSensorFlowCalNumber_Str10"], {CalFactor}, through(m_writeCal));
        bind(item(Opc::FlowDirection), {Direction}, through(Opc::FlowDirectionWrite));
        bind(item(Opc::MassFactor), {MassFactor}, through(Opc::MassFactorWrite));
        bind(item(Opc::VolumeFactor), {VolumeFactor}, through(Opc::VolumeFactorWrite));
        bind(item(Opc::DensityMeterFactor), {DensityFactor}, through(Opc::DensityMeterFactorWrite));
        BindSwitch(hasGas);
        if (hasGas) BindGas();

        const int third = hasGas ? Variable::Density : Variable::VolumeFlow;
        const int massCutoffType = t->IsOstra() ? 2 : 1;
        refresh(m_vars, {Variable::MassFlow, Variable::VolumeFlow, third, third});
        refresh(m_info, {Variable::MassFlow});
        refresh(m_massCutoff, {massCutoffType});
        refresh(m_volumeCutoff, {massCutoffType + 1});
    }

protected:
    DWORD WriteByGroup(ClientSideItem& item, const VARIANT& code) override {
        if (&item == FindItemByControl(GasUnits)) return WriteUnit(item, code, {{"sfpGasStandardVolumeCutoff"}});
        // The flow switch's variable: its setpoint goes along, in the unit of the new one.
        const auto unitRegister = FindUnitRegister(code.lVal);
        const Id unit = unitRegister == FindUnitRegister(Variable::MassFlow)        ? MassUnits
                        : unitRegister == FindUnitRegister(Variable::GasVolumeFlow) ? GasUnits
                                                                                    : VolumeUnits;
        if (const int unitCode = ValueOf(FindItemByControl(unit)); unitCode >= 0)
            FindItemByControl(SwitchUnit)->SetValue(VARIANT(BYTE(unitCode)));
        return WriteUnit(item, code, {});
    }

private:
    void BindGas() {
        bind(m_gas["byEnableGSV"], {VolumeType}, through(m_writeGas));
        bind(m_gas["byGSVFlowUnitsCode"], {GasCutoffUnit, GasUnits},
             ShowUnitCode{L"GasStdVolFlowUnit", Opc::GasFlowText}, byGroup(m_writeGas));
        bind(m_gas["sfpGasStandardVolumeCutoff"], {GasCutoff}, through(m_writeGas));
        bind(m_gas["sfpGSVGasDensity"], {GasDensity}, through(m_writeGas));
        bind(m_vars["byUnitsCode2"], {GasDensityUnit}, ShowUnitCode{L"DensityUnit"});
    }
    void BindSwitch(bool hasVariable) {
        const ItemRef setpoint = item(Opc::FlowSwitch);
        if (!setpoint) return;
        const ItemRef unit = setpoint.command->GetField("byFlowSwitchUnitsCode");
        const ItemRef variable = setpoint.command->GetField("byFlowSwitchVarAssignment");
        bind(setpoint, {SwitchSetpoint}, through(Opc::FlowSwitchWrite));
        if (hasVariable) {
            bind(variable, {SwitchVariable}, byGroup(*item(Opc::FlowSwitchWrite).command));
            bind(unit, {SwitchUnit}, ShowUnitTextForCode{variable});
        } else
            bind(unit, {SwitchUnit}, ShowUnitCode{L"MassFlowUnit", Opc::MassFlowText});
    }

    C033_ReadTransmitterVars m_vars{*this};
    C053_WriteTransmitterVarUnits m_writeUnits{*this};
    C195_ReadSpecifiedLowFlowCutoff m_massCutoff{*this}, m_volumeCutoff{*this};
    C196_WriteSpecifiedLowFlowCutoff m_writeCutoff{*this};
    C054_ReadTransmitterVarInfo m_info{*this};
    C055_WriteTransmitterVarDampingValue m_writeDamping{*this};
    C132_ReadSensorFlowCalNumber m_cal{*this};
    C155_WriteSensorFlowCalNumber m_writeCal{*this};
    C212_ReadGSVParameters m_gas{*this};
    C213_WriteGSVParameters m_writeGas{*this};
};

namespace {
/// Empty while another variable is the primary one, whose damping it is then.
struct ShowFlowDamping : Display {
    DWORD Show(Shown& s) const override {
        return dynamic_cast<IConfigOneFlow&>(s.group).IsFlowPrimary() ? s.item.GetValueText(s.text) : 0;
    }
};
/// A typed damping is meant for it.
struct NamesDampedVariable : Display {
    DWORD Show(Shown&) const override { return 0; }
    bool TellsUnit(const ClientSideItem&, int control) const override { return control == Damping; }
};
}  // namespace

/// The models that measure one flow differ in how they tell and take its unit. The cutoff has one of its own.
template <class Kind>
class OneFlowGroup : public Kind {
protected:
    explicit OneFlowGroup(const std::vector<Units>& units) {
        this->bind(m_setup["sfpMeasuredLowFlowCutoff"], {Cutoff}, Kind::through(m_writeCutoff));
        this->bind(m_setup["byMeasuredLowFlowCutoffUnits"], {CutoffUnit}, ShowUnitCode(units));
        this->bind(m_setup["byFlowDirectionConfigCode"], {Direction}, Kind::through(m_writeDirection));
        this->bind(m_output["sfpPVDampingValue"], {Damping}, ShowFlowDamping{}, Kind::through(m_writeDamping));
        this->bind(m_cal["strSensorFlowCalNumber_Str10"], {CalFactor}, Kind::through(m_writeCal));
    }

private:
    C131_ReadStaticDataSetupParameters m_setup{*this};
    C137_WriteMeasurementLowFlowCutoff m_writeCutoff{*this};
    C134_WriteDirectionConfig m_writeDirection{*this};
    C015_ReadPVOutputInfo m_output{*this};
    C034_WritePVDampingValue m_writeDamping{*this};
    C132_ReadSensorFlowCalNumber m_cal{*this};
    C155_WriteSensorFlowCalNumber m_writeCal{*this};
};

class HartQorGroupConfigFlowSorn : public OneFlowGroup<ConfigFlowSornGroup> {
public:
    HartQorGroupConfigFlowSorn() : OneFlowGroup({{L"MassFlowUnit"}, {L"VolFlowUnit"}}) {
        bind(m_vars["byPVUnitsCode"], {FlowUnits}, through(m_writeUnits));
    }

private:
    C003_ReadDynVarsAndPVCurrent m_vars{*this};
    C044_WritePVUnits m_writeUnits{*this};
};

class HartQorGroupConfigFlowWend : public OneFlowGroup<ConfigFlowWendGroup> {
public:
    HartQorGroupConfigFlowWend()
        : OneFlowGroup({{L"MassFlowUnit", Opc::MassFlowText}, {L"VolFlowUnit", Opc::MassFlowText}}) {
        bind(m_vars["byUnitsCode0"], {FlowUnits}, indexed(m_writeUnits, Variable::MassFlow));
        refresh(m_vars, {Variable::MassFlow, Variable::Temperature, Variable::MassTotal, Variable::Density});
        bind(m_assignments["byPVCode"], {}, NamesDampedVariable{});
    }
    bool IsFlowPrimary() override {
        const int primary = ValueOf(m_assignments["byPVCode"]);
        return primary == Variable::MassFlow || primary == Variable::VolumeFlow;
    }

private:
    C050_ReadDynVarAssignments m_assignments{*this};
    C033_ReadTransmitterVars m_vars{*this};
    C053_WriteTransmitterVarUnits m_writeUnits{*this};
};

static const OfferGroups<HartQorGroupConfigFlow, HartQorGroupConfigFlowSorn, HartQorGroupConfigFlowWend> offered;
