// The chart and the grid.
#include "platform/base/locale.h"
#include "platform/ui/grid/painter.h"
#include "tests/registry.h"
#include "tests/screentest.h"
#include <cmath>
#include <fstream>

namespace {
std::string Labels(Chart::Range range, Chart::Scale scale, int most) {
    std::string all;
    for (const Tick& tick : Ticks(range, scale, most)) all += ToUtf8(tick.label) + " ";
    return all;
}
std::string Content(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

TEST(Chart, TicksAreRound) {
    using enum Chart::Scale;
    // A step of 1 would need nine ticks where six are allowed, so the step becomes 2.
    EXPECT_EQ(Labels({-4.2, 4.2}, Numbers, 6), "-4 -2 0 2 4 ");
    EXPECT_EQ(Labels({0.6, 1.07}, Numbers, 6), "0.6 0.7 0.8 0.9 1.0 ");
    EXPECT_EQ(Labels({0.6, 1.4}, Numbers, 4), "0.6 1.4 ") << "one number would hide the spread";
    // Counts take whole numbers only, and 1 is the only one in this range.
    EXPECT_EQ(Labels({0.25, 1.75}, Counts, 10), "1 ");
    EXPECT_EQ(Labels({0, 10000}, Counts, 4), "0 5000 10000 ");
    const double noon = COleDateTime(2020, 5, 1, 12, 0, 0).GetDate();
    // Dates count in days, hence the division by 86400. From 12:00:07 to 12:02:04 a step of 30
    // seconds gives four ticks.
    EXPECT_EQ(Labels({noon + 7 / 86400.0, noon + 124 / 86400.0}, Dates, 6), "12:00:30 12:01:00 12:01:30 12:02:00 ");
    EXPECT_EQ(Labels({0, INFINITY}, Numbers, 6), "");
    SetUserLocale(Locale::German());
    EXPECT_EQ(Labels({-0.005, 0.005}, Numbers, 3), "-0,005 0,000 0,005 ");
    // The locale outlives the test, so it is put back for those that follow.
    SetUserLocale(Locale::English());
}

TEST(Chart, AFixedRangeMovesAlongAndAFreeOneIgnoresGaps) {
    Chart chart;
    chart.x.range = {0, 60};
    chart.y.resize(1);
    chart.series.resize(1);
    for (int second = 0; second <= 70; second += 5) chart.Append(second, {second == 40 ? NAN : 5.0});
    // The last point at 70 pushes the range of width 60 on to 10, and points before that are
    // dropped. The NAN at 40 does not spoil the range of y, which is widened around the only
    // value, 5.
    EXPECT_EQ(chart.RangeOfX(), (Chart::Range{10, 70}));
    EXPECT_EQ(chart.series[0].points.front().x, 10);
    EXPECT_TRUE(chart.RangeOfY(0).low < 5 && chart.RangeOfY(0).low > 4 && chart.RangeOfY(0).high > 5);
}

using Charts = ScreenTest;
TEST_F(Charts, APictureIsSavedOrTheUserIsTold) {
    const TestRegistry home;
    CChartCtrl control;
    Chart chart;
    chart.y.resize(1);
    chart.series.push_back({.label = L"Density", .points = {{1, 1}, {2, NAN}, {3, 1e300}}});
    control.SetChart(chart);
    ExpectFile(FromUtf8((home.folder() / "a.jpg").string()));
    control.SavePictureAs();
    // A JPEG file begins with these two bytes, so the format has followed the extension.
    EXPECT_TRUE(Content(home.folder() / "a.jpg").starts_with("\xFF\xD8"));
    ExpectFile(L"/nowhere/a.png");
    control.SavePictureAs();
    EXPECT_EQ(TakeMessages(), std::vector<CString>{L"Unable to save the picture."});
}

using Grids = ScreenTest;
struct Path {  // where programs are looked for
    explicit Path(const std::string& folders) { setenv("PATH", folders.c_str(), 1); }
    Path(const Path&) = delete;
    ~Path() { setenv("PATH", before.c_str(), 1); }
    // Initialised before the constructor's body runs, so it holds the old PATH that the destructor
    // puts back.
    std::string before = std::getenv("PATH");
};
TEST_F(Grids, RowsGrowWithTheirTextsAndPagesKeepSpansTogether) {
    Grid grid{{100, 100}, std::vector(6, 20), {{.column = 1, .row = 2, .columns = 15, .rows = 2}}, {6}};
    std::string firstRows;
    for (const GridPainter::Page page : GridPainter(grid).Pages(45)) firstRows += std::to_string(page.first);
    // Two rows of 20 fit into 45. Row 3 belongs to the span begun in row 2, so row 1 stays alone
    // and the pages start at 1, 2, 4 and 6.
    EXPECT_EQ(firstRows, "1246");
    grid.cells.push_back({.column = 1, .row = 1, .text = CString(100, L'x')});
    EXPECT_GT(GridPainter(grid).Height(), 6 * 20 + 50);
}

const Grid kLong{{600}, std::vector(50, 50), {{.column = 1, .row = 50, .text = L"End"}}, {}};

TEST_F(Grids, WithoutAPrinterASheetShrinksIntoAPdfOfTwoPages) {
    const TestRegistry home;
    const Path path("/nowhere");
    ExpectFile(FromUtf8((home.folder() / "a.pdf").string()));
    // No print program can be found on this PATH, so a file is asked for, and the 2500 units of
    // height are scaled down to the two pages passed here.
    EXPECT_EQ(PrintGrid(kLong, L"Job", 2), S_OK);
    EXPECT_NE(Content(home.folder() / "a.pdf").find("/Count 2\n"), std::string::npos);
    ExpectFile(L"/nowhere/a.pdf");
    EXPECT_EQ(PrintGrid(kLong, L"Job", 2), E_FAIL);
    ExpectFile(L"");
    EXPECT_EQ(PrintGrid(kLong, L"Job", 2), S_FALSE);
}

class Printing : public ScreenTest {
protected:
    void SetUp() override { Answer("lpstat", "echo system default destination: Office"); }
    void Answer(const char* program, const std::string& script) {
        std::ofstream(home.folder() / program) << "#!/bin/sh\n" + script;
        std::filesystem::permissions(home.folder() / program, std::filesystem::perms::owner_all);
    }
    const TestRegistry home;
    // Needs home built first, so the order of these members counts. The folder leads so that its
    // scripts win over installed programs, and the system folders remain for cat and sleep.
    const Path path{home.folder().string() + ":/usr/bin:/bin"};
};
TEST_F(Printing, AJobThatThePrintSystemRefusesDoesNotCountAsPrinted) {
    // The script keeps what reaches its standard input, which is the PDF itself.
    Answer("lp", "cat >$HOME/printed");
    EXPECT_EQ(PrintGrid(kLong, L"Job", 2), S_OK);
    EXPECT_NE(Content(home.folder() / "printed").find("/Count 2\n"), std::string::npos);
    Answer("lp", "exit 1");
    EXPECT_EQ(PrintGrid(kLong, L"Job", 2), E_FAIL);
}
TEST_F(Printing, WindowsLiveWhileAPrinterIsWaitedFor) {
    static constexpr Line kNothing[] = {Row({1, L""})};
    static constexpr DialogTemplate kWindow{521, L"Values", kNothing};
    struct Window : CDialog {
        explicit Window(std::filesystem::path f) : CDialog(kWindow), news(std::move(f)) {}
        bool OnMessage(MSG& m) override {
            if (m.message == WM_USER) std::ofstream(news) << "news";
            return CDialog::OnMessage(m);
        }
        const std::filesystem::path news;
    } window(home.folder() / "news");
    window.Create();
    // Posted and not sent: the window handles it only if PrintGrid serves messages while lp runs.
    // The script waits for the file written then, so without that neither would end.
    PostMessage(window.GetSafeHwnd(), WM_USER);
    Answer("lp", "until [ -s $HOME/news ]; do sleep 0.01; done");
    EXPECT_EQ(PrintGrid(kLong, L"Job", 2), S_OK);
}
}  // namespace
