/*
 * Moves values between controls and variables, in the direction that UpdateData sets, and checks
 * them on the way back. A refusal goes through Fail, which tells the user, moves the focus and
 * throws; UpdateData turns that into false. Values exchanged before the refusal have been stored
 * by then. A control that the dialog doesn't have is passed over, and its variable keeps its
 * value.
 */
#include "platform/ui/exchange.h"
#include <QAbstractButton>
#include <QButtonGroup>
#include <QWidget>
#include <charconv>
#include <cmath>
#include <limits>
#include "platform/base/locale.h"
#include "platform/base/resource.h"
#include "platform/ui/messagebox.h"
#include "platform/ui/peer.h"

namespace {
// Carries nothing, because Fail has told the user before it throws.
struct Refused {};
enum : DWORD { IDS_INTEGER = 61712, IDS_NUMBER, IDS_INTEGER_RANGE, IDS_NUMBER_RANGE, IDS_LENGTH };
constexpr ResourceText kTexts[] = {
    {IDS_INTEGER, L"Please enter a whole number."},
    {IDS_NUMBER, L"Please enter a number."},
    {IDS_INTEGER_RANGE, L"Please enter a whole number from %d to %d."},
    {IDS_NUMBER_RANGE, L"Please enter a number from %s to %s."},
    {IDS_LENGTH, L"Please enter no more than %d characters."},
};
CString IntegerRange(long long min, long long max) {
    return FillText(LoadString(IDS_INTEGER_RANGE), {Format(L"%d", min), Format(L"%d", max)});
}
/// In the user's number format.
CString Localized(double value) {
    // Fifteen digits hide the rounding of binary fractions: 0.1 + 0.2 shows as 0.3, or as 0,3
    // where the decimal sign is a comma.
    CString s = Format(L"%.15g", value);
    if (const std::size_t point = s.find(L'.'); point != s.npos) s.replace(point, 1, UserLocale().numbers.decimal);
    return s;
}
}  // namespace
bool CWnd::UpdateData(bool save) {
    CDataExchange dx{*this, save};
    try {
        DoDataExchange(dx);
        return true;
    } catch (const Refused&) {
        // Other exceptions pass through to the caller.
        return false;
    }
}
void CDataExchange::Fail(int id, const CString& message) {
    ShowMessageBox(m_dlg.GetSafeHwnd(), message, L"", MB_ICONEXCLAMATION);
    if (CWnd* w = m_dlg.GetDlgItem(id)) {
        w->SetFocus();
        // Selects the whole entry, so that typing replaces it.
        if (auto* e = dynamic_cast<CEdit*>(w)) e->SetSel(0, -1);
    }
    throw Refused{};
}

const Module ExchangeTexts(L"exchange", kTexts);

void DDX_Control(CDataExchange& dx, int id, CWnd& member) {
    // UpdateData runs many times in a dialog's life, but a member is attached once.
    if (member.GetSafeHwnd()) return;
    With(dx.m_dlg, [&](Peer&) {
        Peer* c = FindItem(dx.m_dlg, id);
        if (!c) return;
        c->Attach(member);
        c->owned.reset();
        member.OnAttach(c->text);
        member.Invalidate();
    });
}
void DDX_Text(CDataExchange& dx, int id, CString& s) {
    CWnd* w = dx.m_dlg.GetDlgItem(id);
    if (!w) return;
    if (dx.m_bSaveAndValidate)
        s = w->GetWindowText();
    else
        w->SetWindowText(s);
}
void DDX_Integer(CDataExchange& dx, int id, long long& value, long long min, long long max) {
    CWnd* w = dx.m_dlg.GetDlgItem(id);
    if (!w) return;
    if (!dx.m_bSaveAndValidate) return w->SetWindowText(Format(L"%d", value));
    bool ok = false;
    // Read as 64 bits whatever the variable's type, so that 3000000000 for a 32-bit int gets the
    // message with the range; what doesn't fit in 64 bits is refused as no whole number.
    const long long v = Q(w->GetWindowText()).trimmed().toLongLong(&ok);
    if (!ok) dx.Fail(id, LoadString(IDS_INTEGER));
    if (v < min || v > max) dx.Fail(id, IntegerRange(min, max));
    // Reached after both checks, since Fail doesn't return: a refused entry leaves the old value.
    value = v;
}
double ParseNumber(CDataExchange& dx, int id, const CString& text) {
    const std::string number = ToUtf8(text);
    double value = 0;
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), value);
    // from_chars stops at the first character that it can't use, so "12x" fails the test of `end`,
    // and empty text gives an error. It also reads "inf" and "nan", which isfinite refuses.
    if (error != std::errc() || end != number.data() + number.size() || !std::isfinite(value))
        dx.Fail(id, LoadString(IDS_NUMBER));
    return value;
}
void DDX_Text(CDataExchange& dx, int id, double& value) {
    CWnd* w = dx.m_dlg.GetDlgItem(id);
    if (!w) return;
    if (!dx.m_bSaveAndValidate) return w->SetWindowText(Localized(value));
    CString text = FromQ(Q(w->GetWindowText()).trimmed());
    const CString& decimal = UserLocale().numbers.decimal;
    const std::size_t at = text.find(decimal);
    // With a decimal comma "1,5" becomes "1.5", while "1.500" is refused instead of being read as
    // one and a half. "1.234,5" becomes "1.234.5", which ParseNumber refuses at the second point.
    if (at != text.npos)
        text.replace(at, decimal.size(), L".");
    else if (text.find(L'.') != text.npos)
        dx.Fail(id, LoadString(IDS_NUMBER));  // there it would part thousands
    value = ParseNumber(dx, id, text);
}
void DDX_Check(CDataExchange& dx, int id, int& n) {
    auto* b = dx.m_dlg.Item<CButton>(id);
    if (!b) return;
    if (dx.m_bSaveAndValidate)
        n = b->GetCheck();
    else
        b->SetCheck(n);
}
void DDX_Radio(CDataExchange& dx, int first, int& index) {
    CWnd* w = dx.m_dlg.GetDlgItem(first);
    if (!w) return;
    As<QAbstractButton>(*w, [&](auto& b) {
        const auto all = b.group()->buttons();  // in the order of the template
        // The position in the group: 2 for the third button. With none on, checkedButton() is null
        // and indexOf gives -1.
        if (dx.m_bSaveAndValidate)
            index = int(all.indexOf(b.group()->checkedButton()));
        else
            for (int i = 0; i < all.size(); ++i)
                if (Peer* p = FindByWidget(all[i])) static_cast<CButton*>(p->object)->SetCheck(i == index);
    });
}
void DDX_CBIndex(CDataExchange& dx, int id, int& n) {
    auto* c = dx.m_dlg.Item<CComboBox>(id);
    if (!c) return;
    if (dx.m_bSaveAndValidate)
        n = c->GetCurSel();
    else
        c->SetCurSel(n);
}

void DDV_MaxChars(CDataExchange& dx, int id, const CString& s, int max) {
    if (!dx.m_bSaveAndValidate) {
        // While the controls are being filled this limits what can be typed; on the way back the
        // length of `s` is checked, so the DDX_Text that fills it must come first.
        if (auto* e = dx.m_dlg.Item<CEdit>(id)) e->SetLimitText(max);
    } else if (int(s.size()) > max)
        dx.Fail(id, FillText(LoadString(IDS_LENGTH), {Format(L"%d", max)}));
}
void DDV_MinMaxInt(CDataExchange& dx, int id, int v, int min, int max) {
    if (dx.m_bSaveAndValidate && (v < min || v > max)) dx.Fail(id, IntegerRange(min, max));
}
void DDV_MinMaxDouble(CDataExchange& dx, int id, double v, double min, double max) {
    // Written so that a NaN, which fails both comparisons, is refused.
    if (!dx.m_bSaveAndValidate || (v >= min && v <= max)) return;
    // The larger reach of the two bounds decides: 0 to 100 gives 100, and the message names the
    // range. Bounds at the limits of float get the plain message.
    const bool isForeseen = std::max(-min, max) < std::numeric_limits<float>::max();  // else it is only what fits
    dx.Fail(id, isForeseen ? FillText(LoadString(IDS_NUMBER_RANGE), {Localized(min), Localized(max)})
                           : LoadString(IDS_NUMBER));
}
