/*
 * Turns an item's OPC quality into a connection code.
 */
#include "client/device/connection/statusbar.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/group/item.h"
#include "client/device/kinds/statuscode.h"

int ConnectionStatusOf(const ClientSideItem* item) {
    using namespace StatusCode;
    if (!item) return ConnectionUnknown;
    const WORD quality = item->GetQuality();
    // Uncertain (0x40) passes the mask as good (0xC0) does; only bad goes on.
    if (quality & OPC_QUALITY_MASK) return Connected;
    return IsLoss(quality) ? CommunicationError : ConnectionUnknown;
}
