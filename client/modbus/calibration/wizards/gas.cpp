#include "client/device/displays/variabledisplays.h"
#include "client/device/group/fieldlimits.h"
#include "client/modbus/calibration/calibrationgroup.h"
#include "client/views/calibration/wizards/wizards.ids.h"

using namespace GasDialog;

namespace {
constexpr Register kMass = "wnc40132_BaseMassUnit", kTime = "wnc40133_BaseTimeUnitForSpecialMassUnit",
                   kFactor = "sfp40237_SpecialMassUnitConversionFactor", kFlow = "str40052_SpecialMassFlowUnit_Str8",
                   kTotal = "str40056_SpecialMassTotalOrInventUnit_Str8",
                   kDensity = "sfp40453_GSVDensityForCalculation";
}

class QorGroupGasStart : public GasStartGroup {
public:
    QorGroupGasStart() { bind(kTime, {TimeUnit}); }
};

class QorGroupGasSummary : public CalibrationGroup<GasSummaryGroup> {
public:
    QorGroupGasSummary() {
        for (const Register r : {kMass, kTime, kFactor, kFlow, kTotal}) BindAction(r, {});
    }
    /// The labels last: they must not name a unit that wasn't taken.
    DWORD WriteSpecialMassUnits(int mass, double factor, int time, const CString& total, const CString& flow) override {
        for (VARIANT label : {VARIANT(flow), VARIANT(total)})  // else half of the unit would be written
            if (const DWORD r = FitToField(IdOf(kFlow), label)) return r;
        if (const DWORD r = Send(kMass, mass)) return r;
        if (const DWORD r = Send(kTime, time)) return r;
        if (const DWORD r = Send(kFactor, float(factor))) return r;
        if (const DWORD r = Send(kFlow, flow)) return r;
        return Send(kTotal, total);
    }
};

class QorGroupGasCfgGasProp : public GasCfgGasPropGroup {
public:
    QorGroupGasCfgGasProp() {
        bind("wnc40040_DensityUnitCode", {DensityUnit}, ShowUnitCode{L"DensityUnit"});
        bind("wnc40041_TemperatureUnitCode", {TemperatureUnit}, ShowUnitCode{L"TemperatureUnit"});
        bind("wnc40044_PressureUnitCode", {PressureUnit}, ShowUnitCodeAbsolute{L"PressureUnit"});
    }
};

class QorGroupGasCfgSummary : public CalibrationGroup<GasCfgSummaryGroup> {
public:
    QorGroupGasCfgSummary() { BindAction(kDensity, {}); }
    DWORD WriteGasDensity(float density) override { return Send(kDensity, density); }
};

static const OfferGroups<QorGroupGasStart, QorGroupGasSummary, QorGroupGasCfgGasProp, QorGroupGasCfgSummary> offered;
