/*
 * Walks through the connected transmitter's menu and checks that an enabled command either opens a
 * window without a message or gives exactly one message, and that no setting changes. Dialogs are
 * met by a handler that CloseEachDialog puts in place beforehand, views after the command returns.
 * Both pass through Visit, which sets m_hasOpened and hands the window to Look.
 */
#include "tests/client/views/menuwalk.h"
#include "client/device/delivery/pause.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/texts.h"

void MenuWalk::Prepare() {
    constexpr int kCustodyTransfer = 1;
    constexpr const char* kOptions = "wbf45000_FeatureKeyCode";
    // Adds the one bit and keeps the other options that the transmitter already has.
    transmitter->Set(kOptions, int(transmitter->Number(kOptions)) | kCustodyTransfer);
    SetPauseScale(0);
}
bool MenuWalk::IsEnabled(int command) try {
    return Screen{app.GetMainFrame()}.menuEnabled(command);
} catch (const std::runtime_error&) {
    return false;  // not in this menu
}
void MenuWalk::Visit(CWnd& screen) {
    m_hasOpened = true;
    Look(screen);
}
void MenuWalk::CloseEachDialog() {
    ExpectDialog([this](CWnd& dialog) {
        // Put in place before this dialog is looked at, so that one opened from it, or by the next
        // command, is met too.
        CloseEachDialog();
        Visit(dialog);
        Screen{dialog}.close();
    });
}
int MenuWalk::OpenEachScreen() {
    app.GetTransmitter()->RefreshMonitorGroup();  // the menu depends on the channels
    CloseEachDialog();
    CloseAllViews();
    int count = 0;
    for (const MenuItem& item : FindMenu(MenuFor(*app.GetTransmitter()))->items) {
        const int command = item.id;
        // Leaves out separators and submenus without an id of their own, and disconnecting, which
        // would end the walk.
        if (command <= 0 || command >= ID_APP_ABOUT || command == ID_DISCONNECT || !IsEnabled(command)) continue;
        SCOPED_TRACE(ToUtf8(item.text));
        ++count;
        // Taken anew for each command, so a change is blamed on the command that made it.
        const Snapshot before = transmitter->snapshot();
        transmitter->ForgetRequests();
        m_hasOpened = false;
        if (command == ID_LOAD_CONFIGURATION || command == ID_SEND_CONFIGURATION) ExpectFile(L"/nowhere/configuration");
        Choose(command);
        if (View()) Visit(*View());
        CloseAllViews();
        RunPending();
        const std::vector<CString> messages = TakeMessages();
        const std::string said = messages.empty() ? "" : ToUtf8(messages.back());
        // A command that opened nothing must say why, and only once.
        EXPECT_EQ(messages.size(), m_hasOpened ? 0u : 1u) << said;
        EXPECT_NE(said, ToUtf8(LoadString(IDS_NOT_YET_IMPLEMENTED)));
        EXPECT_EQ(transmitter->ChangesSince(before), SettingChanges());
        CheckClosed(command);
    }
    return count;
}
