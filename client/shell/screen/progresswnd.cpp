/*
 * Shows a bar, a text and a Cancel button while its maker's loop does the work. The loop moves the
 * bar through SetPos, lets clicks in with PeekAndPump and then asks IsCancelled. Cancel sets a
 * flag and takes the window away, but the work itself ends only when the loop looks at that flag.
 * In modal use the main window stays disabled until DestroyWindow enables it again.
 */
#include "client/shell/screen/progresswnd.h"
#include "client/shell/screen/texts.h"
#include "platform/base/registry.h"
#include "platform/ui/app.h"
#include "platform/ui/frame.h"

namespace {
enum : int { CancelButton = 10, Text = 11, Bar = 12 };
constexpr Line kLines[] = {
    Row({Text, L"\n\n\n", Note}),
    Row(Ctl<CProgressCtrl>(Bar, L"", Wide), Ctl<CButton>(CancelButton)),
};
constexpr DialogTemplate kDialog{0, L"", kLines};
constexpr std::wstring_view kSettings = L"Settings";
}  // namespace

CProgressWnd::CProgressWnd() : CDialog(kDialog) {}
CProgressWnd::CProgressWnd(CWnd* parent, const CString& title) : CDialog(kDialog) { Create(parent, title); }

bool CProgressWnd::Create(CWnd* parent, const CString& title) {
    // Set before the window is made, because OnInitDialog reads it.
    m_title = title.empty() ? LoadString(IDS_PROGRESS) : title;
    if (!CDialog::Create(parent ? parent : AfxGetApp()->m_pMainWnd)) return false;
    Show();
    return true;
}
bool CProgressWnd::OnInitDialog() {
    SetFrame(false, true);
    SetWindowText(m_title);
    SetDlgItemText(CancelButton, LoadString(IDS_CANCEL));
    Item<CProgressCtrl>(Bar)->SetRange(m_lower, m_upper);
    CenterWindow();
    const CRect screen = GetScreenRect(), now = GetWindowRect();
    const int x = GetProfileInt(kSettings, L"X", -1), y = GetProfileInt(kSettings, L"Y", -1);
    // -1 stands for a position that was never stored. That one, or a corner beyond the screen's
    // right or bottom edge, leaves the window centred.
    if (x >= 0 && x < screen.right && y >= 0 && y < screen.bottom)
        MoveWindow({x, y, x + now.Width(), y + now.Height()});
    return true;
}
bool CProgressWnd::GoModal(const CString& title) {
    // A window that exists already is kept, and the title isn't used then.
    if (!GetSafeHwnd() && !Create(nullptr, title)) return false;
    if (CWnd* main = AfxGetApp()->m_pMainWnd) main->EnableWindow(false);
    EnableWindow();
    return m_isModal = true;
}
void CProgressWnd::DestroyWindow() {
    if (!GetSafeHwnd()) return;
    const CRect r = GetWindowRect();
    WriteProfile(kSettings, {{L"X", DWORD(r.left)}, {L"Y", DWORD(r.top)}});
    // The main window is enabled before this one goes, or Windows might activate another program
    // instead. The exchange makes it happen once per GoModal.
    if (CWnd* main = AfxGetApp()->m_pMainWnd; main && std::exchange(m_isModal, false)) main->EnableWindow();
    CDialog::DestroyWindow();
}

// ---- For its maker

void CProgressWnd::SetRange(int lower, int upper, int step) {
    m_lower = lower;
    m_upper = upper;
    m_step = step;
    if (auto* bar = Item<CProgressCtrl>(Bar)) bar->SetRange(lower, upper);
}
int CProgressWnd::SetPos(int position) {
    auto* bar = Item<CProgressCtrl>(Bar);
    // Without a window the position stays as it was, so StepIt doesn't count on.
    if (!bar) return m_position;
    Show();
    m_position = position;
    // With a range of 0 to 200, position 50 gives 50 * 100 / 200 = 25. The 64 bits keep the
    // product from overflowing, and an empty range gives 0 instead of a division by zero.
    const int percent = m_upper > m_lower ? int(std::int64_t(position) * 100 / (std::int64_t(m_upper) - m_lower)) : 0;
    if (std::exchange(m_percent, percent) != percent) SetWindowText(Format(L"%s [%d%%]", m_title, percent));
    return bar->SetPos(position);
}
void CProgressWnd::SetText(const CString& text) { SetDlgItemText(Text, text); }
void CProgressWnd::Clear() {
    SetText(L"");
    SetPos(0);
    m_position = m_percent = 0;  // also without a window
    m_isCancelled = false;
    UpdateWindow();
}
void CProgressWnd::Show() {
    ShowWindow(SW_SHOW);
    Invalidate();
}
void CProgressWnd::Hide() { ShowWindow(SW_HIDE); }
void CProgressWnd::ShowCancelButton(bool show) { ShowItems({CancelButton}, show); }

void CProgressWnd::PeekAndPump(bool cancelOnEscape) {
    if (m_isModal && !HasFocus()) SetFocus();
    // OnCancel obeys this flag, so a cancel that comes in outside this call's pumping is ignored.
    m_escapeCancels = cancelOnEscape;
    if (!m_isCancelled) AfxGetApp()->PumpMessages();
    m_escapeCancels = false;
}

// ---- For the user

bool CProgressWnd::OnMessage(MSG& m) {
    return On(m, this).Clicked(CancelButton, &CProgressWnd::Cancel) || CDialog::OnMessage(m);
}
void CProgressWnd::OnCancel() {
    if (m_escapeCancels) Cancel();
}
void CProgressWnd::Cancel() {
    m_isCancelled = true;
    Hide();
    if (m_isModal) DestroyWindow();
    if (CMDIFrameWnd* main = AfxGetApp()->m_pMainWnd) main->ActivateFrame();
}
