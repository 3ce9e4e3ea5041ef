/*
 * Tests four unrelated helpers: cutting item names at their points, asking before a write, asking
 * on behalf of a window, and listing processes. The message box tests use a recorder that gives a
 * preset answer and keeps what was shown, so nothing waits for a user.
 */
#include "shared/qortools/itemnames.h"
#include "shared/qortools/processes.h"
#include "shared/qortools/texts.h"
#include "tests/messagebox.h"
#include <gtest/gtest.h>
#include <unistd.h>

using namespace QorUtility;

TEST(ItemNames, AreCutAtTheirPoints) {
    EXPECT_EQ(GetHartCommandName(L"COM1.Control.SC256_SerialPort.byParityCode"), L"SC256_SerialPort");
    // The command is the third part and needs a field behind it. Here C033 is the last part, so
    // there is no command name.
    EXPECT_EQ(GetHartCommandName(L"COM1.Common.C033"), L"");
    EXPECT_EQ(TrimRegisterName(L"NoDots"), L"NoDots");
    EXPECT_EQ(TrimRegisterName(L"a.b."), L"");
    EXPECT_EQ(ExpandRegisterName(L"b", L"a."), L"a.b");
    EXPECT_EQ(ExpandRegisterName(L"", L"a."), L"");
}

TEST(ConfirmWrite, OnlyOkLetsTheWriteGoOn) {
    MessageBoxRecorder boxes;
    // The answers are OK, Cancel and Yes. Yes must not count as consent, as the box offers only OK
    // and Cancel (0x31, with the exclamation icon).
    for (const int answer : {1, 2, 6}) {
        boxes.answer = answer;
        EXPECT_EQ(ConfirmWrite(), answer == 1);
        const auto shown = boxes.Take();
        ASSERT_EQ(shown.size(), 1u);
        EXPECT_EQ(shown[0].type, 0x31u);
        EXPECT_TRUE(shown[0].text.ends_with(L"operation.  Proceed?\n")) << ToUtf8(shown[0].text);
    }
}

TEST(Questions, AreNotAnsweredForAWindowThatHasGone) {
    MessageBoxRecorder boxes;
    boxes.answer = 6;
    EXPECT_EQ(QorMessageBox({}, L"Sure?", {}, MB_YESNO), 6);
    constexpr HWND gone{~0ull};
    // The recorder would answer 6, Yes. For a handle that is no window the result is 2, Cancel, so
    // code that waits for consent does nothing.
    EXPECT_EQ(QorMessageBox(gone, L"Sure?", {}, MB_YESNO), 2);
    EXPECT_FALSE(ConfirmWrite(gone));
    boxes.Take();
}

TEST(Processes, ThisOneIsAmongThem) {
    DWORD found = 0;
    // The lambda captures nothing, so its result travels through the user parameter. Returning
    // false ends the search, and EnumProcs still reports 1. The name must match too, which ties
    // this test to a program called test_qortools.
    const auto look = [](DWORD process, WORD, const CString& file, LPARAM user) {
        const bool me = process == DWORD(getpid()) && file.ends_with(L"test_qortools");
        if (me) *reinterpret_cast<DWORD*>(user) = process;
        return !me;
    };
    EXPECT_EQ(EnumProcs(look, LPARAM(&found)), 1);
    EXPECT_EQ(found, DWORD(getpid()));
}
