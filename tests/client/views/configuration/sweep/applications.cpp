// What the sweep has to be told about the pages for applications and tools.
#include "client/views/configuration/applications/batcher.h"
#include "client/views/configuration/applications/carousel.h"
#include "client/views/configuration/applications/comparators.h"
#include "client/views/configuration/applications/display.h"
#include "client/views/configuration/applications/filling.h"
#include "client/views/configuration/applications/functionblocks.h"
#include "client/views/configuration/applications/printer.h"
#include "client/views/configuration/applications/system.h"
#include "client/views/configuration/tools/alarm.h"
#include "client/views/configuration/tools/options.h"
#include "client/views/configuration/tools/rawregisters.h"
#include "tests/client/views/configuration/sweep/tables.h"

namespace {
// Shared reason for controls listed as untouched, so that each exclusion carries an explanation.
constexpr const char* kOwnTest = "has a test of its own";

TabFacts Batches() {
    using namespace BatcherDialog;
    return {.tab = L"ConfigBatcher", .values = {{FlowSource, "26"}}, .indexes = {Preset}};
}
TabFacts Filling() {
    using namespace FillingDialog;
    // This preset goes with the tab, whereas the presets in the rows at the bottom go with a
    // device.
    return {.tab = L"ConfigFilling", .presets = {{"b00112_Enable3PositionAnalogValve", 1}}};
}
TabFacts Display() {
    using namespace DisplayDialog;
    return {.tab = L"ConfigDisplay",
            .values = {{ScrollRate, "9"}},
            .indexes = {PrecisionVariable},
            .untouched = {{Backlight, kOwnTest}}};
}
TabFacts Printer() {
    using namespace PrinterDialog;
    // 4000040000 lies above the signed 32-bit limit of 2147483647 but below 4294967296, so it fits
    // only an unsigned field of that width. A float would round it to 4000039936, so lost
    // precision shows too.
    return {.tab = L"ConfigPrinter", .values = {{StartNumber, "4000040000"}}};
}
/// Its one edit of the approval must be the one that opens the rest.
TabFacts System() { return {.tab = L"ConfigSystem", .presets = {{"wnc41470_WorldAreaCode", 0}}}; }
TabFacts FunctionBlocks() {
    using namespace FunctionBlocksDialog;
    return {.tab = L"ConfigFunctionBlocks",
            .indexes = {Block},
            .untouched = {{LType, kOwnTest}},
            .uneditable = {{ActualMode, "the block only tells it"}}};
}
TabFacts Options() {
    using namespace OptionsDialog;
    // Options with a test elsewhere are untouched; those that this tab does not let the user
    // change are uneditable. A control belongs in one list or the other, with its reason.
    return {.tab = L"ConfigTransmitterOptions",
            .untouched = {{Api, kOwnTest}, {EnhancedDensity, kOwnTest}, {Batcher, kOwnTest}},
            .uneditable = {{NetOil, "never"}, {PressureCompensation, "on its own tab"}, {Viscosity, "likewise"}}};
}
TabFacts Severities() {
    using namespace AlarmDialog;
    // AlarmCode is both the index of the page and a field with a prescribed value, so it stands in
    // both lists.
    return {.tab = L"ConfigAlarm", .values = {{AlarmCode, "10"}}, .indexes = {AlarmCode}};
}
TabFacts RawRegisters() {
    using namespace RawRegistersDialog;
    TabFacts facts{.tab = L"ConfigModbus"};
    // Indexing the map inserts each id, giving all five the same reason.
    for (const int id : {Location, Type, Length, Address, ValueText}) facts.untouched[id] = kOwnTest;
    return facts;
}

// 0x878 has bits 3, 4, 5, 6 and 11 set and bit 0 clear, so adding custody transfer yields 0x879
// without disturbing the other options.
constexpr int kUsualOptions = 0x878, kCustodyTransfer = 1;
const Presets kApproved = {{kFeatureKey, kUsualOptions | kCustodyTransfer}, {"wnc41470_WorldAreaCode", 1}};
// Takes the presets by value, so the shared list passed in stays unchanged. The new entry goes at
// the end and does not replace an earlier one of the same name.
Presets With(Presets presets, const char* name, double value) {
    presets.emplace_back(name, value);
    return presets;
}

// Must stay below kApproved: objects in one source file are initialized from top to bottom, and
// the rows copy that list while the table is being built. The Pike 64 row differs from the other
// approved ones by its extra protocol preset and its use of the service port; the carousel row has
// a preset of its own instead of the approved set.
const SweepTable table({Batches(),
                        Filling(),
                        Display(),
                        Printer(),
                        System(),
                        FunctionBlocks(),
                        Options(),
                        RawRegisters(),
                        {.tab = L"ConfigEventsPike", .indexes = {ComparatorsDialog::Comparator}},
                        {.tab = L"ConfigCarouselSafety", .untouched = {{CarouselDialog::Comparator, "hidden"}}},
                        Severities()},
                       {{"KavikcCarousel", DeviceType::Kavikc, 37, {{"w45005_CEQNumber", 9692}}, SweepRow::Modbus},
                        {"Pike60Approved", DeviceType::Pike, 60, kApproved, SweepRow::Modbus},
                        {"Pike64Approved", DeviceType::Pike, 64, With(kApproved, "wnc41132_RS485ProtocolSetting", 4),
                         SweepRow::ServicePort},
                        {"Pike70Approved", DeviceType::Pike, 70, kApproved, SweepRow::Modbus},
                        {"FjordaApproved", DeviceType::Fjorda, 20, kApproved, SweepRow::Modbus}},
                       {"ConfigModbus"});
}  // namespace
