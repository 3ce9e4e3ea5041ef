// The message box's icons, by their MB_ICON... number.
#include "platform/base/messagebox.h"
#include "platform/ui/picture.h"

namespace {
constexpr COLORREF white = 0xFFFFFF, red = 0x2828C8, blue = 0xB4641E, yellow = 0x14C8FA, black = 0x202020;

void Stop(CDC& dc) {
    dc.FillEllipse({0, 0, 320, 320}, red, red);
    dc.Line({105, 105}, {215, 215}, white, 36);
    dc.Line({105, 215}, {215, 105}, white, 36);
}
void Question(CDC& dc) {
    dc.FillEllipse({0, 0, 320, 320}, blue, blue);
    constexpr CPoint curve[] = {{108, 118}, {118, 88},  {160, 76},  {202, 92},
                                {208, 128}, {176, 158}, {160, 180}, {160, 204}};
    for (std::size_t i = 1; i < std::size(curve); ++i) dc.Line(curve[i - 1], curve[i], white, 32);
    dc.FillEllipse({141, 232, 179, 270}, white, white);
}
void Exclamation(CDC& dc) {
    constexpr CPoint triangle[] = {{160, 10}, {316, 300}, {4, 300}};
    dc.FillPolygon(triangle, yellow);
    dc.Line({160, 110}, {160, 200}, black, 32);
    dc.FillEllipse({141, 236, 179, 274}, black, black);
}
void Information(CDC& dc) {
    dc.FillEllipse({0, 0, 320, 320}, blue, blue);
    dc.FillEllipse({139, 62, 181, 104}, white, white);
    dc.Line({160, 146}, {160, 246}, white, 34);
}
constexpr Picture kIcons[] = {{int(MB_ICONSTOP), {320, 320}, 32, Stop},
                              {int(MB_ICONQUESTION), {320, 320}, 32, Question},
                              {int(MB_ICONEXCLAMATION), {320, 320}, 32, Exclamation},
                              {int(MB_ICONINFORMATION), {320, 320}, 32, Information}};
const bool g_known = (AddPictures(kIcons), true);
}  // namespace
