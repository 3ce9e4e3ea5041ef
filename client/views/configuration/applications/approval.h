// What a transmitter's weights-and-measures approval allows, for pages whose group holds its world area.
#pragma once
#include "client/device/connection/transmitter.h"
#include "client/device/group/group.h"

inline constexpr Register kWorldArea = "wnc41470_WorldAreaCode";
inline constexpr int kOiml = 1;
inline constexpr int kTransferRevision = 61;  ///< the first with transfer tickets

inline bool IsApproved(const QorTransmitter& t, const QorGroup& group) {
    return t.Has(Option::CustodyTransfer) && group.ValueOf(kWorldArea) == kOiml;
}
inline bool AllowsTransfers(const QorTransmitter& t, const QorGroup& group) {
    return t.GetSoftwareRevision() >= kTransferRevision && IsApproved(t, group);
}
