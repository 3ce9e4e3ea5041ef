// The units of what a batch counts, for the batcher's page and the filler's.
#pragma once
#include "catalogue/variables.h"
#include "platform/base/text.h"

inline constexpr int kTwoStages = 2;  ///< of "DBNumberOfStagesCode" and "ValveCfgType"

inline CString TotalUnitOf(const CString& flowUnit) { return flowUnit.substr(0, flowUnit.find(L'/')); }

/// Of the points at which valves move; by the codes of the page's boxes.
inline CString SetPointUnitOf(const CString& flowUnit, int flowSource, int configuredBy) {
    constexpr int kPercentOfTarget = 0;
    return configuredBy == kPercentOfTarget && flowSource != Variable::None ? L"%" : TotalUnitOf(flowUnit);
}
