// The HART commands as items: what the servers offer is what the client knows.
#pragma once
#include "catalogue/hartcatalogue.h"
#include <vector>

struct HartItem {
    std::string name;
    int kind, offset, type, length;  ///< kind: 0 reply, 1 request, 2 both
};
std::vector<HartItem> ItemsOf(const HartRow&, int type);

/// A branch of a server's address space: "Universal", "Common" or "Specific_GenericTransmitter".
template <class Visit>
void EachHartCommand(std::string_view branch, Visit visit) {
    eachCommand([&](std::span<const HartRow> forms) {
        if (forms[0].set() == branch) visit(forms);
    });
}
