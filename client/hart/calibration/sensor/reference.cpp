/*
 * Calibrates the flowing density, the temperature and the viscosity against a reference that the
 * user enters. The groups share m_vars from HartSensorGroup and fill its four slots with what
 * their screen shows, repeating a variable where fewer are needed. PerformCalibration then sends
 * the reference: alone for the flowing density, with a unit for the viscosity, and with the
 * assembly number and a unit for the temperature.
 */
#include "catalogue/units.h"
#include "client/device/displays/numberdisplays.h"
#include "client/hart/calibration/sensor/sensorgroup.h"
#include "client/hart/connect/pressurevariable.h"

using namespace CalibrationControls;

class HartQorGroupCalDensityFD : public HartSensorGroup<CalDensityFDGroup> {
public:
    HartQorGroupCalDensityFD() {
        using namespace FlowingDensityDialog;
        bind(item(Opc::DensityFactor), {Factor});
        BindLights();
        bind(m_vars["sfpDataValue0"], {MassFlow});
        bind(m_vars["byUnitsCode0"], {MassFlowUnit}, ShowUnitCode{L"MassFlowUnit", Opc::MassFlowText});
        // Derived from the upper sensor limit of the mass flow, the variable m_info is asked about
        // below. The unit comes from the same answer and not from m_vars, so number and unit
        // belong together.
        bind(m_info["sfpUpperSensorLimit"], {LeastFlow}, ShowQuarter{});
        bind(m_info["bySensorLimSpanUnitsCode"], {LeastFlowUnit}, ShowUnitCode{L"MassFlowUnit", Opc::MassFlowText});
        bind(m_vars["sfpDataValue1"], {Density});
        bind(m_vars["byUnitsCode1"], {DensityUnit}, ShowUnitCode{L"DensityUnit"});
        // The last two slots are fillers; the binds use slots 0 and 1.
        refresh(m_vars, {Variable::MassFlow, Variable::Density, Variable::MassFlow, Variable::MassFlow});
        refresh(m_info, {Variable::MassFlow});
        if (m_calibrate) whole(*m_calibrate);
    }
    DWORD PerformCalibration(const VARIANT& reference) override {
        return m_calibrate ? execute(*m_calibrate, {reference}) : QOR_E_NOT_SUPPORTED;
    }

private:
    C054_ReadTransmitterVarInfo m_info{*this};
    // Null if the transmitter has no such item, and then PerformCalibration reports that it isn't
    // supported.
    HartCommand* const m_calibrate = item(Opc::FlowingDensityCalValue).command;
};

namespace {
// Ignores the bound item's value and always shows the name of Celsius from the unit table.
struct ShowCelsius : Display {
    DWORD Show(Shown& s) const override {
        return Session().Find(L"TemperatureUnit", L"Name", kCelsius, s.text) ? 0 : QOR_E_CODE_TO_TEXT_FAILED;
    }
};
}  // namespace

template <class Kind, class Command>
class HartTemperatureCal : public HartSensorGroup<Kind> {
public:
    DWORD PerformCalibration(const VARIANT& reference) override {
        // The base puts the assembly number in front, so a reference of 20 goes out as {number,
        // kCelsius, 20}.
        if (m_inCelsius) return this->ExecuteGuarded(m_calibrate, {kCelsius, reference});
        // The reference was entered in the unit on the screen, so that item's value is sent with
        // it. Without a good value the reference would have no known unit, and nothing is sent.
        const ClientSideItem* shown = this->FindItem(m_unit);
        if (!shown || !shown->HasGoodValue()) return QOR_E_ITEM_HAS_NO_DATA;
        return this->ExecuteGuarded(m_calibrate, {shown->GetValue(), reference});
    }

protected:
    explicit HartTemperatureCal(bool inCelsius) : m_inCelsius(inCelsius) {
        using namespace TemperatureCalDialog;
        const ShowUnitCode unit{L"TemperatureUnit"};
        this->BindLights();
        this->bind(this->m_vars["sfpDataValue0"], {Temperature});
        this->bind(m_unit, {TemperatureUnit}, unit);
        // The live temperature keeps the transmitter's unit even when the reference is in Celsius,
        // so the two controls on the same item may differ.
        this->bind(m_unit, {ReferenceUnit}, inCelsius ? DisplayPtr(ShowCelsius{}) : unit);
        this->bind(m_factor["strSensorTempCalFactor_Str14"], {HiddenFactor});
        // Round brackets make four copies of the variable; braces would list 4 itself as a
        // variable.
        this->refresh(this->m_vars, Arguments(4, Variable::Temperature));
        this->whole(m_calibrate);
    }

private:
    const bool m_inCelsius;  // else in the transmitter's unit
    // Can be initialized here because m_vars belongs to the base, which is built first.
    const ItemRef m_unit = this->m_vars["byUnitsCode0"];
    C175_ReadSensorTempCalFactor m_factor{*this};
    Command m_calibrate{*this};
};
class HartQorGroupCalTemperatureOffset
    : public HartTemperatureCal<CalTemperatureOffsetGroup, C247_PerformTempOffsetCal> {
public:
    HartQorGroupCalTemperatureOffset() : HartTemperatureCal(false) {}
};
class HartQorGroupCalTemperatureSlope : public HartTemperatureCal<CalTemperatureSlopeGroup, C248_PerformTempSlopeCal> {
public:
    // The slope takes its reference in Celsius, except on an Ostra, where the transmitter's unit
    // applies as it does for the offset.
    HartQorGroupCalTemperatureSlope() : HartTemperatureCal(!Session().GetTransmitter()->IsOstra()) {}
};

// TrimPoint goes to the transmitter as the first argument: 1 trims the offset, 0 the slope.
template <class Kind, int TrimPoint>
class HartViscosityCal : public HartSensorGroup<Kind> {
public:
    HartViscosityCal() {
        using namespace ViscosityCalDialog;
        C033_ReadTransmitterVars& vars = this->m_vars;
        this->bind(vars["sfpDataValue0"], {Viscosity});
        this->bind(vars["byUnitsCode0"], {ViscosityUnit, ReferenceUnit}, ShowUnitCode{L"ViscosityUnit"});
        this->bind(vars["sfpDataValue1"], {Pressure});
        this->bind(vars["byUnitsCode1"], {PressureUnit}, ShowUnitCode{L"PressureUnit"});
        this->BindLights();
        this->bind(m_info["strViscosityCalFactor_Str14"], {HiddenFactor});
        // Which variable holds the pressure is asked once and fills slots 1 to 3; slot 1 is the
        // one shown.
        const int pressure = PressureVariable();
        this->refresh(vars, {Variable::Viscosity, pressure, pressure, pressure});
        this->whole(m_trim);
    }
    DWORD PerformCalibration(const VARIANT& reference) override {
        // The unit is passed as the item that also feeds ReferenceUnit, so the reference goes out
        // in the unit shown beside it.
        return this->execute(m_trim, {TrimPoint, this->m_vars["byUnitsCode0"], reference});
    }

private:
    C193_ReadViscosityInfo m_info{*this};
    C194_TrimViscosity m_trim{*this};
};
class HartQorGroupCalViscosityOffset : public HartViscosityCal<CalViscosityOffsetGroup, 1> {};
class HartQorGroupCalViscositySlope : public HartViscosityCal<CalViscositySlopeGroup, 0> {};

static const OfferGroups<HartQorGroupCalDensityFD, HartQorGroupCalTemperatureOffset, HartQorGroupCalTemperatureSlope,
                         HartQorGroupCalViscosityOffset, HartQorGroupCalViscositySlope>
    offered;
