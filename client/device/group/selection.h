// Picking items out of a group.
#pragma once
#include "client/device/group/group.h"
#include <algorithm>

/// Those of the group's items for which `wanted` holds, in their order.
template <class Wanted>
QorGroup::Items Select(const QorGroup& group, Wanted wanted) {
    QorGroup::Items some = group.GetItems();
    std::erase_if(some, [&](auto& item) { return !wanted(*item); });
    return some;
}
/// The item tells the unit of a number that the user sees.
inline bool TellsUnit(const ClientSideItem& item) {
    return item.display &&
           std::ranges::any_of(item.controls, [&](int id) { return item.display->TellsUnit(item, id); });
}
inline auto OneOf(QorGroup::ItemSpan items) {
    return [items](ClientSideItem& i) { return std::find(items.begin(), items.end(), &i) != items.end(); };
}
