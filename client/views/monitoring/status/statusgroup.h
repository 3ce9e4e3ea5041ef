// The group of a status page, for both protocols: the catalogue says where each alarm's bit is.
#pragma once
#include "client/device/group/hartcommand.h"
#include "client/views/monitoring/status/statuslists.h"

class StatusGroup : public QorGroup {
public:
    struct Light {
        int control;
        Alarm alarm;
    };
    StatusGroup(const StatusList&, const QorTransmitter&);
    /// In the list's order. One whose register has no number yet is among them, and stays grey.
    const std::vector<Light>& GetLights() const { return m_lights; }

private:
    bool BindOverHart(const AlarmFacts&, ControlId light, const QorTransmitter&);
    bool BindOverModbus(const AlarmFacts&, ControlId light);
    C048_ReadAddlTransmitterStatus m_bytes{*this};
    std::vector<Light> m_lights;
};
