/*
 * Checks who owns, and who may enter, the folders made in a new user's home. Home points the
 * settings at a test folder, and Use then makes a mutex, a registry value and a log so that the
 * folders come into being. The tests set up the umask or the owner first and look at the result
 * through FactsOf afterwards.
 */
#include "platform/base/file.h"
#include "platform/base/folder.h"
#include "platform/base/namedmutex.h"
#include "tests/registry.h"
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {
namespace fs = std::filesystem;
struct stat FactsOf(const fs::path& path) {
    // lstat looks at a link itself, not at its target.
    struct stat facts {};
    EXPECT_EQ(lstat(path.c_str(), &facts), 0) << path;
    return facts;
}
/// A new user's home: all that the program keeps there is made in it.
struct Home {
    TestRegistry registry;
    fs::path settings = registry.folder() / ".config/corvane/settings";
    Home() { setenv("CORVANE_SETTINGS", settings.c_str(), 1); }
    void Use() const {
        const CNamedMutex mutex(L"Corvane4");
        EXPECT_EQ(CRegKey(L"A").Set({{L"x", 1u}}), S_OK);
        CFile log;
        EXPECT_TRUE(log.Open(FromUtf8((DocumentsFolder() / "a.log").native()), CFile::modeCreate | CFile::modeWrite));
        EXPECT_TRUE(fs::is_directory(UserDataFolder()));
    }
};
}  // namespace

TEST(UsersFolders, AreHisAloneUnderAnyUmask) {
    const Home home;
    // A umask of 0 takes no bits away, so 0700 can come only from the program's own choice.
    const mode_t before = umask(0);
    home.Use();
    umask(before);
    for (const fs::path& folder : {home.settings.parent_path(), UserDataFolder()})
        EXPECT_EQ(FactsOf(folder).st_mode & 0777, 0700u) << folder;
}

TEST(UsersFolders, StayHisWhenRootRunsTheProgram) {
    if (geteuid() != 0) GTEST_SKIP() << "only root can try it";
    constexpr uid_t kUser = 65534;
    const Home home;
    ASSERT_EQ(chown(home.registry.folder().c_str(), kUser, kUser), 0);
    home.Use();
    for (const auto& entry : fs::recursive_directory_iterator(home.registry.folder()))
        EXPECT_EQ(FactsOf(entry.path()).st_uid, kUser) << entry.path();
}
