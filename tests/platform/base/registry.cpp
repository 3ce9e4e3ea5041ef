/*
 * Checks that the registry file keeps its values through odd characters, damage, foreign
 * encodings, failing disks and several writers. The tests work on two levels: through CRegKey as
 * the program does, and on the raw bytes through TestRegistry, to damage or inspect the file in
 * between. CheckRegistry only reports damage, while MendRegistry and a successful Set repair it
 * and keep a copy of the damaged text.
 */
#include "platform/base/encodings.h"
#include "tests/registry.h"
#include <csignal>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <thread>

namespace {
class Registry : public testing::Test {
protected:
    TestRegistry registry;
    CRegKey comm{L"HKEY_CURRENT_USER\\Software\\QOR\\Comm"};
};
int Damaged(const std::filesystem::path& folder) {
    int n = 0;
    // The whole path is searched, so the test folder's own name must not contain the word.
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        n += entry.path().string().find("damaged") != std::string::npos;
    return n;
}
}  // namespace

TEST_F(Registry, KeepsWhatItWasGiven) {
    // Holds the characters that mean something in the file, such as quotes, brackets, a line break
    // and the remark sign. Unless they are escaped, the value would end early or start a new line.
    const CString odd = L"a=\"b\"\\\n[c] # ü";
    ASSERT_EQ(comm.Set({{L"Port", CString(odd)}, {L"BaudRate", 5u}, {L"X", 0xFFFFFFFFu}, {L"", CString(L"unnamed")}}),
              S_OK);
    // Paths and value names are found whatever their case.
    const CRegKey same(L"hkey_current_user\\SOFTWARE\\qor\\comm");
    EXPECT_EQ(same.GetText(L"port"), odd);
    EXPECT_EQ(same.GetNumber(L"X"), 0xFFFFFFFFu);
    EXPECT_EQ(same.GetText(L""), L"unnamed");
    EXPECT_EQ(same.GetNumber(L"Port"), std::nullopt) << "a text is no number";
    EXPECT_EQ(comm.Set({{L"a\nb", 1u}}), E_INVALIDARG) << "would break the file's lines";
    EXPECT_EQ(CheckRegistry(), S_OK);
    struct stat info {};
    ASSERT_EQ(stat(RegistryFile().c_str(), &info), 0);
    EXPECT_EQ(info.st_mode & 0777, 0600u);
}

TEST_F(Registry, DeletesAKeyWithAllBelowItAndNothingElse) {
    // QORE begins with QOR but is no part of it, so deletion has to compare whole names in the
    // path, not just its first letters.
    for (const wchar_t* path : {L"A\\QOR", L"A\\QOR\\Comm", L"A\\QORE"}) CRegKey(path).Set({{L"x", 1u}});
    EXPECT_EQ(CRegKey(L"A\\qor").DeleteTree(), S_OK);
    EXPECT_FALSE(CRegKey(L"A\\QOR\\Comm").GetNumber(L"x"));
    EXPECT_TRUE(CRegKey(L"A\\QORE").GetNumber(L"x"));
}

TEST_F(Registry, CutFileIsReportedAndLosesNothing) {
    comm.Set({{L"BaudRate", 5u}, {L"Port", CString(L"COM1")}});
    const std::string whole = registry.Read();
    registry.Write("");
    EXPECT_EQ(CheckRegistry(), ERROR_FILE_CORRUPT);
    // The first cut falls inside a value. The second takes away nothing but the end mark, and is
    // still noticed.
    for (const std::size_t size : {whole.find("COM1") + 2, whole.find("# end")}) {
        registry.Write(whole.substr(0, size));
        EXPECT_EQ(CheckRegistry(), ERROR_FILE_CORRUPT);
        EXPECT_EQ(comm.GetNumber(L"BaudRate"), 5u);
    }
    // Writing to the cut file first sets it right, so the older value survives beside the new one
    // and one copy of the damaged file stays.
    EXPECT_EQ(comm.Set({{L"Parity", 1u}}), S_OK);
    EXPECT_EQ(CheckRegistry(), S_OK);
    EXPECT_EQ(comm.GetNumber(L"BaudRate"), 5u);
    EXPECT_EQ(Damaged(registry.folder()), 1);
}

TEST_F(Registry, MendsADamagedFileAndTellsWhereItIs) {
    EXPECT_EQ(MendRegistry(), "");
    registry.Write("[A]\nx=1\nnonsense\n");
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    // Files may now grow to 4 bytes at most, which stands for a full disk. The hard limit stays as
    // it was, so that the old soft limit can be restored.
    const rlimit full{4, limit.rlim_max};
    // Writing past the limit raises this signal, which would end the process. When it is ignored,
    // the write just fails.
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    // No copy can be made, so the answer is the registry file itself, where the damaged text still
    // stands.
    EXPECT_EQ(MendRegistry(), RegistryFile());
    setrlimit(RLIMIT_FSIZE, &limit);
    EXPECT_EQ(Damaged(registry.folder()), 0) << "each try on a full disk would leave another";

    std::string kept;
    // The text holds no zero byte, so this reads the whole file in one go.
    std::getline(std::ifstream(MendRegistry()), kept, '\0');
    EXPECT_EQ(kept, "[A]\nx=1\nnonsense\n");
    EXPECT_EQ(MendRegistry(), "");
    EXPECT_EQ(CRegKey(L"A").GetNumber(L"x"), 1u);

    // The second heading lacks its bracket. If it were merely skipped, x=2 would fall under A and
    // replace the 1.
    registry.Write("[A]\nx=1\n[B\nx=2\n");
    EXPECT_EQ(CRegKey(L"A").Set({{L"y", 2u}}), S_OK) << "by any program";
    EXPECT_EQ(CRegKey(L"A").GetNumber(L"x"), 1u) << "not what stood under a damaged name";
    // Set has already repaired the file, yet the copy is still reported here, once.
    EXPECT_NE(MendRegistry(), "");
    EXPECT_EQ(MendRegistry(), "");
}

TEST_F(Registry, ALinkStaysALinkAndAPipeHoldsNobody) {
    const auto target = registry.folder() / "target";
    std::filesystem::create_symlink("target", RegistryFile());
    // Two writes: the first has to create the link's target, the second has to replace an existing
    // file without replacing the link.
    for (const wchar_t* name : {L"x", L"y"}) EXPECT_EQ(CRegKey(L"A").Set({{name, 1u}}), S_OK);
    EXPECT_TRUE(std::filesystem::is_regular_file(target));
    EXPECT_TRUE(std::filesystem::is_symlink(RegistryFile()));
    EXPECT_EQ(CRegKey(L"A").GetNumber(L"x"), 1u);

    std::filesystem::remove(RegistryFile());
    // Opening a pipe normally waits for its other end. Both calls must come back with an error
    // instead.
    ASSERT_EQ(mkfifo(RegistryFile().c_str(), 0600), 0);
    EXPECT_TRUE(FAILED(CheckRegistry()));
    EXPECT_TRUE(FAILED(comm.Set({{L"x", 1u}})));
}

TEST_F(Registry, FileWrittenByHandIsWhole) {
    // There is no end mark here, yet the file passes; one that the program wrote fails without it.
    registry.Write("[HKEY_CURRENT_USER\\Software\\QOR\\Comm]\nPort=\"/dev/ttyUSB0\"\n");
    EXPECT_EQ(CheckRegistry(), S_OK);
    EXPECT_EQ(comm.GetText(L"Port"), L"/dev/ttyUSB0");
}

TEST_F(Registry, AFileSavedOnWindowsIsWhole) {
    comm.Set({{L"Port", CString(L"/dev/für")}, {L"BaudRate", 5u}});
    CString text = FromUtf8(registry.Read());
    // Steps over the inserted character and the line break; a smaller step would find the same
    // break for ever.
    for (std::size_t at = 0; (at = text.find(L'\n', at)) != text.npos; at += 2) text.insert(at, 1, L'\r');
    // The same text as UTF-8 without and with its byte order mark, in the code page, and as UTF-16
    // with its mark.
    for (const std::string& bytes : {ToUtf8(text), "\xEF\xBB\xBF" + ToUtf8(text), Encode(text, Encoding::CodePage),
                                     "\xFF\xFE" + Encode(text, Encoding::Utf16)}) {
        registry.Write(bytes);
        EXPECT_EQ(CheckRegistry(), S_OK) << bytes;
        EXPECT_EQ(comm.GetText(L"Port"), L"/dev/für") << bytes;
        EXPECT_EQ(comm.GetNumber(L"BaudRate"), 5u) << bytes;
    }
}

TEST_F(Registry, FileThatCannotBeReadIsNotReplaced) {
    std::filesystem::create_directory(RegistryFile());
    EXPECT_TRUE(FAILED(comm.Set({{L"x", 1u}})));
    EXPECT_TRUE(FAILED(CheckRegistry()));
}

TEST_F(Registry, ALargeFileIsReadAgainOnlyWhenItHasChanged) {
    // So long that reading the file stands out clearly from the few bytes that the measuring
    // itself reads.
    const std::string remark = "\n#" + std::string(100'000, 'x') + "\n";
    const auto bytesRead = [] {
        std::string name;
        std::size_t bytes = 0;
        // The first line of this Linux file counts the bytes the process has read so far; `name`
        // takes up its label.
        std::ifstream("/proc/self/io") >> name >> bytes;
        return bytes;
    };
    const auto costsARead = [&] {
        const std::size_t before = bytesRead();
        EXPECT_EQ(CRegKey(L"A").GetNumber(L"x"), 1u);
        return bytesRead() - before > remark.size();
    };
    registry.Write("[A]\nx=1" + remark);
    EXPECT_TRUE(costsARead());
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    // A fresh file may be read anew for a while. The loop waits until a lookup costs no read, but
    // gives up after 30 seconds.
    while (costsARead() && std::chrono::steady_clock::now() < end)
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    EXPECT_FALSE(costsARead());
    // The length is the same as before, so size alone cannot reveal the change.
    registry.Write("[A]\nx=2" + remark);
    EXPECT_EQ(CRegKey(L"A").GetNumber(L"x"), 2u);
}

TEST_F(Registry, WhatItHoldsAlreadyIsNotWrittenAgain) {
    comm.Set({{L"BaudRate", 5u}, {L"Port", CString(L"COM1")}});
    const auto hasWritten = [&](CRegKey::Value value) {
        struct stat before {
        }, after{};
        stat(RegistryFile().c_str(), &before);
        EXPECT_EQ(comm.Set({value}), S_OK);
        stat(RegistryFile().c_str(), &after);
        // A replaced file has another inode, and one written in place has another time; either
        // counts as written.
        return before.st_ino != after.st_ino || before.st_mtim.tv_nsec != after.st_mtim.tv_nsec;
    };
    EXPECT_FALSE(hasWritten({L"BAUDRATE", 5u}));
    EXPECT_TRUE(hasWritten({L"BaudRate", 6u}));
    // A missing value differs from 0, so this has to be written.
    EXPECT_TRUE(hasWritten({L"Parity", 0u}));
}

TEST_F(Registry, WritersAtOneTimeLoseNothing) {
    std::vector<std::thread> writers;
    for (int w = 0; w < 4; ++w)
        writers.emplace_back([w] {
            // All threads change the same key. A writer that put back an older reading of the file
            // would drop the others' values.
            for (int i = 0; i < 10; ++i) CRegKey(L"K").Set({{Format(L"%d.%d", w, i), 1u}});
        });
    for (std::thread& t : writers) t.join();
    for (int w = 0; w < 4; ++w)
        for (int i = 0; i < 10; ++i) EXPECT_TRUE(CRegKey(L"K").GetNumber(Format(L"%d.%d", w, i)));
}

TEST_F(Registry, ProfileFallsBackToItsDefaults) {
    EXPECT_EQ(GetProfileInt(L"Settings", L"X", 7), 7);
    EXPECT_EQ(WriteProfileInt(L"Settings", L"X", -3), S_OK);
    EXPECT_EQ(GetProfileInt(L"Settings", L"X", 7), -3);
    // X holds a number by now, and a number is not turned into text.
    EXPECT_EQ(GetProfileString(L"Settings", L"X", L"none"), L"none");
}
