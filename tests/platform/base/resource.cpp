/*
 * Checks how texts are found: in a language pack, in a module's own table, or in another module.
 * PackFile writes a pack beside the program, LoadLanguagePack turns it into a handle, and
 * SetResourceHandle makes that handle the one used by calls that name none.
 */
#include "platform/base/folder.h"
#include "platform/base/resource.h"
#include <fstream>
#include <gtest/gtest.h>

namespace {
constexpr ResourceText kTexts[] = {{10007, L"Start"}, {10008, L"Stop"}, {0xE1000200, L"Unknown"}};
const Module kProgram(L"testprogram", kTexts);
constexpr ResourceText kLibraryTexts[] = {{1, L"Proceed?"}};
const Module kLibrary(L"testlibrary", kLibraryTexts);

struct PackFile {
    std::filesystem::path path = ProgramFolder() / "testprogramDEU.txt";
    // The stream is a temporary and closes at once, so the file is complete before it is loaded.
    explicit PackFile(const char* text) { std::ofstream(path) << text; }
    ~PackFile() { std::filesystem::remove(path); }
};
}  // namespace

TEST(Resources, PackCoversTheTableAndTheChainHelpsOut) {
    // Entries are split at their first equals sign, so the text of 206.1030 keeps its last one.
    // The line without any is passed over.
    const PackFile file(
        "# Deutsch\r\n10007=Anfang\\nä\r\n0xE1000200=Unbekannt\n206.1030=Schleichmenge=\n"
        ".Cutoff=Grenze\nnonsense\n");
    EXPECT_EQ(LoadLanguagePack(kProgram, L"FRA"), nullptr);
    const HINSTANCE german = LoadLanguagePack(kProgram, GetLanguageAbbreviation(1031));
    ASSERT_TRUE(german);
    EXPECT_EQ(LoadString(german, 10007), L"Anfang\nä");
    EXPECT_EQ(LoadString(german, 10008), L"Stop") << "missing in the pack";
    EXPECT_EQ(LoadString(german, 0xE1000200), L"Unbekannt");
    EXPECT_EQ(LoadString(german, 1), L"") << "another module's";

    EXPECT_EQ(LoadDialogText(206, 1030, L"Cutoff"), L"Cutoff");
    SetResourceHandle(german);
    EXPECT_EQ(LoadString(10007), L"Anfang\nä");
    // With no handle named, the search goes on to the library's table.
    EXPECT_EQ(LoadString(1), L"Proceed?");
    EXPECT_EQ(LoadDialogText(206, 1030, L"Cutoff"), L"Schleichmenge=");
    // Dialog 207 has no entry for this control, so the one known by its English text serves.
    EXPECT_EQ(LoadDialogText(207, 1030, L"Cutoff"), L"Grenze");
    EXPECT_EQ(LoadDialogText(207, 1031, L"10007"), L"10007") << "a text's number";
    SetResourceHandle(nullptr);
    EXPECT_EQ(LoadString(10007), L"Start");
}

TEST(Resources, ATextWithoutANumberIsKnownByItsEnglish) {
    Module program(L"testprogram", kTexts);
    // Given 0, Add chooses the number itself and returns it.
    const DWORD kept = program.Add(0, L"Kept."), dropped = program.Add(0, L"Dropped.\nTry again.");
    const PackFile file("\uFEFFDropped.\\nTry again.=Verworfen.\n");
    const HINSTANCE german = LoadLanguagePack(program, L"DEU");
    ASSERT_TRUE(german);
    EXPECT_EQ(LoadString(german, dropped), L"Verworfen.");
    EXPECT_EQ(LoadString(german, kept), L"Kept.");
}
