// For groups whose page follows what the output channels are used for.
#pragma once
#include "catalogue/modbuscatalogue.h"

inline constexpr Register kChannelA = "wnc41166_OutputChannelATypeAssignment",
                          kChannelB = "wnc41167_OutputChannelBTypeAssignment",
                          kChannelC = "wnc41168_OutputChannelCTypeAssignment";
