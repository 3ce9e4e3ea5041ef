// A line chart as plain data. One painter draws it on the screen, into a picture and on paper.
#pragma once
#include "platform/ui/window.h"
#include <filesystem>
#include <optional>
#include <vector>

class QPainter;

struct Chart {
    struct Range {
        double low = 0, high = 0;
        friend bool operator==(const Range&, const Range&) = default;
    };
    struct Axis {
        CString label;
        std::optional<Range> range = {};  ///< none: as the points and lines need it
    };
    enum class Scale { Numbers, Counts, Dates };  ///< Dates: as COleDateTime counts them
    enum class Symbol { None, Circle, Square, Triangle };
    struct Point {
        double x, y;  ///< not a number: a gap in the line
        bool marked = false;
    };
    struct Series {
        CString label;  ///< in the legend
        COLORREF color = 0;
        Symbol symbol = Symbol::Circle;
        std::size_t axis = 0;
        std::vector<Point> points = {};  ///< by rising x
    };
    /// A horizontal line with its label at the right end.
    struct Level {
        CString label;
        double y;
        COLORREF color = 0;
        bool dashed = false;
        std::size_t axis = 0;
    };
    /// How the marked points look, and what the legend calls them.
    struct Marking {
        CString label;
        COLORREF color = 0;
    };

    CString title, subtitle;
    Axis x;
    Scale xScale = Scale::Numbers;
    std::vector<Axis> y;  ///< one below the other, each with a field of its own
    std::vector<Series> series;
    std::vector<Level> levels;
    Marking marking;

    /// One more point for each series. Beyond a fixed x range, the range moves along and forgets what it leaves.
    void Append(double at, std::initializer_list<double> values);
    Range RangeOfX() const;
    Range RangeOfY(std::size_t axis) const;
};

struct Tick {
    double at;
    CString label;
};
/// Round values within the range, at most `most` of them, written as the user writes them.
std::vector<Tick> Ticks(Chart::Range, Chart::Scale, int most);

void DrawChart(QPainter&, const CRect&, const Chart&);
/// The file's ending chooses the format: .png, .jpg or .bmp.
bool SaveChart(const Chart&, const std::filesystem::path&);

/// In a template: Row(Ctl<CChartCtrl>(id, L"", Fill)). Its right-click menu saves the picture.
class CChartCtrl : public CWnd {
public:
    Native GetNative() const override { return Native::Picture; }
    void SetChart(std::optional<Chart>);  ///< none: an empty frame
    const std::optional<Chart>& GetChart() const { return m_chart; }
    void Append(double at, std::initializer_list<double> values);
    void SavePictureAs();  ///< asks for the file

    void OnAttach(const CString&) override;
    bool OnDraw(CDC&) override;

private:
    std::optional<Chart> m_chart;
};
