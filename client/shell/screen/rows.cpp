/*
 * Works out from a dialog template which controls belong together. RowsOf looks at single lines,
 * while CaptionsOf pairs texts with what they name or give the unit of. For that, CaptionFinder
 * walks the lines once: cells collect in m_row until a new row starts, then EndRow settles the
 * row's texts against the neighbouring cells. Texts that fit no neighbour wait in m_rest for the
 * frame around them, whose controls are complete only after the walk.
 */
#include "client/shell/screen/rows.h"
#include <algorithm>
#include <span>

// A line is taken once even when several of its cells match. Each Line counts by itself here, so a
// `same` line does not bring in the row it continues.
std::vector<int> RowsOf(const DialogTemplate& dialog, const std::vector<int>& ids) {
    std::vector<int> rows;
    for (const Line& line : dialog.GetLines())
        if (std::ranges::any_of(line.cells, [&](const Control& c) { return std::ranges::count(ids, c.id) != 0; }))
            for (const Control& c : line.cells)
                if (c.id) rows.push_back(c.id);
    return rows;
}

namespace {
// Good for one Find: the members gather state during the walk, and the result is moved out at the
// end.
class CaptionFinder {
public:
    explicit CaptionFinder(const CWnd& dialog) : m_dialog(dialog) {}
    std::vector<ControlCaption> Find(std::span<const Line> lines) {
        Walk(lines);
        // No line follows the last row to close it.
        EndRow();
        for (const auto& [text, frame] : m_rest) m_found.push_back({text, m_found[frame].controls});
        // Has to come after m_rest is resolved, since erasing shifts the indexes that it holds.
        std::erase_if(m_found, [](const ControlCaption& c) { return c.controls.empty(); });
        return std::move(m_found);
    }

private:
    /// With the controls that take turns there.
    struct Place {
        std::vector<int> texts, controls;
    };
    void Walk(std::span<const Line> lines) {
        for (const Line& line : lines) {
            // Comes before the frame is popped or pushed, because EndRow gives leftover texts to
            // the frame that is open at that moment.
            if (line.kind != Line::same) EndRow();
            if (line.kind == Line::end) m_frames.pop_back();
            if (line.kind == Line::box) {
                // An index, not a pointer: m_found grows during the walk and may move its
                // elements.
                m_frames.push_back(m_found.size());
                m_found.push_back({line.cells[0].id, {}});
            }
            if (line.kind == Line::row || line.kind == Line::same) AddRow(line);
        }
    }
    void AddRow(const Line& line) {
        for (int i = 0; i < kMaxCells; ++i) {
            const Control& c = line.cells[i];
            if (!c.id || c.style & Note) continue;  // a note may say why the rest is grey
            (c.make ? m_row[i].controls : m_row[i].texts).push_back(c.id);
            // Nested frames each get the control, so an outer frame also covers what its inner
            // frames hold.
            for (const std::size_t frame : m_frames)
                if (c.make) m_found[frame].controls.push_back(c.id);
        }
    }
    // A name to the left wins over a unit to the right. With texts in cells 0 and 2 and an edit in
    // cell 1, text 0 finds the edit in the next cell, and text 2 falls back to the cell before it.
    void EndRow() {
        for (int i = 0; i < kMaxCells; ++i)
            for (const int text : m_row[i].texts)
                if (i + 1 < kMaxCells && HaveName(m_row[i + 1].controls))
                    m_found.push_back({text, m_row[i + 1].controls});
                else if (i && HaveUnit(m_row[i - 1].controls))
                    m_found.push_back({text, m_row[i - 1].controls});
                else if (!m_frames.empty())
                    m_rest.emplace_back(text, m_frames.back());
        for (Place& place : m_row) place = {};
    }
    /// A button names itself: a text before it stands alone, such as a result.
    bool HaveName(const std::vector<int>& controls) const {
        return std::ranges::any_of(controls,
                                   [this](int id) { return m_dialog.GetDlgItem(id)->GetNative() != Native::Button; });
    }
    bool HaveUnit(const std::vector<int>& controls) const {
        return std::ranges::any_of(controls, [this](int id) {
            const Native kind = m_dialog.GetDlgItem(id)->GetNative();
            return kind == Native::Edit || kind == Native::Readout;
        });
    }

    const CWnd& m_dialog;
    std::vector<ControlCaption> m_found;
    std::vector<std::size_t> m_frames;                // the open ones
    std::vector<std::pair<int, std::size_t>> m_rest;  // texts that belong to a frame as a whole
    Place m_row[kMaxCells];
};
}  // namespace

std::vector<ControlCaption> CaptionsOf(const DialogTemplate& dialog, const CWnd& window) {
    return CaptionFinder(window).Find(dialog.GetLines());
}
