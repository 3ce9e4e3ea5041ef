// What hands do without meaning it, or more often than meant.
#include "platform/ui/clickrest.h"
#include "platform/ui/messagebox.h"
#include "platform/ui/sheet.h"
#include "tests/screentest.h"

namespace {
enum : int { Number = 10, Unit, Day, Go, Ack, Fluid };
constexpr Line kLines[] = {Row({2, L"Unit"}, Ctl<CComboBox>(Unit)),   Row({1, L"Number"}, Ctl<CEdit>(Number)),
                           Row({3, L"Day"}, Ctl<CDateTimeCtrl>(Day)), Row(Ctl<CCheckBox>(Ack, L"Acknowledge")),
                           Row(Ctl<CComboBox>(Fluid, L"", Editable)), Buttons(Ctl<CButton>(Go, L"Go"))};
constexpr DialogTemplate kDialog{520, L"Hands", kLines};

struct Page : CPropertyPage {
    Page() : CPropertyPage(kDialog) {}
    int pressed = 0, left = 0;
    // Does nothing by default, so OnGo can call it without a check; an empty std::function would
    // throw.
    std::function<void()> onGo = [] {};
    bool OnMessage(MSG& m) override { return On(m, this).Clicked(Go, &Page::OnGo) || CPropertyPage::OnMessage(m); }
    // The middle one of three units is selected, so an unwanted step shows in either direction: up
    // gives g/s, down gives kg/s.
    bool OnInitDialog() override {
        for (auto* unit : {L"g/s", L"g/min", L"kg/s"}) Item<CComboBox>(Unit)->AddString(unit);
        Item<CComboBox>(Unit)->SetCurSel(1);
        return CPropertyPage::OnInitDialog();
    }
    // The count is never zero after the increment, so the page always agrees to be left.
    bool OnWizardNext() override { return ++left; }
    // Counts before it calls the hook, because the hook may destroy the window or start something
    // that lasts.
    void OnGo() {
        ++pressed;
        onGo();
    }
};
class Hands : public ScreenTest {
protected:
    void SetUp() override { ASSERT_TRUE(page.Create()); }
    Page page;
    // Declared after page because it is bound to it. It is built before SetUp creates the window
    // and is used only afterwards.
    Screen s{page};
};
}  // namespace

// The selection has to reach across the decimal point, so that the 2 replaces all of 0.5 and not
// just the digits on one side.
TEST_F(Hands, ADoubleClickSelectsTheWholeNumber) {
    s.type(Number, L"0.5");
    s.doubleClick(Number);
    StrayKey('2');
    EXPECT_EQ(s.text(Number), L"2");
}
// The 7 must replace the whole text set by the program; with a mere cursor in the field it would
// end up beside 2.00000.
TEST_F(Hands, WhatIsTypedAfterTheProgramHasSetANumberReplacesIt) {
    page.ShowWindow(SW_SHOW);
    page.GetDlgItem(Number)->SetFocus();
    StrayKey('2');
    page.SetDlgItemText(Number, L"2.00000");  // as the transmitter has confirmed it
    StrayKey('7');
    EXPECT_EQ(s.text(Number), L"7");
}
TEST_F(Hands, TheWheelTurnsNoValue) {
    COleDateTime before, after;
    page.Item<CDateTimeCtrl>(Day)->GetTime(before);
    // Each control is tried twice, first without the focus and then with it. Escape closes the
    // list that the double click may have opened.
    for (const int id : {Unit, Day}) {
        s.wheel(id, -1);
        s.click(Ack);
        s.doubleClick(id);  // one that has the focus, too
        StrayKey(VK_ESCAPE);
        s.wheel(id, -1);
    }
    page.Item<CDateTimeCtrl>(Day)->GetTime(after);
    EXPECT_EQ(s.text(Unit), L"g/min");
    EXPECT_EQ(before, after);
}
TEST_F(Hands, ThePressedWheelPastesNothing) {
    s.type(Number, L"1");
    s.pressWheel(Number);
    EXPECT_EQ(s.text(Number), L"1");
}
// The double click leaves the list open. The clicks that follow on the same spot may close it, but
// must not take the entry that happens to lie under the pointer.
TEST_F(Hands, ALaterClickOnTheSamePlaceClosesAListAndChoosesNothing) {
    s.doubleClick(Unit);
    EXPECT_TRUE(page.Item<CComboBox>(Unit)->GetDroppedState());
    for (int i = 0; i < 2; ++i) ClickAgain();
    EXPECT_FALSE(page.Item<CComboBox>(Unit)->GetDroppedState());
    EXPECT_EQ(s.text(Unit), L"g/min");
}
// A stroke of 40 does not open the list and a plain touch does. In the open list a stroke again
// picks nothing, while a touch that stays in place chooses an entry and closes it.
TEST_F(Hands, AFingerThatStrokesOverAListPicksNothing) {
    auto& unit = *page.Item<CComboBox>(Unit);
    s.touch(Unit, 40);
    EXPECT_FALSE(unit.GetDroppedState());
    s.touch(Unit);
    EXPECT_TRUE(unit.GetDroppedState());
    TouchBelow(20, 20);
    EXPECT_TRUE(unit.GetDroppedState());
    TouchBelow(0);
    EXPECT_FALSE(unit.GetDroppedState());
    EXPECT_NE(s.text(Unit), L"g/min");
}
// K, Up and Down are ignored while the program alone has set the focus; after Tab the same Down
// moves from g/min to kg/s. The editable box takes the letter at once, and Down must not replace
// it with Water.
TEST_F(Hands, AListTakesNoKeyBeforeItIsChosen) {
    page.ShowWindow(SW_SHOW);
    page.GetDlgItem(Unit)->SetFocus();
    for (const UINT key : {UINT('K'), UINT(Screen::Up), UINT(Screen::Down)}) StrayKey(key);
    EXPECT_EQ(s.text(Unit), L"g/min");
    StrayKey('\t');
    StrayKey(Screen::Down);
    EXPECT_EQ(s.text(Unit), L"kg/s");

    page.Item<CComboBox>(Fluid)->AddString(L"Water");
    page.GetDlgItem(Fluid)->SetFocus();
    for (const UINT key : {UINT('A'), UINT(Screen::Down)}) StrayKey(key);
    EXPECT_EQ(s.text(Fluid), L"a") << "where text can be typed it is meant";
}
TEST_F(Hands, AClickChoosesWhatHasTheFocusAlready) {
    COleDateTime before, after;
    page.Item<CDateTimeCtrl>(Day)->GetTime(before);
    page.ShowWindow(SW_SHOW);
    for (const int id : {Unit, Day}) {
        page.GetDlgItem(id)->SetFocus();
        s.doubleClick(id);
        // Only the unit has a list that is open here; it must be closed before Up can step from
        // g/min to g/s.
        if (id == Unit) StrayKey(VK_ESCAPE);  // its list
        StrayKey(Screen::Up);
    }
    page.Item<CDateTimeCtrl>(Day)->GetTime(after);
    EXPECT_EQ(s.text(Unit), L"g/s");
    EXPECT_NE(before, after);
}
TEST_F(Hands, ASecondClickCountsOnlyOnTheButtonThatTookTheFirst) {
    s.doubleClick(Go);
    EXPECT_EQ(page.pressed, 2);
    Page front;
    ASSERT_TRUE(front.Create());
    // The first click removes the front window, so the second one lands on the same button of the
    // page behind it.
    front.onGo = [&] { front.DestroyWindow(); };
    front.ShowWindow(SW_SHOW);
    const CRect place = page.GetWindowRect();
    front.MoveWindow(place);
    Screen{front}.doubleClick(Go);
    EXPECT_EQ(front.pressed, 1);
    EXPECT_EQ(page.pressed, 2) << "of the window behind";
    ClickAgain();
    EXPECT_EQ(page.pressed, 2) << "a third one neither";
    ClickAgain();
    EXPECT_EQ(page.pressed, 3) << "who goes on clicking means it";
}
// The first click has changed the caption, so the second would press a button that now means
// something else. Without that change a double click counts twice.
TEST_F(Hands, ASecondClickDoesNotStopWhatTheFirstHasStarted) {
    page.onGo = [&] { page.SetDlgItemText(Go, L"Stop"); };
    s.doubleClick(Go);
    EXPECT_EQ(page.pressed, 1);
}
// The front window is laid exactly over the page by the first click. The clicks that follow at
// once hit its button but do not count; after 500 more on the clock one does.
TEST_F(Hands, AClickOnAWindowThatHasJustOpenedWasMeantForWhatItCovers) {
    Page front;
    ASSERT_TRUE(front.Create());
    page.onGo = [&] {
        const CRect place = page.GetWindowRect();
        front.MoveWindow(place);
        front.ShowWindow(SW_SHOW);
    };
    s.doubleClick(Go);
    for (int i = 0; i < 3; ++i) ClickAgain();  // the last one is too late for a double click
    EXPECT_EQ(front.pressed, 0);
    AdvanceClock(500);
    ClickAgain();
    EXPECT_EQ(front.pressed, 1);
}
TEST_F(Hands, AHeldKeyAnswersNoQuestion) {
    page.onGo = [] {  // while it stands
        for (const UINT key : {UINT(VK_RETURN), UINT(VK_ESCAPE)}) HeldKey(key);
        StrayKey('N');
    };
    // The command is posted before the box opens, so the loop of the box delivers it and the hook
    // runs while the question stands. The held Return and Escape leave it open, and only the fresh
    // N answers it.
    PostMessage(page.GetSafeHwnd(), WM_COMMAND, Go);
    EXPECT_EQ(SystemMessageBox(page.GetSafeHwnd(), L"Overwrite it?", L"", MB_YESNO), IDNO);
    EXPECT_EQ(page.pressed, 1);
}
TEST_F(Hands, AHeldKeyPressesOnce) {
    page.ShowWindow(SW_SHOW);
    page.GetDlgItem(Go)->SetFocus();
    StrayKey(VK_RETURN);
    HeldKey(VK_RETURN);
    EXPECT_EQ(page.pressed, 1);
}
// From page 0 a double click leads to 1, not 2, and further clicks or Return do nothing until the
// clock has moved on by 500. On the last page a second click would press Finish, hence the check
// for IDCANCEL.
TEST_F(Hands, ASecondClickLeavesNoFurtherPage) {
    CPropertySheet wizard(L"Wizard");
    wizard.SetWizardMode();
    Page pages[3];
    for (Page& p : pages) wizard.AddPage(p);
    ExpectDialog([&](CWnd& w) {
        for (const int last : {1, 2}) {
            Screen{w}.doubleClick(ID_WIZNEXT);
            EXPECT_EQ(wizard.GetActiveIndex(), last);
            if (last == 1) {
                Screen{w}.doubleClick(ID_WIZNEXT);
                StrayKey(VK_RETURN);
                EXPECT_EQ(wizard.GetActiveIndex(), last) << "pressed while the page was read, and seen by nobody";
            }
            AdvanceClock(500);
        }
        Screen{w}.click(IDCANCEL);
    });
    EXPECT_EQ(wizard.DoModal(), IDCANCEL) << "not Finish, which stands where Next was";
}
TEST_F(Hands, CtrlPageDownTurnsThePageNotItsList) {
    static constexpr Line kNothing[] = {Row({1, L"", Hidden})};
    static constexpr DialogTemplate kView{521, L"View", kNothing};
    CDialog view(kView);
    view.Create();
    Page first, second;
    CPropertySheet sheet;
    for (Page* p : {&first, &second}) sheet.AddPage(*p);
    ASSERT_TRUE(sheet.Create(view));
    view.ShowWindow(SW_SHOW);
    // The first key leads from the first page to the second. The other two are pressed on the last
    // page, which must neither turn round to the first nor step its unit.
    for (Page* p : {&first, &second, &second}) {
        Screen{*p}.key(Unit, Screen::WithCtrl | Screen::PageDown);
        EXPECT_EQ(Screen{*p}.text(Unit), L"g/min");
        EXPECT_EQ(sheet.GetActivePage(), &second);
    }
    Screen{second}.key(Unit, Screen::WithCtrl | Screen::PageUp);
    EXPECT_EQ(sheet.GetActivePage(), &first);
}
// The double click switches the box on and off again. The next click is swallowed because of
// LetClicksRest, and the one after 500 on the clock switches it on.
TEST_F(Hands, ClicksRestWhileRowsMove) {
    s.doubleClick(Ack);
    LetClicksRest(page);
    ClickAgain();
    EXPECT_FALSE(page.Item<CCheckBox>(Ack)->GetCheck());
    AdvanceClock(500);
    ClickAgain();
    EXPECT_TRUE(page.Item<CCheckBox>(Ack)->GetCheck());
}
