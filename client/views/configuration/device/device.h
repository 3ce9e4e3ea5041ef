/*
 * Numbers the controls of the device configuration dialogs and ties each dialog to its group of
 * items. The numbers serve twice: the templates place controls under them, and the pages find a
 * control's item by the same number through FindItemByControl. The GroupOf aliases all share one
 * kind and differ in the interface and in the group classes they name, so a page gets its model's
 * variant by choosing an alias.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace DeviceDialog {
// Some numbers occur more than once: 1195 is CoreEto, OrderNumber and ConfigRegister, and 1107 is
// both HartAddress and TarnModbusAddress. One dialog must therefore use only one meaning of a
// number.
enum Id : int {
    ModelName = 1178,
    Manufacturer = 1179,
    Distributor = 1180,
    HardwareRevision = 1181,
    SoftwareRevision = 1183,
    OptionBoard = 1104,
    Checksum = 2622,
    Eto = 1188,
    CoreRevision = 1190,
    CoreEto = 1195,
    CoreChecksum = 2620,

    Tag = 1193,
    Date = 1197,
    Descriptor = 1192,
    Message = 1196,
    SensorType = 1169,
    SerialNumber = 1194,
    RestoreFactory = 1875,

    FaultSetting = 1099,
    HartAddress = 1107,
    LoopCurrent = 1465,
    DeviceId = 1621,
    ModbusAddress = 1321,
    ByteOrder = 1561,
    ResponseDelay = 1420,
    DisableAscii = 1464,
    WriteProtection = 1469,
    WriteProtectAction = 2609,
    Irda = 1467,
    IrdaWriteProtection = 1466,

    UpdateRate = 1236,
    FastVariable = 1237,
    UpdateRateNote = 1111,
    ResponseTime = 1238,
    FrequencyFilter = 1322,  // hidden: what the response time writes
    PhaseFilter = 1323,

    BurstBox = 1463,
    Burst = 1452,
    BurstCommand = 1453,
    // The next three count on from here, 1455 to 1457, so nothing may be inserted between them.
    BurstVariable1 = 1454,
    BurstVariable2,
    BurstVariable3,
    BurstVariable4,
    BurstNote = 1837,

    // Of single models
    OrderNumber = 1195,
    FaultTimeout = 1161,
    AlertTimeout = 1624,
    FieldbusSimulation = 1418,
    StationAddress = 1321,
    OstraHartAddress = 1416,
    TarnModbusAddress = 1107,
    ConfigRegister = 1195,
    CalibrationRegister = 1199,
    ControlOutput = 1229,
    FaultIndicator = 1230,
    SensorSerialNumber = 1198,
};
/// Both filters hold it for the special response time.
inline constexpr float kSpecialFilter = 0.1f;
/// Before this revision one address serves both protocols.
inline constexpr int kTarnWithModbusAddress = 37;
}  // namespace DeviceDialog

// The restore casts the page's group to this by reference, which throws if the group doesn't
// implement it. The defaults let a group leave out what its model lacks.
struct IConfigDevice : GroupInterface {
    virtual DWORD RestoreFactoryConfiguration() { return kNotOffered; }
    virtual int GetResponseTimeIndex() { return 0; }  ///< 0 or 1
};
inline constexpr KindFacts kConfigDeviceKind{.name = L"DEVICE", .hartName = L"CONFIG_DEVICE"};
using ConfigDeviceGroup =
    GroupOf<kConfigDeviceKind, IConfigDevice, class QorGroupConfigDevice, class HartQorGroupConfigDevice>;
using ConfigDeviceCobaltGroup = GroupOf<kConfigDeviceKind, IConfigDevice, class QorGroupConfigDeviceCobalt, NoGroup>;
using ConfigDeviceFieldbusGroup =
    GroupOf<kConfigDeviceKind, IConfigDevice, class QorGroupConfigDeviceFieldbus, NoGroup>;
using ConfigDeviceTarnGroup =
    GroupOf<kConfigDeviceKind, INothing, class QorGroupConfigDeviceTarn, class HartQorGroupConfigDeviceTarn>;
using ConfigDeviceProfibusGroup = GroupOf<kConfigDeviceKind, INothing, class QorGroupConfigDeviceProfibus, NoGroup>;
using ConfigDeviceSornGroup = GroupOf<kConfigDeviceKind, INothing, class HartQorGroupConfigDeviceSorn>;
using ConfigDeviceWendGroup = GroupOf<kConfigDeviceKind, INothing, class HartQorGroupConfigDeviceWend>;
