#include "client/shell/screen/rows.h"
#include <algorithm>
#include <span>

static void Collect(std::span<const Line> lines, const std::vector<int>& wanted, std::vector<int>& found) {
    for (const Line& line : lines) {
        Collect({line.part, std::size_t(line.count)}, wanted, found);
        if (std::ranges::any_of(line.cells, [&](const Control& c) { return std::ranges::count(wanted, c.id) != 0; }))
            for (const Control& c : line.cells)
                if (c.id) found.push_back(c.id);
    }
}
std::vector<int> RowsOf(const DialogTemplate& dialog, const std::vector<int>& ids) {
    std::vector<int> rows;
    Collect(dialog.lines, ids, rows);
    return rows;
}
