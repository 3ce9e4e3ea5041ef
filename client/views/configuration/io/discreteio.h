#pragma once
#include "client/device/kinds/groupbase.h"

namespace DiscreteIODialog {
enum Id : int {
    OutputsBox = 1467,
    Box1 = 2026,
    Assignment1 = 1587,
    Polarity1 = 1594,
    Fault1 = 2421,
    Box2 = 2029,
    Assignment2 = 1589,
    Polarity2 = 1596,
    Fault2 = 2423,
    Box3 = 2032,
    Assignment3 = 1598,
    Polarity3 = 1602,
    Fault3 = 2425,
    InputBox = 1590,
    InputAssignment = 1592,
};
}

struct IConfigDiscreteIO : GroupInterface {
    virtual int GetChannelBAssignment() { return -1; }
    virtual int GetChannelCAssignment() { return -1; }
};
inline constexpr KindFacts kConfigDiscreteIOKind{L"DISCRETE_IO"};
using ConfigDiscreteIOGroup = GroupOf<kConfigDiscreteIOKind, IConfigDiscreteIO, class QorGroupConfigDiscreteIO,
                                      class HartQorGroupConfigDiscreteIO>;
using ConfigDiscreteIOFjordaGroup =
    GroupOf<kConfigDiscreteIOKind, IConfigDiscreteIO, class QorGroupConfigDiscreteIOFjorda,
            class HartQorGroupConfigDiscreteIOFjorda>;
using ConfigDiscreteIOPikeGroup = GroupOf<kConfigDiscreteIOKind, IConfigDiscreteIO, class QorGroupConfigDiscreteIOPike,
                                          class HartQorGroupConfigDiscreteIOPike>;
