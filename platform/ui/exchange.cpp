#include "platform/ui/exchange.h"
#include <QAbstractButton>
#include <QButtonGroup>
#include <QWidget>
#include <charconv>
#include <cmath>
#include "platform/base/locale.h"
#include "platform/ui/messagebox.h"
#include "platform/ui/peer.h"

namespace {
struct Refused {};
}  // namespace
bool CWnd::UpdateData(bool save) {
    CDataExchange dx{*this, save};
    try {
        DoDataExchange(dx);
        return true;
    } catch (const Refused&) {
        return false;
    }
}
void CDataExchange::Fail(int id, const CString& message) {
    ShowMessageBox(m_dlg.GetSafeHwnd(), message, L"", MB_ICONEXCLAMATION);
    if (CWnd* w = m_dlg.GetDlgItem(id)) {
        w->SetFocus();
        if (auto* e = dynamic_cast<CEdit*>(w)) e->SetSel(0, -1);
    }
    throw Refused{};
}

void DDX_Control(CDataExchange& dx, int id, CWnd& member) {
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
    const long long v = Q(w->GetWindowText()).trimmed().toLongLong(&ok);
    if (!ok) dx.Fail(id, L"Please enter a whole number.");
    if (v < min || v > max) dx.Fail(id, Format(L"Please enter a whole number from %d to %d.", min, max));
    value = v;
}
double ParseNumber(CDataExchange& dx, int id, const CString& text) {
    const std::string number = ToUtf8(text);
    double value = 0;
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), value);
    if (error != std::errc() || end != number.data() + number.size() || !std::isfinite(value))
        dx.Fail(id, L"Please enter a number.");
    return value;
}
void DDX_Text(CDataExchange& dx, int id, double& value) {
    CWnd* w = dx.m_dlg.GetDlgItem(id);
    if (!w) return;
    const CString& decimal = UserLocale().numbers.decimal;
    const auto exchange = [](CString s, const CString& from, const CString& to) {
        const std::size_t at = s.find(from);
        return at == s.npos ? s : s.replace(at, from.size(), to);
    };
    if (dx.m_bSaveAndValidate)
        value = ParseNumber(dx, id, exchange(FromQ(Q(w->GetWindowText()).trimmed()), decimal, L"."));
    else
        w->SetWindowText(exchange(Format(L"%.15g", value), L".", decimal));
}
void DDX_Text(CDataExchange& dx, int id, float& value) {
    double v = value;
    DDX_Text(dx, id, v);
    value = float(v);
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
        if (dx.m_bSaveAndValidate)
            index = int(all.indexOf(b.group()->checkedButton()));
        else
            for (int i = 0; i < all.size(); ++i)
                if (Peer* p = FindByWidget(all[i])) static_cast<CButton*>(p->object)->SetCheck(i == index);
    });
}
template <class List>
static void Index(CDataExchange& dx, int id, int& n) {
    auto* c = dx.m_dlg.Item<List>(id);
    if (!c) return;
    if (dx.m_bSaveAndValidate)
        n = c->GetCurSel();
    else
        c->SetCurSel(n);
}
void DDX_CBIndex(CDataExchange& dx, int id, int& n) { Index<CComboBox>(dx, id, n); }
void DDX_LBIndex(CDataExchange& dx, int id, int& n) { Index<CListBox>(dx, id, n); }
void DDX_CBString(CDataExchange& dx, int id, CString& s) {
    auto* c = dx.m_dlg.Item<CComboBox>(id);
    if (!c) return;
    if (dx.m_bSaveAndValidate) {
        s = c->GetWindowText();
        return;
    }
    c->SetCurSel(c->FindStringExact(s));
    if (c->GetCurSel() < 0) c->SetWindowText(s);
}

void DDV_MaxChars(CDataExchange& dx, int id, const CString& s, int max) {
    if (!dx.m_bSaveAndValidate) {
        if (auto* e = dx.m_dlg.Item<CEdit>(id)) e->SetLimitText(max);
    } else if (int(s.size()) > max)
        dx.Fail(id, Format(L"Please enter no more than %d characters.", max));
}
void DDV_MinMaxInt(CDataExchange& dx, int id, int v, int min, int max) {
    if (dx.m_bSaveAndValidate && (v < min || v > max))
        dx.Fail(id, Format(L"Please enter a whole number from %d to %d.", min, max));
}
void DDV_MinMaxDouble(CDataExchange& dx, int id, double v, double min, double max) {
    if (dx.m_bSaveAndValidate && !(v >= min && v <= max))
        dx.Fail(id, Format(L"Please enter a number from %g to %g.", min, max));
}
