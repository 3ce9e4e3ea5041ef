/*
 * Supplies the gas analysis with measurements and sensor data, and works the transmitter's trigger
 * and its sample buffer. The constructor binds what is read and, apart from that, what is written.
 * SelectTrigger chooses a trigger and checks what it stores, while StartTrigger and
 * SelectBufferSample write registers of their own. All three write through Send.
 */
#include "catalogue/variables.h"
#include "client/modbus/monitoring/monitoringgroup.h"
#include "client/views/monitoring/gas/gasgroup.h"
#include <bit>

class QorGroupEntrainedGasAnalyst : public MonitoringGroup<GasGroup> {
public:
    QorGroupEntrainedGasAnalyst() {
        // Each pair holds the item of the value first and that of its unit code second.
        m_massFlow = {bind("sfp30247_MassFlowRate"), bind(kMassFlowUnit.code)};
        m_density = {bind("sfp30249_Density"), bind("wnc40040_DensityUnitCode")};
        m_temperature = {bind("sfp30251_Temperature"), bind("wnc40041_TemperatureUnitCode")};
        m_driveGain = bind("sfp30291_DriveGain");
        m_leftPickoff = bind("sfp30379_LeftPickoff");
        m_tubeFrequency = bind("sfp30285_TubeFrequency");
        m_sensorType = Unsubscribed(bind("str40425_SensorType_Str16"));
        m_sensorSerial = Unsubscribed(bind("dw40127_SensorSerialNumber"));
        Unsubscribed(bind("sfp32843_TriggerBufferValue_S00"));
        Unsubscribed(bind("sfp32845_TriggerBufferValue_S01"));
        Unsubscribed(bind(kSlotValue));
        for (const Register target : {kIndex, kTrigger, kSlot, kSample}) BindForWriting(target);
    }
    // The halves are exchanged only after a successful read: 0x00020001 becomes 0x00010002.
    DWORD GetSensorSerialNumber(int* out) override {
        const DWORD result = GasGroup::GetSensorSerialNumber(out);
        if (!result) *out = int(std::rotl(DWORD(*out), 16));  // it comes with its halves exchanged
        return result;
    }
    // The trigger counts as one of gas if slot 0 holds mass flow and slot 1 density. Another
    // variable in either slot is an answer, not an error: the result is 0 and *isOfGas stays
    // false.
    DWORD SelectTrigger(bool* isOfGas) override {
        constexpr int kGasTrigger = 0;  // assumed
        *isOfGas = false;
        if (const DWORD r = Send(kIndex, kGasTrigger)) return r;
        // The slot index has to be written before each read, because one register shows the value
        // of whichever slot is selected.
        for (int slot = 0; const int variable : {Variable::MassFlow, Variable::Density}) {
            if (const DWORD r = Send(kSlot, slot++)) return r;
            if (const DWORD r = ReadItemById(IdOf(kSlotValue))) return r;
            if (ValueOf(kSlotValue) != variable) return 0;
        }
        *isOfGas = true;
        return 0;
    }
    DWORD StartTrigger() override { return Send(kTrigger, 1); }
    DWORD SelectBufferSample(int index) override { return Send(kSample, index); }

private:
    // The value is narrowed to 16 bits, so it must not exceed 32767.
    DWORD Send(Register r, int value) { return WriteItem(FindItem(r), VARIANT(std::int16_t(value))); }
    static constexpr Register kIndex = "w42800_TriggerIndex", kTrigger = "w42801_TriggerStatusCode",
                              kSlot = "w42831_TriggerStorageTypeIndex", kSlotValue = "w42832_TriggerStorageTypeValue",
                              kSample = "w42834_TriggerBufferSampleIndex";
};

static const OfferGroups<QorGroupEntrainedGasAnalyst> offered;
