/*
 * Shows message boxes through a replaceable function and returns Win32-style answers.
 * ShowMessageBox moves the call to the user-interface thread and uses whatever InstallMessageBox
 * has set, at first SystemMessageBox. That one translates the type bits into Qt buttons and an
 * icon, runs the box, and translates the pressed button back.
 */
#include "platform/ui/messagebox.h"
#include <QApplication>
#include <QMessageBox>
#include <cstdio>
#include "platform/ui/app.h"
#include "platform/ui/ending.h"
#include "platform/ui/peer.h"

static MessageBoxFunction g_show = SystemMessageBox;

MessageBoxFunction InstallMessageBox(MessageBoxFunction f) { return std::exchange(g_show, f); }
int ShowMessageBox(HWND owner, const CString& text, const CString& caption, DWORD type) {
    // Stays the answer when the program is ending: the text then goes to stderr and nobody is
    // asked.
    int answer = IDCANCEL;
    RunOnUi([&] {
        if (IsProgramEnding())
            std::fprintf(stderr, "%s\n", ToUtf8(text).c_str());
        else
            answer = g_show(owner, text, caption, type);
    });
    return answer;
}

int SystemMessageBox(HWND owner, const CString& text, const CString& caption, DWORD type) {
    struct Choice {
        QMessageBox::StandardButton button;
        int id;
    };
    // The row is the low four bits of the type. Shorter rows are filled with zeros, so an id of 0
    // marks an unused place.
    static constexpr Choice sets[][3] = {
        {{QMessageBox::Ok, IDOK}},
        {{QMessageBox::Ok, IDOK}, {QMessageBox::Cancel, IDCANCEL}},
        {{QMessageBox::Abort, IDABORT}, {QMessageBox::Retry, IDRETRY}, {QMessageBox::Ignore, IDIGNORE}},
        {{QMessageBox::Yes, IDYES}, {QMessageBox::No, IDNO}, {QMessageBox::Cancel, IDCANCEL}},
        {{QMessageBox::Yes, IDYES}, {QMessageBox::No, IDNO}},
        {{QMessageBox::Retry, IDRETRY}, {QMessageBox::Cancel, IDCANCEL}},
    };
    // Type 4 gives Yes and No; 6 to 15 have no row and fall back to OK alone.
    const auto& set = sets[(type & 15) < std::size(sets) ? type & 15 : 0];
    QMessageBox box(Find(owner) ? Find(owner)->widget : QApplication::activeWindow());
    // Otherwise Qt would guess the format, and text that looks like markup would lose its tags.
    box.setTextFormat(Qt::PlainText);
    box.setText(Q(text));
    box.setWindowTitle(Q(caption.empty() ? AfxGetApp()->m_name : caption));
    const UINT icon = type & 0xF0;
    box.setIcon(icon == MB_ICONSTOP          ? QMessageBox::Critical
                : icon == MB_ICONQUESTION    ? QMessageBox::Question
                : icon == MB_ICONINFORMATION ? QMessageBox::Information
                : icon                       ? QMessageBox::Warning
                                             : QMessageBox::NoIcon);
    for (const Choice& c : set)
        if (c.id) box.addButton(c.button);
    const ModalScope scope;
    const auto answer = static_cast<QMessageBox::StandardButton>(box.exec());
    for (const Choice& c : set)
        if (c.id && c.button == answer) return c.id;
    return IDCANCEL;
}
