/*
 * Paints the status lights and registers them as pictures. AddLights gives AddPictures a table
 * that ties each id to its drawing function. Such a function has Ink prepare the painter, draws a
 * shape and, for most lights, a sign on top of it, so the order of the calls matters.
 */
#include "platform/ui/lights.h"
#include <QPainter>
#include "platform/ui/look.h"

namespace {
/// A shape's pen rounds its corners.
QPainter& Ink(CDC& dc, const QColor& color, int width) {
    // The settings stay on the painter: a drawPoint after a line uses the line's pen and gives a
    // round dot.
    QPainter& painter = dc.GetPainter();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(color, width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.setBrush(color);
    return painter;
}
void DrawWarningLight(CDC& dc) {
    Ink(dc, Colors().warning, 14).drawPolygon(QPolygon({{50, 11}, {92, 87}, {8, 87}}));
    Ink(dc, QColor(0x241A00), 11).drawLine(50, 37, 50, 59);
    dc.GetPainter().drawPoint(50, 77);
}
void DrawIdleLight(CDC& dc) { Ink(dc, Colors().good, 4).drawEllipse(20, 20, 60, 60); }
void DrawActiveLight(CDC& dc) {
    Ink(dc, Colors().bad, 4).drawEllipse(5, 5, 90, 90);
    Ink(dc, Qt::white, 4).drawEllipse(34, 34, 32, 32);
}
void DrawNoticeLight(CDC& dc) {
    Ink(dc, Colors().accent, 4).drawEllipse(5, 5, 90, 90);
    Ink(dc, Colors().onAccent, 12).drawLine(50, 47, 50, 73);
    dc.GetPainter().drawPoint(50, 28);
}
}  // namespace

void DrawGoodLight(CDC& dc) {
    Ink(dc, Colors().good, 4).drawEllipse(5, 5, 90, 90);
    Ink(dc, Qt::white, 12).drawPolyline(QPolygon({{29, 52}, {44, 66}, {71, 36}}));
}
void DrawBadLight(CDC& dc) {
    // Half of the pen lies outside of the shape: 14 to 86 becomes 4 to 96.
    Ink(dc, Colors().bad, 20).drawRect(14, 14, 72, 72);
    Ink(dc, Qt::white, 14).drawLine(50, 26, 50, 52);
    dc.GetPainter().drawPoint(50, 74);
}
void DrawUnknownLight(CDC& dc) {
    QPainter& painter = Ink(dc, Colors().edge, 12);
    // Ink has just set a filling brush; without this the ring would be a disc.
    painter.setBrush(Qt::NoBrush);
    painter.drawEllipse(12, 12, 76, 76);
}

void AddLights() {
    // Static, so the table outlives the call.
    static constexpr Picture kLights[] = {
        {LightBad, kLightSize, 13, DrawBadLight},         {LightGood, kLightSize, 13, DrawGoodLight},
        {LightUnknown, kLightSize, 13, DrawUnknownLight}, {LightWarning, kLightSize, 13, DrawWarningLight},
        {LightNotice, kLightSize, 13, DrawNoticeLight},   {LightIdle, kLightSize, 13, DrawIdleLight},
        {LightActive, kLightSize, 13, DrawActiveLight}};
    AddPictures(kLights);
}
