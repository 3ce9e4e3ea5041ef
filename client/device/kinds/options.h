// What both protocols tell the same way about a transmitter's options.
#pragma once
#include "client/device/group/groupconnection.h"
#include "client/device/kinds/connectgroups.h"

/// The output channel that can serve as the discrete input.
constexpr char DiscreteInputChannel(int deviceType) {
    return deviceType == DeviceType::Fjorda ? 'B' : deviceType == DeviceType::Kavikc ? 'C' : 0;
}
inline constexpr int kDiscreteInput = 5;  ///< a channel's assignment
/// For a monitor group that has just been read.
inline DWORD ReadDiscreteInputAssigned(IMonitor& monitor, bool* out) {
    const char channel = DiscreteInputChannel(CurrentConnection().GetModel().type);
    const int code = channel == 'B' ? monitor.GetChannelBAssignment() : channel ? monitor.GetChannelCAssignment() : 0;
    *out = code == kDiscreteInput;
    return code < 0 ? QOR_E_ITEM_HAS_NO_DATA : 0;
}

/// For a group that tells everything once.
inline DWORD StartAndRead(QorGroup& group, HWND window, UINT message) {
    const DWORD result = group.Start(window, message, false);
    return result ? result : group.ReadEachItem();
}

/// The bits of the feature key that mean an option on this model.
constexpr int KeyBitsOf(int deviceType) {
    constexpr int kFlowOnly = 1 << 1, kDensityOnly = 1 << 2, kFrequencyInputOnly = 1 << 7, kFunctionBlock = 1 << 8,
                  kDiagnosticBlock = 1 << 9;
    int bits = 0xFFF & ~(kFlowOnly | kDensityOnly | kFrequencyInputOnly | kFunctionBlock | kDiagnosticBlock);
    if (deviceType == DeviceType::Larki || deviceType == DeviceType::Larka) bits |= kFlowOnly | kDensityOnly;
    if (deviceType == DeviceType::Pike) bits |= kFrequencyInputOnly;
    if (deviceType == DeviceType::Kavikf) bits |= kFunctionBlock;
    if (deviceType == DeviceType::Fjordf) bits |= kDiagnosticBlock;
    return bits;
}

/// Options out of the feature key.
class FeatureKeyGroup : public ConnectGroup {
public:
    DWORD StartForDevice(int deviceType, int, HWND window, UINT message, bool) override {
        m_deviceType = deviceType;
        return StartAndRead(*this, window, message);
    }
    bool HasCustodyTransfer() override { return HasBit(0); }
    bool IsFlowOnlyDevice() override { return HasBit(1); }
    bool IsDensityOnlyDevice() override { return HasBit(2); }
    bool HasApi() override { return HasBit(3); }
    bool HasEnhancedDensity() override { return HasBit(4); }
    bool HasDiscreteBatcher() override { return HasBit(5); }
    bool HasStandardCurves() override { return HasBit(6); }
    bool IsFrequencyInputOnly() override { return HasBit(7); }
    bool HasFunctionBlock() override { return HasBit(8); }
    bool HasAdvancedDiagnosticBlock() override { return HasBit(9); }
    bool HasNoc() override { return HasBit(10); }
    bool HasMeterVerification() override { return HasBit(11); }

protected:
    int m_deviceType = 0;

private:
    bool HasBit(int bit) {
        int key = 0;
        return !GetFeatureKeyBits(&key) && (key & KeyBitsOf(m_deviceType)) >> bit & 1;
    }
};
