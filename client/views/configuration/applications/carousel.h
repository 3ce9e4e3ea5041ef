#pragma once
#include "client/device/kinds/groupbase.h"

namespace CarouselDialog {
enum Id : int {
    TargetVariable = 1953,
    TargetType = 1956,
    TargetSetpoint = 1958,
    TargetUnit = 1959,
    HighVariable = 1961,
    HighType = 1963,
    HighSetpoint = 1965,
    HighUnit = 1966,
    LowVariable = 1254,
    LowType = 1256,
    LowSetpoint = 1258,
    LowUnit = 1259,
    Timeout = 1264,
    AlarmOverride = 1263,
    InhibitSlugFlow = 1951,
    Comparator = 1975,  ///< hidden: it is always the first
};
}  // namespace CarouselDialog

inline constexpr KindFacts kConfigCarouselSafetyKind{L"CAROUSEL SAFETY"};
using ConfigCarouselSafetyGroup = GroupOf<kConfigCarouselSafetyKind, INothing, class QorGroupConfigCarouselSafety>;
