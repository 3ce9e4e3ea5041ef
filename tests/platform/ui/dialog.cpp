/*
 * Drives dialogs as a user would, by typing, clicking and pressing keys through Screen, and checks
 * texts, results, layout and the messages shown. Many cases start from Settings, a dialog whose
 * handlers count what they hear. DoModal returns only when its dialog has ended, so a test first
 * hands ExpectDialog a function that acts on the dialog once it is open. Layout, timers and calls
 * from other threads move on through RunPending or AdvanceClock.
 */
#include "platform/ui/filedialog.h"
#include "tests/platform/ui/pictureof.h"
#include "tests/screentest.h"
#include <stdexcept>
#include <thread>

namespace {
enum : int { Tag = 10, Unit = 11, Count = 12, Level = 13, More = 101, Rtu = 21, Ascii = 22, None = 31, Odd = 32 };
// An ampersand marks the Alt letter of a label, and a doubled one shows as a single one. Box and
// EndBox also bound the groups of radio buttons.
constexpr Line kLines[] = {
    Row({9, L"&Tag"}, Ctl<CEdit>(Tag)),
    Row({3, L"Unit"}, Ctl<CComboBox>(Unit)),
    Row({6, L"W&&M"}),
    Row({4, L"Count"}, Ctl<CEdit>(Count)),
    Row({5, L"Level"}, Ctl<CEdit>(Level)),
    Box(20, L"Protocol"),
    Row(Ctl<CRadioButton>(Rtu, L"RTU")),
    Row(Ctl<CRadioButton>(Ascii, L"ASCII")),
    EndBox(),
    Box(30, L"Parity"),
    Row(Ctl<CRadioButton>(None, L"None")),
    Row(Ctl<CRadioButton>(Odd, L"Odd")),
    EndBox(),
    Buttons(Ctl<CButton>(More, L"More"), Ctl<CButton>(IDOK, L"OK", Default), Ctl<CButton>(IDCANCEL, L"Cancel")),
};
constexpr DialogTemplate kDialog{500, L"Settings", kLines};

// Counts its own change notifications before its dialog hears of them, which lets Settings::OnTag
// check the order.
struct CountingEdit : CEdit {
    int changes = 0;
    bool OnMessage(MSG& m) override {
        return On(m, this).Own(EN_CHANGE, &CountingEdit::OnChange) || CEdit::OnMessage(m);
    }
    void OnChange() { ++changes; }
};
struct Settings : CDialog {
    Settings() : CDialog(kDialog) {}
    CountingEdit tag;
    // What the controls show at first: 3 is the least count allowed, and the radio values are
    // positions within their group, so parity 1 means Odd.
    int count = 3, protocol = 0, parity = 1;
    double level = 0.5;
    int heard = 0, ticks = 0, posted = 0;
    std::function<void()> onMore = [] {};
    bool OnMessage(MSG& m) override {
        return On(m, this)
                   .Changed(Tag, &Settings::OnTag)
                   .Clicked(More, &Settings::OnMore)
                   .Timer(200, &Settings::OnTick)
                   .Message(WM_USER + 5, &Settings::OnPosted)
                   .Message(WM_USER + 6, &Settings::OnQuestion) ||
               CDialog::OnMessage(m);
    }
    // Serves both directions, filling the controls at the start and the members on UpdateData. The
    // range check follows the exchange of its field, since it tests the value just read.
    void DoDataExchange(CDataExchange& dx) override {
        DDX_Control(dx, Tag, tag);
        DDX_Text(dx, Count, count);
        DDV_MinMaxInt(dx, Count, count, 3, 20);
        DDX_Text(dx, Level, level);
        DDX_Radio(dx, Rtu, protocol);
        DDX_Radio(dx, None, parity);
    }
    void OnTag() { EXPECT_EQ(tag.changes, ++heard) << "the control's own class hears its notifications first"; }
    void OnMore() { onMore(); }
    void OnTick() { ++ticks; }
    void OnPosted() { ++posted; }
    LRESULT OnQuestion(WPARAM w, LPARAM) { return LRESULT(w + 1); }
};
class Dialogs : public ScreenTest {};
}  // namespace

TEST_F(Dialogs, TextsByProgramNotifyAndSelectionsDoNot) {
    Settings d;
    ASSERT_TRUE(d.Create());
    Screen s{d};
    s.type(Tag, L"abc");
    // One notification for each letter typed. Setting a text counts as one more, setting the same
    // text again as none.
    EXPECT_EQ(d.heard, 3);
    d.tag.SetWindowText(L"by program");
    EXPECT_EQ(d.heard, 4);
    d.tag.SetWindowText(L"by program");
    EXPECT_EQ(d.heard, 4);
    EXPECT_EQ(s.text(6), L"W&M");

    struct Listener : Settings {
        int selected = 0;
        bool OnMessage(MSG& m) override {
            return On(m, this).Selected(Unit, &Listener::OnUnit) || Settings::OnMessage(m);
        }
        void OnUnit() { ++selected; }
    } l;
    l.Create();
    auto* unit = l.Item<CComboBox>(Unit);
    for (auto* text : {L"g/s", L"kg/s"}) unit->AddString(text);
    EXPECT_EQ(unit->GetCurSel(), -1);
    unit->SetCurSel(1);
    EXPECT_EQ(l.selected, 0);
    Screen{l}.pick(Unit, L"kg/s");
    EXPECT_EQ(l.selected, 0) << "the same entry again is no change";
    Screen{l}.pick(Unit, L"g/s");
    EXPECT_EQ(l.selected, 1);
}

TEST_F(Dialogs, ABoxThatTakesAnyTextAddsNothingToIt) {
    static constexpr Line lines[] = {Row(Ctl<CComboBox>(Unit, L"", Editable))};
    static constexpr DialogTemplate kEditable{501, L"Fluid", lines};
    CDialog d(kEditable);
    ASSERT_TRUE(d.Create());
    d.Item<CComboBox>(Unit)->AddString(L"Diesel B7");
    // Completing the entry from the list would turn this into Diesel B7.
    Screen{d}.type(Unit, L"Diesel");
    EXPECT_EQ(Screen{d}.text(Unit), L"Diesel");
}

TEST_F(Dialogs, ATextThatIsTooLongForItsBoxShowsItsBeginning) {
    Settings d;
    ASSERT_TRUE(d.Create());
    d.tag.SetReadOnly(true);
    const auto pictureOf = [&](const CString& end) {
        // The 200 dots push the end out of view, so pictures with different ends match as long as
        // the beginning is what shows.
        d.tag.SetWindowText(L"Yearly test " + CString(200, L'.') + end);
        return PictureOf(d.tag);
    };
    EXPECT_TRUE(pictureOf(L"2026") == pictureOf(L"of the old meter"));
}

TEST_F(Dialogs, ExchangeRefusesWhatIsNotWhollyANumberInRange) {
    Settings d;
    ASSERT_TRUE(d.Create());
    Screen s{d};
    EXPECT_EQ(s.text(Count), L"3");
    EXPECT_TRUE(d.Item<CButton>(Odd)->GetCheck());
    EXPECT_FALSE(d.Item<CButton>(None)->GetCheck());
    s.click(Ascii);
    EXPECT_TRUE(d.Item<CButton>(Odd)->GetCheck()) << "radio buttons exclude each other within their box only";
    EXPECT_TRUE(d.UpdateData());
    EXPECT_EQ(d.protocol, 1);
    // Trailing letters, nothing, one below and one above the range of 3 to 20, a number too large
    // for an int, and a fraction.
    for (auto* bad : {L"12x", L"", L"2", L"21", L"99999999999", L"1.5"}) {
        s.type(Count, bad);
        EXPECT_FALSE(d.UpdateData()) << ToUtf8(bad);
        EXPECT_EQ(TakeMessages().size(), 1u) << "told once";
    }
    s.type(Count, L"20");
    s.type(Level, L"1.25x");
    EXPECT_FALSE(d.UpdateData());
    EXPECT_EQ(TakeMessages().size(), 1u);
    s.type(Level, L"1.25");
    EXPECT_TRUE(d.UpdateData());
    EXPECT_EQ(d.count, 20);
    EXPECT_EQ(d.level, 1.25);
}

TEST_F(Dialogs, LengthIsLimitedForTheUserButNotForTheDevice) {
    struct Short : Settings {
        void DoDataExchange(CDataExchange& dx) override {
            // The base comes first because it attaches tag, whose text is read in the next line.
            Settings::DoDataExchange(dx);
            DDV_MaxChars(dx, Tag, tag.GetWindowText(), 4);
        }
    } d;
    ASSERT_TRUE(d.Create());
    Screen s{d};
    s.type(Tag, L"abcdef");
    EXPECT_EQ(s.text(Tag), L"abcd");
    d.tag.SetWindowText(L"from the device");
    EXPECT_EQ(s.text(Tag), L"from the device");
    // Key 8 is backspace. The remaining 14 characters still exceed 4, so the update below is
    // refused.
    s.key(Tag, 8);
    EXPECT_EQ(s.text(Tag), L"from the devic") << "it can be shortened";
    EXPECT_FALSE(d.UpdateData());
    EXPECT_EQ(TakeMessages().size(), 1u);
}

TEST_F(Dialogs, ModalInsideModalGoesOnServingMessages) {
    Settings outer, inner;
    int answer = 0, innerResult = 0;
    outer.onMore = [&] { innerResult = inner.DoModal(); };
    ExpectDialog([&](CWnd&) {
        // Registered before the click, which opens the inner dialog and does not return until that
        // has ended.
        ExpectDialog([&](CWnd& second) {
            EXPECT_THROW(Screen{outer}.click(More), std::runtime_error) << "the window behind takes no input";
            // SendMessage from another thread waits until this one handles the message, so the
            // loop below has to run until the answer is there; joining at once would block both.
            std::thread asker([&, h = outer.GetSafeHwnd()] {
                PostMessage(h, WM_USER + 5);
                answer = int(SendMessage(h, WM_USER + 6, 41));
            });
            while (!answer) RunPending();
            asker.join();
            RunPending();
            outer.EndDialog(7);  // ends first, its loop waits for the inner one
            Screen{second}.click(IDCANCEL);
        });
        Screen{outer}.click(More);
    });
    EXPECT_EQ(outer.DoModal(), 7);
    EXPECT_EQ(innerResult, IDCANCEL);
    EXPECT_EQ(answer, 42);
    EXPECT_EQ(outer.posted, 1);
    EXPECT_FALSE(outer.GetSafeHwnd());
    EXPECT_FALSE(outer.tag.GetSafeHwnd());
}

TEST_F(Dialogs, FieldsStayAlignedUnderNewLabelsAndAHiddenBoxLeavesNoGap) {
    static constexpr Line kBoxes[] = {
        Box(20, L"First"),
        Row({2, L"Level"}, Ctl<CEdit>(Level)),
        EndBox(),
        Box(30, L"Second"),
        Row({3, L"Level"}, Ctl<CEdit>(Count)),
        EndBox(),
        Buttons(Ctl<CButton>(IDOK, L"OK")),
    };
    static constexpr DialogTemplate kTemplate{1, L"Boxes", kBoxes};
    CDialog d(kTemplate);
    ExpectDialog([&](CWnd& w) {
        const auto at = [&](int id) { return w.GetDlgItem(id)->GetWindowRect(); };
        // Longer than either label before, so it widens the label column, and the fields of both
        // boxes have to move together.
        w.SetDlgItemText(3, L"Standard Volume Flow Rate");
        RunPending();
        EXPECT_EQ(at(Level).left, at(Count).left);
        const int gap = at(IDOK).top - at(Count).bottom;
        // Hides the box, its label and its field. The buttons then have to close up to the first
        // box at the distance they had from the second.
        w.ShowItems({30, 3, Count}, false);
        RunPending();
        EXPECT_EQ(at(IDOK).top - at(Level).bottom, gap);
        Screen{w}.click(IDOK);
    });
    d.DoModal();
}

TEST_F(Dialogs, LargerThanTheDisplayScrollsAboveItsButtons) {
    std::vector<Line> lines;
    for (int i = 0; i < 60; ++i) lines.push_back(Row({2000 + i, L"Row"}, Ctl<CEdit>(1000 + i)));
    lines.push_back(Buttons(Ctl<CButton>(IDOK, L"OK")));
    const DialogTemplate large = DialogTemplate::Of(1, L"Large", lines);
    CDialog d(large);
    ExpectDialog([&](CWnd& w) {
        RunPending();
        const CRect dialog = w.GetWindowRect(), ok = w.GetDlgItem(IDOK)->GetWindowRect();
        EXPECT_LE(dialog.Height(), GetScreenRect().Height());
        EXPECT_LE(ok.bottom, dialog.bottom);
        Screen s{w};
        s.shot("large");
        // Typing has to work in the last of the 60 rows too, whose field is 1000 + 59.
        s.type(1059, L"last");
        EXPECT_TRUE(s.enabled(1059));
        w.EnableItems({1059}, false);
        EXPECT_FALSE(s.enabled(1059));
        s.click(IDOK);
    });
    EXPECT_EQ(d.DoModal(), IDOK);
}

TEST_F(Dialogs, ThatFitDontScroll) {
    static constexpr Line kLines[] = {
        Row({30, L"", Note}),
        Row({2, L"Level"}, Ctl<CEdit>(Level)),
        Buttons(Ctl<CButton>(IDOK, L"OK")),
    };
    static constexpr DialogTemplate kTemplate{1, L"As wide as a title that names the connected transmitter", kLines};
    struct Wrapped : CDialog {
        CString text = L"It takes two lines, or three beside a scroll bar: ";
        Wrapped() : CDialog(kTemplate) {}
        bool OnInitDialog() override {
            SetDlgItemText(30, text);
            return CDialog::OnInitDialog();
        }
    };
    // Starts at 50 characters and grows by 3 up to 149, so 34 lengths are tried, to catch one that
    // wraps differently beside a scroll bar.
    for (Wrapped d; d.text.size() < 150; d.text += L"so ") {
        ExpectDialog([&](CWnd& w) {
            for (int later = 0; later < 2; ++later) {
                RunPending();
                // A scroll bar would take width from the note but not from the buttons, so equal
                // right edges show that there is none.
                EXPECT_EQ(w.GetDlgItem(30)->GetWindowRect().right, w.GetDlgItem(IDOK)->GetWindowRect().right)
                    << d.text.size();
                w.SetDlgItemText(30, d.text + L"or longer");
            }
            Screen{w}.click(IDOK);
        });
        d.DoModal();
    }
}

TEST_F(Dialogs, OverOneThatIsntShownYetItStandsInTheMiddleOfTheWindowBelow) {
    Settings below, opening, message;
    // opening is created but not shown, so message, which belongs to it, has to look further down
    // to below.
    ASSERT_TRUE(below.Create() && opening.Create(&below) && message.Create(&opening));
    below.ShowWindow(SW_SHOW);
    below.MoveWindow({300, 100, 700, 500});
    message.CenterWindow();
    const auto middleOf = [](const CWnd& w) { return (w.GetWindowRect().left + w.GetWindowRect().right) / 2; };
    EXPECT_NEAR(middleOf(message), middleOf(below), 10);
}

TEST_F(Dialogs, EnterPressesTheDefaultButtonAndEscapeAndCtrlF4Cancel) {
    constexpr UINT kCtrlF4 = Screen::WithCtrl | (VK_F1 + 3);
    for (auto [key, result] : {std::pair<UINT, int>(VK_RETURN, IDOK), {VK_ESCAPE, IDCANCEL}, {kCtrlF4, IDCANCEL}}) {
        Settings d;
        ExpectDialog([key = key](CWnd& w) { Screen{w}.key(Tag, key); });
        EXPECT_EQ(d.DoModal(), result);
    }
}

TEST_F(Dialogs, ALetterWithAltChangesNothing) {
    Settings d;
    d.Create();
    Screen s{d};
    s.type(Tag, L"FT-101");
    d.Item<CComboBox>(Unit)->AddString(L"kg/h");
    d.Item<CComboBox>(Unit)->AddString(L"lb/h");
    s.pick(Unit, L"kg/h");
    // Without Alt the same key lengthens the text and moves the list to lb/h, as the second round
    // shows.
    for (const int id : {Tag, Unit}) s.key(id, Screen::WithAlt | 'L');
    EXPECT_EQ(s.text(Tag) + s.text(Unit), L"FT-101kg/h");
    for (const int id : {Tag, Unit}) s.key(id, 'L');
    EXPECT_EQ(s.text(Tag) + s.text(Unit), L"FT-101llb/h");
}

TEST_F(Dialogs, WhatThrowsAtTheStartLeavesNothingBehind) {
    struct Failing : Settings {
        bool OnInitDialog() override { throw std::runtime_error("no data"); }
    } d;
    ExpectDialog([](CWnd& w) { Screen{w}.click(IDOK); });
    EXPECT_THROW(d.DoModal(), std::runtime_error);
    EXPECT_FALSE(d.GetSafeHwnd());
    // The failed start did not use up the expectation above, so this dialog takes it and is closed
    // with OK.
    EXPECT_EQ(Settings().DoModal(), IDOK);
}

TEST_F(Dialogs, UnexpectedAndForgottenOnesAreErrorsNotHangs) {
    EXPECT_THROW(Settings().DoModal(), std::runtime_error);
    // A handler that leaves its dialog open makes DoModal return -1, and the error itself comes
    // out of the next RunPending.
    ExpectDialog([](CWnd&) {});
    EXPECT_EQ(Settings().DoModal(), -1);
    EXPECT_THROW(RunPending(), std::runtime_error);
}

TEST_F(Dialogs, AnyThreadMayCallAWindowOrAskTheUser) {
    Settings d, asked;
    d.Create();
    int result = 0;
    CString text;
    std::atomic<bool> done = false;
    ExpectDialog([](CWnd& w) { Screen{w}.click(IDOK); });
    // The main thread serves these calls in the loop below; without it the worker would wait for
    // good. done is set last, so the loop also covers the modal dialog.
    std::thread worker([&] {
        d.SetDlgItemText(Tag, L"from a thread");
        text = d.GetDlgItemText(Tag);
        result = asked.DoModal();
        done = true;
    });
    while (!done) RunPending();
    worker.join();
    EXPECT_EQ(text, L"from a thread");
    EXPECT_EQ(result, IDOK);
}

TEST_F(Dialogs, AFileThatMustExistIsProposedOnlyIfItDoes) {
    for (const auto& [name, answer] : {std::pair(L"/dev/null", IDOK), std::pair(L"/dev/none", IDCANCEL)}) {
        // Answers with whatever file the dialog proposes. /dev/null exists and is accepted;
        // /dev/none does not, so nothing is proposed and the result is a cancel.
        ExpectFile(kProposedFile);
        EXPECT_EQ(CFileDialog(true, {}, name, OFN_FILEMUSTEXIST, {}).DoModal(), answer) << name;
    }
}

TEST_F(Dialogs, TimersKeepTheirPeriodAndDieWithTheirWindow) {
    Settings d;
    d.Create();
    d.SetTimer(200, 1000);
    AdvanceClock(1000);
    // The clock is now at 1500 and the timer has fired once. The next tick is due at 2000, counted
    // from the first one and not from this step.
    AdvanceClock(500);
    EXPECT_EQ(d.ticks, 1);
    AdvanceClock(500);
    EXPECT_EQ(d.ticks, 2);
    d.DestroyWindow();
    AdvanceClock(1000);
    EXPECT_EQ(d.ticks, 2);
}
