#pragma once
#include "client/device/kinds/groupbase.h"

namespace ComparatorsDialog {
enum Id : int {
    Comparator = 1975,
    Action = 1977,
    Watched = 1983,
    LowSetpoint = 1981,
    LowUnit = 1985,
    HighSetpoint = 1979,
    HighUnit = 1984,
};
}  // namespace ComparatorsDialog

struct IConfigEventsPike : GroupInterface {
    virtual DWORD SelectProcessComparator(int /*index*/) { return kNotOffered; }
};
inline constexpr KindFacts kConfigEventsPikeKind{L"CONFIG_DISCRETE_EVENTS", Modbus};
using ConfigEventsPikeGroup = GroupOf<kConfigEventsPikeKind, IConfigEventsPike, class QorGroupConfigEventsPike,
                                      class HartQorGroupConfigEventsPike>;
