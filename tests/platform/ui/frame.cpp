/*
 * Opens main frames, child frames, documents and form views, drives them with simulated clicks,
 * keys and closes, and checks what stays open, visible, active or focused. The fixture installs
 * the menus and shows a main frame first; tests then either let a document template open a
 * document with its view in a child frame, or put a form view into a child frame themselves. Much
 * of the window work is posted, so RunPending usually stands between an action and the look at its
 * result. What was destroyed, handled or drawn is read from a global count of views and from
 * counters in the frame and view types.
 */
#include "platform/base/sync.h"
#include "platform/ui/document.h"
#include "platform/ui/keepdrawing.h"
#include "platform/ui/readout.h"
#include "platform/ui/sheet.h"
#include "tests/platform/ui/pictureof.h"
#include "tests/screentest.h"
#include <array>
#include <stdexcept>

namespace {
// LongMenu has no value of its own and follows OwnMenu as 131. Go is the button in several
// templates of these tests, so one id serves for clicking in a view and in the dialog that it
// opens.
enum : int {
    Show = 32777,
    Always = 32778,
    Unknown = 32779,
    MainMenu = 128,
    OwnMenu = 130,
    LongMenu,
    Pane = 59144,
    Go = 7
};
// Both View and the dialog opened by View::OnGo are built from these lines, so control 6 and the
// button Go exist in each of them.
constexpr Line kLines[] = {Row({5, L"Number"}, Ctl<CEdit>(6)), Row(Ctl<CButton>(Go, L"Go", Default))};
constexpr DialogTemplate kDialog{700, L"View", kLines};
// Popups nest and each needs its own EndPopup: the first one here closes More, which holds Always,
// and the last one closes View. Unknown therefore stands in View, after the submenu.
constexpr MenuItem kItems[] = {Popup(L"&View"),       {Show, L"&Process Variables", L"Shows them"},
                               Separator(),           Popup(L"&More"),
                               {Always, L"A&lways"},  EndPopup(),
                               {Unknown, L"Unknown"}, EndPopup()};
constexpr MenuItem kFew[] = {Popup(L"&View"), {Always, L"A&lways"}, EndPopup()};
// Fills all 60 places with the same command, then overwrites the first with the popup's title and
// the last with its end, which leaves 58 entries in one menu.
constexpr auto kMany = [] {
    std::array<MenuItem, 60> items;
    items.fill({Always, L"A&lways"});
    items.front() = Popup(L"&View");
    items.back() = EndPopup();
    return items;
}();
constexpr MenuTemplate kMenus[] = {{MainMenu, kItems}, {OwnMenu, kFew}, {LongMenu, kMany}};

// Counts the living View objects. A test cannot ask a deleted view whether it is gone, so it
// compares this count; views of other types, such as Choices, do not change it.
int g_views = 0;
struct View : CFormView {
    View() : CFormView(kDialog) { ++g_views; }
    ~View() override { --g_views; }
    bool activated = false;
    void OnActivateView(bool on) override { activated = on; }
    // The handlers named here come first. Only a message that none of them takes goes on to
    // CFormView, because || stops at the first true.
    bool OnMessage(MSG& m) override {
        return On(m, this).Clicked(Go, &View::OnGo).Clicked(IDCANCEL, &View::OnCancel) || CFormView::OnMessage(m);
    }
    // DoModal returns only when the dialog has ended, and the view may have been deleted by then.
    // Nothing after the call may touch a member.
    void OnGo() { CDialog(kDialog).DoModal(); }
    // The close is posted, not carried out here, so that the frame and this view go only after the
    // handler has returned.
    void OnCancel() override { PostMessage(GetParentFrame()->GetSafeHwnd(), WM_CLOSE); }
};
struct Document : CDocument {
    // With unsaved set the document refuses to let its frame close. With goes set it closes itself
    // while the frame is still waiting for the answer.
    bool unsaved = false, goes = false;
    // The answer is copied before OnCloseDocument, as that deletes the object and unsaved could
    // not be read afterwards. The caller gets a valid answer from a document that no longer
    // exists.
    bool CanCloseFrame(CFrameWnd&) override {
        const bool answer = !unsaved;
        if (goes) OnCloseDocument();  // deletes this
        return answer;
    }
};
struct Frame : CMDIFrameWnd {
    bool connected = false;
    int shown = 0, always = 0;
    // Show has a handler and an update handler, so its menu item can be disabled. Always has only
    // a handler and stays on offer. Unknown has neither and is left to the base class.
    bool OnMessage(MSG& m) override {
        return On(m, this)
                   .Clicked(Show, &Frame::OnShow)
                   .Clicked(Always, &Frame::OnAlways)
                   .Update(Show, &Frame::OnUpdateShow) ||
               CMDIFrameWnd::OnMessage(m);
    }
    void OnShow() { ++shown; }
    void OnAlways() { ++always; }
    void OnUpdateShow(CCmdUI& ui) { ui.Enable(connected); }
};
struct Template : CMultiDocTemplate {
    Template()
        : CMultiDocTemplate(ClassOf<Document, CDocument>("Document"),
                            ClassOf<CMDIChildWnd, CMDIChildWnd>("CMDIChildWnd"), ClassOf<View, CFormView>("View")) {}
    // Tests call this before OpenDocumentFile, so that the child frame is opened with the menu
    // already chosen.
    void UseMenu(int id) { m_menu = id; }
};
class Frames : public ScreenTest {
protected:
    // The menus are added first because Create is given the id of one of them. If it fails, the
    // assertion ends the set-up and the test body does not run.
    void SetUp() override {
        AddMenus(kMenus);
        ASSERT_TRUE(frame.Create(L"Corvane", MainMenu));
        frame.ShowWindow(SW_SHOW);
    }
    // Members are destroyed in reverse order, so the template goes before the frame in which its
    // documents were shown.
    Frame frame;
    Template views;
};
}  // namespace

// While connected is false the item is disabled, and choosing it throws instead of calling OnShow.
// Setting the flag is enough to change that, without any notice to the menu, because the state is
// asked for anew. Unknown is disabled for want of a handler.
TEST_F(Frames, MenusAskBeforeTheyOffer) {
    Screen s{frame};
    EXPECT_FALSE(s.menuEnabled(Show));
    EXPECT_THROW(s.menu(Show), std::runtime_error);
    frame.connected = true;
    s.menu(Show);
    EXPECT_EQ(frame.shown, 1);
    s.menu(Always);
    EXPECT_EQ(frame.always, 1);
    EXPECT_FALSE(s.menuEnabled(Unknown)) << "nobody handles it";
}

// Checks both directions: closing a document takes its view along, and destroying the only view of
// a document takes the document and the child frame along.
TEST_F(Frames, DocumentsLiveAsLongAsTheirViews) {
    CDocument* first = views.OpenDocumentFile();
    CDocument* second = views.OpenDocumentFile();
    ASSERT_TRUE(first && second);
    second->SetTitle(L"Second");
    RunPending();
    EXPECT_EQ(frame.GetActiveFrame()->GetWindowText(), L"Second");
    EXPECT_TRUE(static_cast<View*>(second->GetViews()[0])->activated);
    first->OnCloseDocument();
    RunPending();
    // The pointer first is dangling from here on, so the test compares the list of documents with
    // second alone.
    EXPECT_EQ(views.GetDocuments(), std::vector{second});
    second->GetViews()[0]->DestroyWindow();
    RunPending();
    EXPECT_EQ(g_views, 0);
    EXPECT_TRUE(views.GetDocuments().empty());
    EXPECT_TRUE(frame.GetFrames().empty()) << "a frame goes with its view";
}

TEST_F(Frames, BehindAClosedWindowComesTheOneBefore) {
    // The comma operator runs what is pending before the next window opens. Each window thus has
    // finished becoming active before another takes its place, which gives the frame a definite
    // order to go back through.
    const auto open = [&] { return RunPending(), views.OpenDocumentFile()->GetViews()[0]; };
    open();
    const CFormView* second = open();
    CFormView* third = open();
    RunPending();
    third->DestroyWindow();
    RunPending();
    // Of the two windows left, the one active just before the third must come forward, not the one
    // opened first.
    EXPECT_EQ(frame.GetActiveView(), second);
}

// A view that holds the capture blocks clicks only within its own window. The first one waits
// while the second is still clicked; later the second waits, and the release by the first must not
// end that.
TEST_F(Frames, AWindowThatWaitsKeepsTheMouseFromNoOther) {
    CWnd& first = *views.OpenDocumentFile()->GetViews()[0];
    RunPending();
    first.SetCapture();
    CWnd& second = *views.OpenDocumentFile()->GetViews()[0];
    RunPending();
    // The handler has to be set before the click, since the click on Go does not return until the
    // dialog has been closed by it.
    ExpectDialog([](CWnd& w) { Screen{w}.key(Go, VK_ESCAPE); });
    EXPECT_NO_THROW(Screen{second}.click(Go));
    second.SetCapture();
    first.ReleaseCapture();
    EXPECT_THROW(Screen{frame}.click(Go), std::runtime_error) << "the second waits on";
}

// Closing the view and closing the main frame both ask the document, and one refusal keeps
// everything open. Once unsaved is cleared, the same close of the main frame takes the view along.
TEST_F(Frames, DocumentMayKeepItsFrameAndTheProgramOpen) {
    auto* d = static_cast<Document*>(views.OpenDocumentFile());
    d->unsaved = true;
    Screen{*d->GetViews()[0]}.close();
    Screen{frame}.close();
    EXPECT_TRUE(frame.GetSafeHwnd());
    EXPECT_EQ(g_views, 1);
    d->unsaved = false;
    Screen{frame}.close();
    EXPECT_FALSE(frame.GetSafeHwnd());
    EXPECT_EQ(g_views, 0);
}

// The key goes to the main frame itself, not to a control. It must be passed on to the active
// view, whose OnCancel then closes the child frame.
TEST_F(Frames, EscapeReachesTheScreenWhenItsFrameHasTheFocus) {
    views.OpenDocumentFile();
    Screen{frame}.key(0, VK_ESCAPE);
    EXPECT_EQ(g_views, 0);
}

// The document is closed from inside the dialog's own loop, while the view's click handler is
// still on the stack. After Escape the calls return through a view that is already deleted, and
// none of them may use it.
TEST_F(Frames, ViewMayGoWhileItsQuestionIsOpen) {
    CDocument* d = views.OpenDocumentFile();
    ExpectDialog([&](CWnd& question) {
        d->OnCloseDocument();
        RunPending();
        EXPECT_EQ(g_views, 0);
        Screen{question}.key(Go, VK_ESCAPE);
    });
    Screen{*d->GetViews()[0]}.click(Go);
    EXPECT_TRUE(frame.GetFrames().empty());
}

// The first round closes the view's window, the second the main frame. In both the document
// deletes itself inside CanCloseFrame and still answers true, so closing must go on without it;
// the main frame survives only the first round.
TEST_F(Frames, DocumentsMayGoWhileTheirQuestionsAreOpen) {
    for (int i = 0; i < 2; ++i) {
        auto* d = static_cast<Document*>(views.OpenDocumentFile());
        d->goes = true;
        Screen{i ? static_cast<CWnd&>(frame) : *d->GetViews()[0]}.close();
        EXPECT_EQ(g_views, 0);
        EXPECT_EQ(bool(frame.GetSafeHwnd()), i == 0);
    }
}

TEST_F(Frames, ChildFramesCanBringTheirOwnMenu) {
    views.UseMenu(OwnMenu);
    CDocument* d = views.OpenDocumentFile();
    RunPending();
    // The child's menu holds only Always, so Show is not found and the question itself throws.
    // That differs from a disabled item, for which the answer is false.
    EXPECT_THROW(Screen{frame}.menuEnabled(Show), std::runtime_error);
    d->OnCloseDocument();
    RunPending();
    EXPECT_NO_THROW(Screen{frame}.menuEnabled(Show));
}

TEST_F(Frames, PlacementComesBackOnTheScreen) {
    frame.ShowAt({.normal = {20, 30, 620, 430}, .maximized = true});
    RunPending();
    EXPECT_TRUE(frame.GetPlacement().maximized);
    frame.ShowAt({.normal = {-5000, 30, -4400, 430}});
    RunPending();
    EXPECT_FALSE(frame.GetPlacement().maximized);
    // The rectangle asked for lies far left of the screen and is 600 wide, from -5000 to -4400. It
    // is moved, not cut: left becomes 0, right 600, and top and bottom stay.
    EXPECT_EQ(frame.GetPlacement().normal, (CRect{0, 30, 600, 430}));
    const CRect screen = GetScreenRect();
    frame.ShowAt({.normal = screen});
    // A window asked to be as large as the whole screen is made lower by more than 20, because its
    // title bar has to fit in as well.
    EXPECT_LT(frame.GetPlacement().normal.Height(), screen.Height() - 20) << "its title needs room, too";
}

// With 58 entries the menu would be taller than many screens. It has to start at 0 and may be no
// higher than the screen.
TEST_F(Frames, ALongMenuOpensBelowItsTitle) {
    frame.ShowAt({.normal = GetScreenRect()});
    views.UseMenu(LongMenu);
    views.OpenDocumentFile();
    RunPending();
    const CRect menu = Screen{frame}.openMenu(Always);
    EXPECT_EQ(menu.top, 0);
    EXPECT_LE(menu.bottom, GetScreenRect().Height());
}

/// In a wait that leaves posted messages alone.
template <class Condition>
static bool LockUntil(Condition condition) {
    // Each round waits on a new event that nobody sets, so it lasts its full 200 ms; 100 rounds
    // make about 20 seconds at most. RunPending would not do here, since it delivers the posted
    // messages that the callers want to see untouched.
    for (int i = 0; i < 100 && !condition(); ++i) CEvent().Lock(200);
    return condition();
}
TEST_F(Frames, StatusBarFindsItsPanes) {
    CStatusBar bar;
    ASSERT_TRUE(bar.Create(frame));
    // The position in this list is the index: 0 for the text pane and 1 for Pane. An id that is
    // not in the list gives -1.
    bar.SetIndicators({0, Pane});
    EXPECT_EQ(bar.CommandToIndex(Pane), 1);
    EXPECT_EQ(bar.CommandToIndex(Pane + 1), -1);
    bar.SetPaneText(1, L"Connection:  NONE ");
    EXPECT_EQ(bar.GetPaneText(1), L"Connection:  NONE ");
    frame.ShowAt({.normal = {0, 0, 200, 200}});
    // The command is posted before the wait begins. The explanation must appear in pane 0 during
    // the wait, although the command is still undelivered, as always == 0 shows.
    bar.ExplainStandstills(L"Waiting.", 50);
    PostMessage(frame.GetSafeHwnd(), WM_COMMAND, Always);
    EXPECT_TRUE(LockUntil([&] { return bar.GetPaneText(0) == L"Waiting."; }));
    EXPECT_EQ(frame.always, 0) << "it looks at no event";
    // A text set by the program must win over the explanation once the loop runs again.
    bar.SetPaneText(0, L"News");
    RunPending();
    EXPECT_EQ(bar.GetPaneText(0), L"News");
    bar.SetPaneText(1, L"Device Fault Status:  a long text that must not widen the window");
    RunPending();
    EXPECT_EQ(frame.GetWindowRect().Width(), 200);
}

namespace {
constexpr Line kChoiceLines[] = {Row(Ctl<CEdit>(6)), Row(Ctl<CRadioButton>(1, L"a"), Ctl<CRadioButton>(2, L"b")),
                                 Buttons(Ctl<CButton>(Go, L"Go"))};
constexpr DialogTemplate kChoices{701, L"Choices", kChoiceLines};
struct Choices : CFormView {
    Choices() : CFormView(kChoices) {}
    // The count doubles as the result and as the return value: the first help message gives 1,
    // which is not zero and so marks the message as handled.
    bool OnMessage(MSG& m) override { return m.message == WM_HELP ? m.result = ++helped : CFormView::OnMessage(m); }
    // The comma operator counts the call and still returns false.
    bool OnDraw(CDC&) override { return ++drawn, false; }
    int helped = 0, drawn = 0;
};
// The child frame takes over the view through the unique_ptr, and the plain pointer is kept only
// to return it. The reference is good as long as that window stays open.
Choices& OpenChoices(CMDIFrameWnd& frame) {
    auto* view = new Choices;
    auto* child = new CMDIChildWnd;
    child->Create(frame, std::unique_ptr<CFormView>(view));
    child->ActivateFrame();
    RunPending();
    return *view;
}
}  // namespace

TEST_F(Frames, NewWindowsOpenWholeAndBesideEachOther) {
    const CRect a = OpenChoices(frame).GetParentFrame()->GetWindowRect(), all = frame.GetWindowRect();
    const CRect b = OpenChoices(frame).GetParentFrame()->GetWindowRect();
    EXPECT_TRUE(b.left >= a.right || b.top >= a.bottom);
    // So many windows cannot all lie side by side, but each must still end within the main window.
    // The 4 allows for the border of the main window.
    for (int i = 0; i < 40; ++i) {
        const CRect r = OpenChoices(frame).GetParentFrame()->GetWindowRect();
        ASSERT_TRUE(r.right <= all.right + 4 && r.bottom <= all.bottom + 4) << i;  // its frame
    }
}

// At a height of 200 the eight rows are cut, so the window has to grow when the main window
// becomes 500 high. After MoveWindow has made it 20 lower, its height counts as chosen and the
// step to 550 must leave it alone.
TEST_F(Frames, AWindowTakesTheRoomThatItsMainWindowGains) {
    constexpr auto field = [](int id) { return Row(Ctl<CEdit>(id)); };
    static constexpr Line kHighLines[] = {field(1), field(2), field(3), field(4),
                                          field(5), field(6), field(7), field(8)};
    static constexpr DialogTemplate kHigh{706, L"High", kHighLines};
    frame.ShowAt({.normal = {0, 0, 700, 200}});
    RunPending();
    auto& window = *new CMDIChildWnd;
    window.Create(frame, std::make_unique<CFormView>(kHigh));
    const auto height = [&] { return window.GetWindowRect().Height(); };
    const int cut = height();
    frame.ShowAt({.normal = {0, 0, 700, 500}});
    RunPending();
    EXPECT_GT(height(), cut);
    CRect small = window.GetWindowRect();
    small.bottom -= 20;
    window.MoveWindow(small);
    frame.ShowAt({.normal = {0, 0, 700, 550}});
    RunPending();
    EXPECT_EQ(height(), small.Height()) << "made so by hand";
}

// The list fills the room left over while the notice is hidden. When the notice appears, the list
// has to give up height, or the notice would end below the edge of the window.
TEST_F(Frames, AListIsMadeSmallerBeforeTheNoticeBelowItGetsOutOfSight) {
    static constexpr Line kListLines[] = {Row(Ctl<CNotice>(1, L"", Hidden)), Row(Ctl<CListCtrl>(2, L"", Lines | Fill)),
                                          Row(Ctl<CButton>(Go, L"Go"))};
    static constexpr DialogTemplate kList{707, L"List", kListLines};
    frame.ShowAt({.normal = {0, 0, 700, 300}});
    RunPending();
    auto& window = *new CMDIChildWnd;
    window.Create(frame, std::make_unique<CFormView>(kList));
    window.ActivateFrame();
    RunPending();
    CWnd& notice = *window.GetActiveView()->GetDlgItem(1);
    notice.ShowWindow(SW_SHOW);
    RunPending();
    EXPECT_LT(notice.GetWindowRect().bottom, window.GetWindowRect().bottom);
}

// The button's place is taken while the notice is hidden and must be the same afterwards. The
// notice has to find its room above the buttons, at the cost of the fields.
TEST_F(Frames, InASmallWindowTheButtonsBelowTheFieldsStayInSightAlsoBesideANotice) {
    static constexpr Line kHighLines[] = {Row(Ctl<CNotice>(1, L"", Hidden)),
                                          Row(Ctl<CEdit>(12)),
                                          Row(Ctl<CEdit>(13)),
                                          Row(Ctl<CEdit>(14)),
                                          Row(Ctl<CEdit>(15)),
                                          Row(Ctl<CEdit>(16)),
                                          Row(Ctl<CEdit>(17)),
                                          Buttons(Ctl<CButton>(Go, L"Go"))};
    static constexpr DialogTemplate kHigh{708, L"High", kHighLines};
    frame.ShowAt({.normal = {0, 0, 700, 230}});
    RunPending();
    auto& window = *new CMDIChildWnd;
    window.Create(frame, std::make_unique<CFormView>(kHigh));
    window.ActivateFrame();
    RunPending();
    CWnd& notice = *window.GetActiveView()->GetDlgItem(1);
    const auto go = [&] { return window.GetActiveView()->GetDlgItem(Go)->GetWindowRect(); };
    const CRect before = go();
    EXPECT_LT(before.bottom, window.GetWindowRect().bottom);
    notice.ShowWindow(SW_SHOW);
    RunPending();
    EXPECT_EQ(go().top, before.top);
    EXPECT_LE(notice.GetWindowRect().bottom, before.top);
}

// Two pictures with different notice texts are compared. While the banner is shown they must be
// equal, so the notice is not visible; with the banner hidden they must differ, which proves that
// the comparison can see the text at all.
TEST_F(Frames, NoNoticeCoversTheTroubleInItsPlace) {
    static constexpr Line kNewsLines[] = {Row(Ctl<CBanner>(1, L"Trouble", Hidden)), Row(Ctl<CNotice>(2, L"", Hidden)),
                                          Buttons(Ctl<CButton>(Go, L"Go"))};
    static constexpr DialogTemplate kNews{709, L"News", kNewsLines};
    auto& window = *new CMDIChildWnd;
    window.Create(frame, std::make_unique<CFormView>(kNews));
    window.ActivateFrame();
    CWnd& view = *window.GetActiveView();
    const auto pictureWith = [&](const wchar_t* notice) {
        view.SetDlgItemText(2, notice);
        RunPending();
        return PictureOf(view);
    };
    view.ShowItems({1, 2}, true);
    EXPECT_TRUE(pictureWith(L"Good") == pictureWith(L"Better"));
    view.ShowItems({1}, false);
    EXPECT_FALSE(pictureWith(L"Good") == pictureWith(L"Better"));
}

TEST_F(Frames, AWindowOutOfSightComesBackWhenItIsChosen) {
    auto& window = *OpenChoices(frame).GetParentFrame();
    const CRect place = window.GetWindowRect(), all = frame.GetWindowRect();
    // The new left edge is the right edge of the main window, so no part of the child remains in
    // sight. Activating it must move it back without changing its width.
    window.MoveWindow({all.right, 20, all.right + place.Width(), 20 + place.Height()});
    window.ActivateFrame();
    RunPending();
    EXPECT_LE(window.GetWindowRect().right, all.right + 4);  // its frame
    EXPECT_EQ(window.GetWindowRect().Width(), place.Width());
}

// The second screen has only a label and nothing that could take the focus. It must stay the
// active one even though the screen behind it has fields.
TEST_F(Frames, AScreenThatOnlyShowsStaysInFront) {
    static constexpr Line kTextLines[] = {Row({5, L"Number"})};
    static constexpr DialogTemplate kText{702, L"Text", kTextLines};
    OpenChoices(frame);
    auto* child = new CMDIChildWnd;
    child->Create(frame, std::make_unique<CFormView>(kText));
    child->ActivateFrame();
    RunPending();
    EXPECT_EQ(frame.GetActiveFrame(), child);
}

TEST_F(Frames, TheSpaceKeySwitchesNothingInANewScreen) {
    static constexpr Line kBoxLines[] = {Row(Ctl<CCheckBox>(5, L"On"))};
    static constexpr DialogTemplate kBoxes{705, L"Boxes", kBoxLines};
    auto* child = new CMDIChildWnd;
    child->Create(frame, std::make_unique<CFormView>(kBoxes));
    for (int i = 0; i < 2; ++i) {  // also when it is chosen again
        child->ActivateFrame();
        RunPending();
        EXPECT_EQ(Screen{*child->GetActiveView()}.buttonWithFocus(), L"");
        // Puts the focus on the check box, so that the second round starts from a screen that was
        // left with a button focused.
        child->GetActiveView()->GetDlgItem(5)->SetFocus();
    }
}

TEST_F(Frames, TabsStayWhereTheyAreAndButtonsInSight) {
    // Each row uses two ids, id and id + 1, so the rows are numbered in steps of ten to keep them
    // apart.
    constexpr auto wide = [](int id) { return Row(Ctl<CEdit>(id, L"", Wide), Ctl<CEdit>(id + 1, L"", Wide)); };
    static constexpr Line kButton = Buttons(Ctl<CButton>(IDOK, L"OK")),
                          kLarge[] = {wide(11), wide(21), wide(31), wide(41), wide(51), kButton},
                          kSmall[] = {Row(Ctl<CEdit>(11)), kButton};
    static constexpr DialogTemplate kPages[] = {{703, L"Small", kSmall}, {704, L"Large", kLarge}};
    CPropertyPage small(kPages[0]), large(kPages[1]);
    CPropertySheet sheet;
    for (CPropertyPage* page : {&small, &large}) sheet.AddPage(*page);
    CFormView& view = OpenChoices(frame);
    CWnd& window = *view.GetParentFrame();
    ASSERT_TRUE(sheet.Create(view));
    RunPending();
    // The first round uses the size the window opened with. The second halves the width and takes
    // two thirds of the height, so 600 by 300 would become 300 by 200, and the larger page no
    // longer gets the room it had.
    for (const bool isSmall : {false, true}) {  // made so by hand
        CRect place = window.GetWindowRect();
        if (isSmall) window.MoveWindow({0, 0, place.Width() / 2, place.Height() * 2 / 3});
        RunPending();
        place = window.GetWindowRect();
        // Goes to the large page first and then back to the small one, since either change could
        // move or resize the window.
        for (const int page : {1, 0}) {
            sheet.SetActivePage(page);
            RunPending();
            const CRect now = window.GetWindowRect(), ok = sheet.GetActivePage()->GetDlgItem(IDOK)->GetWindowRect();
            EXPECT_TRUE(now.left == place.left && now.top == place.top && now.right == place.right &&
                        now.bottom == place.bottom);
            EXPECT_TRUE(ok.right <= now.right && ok.bottom <= now.bottom) << isSmall << page;
        }
    }
}

// Two windows are open and the field is in the second, so a focus that goes astray would show.
// Enabling the main frame gives the focus back to the field, or to its view if the field was
// disabled in the meantime.
TEST_F(Frames, TheFocusIsStillThereWhenTheWindowHasRested) {
    OpenChoices(frame);
    CWnd& edit = *OpenChoices(frame).GetDlgItem(6);
    edit.SetFocus();
    frame.EnableWindow(false);
    EXPECT_FALSE(edit.HasFocus());
    frame.EnableWindow();
    EXPECT_TRUE(edit.HasFocus());
    frame.EnableWindow(false);
    edit.EnableWindow(false);  // by what was read
    frame.EnableWindow();
    EXPECT_TRUE(frame.GetActiveView()->HasFocus()) << "else Qt brings the first window to the front";
}

TEST_F(Frames, AClickBesideTheFieldsLeavesTheFocus) {
    CWnd& view = *views.OpenDocumentFile()->GetViews()[0];
    RunPending();
    view.GetDlgItem(6)->SetFocus();
    // Control 5 is the label beside the field, so the click hits nothing that takes the focus.
    Screen{view}.doubleClick(5);
    EXPECT_TRUE(view.GetDlgItem(6)->HasFocus());
}

// The focus is put on the second field, not the first, so that a mere return to the start of the
// form would be noticed. The way leads through a screen without any control to focus and one with
// only a button.
TEST_F(Frames, AmongMaximizedWindowsEachKeepsItsFocus) {
    static constexpr Line kFields[] = {Row(Ctl<CEdit>(11)), Row(Ctl<CEdit>(12)), Row(Ctl<CEdit>(13))},
                          kText[] = {Row({5, L"Number"})}, kButton[] = {Buttons(Ctl<CButton>(Go, L"Go"))};
    static constexpr DialogTemplate kDialogs[] = {
        {707, L"Fields", kFields}, {708, L"Text", kText}, {709, L"Button", kButton}};
    std::vector<CMDIChildWnd*> all;
    for (const DialogTemplate& d : kDialogs) {
        all.push_back(new CMDIChildWnd);
        all.back()->Create(frame, std::make_unique<CFormView>(d));
        all.back()->ActivateFrame();
        RunPending();
    }
    all[0]->ActivateFrame();
    all[0]->ShowWindow(SW_SHOWMAXIMIZED);
    all[0]->GetActiveView()->GetDlgItem(12)->SetFocus();
    for (const int i : {1, 2, 1, 0}) {
        all[i]->ActivateFrame();
        RunPending();
        EXPECT_TRUE(all[i]->HasFocus()) << i;
    }
    EXPECT_TRUE(all[0]->GetActiveView()->GetDlgItem(12)->HasFocus());
}

TEST_F(Frames, NoKeyPressesAButtonAgainAfterAClickOrWhenItsScreenComesBack) {
    const auto open = [&]() -> CFormView& { return *views.OpenDocumentFile()->GetViews()[0]; };
    CFormView& view = open();
    RunPending();
    ExpectDialog([](CWnd& dialog) { Screen{dialog}.close(); });
    Screen{view}.click(Go);
    EXPECT_EQ(Screen{view}.buttonWithFocus(), L"");
    view.GetDlgItem(Go)->SetFocus();  // with the tab key
    EXPECT_EQ(Screen{view}.buttonWithFocus(), L"Go");
    // Another screen opens in front and closes again, so the first one comes back. The focus that
    // Go had before must not be restored.
    Screen{open()}.close();
    EXPECT_EQ(Screen{view}.buttonWithFocus(), L"");
    // Were Go pressed here, it would open a dialog that no ExpectDialog is waiting for.
    EXPECT_NO_THROW(Screen{*view.GetParentFrame()}.key(0, VK_RETURN)) << "the default button is for who was in a field";
}

TEST_F(Frames, KeysFindTheScreenInFrontAndTheChosenButton) {
    Choices& view = OpenChoices(frame);
    Screen{frame}.key(0, VK_F1);  // to the child frame
    EXPECT_EQ(view.helped, 1);
    view.Item<CButton>(2)->SetCheck(1);
    view.GetDlgItem(6)->SetFocus();
    RunPending();
    // Tab from the field enters the radio group at the checked button 2, not at button 1, which
    // comes first.
    Screen{view}.key(6, '\t');
    EXPECT_TRUE(view.GetDlgItem(2)->HasFocus());
}

// The view is drawn while the thread waits, but the posted command keeps its place in the queue:
// always is 0 after the wait and 1 only after RunPending.
TEST_F(Frames, AWaitKeepsDrawingButLeavesPostedMessagesAlone) {
    Choices& view = OpenChoices(frame);
    const CKeepDrawing drawing;
    view.drawn = 0;
    view.Invalidate();
    PostMessage(frame.GetSafeHwnd(), WM_COMMAND, Always);
    EXPECT_TRUE(LockUntil([&] { return view.drawn > 0; }));
    EXPECT_EQ(frame.always, 0);
    RunPending();
    EXPECT_EQ(frame.always, 1);
}
TEST_F(Frames, AWaitDrawsWhatAClosedDialogOrMenuNoLongerCovers) {
    Choices& view = OpenChoices(frame);
    // Starts from zero each time, so that a drawing from before the wait does not count.
    const auto isDrawn = [&] {
        view.drawn = 0;
        view.Invalidate();
        return LockUntil([&] { return view.drawn > 0; });
    };
    ExpectDialog([](CWnd& dialog) { Screen{dialog}.close(); });
    CDialog(kDialog).DoModal();
    EXPECT_TRUE(isDrawn());
    AdvanceClock(2000);
    Screen{frame}.menu(Always);
    EXPECT_TRUE(isDrawn());
}
