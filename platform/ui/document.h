// Documents and the templates that open them in a frame with a view.
#pragma once
#include "platform/ui/frame.h"
#include <string_view>

/// Creation by name: one table for each program.
template <class Base>
struct RuntimeClass {
    std::string_view name;
    std::unique_ptr<Base> (*make)();
};
template <class T, class Base>
constexpr RuntimeClass<Base> ClassOf(std::string_view name) {
    return {name, []() -> std::unique_ptr<Base> { return std::unique_ptr<Base>(new T); }};
}

class CMultiDocTemplate;

class CDocument {
public:
    CDocument() = default;
    CDocument(const CDocument&) = delete;
    virtual ~CDocument();
    void SetTitle(const CString&);  ///< also of its frames
    const CString& GetTitle() const { return m_title; }
    const std::vector<CFormView*>& GetViews() const { return m_views; }
    CMultiDocTemplate* GetDocTemplate() const { return m_template; }
    virtual bool CanCloseFrame(CFrameWnd&) { return true; }
    void OnCloseDocument();  ///< destroys its frames and views, and with the last one itself

private:
    friend class CMDIChildWnd;
    friend class CFormView;
    friend class CMultiDocTemplate;
    void RemoveView(CFormView&);  ///< may delete this
    CString m_title;
    std::vector<CFormView*> m_views;
    CMultiDocTemplate* m_template = nullptr;
};

class CMultiDocTemplate {
public:
    CMultiDocTemplate(RuntimeClass<CDocument>, RuntimeClass<CMDIChildWnd>, RuntimeClass<CFormView>);
    CMultiDocTemplate(const CMultiDocTemplate&) = delete;
    virtual ~CMultiDocTemplate();
    /// A new document with its frame and view; null when it removed itself while it opened.
    virtual CDocument* OpenDocumentFile(const CString& path = L"", bool visible = true);
    const std::vector<CDocument*>& GetDocuments() const { return m_documents; }
    std::string_view GetViewClass() const { return m_viewClass.name; }
    int GetMenu() const { return m_menu; }

protected:
    int m_menu = 0;  ///< its frames' own menu; 0: the main frame's

private:
    friend class CDocument;
    RuntimeClass<CDocument> m_documentClass;
    RuntimeClass<CMDIChildWnd> m_frameClass;
    RuntimeClass<CFormView> m_viewClass;
    std::vector<CDocument*> m_documents;
};
