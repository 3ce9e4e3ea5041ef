/*
 * Draws the two logos, each a name on a coloured plate, and saves either as a picture file. They
 * enter the program's picture table during static initialisation, and are found there by number.
 */
#include "client/verification/reports/logos.h"
#include "platform/ui/picturefile.h"

namespace {
constexpr CPoint kSize{438, 269};
constexpr COLORREF kWhite = 0xFFFFFF, kSteel = 0x6E4B28, kMoss = 0x3C6420, kSand = 0xD2B48C;

/// A name on a plate, as large as fits.
void Plate(CDC& dc, const CString& name, COLORREF color) {
    dc.FillSolidRect({0, 0, kSize.x, kSize.y}, color);
    dc.FillSolidRect({30, 205, kSize.x - 30, 220}, kSand);
    // Tries 100, 96 and so on down to 12, and stays with 12 even if the name is still too wide.
    for (int points = 100; points > 10; points -= 4) {
        dc.SetFont({points, true});
        if (dc.GetTextExtent(name).x <= kSize.x - 60) break;
    }
    const CPoint extent = dc.GetTextExtent(name);
    dc.SetTextColor(kWhite);
    dc.TextOut((kSize.x - extent.x) / 2, 120 - extent.y / 2, name);
}
constexpr Picture kLogos[] = {{ParentLogo, kSize, 50, [](CDC& dc) { Plate(dc, L"Dunmore", kMoss); }},
                              {MakerLogo, kSize, 50, [](CDC& dc) { Plate(dc, L"QOR", kSteel); }}};
const bool g_known = (AddPictures(kLogos), true);
}  // namespace

bool SaveBitmapResource(int logo, const std::filesystem::path& path) {
    return SaveDrawing(path, kSize, [&](CDC& dc) { dc.DrawPicture(logo, dc.GetArea()); });
}
