// The group of a status page, for both protocols: the catalogue says where each alarm's bit is.
#pragma once
#include "client/device/alarms/alarmtable.h"
#include "client/device/alarms/statuslists.h"

class StatusGroup : public QorGroup {
public:
    struct Light {
        int control;
        Alarm alarm;
    };
    explicit StatusGroup(Severity);
    /// In the list's order. One whose register has no number yet is among them, and stays grey.
    const std::vector<Light>& GetLights() const { return m_lights; }

private:
    AlarmBits m_bits{*this};
    std::vector<Light> m_lights;
};
