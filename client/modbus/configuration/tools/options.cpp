#include "client/device/connection/transmitter.h"
#include "client/views/configuration/tools/options.h"

class QorGroupConfigTransmitterOptions : public ConfigTransmitterOptionsGroup {
public:
    QorGroupConfigTransmitterOptions() {
        using namespace OptionsDialog;
        const auto t = Session().GetTransmitter();
        bind("b00071_EnableLineVolumeFlowCalcs", {VolumeFlow});
        bind(kApi, {Api});
        bind(kEnhancedDensity, {EnhancedDensity});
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
    /// With the option's coil, if it has one. Half a switch is taken back: the status refresh would follow the bit.
    DWORD WriteFeatureKeyBit(int mask, bool set) override {
        ClientSideItem *key = FindItem(kKey), *coil = FindCoil(mask);
        if (const DWORD result = Read(key)) return result;
        if (const DWORD result = coil ? Read(coil) : 0) return result;
        const int formerKey = ValueOf(key), formerCoil = ValueOf(coil);
        DWORD result = Put(key, set ? formerKey | mask : formerKey & ~mask, mask);
        if (!result && coil) result = Put(coil, set, 1);
        if (!result || Read(key)) return result;
        if ((ValueOf(key) ^ formerKey) & mask) Put(key, ValueOf(key) ^ mask, mask);
        if (coil && !Read(coil) && ValueOf(coil) != formerCoil) Put(coil, formerCoil, 1);
        return result;
    }

private:
    ClientSideItem* FindCoil(int mask) const {
        if (mask == 1 << int(Option::API)) return FindItem(kApi);
        return mask == 1 << int(Option::EnhancedDensity) ? FindItem(kEnhancedDensity) : nullptr;
    }
    DWORD Read(ClientSideItem* item) { return ReadItems({&item, 1}); }
    /// Confirmed when the bits of `mask` are read back as they were written.
    DWORD Put(ClientSideItem* item, int value, int mask) {
        if (const DWORD result = WriteItem(item, VARIANT(value))) return result;
        if (const DWORD result = Read(item)) return result;
        return (ValueOf(item) ^ value) & mask ? QOR_S_VALUE_REJECTED : 0;
    }

    static constexpr Register kKey = "wbf45000_FeatureKeyCode", kApi = "b00072_EnableAPI2540",
                              kEnhancedDensity = "b00073_EnableEnhancedDensity";
};

static const OfferGroups<QorGroupConfigTransmitterOptions> offered;
