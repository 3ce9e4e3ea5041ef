#pragma once
#include "client/device/kinds/groupbase.h"

namespace ChannelDialog {
enum Id : int {
    BoxA = 1578,
    TypeLabelA = 1567,
    TypeA = 1566,
    PowerA = 1573,
    BoxB = 1579,
    TypeB = 1569,
    PowerB = 1575,
    BoxC = 1580,
    TypeC = 1571,
    PowerC = 1577,
};
}

inline constexpr KindFacts kConfigChannelKind{L"CHANNEL"};
using ConfigChannelGroup =
    GroupOf<kConfigChannelKind, INothing, class QorGroupConfigChannel, class HartQorGroupConfigChannel>;
