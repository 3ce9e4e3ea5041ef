/*
 * Calibrates flowing density, temperature and viscosity against a reference that the user types
 * in. ReferenceGroup holds the common course: write the reference, check that its unit is still
 * the one shown, then set the start coil. The classes below it choose the registers and bind what
 * the dialog shows. Offset and slope of a quantity share everything but the coil.
 */
#include "client/device/displays/numberdisplays.h"
#include "client/modbus/calibration/sensor/sensorgroup.h"

using namespace CalibrationControls;

template <class Kind>
class ReferenceGroup : public SensorGroup<Kind> {
public:
    // Stops at the first error and returns it. The coil comes last, so a calibration never starts
    // here with a reference that wasn't accepted or whose unit has changed.
    DWORD PerformCalibration(const VARIANT& reference) override {
        ClientSideItem* unit = this->FindItemByControl(ReferenceUnit);
        // Taken before the write: this is the unit that the user saw while typing. If the code was
        // 32 then and Check finds 33, the number would mean something else, and the start is
        // withheld.
        const Expectations typedIn = {{unit, QorGroup::ValueOf(unit)}};
        if (const DWORD r = this->Send(m_reference, reference)) return r;
        // The number has gone without its unit, which another master may have changed just before.
        const DWORD result = this->Check(typedIn);
        return result ? result : this->Switch(true);
    }

protected:
    ReferenceGroup(Register reference, Register start) : SensorGroup<Kind>(start), m_reference(reference) {
        // SensorGroup has already tied Calibrate to the coil; this ties it to the reference as
        // well, since the button needs both registers.
        this->BindAction(reference, {Calibrate});
    }

private:
    const Register m_reference;
};

class QorGroupCalDensityFD : public ReferenceGroup<CalDensityFDGroup> {
public:
    QorGroupCalDensityFD()
        : ReferenceGroup(Open("sfp4xxxx_FlowingDensityReference"), Open("b0xxxx_CalibrateFlowingDensity")) {
        using namespace FlowingDensityDialog;
        const auto t = Session().GetTransmitter();
        // An Ostra of revision 35 shows K3, one of revision 36 the flowing density factor, as do
        // the transmitters of other families.
        const bool hasK3 = t->IsOstra() && t->GetSoftwareRevision() < 36;
        bind(hasK3 ? Register("sfp40277_DensityK3") : Register("sfp40303_DensityFDCalibration"), {Factor});
        bind("sfp30247_MassFlowRate", {MassFlow});
        // No register holds the least flow: it is derived from the sensor's high limit by the
        // display.
        bind("sfp30165_HighMassFlowLimitOfSensor", {LeastFlow}, ShowQuarter{});
        // Both flows are in the same unit, so one code labels the two.
        bind("wnc40039_StdOrSpclMassFlowRateUnitCode", {MassFlowUnit, LeastFlowUnit}, ShowUnitCode{L"MassFlowUnit"});
        BindDensity();
    }
};

template <class Kind>
class TemperatureCal : public ReferenceGroup<Kind> {
protected:
    // The reference register is the same for offset and slope; only the coil passed in tells the
    // device which of them to calibrate.
    explicit TemperatureCal(Register start) : ReferenceGroup<Kind>(Open("sfp4xxxx_TemperatureReference"), start) {
        this->bind("sfp30251_Temperature", {TemperatureCalDialog::Temperature});
        // This item also serves ReferenceUnit, by which PerformCalibration finds the unit to
        // check. Without that control here, a change of unit would go unnoticed.
        this->bind("wnc40041_TemperatureUnitCode", {TemperatureCalDialog::TemperatureUnit, ReferenceUnit},
                   ShowUnitCode{L"TemperatureUnit"});
        // The device gives slope and offset together as one text, so both temperature groups bind
        // the same register.
        this->bind("str40080_TemperatureCalSlopeAndOffset_Str16", {HiddenFactor});
    }
};
class QorGroupCalTemperatureOffset : public TemperatureCal<CalTemperatureOffsetGroup> {
public:
    QorGroupCalTemperatureOffset() : TemperatureCal(Open("b0xxxx_CalibrateTemperatureOffset")) {}
};
class QorGroupCalTemperatureSlope : public TemperatureCal<CalTemperatureSlopeGroup> {
public:
    QorGroupCalTemperatureSlope() : TemperatureCal(Open("b0xxxx_CalibrateTemperatureSlope")) {}
};

template <class Kind>
class ViscosityCal : public ReferenceGroup<Kind> {
protected:
    // Built like TemperatureCal, with the pressure and its unit besides. The pressure is for
    // display and takes no part in the calibration's writes.
    explicit ViscosityCal(Register start) : ReferenceGroup<Kind>(Open("sfp4xxxx_ViscosityReference"), start) {
        using namespace ViscosityCalDialog;
        this->bind(Open("sfp30255_Viscosity"), {Viscosity});
        // As with temperature, the code labels the measured value and the reference, and is the
        // unit that gets checked.
        this->bind("wnc40043_ViscosityUnitCode", {ViscosityUnit, ReferenceUnit}, ShowUnitCode{L"ViscosityUnit"});
        this->bind(Open("sfp30257_Pressure"), {Pressure});
        this->bind("wnc40044_PressureUnitCode", {PressureUnit}, ShowUnitCode{L"PressureUnit"});
        this->bind("str40088_ViscosityCalFactor_Str14", {HiddenFactor});
    }
};
class QorGroupCalViscosityOffset : public ViscosityCal<CalViscosityOffsetGroup> {
public:
    QorGroupCalViscosityOffset() : ViscosityCal(Open("b0xxxx_CalibrateViscosityOffset")) {}
};
class QorGroupCalViscositySlope : public ViscosityCal<CalViscositySlopeGroup> {
public:
    QorGroupCalViscositySlope() : ViscosityCal(Open("b0xxxx_CalibrateViscositySlope")) {}
};

static const OfferGroups<QorGroupCalDensityFD, QorGroupCalTemperatureOffset, QorGroupCalTemperatureSlope,
                         QorGroupCalViscosityOffset, QorGroupCalViscositySlope>
    offered;
