// A chart's ranges and ticks.
#include <algorithm>
#include <cmath>
#include <limits>
#include "platform/base/locale.h"
#include "platform/base/time.h"
#include "platform/ui/chart/chart.h"

namespace {
constexpr double kSecond = 1.0 / 86400;

struct Extent {
    // Starts inside out, so the first finite value sets both ends, and low > high means that
    // nothing was added.
    double low = std::numeric_limits<double>::infinity(), high = -low;
    void Add(double value) {
        if (!std::isfinite(value)) return;
        low = std::min(low, value);
        high = std::max(high, value);
    }
    /// With a margin, and never narrower than `least`.
    Chart::Range Around(double least) const {
        if (low > high) return {0, 1};
        // 0 to 100 gets a margin of 5 on each side; a single value of 10 with a least width of 2
        // becomes 9 to 11.
        const double margin = std::max((high - low) * 0.05, (least - (high - low)) / 2);
        return {low - margin, high + margin};
    }
};
bool Usable(const std::optional<Chart::Range>& r) { return r && r->low < r->high && std::isfinite(r->high - r->low); }

// The smallest of 1, 2, 5 or 10 times a power of ten that reaches `least`, which must be positive:
// 0.03 gives 0.05, and 7 gives 10.
double RoundStep(double least) {
    const double power = std::pow(10, std::floor(std::log10(least)));
    for (double factor : {1, 2, 5})
        if (factor * power >= least) return factor * power;
    return 10 * power;
}
double TimeStep(double least) {
    for (int seconds : {1, 2, 5, 10, 15, 30, 60, 120, 300, 600, 900, 1800, 3600, 7200, 10800, 21600, 43200})
        if (seconds * kSecond >= least) return seconds * kSecond;
    // Beyond half a day only whole days will do, so 13 hours become 1 day.
    return RoundStep(std::max(least, 1.0));
}
CString NumberLabel(double value, double step) {
    // A step of 0.05 needs 2 decimals. The 1e-9 keeps a logarithm that comes out just below a
    // whole number from adding one more.
    const int decimals = std::max(0, int(-std::floor(std::log10(step) + 1e-9)));
    if (decimals > 9 || std::abs(value) >= 1e9) return Format(L"%g", value);
    Locale::Numbers form = UserLocale().numbers;
    form.grouping = 0;
    return GetNumberFormat(Format(L"%.9f", value), decimals, form).value_or(L"");
}
CString DateLabel(double date, double step) {
    return step >= 1 ? COleDateTime(date).Format(DATE_SHORTDATE) : COleDateTime(date).Format(L"%H:%M:%S");
}
}  // namespace

void Chart::Append(double at, std::initializer_list<double> values) {
    for (std::size_t i = 0; i < std::min(values.size(), series.size()); ++i)
        series[i].points.push_back({at, values.begin()[i]});
    // Written with a negation so that a NaN stops here too.
    if (!x.range || !(at > x.range->high)) return;
    // The window keeps its width and slides: 0 to 10 becomes 2 to 12 when a point at 12 arrives,
    // and points before 2 are dropped.
    x.range = Range{x.range->low + at - x.range->high, at};
    for (Series& s : series) std::erase_if(s.points, [&](const Point& p) { return p.x < x.range->low; });
}

Chart::Range Chart::RangeOfX() const {
    if (Usable(x.range)) return *x.range;
    Extent extent;
    for (const Series& s : series)
        for (const Point& p : s.points) extent.Add(p.x);
    return extent.Around(xScale == Scale::Dates ? 10 * kSecond : 1.5);
}

Chart::Range Chart::RangeOfY(std::size_t axis) const {
    if (Usable(y[axis].range)) return *y[axis].range;
    Extent extent;
    for (const Series& s : series)
        if (s.axis == axis)
            for (const Point& p : s.points) extent.Add(p.y);
    for (const Level& level : levels)
        if (level.axis == axis) extent.Add(level.y);
    const double size = std::max(std::abs(extent.low), std::abs(extent.high));
    // If all values are 1000, the least width is 0.1 and the range 999.95 to 1000.05. Without
    // values the size is infinite, but Around returns 0 to 1 before using it.
    return extent.Around(size > 0 ? size * 1e-4 : 2);
}

std::vector<Tick> Ticks(Chart::Range range, Chart::Scale scale, int most) {
    const double least = (range.high - range.low) / std::max(most - 1, 1);
    // Catches empty, reversed and NaN ranges before a logarithm or a division sees them.
    if (!(least > 0) || !std::isfinite(least)) return {};
    const bool dates = scale == Chart::Scale::Dates;
    const double finest = scale == Chart::Scale::Counts ? 1 : 0;
    double step = dates ? TimeStep(least) : RoundStep(std::max(least, finest));
    // Counts the multiples of the step in the range, with a little tolerance so that ticks on its
    // ends survive rounding. If there are fewer than two, the loop below takes the next finer
    // step: times 0.39 and rounded up, 10 becomes 5, 5 becomes 2 and 2 becomes 1.
    const auto count = [&] {
        return int(std::floor(range.high / step + 1e-6) - std::ceil(range.low / step - 1e-6)) + 1;
    };
    while (!dates && most > 1 && count() < 2 && step > finest) step = RoundStep(std::max(step * 0.39, finest));
    const int every = std::max(1, count() > most ? count() - 1 : 1);  // one number alone would hide the spread
    std::vector<Tick> ticks;
    const double first = std::ceil(range.low / step - 1e-6);
    for (int i = 0; i < count(); i += every) {
        // Multiplied afresh each time, so rounding errors don't add up along the axis.
        const double at = (first + i) * step + 0.0;  // never "-0"
        ticks.push_back({at, dates ? DateLabel(at, step) : NumberLabel(at, step)});
    }
    return ticks;
}
