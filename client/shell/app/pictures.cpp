/*
 * Draws the program's icon in code and registers it, together with the three status lights, during
 * static initialization.
 */
#include "client/shell/app/pictures.h"
#include "platform/ui/lights.h"

namespace {
// A COLORREF holds blue, green and red from the high byte down: steel is red 0x21, green 0x66,
// blue 0xB5.
constexpr COLORREF white = 0xFFFFFF, steel = 0xB56621, pipe = 0xF5DCBE;

/// A flow tube between its two flanges.
void Program(CDC& dc) {
    constexpr CPoint tube[] = {{14, 44}, {14, 30}, {18, 20}, {26, 14}, {38, 14}, {46, 20}, {50, 30}, {50, 44}};
    dc.FillEllipse({0, 0, 64, 64}, steel, steel);
    for (std::size_t i = 1; i < std::size(tube); ++i) {
        dc.Line(tube[i - 1], tube[i], white, 6);
        // Dots as wide as the line, 6, round off the joints.
        dc.FillEllipse({tube[i].x - 3, tube[i].y - 3, tube[i].x + 3, tube[i].y + 3}, white, white);
    }
    // Drawn last, to cover the tube's ends at y 44.
    dc.FillSolidRect({8, 42, 56, 50}, pipe);
}
constexpr Picture kPictures[] = {{PictureProgram, {64, 64}, 32, Program},
                                 {PictureGood, kLightSize, 13, DrawGoodLight},
                                 {PictureBad, kLightSize, 13, DrawBadLight},
                                 {PictureUnknown, kLightSize, 13, DrawUnknownLight}};
const bool g_known = (AddPictures(kPictures), true);
}  // namespace
