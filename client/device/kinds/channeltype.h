#pragma once

/// What a channel is used for.
namespace ChannelType {
enum : int { FrequencyOutput = 1, MilliampOutput = 3, DiscreteOutput = 4, DiscreteInput = 5 };
}
