/*
 * Checks notes that are kept one to a file and named by loan number. A LoanFile holds the note it
 * wrote or took over until it is destroyed; others can read the note meanwhile but not take it
 * over. Notes that are incomplete, altered or under a wrong name are not listed.
 */
#include "client/device/loans/loanfile.h"
#include "platform/base/folder.h"
#include "tests/registry.h"
#include <gtest/gtest.h>

namespace {
class LoanFileTest : public testing::Test {
protected:
    LoanFileTest() { MakeFolder(LoanFolder()); }
    static void Write(LoanFile& file, LoanNumber number) {
        file.Write({{.owner = {{L"id", VARIANT(L"7")}}, .number = number}, L"output"});
        ASSERT_TRUE(file.Flush());
    }
    static std::vector<LoanNumber> Noted() {
        std::vector<LoanNumber> all;
        for (const NotedLoan& noted : LoanFile::ReadAll()) all.push_back(noted.loan.number);
        return all;
    }
    const TestRegistry registry;
};
}  // namespace

TEST_F(LoanFileTest, IsItsProgramsOwnUntilThatHasGone) {
    LoanFile later;
    {
        LoanFile one, back;
        Write(one, 9);
        Write(back, 11);
        Write(later, 10);
        // Deletes a note whose writer still lives; it can't be taken over later either.
        DeleteNote(11);
        EXPECT_EQ(Noted(), (std::vector<LoanNumber>{10, 9}));
        // Refused while its writer is in scope. After the block the same call succeeds, once,
        // because `next` then holds the note.
        EXPECT_FALSE(LoanFile().TakeOver(9));
    }
    EXPECT_FALSE(LoanFile().TakeOver(11));
    LoanFile next;
    EXPECT_TRUE(next.TakeOver(9));
    EXPECT_FALSE(LoanFile().TakeOver(9));
    EXPECT_EQ(Noted(), (std::vector<LoanNumber>{10, 9})) << "who takes it over changes nothing";
}
TEST_F(LoanFileTest, CountsOnlyWhole) {
    const std::filesystem::path note = NoteOf(9);
    const std::function<void()> damages[] = {
        [&] { resize_file(note, file_size(note) - 1); },
        [&] { resize_file(note, 0); },
        [&] { std::fstream(note, std::ios::in | std::ios::out).seekp(40) << "?"; },
        [&] { std::ofstream(note) << "[another program's]\nfile=1\n"; },
        [&] { rename(note, NoteOf(8)); },
        [&] { remove(note), create_directory(note); },
    };
    for (const auto& damage : damages) {
        // A new object writes note 9 afresh in each round, so that no damage carries over to the
        // next.
        LoanFile file;
        Write(file, 9);
        ASSERT_EQ(Noted().size(), 1u);
        damage();
        EXPECT_EQ(Noted(), std::vector<LoanNumber>()) << &damage - damages;
    }
}
