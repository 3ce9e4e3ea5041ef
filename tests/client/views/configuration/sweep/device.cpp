// What the sweep has to be told about the pages for the device and its port.
#include "client/views/configuration/device/comm.h"
#include "client/views/configuration/device/device.h"
#include "tests/client/views/configuration/sweep/tables.h"

namespace {
// One reason for five controls on two pages. PageSweep drops an untouched control from its inputs,
// so no round edits it.
constexpr const char* kMoves = "it moves the transmitter; see device.cpp";

TabFacts Device() {
    using namespace DeviceDialog;
    // ResponseTime may also change settings whose names begin with either of the two words, so it
    // is applied in a round of its own. UpdateRate is converted, so its setting needn't hold the
    // number that was entered. Those in putBack get their former values again once the rounds are
    // over.
    return {.tab = L"ConfigDevice",
            .presets = {{"wnc41169_BurstVariable1", 251},
                        {"wnc41170_BurstVariable2", 251},
                        {"wnc41171_BurstVariable3", 251},
                        {"wnc41172_BurstVariable4", 251}},
            .values = {{BurstCommand, "33"}},
            .sideEffects = {{ResponseTime, "sfp41061 sfp41063"}},
            .converted = {UpdateRate},
            .putBack = {Burst, DisableAscii, WriteProtection},
            .untouched = {{HartAddress, kMoves}, {OstraHartAddress, kMoves}, {ModbusAddress, kMoves}},
            .uneditable = {{OptionBoard, "it is only told"},
                           {FaultIndicator, "likewise"},
                           {WriteProtectAction, "its codes aren't known"}},
            .mayBeEmpty = {BurstCommand, BurstVariable1, BurstVariable2, BurstVariable3, BurstVariable4},
            .messages = {L"After writing the tag"}};
}
TabFacts Port() {
    using namespace CommDialog;
    return {.tab = L"ConfigComm", .untouched = {{ProtocolBox, kMoves}, {BaudRateBox, kMoves}}};
}

const Presets kNew = {{"dw40122_CobaltHartDevID_Cobalt", 0}, {"dw40048_FinalAssemblyNumber", 0}};
// The same two zeroed settings go to three device types, two over Modbus and Fjordp over the
// service port.
const SweepTable table({Device(), Port()}, {{"LarkaWithoutId", DeviceType::Larka, 50, kNew, SweepRow::Modbus},
                                            {"QuillaWithoutId", DeviceType::Quilla, 10, kNew, SweepRow::Modbus},
                                            {"FjordpWithoutId", DeviceType::Fjordp, 10, kNew, SweepRow::ServicePort}});
}  // namespace
