#include "client/hart/connect/channelassignments.h"

DWORD HartQorGroupFixDOHelper::Read(const ItemRef& channel, int* out) {
    ClientSideItem* item = m_group.FindItem(channel);
    *out = -1;
    if (!item) return 0;
    const DWORD result = m_group.ReadItems({&item, 1});
    return result ? result : item->GetLongValue(*out);
}
