/*
 * Places the texts of a report on a sheet of eleven columns, with rows counted from one. Bands go
 * where their gridRow says, signatures, footnote and chart have fixed rows, and the notes follow
 * the chart. The chart must be placed before the notes, because Put extends the list of row
 * heights and the chart's height is set on the last element.
 */
#include "client/verification/reports/reportgrid.h"
#include "client/verification/reports/logos.h"
#include "client/verification/texts.h"

namespace {
using enum Grid::Align;
constexpr Grid::Font kTitle{20, true}, kLabel{16, true}, kHeading{16, true, true}, kValue{16};
constexpr Grid::Font kNotesHeading{14, true, true}, kNoteTitle{14, true}, kNoteText{14};
constexpr int kColumns = 11, kUnitWidth = 8, kRowHeight = 15;
constexpr int kSignatureRow = 40, kFootnoteRow = 43, kChartRow = 47;

/// The columns of one half of the sheet.
struct Half {
    int first, label, heading, value;
};
// Columns 6 and 10 are in neither label nor value: they are the narrow gaps between the two.
constexpr Half kLeft{1, 5, 5, 7}, kRight{8, 9, 9, 11};

Grid::Cell& Put(Grid& grid, int first, int last, int row, const CString& text = {}, Grid::Font font = kValue,
                Grid::Align align = Left) {
    if (std::ssize(grid.heights) < row) grid.heights.resize(std::size_t(row), kRowHeight);
    // Both columns are included, so 9 to 11 spans three.
    return grid.cells.emplace_back(Grid::Cell{first, row, last - first + 1, 1, text, font, align});
}

void PutSection(Grid& grid, const TestReport::Band& band, const TestReport::Section& section, Half half) {
    int row = band.gridRow;
    const CString& heading = section.heading.text;
    Put(grid, half.heading, half.value, row, heading + (band.refersToFootnote ? L"*" : L""), kHeading, Center);
    for (const TestReport::Entry& entry : section.entries) {
        ++row;
        // The row is counted already, so an empty entry leaves a blank line and the ones after it
        // stay level with the other half.
        if (entry.label.key.empty()) continue;
        Put(grid, half.first, half.label, row, entry.label.text + L":", heading.empty() ? kLabel : kValue, Right);
        Put(grid, half.value, half.value, row, entry.value, entry.isVerdict ? kLabel : kValue);
    }
}

void PutNotes(Grid& grid, const std::vector<TestReport::Note>& notes) {
    int row = kChartRow, number = 0;
    // Here row is the last one used, so this heading goes to row 48 and the first note's title to
    // 49.
    Put(grid, 1, kColumns, ++row, LoadString(IDS_REPORT_NOTES), kNotesHeading);
    for (const TestReport::Note& note : notes) {
        Put(grid, 1, 1, ++row, std::to_wstring(++number) + L".", kNoteTitle, Right);
        Put(grid, 3, kColumns, row, note.title.text, kNoteTitle);
        for (const TestReport::Text& paragraph : note.paragraphs)
            Put(grid, 3, kColumns, ++row, paragraph.text, kNoteText);
        wchar_t letter = L'a';
        for (const TestReport::Text& step : note.steps) {
            Put(grid, 3, 4, ++row, {letter++, L'.'}, kNoteText);
            Put(grid, 5, kColumns, row, step.text, kNoteText);
        }
    }
}
}  // namespace

Grid LayOutReport(const TestReport& report, const std::optional<Chart>& chart) {
    Grid grid;
    for (int width : {9, 1, 1, 1, 14, 1, 19, 10, 19, 1, 20}) grid.widths.push_back(width * kUnitWidth);
    Put(grid, 1, 5, 1).picture = ParentLogo;
    Put(grid, 7, 9, 1, LoadString(report.form.title), kTitle, Center);
    Put(grid, 11, 11, 1, {}, kValue, Right).picture = MakerLogo;
    Put(grid, 7, 9, 2, report.Date(), kValue, Center);
    Put(grid, 7, 9, 3, report.Time(), kValue, Center);
    grid.heights.front() = 50;

    for (const TestReport::Band& band : report.bands) {
        PutSection(grid, band, band.left, kLeft);
        PutSection(grid, band, band.right, kRight);
    }
    // The first signature goes to the left and any other to the right, so there is room for two.
    for (std::size_t i = 0; i < report.signatures.size(); ++i)
        Put(grid, i ? 9 : 1, i ? 11 : 7, kSignatureRow, report.signatures[i].text, kNoteText).lineAbove = true;
    Put(grid, 1, kColumns, kFootnoteRow, report.footnote.text, kNoteText).rows = 3;

    Put(grid, 1, kColumns, kChartRow).chart = chart;
    grid.heights.back() = 322;
    grid.pageBreaks = {kChartRow};
    PutNotes(grid, report.notes);
    return grid;
}
