// What the status bar tells of the transmitter's faults: whether any is active that its status pages show.
#pragma once
#include "client/device/alarms/alarmtable.h"
#include "platform/base/message.h"

/// Each item that has such an alarm, with the bits of all that it has.
std::vector<AlarmBit> GetFaultBits(const AlarmBits&);
int FaultStatusOf(const QorGroup&, std::span<const AlarmBit>);  ///< StatusCode

/// What a screen has read counts for the status bar, too, where that has nothing younger.
void ShareFaults(const QorGroup& shown);
/// A screen that shows a fault. The status bar may know that it has ended before the screen's next scan tells, but
/// doesn't contradict it.
class FaultLight {
public:
    FaultLight() = default;
    FaultLight(const FaultLight&) = delete;
    ~FaultLight() { Switch(false); }
    void Switch(bool on);
    static bool IsAnyOn() { return s_lit > 0; }

private:
    bool m_isOn = false;
    static inline int s_lit = 0;
};
inline const UINT WM_FAULTS_SHARED = NewMessage();  ///< to the main frame, which asks for the fault status again
