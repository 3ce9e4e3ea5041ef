// The logger's files, to the byte.
#include "client/logging/files/settingsfile.h"
#include "platform/base/locale.h"
#include "tests/client/logging/logging.h"
#include <fstream>

namespace {
struct LogFiles : testing::Test {
    // With isKilled the file is left without a successful Close being required, as after a run
    // that was cut short. The next run has to append to it all the same.
    void WriteRun(LogFormat format, bool append, bool isKilled = false) {
        const auto file = CLogFile::Create(format, L"|");
        ASSERT_TRUE(file->Open(path, append));
        file->Write(CHeaderMessage{{{L"Flow", L"g/s"}}});
        file->Write(CProcessVarMessage{{L"D", L"T", 1.5}, 1, {{L"", L"", L"2,5"}}, L"A -- B"});
        file->Write(CNotesMessage{{L"D", L"T", 2}, L"2\" pipe", 1});
        ASSERT_TRUE(isKilled || file->Close());
    }
    TestRegistry registry;
    const CString path = FromUtf8((registry.folder() / "file").string());
};

// The note's row leaves flow and status empty, which gives the three bars after 2.000 and puts the
// note in the sixth column.
const CString kTxt =
    L"Date|Time|Elapsed Time (sec)|Flow(g/s)|Status Reports|Notes\r\nD|T|1.500|2,5|A -- B\r\nD|T|2.000|||2\" pipe\r\n";

TEST_F(LogFiles, HaveTheirFormatsAlsoWhenAppendedTo) {
    const struct {
        LogFormat format;
        CString start, run, end;
    } cases[] = {
        {LogFormat::Txt, L"", kTxt, L""},
        {LogFormat::Csv, L"",
         L"\"Date\"\t\"Time\"\t\"Elapsed Time (sec)\"\t\"Flow(g/s)\"\t\"Status Reports\"\t\"Notes\"\r\n"
         L"\"D\"\t\"T\"\t\"1.500\"\t\"2,5\"\tA -- B\r\n\"D\"\t\"T\"\t\"2.000\"\t\"\"\t\"\"\t\"2\"\" pipe\"\r\n",
         L""},
        {LogFormat::Dif,
         L"TABLE\r\n0,1\r\n\"Data Logged\"\r\nVECTORS\r\n0,1\r\n\"\"\r\nTUPLES\r\n0,6\r\n\"\"\nDATA\n0,0\r\n\"\"\r\n",
         L"-1,0\r\nBOT\r\n1,0\r\n\"Date\"\r\n1,0\r\n\"Time\"\r\n1,0\r\n\"Elapsed Time "
         L"(sec)\"\r\n1,0\r\n\"Flow(g/s)\"\r\n"
         L"1,0\r\n\"Status Reports\"\r\n1,0\r\n\"Notes\"\r\n"
         L"-1,0\r\nBOT\r\n0,D\r\nv\n0,T\r\nv\n0,1.500\r\nv\n0,2,5\r\nv\n0,A -- B\r\nv\n"
         L"-1,0\r\nBOT\r\n0,D\r\nv\n0,T\r\nv\n0,2.000\r\nv\n0,\r\nv\n0,\r\nv\n0,2\" pipe\r\nv\n",
         L"-1,0\r\nEOD\r\n"},
    };
    for (const auto& c : cases) {
        WriteRun(c.format, false);
        EXPECT_EQ(ReadUtf16(path), c.start + c.run + c.end);
        // Two more runs follow the first, one of them not closed. The end, which only DIF has,
        // must still stand once, after the third run and not between the runs.
        WriteRun(c.format, true, true);
        WriteRun(c.format, true);
        EXPECT_EQ(ReadUtf16(path), c.start + c.run + c.run + c.run + c.end);
    }
}

TEST_F(LogFiles, GoOnAsTheyWereSavedMeanwhile) {
    const auto run = [&] {
        const auto file = CLogFile::Create(LogFormat::Dif, L"");
        ASSERT_TRUE(file->Open(path, true) && file->Write(CHeaderMessage{{{L"Temperature", L"°C"}}}) && file->Close());
    };
    const CString trailer = L"-1,0\r\nEOD\r\n";
    run();
    const CString first = ReadUtf16(path);
    // The part between the file's start and its trailer is the heading row, which is what each
    // further run adds.
    const CString row = first.substr(first.find(L"-1,0"), first.size() - first.find(L"-1,0") - trailer.size());
    for (const Encoding encoding : {Encoding::CodePage, Encoding::Utf8})
        for (const CString lineEnds : {L"", L"\r"}) {
            CString saved = first;
            // An empty lineEnds finds no character, so nothing is erased; the other one strips
            // every carriage return, as an editor might.
            std::erase_if(saved, [&](wchar_t c) { return lineEnds.find(c) != lineEnds.npos; });
            std::ofstream(ToUtf8(path)) << Encode(saved, encoding);
            run();
            std::string bytes;
            std::getline(std::ifstream(ToUtf8(path)), bytes, '\0');
            // Cuts the trailer off at its last -1,0. What was saved must keep its encoding and
            // line ends, while the added row and the new trailer have the logger's own.
            saved.resize(saved.rfind(L"-1,0"));
            EXPECT_EQ(Decode(bytes, encoding), saved + row + trailer);
        }
    std::ofstream(ToUtf8(path)) << "\n";  // so "echo" empties a file
    run();
    EXPECT_EQ(ReadUtf16(path), first);
}

TEST_F(LogFiles, ASpreadsheetCanPartWhatAGermanHasLogged) {
    // The destructor brings the English locale back even when an ASSERT leaves the test early.
    struct German {
        German() { SetUserLocale(Locale::German()); }
        ~German() { SetUserLocale(Locale::English()); }
    } german;
    const CProcessVarMessage record{{L"27.12.2026", L"T", 1'000'000.5}, 1, {{L"", L"", L"-2,5e+10"}}, L"A, B"};
    // The decimal comma is also the delimiter here, so the text file has to quote its numbers. DIF
    // gets points instead, but the date and the status text stay as they are.
    const std::pair<LogFormat, CString> cases[] = {
        {LogFormat::Txt, L"27.12.2026,T,\"1000000,500\",\"-2,5e+10\",\"A, B\"\r\n"},
        {LogFormat::Dif,
         L"-1,0\r\nBOT\r\n0,27.12.2026\r\nv\n0,T\r\nv\n0,1000000.500\r\nv\n0,-2.5e+10\r\nv\n0,A, "
         L"B\r\nv\n-1,0\r\nEOD\r\n"},
    };
    for (const auto& [format, text] : cases) {
        const auto file = CLogFile::Create(format, L",");
        ASSERT_TRUE(file->Open(path, false) && file->Write(record) && file->Close());
        EXPECT_EQ(ReadUtf16(path), text);
    }
}

TEST_F(LogFiles, ATornLineIsEndedBeforeTheNextRun) {
    for (const LogFormat format : {LogFormat::Txt, LogFormat::Csv}) {
        WriteRun(format, false);
        const CString run = ReadUtf16(path);
        // Seven bytes are three and a half UTF-16 units, so the cut goes through a character. That
        // character is completed, the open quote is closed and the line is ended; only the three
        // whole units are lost.
        std::filesystem::resize_file(ToUtf8(path), std::filesystem::file_size(ToUtf8(path)) - 7);
        WriteRun(format, true);
        EXPECT_EQ(ReadUtf16(path), run.substr(0, run.size() - 3) + L"\"\r\n" + run);
    }
}

TEST_F(LogFiles, SettingsComeBackFromEightBitText) {
    // The lines mix both kinds of line end, and the last has none. Only the first colon parts a
    // name from its value, so FILETYPE:x is a file name. A line without a known name is skipped,
    // and two isn't a number and becomes 0.
    std::ofstream(ToUtf8(path))
        << "VARIABLE:Density\nnothing\nSTARTTIME:10:5:7\r\nSTARTDATE:3:11:2007\nSTOPTIME:\n"
           "FILENAME:FILETYPE:x\nFILETYPE:1019\nUPDATEUNITS:two\nTIMERSTART:1\nVARIABLE:Flow Rate";
    LoggerSettings settings{};
    // No line gives an update rate, so this value has to survive the reading.
    settings.updateRate = L"kept";
    CFileStream file;
    ASSERT_TRUE(file.Open(path, CFile::modeRead));
    EXPECT_TRUE(ReadSettings(file, settings));
    ASSERT_TRUE(file.Open(path, CFile::modeCreate | CFile::modeWrite | CFileStream::writeUnicode));
    WriteSettings(file, settings);
    EXPECT_EQ(
        ReadUtf16(path),
        L"FILETYPE:1019\r\nFILENAME:FILETYPE:x\r\nDELIMITER:\r\nUPDATERATE:kept\r\nUPDATEUNITS:0\r\nLOGSTATUS:0\r\n"
        L"STARTTIME:10:5:7\r\nSTOPTIME:0:0:0\r\nSTARTDATE:3:11:2007\r\nSTOPDATE:0:0:0\r\nTIMERSTART:1\r\n"
        L"TIMERSTOP:0\r\nAPPEND:0\r\nVARIABLE:Density\r\nVARIABLE:Flow Rate\r\n");
}
}  // namespace
