/*
 * Binds four variants of the analog output page. A set of registers and a matching set of controls
 * are passed together to helpers in AnalogOutputs, so the same code serves the primary and the
 * secondary output. The helpers build on one another: range, then range with fault settings, then
 * the primary output with its timeout. The variable's display also fills the unit, limit and span
 * fields that have no register bound here.
 */
#include "client/device/displays/variabledisplays.h"
#include "client/views/configuration/io/analogoutput.h"

using namespace AnalogOutputDialog;

namespace {
// The two constants below are filled by position, so reordering these members silently exchanges
// registers.
struct OutputRegisters {
    Register variable, lower, upper, cutoff, damping, faultAction, faultLevel;
};
// The value at 4 mA is the lower end and comes first, although its address, 40211, is above the
// 40209 used for 20 mA.
constexpr OutputRegisters kFirst = {"wnc40012_PrimaryMAOVariableCode",        "sfp40211_PrimaryVariableAt4mA",
                                    "sfp40209_PrimaryVariableAt20mA",         "sfp40207_FlowCutoffForPrimaryMaOutput",
                                    "sfp40205_AddedDampingOnPrimaryMaOutput", "wnc41113_PrimaryOutputFaultCode",
                                    "sfp41109_PrimaryMaOutputFaultSetting"};
// The range, cutoff and damping addresses lie ten above those of the first output, such as 40221
// against 40211. The fault level does not follow that step: 41111 against 41109.
constexpr OutputRegisters kSecond = {
    "wnc40013_SecondaryVariableCodeHART",       "sfp40221_SecondaryVariableAt4mA",
    "sfp40219_SecondaryVariableAt20mA",         "sfp40217_FlowCutoffForSecondaryMaOutput",
    "sfp40215_AddedDampingOnSecondaryMaOutput", "wnc41114_SecondaryOutputFaultCode",
    "sfp41111_SecondaryMaOutputFaultSetting"};

/// The variable in its box, with its unit and limits in theirs.
struct ShowOutputVariable : ShowVariableFields {
    // Changing the variable affects six unit labels, two sensor limits and the minimum span, so
    // those controls are handed to the base display by field.
    explicit ShowOutputVariable(const Output& o)
        : ShowVariableFields{
              {VariableField::Units,
               {o.lower.unit, o.upper.unit, o.cutoff.unit, o.lowerLimit.unit, o.upperLimit.unit, o.minSpan.unit}},
              {VariableField::SensorLowLimit, {o.lowerLimit.value}},
              {VariableField::SensorHighLimit, {o.upperLimit.value}},
              {VariableField::MinSpan, {o.minSpan.value}}} {}
    // The base display does its work, but its own result is dropped and 0 is returned in every
    // case.
    DWORD Show(Shown& s) const override { return ShowVariableFields::Show(s), 0; }
};

template <class Kind>
class AnalogOutputs : public Kind {
protected:
    // The controls and registers must describe the same output. Passing kPrimary with kSecond
    // would compile and tie one output's boxes to the other's settings.
    void BindRange(const Output& o, const OutputRegisters& r) {
        this->bind(r.variable, {o.variable}, ShowOutputVariable(o));
        this->bind(r.lower, {o.lower.value});
        this->bind(r.upper, {o.upper.value});
        this->bind(r.cutoff, {o.cutoff.value});
        this->bind(r.damping, {o.damping.value});
    }
    // Separate from BindRange because the Tarn variant binds ranges without fault registers.
    void BindWithFault(const Output& o, const OutputRegisters& r) {
        BindRange(o, r);
        this->bind(r.faultAction, {o.faultAction});
        this->bind(r.faultLevel, {o.faultLevel.value});
    }
    // The timeout is a single register, so it is bound once here and not repeated for the
    // secondary output.
    void BindPrimaryWithTimeout() {
        BindWithFault(kPrimary, kFirst);
        this->bind("w40314_LastMeasuredValueFaultTimeout", {FaultTimeout});
    }
};
}  // namespace

class QorGroupConfigAnalogOutput : public AnalogOutputs<ConfigAnalogOutputGroup> {
public:
    QorGroupConfigAnalogOutput() { BindPrimaryWithTimeout(); }
};
class QorGroupConfigAnalogOutputIS : public AnalogOutputs<ConfigAnalogOutputISGroup> {
public:
    // Both outputs get fault settings, and the channel B assignment is added for this variant.
    QorGroupConfigAnalogOutputIS() {
        BindPrimaryWithTimeout();
        BindWithFault(kSecondary, kSecond);
        bind("wnc41167_OutputChannelBTypeAssignment", {ChannelB});
    }
};
class QorGroupConfigAnalogOutputBrent : public AnalogOutputs<ConfigAnalogOutputBrentGroup> {
public:
    // One current output with the valve settings beside it. QorGroupConfigFilling holds the
    // three-position switch too, without a control.
    QorGroupConfigAnalogOutputBrent() {
        BindPrimaryWithTimeout();
        bind("b00112_Enable3PositionAnalogValve", {ThreePositions});
        bind("sfp42509_AnalogValveSetPoint", {ValveSetpoint});
        bind("sfp42527_AnalogValveClosedValue", {ValveClosed});
    }
};
class QorGroupConfigAnalogOutputTarn : public AnalogOutputs<ConfigAnalogOutputTarnGroup> {
public:
    // Binds two outputs by range alone, with no fault action, fault level or timeout.
    QorGroupConfigAnalogOutputTarn() {
        BindRange(kPrimary, kFirst);
        BindRange(kSecondary, kSecond);
    }
};

static const OfferGroups<QorGroupConfigAnalogOutput, QorGroupConfigAnalogOutputIS, QorGroupConfigAnalogOutputBrent,
                         QorGroupConfigAnalogOutputTarn>
    offered;
