/*
 * Runs the whole program against a fake server, from its start to its end. The first tests build a
 * Program themselves, since they prepare the registry or a mutex before InitInstance; the later
 * ones use ProgramTest, which has already started one. Screens are replaced by small ones offered
 * under the names that the commands look up, and the tests drive menus, status bar and messages.
 */
#include "client/device/connection/transmitter.h"
#include "client/shell/app/commands.h"
#include "client/shell/app/documents.h"
#include "client/shell/screen/screens.h"
#include "platform/base/namedmutex.h"
#include "tests/client/shell/program.h"
#include <gmock/gmock.h>

namespace {
// Panes of the status bar, as Pane() takes them.
enum : int { Connection = 59144, Fault = 59145, Tag = 59146 };

constexpr int kText = 10;
constexpr Line kLines[] = {Row(Ctl<CEdit>(kText))};
constexpr DialogTemplate kDialog{998, L"Test", kLines};
// The number makes each view a type of its own, with its own `isHot`.
template <int>
struct View : CFormView, HotView {
    View() : CFormView(kDialog) {}
    bool IsHot() const override { return isHot; }
    // Static because the program creates the view, and a test sets the flag without having the
    // object.
    static inline bool isHot = false;
};
const OfferScreen<View<1>> kOutputs("OutputLevelsAnalog");
const OfferScreen<View<2>> kTotals("TotalizerControl");
struct Dialog : CDialog {
    Dialog() : CDialog(kDialog) {}
};
const OfferScreen<Dialog> kOptions("InstalledOptions");
}  // namespace

TEST(ProgramStart, IsRefusedWhileAnotherOneRuns) {
    const TestRegistry registry;
    // Holding the mutex of this name is enough to look like a running program.
    const CNamedMutex other(L"Corvane4");
    Program second;
    EXPECT_FALSE(second.InitInstance());
    const auto messages = TakeMessages();
    ASSERT_EQ(messages.size(), 1u);
    EXPECT_NE(messages[0].find(L"An instance of Corvane is already running."), CString::npos);
    EXPECT_NE(messages[0].find(L"Process Initialization (InitInstance)"), CString::npos);
}

TEST(ProgramStart, TellsOfDamagedSettingsAndSpeaksEnglishForAnUnknownLanguage) {
    const TestRegistry registry;
    SetRegistryKey(L"QOR", L"Corvane II v2.6");
    WriteProfileInt(L"Langauge", L"LanguageID", 1034);
    // The line is added behind valid settings, so the file exists and can be read but not
    // understood in full.
    registry.Write(registry.Read() + "nonsense\n");
    Program app;
    ASSERT_TRUE(app.InitInstance());
    EXPECT_EQ(app.GetLanguage(), 1033);
    const std::vector<CString> messages = TakeMessages();
    ASSERT_EQ(messages.size(), 1u);
    EXPECT_NE(messages[0].find(FromUtf8(RegistryFile().native()) + L".damaged-"), CString::npos);
    // Damaged once more while the program runs. Closing saves the window's place into this file,
    // and that must tell of the damage as the start did.
    registry.Write("nonsense\n");
    Screen{app.GetMainFrame()}.close();
    app.ExitInstance();
    EXPECT_THAT(TakeMessages(), testing::Contains(testing::HasSubstr(L"damaged")))
        << "the window's place was saved over it";
}

TEST(ProgramStart, TellsWhichSettingsItCannotReadAndWhy) {
    const TestRegistry registry;
    // A folder in the place of the file cannot be read as one, whoever runs the test.
    std::filesystem::create_directory(RegistryFile());  // root could read a file without rights
    Program app;
    ASSERT_TRUE(app.InitInstance());
    EXPECT_THAT(TakeMessages(),
                testing::ElementsAre(testing::AllOf(testing::HasSubstr(FromUtf8(RegistryFile().native())),
                                                    testing::HasSubstr(L"Access is denied."))));
    Screen{app.GetMainFrame()}.close();
    app.ExitInstance();
}

TEST(ProgramStart, TheWindowStandsWhereItWasButOnTheScreen) {
    // A marker and no real place: it stands for the rectangle that the frame chooses by itself.
    constexpr CRect kFirst{-1};
    const TestRegistry registry;
    // An empty rectangle expects no certain place, just one on the screen, as for the saved text
    // that lies far outside. Text with two numbers, or with its right edge left of its left one,
    // falls back to the first place.
    const struct {
        const wchar_t* saved;
        CRect expected;
    } cases[] = {
        {L"", kFirst},
        {L"0020 0030 0780 0430", {20, 30, 780, 430}},
        {L"-020 10030 11620 10430", {}},
        {L"0020 0030", kFirst},
        {L"0600 0500 0100 0100", kFirst},
    };
    for (const auto& c : cases) {
        Program app;
        SetRegistryKey(L"QOR", L"Corvane II v2.6");
        WriteProfileString(L"WindowSize", L"Rect", c.saved);
        ASSERT_TRUE(app.InitInstance());
        const CRect r = app.GetMainFrame().GetPlacement().normal;
        EXPECT_TRUE(c.expected == CRect() ||
                    r == (c.expected == kFirst ? app.GetMainFrame().GetFirstRect() : c.expected))
            << ToUtf8(c.saved);
        // The test's screen is taken as 800 by 800.
        EXPECT_TRUE(r.left >= 0 && r.top >= 0 && r.right <= 800 && r.bottom <= 800) << ToUtf8(c.saved);
        Screen{app.GetMainFrame()}.close();
        // Closing writes the place in the form that the start reads: a left edge of 20 becomes
        // 0020.
        EXPECT_EQ(GetProfileString(L"WindowSize", L"Rect"),
                  Format(L"%04d %04d %04d %04d", r.left, r.top, r.right, r.bottom));
        app.ExitInstance();
        TakeMessages();
    }
}

/// The server leaves it alone for ten seconds, though it may be back.
TEST_F(ProgramTest, ASilentTransmitterIsAskedWithEachReadOfTheStatus) {
    SetDevice(41, 44);
    ASSERT_EQ(CompleteConnection(), 0u);
    // Empties the record of writes, so that the one counted below comes from the status report and
    // not from connecting.
    server->TakeWrites();
    CurrentGuard()->NoteLoss();
    ReportStatus();
    const auto writes = server->TakeWrites();
    ASSERT_EQ(writes.size(), 1u);
    EXPECT_TRUE(writes[0].contains(L"GenericPort.Control_DevicePolling.wAddress"));
}

TEST_F(ProgramTest, ConnectsShowsItsTransmitterAndDisconnects) {
    EXPECT_EQ(Pane(Connection), L"Connection:  NONE ");
    EXPECT_TRUE(Frame().menuEnabled(ID_CONNECT));
    EXPECT_FALSE(Frame().menuEnabled(ID_CONFIGURATION) || Frame().menuEnabled(ID_DISCONNECT));

    SetDevice(41, 44);
    app.SetTag(L"FT-101");
    ASSERT_EQ(CompleteConnection(), 0u);
    EXPECT_EQ(Pane(Connection), L"Connection:  Lark A, Rev 4.40 ") << "before the status is read";
    ReportStatus();
    EXPECT_EQ(Pane(Tag), L" Tag:  FT-101");
    EXPECT_EQ(Pane(Fault), L"Device Fault Status:  NO ALARMS ");
    EXPECT_FALSE(Frame().menuEnabled(ID_CONNECT));
    EXPECT_TRUE(Frame().menuEnabled(ID_CONFIGURATION));

    // Each call to the server now fails, which the next status report turns into an error in the
    // pane.
    server->callResult = E_FAIL;
    ReportStatus();
    EXPECT_EQ(Pane(Connection), L"Connection:  COMM ERROR ");
    server->callResult = S_OK;
    VARIANT any;
    // One good read of an item is enough to end the error, without a new status report; the pane
    // changes when the pending messages run.
    EXPECT_EQ(GetProxyServer().ReadItem(L"GenericPort.GenericVeyra.sfp30247_MassFlowRate", any), 0u);
    RunPending();
    EXPECT_EQ(Pane(Connection), L"Connection:  Lark A, Rev 4.40 ") << "with the first good answer";

    app.connectionAttempted = true;
    Frame().menu(ID_DISCONNECT);
    EXPECT_FALSE(app.connectionAttempted) << "it has said goodbye";
    EXPECT_EQ(Pane(Connection), L"Connection:  NONE ");
    EXPECT_EQ(Pane(Tag), L" Tag:  ");
    EXPECT_EQ(app.baudRate, -1);
    EXPECT_TRUE(Frame().menuEnabled(ID_CONNECT));
}

TEST_F(ProgramTest, WithoutItsDatabaseNothingIsConnected) {
    SetDevice(41, 44);
    // The registers are good, so the failure can come from the database path alone, and it must
    // leave no transmitter behind.
    CRegKey(L"HKEY_CURRENT_USER\\SOFTWARE\\ODBC\\ODBC.INI\\NewCorvaneDB").Set({{L"Database", L"/nowhere"}});
    EXPECT_EQ(CompleteConnection(), QOR_E_DATABASE_OPEN_FAILED);
    EXPECT_FALSE(app.GetTransmitter());
    EXPECT_TRUE(Frame().menuEnabled(ID_CONNECT));
}

TEST_F(ProgramTest, ACommandOpensTheModelsScreen) {
    SetDevice(41, 44);
    ASSERT_EQ(CompleteConnection(), 0u);
    const auto open = [&] { return app.GetMainFrame().GetFrames().size(); };
    Frame().menu(ID_OUTPUT_LEVELS);
    Frame().menu(ID_TOTALIZER_CONTROL);
    EXPECT_EQ(open(), 2u);
    Frame().menu(ID_OUTPUT_LEVELS);
    EXPECT_EQ(open(), 2u) << "each once";
    // Both screens are still open when the port turns to HART. Choosing the totalizer again then
    // closes the other one.
    GetProxyServer().SetUpPort({.hart = true});
    Frame().menu(ID_TOTALIZER_CONTROL);
    EXPECT_EQ(open(), 1u) << "over HART one at a time";
    GetProxyServer().SetUpPort({.hart = false});

    // Set up before the menu call, which does not return until the dialog is closed.
    ExpectDialog([](CWnd& dialog) { Screen{dialog}.close(); });
    Frame().menu(ID_INSTALLED_OPTIONS);
    EXPECT_TRUE(TakeMessages().empty());
    // Neither command has a screen to open here, so each answers with the same message.
    Frame().menu(ID_CAL_ZERO);
    Frame().menu(ID_CONFIGURATION);
    EXPECT_EQ(TakeMessages(), std::vector<CString>(2, L"Not Yet Implemented"));
}

TEST_F(ProgramTest, F1ExplainsTheWindowThatTheUserWorksIn) {
    SetDevice(41, 44);
    ASSERT_EQ(CompleteConnection(), 0u);
    Frame().menu(ID_OUTPUT_LEVELS);
    Screen{*app.GetMainFrame().GetActiveView()}.key(kText, VK_F1);
    ExpectDialog([](CWnd& dialog) {
        Screen{dialog}.key(kText, VK_F1);
        Screen{dialog}.close();
    });
    Frame().menu(ID_INSTALLED_OPTIONS);
    // The topic is 0x20000 plus the number of the dialog template, 998 for the view and the dialog
    // alike; two entries show that each key press asked once.
    EXPECT_EQ(app.topics, std::vector<DWORD>(2, 0x20000 + 998));
}

TEST_F(ProgramTest, UnsavedChangesAndLoggingKeepTheProgramOpen) {
    SetDevice(41, 44);
    ASSERT_EQ(CompleteConnection(), 0u);
    Frame().menu(ID_OUTPUT_LEVELS);
    View<1>::isHot = true;
    // One answer for closing and one for disconnecting; a No to either must keep window and
    // transmitter.
    AnswerMessages({IDNO, IDNO});
    Frame().close();
    Frame().menu(ID_DISCONNECT);
    EXPECT_TRUE(app.GetMainFrame().GetSafeHwnd() && app.GetTransmitter());
    // Static, so it would outlive this test and make later closing ask again.
    View<1>::isHot = false;
    app.isLogging = true;
    AnswerMessages({IDNO});
    Frame().close();
    EXPECT_TRUE(app.GetMainFrame().GetSafeHwnd());
    app.isLogging = false;
    // Two questions about the changes and one about the log.
    EXPECT_EQ(TakeMessages().size(), 3u);
}

/// A menu entry that nobody answers would stay grey for ever.
TEST_F(ProgramTest, EveryMenuEntryHasItsCommand) {
    for (int menu : {128, 130})
        for (const MenuItem& item : FindMenu(menu)->items) {
            // Asks for the state of the entry, which does not carry out the command.
            MSG m{.message = WM_UPDATEUI, .wParam = WPARAM(item.id)};
            CCmdUI ui{item.id};
            m.lParam = LPARAM(&ui);
            // Entries without a positive number, the exit and the help index are left out; for
            // them HandleCommand isn't even called.
            const bool isOther = item.id <= 0 || item.id == ID_APP_EXIT || item.id == ID_HELP_INDEX;
            EXPECT_TRUE(isOther || HandleCommand(m)) << item.id;
        }
}
