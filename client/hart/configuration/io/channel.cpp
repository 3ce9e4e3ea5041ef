#include "client/device/group/hartcommand.h"
#include "client/views/configuration/io/channel.h"
#include "client/views/configuration/io/codes.h"

using namespace ChannelDialog;

class HartQorGroupConfigChannel : public ConfigChannelGroup {
public:
    HartQorGroupConfigChannel() {
        // First, since the power of channel A, which goes with all the others, can end the communication.
        bind(m_setup["byChanAssignCodeB"], {TypeB}, byGroup(m_write));
        bind(m_setup["byChanAssignCodeA"], {TypeA}, through(m_write));
        bind(m_setup["byChanAssignCodeC"], {TypeC}, through(m_write));
        bind(m_setup["byPowerSourceCodeA"], {PowerA}, through(m_write));
        bind(m_setup["byPowerSourceCodeB"], {PowerB}, through(m_write));
        bind(m_setup["byPowerSourceCodeC"], {PowerC}, through(m_write));
    }

protected:
    /// The type of channel B: a milliamp output goes with its only power.
    DWORD WriteByGroup(ClientSideItem& type, const VARIANT& code) override {
        type.SetValue(code);
        if (ClientSideItem* power = FindItemByControl(PowerB); power && code.lVal == ChannelType::MilliampOutput)
            power->SetValue(VARIANT(BYTE(ChannelPower::Internal)));
        DWORD result = m_write.CopyRequestFrom(m_setup);
        if (!result) result = m_write.Execute();
        return result ? result : m_setup.ReadResponse();
    }

private:
    C210_ReadOutputChannelSetup m_setup{*this};
    C211_WriteOutputChannelSetup m_write{*this};
};

static const OfferGroups<HartQorGroupConfigChannel> offered;
