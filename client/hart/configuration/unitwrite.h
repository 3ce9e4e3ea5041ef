// For commands that carry a unit together with numbers in it: a new unit takes them along, converted.
#pragma once
#include "catalogue/units.h"
#include "client/device/group/hartcommand.h"

struct NumberInUnit {
    std::string_view field;
    enum Kind { OfRate, OfTotal, PerTotal } kind = OfRate;
    std::optional<double> Convert(double value, int from, int to) const {
        if (kind == OfRate) return ConvertUnit(value, from, to);
        const auto one = FindFlowUnit(from), other = FindFlowUnit(to);
        if (!one || !other) return {};
        return (kind == PerTotal ? ConvertPerUnit : ConvertUnit)(value, one->total, other->total);
    }
};

/// What can't be converted, as to a special unit, stays as it is.
inline DWORD WriteUnit(ClientSideItem& unit, const VARIANT& code, std::initializer_list<NumberInUnit> numbers) {
    HartCommand &read = *unit.command, &write = *unit.road.command;
    unit.SetValue(code);
    if (const DWORD result = write.CopyRequestFrom(read)) return result;
    for (const NumberInUnit& n : numbers) {
        const ClientSideItem* item = read.GetItem(read.GetField(n.field).id);
        float held = 0;
        if (!item || item->GetFloatValue(held)) continue;
        const auto value = n.Convert(held, QorGroup::ValueOf(&unit), code.lVal);
        if (const DWORD result = value ? write.SetItemValue(write.GetField(n.field).id, VARIANT(float(*value))) : 0)
            return write.DropRequest(), result;
    }
    const DWORD result = write.Execute();
    return result ? result : read.ReadResponse();
}
