#pragma once
#include "platform/ui/window.h"

enum : UINT { OFN_OVERWRITEPROMPT = 2, OFN_HIDEREADONLY = 4, OFN_PATHMUSTEXIST = 0x800, OFN_FILEMUSTEXIST = 0x1000 };

/// Asks for a file name. One that must exist isn't proposed when it doesn't. The filter reads
/// "Text file (*.txt)|*.txt|All Files (*.*)|*.*||".
class CFileDialog {
public:
    CFileDialog(bool open, const CString& extension, const CString& name, UINT flags, const CString& filter,
                CWnd* parent = nullptr);
    int DoModal();  ///< IDOK or IDCANCEL
    const CString& GetPathName() const { return m_name; }

private:
    bool m_open;
    CString m_extension, m_name;
    UINT m_flags;
    CString m_filter;
    CWnd* m_parent;
};
