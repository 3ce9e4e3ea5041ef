// What the sweep has to be told about the pages for petroleum tables and enhanced density.
#include "client/views/configuration/curves/api.h"
#include "client/views/configuration/curves/curvesetup.h"
#include "client/views/configuration/curves/curvetable.h"
#include "tests/client/views/configuration/sweep/tables.h"

namespace {
// Setup presets this to 4 and Table to 3, so neither page can do with the other's preset.
constexpr const char* kMode = "wnc40524_EnhancedDensityMode";

TabFacts Api() {
    using namespace ApiDialog;
    return {.tab = L"ConfigApi",
            .presets = {{"wnc40351_API2540CTLTableType", 100},
                        {"wnc40041_TemperatureUnitCode", 32},
                        {"wnc40040_DensityUnitCode", 92}},
            .untouched = {{Families, "it changes the transmitter's units, and has its own test"}}};
}
TabFacts Setup() {
    using namespace CurveSetupDialog;
    // Derived is tried with 6 instead of the first other value; ValuesFor falls back to the other
    // values if 6 is showing already, or if a choice doesn't offer it. A message is matched by a
    // part of its text, so this needn't be the whole wording.
    return {.tab = L"ConfigEDTab1",
            .presets = {{kMode, 4}, {"wnc40570_CurveNConcUnitsCode", 253}},
            .values = {{Derived, "6"}},
            .putBack = {Locked},
            .untouched = {{SelectedCurve, "an index that Apply writes: it has its own test"}},
            .uneditable = {{Slope, "behind a button: it has its own test"}, {Offset, "likewise"}},
            .messages = {L"busy for up to 60 seconds"}};
}
TabFacts Table() {
    using namespace CurveTableDialog;
    TabFacts facts{.tab = L"ConfigEDTab2",
                   .presets = {{kMode, 3}, {"b00085_EnableLockedEDCurves", 0}},
                   .uneditable = {{SelectedCurve, "only shown"}, {FitResult, "only shown"}}};
    const auto leaveOut = [&](const Cells& cells) {
        for (const int cell : cells) facts.untouched[cell] = "one Apply each would take long: see the table's test";
    };
    for (const Cells* cells :
         {&kTemperatures, &kConcentrations, &kReferenceConcentrations, &kReferenceDensities, &kSpecialDensities})
        leaveOut(*cells);
    // The densities are rows, each a Cells of its own, unlike the single lists above.
    for (const Cells& row : kDensities) leaveOut(row);
    // One density cell, in row 1 and column 2 counted from 0, stays in the sweep. This has to come
    // after the loop, which would enter it again.
    facts.untouched.erase(kDensities[1][2]);
    return facts;
}

const SweepTable table({Api(), Setup(), Table()});
}  // namespace
