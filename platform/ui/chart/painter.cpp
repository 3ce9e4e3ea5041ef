// Draws a chart. All measures follow the height of the painter's font.
#include <QPainter>
#include <algorithm>
#include <cmath>
#include "platform/ui/chart/chart.h"
#include "platform/ui/peer.h"
#include "platform/ui/picturefile.h"

namespace {
const QColor kInk(40, 40, 40), kRule(228, 228, 228), kFrame(130, 130, 130);

/// Where one y axis has its points.
struct Field {
    QRectF box;
    Chart::Range x, y;
    double X(double value) const { return box.left() + Share(value, x) * box.width(); }
    // Measured up from the bottom, because the painter's y grows downwards.
    double Y(double value) const { return box.bottom() - Share(value, y) * box.height(); }
    // Needs high above low. A value of 15 in a range from 10 to 20 gives 0.5. The clamp keeps
    // points far outside the range at bounded coordinates; the clip in Series then hides them.
    static double Share(double v, Chart::Range r) { return std::clamp((v - r.low) / (r.high - r.low), -50.0, 50.0); }
};

// Serves one drawing: it holds references to the painter and the chart, so both must outlive it.
// The unit is read once on construction, so the font has to be set before, and the bold font of a
// heading doesn't change the spacing.
class Painter {
public:
    Painter(QPainter& painter, const Chart& chart)
        : p(painter), m_chart(chart), m_unit(QFontMetricsF(painter.font()).height()) {}
    void Draw(QRectF room);

private:
    double Width(const CString& text) const { return QFontMetricsF(p.font()).horizontalAdvance(Q(text)); }
    void Text(const QRectF&, int align, const CString&, const QColor& = kInk);
    void Heading(QRectF& room, const CString&, bool bold);
    void Legend(QRectF& room);
    void Symbol(QPointF at, Chart::Symbol, const QColor&, double radius);
    void XAxis(const std::vector<Field>&);
    void YAxis(const Field&, const CString& label, double left);
    void Levels(const Field&, std::size_t axis);
    void Series(const Field&, const Chart::Series&);
    std::vector<Tick> YTicks(const Field& f) const {
        // A box 10 units high asks for int(10 / 1.4) = 7 ticks. Only the height counts here, so
        // Draw can measure the labels before the box has its final width and YAxis gets the same
        // ticks later.
        return Ticks(f.y, Chart::Scale::Numbers, std::max(4, int(f.box.height() / m_unit / 1.4)));
    }

    QPainter& p;
    const Chart& m_chart;
    const double m_unit;
};

void Painter::Text(const QRectF& box, int align, const CString& text, const QColor& color) {
    p.setPen(color);
    // Without clipping, a box of zero width is enough to say where a text starts; Legend and
    // Levels use that.
    p.drawText(box, align | Qt::TextDontClip, Q(text));
}
// Takes the height it used off the top of the room, so that the next part starts below. An empty
// text takes none.
void Painter::Heading(QRectF& room, const CString& text, bool bold) {
    if (text.empty()) return;
    p.save();
    QFont font = p.font();
    font.setBold(bold);
    p.setFont(font);
    const int flags = int(Qt::AlignHCenter) | Qt::TextWordWrap;
    Text(room, flags, text);
    // Measured with the flags used for drawing, so wrapped lines count, and before restore(),
    // while the heading's font is still set.
    room.setTop(p.boundingRect(room, flags, Q(text)).bottom() + m_unit / 5);
    p.restore();
}
void Painter::Symbol(QPointF at, Chart::Symbol symbol, const QColor& color, double r) {
    p.setPen(Qt::NoPen);
    p.setBrush(color);
    if (symbol == Chart::Symbol::Circle) p.drawEllipse(at, r, r);
    if (symbol == Chart::Symbol::Square) p.drawRect(QRectF(at - QPointF(r, r), at + QPointF(r, r)));
    if (symbol == Chart::Symbol::Triangle)
        p.drawPolygon(QPolygonF({at + QPointF(0, -1.3 * r), at + QPointF(1.2 * r, r), at + QPointF(-1.2 * r, r)}));
    // A brush left behind by the legend's symbols would fill the frames that YAxis draws with
    // drawRect.
    p.setBrush(Qt::NoBrush);
}
void Painter::Legend(QRectF& room) {
    std::vector<Chart::Series> entries;
    // An entry takes over the label, colour and symbol, not the points.
    for (const Chart::Series& s : m_chart.series)
        if (!s.label.empty()) entries.push_back({s.label, s.color, s.symbol});
    if (const auto& [label, color] = m_chart.marking; !label.empty())
        entries.push_back({label, color, Chart::Symbol::Square});
    if (entries.empty()) return;
    double width = 0;
    // Of the 3 units, the text starts after 1.8 (the line is 1.5 long), which leaves 1.2 between a
    // text and the next entry's line.
    for (const auto& entry : entries) width += Width(entry.label) + 3 * m_unit;
    QPointF at(room.center().x() - width / 2, room.top() + m_unit / 2);
    for (const auto& entry : entries) {
        p.setPen(QPen(ColorOf(entry.color), m_unit / 10));
        p.drawLine(at, at + QPointF(1.5 * m_unit, 0));
        Symbol(at + QPointF(0.75 * m_unit, 0), entry.symbol, ColorOf(entry.color), m_unit / 4);
        Text({at.x() + 1.8 * m_unit, room.top(), 0, m_unit}, Qt::AlignLeft, entry.label);
        at.rx() += Width(entry.label) + 3 * m_unit;
    }
    room.setTop(room.top() + 1.2 * m_unit);
}
// Ticks and labels come from the lowest field, while the rules run through all of them. That works
// because Draw gives the fields the same range of x and the same left and right edges.
void Painter::XAxis(const std::vector<Field>& fields) {
    const Field& last = fields.back();
    // The width allowed for one label. A field 61 units wide asks for at most 12 ticks with dates
    // and 20 otherwise.
    const double apart = (m_chart.xScale == Chart::Scale::Dates ? 5 : 3) * m_unit;
    for (const Tick& tick : Ticks(last.x, m_chart.xScale, std::max(3, int(last.box.width() / apart)))) {
        const double x = last.X(tick.at);
        p.setPen(kRule);
        for (const Field& f : fields) p.drawLine(QPointF(x, f.box.top()), QPointF(x, f.box.bottom()));
        Text({x - apart, last.box.bottom() + m_unit / 5, 2 * apart, m_unit}, Qt::AlignCenter, tick.label);
    }
    Text({last.box.left(), last.box.bottom() + 1.3 * m_unit, last.box.width(), m_unit}, Qt::AlignCenter,
         m_chart.x.label);
}
void Painter::YAxis(const Field& f, const CString& label, double left) {
    for (const Tick& tick : YTicks(f)) {
        const double y = f.Y(tick.at);
        p.setPen(kRule);
        p.drawLine(QPointF(f.box.left(), y), QPointF(f.box.right(), y));
        Text({left, y - m_unit / 2, f.box.left() - left - m_unit / 3, m_unit}, Qt::AlignRight, tick.label);
    }
    p.setPen(kFrame);
    p.drawRect(f.box);
    p.save();
    // After the turn, x runs up the field from its lower left corner. The text box is therefore as
    // wide as the field is high, and the label reads upwards.
    p.translate(left, f.box.bottom());
    p.rotate(-90);
    Text({0, 0, f.box.height(), m_unit}, Qt::AlignCenter, label);
    p.restore();
}
/// Labels of lines that lie close together move apart, and a thread leads from each to its line.
void Painter::Levels(const Field& f, std::size_t axis) {
    std::vector<Chart::Level> levels;
    for (const Chart::Level& level : m_chart.levels)
        if (level.axis == axis && level.y >= f.y.low && level.y <= f.y.high) levels.push_back(level);
    // From the highest value down, so that the places on the screen grow with the index, as the
    // loop below expects. Equal levels keep their order.
    std::ranges::stable_sort(levels, std::greater(), &Chart::Level::y);
    std::vector<double> at;
    for (const Chart::Level& level : levels) at.push_back(f.Y(level.y));
    // Each of two overlapping neighbours gives way by half: with a unit of 10, labels at 50 and 54
    // overlap by 6 and go to 47 and 57. This can push one onto its other neighbour, hence the
    // rounds; their number is capped because labels held at the field's edges may never all fit.
    for (int round = 0; round < 100; ++round)
        for (std::size_t i = 1; i < at.size(); ++i)
            if (const double overlap = at[i - 1] + m_unit - at[i]; overlap > 0) {
                at[i - 1] = std::max(at[i - 1] - overlap / 2, f.box.top());
                at[i] = std::min(at[i] + overlap / 2, f.box.bottom());
            }
    for (std::size_t i = 0; i < levels.size(); ++i) {
        const QColor color = ColorOf(levels[i].color);
        const QPointF end(f.box.right(), f.Y(levels[i].y)), label(f.box.right() + m_unit, at[i]);
        p.setPen(QPen(color, m_unit / 12, levels[i].dashed ? Qt::DashLine : Qt::SolidLine));
        // The line stays at its true height; only the label uses the place found above.
        p.drawLine(QPointF(f.box.left(), end.y()), end);
        p.setPen(QPen(color, m_unit / 24));
        p.drawLine(end, label - QPointF(m_unit / 5, 0));
        Text({label.x(), label.y() - m_unit / 2, 0, m_unit}, Qt::AlignLeft, levels[i].label, color.darker(135));
    }
}
/// Where the points stand closer than their symbols allow, only the line is drawn: one stroke for each step of x.
void Painter::Series(const Field& f, const Chart::Series& s) {
    const double radius = m_unit / 5, stroke = m_unit / 12;
    // With a unit of 10 the radius is 2, so 200 points need 800 pixels and are crowded in a field
    // 700 wide.
    const bool crowded = double(s.points.size()) * 2 * radius > f.box.width();
    const auto exists = [](const Chart::Point& point) { return std::isfinite(point.x) && std::isfinite(point.y); };
    QColor color = ColorOf(s.color);
    if (crowded) color.setAlpha(190);
    p.save();
    // Wider than the field by a radius, so that symbols on the edge aren't cut in half.
    p.setClipRect(f.box.adjusted(-radius, -radius, radius, radius));
    p.setPen(QPen(color, stroke));
    for (auto point = s.points.begin(); point != s.points.end();) {
        // A point that isn't finite makes a gap: it is skipped here, and no line is drawn towards
        // it below.
        if (!exists(*point)) {
            ++point;
            continue;
        }
        const double x = f.X(point->x);
        // Points within a stroke's width of x merge into one upright line from their lowest to
        // their highest value. The last value is kept because the line to the next step starts
        // there: 3, 7, 5 give a stroke from 3 to 7 and go on from 5. This counts on points in
        // rising order of x.
        double low = point->y, high = low, last = low;
        for (++point; point != s.points.end() && exists(*point) && f.X(point->x) < x + stroke; ++point)
            last = point->y, low = std::min(low, last), high = std::max(high, last);
        if (low < high) p.drawLine(QPointF(x, f.Y(low)), QPointF(x, f.Y(high)));
        if (point != s.points.end() && exists(*point))
            p.drawLine(QPointF(x, f.Y(last)), QPointF(f.X(point->x), f.Y(point->y)));
    }
    // Symbols come after all lines so that they lie on top. Marked points show even in a crowded
    // series.
    for (const Chart::Point& point : s.points) {
        if (!exists(point)) continue;
        const QPointF at(f.X(point.x), f.Y(point.y));
        if (point.marked)
            Symbol(at, Chart::Symbol::Square, ColorOf(m_chart.marking.color), 1.2 * radius);
        else if (!crowded)
            Symbol(at, s.symbol, color, radius);
    }
    p.restore();
}

void Painter::Draw(QRectF room) {
    p.fillRect(room, Qt::white);
    p.setRenderHint(QPainter::Antialiasing);
    room.adjust(m_unit / 2, m_unit / 2, -m_unit / 2, -m_unit / 2);
    Heading(room, m_chart.title, true);
    Heading(room, m_chart.subtitle, false);
    Legend(room);
    const std::size_t count = m_chart.y.size();
    if (!count) return;
    // The 2.3 units below the fields hold the tick labels and the caption that XAxis draws. With a
    // unit of 10, a room 323 high and two axes, each field gets (323 - 23) / 2 - 8 = 142.
    const double gap = 0.8 * m_unit, height = (room.height() - 2.3 * m_unit) / double(count) - gap;
    std::vector<Field> fields;
    double left = 0, right = 0;
    for (std::size_t i = 0; i < count; ++i) {
        const QRectF box(0, room.top() + gap + double(i) * (height + gap), 1, height);
        fields.push_back({box, m_chart.RangeOfX(), m_chart.RangeOfY(i)});
        for (const Tick& tick : YTicks(fields.back())) left = std::max(left, Width(tick.label));
    }
    for (const Chart::Level& level : m_chart.levels) right = std::max(right, Width(level.label));
    for (Field& f : fields) {
        // Room for the upright axis label, one unit high, and for the gaps on both sides of the
        // tick labels.
        f.box.setLeft(room.left() + left + 1.7 * m_unit);
        // The unit between field and level labels is crossed by the threads from Levels.
        f.box.setRight(room.right() - right - m_unit);
    }
    if (fields[0].box.isEmpty()) return;
    // The order decides what covers what: rules first, then frames and levels, the series last.
    XAxis(fields);
    for (std::size_t i = 0; i < count; ++i) {
        YAxis(fields[i], m_chart.y[i].label, room.left());
        Levels(fields[i], i);
    }
    for (const Chart::Series& s : m_chart.series)
        if (s.axis < count) Series(fields[s.axis], s);
}
}  // namespace

void DrawChart(QPainter& painter, const CRect& r, const Chart& chart) {
    painter.save();
    Painter(painter, chart).Draw(QRectF(r.left, r.top, r.Width(), r.Height()));
    painter.restore();
}

bool SaveChart(const Chart& chart, const std::filesystem::path& path) {
    constexpr CPoint size{700, 450};
    return SaveDrawing(path, size, [&](CDC& dc) {
        QFont font = dc.GetPainter().font();
        // 450 / 36 gives a font of 12 pixels, from which the whole layout follows.
        font.setPixelSize(std::max(8, size.y / 36));
        dc.GetPainter().setFont(font);
        DrawChart(dc.GetPainter(), dc.GetArea(), chart);
    });
}
