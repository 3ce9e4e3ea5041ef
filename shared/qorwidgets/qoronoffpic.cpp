/*
 * Turns a status text into one of the lamp's pictures and reads the state back from it.
 */
#include "shared/qorwidgets/qoronoffpic.h"
#include "platform/ui/readout.h"

DWORD QorOnOffPic::Display(const CString& text) {
    const bool one = IntegerValue(text) == 1;
    SetPicture(text.empty() || !IsWindowEnabled() ? LightUnknown
               : one == (m_mode == 1)             ? m_red
               : m_mode == 1                      ? LightIdle
                                                  : LightGood);
    return 0;
}
int QorOnOffPic::GetState() const {
    const int shown = Shown();
    return shown == LightGood || shown == LightIdle ? 1 : shown == m_red ? 0 : 2;
}
int QorOnOffPic::Shown() const { return IsStale(*this) ? LightUnknown : GetPicture(); }
bool QorOnOffPic::OnDraw(CDC& dc) {
    dc.DrawPicture(Shown(), dc.GetArea());
    return true;
}
