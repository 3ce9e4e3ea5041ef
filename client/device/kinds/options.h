// What both protocols tell the same way about a transmitter's options.
#pragma once
#include "client/device/access/groupconnection.h"
#include "client/device/kinds/channeltype.h"
#include "client/device/kinds/connectgroups.h"
#include "shared/qorstore/option.h"

/// The output channel that can serve as the discrete input.
inline char DiscreteInputChannel() {
    const int type = CurrentConnection().GetModel().type;
    return type == DeviceType::Fjorda ? 'B' : type == DeviceType::Kavikc ? 'C' : 0;
}
/// For a monitor group that has just been read.
inline DWORD ReadDiscreteInputAssigned(IMonitor& monitor, bool* out) {
    const char channel = DiscreteInputChannel();
    const int code = channel == 'B' ? monitor.GetChannelBAssignment() : channel ? monitor.GetChannelCAssignment() : 0;
    *out = code == ChannelType::DiscreteInput;
    return code < 0 ? QOR_E_ITEM_HAS_NO_DATA : 0;
}

/// The feature key has a bit for each option up to MeterVerification.
constexpr int KeyBitOf(Option o) { return 1 << int(o); }
/// Those of its bits that mean an option on this model.
constexpr int KeyBitsOf(int deviceType) {
    using enum Option;
    const int all = 2 * KeyBitOf(MeterVerification) - 1,
              sensor = KeyBitOf(FlowOnlyDevice) | KeyBitOf(DensityOnlyDevice), input = KeyBitOf(FrequencyInputOnly),
              function = KeyBitOf(FunctionBlock), diagnostic = KeyBitOf(AdvancedDiagnosticBlock);
    int bits = all & ~(sensor | input | function | diagnostic);
    if (deviceType == DeviceType::Larki || deviceType == DeviceType::Larka) bits |= sensor;
    if (deviceType == DeviceType::Pike) bits |= input;
    if (deviceType == DeviceType::Kavikf) bits |= function;
    if (deviceType == DeviceType::Fjordf) bits |= diagnostic;
    return bits;
}

/// Options out of the feature key.
class FeatureKeyGroup : public ConnectGroup {
public:
    bool HasCustodyTransfer() override { return HasBit(Option::CustodyTransfer); }
    bool IsFlowOnlyDevice() override { return HasBit(Option::FlowOnlyDevice); }
    bool IsDensityOnlyDevice() override { return HasBit(Option::DensityOnlyDevice); }
    bool HasApi() override { return HasBit(Option::API); }
    bool HasEnhancedDensity() override { return HasBit(Option::EnhancedDensity); }
    bool HasDiscreteBatcher() override { return HasBit(Option::DiscreteBatcher); }
    bool HasStandardCurves() override { return HasBit(Option::StandardCurves); }
    bool IsFrequencyInputOnly() override { return HasBit(Option::FrequencyInputOnly); }
    bool HasFunctionBlock() override { return HasBit(Option::FunctionBlock); }
    bool HasAdvancedDiagnosticBlock() override { return HasBit(Option::AdvancedDiagnosticBlock); }
    bool HasNoc() override { return HasBit(Option::NOC); }
    bool HasMeterVerification() override { return HasBit(Option::MeterVerification); }

private:
    bool HasBit(Option option) {
        int key = 0;
        return !GetFeatureKeyBits(&key) && key & KeyBitsOf(CurrentConnection().GetModel().type) & KeyBitOf(option);
    }
};
