#include "client/device/kinds/gasgroup.h"
#include "client/modbus/monitoring/monitoringgroup.h"
#include <bit>

class QorGroupEntrainedGasAnalyst : public MonitoringGroup<GasGroup> {
public:
    QorGroupEntrainedGasAnalyst() {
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
        BindForWriting(kTrigger);
        BindForWriting(kSample);
    }
    DWORD GetSensorSerialNumber(int* out) override {
        const DWORD result = GasGroup::GetSensorSerialNumber(out);
        if (!result) *out = int(std::rotl(DWORD(*out), 16));  // it comes with its halves exchanged
        return result;
    }
    DWORD StartTrigger() override { return WriteItem(FindItem(kTrigger), VARIANT(std::int16_t(1))); }
    DWORD SelectBufferSample(int index) override { return WriteItem(FindItem(kSample), VARIANT(std::int16_t(index))); }

private:
    static constexpr Register kTrigger = "w42801_TriggerStatusCode", kSample = "w42834_TriggerBufferSampleIndex";
};

static const OfferGroups<QorGroupEntrainedGasAnalyst> offered;
