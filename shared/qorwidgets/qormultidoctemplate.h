#pragma once
#include "platform/ui/document.h"

/// Keeps one document at a time, and can give its frames a menu of their own, once.
class QorMultiDocTemplate : public CMultiDocTemplate {
public:
    using CMultiDocTemplate::CMultiDocTemplate;
    DWORD ChangeMenuW(UINT menu);
    /// With an open document: brings its frame to the top and answers null.
    CDocument* OpenDocumentFile(const CString& path = L"", bool visible = true) override;
};
