// What a transmitter tells about itself right after the line is open.
#include "catalogue/openregisters.h"
#include "client/device/access/identityregisters.h"
#include "client/device/connection/transmitter.h"
#include "client/device/kinds/options.h"

namespace {
constexpr Register kType = "wnc40120_DeviceTypeCode", kRevision = Open("w31199_TransmitterSoftwareRevision"),
                   kVersion = "w31200_TransmitterSoftwareVersionNumber";

/// Some transmitters hold 45 for 4.5.
int InHundredths(int version) { return version >= 10 && version < 100 ? version * 10 : version; }

/// With type and revision, which every transmitter has.
template <class Kind>
class Identified : public Kind {
public:
    DWORD GetDeviceTypeCode(int* out) override { return this->GetValue(kType, out); }
    DWORD GetSoftwareRevision(int* revision, int* version) override {
        *version = InHundredths(this->ValueOf(kVersion, 0));
        if (*version < 10) *version = this->ValueOf(kRevision, 0) * 10;
        *revision = *version / 10;
        return *revision ? 0 : QOR_E_ITEM_HAS_NO_DATA;
    }

protected:
    Identified() {
        for (Register item : {kType, kRevision, kVersion}) this->bind(item);
    }
};
}  // namespace

class QorGroupPreConnect : public Identified<PreConnectGroup> {
public:
    QorGroupPreConnect() {
        bind(kCeq);
        for (Register item : kIdentityRegisters)
            if (!FindItem(item)) bind(item);
    }
    DWORD GetCeqNumber(int* out) override {
        GetValue(kCeq, out);  // not every model has one
        return 0;
    }
    DWORD ReadDeviceIdentity() override { return ReadEachItem(); }

private:
    static constexpr Register kCeq = "w45005_CEQNumber";
};

class QorGroupConnectTarn : public Identified<ConnectTarnGroup> {};

class QorGroupConnect : public Identified<FeatureKeyGroup> {
public:
    QorGroupConnect() {
        for (Register item : {kCoreType, kCobaltRevision, kFeatureKey, kByteOrder, kApi, kEnhancedDensity, kGas,
                              kLogger, kChannelB, kChannelC, kOptionBoard})
            bind(item);
    }
    DWORD GetAttachedCoreDeviceType(int* out) override {
        const int type = ValueOf(kCoreType);  // the register is assumed: it may hold anything
        *out = type == DeviceType::Cobalt || type == DeviceType::Nickel ? type : 0;
        return 0;
    }
    DWORD GetAttachedCoreSoftwareRevision(int* out) override {
        const DWORD result = GetValue(m_isOwnCore ? kVersion : kCobaltRevision, out);
        if (m_isOwnCore) *out = InHundredths(*out);
        return result;
    }
    DWORD GetFeatureKeyBits(int* out) override { return GetValue(kFeatureKey, out); }
    DWORD GetFloatingPointByteOrder(int* out) override { return GetValue(kByteOrder, out); }
    DWORD GetOutputOptionBoard(int* out) override {
        GetValue(kOptionBoard, out);
        return 0;
    }
    bool HasApi() override { return IsOn(kApi); }
    bool HasEnhancedDensity() override { return IsOn(kEnhancedDensity); }
    bool HasGsv() override { return IsOn(kGas); }
    bool HasDeviceDataLogging() override { return ValueOf(kLogger) >= 0; }  // the logger is there when it answers
    bool IsDiscreteInputAssigned() override {
        const char channel = DiscreteInputChannel();
        return channel && ValueOf(channel == 'B' ? kChannelB : kChannelC) == ChannelType::DiscreteInput;
    }

private:
    bool IsOn(Register coil) const {
        bool on = false;
        const ClientSideItem* item = FindItem(coil);
        return item && !item->GetBoolValue(on) && on;
    }
    static constexpr Register kCoreType = Open("w31202_CoreProcessorDeviceType"),
                              kCobaltRevision = "w31137_ModelCobaltSoftwareRevision",
                              kFeatureKey = "wbf45000_FeatureKeyCode",
                              kByteOrder = "wnc40521_FloatingPointByteOrderCode", kApi = "b00072_EnableAPI2540",
                              kEnhancedDensity = "b00073_EnableEnhancedDensity", kGas = "b00078_EnableGasStdVolCalcs",
                              kLogger = "w42801_TriggerStatusCode", kChannelB = "wnc41167_OutputChannelBTypeAssignment",
                              kChannelC = "wnc41168_OutputChannelCTypeAssignment",
                              kOptionBoard = "wnc31138_OutputOptionBoard";
    const bool m_isOwnCore = Session().GetTransmitter() && Session().GetTransmitter()->HasEnhancedCore();
};

static const OfferGroups<QorGroupPreConnect, QorGroupConnectTarn, QorGroupConnect> offered;
