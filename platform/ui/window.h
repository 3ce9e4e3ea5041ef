// Windows. Objects are plain C++; the native window exists from Create to DestroyWindow.
// Any thread may call a window: the call is carried out on the user-interface thread.
#pragma once
#include "platform/base/message.h"
#include "platform/base/rules.h"
#include "platform/base/text.h"
#include <atomic>
#include <initializer_list>
#include <memory>
#include <vector>

class CDC;
class CDataExchange;
class CFrameWnd;

inline constexpr int IDOK = 1, IDCANCEL = 2, IDABORT = 3, IDRETRY = 4, IDIGNORE = 5, IDYES = 6, IDNO = 7, IDHELP = 9;
enum : int { SW_HIDE = 0, SW_SHOWNORMAL = 1, SW_SHOWMINIMIZED = 2, SW_SHOWMAXIMIZED = 3, SW_SHOW = 5 };
enum : UINT {
    WM_CREATE = 1,
    WM_PAINT = 15,
    WM_HELP = 83,
    WM_LBUTTONDOWN = 513,
    WM_LBUTTONUP,
    WM_RBUTTONDOWN = 516,
    WM_MBUTTONDOWN = 519
};
enum : UINT {
    VK_RETURN = 13,
    VK_ESCAPE = 27,
    VK_F1 = 112
};  ///< wParam of WM_KEYDOWN; letters and digits as themselves

struct CPoint {
    int x = 0, y = 0;
};
struct CRect {
    int left = 0, top = 0, right = 0, bottom = 0;
    int Width() const { return right - left; }
    int Height() const { return bottom - top; }
    friend bool operator==(const CRect&, const CRect&) = default;
};
struct CFont {
    int points = 0;  ///< 0: the size of the dialog's own font
    bool bold = false;
};

/// What the platform makes for a window object.
enum class Native : unsigned char {
    Panel,
    Static,
    Readout,
    Banner,
    Notice,
    GroupBox,
    Edit,
    Combo,
    Button,
    Check,
    Radio,
    ListBox,
    ListCtrl,
    Progress,
    DateTime,
    Picture,
    Tabs
};

class CWnd {
public:
    CWnd() = default;
    CWnd(const CWnd&) = delete;
    virtual ~CWnd();

    HWND GetSafeHwnd() const { return {m_hWnd.load()}; }
    CWnd* GetParent() const;
    CFrameWnd* GetParentFrame() const;  ///< the nearest frame around this window
    int GetDlgCtrlID() const;
    CWnd* GetDlgItem(int id) const;  ///< null when the dialog has no such control
    template <class T>
    T* Item(int id) const {
        return dynamic_cast<T*>(GetDlgItem(id));
    }
    std::vector<CWnd*> Items() const;  ///< the window's own controls, in tab order

    void SetWindowText(const CString&);  ///< an edit raises EN_CHANGE when its text differs
    CString GetWindowText() const;
    void ShowWindow(int show);  ///< SW_..., or a bool
    void EnableWindow(bool enable = true);
    bool IsWindowEnabled() const;  ///< its own switch
    bool IsWindowVisible() const;  ///< with all its parents
    bool IsShown() const;          ///< its own switch, whatever its parents do
    void SetFocus();
    bool HasFocus() const;
    void SetFont(const CFont&);
    void SetIcon(int picture);
    CRect GetWindowRect() const;  ///< on the screen
    void MoveWindow(const CRect&);
    void CenterWindow();
    bool SavePicture(const std::string& file) const;  ///< what it shows, as PNG

    // By id; a control that this dialog lacks is skipped.
    void SetDlgItemText(int id, const CString&);
    CString GetDlgItemText(int id) const;
    void ShowItems(std::initializer_list<int> ids, bool show);
    void EnableItems(std::initializer_list<int> ids, bool enable);

    void Invalidate();    ///< asks GetBackColor again and paints later
    void UpdateWindow();  ///< paints now; posted messages, timers and input wait
    void SetTimer(UINT id, UINT ms);
    void KillTimer(UINT id);
    void SetCapture();  ///< the mouse reaches no other window until ReleaseCapture or a modal dialog
    void ReleaseCapture();
    virtual void DestroyWindow();  ///< also from inside the window's own handler
    void SendMessageToDescendants(UINT message, WPARAM = 0, LPARAM = 0);
    bool UpdateData(bool save = true);  ///< false when a value was refused; the user has been told

    virtual bool OnMessage(MSG&) { return false; }            ///< return On(m, this)... || Base::OnMessage(m);
    virtual bool PreTranslateMessage(MSG&) { return false; }  ///< keys and mouse buttons, innermost window first
    virtual Native GetNative() const { return Native::Panel; }
    virtual void OnAttach(const CString& /*text of the template*/) {}
    virtual COLORREF GetBackColor() { return 0; }  ///< 0: the system's
    virtual bool OnDraw(CDC&) { return false; }    ///< true: drawn; panels and pictures only

protected:
    virtual void DoDataExchange(CDataExchange&) {}
    virtual void PostNcDestroy() {}  ///< the last call; may delete this

private:
    friend struct Peer;
    std::atomic<std::uint64_t> m_hWnd = 0;
};
