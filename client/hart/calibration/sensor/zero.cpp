/*
 * Ties three kinds of flow zeroing page to HART commands. Each constructor binds reply fields to
 * the page's controls, and each action of the page is an override that executes a command and
 * returns its result, where zero means success. All three groups can start a zeroing; only the
 * first can also stop one, restore the factory or prior zero and write the zeroing time. Some of
 * its controls depend on the transmitter, so its constructor tests for a command or a feature
 * before it binds them.
 */
#include "client/hart/calibration/sensor/sensorgroup.h"
#include "client/views/calibration/sensor/factoryzero.h"

using namespace ZeroDialog;

class HartQorGroupCalFlow : public HartSensorGroup<CalFlowGroup> {
public:
    HartQorGroupCalFlow() {
        bind(m_time["wMaxZeroingTime"], {ZeroingTime}, through(m_writeTime));
        // If bind gives nothing back for the limit, its label, box and unit are hidden together,
        // so that no label stays behind without a value.
        if (!bind(m_time["sfpStdDeviationLimit"], {DeviationLimit}, through(m_writeTime)))
            hide({DeviationLimitLabel, DeviationLimit, DeviationLimitUnit});
        if (m_info) {
            whole(*m_info);
            bind(m_info->GetField("sfpStandardDeviation"), {Deviation});
            bind(m_info->GetField("sfpZeroOffset"), {Offset});
        }
        // Both tests are needed: m_info supplies the field, and HasFactoryZero says whether the
        // transmitter has such a zero. If either fails, the value and the RestoreFactory control
        // go together.
        if (m_info && HasFactoryZero())
            bind(m_info->GetField("sfpFactoryZeroOffset"), {FactoryOffset});
        else
            hide({FactoryOffsetLabel, FactoryOffset, FactoryOffsetUnit, RestoreFactory});
        bind(m_flow["sfpDataValue0"], {Flow});
        bind(m_flow["byUnitsCode0"], {FlowUnit}, ShowUnitCode{L"MassFlowUnit", Opc::MassFlowText});
        bind(m_driveGain["sfpDataValue0"], {DriveGain});
        bind(m_identity["byMfgDevTypeCode"], {DriveGainUnit}, ShowPickOffUnit{});
        BindLights();
        refresh(m_flow, {Variable::MassFlow});
        refresh(m_driveGain, {Variable::DriveGain});  // apart: some transmitters don't know it
        showEachStep();
        for (HartCommand* command : std::initializer_list<HartCommand*>{&m_zero, &m_stop, &m_writeInfo})
            whole(*command);
        if (HasFactoryZero()) whole(m_action);
        m_settled = {&m_time, &m_identity};
    }

    DWORD PerformAutoZero() override { return execute(m_zero, {Variable::MassFlow}); }
    DWORD StopAutoZero() override { return execute(m_stop, {0}); }
    // Sends action 11 only if HasFactoryZero holds. Otherwise nothing is sent and the caller gets
    // QOR_E_NOT_SUPPORTED.
    DWORD RestoreFactoryZero() override {
        constexpr int kRestoreFactoryZero = 11;
        return HasFactoryZero() ? execute(m_action, {kRestoreFactoryZero}) : QOR_E_NOT_SUPPORTED;
    }
    // The write carries a unit code next to the offset. The read just before it takes that code
    // from a fresh reply; if the read fails, its error is returned and nothing is written.
    DWORD RestorePriorZero(float offset) override {
        if (!m_info) return QOR_E_NOT_SUPPORTED;
        if (const DWORD r = m_info->Read()) return r;
        return execute(m_writeInfo, {m_info->GetField("byZeroOffsetUnitsCode"), offset});
    }

private:
    C052_SetTransmitterVarZero m_zero{*this};
    C184_StopZeroing m_stop{*this};
    C178_WriteCurrentZeroingInfo m_writeInfo{*this};
    C168_WriteZeroingTime m_writeTime{*this};
    C167_ReadZeroingTime m_time{*this};
    C000_ReadUniqueID m_identity{*this};
    // Two objects of one command type, each with a reply of its own. Each asks for a single
    // variable, so both values are found in slot 0.
    C033T1_ReadTransmitterVars m_flow{*this}, m_driveGain{*this};
    C194_PerformDiagnosticAction m_action{*this};
    // May be null, so the constructor and RestorePriorZero test it before use.
    HartCommand* const m_info = item(Opc::ZeroingInfo).command;
};

class HartQorGroupCalFlowSorn : public HartSensorGroup<CalFlowSornGroup> {
public:
    HartQorGroupCalFlowSorn() {
        bind(m_info["sfpZeroOffset"], {Offset});
        bind(m_dynamic["sfpPVDataValue"], {Flow});
        bind(m_dynamic["byPVUnitsCode"], {FlowUnit}, ShowUnitCode{{{L"MassFlowUnit"}, {L"VolFlowUnit"}}});
        BindLights();
        whole(m_zero);
    }
    DWORD PerformAutoZero() override { return execute(m_zero, {0}); }

private:
    C043_SetPVZero m_zero{*this};
    C003_ReadDynVarsAndPVCurrent m_dynamic{*this};
    C179_ReadCurrentZeroingInfo m_info{*this};
};

class HartQorGroupCalFlowWend : public HartSensorGroup<CalFlowWendGroup> {
public:
    HartQorGroupCalFlowWend() {
        bind(m_vars["sfpDataValue0"], {Flow});
        bind(m_vars["byUnitsCode0"], {FlowUnit},
             ShowUnitCode{{{L"MassFlowUnit", Opc::MassFlowText}, {L"VolFlowUnit", Opc::MassFlowText}}});
        BindLights();
        // The order of this list sets the slots: mass flow comes first, so the binds above read
        // slot 0. The other three variables have no control bound here.
        refresh(m_vars, {Variable::MassFlow, Variable::Temperature, Variable::MassTotal, Variable::Density});
        whole(m_zero);
    }
    DWORD PerformAutoZero() override { return execute(m_zero, {Variable::MassFlow}); }

private:
    C052_SetTransmitterVarZero m_zero{*this};
};

static const OfferGroups<HartQorGroupCalFlow, HartQorGroupCalFlowSorn, HartQorGroupCalFlowWend> offered;
