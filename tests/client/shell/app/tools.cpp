// The shell's smaller windows and helpers.
#include "client/shell/app/dib.h"
#include "client/shell/app/help.h"
#include "client/shell/app/options.h"
#include "client/shell/screen/numberadvice.h"
#include "client/shell/screen/progresswnd.h"
#include "client/shell/screen/recordsetex.h"
#include "client/texts/clienttexts.h"
#include "platform/base/folder.h"
#include "platform/ui/htmlhelp.h"
#include "shared/qorfault/messages.h"
#include "shared/qortools/texts.h"
#include "shared/qorwidgets/texts.h"
#include "tests/client/shell/program.h"
#include <climits>
#include <cstring>
#include <fstream>

namespace {
// Controls of the options dialog, then those of the progress window.
enum : int { ErrorLog = 1109, Language = 1115, CancelButton = 10, ProgressText = 11 };
}

TEST_F(ProgramTest, OptionsApplyWithOKOnly) {
    // The driver is queued first because DoModal blocks until it has closed the dialog. It holds a
    // copy of `use`, and the pending messages run before the result is looked at.
    const auto openOptions = [&](std::function<void(Screen)> use) {
        ExpectDialog([use](CWnd& w) { use({w}); });
        EXPECT_NO_THROW(COptions().DoModal());
        RunPending();
    };
    openOptions([](Screen s) {
        EXPECT_EQ(s.text(Language), L"English");
        s.click(ErrorLog);
        s.pick(Language, L"Deutsch");
        s.click(IDCANCEL);
    });
    EXPECT_TRUE(app.errorLogOn);
    // The 0 is the fallback, so Cancel has written no language at all.
    EXPECT_EQ(GetProfileInt(L"Langauge", L"LanguageID", 0), 0);

    openOptions([](Screen s) {
        s.click(ErrorLog);
        s.pick(Language, L"Deutsch");
        s.click(IDOK);
    });
    EXPECT_FALSE(app.errorLogOn);
    EXPECT_EQ(GetProfileInt(L"Langauge", L"LanguageID", 0), 1031);
    const auto messages = TakeMessages();
    ASSERT_EQ(messages.size(), 1u);
    EXPECT_EQ(messages[0].substr(0, 10), L"Corvane II");

    openOptions([](Screen s) {
        EXPECT_EQ(s.w.GetWindowText(), L"Optionen") << "the language pack beside the program";
        s.click(IDOK);
    });
    EXPECT_TRUE(TakeMessages().empty()) << "nothing changed";
}

TEST_F(ProgramTest, HelpKnowsTheOptionsAndOpensItsContentsForTheRest) {
    for (const char* name : {"corvane.chm", "corvaneDEU.chm"}) {
        const auto file = ProgramFolder() / name;
        EXPECT_TRUE(HtmlHelp(file, 0x20000 + 313));
        EXPECT_TRUE(HtmlHelp(file, kNumbersTopic));
        // An unknown topic gives false, while 0, which names no topic, opens the file.
        EXPECT_FALSE(HtmlHelp(file, 0x20000 + 9999));
        EXPECT_TRUE(HtmlHelp(file, 0));
    }
}

TEST_F(ProgramTest, ProgressCanBeCancelledAndGivesTheProgramBack) {
    CProgressWnd progress;
    EXPECT_EQ(progress.StepIt(), 0) << "without a window";
    ASSERT_TRUE(progress.GoModal(L"Writing"));
    EXPECT_FALSE(app.GetMainFrame().IsWindowEnabled());
    // From 0 to 8 in steps of 2. StepIt returns the position before the step, so the second call
    // gives 2 and leaves 4, which is 50%.
    progress.SetRange(0, 8, 2);
    progress.StepIt();
    EXPECT_EQ(progress.StepIt(), 2);
    EXPECT_EQ(progress.GetWindowText(), L"Writing [50%]");
    progress.SetText(CString(2000, L'x'));
    EXPECT_EQ(Screen{progress}.text(ProgressText).size(), 2000u);
    progress.PeekAndPump();
    EXPECT_FALSE(progress.IsCancelled());
    Screen{progress}.click(CancelButton);
    EXPECT_TRUE(progress.IsCancelled());
    // Cancelling enables the main window at once, before Clear.
    EXPECT_TRUE(app.GetMainFrame().IsWindowEnabled());
    progress.Clear();
    EXPECT_EQ(progress.StepIt(), 0) << "the next work begins anew";
}

TEST(RecordsetEx, ReadsAnyColumnAsText) {
    CDatabase database;
    const TestRegistry folder;
    std::ofstream(folder.folder() / "empty.db");
    ASSERT_EQ(database.OpenFile(folder.folder() / "empty.db"), S_OK);
    CRecordsetEx records(&database);
    // Long and beyond ASCII, to show that a text is neither cut nor garbled on its way.
    const CString longText(3000, L'\u00E4');
    const CDBVariant values[] = {longText};
    ASSERT_EQ(records.Open(CRecordset::snapshot, L"SELECT ? AS Name, NULL AS Gap, 7 AS Number", values), S_OK);
    CString text;
    EXPECT_EQ(records.GetFieldValue(L"Name", text), S_OK);
    EXPECT_EQ(text, longText);
    EXPECT_EQ(records.GetFieldValue(L"Number", text), S_OK);
    EXPECT_EQ(text, L"7");
    // NULL succeeds with an empty text and must wipe the 7 left from the column before.
    EXPECT_EQ(records.GetFieldValue(L"Gap", text), S_OK);
    EXPECT_EQ(text, L"");
    EXPECT_TRUE(FAILED(records.GetFieldValue(L"Missing", text)));
}

// ---- Bitmaps

namespace {
/// 5 x 3 pixels of 8 bits; colour 1 is white.
std::string BitmapFile(const std::string& bits, bool hasRunLengths) {
    // The pixels start behind the file header, the info header and 256 colours of 4 bytes: 1078.
    constexpr std::uint32_t kStart = 14 + 40 + 256 * 4;
    std::string file(kStart, '\0');
    // Copies four bytes, as places like 10 and 18 aren't aligned for a 32-bit number.
    const auto put = [&](std::size_t at, std::uint32_t v) { std::memcpy(&file[at], &v, 4); };
    file.replace(0, 2, "BM");
    put(10, kStart);
    put(14, 40);
    put(18, 5);
    put(22, 3);
    put(28, 8);
    // Must follow the bits per pixel: that field has two bytes, and writing four there clears the
    // start of the compression.
    put(30, hasRunLengths);
    put(34, std::uint32_t(bits.size()));
    // Colour 1 is the second entry of the table; colour 0 stays black.
    put(14 + 40 + 4, 0xFFFFFF);
    return file + bits;
}
bool Reads(CDib& dib, const std::string& file) {
    const std::filesystem::path path = std::filesystem::path(std::getenv("HOME")) / "some.bmp";  // the test's own
    // The stream is a temporary, so the file is complete and closed before it is read.
    std::ofstream(path, std::ios::binary) << file;
    return dib.AttachMapFile(path);
}
}  // namespace

TEST_F(ProgramTest, ABitmapMayHaveRunLengths) {
    // Each row of 5 pixels is filled up to 8 bytes, which makes 24 for three rows. The length is
    // given because the text contains zeros.
    const std::string plain(
        "\1\1\1\1\1\0\0\0"
        "\1\0\1\0\1\0\0\0"
        "\0\0\0\1\1\0\0\0",
        24);
    // The same picture in run lengths: five pixels of colour 1, then five literal ones with a
    // filling byte, then a skip of 3 and a run of 99, of which 2 still fit into the row.
    const std::string runs(
        "\5\1\0\0"
        "\0\5\1\0\1\0\1\0\0\0"
        "\0\2\3\0\x63\1\0\1",
        22);  // the last one leads out
    CDib one, other;
    ASSERT_TRUE(Reads(one, BitmapFile(plain, false)));
    ASSERT_TRUE(Reads(other, BitmapFile(runs, true)));
    // A white pixel shows that the two pictures aren't equal merely by being blank.
    EXPECT_EQ(one.GetPixels().at(3), 0xFFFFFFu);
    EXPECT_EQ(one.GetPixels(), other.GetPixels());
    EXPECT_TRUE(CDib().AttachMapFile(ProgramFolder() / "splash.bmp"));
}

TEST_F(ProgramTest, SkipsInABitmapNeverLeadBackBeforeIt) {
    std::string skips;
    // 8421505 skips of 255 pixels lead to column 2147483775, which is 128 more than an int holds.
    // The pixel drawn afterwards must not land in the picture.
    for (int i = 0; i <= INT_MAX / 255; ++i) skips.append("\0\2\xFF\0", 4);
    CDib dib;
    ASSERT_TRUE(Reads(dib, BitmapFile(skips + "\1\1", true)));
    EXPECT_EQ(dib.GetPixels(), std::vector<COLORREF>(5 * 3));
}

TEST_F(ProgramTest, ABitmapFileIsNotBelieved) {
    const std::string good = BitmapFile(std::string(24, '\0'), false);
    // Each case overwrites some bytes of a good file. The width becomes 0x4000, or 16384, with 24
    // bytes of pixels; the number of colours becomes 0x10100, or 65792, where the table has 256.
    const struct {
        const char* fault;
        std::size_t at;
        std::string bytes;
    } cases[] = {
        {"not a bitmap", 0, "MB"},
        {"pixels beyond its end", 10, std::string("\xFF\xFF\xFF\x7F", 4)},
        {"another header", 14, "\x6C"},
        {"wider than its pixels", 18, std::string("\x00\x40", 2)},
        {"no height", 22, std::string("\0", 1)},
        {"five bits a pixel", 28, "\x05"},
        {"more colours than bytes", 46, std::string("\0\1\1\0", 4)},
        {"run lengths of any size", 30, std::string("\1\0\0\0\xFF\xFF\xFF\xFF", 8)},
    };
    for (const auto& c : cases) {
        std::string bad = good;
        bad.replace(c.at, c.bytes.size(), c.bytes);
        CDib dib;
        EXPECT_FALSE(Reads(dib, bad)) << c.fault;
        EXPECT_EQ(dib.GetSize().x, 0) << c.fault;
    }
    CDib dib;
    // One byte short of its last row.
    EXPECT_FALSE(Reads(dib, good.substr(0, good.size() - 1)));
    // One message for each of the eight cases and one for the short file.
    EXPECT_EQ(TakeMessages(), std::vector<CString>(std::size(cases) + 1, L"Invalid bitmap file"));
}
