/*
 * Gives the template its own menu once and holds it to one open document.
 */
#include "shared/qorwidgets/qormultidoctemplate.h"
#include "shared/qorfault/resultcodes.h"

DWORD QorMultiDocTemplate::ChangeMenuW(UINT menu) {
    // A menu that isn't found leaves m_menu unset, so another call may still succeed.
    if (m_menu) return QOR_E_CHANGE_MENU_FAILED;
    if (!FindMenu(int(menu))) return QOR_E_LOAD_MENU_FAILED;
    m_menu = int(menu);
    return 0;
}
CDocument* QorMultiDocTemplate::OpenDocumentFile(const CString& path, bool visible) {
    if (GetDocuments().empty()) return CMultiDocTemplate::OpenDocumentFile(path, visible);
    const CDocument& open = *GetDocuments().front();
    if (!open.GetViews().empty())
        if (CFrameWnd* frame = open.GetViews().front()->GetParentFrame()) frame->ActivateFrame();
    // `path` isn't looked at while a document is open.
    return nullptr;
}
