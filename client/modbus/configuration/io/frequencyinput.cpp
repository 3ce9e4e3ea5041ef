/*
 * Binds the frequency input's unit, scaling method and scaling factors to their controls. The unit
 * register is bound twice, since rate and total units need different displays.
 */
#include "catalogue/variables.h"
#include "client/device/displays/displays.h"
#include "client/views/configuration/io/frequency.h"

using namespace FrequencyDialog;

class QorGroupConfigFI : public ConfigFIGroup {
public:
    QorGroupConfigFI() {
        bind("wnc41221_FrequencyInputUnitCode", {InputUnits, InputRateUnit}, ShowUnitCode{L"FrequencyInputUnit"});
        // Same register as above, but ShowTotalUnit fills the pulse controls with the total unit
        // for the input's flow variable, not the rate unit.
        bind("wnc41221_FrequencyInputUnitCode", {PulsesUnit, PulseUnit}, ShowTotalUnit{Variable::FrequencyInputFlow});
        bind("wnc41222_FrequencyInputScalingMethod", {Scaling});
        bind("sfp41223_FrequencyInputFrequency", {FrequencyFactor});
        bind("sfp41225_FrequencyInputFlowrate", {InputRateFactor});
        bind("sfp41227_FrequencyInputKFactor", {KFactor});
        bind("sfp41453_FrequencyInputPulsesPerUnit", {PulsesPerUnit});
        bind("sfp41455_FrequencyInputUnitsPerPulse", {UnitsPerPulse});
    }
};

static const OfferGroups<QorGroupConfigFI> offered;
