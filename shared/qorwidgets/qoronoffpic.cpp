#include "shared/qorwidgets/qoronoffpic.h"
#include "platform/ui/picture.h"

namespace {
enum : int { Red = 9001, Green = 9002, Grey = 9003 };

template <COLORREF Fill, COLORREF Edge>
void Lamp(CDC& dc) {
    dc.FillEllipse({0, 0, 110, 110}, Edge, Edge);
    dc.FillEllipse({10, 10, 100, 100}, Fill, Fill);
    dc.FillEllipse({28, 20, 58, 42}, 0xFFFFFF, 0xFFFFFF);
}
constexpr Picture kLamps[] = {
    {Red, {110, 110}, 11, Lamp<0x1E1ED2, 0x14146E>},
    {Green, {110, 110}, 11, Lamp<0x3CAA28, 0x1E5A14>},
    {Grey, {110, 110}, 11, Lamp<0xAAAAAA, 0x6E6E6E>},
};
const bool g_known = (AddPictures(kLamps), true);
}  // namespace

DWORD QorOnOffPic::Display(const CString& text) {
    const bool one = IntegerValue(text) == 1;
    SetPicture(text.empty() || !IsWindowEnabled() ? Grey : one == (m_mode == 1) ? Red : Green);
    return 0;
}
int QorOnOffPic::GetState() const { return GetPicture() == Green ? 1 : GetPicture() == Red ? 0 : 2; }
