/*
 * Binds five variants of the device page through two layers of templates. NamedDevice supplies the
 * tag, description, message, date and serial number; RestorableDevice adds the fault setting,
 * factory restore and two helper sets for firmware and digital communication. Concrete classes
 * choose a tag register and call the helpers that fit them. What gets bound also depends on the
 * session's transmitter, its core and, for one class, the software revision, so the session must
 * be ready before a group is built.
 */
#include "catalogue/openregisters.h"
#include "client/device/connection/transmitter.h"
#include "client/device/delivery/pause.h"
#include "client/device/displays/numberdisplays.h"
#include "client/views/configuration/device/device.h"
#include <cmath>

using namespace DeviceDialog;

namespace {
// Registers named here are mostly used by several classes. kRestore is both bound and looked up by
// register, so the two uses must keep the same name.
constexpr Register kTag = "str40068_Tag_Str8", kFieldbusTag = "str41489_FieldbusTag_Str32",
                   kPollingAddress = "w40047_HARTSlaveAddressNickname", kSlaveAddress = "w40313_ModbusSlaveAddress",
                   kDeviceId = "dw40122_CobaltHartDevID_Cobalt", kFaultSetting = "wnc40124_DigitalCommFaultActionCode",
                   kFaultTimeout = "w40314_LastMeasuredValueFaultTimeout",
                   kUpdateRate = "ns40366_DSPBasicCalcUpdateRate", kWriteProtection = "b00237_EnableWriteProtection",
                   kRestore = "b00247_RestoreFactoryConfiguration";

// The tag register is a parameter because fieldbus devices keep a 32-character tag at 41489, while
// the others use the 8-character one at 40068.
template <class Kind>
class NamedDevice : public Kind {
protected:
    explicit NamedDevice(Register tag) {
        this->bind(tag, {Tag});
        this->bind("str40096_Description_Str16", {Descriptor});
        this->bind("str40104_UserMessage_Str32", {Message});
        // Neighbours, so one request carries the whole date: Tarn takes it no other way.
        this->bind("w40050_DateDay", {Date}, ShowDateDay{});
        // Both date registers are bound to the one Date control, each with a display for its own
        // part, so neither binding gives the whole date alone.
        this->bind("w40051_DateMonthYear", {Date}, ShowDateYearMonth{});
        this->bind("dw40048_FinalAssemblyNumber", {SerialNumber}, ShowWordSwappedLong{});
    }
    // Kept out of the constructor so that a class can leave it out, as the Cobalt and Tarn classes
    // do.
    void BindBoardAndSensor() {
        this->bind("wnc31138_OutputOptionBoard", {OptionBoard});
        this->bind("wnc41139_SensorTypeCode", {SensorType});
    }
    // Static, so it can be called while the arguments for a base constructor are still being
    // worked out.
    static bool Is(ModelNames names) { return Session().GetTransmitter()->Is(names); }
};

/// The groups behind IConfigDevice.
template <class Kind>
class RestorableDevice : public NamedDevice<Kind> {
public:
    // Writes true to the restore item and then holds the caller for 500 ms, so the device has time
    // before the next request. A failed write returns its code at once without the pause. The item
    // is found by register because it was bound without a control.
    DWORD RestoreFactoryConfiguration() override {
        constexpr DWORD kRestoreMs = 500;  // as after any write
        const DWORD result = this->WriteItem(this->FindItem(kRestore), VARIANT(true));
        if (!result) PauseForDevice(kRestoreMs);
        return result;
    }
    // Gives 1 when both filters hold the special value and 0 otherwise. If the frequency filter
    // does not match, the phase filter is not examined.
    int GetResponseTimeIndex() override { return IsSpecial(FrequencyFilter) && IsSpecial(PhaseFilter); }

protected:
    explicit RestorableDevice(Register tag) : NamedDevice<Kind>(tag) {
        this->bind(kFaultSetting, {FaultSetting});
        // The restore register is a command, so its item is made inactive at once. The test covers
        // the case where bind yields no item.
        if (ClientSideItem* restore = this->bind(kRestore)) restore->isActive = false;
    }
    // With an enhanced core, the board and sensor, Eto and one revision register are bound, and
    // the function stops there. Otherwise the revision comes from 31137, and the core's own Eto,
    // two checksums and write protection follow.
    void BindFirmware() {
        const bool isOwnCore = Session().GetTransmitter()->HasEnhancedCore();
        this->BindBoardAndSensor();
        this->bind("w45005_CEQNumber", {Eto});
        this->bind(isOwnCore ? Register("w31200_TransmitterSoftwareVersionNumber")
                             : Register("w31137_ModelCobaltSoftwareRevision"),
                   {CoreRevision}, ShowRevision{});
        if (isOwnCore) return;
        this->bind("w45105_CPCEQNumber", {CoreEto});
        this->bind("dw31517_TransmitterFirmwareChecksum", {Checksum}, ShowWordSwappedHex{});
        this->bind("dw30315_CoreProcessorFirmwareChecksum", {CoreChecksum}, ShowWordSwappedHex{});
        this->bind(kWriteProtection, {WriteProtection});
    }
    // Binds addresses, byte order, response delay and the two filters that GetResponseTimeIndex
    // depends on. The ASCII and IrDA switches come last because they are bound just for an
    // enhanced core.
    void BindDigital() {
        this->bind("w31163_BoardRevision", {HardwareRevision});
        this->bind(kPollingAddress, {HartAddress});
        this->bind(kSlaveAddress, {ModbusAddress}, ShowSlaveAddress{});
        this->bind(kDeviceId, {DeviceId}, ShowWordSwappedLong{});
        this->bind("wnc40521_FloatingPointByteOrderCode", {ByteOrder});
        this->bind("ns40522_AddlDelayModbusHartResponse", {ResponseDelay});
        this->bind("sfp41061_ChainFrequencyFilter", {FrequencyFilter});
        this->bind("sfp41063_ChainPhaseFilter", {PhaseFilter});
        if (!Session().GetTransmitter()->HasEnhancedCore()) return;
        this->bind("b00256_DisableModbusASCIISupport", {DisableAscii});
        // The name has xxxx in place of an address, so it goes through Open and is not given to
        // bind as a plain register.
        this->bind(Open("b0xxxx_EnableIrDACommunication"), {Irda});
        this->bind(Open("b0xxxx_EnableIrDAWriteProtection"), {IrdaWriteProtection});
    }

private:
    // A missing item or a nonzero status from GetFloatValue counts as not special. The comparison
    // allows for float rounding: a difference of 0.0000005 still matches, one of 0.001 does not.
    bool IsSpecial(Id filter) const {
        const ClientSideItem* item = this->FindItemByControl(filter);
        float value = 0;
        return item && !item->GetFloatValue(value) && std::abs(value - kSpecialFilter) < 1e-6f;
    }
};
}  // namespace

class QorGroupConfigDevice : public RestorableDevice<ConfigDeviceGroup> {
public:
    QorGroupConfigDevice() : RestorableDevice(kTag) {
        BindFirmware();
        BindDigital();
        bind("w42620_Bell202HARTLoopCurrentMode", {LoopCurrent});
        bind("b00083_EnableHARTBurstMode", {Burst});
        bind("wnc41165_BurstCommand", {BurstCommand});
        bind("wnc41169_BurstVariable1", {BurstVariable1});
        bind("wnc41170_BurstVariable2", {BurstVariable2});
        bind("wnc41171_BurstVariable3", {BurstVariable3});
        bind("wnc41172_BurstVariable4", {BurstVariable4});
        // The update rate and the fast variable are left out for an enhanced core. New bindings
        // meant for both cores must go above this return.
        if (Session().GetTransmitter()->HasEnhancedCore()) return;
        bind(kUpdateRate, {UpdateRate});
        bind("wnc41164_100HzUpdateRateVariableAssignment", {FastVariable});
    }
};

class QorGroupConfigDeviceCobalt : public RestorableDevice<ConfigDeviceCobaltGroup> {
public:
    // Is runs before any base exists, which is allowed because it is static. Either of the two
    // named models gets the fieldbus tag, and the rest get the ordinary one.
    QorGroupConfigDeviceCobalt() : RestorableDevice(Is("Fjordf Fjordp") ? kFieldbusTag : kTag) {
        BindDigital();
        bind(kUpdateRate, {UpdateRate});
        bind(kFaultTimeout, {FaultTimeout});
        bind("str42545_ProfibusDeviceOrderNumber_Str32", {OrderNumber});
    }
};

class QorGroupConfigDeviceFieldbus : public RestorableDevice<ConfigDeviceFieldbusGroup> {
public:
    // Calls BindFirmware but not BindDigital, so this class binds neither the filters nor the HART
    // and Modbus addresses.
    QorGroupConfigDeviceFieldbus() : RestorableDevice(kFieldbusTag) {
        BindFirmware();
        bind("str42529_FieldbusDeviceID_Str32", {DeviceId});
        bind(kFaultTimeout, {FaultTimeout});
        bind("w41512_FieldbusAlertTimeout", {AlertTimeout});
        bind("b00084_EnableFieldbusSimMode", {FieldbusSimulation});
    }
};

// Derives from NamedDevice directly and so has no factory restore or response time index. It
// therefore binds the fault setting itself.
class QorGroupConfigDeviceProfibus : public NamedDevice<ConfigDeviceProfibusGroup> {
public:
    QorGroupConfigDeviceProfibus() : NamedDevice(kTag) {
        BindBoardAndSensor();
        bind(kFaultSetting, {FaultSetting});
        bind("w41186_ProfibusStationAddress", {StationAddress});
    }
};

class QorGroupConfigDeviceTarn : public NamedDevice<ConfigDeviceTarnGroup> {
public:
    QorGroupConfigDeviceTarn() : NamedDevice(kTag) {
        bind(kPollingAddress, {OstraHartAddress});
        // Below kTarnWithModbusAddress the Modbus address comes from the polling address register,
        // so both address controls then work on 40047. From that revision on, the slave address at
        // 40313 is used.
        bind(Session().GetSoftwareRevision() < kTarnWithModbusAddress ? kPollingAddress : kSlaveAddress,
             {TarnModbusAddress}, ShowSlaveAddress{});
        bind(kDeviceId, {DeviceId}, ShowWordSwappedLong{});
        bind("wnc40015_ControlOutput_Tarn", {ControlOutput});
        bind("wnc30124_FaultCode_Tarn", {FaultIndicator});
        bind("w30295_SecurityEvtRegCfg_Tarn", {ConfigRegister});
        bind("w30296_SecurityEvtRegCal_Tarn", {CalibrationRegister});
    }
};

static const OfferGroups<QorGroupConfigDevice, QorGroupConfigDeviceCobalt, QorGroupConfigDeviceFieldbus,
                         QorGroupConfigDeviceProfibus, QorGroupConfigDeviceTarn>
    offered;
