// The main frame, its child frames and the form views in them.
// Menu commands go to the active view, its frame, the main frame and the application, until one takes them.
#pragma once
#include "platform/ui/dialog.h"
#include "platform/ui/menu.h"

class CDocument;
class CFormView;
class CMDIFrameWnd;

enum : int {
    ID_APP_ABOUT = 57664,
    ID_APP_EXIT = 57665,
    ID_HELP_INDEX = 57667,
    ID_CONTEXT_HELP = 57669,
    ID_HELP = 57670
};

class CFrameWnd : public CWnd {
public:
    virtual CFormView* GetActiveView() const = 0;
    CDocument* GetActiveDocument() const;
    void ActivateFrame();  ///< shows it in front of the others, restored when it was an icon
};

class CMDIChildWnd : public CFrameWnd {
public:
    CFormView* GetActiveView() const override { return m_view; }
    /// Makes the frame with the view in it; both are hidden and delete themselves when they are destroyed.
    bool Create(CMDIFrameWnd&, std::unique_ptr<CFormView>, CDocument* = nullptr);
    void FitToView();  ///< resizes the frame to what its view needs
    bool OnMessage(MSG&) override;

protected:
    virtual void OnClose();  ///< the user closes the frame; asks the document first
    void PostNcDestroy() override { delete this; }

private:
    friend class CFormView;
    friend class CMDIFrameWnd;
    void OnInFront();
    void OnViewGone();
    void OnShowWindow(WPARAM shown, LPARAM);
    bool m_isPlaced = false;
    CFormView* m_view = nullptr;
};

class CFormView : public CDialog {
public:
    using CDialog::CDialog;
    CDocument* GetDocument() const { return m_document; }
    bool OnMessage(MSG&) override;

protected:
    void ResizeParentToFit();  ///< after rows were hidden; for shown ones the frame grows by itself
    virtual void OnInitialUpdate() { UpdateData(false); }
    virtual void OnActivateView(bool /*active*/) {}
    bool OnInitDialog() override { return OnInitialUpdate(), true; }
    void OnOK() override {}
    void OnCancel() override {}
    void PostNcDestroy() override;  ///< deletes the view

private:
    friend class CMDIChildWnd;
    friend class CMDIFrameWnd;
    CDocument* m_document = nullptr;
    CMDIChildWnd* m_frame = nullptr;
};

struct WindowPlacement {
    CRect normal;  ///< neither minimized nor maximized
    bool minimized = false, maximized = false;
};

class CMDIFrameWnd : public CFrameWnd {
public:
    ~CMDIFrameWnd() override { CWnd::DestroyWindow(); }
    bool Create(const CString& title, int menu);
    void SetMenu(int menu);  ///< the frame's own; a child frame's menu takes its place while that is active
    CMDIChildWnd* GetActiveFrame() const;
    CFormView* GetActiveView() const override;
    std::vector<CMDIChildWnd*> GetFrames() const;
    WindowPlacement GetPlacement() const;
    CRect GetFirstRect() const;           ///< for want of a saved one: by the font, as far as the screen has room
    void ShowAt(const WindowPlacement&);  ///< moved and cut to fit its screen
    bool OnMessage(MSG&) override;

protected:
    virtual void OnClose();  ///< the user closes the program: asks the documents, then ends

    void PostNcDestroy() override;  ///< the main frame's end is the program's

private:
    void ShowMenu();
    int m_menu = 0;
    HWND m_activeView;
    CRect m_shownAt;
    void OnExit() { PostMessage(GetSafeHwnd(), WM_CLOSE); }
};

/// The bar at the frame's bottom. Pane 0 shows what a menu entry does.
class CStatusBar : public CWnd {
public:
    bool Create(CMDIFrameWnd&);
    void SetIndicators(std::initializer_list<int> ids);
    int CommandToIndex(int id) const;             ///< -1: no such pane
    void SetPaneText(int index, const CString&);  ///< without room it shows what follows its colon
    CString GetPaneText(int index) const;         ///< as it is shown
    void SetPaneIcon(int index, int picture);
    /// Pane 0 says `text` while the windows stand still for so long: it is drawn at once, and no event is looked at.
    void ExplainStandstills(const CString& text, DWORD afterMs = 1000);
};
