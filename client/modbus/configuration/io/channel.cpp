/*
 * Ties the type and power registers of output channels A, B and C to the controls of the channel
 * page, one register to one control.
 */
#include "client/modbus/configuration/io/channels.h"
#include "client/views/configuration/io/channel.h"

using namespace ChannelDialog;

class QorGroupConfigChannel : public ConfigChannelGroup {
public:
    QorGroupConfigChannel() {
        bind(kChannelA, {TypeA});
        bind(kChannelB, {TypeB});
        bind(kChannelC, {TypeC});
        bind("wnc41173_ChannelAPower", {PowerA});
        bind("wnc41174_ChannelBPower", {PowerB});
        bind("wnc41175_ChannelCPower", {PowerC});
    }
};

static const OfferGroups<QorGroupConfigChannel> offered;
