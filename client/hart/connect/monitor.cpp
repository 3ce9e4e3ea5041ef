// Watches the connected transmitter for the status bar and the transmitter object.
#include "client/device/alarms/faults.h"
#include "client/device/kinds/options.h"
#include "client/hart/connect/channelassignments.h"

class HartQorGroupMonitor : public MonitorGroup {
public:
    HartQorGroupMonitor() {
        bind(m_status);  // first: every transmitter has it
        for (const AlarmBit& fault : m_faults)
            if (!FindItem(fault.item)) bind(fault.item);
        for (const auto& item : GetItems()) item->isValueRequired = true;  // the status bar shows them
        m_channels.AddChannelItems();
        if (m_featureKey) whole(*m_featureKey.command);
        bind(m_updateRate["byProcessVarUpdateRateCode"]);
        whole(m_gas);
    }

    int GetChannelBAssignment() override { return m_channels.GetChannelBAssignment(); }
    int GetChannelCAssignment() override { return m_channels.GetChannelCAssignment(); }
    DWORD GetFeatureKeyBits(int* out) override {
        if (m_featureKey) return m_featureKey.command->GetNumber("wFeatureKeyBits", out);
        return *out = 0;
    }
    DWORD HasGsv(bool* out) override {
        int enabled = 0;
        const DWORD result = GetValue(m_gas["byEnableGSV"], &enabled);
        *out = enabled != 0;
        return result;
    }
    DWORD IsDiscreteInputAssigned(bool* out) override { return ReadDiscreteInputAssigned(*this, out); }
    DWORD GetFloatingPointByteOrder(int* out) override { return *out = 1, 0; }

    int GetConnectionStatus() override { return ConnectionStatusOf(FindItem(m_status)); }
    int GetFaultStatus() override { return FaultStatusOf(*this, m_faults); }
    int GetUpdateRateStatus() override {
        using namespace StatusCode;
        const int code = ValueOf(m_updateRate["byProcessVarUpdateRateCode"]);
        return code == 0 ? RateNormal : code == 2 ? RateSpecial : RateNotApplicable;
    }

private:
    HartQorGroupFixDOHelper m_channels{*this};
    AlarmBits m_bits{*this};
    const ItemRef m_status = m_bits.bytes["byStatus00"];
    const std::vector<AlarmBit> m_faults = GetFaultBits(m_bits);
    C206_ReadUpdateRateSettings m_updateRate{*this};
    C212_ReadGSVParameters m_gas{*this};
    const ItemRef m_featureKey = item(Opc::FeatureKey);
};

static const OfferGroups<HartQorGroupMonitor> offered;
