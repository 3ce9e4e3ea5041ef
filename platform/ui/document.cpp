/*
 * Ties documents to the template that made them and to the frames that show them. A document lives
 * as long as it has views: RemoveView deletes it with the last one, and its destructor takes it
 * off the template's list. That list therefore tells whether a document pointer is still good.
 */
#include "platform/ui/document.h"
#include <algorithm>
#include "platform/ui/app.h"

CDocument::~CDocument() {
    if (m_template) std::erase(m_template->m_documents, this);
}
void CDocument::SetTitle(const CString& title) {
    m_title = title;
    for (CFormView* v : m_views)
        if (CFrameWnd* f = v->GetParentFrame()) f->SetWindowText(title);
}
void CDocument::OnCloseDocument() {
    // A copy, since destroying a frame leads to RemoveView, which erases from m_views.
    for (CFormView* v : std::vector(m_views))  // the last one takes this document with it
        if (CFrameWnd* f = v->GetParentFrame()) f->DestroyWindow();
}
void CDocument::RemoveView(CFormView& v) {
    std::erase(m_views, &v);
    if (m_views.empty()) delete this;
}

CMultiDocTemplate::CMultiDocTemplate(RuntimeClass<CDocument> document, RuntimeClass<CMDIChildWnd> frame,
                                     RuntimeClass<CFormView> view)
    : m_documentClass(document), m_frameClass(frame), m_viewClass(view) {}
CMultiDocTemplate::~CMultiDocTemplate() {
    // A document may outlive its template, and its destructor must not reach back.
    for (CDocument* d : m_documents) d->m_template = nullptr;
}
CDocument* CMultiDocTemplate::OpenDocumentFile(const CString&, bool visible) {
    CMDIFrameWnd* main = AfxGetApp()->m_pMainWnd;
    if (!main) return nullptr;
    std::unique_ptr<CFormView> view = m_viewClass.make();    // may throw
    CDocument* document = m_documentClass.make().release();  // goes with its last view
    document->m_template = this;
    m_documents.push_back(document);
    CMDIChildWnd* frame = m_frameClass.make().release();  // deletes itself
    const bool made = frame->Create(*main, std::move(view), document);
    const auto isOpen = [&] {
        // Compares addresses without following `document`, which may be deleted already.
        return std::find(m_documents.begin(), m_documents.end(), document) != m_documents.end();
    };
    if (!made || !isOpen()) return nullptr;
    if (visible) frame->ActivateFrame();
    // Looked up again, as activating the frame may run handlers that close it.
    return isOpen() ? document : nullptr;
}
