/*
 * Checks how the client's text files are read and written. CFileStream comes first, with its
 * choice of encoding, its splitting into lines, its reports of failure and its refusal of a second
 * writer; then UpDownLoadFile, which writes and reads bracketed address lines. The tests compare
 * raw bytes in a Scratch folder, so a misplaced byte order mark or line end shows.
 */
#include "client/device/connection/session.h"
#include "client/device/group/item.h"
#include "client/transfer/text/curvefile.h"
#include "tests/client/transfer/scratch.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace std::literals;
using Lines = std::vector<CString>;

static Lines ReadLines(const CString& path) {
    CFileStream file;
    EXPECT_TRUE(file.Open(path, CFile::modeRead));
    Lines lines;
    for (CString line; file.ReadString(line);) lines.push_back(line);
    return lines;
}

TEST(FileStream, ReadsLinesInWhateverTheyAreWritten) {
    // Without a byte order mark the whole content decides: C3 BC is ü as long as everything can be
    // UTF-8, but a later FC before a k turns the same two bytes into Ã¼. A sequence cut off at the
    // very end still counts as UTF-8. A line of 5000 characters comes back in pieces of 4095 and
    // 905.
    const std::pair<std::string, Lines> kCases[] = {
        {"", {}},
        {"\xFF", {L"ÿ"}},
        {"a\r\n\r\nb\n\x80\xE4", {L"a", L"", L"b", L"€ä"}},
        {std::string(5000, 'x') + "\r\n", {CString(4095, L'x'), CString(905, L'x')}},
        {"\xFF\xFE\xA9\x03\r\0\n\0\r\0\n\0z\0"s, {L"Ω", L"", L"z"}},
        {"\xFF\xFE\x01\n\0\x01\x3D\xD8\0\xDE\x3D\xD8!"s, {L"\u0A01\u0100\U0001F600\uFFFD"}},  // no line feed in it
        {"z\0\n\0\xA9\x03"s, {L"z", L"Ω"}},
        {"K\xC3\xBChl\n\xE2\x82\xAC", {L"Kühl", L"€"}},
        {"\xEF\xBB\xBF\r\nK\xC3\xBChl", {L"", L"Kühl"}},
        {"\xC3\xBC\n\xC3", {L"ü", L"\uFFFD"}},  // cut
        {"\xC3\xBC\n\xFCk\n", {L"Ã¼", L"ük"}},
        {"k\xFC", {L"kü"}},
    };
    Scratch scratch;
    for (auto& [bytes, lines] : kCases) EXPECT_EQ(ReadLines(scratch.Put("f", bytes)), lines);
}

TEST(FileStream, WritesInBothEncodings) {
    Scratch scratch;
    CFileStream file;
    // Nothing is open yet, so this number must not turn up in the file.
    file << 3.5;
    ASSERT_TRUE(file.Open(scratch.Path("narrow"), CFile::modeCreate | CFile::modeWrite));
    file << L"Ω€ä" << L' ' << -1 << 4000000000u << 3.5f;
    EXPECT_TRUE(file.Close());
    // Ω has no narrow byte and becomes #, while € and ä are the bytes 80 and E4.
    EXPECT_EQ(scratch.Get("narrow"), "#\x80\xE4 -140000000003.500000");

    constexpr UINT kAppend = CFile::modeCreate | CFile::modeNoTruncate | CFile::modeWrite | CFileStream::writeUnicode;
    for (const wchar_t* text : {L"Ω", L"\U0001F600"}) {
        ASSERT_TRUE(file.Open(scratch.Path("wide"), kAppend));
        file.SeekToEnd();
        file.WriteLine(text);
    }
    // The second round appends, so the byte order mark may stand only once. U+1F600 becomes the
    // pair D83D DE00, low bytes first.
    EXPECT_EQ(scratch.Get("wide"), "\xFF\xFE\xA9\x03\r\0\n\0\x3D\xD8\0\xDE\r\0\n\0"s);
}

TEST(FileStream, TellsOfFailures) {
    Scratch scratch;
    CFileStream file;
    EXPECT_FALSE(file.Open(scratch.Path("none"), CFile::modeRead));
    EXPECT_FALSE(file.Open(scratch.Path(""), CFile::modeRead));
    // Linux lets /dev/full be opened but fails writes to it for lack of space, so Close has to
    // report the loss of buffered text.
    ASSERT_TRUE(file.Open(L"/dev/full", CFile::modeWrite));
    file << L"lost";
    EXPECT_FALSE(file.Close());
}

TEST(FileStream, HasOneWriterAtATime) {
    Scratch scratch;
    const CString path = scratch.Path("log");
    CFileStream log, capture;
    ASSERT_TRUE(log.Open(path, CFile::modeCreate | CFile::modeWrite));
    log << L"record";
    for (const UINT mode : {0u, UINT(CFile::modeNoTruncate)})
        EXPECT_FALSE(capture.Open(path, CFile::modeCreate | CFile::modeWrite | mode));
    // The refused modeCreate must not have emptied the file, and the record must be readable while
    // its writer is still open.
    EXPECT_EQ(ReadLines(path), Lines{L"record"});
    log.Close();
    EXPECT_TRUE(capture.Open(path, CFile::modeCreate | CFile::modeWrite));
    EXPECT_EQ(ReadLines(path), Lines());
}

TEST(CurveFile, CarriesRegistersAndNothingElse) {
    DeviceSession session;
    Scratch scratch;
    ClientSideItem trim(nullptr, L"GenericPort.GenericVeyra.sfp40551_CurveNSlopeTrim"), hart(nullptr, L"COM1.a.C001.b");
    trim.SetValue(NAN);
    UpDownLoadFile file;
    EXPECT_FALSE(file.WriteAddressedItem(&trim));
    ASSERT_TRUE(file.Open(scratch.Path("curve"), CFile::modeCreate | CFile::modeWrite));
    EXPECT_TRUE(file.WriteAddressedItem(&trim));
    EXPECT_FALSE(file.WriteAddressedItem(&hart));
    // The address is the register without its leading 4, so 40551 gives 0551. The first case below
    // reads 1.#QNAN back as NAN.
    EXPECT_EQ(scratch.Get("curve"), "[Address=0551][Name=CurveNSlopeTrim][Value=1.#QNAN]\r\n");

    const std::pair<std::string, const wchar_t*> kLines[] = {
        {scratch.Get("curve"), L"NAN"},
        {"x [Address=0557][Name=N][Value=a]b]", L"a]b"},
        {"[Address=0557][Name=N][Value=]", L""},
        {"[Address=0557][Name=N][Value=", nullptr},
        {"[Address=0557][Name=N][Value=12", nullptr},
        {"[Address=0557][Value=1]", nullptr},
        {"", nullptr},
    };
    for (auto& [line, value] : kLines) {
        ASSERT_TRUE(file.Open(scratch.Put("line", line), CFile::modeRead));
        EXPECT_EQ(file.ReadAddressedItem(), value != nullptr) << line;
        // The same object reads one line after another, so a refused line must also clear the
        // value of the line before.
        EXPECT_EQ(file.GetValue(), value ? value : L"");
    }
}
