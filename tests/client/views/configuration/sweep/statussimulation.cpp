// What the sweep has to be told about the simulated status.
#include "tests/client/views/configuration/sweep/tables.h"

namespace {
TabFacts StatusSimulation() {
    constexpr int kFirstBox = 2470, kLastBox = 2495;
    TabFacts facts{.tab = L"ConfigStatusSimulation", .presets = {{"b00077_EnableFixedStatusMode", 1}}};
    for (int box = kFirstBox; box <= kLastBox; ++box) facts.converted.insert(box);  // bits of a word
    return facts;
}
const SweepTable table({StatusSimulation()});
}  // namespace
