/*
 * Holds the two colour schemes, remembers which one is in use, and offers drawing helpers.
 * InstallLook chooses light or dark from the desktop's palette; UseDarkColors then points g_colors
 * at a table and hands Qt a palette built from it, so that Qt's own drawing and whoever asks
 * Colors() agree. Tint and IsTinted work on a single palette, measured against the scheme in use.
 */
#include "platform/ui/look.h"
#include <QApplication>
#include <QPainter>
#include <QPalette>
#include "platform/ui/peer.h"

namespace {
// Six digits make an opaque colour. Both tables fill every member, since one left out would be an
// invalid QColor.
const LookColors kLight{.desk = 0xDFE3E9,
                        .window = 0xF5F6F8,
                        .card = 0xFFFFFF,
                        .field = 0xFFFFFF,
                        .quiet = 0xECEEF1,
                        .live = 0xE8F0FA,
                        .line = 0xDADEE4,
                        .edge = 0xAEB6C1,
                        .text = 0x1C2430,
                        .muted = 0x606A78,
                        .accent = 0x2166B5,
                        .onAccent = 0xFFFFFF,
                        .good = 0x23944F,
                        .warning = 0xF2A71B,
                        .bad = 0xD2362F};
const LookColors kDark{.desk = 0x16181C,
                       .window = 0x24272D,
                       .card = 0x2C3037,
                       .field = 0x1C1F24,
                       .quiet = 0x33373F,
                       .live = 0x2A3B50,
                       .line = 0x3D424B,
                       .edge = 0x626A77,
                       .text = 0xE9ECF0,
                       .muted = 0xA3ABB7,
                       .accent = 0x6AABF0,
                       .onAccent = 0x0E1A29,
                       .good = 0x2FA45D,
                       .warning = 0xF2B03B,
                       .bad = 0xE5534B};
const LookColors* g_colors = &kLight;

QPalette PaletteOf(const LookColors& c) {
    QPalette p(c.window, c.window);
    const std::pair<QPalette::ColorRole, QColor> roles[] = {
        {QPalette::Base, c.field},       {QPalette::AlternateBase, c.quiet},
        {QPalette::Button, c.card},      {QPalette::Highlight, c.accent},
        {QPalette::Link, c.accent},      {QPalette::HighlightedText, c.onAccent},
        {QPalette::ToolTipBase, c.card}, {QPalette::ToolTipText, c.text},
        {QPalette::Mid, c.line},         {QPalette::PlaceholderText, c.muted},
        {QPalette::Dark, c.edge},        {QPalette::Light, c.card}};
    for (const auto& [role, color] : roles) p.setColor(role, color);
    for (const auto role : {QPalette::Text, QPalette::WindowText, QPalette::ButtonText}) {
        p.setColor(role, c.text);
        // A role set without a group changes all groups, so the disabled colours must come after
        // the general ones, here and for Base and Button below.
        p.setColor(QPalette::Disabled, role, c.muted);
    }
    for (const auto role : {QPalette::Base, QPalette::Button}) p.setColor(QPalette::Disabled, role, c.quiet);
    return p;
}
}  // namespace

const LookColors& Colors() { return *g_colors; }
void UseDarkColors(bool dark) {
    // The pointer moves first: setPalette tells the widgets, which may ask Colors() at once.
    g_colors = dark ? &kDark : &kLight;
    QApplication::setPalette(PaletteOf(*g_colors));
}
void InstallLook() {
    // Read before UseDarkColors replaces it. A window darker than its text means a dark desktop.
    const QPalette desktop = QApplication::palette();
    UseDarkColors(desktop.window().color().lightness() < desktop.windowText().color().lightness());
    AddLights();
}

QColor Mix(const QColor& from, const QColor& to, double share) {
    // Share 0 gives `from`, 1 gives `to`; nothing clamps it. From 255 to 0 at .42: 255 - 107.1,
    // rounded to 148.
    const auto mix = [&](int a, int b) { return qRound(a + (b - a) * share); };
    return {mix(from.red(), to.red()), mix(from.green(), to.green()), mix(from.blue(), to.blue())};
}
void Tint(QPalette& palette, COLORREF wanted) {
    QColor color = ColorOf(wanted);
    if (color == Qt::yellow) color = QColor(0xFFC800);  // thinned, pure yellow would turn green
    const QColor back = Mix(Colors().field, color, g_colors == &kDark ? .33 : .42);
    for (const auto role : {QPalette::Base, QPalette::Button, QPalette::Window}) palette.setColor(role, back);
    palette.setColor(QPalette::Dark, Mix(color, Qt::black, .2));
}
// Tint overwrites the window colour, which gives it away; the palette must come from the scheme
// now in use.
bool IsTinted(const QPalette& palette) { return palette.color(QPalette::Window) != Colors().window; }

int ControlHeight(const QFontMetrics& m) { return m.height() * 5 / 3; }
void DrawPlate(QPainter& painter, const QRect& r, const QColor& fill, const QColor& edge, double radius) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(edge.isValid() ? edge : fill);
    painter.setBrush(fill.isValid() ? QBrush(fill) : QBrush());
    // Half a pixel inwards, a pen one pixel wide covers whole pixels and stays inside `r`.
    painter.drawRoundedRect(QRectF(r).adjusted(.5, .5, -.5, -.5), radius, radius);
    painter.restore();
}
