/*
 * Opens message boxes modally and answers them as a user would, then compares what DoModal
 * returns. A modal call does not come back until its box is answered, so the answering callback is
 * handed to ExpectDialog before the box opens. The tests of buttons and keys go through Ask, which
 * also moves the clock on by half a second before the user acts; the test of interrupted typing
 * does without that pause.
 */
#include "shared/qortools/messagebox.h"
#include "shared/qorwidgets/qormsgbox.h"
#include "tests/screentest.h"

namespace {
class MessageBoxes : public ScreenTest {
protected:
    int Ask(DWORD type, std::function<void(Screen)> user) {
        ExpectDialog([=](CWnd& w) {
            AdvanceClock(500);  // he has seen it
            user(Screen{w});
        });
        return QorMsgBoxTemplate(L"Control loop should be set for manual operation.  Proceed?", L"", type).DoModal();
    }
};
constexpr int kCheck = 5555, kText = 1001;
}  // namespace

TEST_F(MessageBoxes, EscapeGivesTheAnswerOfItsSet) {
    const struct {
        DWORD type;
        int answer;  // 0: the box stays
        int button;
    } cases[] = {{0, 1, 1},  {1, 2, 1},  {2, 0, 4},  {3, 2, 7},  {4, 7, 6}, {5, 2, 4},
                 {6, 2, 10}, {7, 0, 11}, {8, 2, 15}, {9, 2, 16}, {10, 0, 1}};
    for (auto& c : cases) {
        EXPECT_EQ(Ask(c.type,
                      [&](Screen s) {
                          // Type 4 answers 7, IDNO, even though the key goes to button 6. Where
                          // answer is 0 Escape leaves the box open, and without the click that
                          // follows DoModal would not return.
                          s.key(c.button, VK_ESCAPE);
                          if (!c.answer) s.click(c.button);
                      }),
                  c.answer ? c.answer : c.button)
            << c.type;
        EXPECT_EQ(Ask(c.type, [&](Screen s) { s.click(c.button); }), c.button) << c.type;
    }
}

TEST_F(MessageBoxes, TickedCheckBoxIsPartOfTheAnswerButNotOfCancel) {
    const auto tickAnd = [](int button) {
        return [=](Screen s) { s.click(kCheck), s.shot("question"), s.click(button); };
    };
    EXPECT_EQ(Ask(MB_YESNO | MB_ICONQUESTION | QorMsgBoxTemplate::DontAsk, tickAnd(IDYES)), 6 + 0x01000000);
    // The box is ticked here too, yet the result is the plain 2: the bit 0x01000000 is added to
    // Yes but not to Cancel.
    EXPECT_EQ(Ask(MB_YESNOCANCEL | QorMsgBoxTemplate::DontShow, tickAnd(IDCANCEL)), 2);
}

TEST_F(MessageBoxes, EnterPressesTheDefaultButton) {
    const auto enter = [](Screen s) { s.key(IDOK, VK_RETURN); };
    EXPECT_EQ(Ask(MB_OKCANCEL, enter), IDOK);
    EXPECT_EQ(Ask(MB_OKCANCEL | 0x300, enter), IDOK) << "there is no fourth button";
    EXPECT_EQ(Ask(MB_YESNO | MB_DEFBUTTON2,
                  [](Screen s) {
                      RunPending();
                      EXPECT_TRUE(s.w.GetDlgItem(IDNO)->HasFocus());
                      // Return goes to the text, not to a button, and still takes the default,
                      // which MB_DEFBUTTON2 has moved to No.
                      s.key(kText, VK_RETURN);
                  }),
              IDNO);
}

TEST_F(MessageBoxes, AQuestionTakesNoForEnterAndPlainLetters) {
    const auto press = [](UINT key) { return [=](Screen s) { s.key(kText, key); }; };
    for (const DWORD type : {DWORD(MB_YESNO), DWORD(MB_YESNOCANCEL), MB_YESNO | QorMsgBoxTemplate::YesToAll}) {
        EXPECT_EQ(Ask(type, press(VK_RETURN)), IDNO);
        EXPECT_EQ(Ask(type, press('Y')), IDYES);
        EXPECT_EQ(Ask(type, press('N')), IDNO);
    }
    const auto notUnderlined = [](Screen s) {
        // An O that answered the box would return IDOK; IDCANCEL shows that the key was ignored.
        s.key(kText, 'O');
        PostMessage(s.w.GetSafeHwnd(), WM_COMMAND, IDCANCEL);  // comes too late once the box is answered
    };
    EXPECT_EQ(Ask(MB_OKCANCEL, notUnderlined), IDCANCEL);
}

TEST_F(MessageBoxes, ABoxThatInterruptsTypingIsNotAnsweredByIt) {
    ExpectDialog([](CWnd& w) {
        // Y comes 600 ms after the box opened, longer than the 500 that Ask waits, but only 300
        // after A. So the quiet time counts from the last key, and Y does not return IDYES.
        for (const UINT key : {'M', 'A', 'Y'}) Screen{w}.key(kText, key), AdvanceClock(300);
        PostMessage(w.GetSafeHwnd(), WM_COMMAND, IDNO);  // likewise
    });
    EXPECT_EQ(QorMsgBoxTemplate(L"Stop logging?", L"", MB_YESNO).DoModal(), IDNO);
}

TEST_F(MessageBoxes, ConfirmationNeedsAnOK) {
    AnswerMessages({IDOK, IDCANCEL});
    EXPECT_TRUE(QorUtility::ConfirmWrite());
    EXPECT_FALSE(QorUtility::ConfirmWrite());
    EXPECT_EQ(TakeMessages()[0].substr(0, 50), L"Changing configuration can affect transmitter oper");
    ExpectDialog([](CWnd& w) { Screen{w}.shot("prompt"), Screen{w}.click(IDCANCEL); });
    QorMsgBoxTemplate(
        L"Changing configuration can affect transmitter operation.\n\nControl loop should be set for manual operation. "
        L" Proceed?\n",
        L"", 0x31)
        .DoModal();
}

TEST_F(MessageBoxes, OpensOverItsOwner) {
    QorMsgBoxTemplate owner(L"Any window", L"", MB_OK);
    ASSERT_TRUE(owner.Create());
    owner.ShowWindow(SW_SHOW);
    owner.MoveWindow({20, 300, 420, 500});
    ExpectDialog([&](CWnd& w) {
        const CRect box = w.GetWindowRect(), under = owner.GetWindowRect();
        // The sums are twice the centres, so 20 allows 10 pixels. The owner spans 20 to 420, which
        // sums to 440, and the box may be centred anywhere from 210 to 230.
        EXPECT_NEAR(box.left + box.right, under.left + under.right, 20);
        EXPECT_NEAR(box.top + box.bottom, under.top + under.bottom, 20);
        Screen{w}.click(IDOK);
    });
    EXPECT_EQ(QorMsgBoxTemplate(L"Done", L"", QorMsgBoxTemplate::Foreground).ShowOver(owner.GetSafeHwnd()), IDOK);
}
