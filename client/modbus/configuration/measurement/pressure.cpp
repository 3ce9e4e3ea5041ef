/*
 * Binds pressure correction registers for four transmitter variants. The helper template binds the
 * two correction factors, the calibration pressure and the unit; each variant hands it the
 * controls that show the unit, then adds its external or milliamp inputs. Compensation and polling
 * are answered from registers that only some variants bind.
 */
#include "client/device/displays/displays.h"
#include "client/views/configuration/measurement/pressure.h"

using namespace PressureDialog;

namespace {
constexpr Register kUnit = "wnc40044_PressureUnitCode", kCompensates = "b00082_EnableCoriolisPressureComp",
                   kPolling = "wnc40302_PollingControlCode1";
}

/// A register that a variant doesn't bind answers "off" and -1.
template <class Kind>
class QorGroupConfigPressureHelper : public Kind {
public:
    bool IsPressureCompensationEnabled() override { return this->ValueOf(kCompensates, 0) != 0; }
    int GetPollingControlCode() override { return this->ValueOf(kPolling); }

protected:
    // The unit controls come from the variant because the pages differ in how many pressures they
    // show: two unit controls at least, four for Tarn.
    explicit QorGroupConfigPressureHelper(Controls unit) {
        // Both factors get the same number of decimals. bind() may give back no item, so the
        // pointer is tested before use.
        for (ClientSideItem* factor : {this->bind("sfp40267_PressureCorrectionFactorForFlow", {FlowFactor}),
                                       this->bind("sfp40269_PressureCorrectionFactorForDensity", {DensityFactor})})
            if (factor) factor->SetPrecision(kFactorDecimals);
        this->bind("sfp40271_FlowCalibrationPressure", {CalPressure});
        this->bind(kUnit, unit, ShowUnitCode{L"PressureUnit"});
    }
    // Kept out of the constructor since two of the four variants have no external pressure to
    // bind.
    void BindExternal() {
        this->bind("sfp40451_External_PressureInput", {External});
        this->bind(kCompensates);
    }
};

class QorGroupConfigPressure : public QorGroupConfigPressureHelper<ConfigPressureGroup> {
public:
    QorGroupConfigPressure() : QorGroupConfigPressureHelper({PressureUnits, CalPressureUnit, ExternalUnit}) {
        BindExternal();
        bind(kPolling);
    }
};
class QorGroupConfigPressureRevLT20 : public QorGroupConfigPressureHelper<ConfigPressureRevLT20Group> {
public:
    // Without the external input, flag and polling register, this page reports compensation as off
    // and the polling code as -1.
    QorGroupConfigPressureRevLT20() : QorGroupConfigPressureHelper({PressureUnits, CalPressureUnit}) {}
};
class QorGroupConfigPressureFBus_PBus_Cobalt
    : public QorGroupConfigPressureHelper<ConfigPressureFBus_PBus_CobaltGroup> {
public:
    QorGroupConfigPressureFBus_PBus_Cobalt()
        : QorGroupConfigPressureHelper({PressureUnits, CalPressureUnit, ExternalUnit}) {
        // The polling register isn't bound, so GetPollingControlCode() answers -1 although
        // compensation can be on.
        BindExternal();
    }
};
class QorGroupConfigPressureTarn : public QorGroupConfigPressureHelper<ConfigPressureTarnGroup> {
public:
    QorGroupConfigPressureTarn()
        : QorGroupConfigPressureHelper({PressureUnits, CalPressureUnit, PressureAt4mAUnit, PressureAt20mAUnit}) {
        bind("sfp40273_PressureInput4Ma_Tarn", {PressureAt4mA});
        bind("sfp40275_PressureInput20Ma_Tarn", {PressureAt20mA});
        // Polling is bound but the compensation flag isn't, so compensation always reads as off
        // here.
        bind(kPolling);
    }
};

static const OfferGroups<QorGroupConfigPressure, QorGroupConfigPressureRevLT20, QorGroupConfigPressureFBus_PBus_Cobalt,
                         QorGroupConfigPressureTarn>
    offered;
