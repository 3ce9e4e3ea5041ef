// The HART commands as items: what the servers offer is what the client knows.
#pragma once
#include "catalogue/hartcatalogue.h"
#include <vector>

struct HartItem {
    std::string name;
    int kind, offset, type, length;  ///< kind: 0 reply, 1 request, 2 both
};
std::vector<HartItem> ItemsOf(const HartRow&, int type);

/// The item set's form for a model; null when it has no such command.
const HartRow* FormFor(std::span<const HartRow> set, const ModelFacts&);

template <class Visit>
void EachHartSet(std::string_view branch, Visit visit) {
    for (std::size_t last = 0; last < std::size(kHartRows); ++last) {
        const auto rows = rowsOf(HartSet(last));
        const bool isLast = last + 1 == std::size(kHartRows) || kHartRows[last + 1].name != rows[0].name;
        if (isLast && rows[0].set() == branch) visit(rows);
    }
}
