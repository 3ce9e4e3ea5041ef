// Watches the connected transmitter for the status bar and the transmitter object.
#include "client/device/kinds/options.h"
#include "client/device/connection/statusbar.h"
#include "client/hart/connect/channelassignments.h"

class HartQorGroupMonitor : public MonitorGroup {
public:
    HartQorGroupMonitor() {
        for (const ItemRef& byte : m_statusBytes) bind(byte);  // first: every transmitter has them
        m_channels.AddChannelItems();
        if (m_featureKey) whole(*m_featureKey.command);
        bind(m_updateRate["byProcessVarUpdateRateCode"]);
        whole(m_gas);
    }

    DWORD ReadChannelBAssignment(int* out) override { return m_channels.ReadChannelBAssignment(out); }
    DWORD ReadChannelCAssignment(int* out) override { return m_channels.ReadChannelCAssignment(out); }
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

    int GetConnectionStatus() override { return ConnectionStatusOf(FindItem(m_statusBytes[0])); }
    int GetFaultStatus() override {
        if (!IsPresent(FindItem(m_statusBytes[0]))) return MonitorGroup::GetFaultStatus();
        StatusBytes bytes;
        for (std::size_t i = 0; i < bytes.size(); ++i) bytes[i] = ValueOf(m_statusBytes[i], 0);
        return FaultStatusOf(bytes);
    }
    int GetUpdateRateStatus() override {
        using namespace StatusCode;
        const int code = ValueOf(m_updateRate["byProcessVarUpdateRateCode"]);
        return code == 0 ? RateNormal : code == 2 ? RateSpecial : RateNotApplicable;
    }

private:
    HartQorGroupFixDOHelper m_channels{*this};
    C048_ReadAddlTransmitterStatus m_status{*this};
    const ItemRef m_statusBytes[7] = {m_status["byStatus00"], m_status["byStatus01"], m_status["byStatus02"],
                                      m_status["byStatus03"], m_status["byStatus04"], m_status["byStatus05"],
                                      m_status["byStatus15"]};
    C206_ReadUpdateRateSettings m_updateRate{*this};
    C212_ReadGSVParameters m_gas{*this};
    const ItemRef m_featureKey = item(Opc::FeatureKey);
};

static const OfferGroups<HartQorGroupMonitor> offered;
