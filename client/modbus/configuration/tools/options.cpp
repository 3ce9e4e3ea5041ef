#include "client/device/connection/transmitter.h"
#include "client/device/kinds/groups.h"
#include "client/views/configuration/tools/options.ids.h"

class QorGroupConfigTransmitterOptions : public ConfigTransmitterOptionsGroup {
public:
    QorGroupConfigTransmitterOptions() {
        using namespace OptionsDialog;
        const auto t = Session().GetTransmitter();
        bind("b00071_EnableLineVolumeFlowCalcs", {VolumeFlow});
        bind("b00072_EnableAPI2540", {Api});
        bind("b00073_EnableEnhancedDensity", {EnhancedDensity});
        bind("b00074_EnableMeterFingerprinting", {Fingerprinting});
        bind("b00081_EnableCryogenicModulusComp", {Cryogenic});
        bind("b00082_EnableCoriolisPressureComp", {PressureCompensation});
        if (t->Is("Cobalt")) {
            bind("b00075_EnableViscosity", {Viscosity});
            bind("b00084_EnableDrivePowerCompensation", {DrivePower});
            bind("b00085_EnablePulseOutput", {PulseOutput});
        }
        const bool isRecent = (t->IsLarkKavik() || t->Is("Kavikf Kavikp")) && t->GetSoftwareRevision() >= 20;
        if (isRecent || t->Is("Pike") || t->HasEnhancedCore())
            bind(kKey, {FeatureKey});
        else if (ClientSideItem* key = bind(kKey))
            key->isActive = false;  // only for its bits of API and enhanced density
    }
    DWORD WriteFeatureKeyBit(int mask, bool set) override {
        ClientSideItem* key = FindItem(kKey);
        if (const DWORD result = ReadItems({&key, 1})) return result;
        if (const DWORD result = WriteItem(key, VARIANT(set ? ValueOf(key) | mask : ValueOf(key) & ~mask)))
            return result;
        if (const DWORD result = ReadItems({&key, 1})) return result;
        return (ValueOf(key) & mask) == (set ? mask : 0) ? 0 : QOR_S_VALUE_REJECTED;
    }

private:
    static constexpr Register kKey = "wbf45000_FeatureKeyCode";
};

static const OfferGroups<QorGroupConfigTransmitterOptions> offered;
