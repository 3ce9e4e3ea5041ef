// Codes of channels and outputs that pages and groups decide by.
#pragma once

namespace ChannelType {
enum : int { FrequencyOutput = 1, MilliampOutput = 3, DiscreteOutput = 4, DiscreteInput = 5 };
}
namespace ChannelPower {
enum : int { External = 0, Internal = 1 };
}
namespace FaultAction {
enum : int { Upscale = 0, InternalZero = 3, None = 4 };
}
