/*
 * Connects four pages of the gas wizards to HART commands. Two groups only show units, one writes
 * a special mass unit and one writes the gas density. The writing methods return the first error
 * they meet and zero on success.
 */
#include "client/device/displays/variabledisplays.h"
#include "client/hart/calibration/calibrationgroup.h"
#include "client/hart/connect/pressurevariable.h"
#include "client/views/calibration/wizards/wizards.h"

using namespace GasDialog;

class HartQorGroupGasStart : public GasStartGroup {
public:
    HartQorGroupGasStart() { bind(m_units["byBaseMassTimeUnitsCode"], {TimeUnit}); }

private:
    C130_ReadStaticDataSpecialMassUnits m_units{*this};
};

class HartQorGroupGasSummary : public GasSummaryGroup {
public:
    HartQorGroupGasSummary() { whole(m_write); }
    // The factor passes through text with six decimals and then becomes a four-byte float:
    // 0.45359237 turns into 4.535924e-01. If the text can't be converted, QOR_E_VALUE_OUT_OF_RANGE
    // is returned before anything is sent.
    DWORD WriteSpecialMassUnits(int mass, double factor, int time, const CString& total, const CString& flow) override {
        VARIANT rounded;
        if (FAILED(VariantChangeType(rounded, VARIANT(Format(L"%e", factor)), VT_R4))) return QOR_E_VALUE_OUT_OF_RANGE;
        // The command's order differs from that of the parameters: time goes before the factor,
        // and the flow text before the total text.
        return execute(m_write, {mass, time, rounded, VARIANT(flow), VARIANT(total)});
    }

private:
    C133_WriteStaticDataSpecialMassUnits m_write{*this};
};

class HartQorGroupGasCfgGasProp : public GasCfgGasPropGroup {
public:
    HartQorGroupGasCfgGasProp() {
        bind(m_vars["byUnitsCode0"], {DensityUnit}, ShowUnitCode{L"DensityUnit"});
        bind(m_vars["byUnitsCode1"], {TemperatureUnit}, ShowUnitCode{L"TemperatureUnit"});
        bind(m_vars["byUnitsCode2"], {PressureUnit}, ShowUnitCodeAbsolute{L"PressureUnit"});
        // The order must match the slots bound above: density 0, temperature 1, pressure 2. The
        // repeated pressure variable takes slot 3, which no control uses.
        refresh(m_vars, {Variable::Density, Variable::Temperature, PressureVariable(), PressureVariable()});
    }

private:
    C033_ReadTransmitterVars m_vars{*this};
};

class HartQorGroupGasCfgSummary : public GasCfgSummaryGroup {
public:
    HartQorGroupGasCfgSummary() {
        whole(m_read);
        whole(m_write);
    }
    // Changes one field of a larger request. The request is first filled from m_read and the
    // density is then laid over it; the other way round, the copy would overwrite the new density.
    // An error in either step returns before Execute.
    DWORD WriteGasDensity(float density) override {
        // Lives until the method returns, so copying, changing and sending all happen within one
        // access.
        const DeviceAccess access;
        if (const DWORD r = m_write.CopyRequestFrom(m_read)) return r;
        const DWORD result = m_write.SetItemValue(m_write["sfpGSVGasDensity"].id, VARIANT(density));
        return result ? result : m_write.Execute();
    }

private:
    C212_ReadGSVParameters m_read{*this};
    C213_WriteGSVParameters m_write{*this};
};

static const OfferGroups<HartQorGroupGasStart, HartQorGroupGasSummary, HartQorGroupGasCfgGasProp,
                         HartQorGroupGasCfgSummary>
    offered;
