// The tab "Device" of the Ostra family, and of the transmitters for a fieldbus.
#include "client/views/configuration/device/devicebase.h"
#include "shared/qortools/messagebox.h"

namespace {
using namespace DeviceDialog;
// Asked only by the Tarn page when an address changes over Modbus, where the connection doesn't
// follow by itself.
const ClientText IDS_MAY_LOSE_TRANSMITTER(
    10367,
    L"If this operation succeeds, you may lose communication with the transmitter. If you do, you will need to "
    L"re-connect.  Do you want to continue?");
const ClientText IDS_TAG_RESTARTS(10420, L"Warning: After writing the tag, the device will restart.");

// The identity rows with the HART address and device ID below them; the Tarn, Sorn and Wend
// templates all begin with these.
constexpr Line kOstraIdentity[] = {
    Use(kIdentity),
    Row({1108, L"HART Address"}, edit(OstraHartAddress)),
    Row({1622, L"HART Device ID"}, edit(DeviceId, ReadOnly)),
};
// clang-format off
constexpr Line kTarn[] = {
    Use(kOstraIdentity),
    Row({1105, L"Modbus Address"}, edit(TarnModbusAddress)),
    Row({1191, L"Config Reg."}, edit(ConfigRegister, ReadOnly)),
    Row({1190, L"Calib. Reg."}, edit(CalibrationRegister, ReadOnly)),
    Column(),
    Use(kNamesAndSerial),
    Row({-1, L"Control Output"}, codes(ControlOutput, L"ControlOutputTarn")),
    Row({-1, L"Fault Indicator"}, codes(FaultIndicator, L"FaultCode", Disabled)),
    Column(),
    Use(kBurst),
    kPageButtons,
};
// Takes kNames and not kNamesAndSerial, so this page has no message and no transmitter serial
// number.
constexpr Line kSorn[] = {Use(kOstraIdentity), Column(), Use(kNames), kPageButtons};
constexpr Line kWend[] = {
    Use(kOstraIdentity),
    Column(),
    Use(kNamesAndSerial),
    Row({1188, L"PV Sensor Serial #"}, edit(SensorSerialNumber)),
    kPageButtons,
};
// Lists every row that a fieldbus model may have. UpdateControls then hides those for which the
// connected one has no item.
constexpr Line kFieldbus[] = {
    Use(kIdentity), Use(kFirmware), kRestore,
    Column(),
    Use(kNamesAndSerial), kSensorType,
    Row({1622, L"Fieldbus Device ID"}, edit(DeviceId, ReadOnly | Wide)),
    kFaultSetting, kFaultTimeout,
    Row({1623, L"Alert Timeout"}, edit(AlertTimeout), {2201, L"Sec"}),
    kWriteProtection,
    Box(1417, L" Fieldbus Simulation"), Row(check(FieldbusSimulation, L"Enable Simulation Mode")), EndBox(),
    kPageButtons,
};
// Takes the option board alone from the firmware rows, and has no restore button.
constexpr Line kProfibus[] = {
    Use(kIdentity), kOptionBoard,
    Column(),
    Use(kNamesAndSerial), kSensorType, kFaultSetting,
    Row({1105, L"Profibus Address"}, edit(StationAddress)),
    kPageButtons,
};
// clang-format on
constexpr DialogTemplate kTarnDialog{183, L"Device", kTarn}, kSornDialog{252, L"Device", kSorn},
    kWendDialog{259, L"Device", kWend}, kFieldbusDialog{214, L"Device", kFieldbus},
    kProfibusDialog{215, L"Device", kProfibus};
}  // namespace

/// Over Modbus it warns of a new address, and doesn't follow it.
class ConfigDeviceTarn : public PageOf<ConfigDeviceTarnGroup, ConfigDeviceBase> {
public:
    ConfigDeviceTarn() : PageOf(kTarnDialog) {}

protected:
    void DoDataExchange(CDataExchange& dx) override {
        PageOf::DoDataExchange(dx);
        CheckRange(dx, OstraHartAddress, 0, kLastPollingAddress);
        // The upper limit depends on the revision. At 36 the one address must also suit HART, so
        // 100 is refused and 15 is the largest; from 37 on the Modbus address is separate and may
        // go up to 247.
        CheckRange(dx, TarnModbusAddress, 0, HasOneAddress() ? kLastPollingAddress : kLastModbusAddress);
    }
    void UpdateControls() override {
        PageOf::UpdateControls();
        // The rows listed here depend on the items of the connected transmitter; the HART address
        // isn't among them and stays visible.
        ShowIfBound({TarnModbusAddress, ConfigRegister, CalibrationRegister, ControlOutput, FaultIndicator});
        // Both fields stand for the same address on these revisions, so they mustn't be changed in
        // one write with two different values.
        if (HasOneAddress()) Lock({OstraHartAddress}, {TarnModbusAddress});
    }
    // Both addresses are held back until the ordinary changes are through, whichever protocol is
    // in use.
    Ids WrittenLast() const override { return {OstraHartAddress, TarnModbusAddress}; }
    // Over Modbus the answer 0 makes ApplyAddress pass, so a new address goes out in the step
    // after it, which neither reads back nor reconnects.
    int AddressControl() const override { return IsHartProtocol() ? OstraHartAddress : 0; }
    bool WarnOfLast() override {
        // Over HART the question is skipped, as the base follows the address. Over Modbus a No
        // makes Apply return Declined before anything is written.
        return IsHartProtocol() ||
               QorUtility::QorMessageBox(GetSafeHwnd(), IDS_MAY_LOSE_TRANSMITTER, {}, MB_YESNO) == IDYES;
    }

private:
    // Compares the software revision with 37: 36 has one address, 37 has two.
    bool HasOneAddress() const { return Connected().GetSoftwareRevision() < kTarnWithModbusAddress; }
};

// Common rules of the two pages whose groups exist for HART alone. The address control needs no
// look at the protocol, so a changed address is always written late and followed.
class ConfigHartOnlyDevice : public ConfigDeviceBase {
protected:
    using ConfigDeviceBase::ConfigDeviceBase;
    void DoDataExchange(CDataExchange& dx) override {
        ConfigDeviceBase::DoDataExchange(dx);
        CheckRange(dx, OstraHartAddress, 0, kLastPollingAddress);
        // Only the Wend template has this field. The check can stand here for both pages because
        // CheckRange does nothing for a field that hasn't been changed.
        CheckRange(dx, SensorSerialNumber, 0, kLargestSerialNumber);
    }
    Ids WrittenLast() const override { return {OstraHartAddress}; }
    int AddressControl() const override { return OstraHartAddress; }
};
// Adds only its group and template; checks and address handling come from ConfigHartOnlyDevice.
struct ConfigDeviceSorn : PageOf<ConfigDeviceSornGroup, ConfigHartOnlyDevice> {
    ConfigDeviceSorn() : PageOf(kSornDialog) {}
};
struct ConfigDeviceWend : PageOf<ConfigDeviceWendGroup, ConfigHartOnlyDevice> {
    ConfigDeviceWend() : PageOf(kWendDialog) {}
};

// The tag is the delicate control here, not an address: AddressControl keeps the base's 0, so
// after the write no reconnection is tried.
struct ConfigDeviceFieldbus : PageOf<ConfigDeviceFieldbusGroup, ConfigDeviceBase> {
    ConfigDeviceFieldbus() : PageOf(kFieldbusDialog) {}
    void DoDataExchange(CDataExchange& dx) override {
        PageOf::DoDataExchange(dx);
        // The tag may have up to 32 characters; the serial number is checked by the base call
        // above.
        CheckLength(dx, Tag, 32);
    }
    void UpdateControls() override {
        PageOf::UpdateControls();
        ShowIfBound({Checksum, Eto, CoreRevision, CoreEto, CoreChecksum, DeviceId, AlertTimeout, WriteProtection});
    }
    // Writing the tag restarts the device, so the other changes must have arrived before it.
    Ids WrittenLast() const override { return {Tag}; }
    bool WarnOfLast() override {
        // This only informs. The user can still back out at the usual confirmation, which Apply
        // asks next.
        QorUtility::QorMessageBox(GetSafeHwnd(), IDS_TAG_RESTARTS, {}, MB_ICONEXCLAMATION);
        return true;
    }
};

// Holds nothing back and names no address control, so a new station address goes out in the same
// turn as the ordinary changes.
struct ConfigDeviceProfibus : PageOf<ConfigDeviceProfibusGroup, ConfigDeviceBase> {
    ConfigDeviceProfibus() : PageOf(kProfibusDialog) {}
    void UpdateControls() override {
        PageOf::UpdateControls();
        ShowIfBound({StationAddress});
    }
};

// These objects are built at program start and offer each page under the name in quotes, so a name
// must match what callers ask for.
static const OfferScreen<ConfigDeviceTarn> kOfferTarn("ConfigDeviceTarn");
static const OfferScreen<ConfigDeviceSorn> kOfferSorn("ConfigDeviceSorn");
static const OfferScreen<ConfigDeviceWend> kOfferWend("ConfigDeviceWend");
static const OfferScreen<ConfigDeviceFieldbus> kOfferFieldbus("ConfigDeviceFieldbus");
static const OfferScreen<ConfigDeviceProfibus> kOfferProfibus("ConfigDeviceProfibus");
