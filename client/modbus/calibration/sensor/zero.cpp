/*
 * Zeroes the flow signal, and can put back an earlier zero or the factory's. Starting and stopping
 * are writes to the same coil through SensorGroup, whereas both ways of restoring write the offset
 * register directly. The constructor fits the dialog to the transmitter: what it doesn't have is
 * hidden or disabled.
 */
#include "client/modbus/calibration/sensor/sensorgroup.h"
#include "client/views/calibration/sensor/factoryzero.h"
#include <cmath>

using namespace ZeroDialog;

class QorGroupCalFlow : public SensorGroup<CalFlowGroup> {
public:
    QorGroupCalFlow() : SensorGroup("b00005_PerformAutoFlowZero") {
        bind("w40136_MaxZeroTime", {ZeroingTime});
        bind(kOffset, {Offset});
        bind(Open("sfp3xxxx_ZeroDeviation"), {Deviation});
        if (Session().GetTransmitter()->IsOstra()) {
            // Only an Ostra gives a limit and says why a zero failed; for others the limit is
            // hidden with its label and unit.
            bind(Open("sfp4xxxx_ZeroDeviationLimit"), {DeviationLimit});
            BindBit(Alarm::ZeroTooLow, TooLow);
            BindBit(Alarm::ZeroTooHigh, TooHigh);
            BindBit(Alarm::ZeroTooNoisy, TooNoisy);
        } else {
            hide({DeviationLimitLabel, DeviationLimit, DeviationLimitUnit});
        }
        // Three cases: without a factory zero its controls are hidden; with one but no register
        // number for it, only the button is disabled; else the value is bound and shown.
        if (!HasFactoryZero())
            hide({FactoryOffsetLabel, FactoryOffset, FactoryOffsetUnit, RestoreFactory});
        else if (!bind(kFactoryOffset, {FactoryOffset}))
            disable({RestoreFactory});
        bind("sfp30247_MassFlowRate", {Flow});
        bind("wnc40039_StdOrSpclMassFlowRateUnitCode", {FlowUnit}, ShowUnitCode{L"MassFlowUnit"});
        bind("sfp30291_DriveGain", {DriveGain});
        // The drive gain has no unit code, so its unit is derived from the type of device.
        bind("wnc40120_DeviceTypeCode", {DriveGainUnit}, ShowPickOffUnit{});
    }
    DWORD PerformAutoZero() override { return Switch(true); }
    DWORD StopAutoZero() override { return Switch(false); }
    // The caller has to remember the prior zero; this group keeps none.
    DWORD RestorePriorZero(float offset) override { return Send(kOffset, offset); }
    // Reads the factory zero at this moment rather than using the one on the screen. A failed read
    // is returned as it is, and a NaN or an infinity is refused, so that neither reaches the
    // offset.
    DWORD RestoreFactoryZero() override {
        VARIANT offset;
        const DWORD result = ReadItemValue(FindItem(kFactoryOffset), offset);
        return result ? result : std::isfinite(offset.fltVal) ? Send(kOffset, offset) : QOR_E_VALUE_OUT_OF_RANGE;
    }

private:
    static constexpr Register kOffset = "sfp40233_FlowSignalOffsetAtZeroFlow",
                              kFactoryOffset = Open("sfp3xxxx_FactoryZero");
};

static const OfferGroups<QorGroupCalFlow> offered;
