/*
 * Turns a HART command into a list of items, from the request first and then from the reply. A
 * name that comes again at the same offset becomes one item of kind 2, and at another offset it
 * ends the program.
 */
#include "tools/databases/hartitems.h"
#include "tools/databases/builder.h"
#include <algorithm>

std::vector<HartItem> ItemsOf(const HartRow& row, int type) {
    std::vector<HartItem> items;
    const auto add = [&](std::string_view fields, int kind) {
        eachField(fields, type, [&](const HartField& f) {
            const std::string name = f.mark == '#' || f.mark == '!' ? std::string(f.stem) : f.name();
            const auto same =
                std::find_if(items.begin(), items.end(), [&](const HartItem& i) { return i.name == name; });
            if (same == items.end())
                items.push_back({name, kind, f.offset, f.length ? int(f.type) : 1, std::max(1, f.length)});
            else if (same->offset == f.offset)
                same->kind = 2;
            else
                Fail(std::string(row.name) + "." + name + " has two places");
        });
    };
    add(row.request, 1);
    // If the reply repeats the request, the same fields run through `add` twice and so become kind
    // 2.
    add(row.repeatsRequest() ? row.request : row.response, 0);
    return items;
}
