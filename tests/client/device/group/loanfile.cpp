/*
 * Checks who may take over the notes of a LoanFile and how much of a damaged file is still
 * believed. Taken makes a note, and Left plays a program that starts later, takes over what is
 * free and lists the questions. A file belongs to the object that wrote it for as long as that
 * lives.
 */
#include "client/device/group/loanfile.h"
#include "platform/base/folder.h"
#include "tests/registry.h"
#include <gtest/gtest.h>

namespace {
NotedLoan Taken(const wchar_t* what) { return {{.owner = {{L"id", VARIANT(L"7")}}}, what}; }
std::vector<CString> Left() {  // for a program that starts now
    LoanFile file;
    file.TakeOver();
    std::vector<CString> all;
    for (const auto& [number, noted] : file.GetAll()) all.push_back(noted.question);
    return all;
}
}  // namespace

TEST(LoanFile, IsItsProgramsOwnUntilThatHasGone) {
    const TestRegistry registry;
    auto one = std::make_unique<LoanFile>();
    LoanFile other;
    const NotedLoan two[] = {Taken(L"output"), Taken(L"cutoff")};
    const DWORD output = one->Add(two);
    const NotedLoan slot = Taken(L"slot");
    other.Add({&slot, 1});
    other.TakeOver();
    EXPECT_EQ(other.GetAll().size(), 1u);
    EXPECT_EQ(Left(), std::vector<CString>());
    one->Strike({&output, 1});
    // Ends the owner. Only the cutoff can pass on, as the output was struck before, and it joins
    // the slot that the other object already has.
    one.reset();
    other.TakeOver();
    EXPECT_EQ(other.GetAll().size(), 2u);
    EXPECT_EQ(other.GetAll().rbegin()->second.question, L"cutoff");
    EXPECT_EQ(Left(), std::vector<CString>());
}
TEST(LoanFile, OfADamagedOneOnlyWhatIsWholeCounts) {
    const struct {
        void (*damage)(const std::filesystem::path&);
        std::vector<CString> left;
    } cases[] = {
        {[](auto& file) { std::filesystem::resize_file(file, file_size(file) - 1); }, {L"output"}},
        {[](auto& file) { std::fstream(file, std::ios::in | std::ios::out).seekp(40) << "?"; }, {}},
        {[](auto& file) { std::ofstream(file) << "[another program's]\nfile=1\n"; }, {}},
    };
    for (const auto& [damage, left] : cases) {
        const TestRegistry registry;
        const NotedLoan two[] = {Taken(L"output"), Taken(L"cutoff")};
        // The temporary is gone at the end of this statement, so its file is free for Left. One
        // byte less costs the last note only; a changed byte 40 costs the first and what follows
        // it.
        LoanFile().Add(two);
        damage(UserDataFolder() / "loans/1");
        EXPECT_EQ(Left(), left);
        EXPECT_EQ(Left(), left) << "taken over by one program after the other";
    }
}
