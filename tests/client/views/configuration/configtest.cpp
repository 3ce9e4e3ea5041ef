/*
 * Drives the window "Configuration" for the tests that derive from this fixture. Connect keeps the
 * presets and turns the device's pauses off before it calls ConnectTo, and Prepare writes the
 * presets to the transmitter. Window and Page search anew at each call and throw on a miss, so a
 * test ends there instead of going on with a null pointer. Apply compares the transmitter before
 * and after ApplyAndSee.
 */
#include "tests/client/views/configuration/configtest.h"
#include "client/device/delivery/pause.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "shared/qorwidgets/qorcombo.h"
#include <stdexcept>

void ConfigTest::Prepare() {
    for (const auto& [name, value] : m_presets) transmitter->Set(name, value);
}
void ConfigTest::TearDown() {
    CloseAllViews();  // with whatever edits are left
    Technician::TearDown();
}
void ConfigTest::Connect(TransmitterSettings settings, Line line, Presets presets) {
    SetPauseScale(0);
    m_presets = std::move(presets);
    ConnectTo(std::move(settings), line);
}
void ConfigTest::Configure(TransmitterSettings settings, Line line, Presets presets) {
    ASSERT_NO_FATAL_FAILURE(Connect(std::move(settings), line, std::move(presets)));
    Choose(ID_CONFIGURATION);
}
ConfigView& ConfigTest::Window() {
    for (CMDIChildWnd* frame : app.GetMainFrame().GetFrames())
        if (auto* view = dynamic_cast<ConfigView*>(frame->GetActiveView())) return *view;
    throw std::runtime_error("the window is closed");
}
ConfigPage& ConfigTest::Page(const wchar_t* name) {
    ConfigPage* page = Window().FindPage(name);
    if (!page) throw std::runtime_error("no tab " + ToUtf8(name));
    // Asked before the click, since afterwards the page is active in either case; the focus is
    // checked just for a page that the click has opened.
    const bool opens = Window().GetSheet().GetActivePage() != page;
    Screen{Window().GetSheet()}.tab(page->GetTitle());
    if (Window().GetSheet().GetActivePage() != page) throw std::runtime_error("can't go to " + ToUtf8(name));
    if (opens) {
        EXPECT_EQ(Screen{*page}.buttonWithFocus(), L"") << ToUtf8(name);
    }
    return *page;
}
void ConfigTest::PickCode(Screen s, int id, int code) {
    const QorCombo& combo = *s.w.Item<QorCombo>(id);
    const int entry = combo.FindUsingDataItem(DWORD(code));
    if (entry < 0) throw std::runtime_error("box " + std::to_string(id) + " has no code " + std::to_string(code));
    s.pick(id, combo.GetText(entry));
}
bool ConfigTest::IsHot(Screen s, int control) { return s.w.Item<QorControl>(control)->IsHot(); }
bool ConfigTest::IsYellow(const wchar_t* name) {
    const QorPropertySheet& sheet = Window().GetSheet();
    COLORREF color = 0;
    // A COLORREF is 0x00BBGGRR, so 0xFFFF is full red and green without blue.
    return sheet.GetTabBackgroundColor(sheet.GetPageIndex(*Window().FindPage(name)), color) && color == 0xFFFF;
}
std::vector<std::string> ConfigTest::Apply(Screen s) {
    const Snapshot before = transmitter->snapshot();
    ApplyAndSee(dynamic_cast<ConfigPage&>(s.w));
    return NamesOf(transmitter->ChangesSince(before));
}
void ConfigTest::ApplyAndSee(ConfigPage& page) {
    // The handle is taken first because the click may destroy the page; IsWindow then ends the
    // wait before the page is touched.
    const HWND window = page.GetSafeHwnd();
    Screen{page}.click(ConfigPage::ApplyButton);
    EXPECT_TRUE(Wait([&] { return !IsWindow(window) || !page.IsAwaitingValues(); }));
    Session().requests.LockProcessing();  // what has arrived is on its way to the window
    RunPending();
}
