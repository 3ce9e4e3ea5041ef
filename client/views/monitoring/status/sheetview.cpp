/*
 * Carries a property sheet inside a view and does for the status and alarm log views what they
 * have in common. Derived constructors add the pages, then OnInitialUpdate creates the sheet's
 * window around them. Pages reach back through the two static methods, which find the sheet or
 * frame from the page itself.
 */
#include "client/views/monitoring/status/sheetview.h"
#include "client/views/monitoring/status/status.h"
#include "platform/ui/readout.h"
#include "shared/qorfault/qorerror.h"

// The single control is a hidden notice, for a derived view that ends up without tabs.
static constexpr Line kLines[] = {Row(Ctl<CNotice>(StatusDialog::Notice, L"", Hidden))};
static constexpr DialogTemplate kDialog{180, L"", kLines};

SheetView::SheetView(DWORD contextId, DWORD titleId, bool waitForFirstData)
    : WinFormView(kDialog, contextId, titleId, waitForFirstData, {}) {}

void SheetView::ThrowIfFailed(DWORD result) const {
    if (result) throw QorErrorHolder(CreateQorError(result, m_contextId));
}
void SheetView::OnInitialUpdate() {
    WinFormView::OnInitialUpdate();
    const HWND view = GetSafeHwnd();
    // The close is posted, not sent, so that the view isn't destroyed in the middle of its own
    // start.
    if (!m_sheet.Create(*this)) PostMessage(view, WM_CLOSE);
}
/// F1 asks about the page, also when the focus is on none of its controls.
bool SheetView::OnMessage(MSG& m) {
    const CPropertyPage* page = m_sheet.GetActivePage();
    if (m.message != WM_HELP || !page) return WinFormView::OnMessage(m);
    m.result = SendMessage(page->GetSafeHwnd(), WM_HELP);
    return true;
}
void SheetView::ColorTabOf(const CPropertyPage& page, bool red) {
    constexpr COLORREF kRed = 0x0000FF;
    // The page must be in a QorPropertySheet at this moment; with another kind of sheet the cast
    // throws.
    auto& sheet = dynamic_cast<QorPropertySheet&>(*page.GetSheet());
    const int tab = sheet.GetPageIndex(page);
    if (red)
        sheet.SetTabBackgroundColor(tab, kRed);
    else
        sheet.ResetTabBackgroundColor(tab);
    sheet.RedrawTab(tab);
}
void SheetView::CloseViewOf(const CPropertyPage& page) {
    // Posting lets the page's click handler return before its window goes. A page without a parent
    // frame is left as it is.
    if (const CFrameWnd* frame = page.GetParentFrame()) PostMessage(frame->GetSafeHwnd(), WM_CLOSE);
}
