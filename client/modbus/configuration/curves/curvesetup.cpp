/*
 * Binds two variants of the curve setup page. CurveSetupGroup covers what they share, first the
 * registers that have controls and then those the group merely needs to hold. The nickel variant
 * adds extrapolation switches, special density registers and a reset command. A null result from
 * bind is used to adapt the page where a register yields no item.
 */
#include "client/device/displays/displays.h"
#include "client/views/configuration/curves/curveregisters.h"
#include "client/views/configuration/curves/curvesetup.h"

using namespace Curve;
using namespace CurveSetupDialog;

template <class Kind>
class CurveSetupGroup : public Kind {
protected:
    CurveSetupGroup() {
        // Without an item for the lock there is nothing for the box to show, so it is hidden.
        if (!this->bind(kLock, {Locked})) this->hide({Locked});  // first: it may be lifted for the others
        this->bind(kActive, {ActiveCurve});
        this->bind(kMode, {Derived});
        this->bind(kIndex, {SelectedCurve});
        this->bind(kName, {Name});
        this->bind(kReference, {Reference});
        this->bind(kWaterTemperature, {WaterTemperature});
        this->bind(kWaterDensity, {WaterDensity});
        this->bind(kAlarmLimit, {AlarmLimit});
        this->bind(kSlope, {Slope});
        this->bind(kOffset, {Offset});
        this->bind(kUnit, {ConcentrationUnits});
        this->bind(kUnitText, {SpecialUnit});
        // One temperature unit labels both the reference and the water temperature, while the
        // density unit below serves the water density.
        this->bind(kTemperatureUnit, {ReferenceUnit, WaterTemperatureUnit}, ShowUnitCode{L"TemperatureUnit"});
        this->bind(kDensityUnit, {WaterDensityUnit}, ShowUnitCode{L"DensityUnit"});
        // These are bound without controls, so they have items in the group but no box on this
        // page. CurveTableGroup gives kFitOrder a control.
        for (const Register ofFile : {kRowIndex, kColumnIndex, kTemperature, kDensity, kConcentration,
                                      kReferenceConcentration, kReferenceDensity, kFitOrder})
            this->bind(ofFile);
    }
};

class QorGroupConfigED : public CurveSetupGroup<ConfigEDGroup> {};
class QorGroupConfigEDNickel : public CurveSetupGroup<ConfigEDNickelGroup> {
public:
    QorGroupConfigEDNickel() {
        bind("b00250_EnableDensityLowExtrapolation", {DensityLow});
        bind("b00251_EnableDensityHighExtrapolation", {DensityHigh});
        bind("b00252_EnableTempLowExtrapolation", {TemperatureLow});
        bind("b00253_EnableTempHighExtrapolation", {TemperatureHigh});
        for (const Register ofFile : {kHasSpecialDensities, kSpecialDensityUnit, kSpecialDensity}) bind(ofFile);
        // A reset is a command and not a setting to display, so its item is marked inactive as
        // soon as it exists. If bind yields no item, the ResetAll control is disabled instead.
        if (ClientSideItem* reset = bind(kResetAll))
            reset->isActive = false;
        else
            disable({ResetAll});
    }
};

static const OfferGroups<QorGroupConfigED, QorGroupConfigEDNickel> offered;
