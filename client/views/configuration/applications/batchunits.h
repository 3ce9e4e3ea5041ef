// What a batch counts, for the batcher's page and the filler's.
#pragma once
#include "catalogue/variables.h"

inline constexpr int kTwoStages = 2;  ///< of "DBNumberOfStagesCode" and "ValveCfgType"

/// Whether the points at which valves move are set in percent of the target; by the codes of the page's boxes.
inline bool IsByPercent(int flowSource, int configuredBy) {
    constexpr int kPercentOfTarget = 0;
    return configuredBy == kPercentOfTarget && flowSource != Variable::None;
}
