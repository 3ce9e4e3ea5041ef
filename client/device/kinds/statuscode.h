// What a part of the main frame's status bar tells: of the connection, the transmitter's faults, its update rate.
#pragma once
#include "client/device/access/transmitterguard.h"
#include "client/device/group/item.h"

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

/// By the quality of an item that is always read.
inline int ConnectionStatusOf(const ClientSideItem* item) {
    const WORD quality = item ? item->GetQuality() : WORD(OPC_QUALITY_BAD);
    if (quality & OPC_QUALITY_MASK) return StatusCode::Connected;
    return IsLoss(quality) ? StatusCode::CommunicationError : StatusCode::ConnectionUnknown;
}
