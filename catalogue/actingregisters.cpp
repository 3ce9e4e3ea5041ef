#include "catalogue/actingregisters.h"
#include "catalogue/openregisters.h"
#include <algorithm>

static constexpr Register kActing[] = {
    "b00005_PerformAutoFlowZero",
    "b00209",  // start the overshoot calibration
    "b00210",  // save it
    Open("b0xxxx_CalibrateDensityPoint1"),
    Open("b0xxxx_CalibrateDensityPoint2"),
    Open("b0xxxx_CalibrateDensityPoint3"),
    Open("b0xxxx_CalibrateDensityPoint4"),
    Open("b0xxxx_CalibrateFlowingDensity"),
    Open("b0xxxx_CalibrateTemperatureOffset"),
    Open("b0xxxx_CalibrateTemperatureSlope"),
    Open("b0xxxx_CalibrateViscosityOffset"),
    Open("b0xxxx_CalibrateViscositySlope"),
    Open("sfp4xxxx_TrimMilliamp1At4mA"),
    Open("sfp4xxxx_TrimMilliamp1At20mA"),
    Open("sfp4xxxx_TrimMilliamp2At4mA"),
    Open("sfp4xxxx_TrimMilliamp2At20mA"),
    "w43000_EnableZURVerification",
    "b00247_RestoreFactoryConfiguration",

    // A short fill may be over before the repetition, which would begin another.
    "b00100",  // start the batch
    "b00101",  // resume it
    "b00109",  // start the cleaning
    "b00110",  // start it although it is blocked
    "b00199",  // start the purge

    // What was counted between two resets would be lost.
    "b00108",  // the fill statistics
    "b00211",  // the batch total
    "b00212",  // the inventories of presets 1 to 6
    "b00213",
    "b00214",
    "b00215",
    "b00216",
    "b00217",
    "b00220",  // the fill counter
    "b00195_ResetEDVolumeInventory",
    "b00196_ResetEDNetMassInventory",
    "b00197_ResetEDNetVolumeInventory",
    Open("b0xxxx_ResetAllTotals"),
    Open("b0xxxx_ResetAllInventories"),
    Open("b0xxxx_ResetMassTotal"),
    Open("b0xxxx_ResetVolumeTotal"),
    Open("b0xxxx_ResetApiVolumeTotal"),
    Open("b0xxxx_ResetGasVolumeTotal"),
    Open("b0xxxx_ResetFrequencyInputTotal"),
    Open("b0xxxx_ResetMassInventory"),
    Open("b0xxxx_ResetVolumeInventory"),
    Open("b0xxxx_ResetApiVolumeInventory"),
    Open("b0xxxx_ResetGasVolumeInventory"),
    Open("b0xxxx_ResetEDVolumeTotal"),
    Open("b0xxxx_ResetEDNetMassTotal"),
    Open("b0xxxx_ResetEDNetVolumeTotal"),

    // A repetition, or a read that confirms it, would go out as the transmitter was reached before.
    "wnc41132_RS485ProtocolSetting",
    "wnc41133_RS485BaudRateSetting",
    "wnc41134_RS485ParitySetting",
    "wnc41135_RS485StopBitsSetting",
    "w40313_ModbusSlaveAddress",
};

bool ActsOnEachWrite(std::string_view name) {
    return std::ranges::any_of(kActing, [&](Register r) { return r.name == name; });
}
