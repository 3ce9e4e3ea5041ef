// Dialog templates as tables: rows and boxes that lay themselves out.
#pragma once
#include "platform/ui/controls.h"
#include <span>
#include <vector>

enum Style : unsigned {
    Hidden = 1,
    Disabled = 2,
    ReadOnly = 4,
    Default = 8,     ///< the button that Enter presses
    Closing = 8192,  ///< the one that Escape presses, where it isn't IDCANCEL
    Note = 16,       ///< a text over the whole row, in as many lines as it needs
    Wide = 32,       ///< twice as wide
    Narrow = 64,     ///< half as wide
    Lines = 128,     ///< an edit or a list of several lines
    Editable = 256,  ///< a combo box that takes any text
    Password = 512,
    Multiple = 1024,   ///< a list in which several entries can be selected
    KeepsRoom = 4096,  ///< while it is hidden, too: nothing moves when it comes
    Fill = 2048        ///< takes the room that is left
};

/// One control of a template; without a class it is a label.
struct Control {
    int id = 0;
    const wchar_t* text = L"";
    unsigned style = 0;
    std::unique_ptr<CWnd> (*make)() = nullptr;
};
template <class T>
std::unique_ptr<CWnd> NewWindow() {
    return std::unique_ptr<CWnd>(new T);
}
template <class T>
constexpr Control Ctl(int id, const wchar_t* text = L"", unsigned style = 0) {
    return {id, text, style, &NewWindow<T>};
}

inline constexpr int kMaxCells = 8;
struct Line {
    enum Kind : unsigned char {
        row,
        same,
        box,
        end,
        column,
        below,
        buttons,
        centered,
        use
    } kind;  ///< centered: buttons in the middle
    Control cells[kMaxCells];
    const Line* part = nullptr;
    int count = 0;
};
/// Cells stand under the cells of the rows above; {} leaves one free. A row without a shown control closes up.
constexpr Line Row(Control a, Control b = {}, Control c = {}, Control d = {}, Control e = {}, Control f = {},
                   Control g = {}, Control h = {}) {
    return {Line::row, {a, b, c, d, e, f, g, h}};
}
/// Takes turns with the row above: of the controls in one place only one is shown at a time.
constexpr Line Same(Control a, Control b = {}, Control c = {}, Control d = {}, Control e = {}, Control f = {},
                    Control g = {}, Control h = {}) {
    return {Line::same, {a, b, c, d, e, f, g, h}};
}
/// The dialog's buttons, at its bottom right: in sight also while the fields above scroll. Rows after them stand below.
constexpr Line Buttons(Control a, Control b = {}, Control c = {}, Control d = {}, Control e = {}, Control f = {},
                       Control g = {}, Control h = {}) {
    return {Line::buttons, {a, b, c, d, e, f, g, h}};
}
template <class Group = CGroupBox>
constexpr Line Box(int id, const wchar_t* caption, unsigned style = 0) {
    return {Line::box, {Ctl<Group>(id, caption, style)}};
}
constexpr Line EndBox() { return {Line::end, {}}; }
constexpr Line Column() { return {Line::column, {}}; }  ///< goes on at the top, to the right
constexpr Line Below() { return {Line::below, {}}; }    ///< ends the columns; goes on under all of them

/// Rows that several dialogs share.
template <std::size_t N>
constexpr Line Use(const Line (&lines)[N]) {
    return {Line::use, {}, lines, int(N)};
}

struct DialogTemplate {
    int id;
    const wchar_t* caption;
    std::span<const Line> lines;

    /// A double id or an open box doesn't compile.
    template <std::size_t N>
    consteval DialogTemplate(int id, const wchar_t* caption, const Line (&lines)[N])
        : id(id), caption(caption), lines(lines) {
        int ids[500] = {}, n = 0;
        if (Check(lines, int(N), ids, n)) throw "Box without EndBox";
    }
    /// Made at run time, unchecked; the lines must live as long as the dialog.
    static DialogTemplate Of(int id, const wchar_t* caption, std::span<const Line> lines) {
        return DialogTemplate(id, caption, lines, 0);
    }
    /// As the window has them: with the shared ones in their place, and an id of its own for each -1.
    std::vector<Line> GetLines() const;

private:
    DialogTemplate(int id, const wchar_t* caption, std::span<const Line> lines, int)
        : id(id), caption(caption), lines(lines) {}
    static consteval int Check(const Line* lines, int count, int* ids, int& n) {
        int depth = 0;
        for (int l = 0; l < count; ++l) {
            const Line& line = lines[l];
            if (line.part) depth += Check(line.part, line.count, ids, n);
            depth += (line.kind == Line::box) - (line.kind == Line::end);
            if (depth < 0) throw "EndBox without Box";
            for (const Control& c : line.cells)
                if (c.id > 0) {
                    for (int i = 0; i < n; ++i)
                        if (ids[i] == c.id) throw "two controls with one id";
                    ids[n++] = c.id;
                }
        }
        return depth;
    }
};
