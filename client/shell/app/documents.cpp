#include "client/shell/app/documents.h"
#include "client/shell/app/texts.h"
#include "shared/qortools/messagebox.h"

bool CNewCorvaneDoc::CanCloseFrame(CFrameWnd&) {
    const auto* view = GetViews().empty() ? nullptr : dynamic_cast<const HotView*>(GetViews().front());
    return !view || !view->IsHot() || QorUtility::QorMessageBox({}, IDS_UNSAVED_PAGES, {}, MB_YESNO) == IDYES;
}
bool CChildFrame::OnMessage(MSG& m) {
    return On(m, this).Message(WM_CLOSE_FRAME, &CChildFrame::DestroyWindow) || CMDIChildWnd::OnMessage(m);
}
bool CChildFrame::MayClose() {
    const HWND frame = GetSafeHwnd();
    auto* view = dynamic_cast<WorkingView*>(GetActiveView());
    if (view && !(view->MayClose() && IsWindow(frame))) return false;
    CDocument* document = GetActiveDocument();
    return !document || (document->CanCloseFrame(*this) && IsWindow(frame));
}
void CChildFrame::OnClose() {
    if (MayClose()) DestroyWindow();
}
