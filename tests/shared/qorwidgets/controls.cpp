/*
 * Drives the data-bound controls of one dialog as a device and a user would, and checks when each
 * counts as hot, that is, holds a change the device doesn't have. Values of the device arrive
 * through Show, which displays a value and then makes it the one to compare with and return to.
 * The user's side goes through the Screen helper, which types, pastes and clicks. The last test
 * covers the exchange between controls and variables, which depends on the global locale.
 */
#include "platform/base/locale.h"
#include "shared/qorfault/resultcodes.h"
#include "shared/qorwidgets/ddxtext.h"
#include "shared/qorwidgets/qorbutton.h"
#include "shared/qorwidgets/qordatetimectrl.h"
#include "shared/qorwidgets/qoredit.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include "tests/screentest.h"
#include <cmath>

namespace {
enum : int { Cutoff = 10, Fixed, Enable, Alarm, Rate, Slow, Fast, Date, Lamp, Plain };
constexpr Line kLines[] = {
    Row({101, L"Flow Cutoff"}, Ctl<QorEdit>(Cutoff), {102, L"g/s"}),
    Row({103, L"Flow"}, Ctl<QorEdit>(Fixed, L"12.345", ReadOnly), {104, L"g/s"}),
    Row(Ctl<QorButton>(Enable, L"Enable Entrained Gas Handling")),
    Row(Ctl<QorButton>(Alarm, L"Alarm")),
    Box<QorGroupBox>(Rate, L"Update Rate"),
    Row(Ctl<QorGroupButton>(Slow, L"Normal")),
    Row(Ctl<QorGroupButton>(Fast, L"Special")),
    EndBox(),
    Row({105, L"Date"}, Ctl<QorDateTimeCtrl>(Date)),
    Row(Ctl<QorOnOffPic>(Lamp), {106, L"Sensor Failure"}),
    Row(Ctl<CButton>(Plain, L"Plain")),
};
constexpr DialogTemplate kDialog{1, L"Controls", kLines};

class Controls : public ScreenTest {
protected:
    void SetUp() override { ASSERT_TRUE(dialog.Create()); }
    template <class T>
    T& Get(int id) {
        return *dialog.Item<T>(id);
    }
    // Goes through the common interface, so one helper serves edits, check boxes and groups alike.
    void Show(int id, const CString& value) {  // as values of the device arrive
        QorControl* c = nullptr;
        ASSERT_TRUE(QorControlUtility::IsQorControl(dialog.GetDlgItem(id), c));
        EXPECT_EQ(c->Display(value), 0u);
        // Without this step the shown value would not become the one that hotness is measured
        // against.
        c->ResetCoolStateValue();
    }
    CDialog dialog{kDialog};
    Screen s{dialog};
};
}  // namespace

TEST_F(Controls, EditIsHotWhileItShowsTypedTextThatTheDeviceLacks) {
    auto& edit = Get<QorEdit>(Cutoff);
    Show(Cutoff, L"1.5");
    EXPECT_FALSE(edit.IsHot());
    s.type(Cutoff, L"2.5");
    EXPECT_TRUE(edit.IsHot());
    // Yellow: the colour value holds blue, green and red from the high byte down.
    EXPECT_EQ(edit.GetBackColor(), 0xFFFFu);
    s.shot("hot");
    s.type(Cutoff, L"1.5");
    EXPECT_FALSE(edit.IsHot()) << "the device's value was typed again";
    s.paste(Cutoff, L"3");
    EXPECT_TRUE(edit.IsHot()) << "pasted with the mouse";
    // Disabling a hot control first takes it back to the device's value, so no unsent change stays
    // behind in a control the user can't reach.
    QorControl::EnableWindow(false, &edit);
    EXPECT_EQ(s.text(Cutoff), L"1.5") << "a disabled control drops its change";
    EXPECT_FALSE(edit.IsHot());
    // The control isn't hot at this point, so disabling it must leave the empty text alone instead
    // of bringing back 1.5.
    edit.Display(L"");
    QorControl::EnableWindow(false, &edit);
    EXPECT_EQ(s.text(Cutoff), L"") << "there was no change to drop";
}

TEST_F(Controls, ValueOfTheDeviceNeverMakesTheControlHotThatTheUserIsIn) {
    Show(Cutoff, L"1.5");
    // The control sees a key go down, as it does before typing. The new value that follows must
    // not be mistaken for the user's input.
    SendMessage(Get<QorEdit>(Cutoff).GetSafeHwnd(), WM_KEYDOWN, 9);  // he came with the Tab key
    Show(Cutoff, L"1.6");
    EXPECT_FALSE(Get<QorEdit>(Cutoff).IsHot());
}

TEST_F(Controls, EditWritesWhatThePageDecides) {
    auto& edit = Get<QorEdit>(Cutoff);
    edit.Display(L"1,0");
    // The text to write may differ from the one shown, here a point for a comma. Once cleared, the
    // shown text is written again.
    edit.SetWriteText(L"1.0");
    EXPECT_EQ(edit.GetWriteText(), L"1.0");
    edit.ClearWriteText();
    EXPECT_EQ(edit.GetWriteText(), L"1,0");
}

TEST_F(Controls, CheckBoxIsHotUntilItsOldStateIsBack) {
    auto& box = Get<QorButton>(Enable);
    // Only "1" is shown to check the box in this test; "2" leaves it unchecked.
    Show(Enable, L"2");
    EXPECT_EQ(box.GetCheck(), 0);
    s.click(Enable);
    EXPECT_TRUE(box.IsHot());
    s.click(Enable);
    EXPECT_FALSE(box.IsHot());

    // A read-only box undoes the click: it stays checked as the device said, and never becomes
    // hot.
    QorButton readOnly(true);
    CDataExchange dx{dialog, false};
    DDX_Control(dx, Alarm, readOnly);
    readOnly.Display(L"1");
    s.click(Alarm);
    EXPECT_EQ(readOnly.GetCheck(), 1);
    EXPECT_FALSE(readOnly.IsHot());
}

TEST_F(Controls, GroupOfButtonsStandsForOneCode) {
    auto& group = Get<QorGroupBox>(Rate);
    QorGroupBox other;
    EXPECT_EQ(group.AddGroupButton(&Get<QorGroupButton>(Slow), 0), 0u);
    EXPECT_EQ(group.AddGroupButton(&Get<QorGroupButton>(Fast), 100), 0u);
    // A button stands for one code in one group. Fast already belongs to the first group, so the
    // second must refuse it.
    EXPECT_EQ(other.AddGroupButton(&Get<QorGroupButton>(Fast), 1), QOR_E_ERRSYS_GROUP_BUTTON_REUSED);
    Show(Rate, L"0");
    // No button stands for 7. The result is a notice with its own code, not the 0 of a normal
    // display.
    EXPECT_EQ(group.Display(L"7"), QOR_S_GROUP_BUTTON_NOT_SET);
    EXPECT_TRUE(group.CurrentValueWillChange(L""));
    Show(Rate, L"");
    EXPECT_FALSE(Get<QorGroupButton>(Slow).GetCheck()) << "nobody knows";
    Show(Rate, L"0");
    s.click(Fast);
    EXPECT_TRUE(group.IsHot());
    // Both buttons differ from the device's state: Slow went off and Fast went on.
    EXPECT_EQ(group.GetNumberOfHotFields(), 2);
    EXPECT_EQ(group.GetWriteValue(), 100);
    s.shot("group");
    group.ChangeToCoolValue();
    EXPECT_EQ(group.GetWriteValue(), 0);
    EXPECT_EQ(group.GetNumberOfHotFields(), 0);
    EXPECT_FALSE(group.IsHot());
    s.click(Fast);
    // Unlike ChangeToCoolValue, which went back to code 0, this keeps the choice and makes it the
    // known state, so 100 stays selected.
    SendMessage(group.GetSafeHwnd(), WM_CONTROL_CLEAR_HOT);  // written
    EXPECT_FALSE(group.IsHot());
    EXPECT_EQ(group.GetWriteValue(), 100);
}

TEST_F(Controls, DateIsHotWhileItDiffers) {
    auto& date = Get<QorDateTimeCtrl>(Date);
    date.SetTime(COleDateTime(2007, 1, 1, 0, 0, 0));
    QorControl::EnableWindow(false, &date);  // nothing was taken from the device yet: it keeps its date
    QorControl::EnableWindow(true, &date);
    s.date(Date, 2008, 2, 29);
    s.shot("date");
    EXPECT_TRUE(date.IsHot());
    // The date set by SetTime serves as the one to return to, although no value of the device was
    // shown.
    date.ChangeToCoolValue();
    COleDateTime now;
    EXPECT_TRUE(date.GetTime(now));
    EXPECT_EQ(now, COleDateTime(2007, 1, 1, 0, 0, 0));
    EXPECT_FALSE(date.IsHot());
}

TEST_F(Controls, LampShowsTheBit) {
    // Mode 0 shows the bit as it is and mode 1 turns it round. State 2 stands for neither: an
    // empty value in mode 1, or a disabled lamp whatever its value.
    const struct {
        int mode;
        const wchar_t* value;
        int state;
    } cases[] = {{1, L"1", 0}, {1, L"0", 1}, {1, L"", 2}, {0, L"1", 1}, {0, L"0", 0}};
    for (auto& c : cases) {
        // The lamp is declared before its dialog, so the dialog and its window are destroyed
        // first.
        QorOnOffPic lamp(c.mode);
        CDialog d(kDialog);
        d.Create();
        CDataExchange dx{d, false};
        DDX_Control(dx, Lamp, lamp);
        lamp.Display(c.value);
        EXPECT_EQ(lamp.GetState(), c.state) << c.mode << ToUtf8(c.value);
        lamp.EnableWindow(false);
        lamp.Display(L"1");
        EXPECT_EQ(lamp.GetState(), 2);
    }
}

TEST_F(Controls, OnlyDataBoundOnesAreFound) {
    QorControl* c = nullptr;
    EXPECT_FALSE(QorControlUtility::IsQorControl(dialog.GetDlgItem(Plain), c));
    EXPECT_FALSE(QorControlUtility::IsQorControl(nullptr, c));
}

TEST_F(Controls, ExchangeLeavesMembersOfEmptyAndNanControlsAlone) {
    double number = 5;
    float single = std::nanf("");
    int count = 3;
    // With save false the variable goes to the control, with save true the control's text goes to
    // the variable.
    const auto exchange = [&](auto& value, bool save) {
        CDataExchange dx{dialog, save};
        QorUtility::DDX_Text(dx, Cutoff, value);
    };
    exchange(single, false);
    EXPECT_EQ(s.text(Cutoff), L"NAN");
    exchange(number, true);
    // The control reads "NAN" now, which must count as no input: number keeps its 5 and nothing is
    // thrown.
    exchange(single, true);
    EXPECT_EQ(number, 5);
    exchange(count, false);
    EXPECT_EQ(s.text(Cutoff), L"NAN") << "a whole number isn't shown, the device's text stays";
    dialog.SetDlgItemText(Cutoff, L"");
    exchange(count, true);
    EXPECT_EQ(count, 3);
    dialog.SetDlgItemText(Cutoff, L"1,234.5");
    exchange(number, true);
    EXPECT_EQ(number, 1234.5);
    // A float ends near 3.4e38, so this text is a valid double but not a valid float. The user is
    // told and the exchange is broken off.
    dialog.SetDlgItemText(Cutoff, L"1e39");
    EXPECT_ANY_THROW(exchange(single, true)) << "infinite as a float";
    EXPECT_EQ(TakeMessages(), std::vector<CString>{L"Please enter a number."});

    SetUserLocale(Locale::German());
    // The point groups thousands in German but is the decimal point in a device's text, so the
    // input is refused rather than guessed.
    dialog.SetDlgItemText(Cutoff, L"1.234");
    EXPECT_ANY_THROW(exchange(number, true)) << "1234, or 1.234 as a device writes it";
    EXPECT_EQ(TakeMessages().size(), 1u);
    SetUserLocale(Locale::English());
    // The refused input left the variable as it was. The checks before it don't end the test, so
    // the locale is put back in any case.
    EXPECT_EQ(number, 1234.5);
}
