/*
 * Decides whether a child window may close. Its close box asks the view about running work first,
 * then the document, which lets writing finish and asks the user about changes that remain.
 * WM_CLOSE_FRAME destroys the frame without either question.
 */
#include "client/shell/app/documents.h"
#include "client/shell/app/texts.h"
#include "client/shell/screen/winformview.h"
#include "shared/qortools/messagebox.h"

static const ClientText IDS_UNSAVED_VIEW(
    L"The transmitter doesn't have your changes yet.  They are lost if you close this window now.\n\nDo you want "
    L"to drop them?");

bool CNewCorvaneDoc::CanCloseFrame(CFrameWnd& frame) {
    const HWND window = frame.GetSafeHwnd();
    auto* view = GetViews().empty() ? nullptr : dynamic_cast<HotView*>(GetViews().front());
    // The window may be destroyed during the wait. Its handle was taken before, so the test needs
    // neither frame nor view, and nothing after it touches them.
    if (view && !(view->FinishWriting() && IsWindow(window))) return false;
    if (!view || !view->IsHot()) return true;
    const DWORD question = dynamic_cast<const WinFormView*>(view) ? IDS_UNSAVED_VIEW : IDS_UNSAVED_PAGES;
    return QorUtility::QorMessageBox(window, question, {}, MB_YESNO) == IDYES;
}
bool CChildFrame::OnMessage(MSG& m) {
    return On(m, this).Message(WM_CLOSE_FRAME, &CChildFrame::DestroyWindow) || CMDIChildWnd::OnMessage(m);
}
bool CChildFrame::MayClose() {
    const HWND frame = GetSafeHwnd();
    auto* view = dynamic_cast<WorkingView*>(GetActiveView());
    // Tested for the same reason: GetActiveDocument must not run on a frame that has gone.
    if (view && !(view->MayClose() && IsWindow(frame))) return false;
    CDocument* document = GetActiveDocument();
    return !document || document->CanCloseFrame(*this);
}
void CChildFrame::OnClose() {
    if (MayClose()) DestroyWindow();
}
