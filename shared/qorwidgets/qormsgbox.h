// The program's message box: its buttons speak the program's language, and there are more of them than the system has.
#pragma once
#include "platform/base/messagebox.h"
#include "platform/ui/dialog.h"
#include <deque>

struct QorMsgBoxContent {
    QorMsgBoxContent(const CString& text, const CString& caption, DWORD type);
    std::deque<CString> texts;
    std::vector<Line> lines;
    DialogTemplate dialog;

private:
    Control Button(int id, bool isDefault);
};

class QorMsgBoxTemplate : private QorMsgBoxContent, public CDialog {
public:
    // Beside the platform's types
    static constexpr DWORD WithHelp = 0x4000, Foreground = 0x10000, Topmost = 0x40000, YesToAll = 0x08000000,
                           NoToAll = 0x10000000, NoSound = 0x40000000;
    // A check box; when it is ticked its bit is added to the answer.
    static constexpr DWORD DontAsk = 0x01000000, DontTell = 0x02000000, DontShow = 0x04000000;
    QorMsgBoxTemplate(const CString& text, const CString& caption, DWORD type)
        : QorMsgBoxContent(text, caption, type), CDialog(dialog), m_type(type) {}
    /// The one that qortools' QorMessageBox shows.
    static int Show(HWND owner, const CString& text, const CString& caption, DWORD type);
    int ShowOver(HWND owner);
    bool OnMessage(MSG&) override;
    bool PreTranslateMessage(MSG&) override;

protected:
    bool OnInitDialog() override;
    void OnCancel() override;

private:
    void OnButton(int id);
    void OnNoticed();
    const DWORD m_type;
    bool m_isNoticed = false;
};
