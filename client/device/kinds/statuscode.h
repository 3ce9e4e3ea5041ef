// What a part of the main frame's status bar tells: of the connection, the transmitter's faults, its update rate.
#pragma once

namespace StatusCode {
enum : int {
    Connected = 1,
    Disconnected,
    CommunicationError,
    NoAlarm,
    Alarm,
    FaultUnknown,
    ConnectionUnknown,
    RateNotApplicable,
    RateNormal,
    RateSpecial,
    Busy
};
}
