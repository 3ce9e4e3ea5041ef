// What the two groups of the entrained-gas view share: each getter answers from the item that the protocol has bound.
#pragma once
#include "client/views/monitoring/gas/entrainedgas.h"

class GasGroup : public EntrainedGasAnalystGroup {
public:
    DWORD GetMassFlowRate(float* out) override { return Get(m_massFlow.value, out); }
    DWORD GetMassFlowUnit(int* out) override { return Get(m_massFlow.unit, out); }
    DWORD GetDensity(float* out) override { return Get(m_density.value, out); }
    DWORD GetDensityUnit(int* out) override { return Get(m_density.unit, out); }
    DWORD GetTemperature(float* out) override { return Get(m_temperature.value, out); }
    DWORD GetTemperatureUnit(int* out) override { return Get(m_temperature.unit, out); }
    DWORD GetDriveGain(float* out) override { return Get(m_driveGain, out); }
    DWORD GetLeftPickoffAmplitude(float* out) override { return Get(m_leftPickoff, out); }
    DWORD GetTubeFrequency(float* out) override { return Get(m_tubeFrequency, out); }
    DWORD GetSensorType(CString* out) override { return Has(m_sensorType) ? m_sensorType->GetValueText(*out) : kNone; }
    DWORD GetSensorSerialNumber(int* out) override { return Get(m_sensorSerial, out); }
    /// Turns the capture's registers to the trigger that this view shows, and tells whether its first two slots are
    /// mass flow and density.
    virtual DWORD SelectTrigger(bool*) { return QOR_E_NOT_SUPPORTED; }

protected:
    /// Read when the view opens, or by the view itself.
    static ClientSideItem* Unsubscribed(ClientSideItem* item) {
        if (item) item->isActive = false;
        return item;
    }
    struct WithUnit {
        ClientSideItem *value = nullptr, *unit = nullptr;
    };
    WithUnit m_massFlow, m_density, m_temperature;
    ClientSideItem *m_driveGain = nullptr, *m_leftPickoff = nullptr, *m_tubeFrequency = nullptr;
    ClientSideItem *m_sensorType = nullptr, *m_sensorSerial = nullptr;

private:
    static constexpr DWORD kNone = QOR_E_ITEM_HAS_NO_DATA;
    static bool Has(const ClientSideItem* item) { return item && item->HasGoodValue(); }
    static DWORD Get(const ClientSideItem* item, float* out) { return Has(item) ? item->GetFloatValue(*out) : kNone; }
    static DWORD Get(const ClientSideItem* item, int* out) { return Has(item) ? GetValue(item, out) : kNone; }
};
