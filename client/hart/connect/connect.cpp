// What a transmitter tells about itself right after the line is open.
#include "client/device/connection/session.h"
#include "client/device/connection/transmitter.h"
#include "client/device/group/hartcommand.h"
#include "client/device/kinds/options.h"

namespace {
/// With type and revision, which every HART device tells.
template <class Kind>
class Identified : public Kind {
public:
    DWORD GetDeviceTypeCode(int* out) override { return m_identity.GetNumber("byMfgDevTypeCode", out); }
    DWORD GetSoftwareRevision(int* revision, int* version) override {
        const DWORD result = m_identity.GetNumber("bySoftwareRevLevel", revision);
        *version = *revision * 10;
        return result;
    }

protected:
    Identified() {
        this->bind(m_identity["byMfgDevTypeCode"]);
        this->bind(m_identity["bySoftwareRevLevel"]);
        this->bind(m_identity["dwDeviceID"]);
    }

private:
    C000_ReadUniqueID m_identity{*this};
};
}  // namespace

class HartQorGroupPreConnect : public Identified<PreConnectGroup> {
public:
    DWORD GetCeqNumber(int* out) override { return *out = 0; }
};

class HartQorGroupConnectTarn : public Identified<ConnectTarnGroup> {};

class HartQorGroupConnect : public Identified<FeatureKeyGroup> {
public:
    HartQorGroupConnect() {
        bind(m_api["byEnableAPICalcs"]);
        bind(m_optionBoard);
        if (m_featureKey) whole(*m_featureKey.command);
        if (m_transmitter && m_transmitter->IsLaterGeneration()) whole(m_gas);
        whole(m_channels);
    }
    DWORD GetAttachedCoreDeviceType(int* out) override { return GetFeature("wCoreProcessorDeviceType", out); }
    DWORD GetAttachedCoreSoftwareRevision(int* out) override { return GetFeature("wCoreProcessorSoftwareRev", out); }
    DWORD GetFeatureKeyBits(int* out) override { return GetFeature("wFeatureKeyBits", out); }
    DWORD GetFloatingPointByteOrder(int* out) override { return *out = 1, 0; }
    DWORD GetOutputOptionBoard(int* out) override {
        if (FindItem(m_optionBoard)) GetValue(m_optionBoard, out);
        return 0;
    }
    bool HasApi() override {
        const bool isInKey = m_transmitter && m_transmitter->IsApiInFeatureKey();
        return isInKey ? FeatureKeyGroup::HasApi() : ValueOf(m_api["byEnableAPICalcs"], 0) != 0;
    }
    bool HasGsv() override {
        return m_transmitter && m_transmitter->IsLaterGeneration() && ValueOf(m_gas["byEnableGSV"], 0) != 0;
    }
    bool IsDiscreteInputAssigned() override {
        const char channel = DiscreteInputChannel();
        return channel && ValueOf(channel == 'B' ? m_channels["byChanAssignCodeB"] : m_channels["byChanAssignCodeC"]) ==
                              ChannelType::DiscreteInput;
    }

private:
    DWORD GetFeature(std::string_view field, int* out) {
        if (m_featureKey) return m_featureKey.command->GetNumber(field, out);
        return *out = 0;
    }

    const std::shared_ptr<QorTransmitter> m_transmitter = Session().GetTransmitter();
    C216_ReadAPIConfiguration m_api{*this};
    C212_ReadGSVParameters m_gas{*this};
    C210_ReadOutputChannelSetup m_channels{*this};
    const ItemRef m_featureKey = item(Opc::FeatureKey), m_optionBoard = item(Opc::OutputOptionBoard);
};

static const OfferGroups<HartQorGroupPreConnect, HartQorGroupConnectTarn, HartQorGroupConnect> offered;
