/*
 * Writes what the gas wizard has worked out: a special mass unit, made of five registers, and a
 * gas density. The first and third groups only show units for the pages before. Since the five
 * registers have to agree, WriteSpecialMassUnits checks the labels, reads all the old values and
 * only then writes, so that PutBack can restore them after a failure.
 */
#include "client/device/displays/variabledisplays.h"
#include "client/device/group/fieldlimits.h"
#include "client/modbus/calibration/calibrationgroup.h"
#include "client/views/calibration/wizards/wizards.h"
#include <algorithm>
#include <span>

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
        // No controls: the items exist so that FindItem and Send can reach the registers.
        for (const Register r : {kMass, kTime, kFactor, kFlow, kTotal}) BindAction(r, {});
    }
    /// All or nothing. QOR_E_SYNC_WRITE_FAILED: a part of it may have stayed.
    DWORD WriteSpecialMassUnits(int mass, double factor, int time, const CString& total, const CString& flow) override {
        Setting unit[] = {{kMass, VARIANT(mass)},
                          {kTime, VARIANT(time)},
                          {kFactor, VARIANT(float(factor))},
                          {kFlow, VARIANT(flow)},
                          {kTotal, VARIANT(total)}};  // the labels last: they name the rest
        // Before the first write, so that a label that doesn't fit leaves the device as it was.
        // Both are tested against the flow's field, as both fields are Str8.
        for (VARIANT label : {VARIANT(flow), VARIANT(total)})
            if (const DWORD r = FitToField(IdOf(kFlow), label)) return r;
        // All old values are needed before anything changes; if one can't be read, nothing is
        // written.
        for (Setting& s : unit)
            if (const DWORD r = ReadItemValue(FindItem(s.where), s.before)) return r;
        for (Setting& s : unit)
            if (const DWORD r = Send(s.where, s.wanted)) return PutBack({unit, &s + 1}) ? r : QOR_E_SYNC_WRITE_FAILED;
        return 0;
    }

private:
    struct Setting {
        Register where;
        VARIANT wanted, before = {};
    };
    // True when every setting has its old value again; it ends at the first that can't be
    // restored.
    bool PutBack(std::span<const Setting> settings) {
        return std::ranges::all_of(settings, [this](const Setting& s) {
            VARIANT now;
            // A register that already reads as before isn't written again. One that can't be read
            // is written all the same.
            return (!ReadItemValue(FindItem(s.where), now) && now == s.before) || !Send(s.where, s.before);
        });
    }
};

class QorGroupGasCfgGasProp : public GasCfgGasPropGroup {
public:
    QorGroupGasCfgGasProp() {
        bind("wnc40040_DensityUnitCode", {DensityUnit}, ShowUnitCode{L"DensityUnit"});
        bind("wnc40041_TemperatureUnitCode", {TemperatureUnit}, ShowUnitCode{L"TemperatureUnit"});
        // The pressure is marked as absolute, unlike the plain unit name shown elsewhere for the
        // same code.
        bind("wnc40044_PressureUnitCode", {PressureUnit}, ShowUnitCodeAbsolute{L"PressureUnit"});
    }
};

class QorGroupGasCfgSummary : public CalibrationGroup<GasCfgSummaryGroup> {
public:
    // The density is written but not shown, so its item has no control and isn't read with the
    // group.
    QorGroupGasCfgSummary() { BindAction(kDensity, {}); }
    DWORD WriteGasDensity(float density) override { return Send(kDensity, density); }
};

static const OfferGroups<QorGroupGasStart, QorGroupGasSummary, QorGroupGasCfgGasProp, QorGroupGasCfgSummary> offered;
