#include "catalogue/actingregisters.h"
#include "catalogue/openregisters.h"
#include <algorithm>

/// With these begins what a register's name says of it.
static constexpr std::string_view kActions[] = {"Calibrate", "Perform", "Reset", "Restore", "Save", "Trim"};

static constexpr Register kOthers[] = {
    "b00209",  // start the overshoot calibration
    "b00210",  // save it
    "w43000_EnableZURVerification",
    "w42801_TriggerStatusCode",  // starts the recording anew

    // Somebody may have stopped it since, and a short fill may be over: the repetition would begin another.
    Open("b0xxxx_RunTotalizers"),
    "b00100",  // start the batch
    "b00101",  // resume it
    "b00109",  // start the cleaning
    "b00110",  // start it although it is blocked
    "b00199",  // start the purge

    // What was counted between two resets would be lost.
    "b00106",  // the overshoot's flow rate
    "b00108",  // the fill statistics
    "b00211",  // the batch total
    "b00212",  // the inventories of presets 1 to 6
    "b00213",
    "b00214",
    "b00215",
    "b00216",
    "b00217",
    "b00220",  // the fill counter

    // A repetition, or a read that confirms it, would go out as the transmitter was reached before.
    "wnc41132_RS485ProtocolSetting",
    "wnc41133_RS485BaudRateSetting",
    "wnc41134_RS485ParitySetting",
    "wnc41135_RS485StopBitsSetting",
    "w40313_ModbusSlaveAddress",
};

bool ActsOnEachWrite(std::string_view name) {
    const std::string_view action = name.substr(name.find('_') + 1);
    return std::ranges::any_of(kActions, [&](std::string_view a) { return action.starts_with(a); }) ||
           std::ranges::any_of(kOthers, [&](Register r) { return r.name == name; });
}
