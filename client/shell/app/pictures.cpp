#include "client/shell/app/pictures.h"
#include "platform/ui/picture.h"

namespace {
constexpr COLORREF white = 0xFFFFFF, green = 0x3CA028, red = 0x2828C8, gray = 0x969696, steel = 0x6E4B28,
                   pipe = 0xD2B48C;

void Lamp(CDC& dc, COLORREF c) { dc.FillEllipse({2, 2, 30, 30}, c, 0x505050); }
void Good(CDC& dc) { Lamp(dc, green); }
void Bad(CDC& dc) { Lamp(dc, red); }
void Unknown(CDC& dc) { Lamp(dc, gray); }

/// A flow tube between its two flanges.
void Program(CDC& dc) {
    constexpr CPoint tube[] = {{14, 44}, {14, 30}, {18, 20}, {26, 14}, {38, 14}, {46, 20}, {50, 30}, {50, 44}};
    dc.FillEllipse({0, 0, 64, 64}, steel, steel);
    for (std::size_t i = 1; i < std::size(tube); ++i) {
        dc.Line(tube[i - 1], tube[i], white, 6);
        dc.FillEllipse({tube[i].x - 3, tube[i].y - 3, tube[i].x + 3, tube[i].y + 3}, white, white);
    }
    dc.FillSolidRect({8, 42, 56, 50}, pipe);
}
constexpr Picture kPictures[] = {{PictureProgram, {64, 64}, 32, Program},
                                 {PictureGood, {32, 32}, 13, Good},
                                 {PictureBad, {32, 32}, 13, Bad},
                                 {PictureUnknown, {32, 32}, 13, Unknown}};
const bool g_known = (AddPictures(kPictures), true);
}  // namespace
