// picture FILE: starts the program without a display, connects as its settings say, and leaves a picture of the
// transmitter's process variables.
#include "client/shell/app/app.h"
#include "client/shell/app/mainframe.h"
#include "client/views/connect/connect.h"
#include "platform/ui/messagebox.h"
#include "platform/ui/readout.h"
#include <cstdio>
#include <cstdlib>

namespace {
struct Program : CNewCorvaneApp {
    using CNewCorvaneApp::ExitInstance;
    using CNewCorvaneApp::InitInstance;
    CFormView* View() { return GetMainFrame().GetActiveView(); }
};
/// Nobody is there to press a button.
int PrintMessage(HWND, const CString& text, const CString&, DWORD) {
    std::fprintf(stderr, "%s\n", ToUtf8(text).c_str());
    return IDOK;
}
bool ShowsValues(CWnd& view) {
    for (CWnd* control : view.Items())
        if (dynamic_cast<CReadout*>(control) && control->IsShown() && control->GetWindowText().empty()) return false;
    return true;
}
}  // namespace

int main(int count, char** arguments) {
    if (count != 2 || *arguments[1] == '-') return std::fputs("picture FILE\n", stderr), 2;
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    setenv("QT_LOGGING_RULES", "*.warning=false", 1);
    Program app;
    InstallMessageBox(PrintMessage);
    if (!app.InitInstance()) return 1;
    app.GetMainFrame().MoveWindow({0, 0, 900, 600});  // the whole status, on a display of 800
    app.PumpMessages();
    if (CWnd* view = app.View()) SendMessage(view->GetSafeHwnd(), WM_COMMAND, ConnectDialog::Connect);
    const auto wait = [&](DWORD ms) {
        CEvent().LockOrMessage(ms, 0, ~0u);
        app.PumpMessages();
    };
    for (int i = 0; i < 100 && app.GetTransmitter() && !(app.View() && ShowsValues(*app.View())); ++i) wait(100);
    for (int i = 0; i < 10; ++i) wait(50);  // the status at the bottom, and the room that the texts need
    const bool saved = app.GetTransmitter() && app.GetMainFrame().SavePicture(arguments[1]);
    app.GetMainFrame().DestroyWindow();
    app.ExitInstance();
    return saved ? 0 : 1;
}
