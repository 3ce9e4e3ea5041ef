// What the tab "Device" is for every model: its common rows, and a write that doesn't lose the transmitter.
#pragma once
#include "client/shell/page/pagerows.h"
#include "client/views/configuration/device/device.h"
#include "shared/qorwidgets/qordatetimectrl.h"

namespace DeviceDialog {
inline constexpr Line kIdentity[] = {
    Row({-1, L"Model"}, edit(ModelName, ReadOnly)),
    Row({-1, L"Manufacturer"}, edit(Manufacturer, ReadOnly)),
    Row({-1, L"Distributor"}, edit(Distributor, ReadOnly)),
    Row({-1, L"Hardware Rev"}, edit(HardwareRevision, ReadOnly)),
    Row({1174, L"Software Rev"}, edit(SoftwareRevision, ReadOnly)),
};
inline constexpr Line kOptionBoard = Row({-1, L"Option Board"}, codes(OptionBoard, L"OutputBoardCode", Disabled));
inline constexpr Line kFirmware[] = {
    kOptionBoard,
    Row({2621, L"Firmware Checksum"}, edit(Checksum, ReadOnly)),
    Row({1177, L"ETO"}, edit(Eto, ReadOnly)),
    Row({1189, L"CP Software Rev"}, edit(CoreRevision, ReadOnly)),
    Row({1191, L"CP ETO"}, edit(CoreEto, ReadOnly)),
    Row({2619, L"CP Firmware Checksum"}, edit(CoreChecksum, ReadOnly)),
};
inline constexpr Line kNames[] = {
    Row({-1, L"Tag"}, edit(Tag)),
    Row({-1, L"Date"}, Ctl<QorDateTimeCtrl>(Date)),
    Row({-1, L"Descriptor"}, edit(Descriptor)),
};
inline constexpr Line kNamesAndSerial[] = {
    Use(kNames),
    Row({-1, L"Message"}, edit(Message, Wide)),
    Row({-1, L"Transmitter Serial #"}, edit(SerialNumber)),
};
inline constexpr Line kSensorType = Row({-1, L"Sensor Type"}, codes(SensorType, L"SensorTypeCode"));
inline constexpr Line kFaultSetting =
    Row({1064, L"Digital Comm Fault Setting"}, codes(FaultSetting, L"FaultActionCode"));
inline constexpr Line kFaultTimeout = Row({1162, L"Last Measured Value Timeout"}, edit(FaultTimeout), {2300, L"Sec"});
inline constexpr Line kWriteProtection = Row(check(WriteProtection, L"Enable Write Protection"));
inline constexpr Line kRestore = Row(button(RestoreFactory, L"Restore Factory Configuration"));
inline constexpr Line kBurst[] = {
    Box(BurstBox, L"Burst Setup"),
    Row(check(Burst, L"Enable Burst")),
    Row({1462, L"Burst Cmd"}, codes(BurstCommand, L"BurstCommandCode", Wide)),
    Row({1458, L"Burst Var 1"}, codes(BurstVariable1, L"ProcVar_BurstVar", Wide)),
    Row({1459, L"Burst Var 2"}, codes(BurstVariable2, L"ProcVar_BurstVar", Wide)),
    Row({1460, L"Burst Var 3"}, codes(BurstVariable3, L"ProcVar_BurstVar", Wide)),
    Row({1461, L"Burst Var 4"}, codes(BurstVariable4, L"ProcVar_BurstVar", Wide)),
    Row({BurstNote,
         L"Note: When using HART, the Burst Cmd field may be blank.  You may select a Burst command and write it to "
         L"the transmitter, but its initial value cannot be determined.",
         Note}),
    EndBox(),
};
inline constexpr int kLargestSerialNumber = 0xFFFFFF, kLastPollingAddress = 15, kLastModbusAddress = 247;
}  // namespace DeviceDialog

class ConfigDeviceBase : public ConfigPage {
protected:
    ConfigDeviceBase(const DialogTemplate&, ScreenGroup<>);
    bool OnPageMessage(MSG&) override;
    bool OnInitDialog() override;
    void DoDataExchange(CDataExchange&) override;
    void UpdateControls() override;
    void OnValuesShown() override;
    /// In turns: the ordinary controls, byte order and loop current, the address, then the rest of WrittenLast. A
    /// write protection is switched off before them all, and on after them.
    Applied Apply() final;

    /// The controls after whose change the transmitter may not answer as before. They aren't read back.
    virtual Ids WrittenLast() const { return {}; }
    virtual bool WarnOfLast() { return true; }        ///< before the usual question, when one is hot; false: declined
    virtual int AddressControl() const { return 0; }  ///< the one of them by which the connection finds the transmitter
    virtual DWORD FollowAddress(int address) { return ConnectAt(address); }  ///< once the transmitter has confirmed it

    static DWORD ConnectAt(int address);
    void CheckRange(CDataExchange&, int edit, int min, int max) const;  ///< of what the user has typed
    void ShowIfBound(const Ids&);                                       ///< with their rows
    bool IsUnset(int number) const;  ///< the transmitter has 0 there, and so takes a value once
    bool IsLockedByBatcher() const;

private:
    Applied ApplyTurn(const Ids& except);
    Applied LiftProtections(const Ids& switchedOn);
    Applied ApplySecond(const Ids& last);
    Applied ApplyAddress(const Ids& protections);
    void UpdateBurstControls();
    void OnRestoreFactoryConfiguration();
    DWORD Restore();
};
