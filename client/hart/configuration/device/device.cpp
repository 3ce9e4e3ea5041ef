// Commands 6, 107 to 109 and 194 act on the transmitter: they are sent for the user's change alone, never to learn a
// value. The transmitters for a fieldbus and the bare core processors have no group here.
#include "client/device/access/busy.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/numberdisplays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/device/device.h"
#include "platform/base/time.h"

using namespace DeviceDialog;

namespace {
/// For an item that no command reads: a code, or -1 while none is known. Either way it takes the user's bytes.
void Presume(ClientSideItem* item, int code) {
    // Callers pass on the result of bind or FindItemByControl unchecked, so a missing item is
    // simply ignored.
    if (!item) return;
    // The byte is stored even for a negative code, so that the item has held a byte before it is
    // emptied. For -1 the byte is 255, and the next line replaces it at once with an empty value;
    // for 5 the first store stands.
    item->StoreRead(VARIANT(BYTE(code)), OPC_QUALITY_GOOD, CoFileTimeNow());
    if (code < 0) item->StoreRead({}, OPC_QUALITY_GOOD, CoFileTimeNow());
}

// Base of all four device groups below. Its constructor binds what they share: hardware revision,
// device ID, tag, descriptor and date. The address is left to BindAddress because its control
// differs between pages, and message and serial number to a call that not every group makes. The
// base class depends on the template parameter, hence the this-> and Kind:: before inherited
// names.
template <class Kind>
class HartDevice : public Kind {
protected:
    HartDevice() {
        const WriteRoad write = Kind::through(m_writeNames);
        this->bind(m_id["byHardwareRevLevel"], {HardwareRevision});
        this->bind(m_id["dwDeviceID"], {DeviceId});
        this->bind(m_names["strTag_Pck8"], {Tag}, write);
        this->bind(m_names["strDescriptor_Pck16"], {Descriptor}, write);
        // Day, month and year are three fields shown in one date control, each with its own
        // display. They are written by the same command as tag and descriptor.
        this->bind(m_names["byDateDay"], {Date}, ShowDateDay{}, write);
        this->bind(m_names["byDateMonth"], {Date}, ShowDateMonth{}, write);
        this->bind(m_names["byDateYear"], {Date}, ShowDateYear{}, write);
    }
    // The box is bound to the field of the write command itself and starts with the address that
    // the session holds, or empty if that is negative. The command is returned so that a caller
    // can send another setting with it, as HartQorGroupConfigDevice does for the loop current
    // mode.
    HartCommand& BindAddress(Id edit) {
        Presume(this->bind(m_address["byPollingAddress"], {edit}, Kind::asShown(m_address)), Session().pollingAddress);
        return m_address;
    }
    void BindMessageAndSerial() {
        this->bind(m_message["strMessage_Pck32"], {Message}, Kind::through(m_writeMessage));
        this->bind(m_serial["dwFinalAssyNumber"], {SerialNumber}, Kind::through(m_writeSerial));
    }

private:
    C000_ReadUniqueID m_id{*this};
    C006_WritePollingAddress m_address{*this};
    C013_ReadTagDescriptorDate m_names{*this};
    C018_WriteTagDescriptorDate m_writeNames{*this};
    C012_ReadMessage m_message{*this};
    C017_WriteMessage m_writeMessage{*this};
    C016_ReadFinalAssyNumber m_serial{*this};
    C019_WriteFinalAssyNumber m_writeSerial{*this};
};

// Adds burst mode to the shared part. The command number and the four variables are bound to the
// fields of their write commands and start out unknown. Only the on/off state comes from a status
// reply, and its change is sent by WriteByGroup.
template <class Kind>
class BurstingDevice : public HartDevice<Kind> {
protected:
    BurstingDevice() {
        this->BindMessageAndSerial();
        this->bind(m_command["byCommandNumber"], {BurstCommand}, Kind::asShown(m_command));
        this->bind(m_variables["byVarCode0"], {BurstVariable1}, Kind::asShown(m_variables));
        this->bind(m_variables["byVarCode1"], {BurstVariable2}, Kind::asShown(m_variables));
        this->bind(m_variables["byVarCode2"], {BurstVariable3}, Kind::asShown(m_variables));
        this->bind(m_variables["byVarCode3"], {BurstVariable4}, Kind::asShown(m_variables));
        // Must follow the binds above, because it finds the items by their controls.
        ForgetBurstSetup();
        const HartCommand* words = this->item(Opc::StatusWords).command;
        // Status word 421 is used only if the transmitter is of the later generation and the item
        // has a command. In all other cases the state comes from byte 3 of the additional status.
        const bool hasWords = words && Session().GetTransmitter()->IsLaterGeneration();
        this->bind(hasWords ? words->GetField("wStatusWord421") : m_status["byStatus03"], {Burst},
                   ShowStatusBit{kIsBursting}, Kind::byGroup(m_control));
    }
    // Empties the five burst boxes, at the start and again after a factory restore, when the
    // values entered before may no longer hold.
    void ForgetBurstSetup() {
        for (const Id box : {BurstCommand, BurstVariable1, BurstVariable2, BurstVariable3, BurstVariable4})
            Presume(this->FindItemByControl(box), -1);
    }
    // Sends 1 for any nonzero value, so -1 also goes out as 1, and 0 otherwise. If that succeeds,
    // the command behind the status item reads its response again, and the result of that read is
    // returned.
    DWORD WriteByGroup(ClientSideItem& status, const VARIANT& on) override {
        const DWORD result = this->execute(m_control, {int(on.lVal != 0)});
        return result ? result : status.command->ReadResponse();
    }

private:
    static constexpr DWORD kIsBursting = 1;
    C048_ReadAddlTransmitterStatus m_status{*this};
    C107_WriteBurstTransmitterVars m_variables{*this};
    C108_WriteBurstModeCommandNumber m_command{*this};
    C109_BurstModeControl m_control{*this};
};
}  // namespace

class HartQorGroupConfigDevice : public BurstingDevice<ConfigDeviceGroup> {
public:
    HartQorGroupConfigDevice() {
        constexpr int kDigitalOutput = 2;
        const auto t = Session().GetTransmitter();
        bind(m_polling["byEnableLoopCurrentMode"], {LoopCurrent}, asShown(BindAddress(HartAddress)));
        // The pointer is tested first, as the item may have no command. With an enhanced core
        // these three controls stay unbound too.
        if (const HartCommand* key = item(Opc::FeatureKey).command; key && !t->HasEnhancedCore()) {
            bind(key->GetField("wCEQNumber"), {Eto});
            bind(key->GetField("wCoreProcessorCEQNumber"), {CoreEto});
            bind(key->GetField("wCoreProcessorSoftwareRev"), {CoreRevision}, ShowRevision{});
        }
        bind(item(Opc::OutputOptionBoard), {OptionBoard});
        bind(m_sensor["bySensorTypeCode"], {SensorType}, through(m_writeSensor));
        bind(m_modbus["byModbusModeCode"], {DisableAscii}, through(m_writeModbus));
        bind(m_rate["byProcessVarUpdateRateCode"], {UpdateRate}, through(m_writeRate));
        bind(m_rate["byTransmitterVarCode"], {FastVariable}, through(m_writeRate));
        bind(m_fault["byFaultSelectionCode"], {FaultSetting}, withFaultLevel(m_writeFault));
        // The fault setting on this page is that of output number 2, so the read must carry this
        // number.
        refresh(m_fault, {kDigitalOutput});
        whole(m_action);
    }
    // Sends action 4 and, only if it returns 0, a follow-up: action 6 with an enhanced core, 10
    // without. After a refusal nothing has changed and the boxes keep their values. After another
    // error the restore may still have taken place, so the address and burst values are forgotten
    // before the error is returned.
    DWORD RestoreFactoryConfiguration() override {
        constexpr int kRestore = 4, kFollowUpOfEnhancedCore = 6, kFollowUp = 10;
        const DWORD result = execute(m_action, {kRestore});
        if (IsRefusal(result)) return result;
        // Session and box change together: -1 marks the session's address as unknown and makes
        // Presume empty the box. A group created later starts its address box from the same
        // session value.
        Presume(FindItemByControl(HartAddress), Session().pollingAddress = -1);  // only the answer may be lost
        ForgetBurstSetup();
        if (result) return result;
        return execute(m_action, {Session().GetTransmitter()->HasEnhancedCore() ? kFollowUpOfEnhancedCore : kFollowUp});
    }

private:
    C137_ReadMiscellaneousHartParms m_polling{*this};
    C128_ReadStaticDataMaterialAndSensor m_sensor{*this};
    C129_WriteStaticDataMaterialAndSensor m_writeSensor{*this};
    C181_ReadFaultOutputParameters m_fault{*this};
    C180_WriteFaultOutputParameters m_writeFault{*this};
    C206_ReadUpdateRateSettings m_rate{*this};
    C207_WriteUpdateRateSettings m_writeRate{*this};
    C222_ReadModbusSetupParameters m_modbus{*this};
    C223_WriteModbusSetupParameters m_writeModbus{*this};
    C194_PerformDiagnosticAction m_action{*this};
};

// Of the fields that this class binds itself, only the control output has a write command; the
// fault indicator and the two registers are bound without one.
class HartQorGroupConfigDeviceTarn : public BurstingDevice<ConfigDeviceTarnGroup> {
public:
    HartQorGroupConfigDeviceTarn() {
        BindAddress(OstraHartAddress);
        bind(m_output["byControlOutputFunctionCode"], {ControlOutput}, through(m_writeOutput));
        bind(m_fault["byFaultSelectionCode"], {FaultIndicator});
        bind(m_events["wConfigurationRegister"], {ConfigRegister});
        bind(m_events["wCalibrationRegister"], {CalibrationRegister});
    }

private:
    C173_ReadControlOutputFunction m_output{*this};
    C172_WriteControlOutputFunction m_writeOutput{*this};
    C181_ReadFaultOutputParameters m_fault{*this};
    C215_ReadSecurityEventRegisters m_events{*this};
};

// Takes the shared part and the address only: message, serial number and burst mode aren't bound.
class HartQorGroupConfigDeviceSorn : public HartDevice<ConfigDeviceSornGroup> {
public:
    HartQorGroupConfigDeviceSorn() { BindAddress(OstraHartAddress); }
};

// Has no burst mode, so it calls BindMessageAndSerial itself, which BurstingDevice does for the
// groups derived from it.
class HartQorGroupConfigDeviceWend : public HartDevice<ConfigDeviceWendGroup> {
public:
    HartQorGroupConfigDeviceWend() {
        BindAddress(OstraHartAddress);
        BindMessageAndSerial();
        bind(m_sensor["dwPVSensorSerialNumber"], {SensorSerialNumber}, through(m_writeSensor));
    }

private:
    C014_ReadPVSensorInfo m_sensor{*this};
    C049_WritePVSensorSerialNumber m_writeSensor{*this};
};

static const OfferGroups<HartQorGroupConfigDevice, HartQorGroupConfigDeviceTarn, HartQorGroupConfigDeviceSorn,
                         HartQorGroupConfigDeviceWend>
    offered;
