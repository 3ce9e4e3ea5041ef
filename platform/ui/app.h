// The application: brings the window system up and runs its loop.
#pragma once
#include "platform/ui/window.h"
#include <functional>

class CMDIFrameWnd;

class CWinApp {
public:
    explicit CWinApp(const CString& name = L"Corvane");
    CWinApp(const CWinApp&) = delete;
    virtual ~CWinApp();
    int Run();  ///< InitInstance, the loop until the main frame closes, ExitInstance
    void Quit(int code = 0);
    void PumpMessages();  ///< handles all that waits now, as Run does: for long work that the user can stop
    virtual bool OnMessage(MSG&) { return false; }            ///< menu commands that no window took
    virtual bool PreTranslateMessage(MSG&) { return false; }  ///< sees keys and mouse buttons before any window
    virtual void DoWaitCursor(int code);                      ///< 1 raises, -1 lowers, 0 restores
    virtual void WinHelp(DWORD /*topic*/) {}                  ///< F1 in a dialog: 0x20000 and the dialog's number
    CMDIFrameWnd* m_pMainWnd = nullptr;
    const CString m_name;  ///< the caption of boxes without one of their own

protected:
    virtual bool InitInstance() { return true; }
    virtual int ExitInstance() { return 0; }
};
CWinApp* AfxGetApp();

class CWaitCursor {
public:
    CWaitCursor();
    CWaitCursor(const CWaitCursor&) = delete;
    ~CWaitCursor();
};

/// Runs `f` on the user-interface thread and waits for its end. Without an application nothing happens.
void RunOnUi(const std::function<void()>& f);
void Beep();
CRect GetScreenRect();  ///< of the main screen
