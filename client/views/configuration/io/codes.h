// Codes of channels and outputs that pages and groups decide by.
#pragma once
#include "client/device/kinds/channeltype.h"

namespace ChannelPower {
enum : int { External = 0, Internal = 1 };
}
namespace FaultAction {
enum : int { Upscale = 0, InternalZero = 3, None = 4 };
}
