#pragma once
#include "client/device/kinds/groupbase.h"

namespace QuartoDialog {
enum Id : int {
    FTG = 1054,
    FFQ = 1055,
    DTG = 1056,
    DFQ1 = 1057,
    DFQ2 = 1058,
    K3 = 1059,
    D3 = 1046,
    D4 = 1047,
    K4 = 1048,
};
}

inline constexpr KindFacts kConfigQuartoCfgKind{L"CONFIG_QUARTO_CFG"};
using ConfigQuartoCfgGroup =
    GroupOf<kConfigQuartoCfgKind, INothing, class QorGroupConfigQuartoCfg, class HartQorGroupConfigQuartoCfg>;
