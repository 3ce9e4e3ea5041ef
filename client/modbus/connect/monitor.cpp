// Watches the connected transmitter for the status bar and the transmitter object.
#include "client/device/alarms/faults.h"
#include "client/device/connection/session.h"
#include "client/device/connection/transmitter.h"
#include "client/device/kinds/options.h"
#include "platform/base/time.h"

class QorGroupMonitor : public MonitorGroup {
public:
    QorGroupMonitor() {
        bind(m_status);
        for (const AlarmBit& fault : m_faults)
            if (!FindItem(fault.item)) bind(fault.item);
        for (const auto& item : GetItems()) item->isValueRequired = true;  // the status bar shows them
        if (m_isOstra) return;
        for (Register item :
             {kFeatureKey, kApi, kEnhancedDensity, kByteOrder, kUpdateRate, kGas, kLogger, kChannelB, kChannelC})
            bind(item);
    }

    int GetChannelBAssignment() override { return ValueOf(kChannelB); }
    int GetChannelCAssignment() override { return ValueOf(kChannelC); }
    /// API and enhanced density are on when their coils say so.
    DWORD GetFeatureKeyBits(int* out) override {
        DWORD result = GetValue(kFeatureKey, out);
        for (const auto& [coil, option] : {std::pair{kApi, Option::API}, {kEnhancedDensity, Option::EnhancedDensity}}) {
            bool on = false;
            if (!result) result = GetCoil(coil, &on);
            *out = on ? *out | KeyBitOf(option) : *out & ~KeyBitOf(option);
        }
        return result;
    }
    DWORD HasGsv(bool* out) override { return GetCoil(kGas, out); }
    DWORD HasDeviceDataLogging(bool* out) override { return *out = ValueOf(kLogger) >= 0, 0; }
    DWORD IsDiscreteInputAssigned(bool* out) override { return ReadDiscreteInputAssigned(*this, out); }
    DWORD GetFloatingPointByteOrder(int* out) override {
        const ClientSideItem* item = FindItem(kByteOrder);
        return item ? item->GetLongValue(*out) : QOR_E_ITEM_NOT_FOUND;
    }
    DWORD ReadFloatingPointByteOrder(int* out) override {
        ClientSideItem* item = FindItem(kByteOrder);
        if (!item) return *out = Session().GetFloatByteOrder(), 0;       // this model has only one
        item->StoreRead({}, OPC_QUALITY_COMM_FAILURE, CoFileTimeNow());  // the former order must not outlast a failure
        return ReadNumber(kByteOrder, out);
    }
    DWORD RenewFloatingPointByteOrder() override {
        int order = 0;
        return FindItem(kByteOrder) ? ReadNumber(kByteOrder, &order) : 0;
    }

    int GetConnectionStatus() override { return ConnectionStatusOf(FindItem(m_status)); }
    int GetFaultStatus() override { return FaultStatusOf(*this, m_faults); }
    int GetUpdateRateStatus() override {
        using namespace StatusCode;
        const int hertz = ValueOf(kUpdateRate);
        return hertz == 20 ? RateNormal : hertz == 100 ? RateSpecial : RateNotApplicable;
    }

private:
    DWORD GetCoil(Register coil, bool* out) const {
        const ClientSideItem* item = FindItem(coil);
        *out = false;
        return item ? item->GetBoolValue(*out) : 0;
    }
    DWORD ReadNumber(Register item, int* out) {
        ClientSideItem* found = FindItem(item);
        *out = -1;
        if (!found) return QOR_E_ITEM_NOT_FOUND;
        const DWORD result = ReadItems({&found, 1});
        return result ? result : found->GetLongValue(*out);
    }
    const bool m_isOstra = Session().GetTransmitter() && Session().GetTransmitter()->IsOstra();
    const Register m_status = m_isOstra ? Register("wbf30001_TransmitterStatus1") : Register("wbf30420");
    AlarmBits m_bits{*this};
    const std::vector<AlarmBit> m_faults = GetFaultBits(m_bits);
    static constexpr Register kFeatureKey = "wbf45000_FeatureKeyCode", kApi = "b00072_EnableAPI2540",
                              kEnhancedDensity = "b00073_EnableEnhancedDensity",
                              kByteOrder = "wnc40521_FloatingPointByteOrderCode",
                              kUpdateRate = "ns40366_DSPBasicCalcUpdateRate", kGas = "b00078_EnableGasStdVolCalcs",
                              kLogger = "w42801_TriggerStatusCode", kChannelB = "wnc41167_OutputChannelBTypeAssignment",
                              kChannelC = "wnc41168_OutputChannelCTypeAssignment";
};

static const OfferGroups<QorGroupMonitor> offered;
