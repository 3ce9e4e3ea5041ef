/*
 * Stores verification tests in the history database and checks the outcome from outside: through a
 * second connection, plain SQL or the bytes of the file. The known-density tests go in through Add
 * and come back from History as one short string, so an expectation such as "4* 3* 2* 1 " shows
 * order and reference points together. The connections meet in one file below the registry's
 * folder. Calls return 0 for success, so several results can be joined with | and compared with 0
 * once.
 */
#include "client/verification/records/columns.h"
#include "client/verification/records/database.h"
#include "shared/qorfault/resultcodes.h"
#include "tests/registry.h"
#include <cmath>
#include <csignal>
#include <future>
#include <gtest/gtest.h>
#include <latch>
#include <sys/resource.h>
#include <unistd.h>

namespace {
class Records : public testing::Test {
protected:
    void SetUp() override { ASSERT_EQ(db.Open(1033), 0u); }
    // Tests made here differ in their day alone, which is therefore enough to recognise them in
    // History. The quotes in fluid and serial would end an SQL literal early if the texts were
    // pasted into a statement as they are.
    static KnownDensityTest OnDay(WORD day) {
        KnownDensityTest test;
        test.dtsTestDate = {2020, 1, day, 12, 0, 0};
        test.txtTestFluid = L"O'Brien's oil";
        test.txtSensorSerial = L"7' OR ''='";
        test.density = {998, 92};
        return test;
    }
    DWORD Add(KnownDensityTest test, SpcReference reference = SpcReference::Keep, bool purge = false) {
        return db.AddTestInfoKD(test, reference, purge);
    }
    /// The days of the history as a new start of the program finds it, with a star for a reference point.
    static std::string History() {
        // A connection of its own reads what has reached the file, not what db may still hold in
        // memory.
        CFcfvDBIF again;
        std::vector<KnownDensityTest> tests;
        EXPECT_EQ(again.Open(1033) | again.GetTestResultsKD(OnDay(1).txtTestFluid, OnDay(1).txtSensorSerial, tests),
                  0u);
        std::string days;
        for (const auto& test : tests) days += std::to_string(test.dtsTestDate.day) + (test.bSPCRef ? "* " : " ");
        return days;
    }
    // Members are built from top to bottom and destroyed in reverse: the path needs the registry's
    // folder, and db goes before the registry does.
    TestRegistry registry;
    const std::filesystem::path file = registry.folder() / ".local/share/corvane/ZURCalVerifyDB.db";
    CFcfvDBIF db;
};

TEST_F(Records, ANewDatabaseHasItsFluidsAndLimits) {
    EXPECT_TRUE(std::filesystem::exists(file));
    EXPECT_FALSE(db.HasTestInfoKD());
    EXPECT_EQ(db.GetUncertaintyLimits(),
              (std::vector<CString>{L"0.1", L"0.2", L"0.3", L"0.5", L"1.0", L"2.0", L"4.0"}));
    // Two tests with the same fluid must add it to the list once, and opening the same object
    // again must keep them.
    ASSERT_EQ(Add(OnDay(1)) | Add(OnDay(2)) | db.Open(1033), 0u);
    EXPECT_TRUE(db.HasTestInfoKD());
    EXPECT_EQ(db.GetTestFluids(), (std::vector<CString>{L"Air", L"O'Brien's oil", L"Water"}));
}

TEST_F(Records, TheHistoryOutlivesAChangeOfLanguage) {
    // Puts the default texts back in its destructor, so that a failed ASSERT, which returns early,
    // can't leave German to the tests that follow.
    struct German {
        German() { SetResourceHandle(LoadLanguagePack(ClientTexts, L"DEU")); }
        ~German() { SetResourceHandle(nullptr); }
    };
    const auto history = [this](const CString& fluid) {
        std::vector<KnownDensityTest> tests;
        EXPECT_EQ(db.GetTestResultsKD(fluid, OnDay(1).txtSensorSerial, tests), 0u);
        std::vector<CString> fluids;
        for (const auto& test : tests) fluids.push_back(test.txtTestFluid);
        return fluids;
    };
    KnownDensityTest test = OnDay(1);
    ASSERT_EQ(Add(test), 0u);
    {
        const German german;
        ASSERT_EQ(db.Open(1031), 0u);
        test.txtTestFluid = L"Wasser";
        ASSERT_EQ(Add(test), 0u);
        EXPECT_EQ(history(L"Wasser"), std::vector<CString>{L"Wasser"});
        EXPECT_EQ(db.GetTestFluids(), (std::vector<CString>{L"Luft", L"O'Brien's oil", L"Wasser"}));
    }
    CDatabase earlier;
    ASSERT_EQ(earlier.OpenOrCreate(file), S_OK);
    // Whichever name the German run stored, the row now carries the German one. Opened in English
    // it must still count as Water, which gives two entries together with the test added below.
    ASSERT_EQ(earlier.ExecuteSQL(L"UPDATE tblTestInfo_KD SET txtTestFluid = 'Wasser' WHERE txtTestFluid = 'Water'"),
              S_OK);
    ASSERT_EQ(db.Open(1033), 0u);
    test.txtTestFluid = L"Water";
    ASSERT_EQ(Add(test), 0u);
    EXPECT_EQ(history(L"Water"), (std::vector<CString>{L"Water", L"Water"}));
    EXPECT_EQ(db.GetTestFluids(), (std::vector<CString>{L"Air", L"O'Brien's oil", L"Water"}));
}

TEST_F(Records, AFileOfAnotherKindIsLeftAlone) {
    const auto other = registry.folder() / "other";
    std::ofstream(other) << "somebody's notes, not a database";
    // Points the data source at the foreign file, so that Open meets it in place of its own
    // database.
    CRegKey(L"HKEY_CURRENT_USER\\SOFTWARE\\ODBC\\ODBC.INI\\ZURCalVerifyDB")
        .Set({{L"Database", FromUtf8(other.string())}});
    EXPECT_EQ(db.Open(1033), QOR_E_DATABASE_ACCESS);
    // The text written above has 32 characters; another size would mean that Open had written to
    // the file.
    EXPECT_EQ(std::filesystem::file_size(other), 32u);
    EXPECT_NE(db.ErrorOf(QOR_E_DATABASE_ACCESS, 0)->GetErrorString(true).find(FromUtf8(other.string())), CString::npos);
}

TEST_F(Records, ADamagedValueKeepsNoNewTestOut) {
    ASSERT_EQ(Add(OnDay(1)) | Add(OnDay(2)), 0u);
    CDatabase other;
    ASSERT_EQ(other.OpenOrCreate(file), S_OK);
    // Three kinds of damage to one row: a text and a blob in the wrong columns, numbers too large
    // for 32 bits and for a float, and a date that can't be read. A new test must go in after
    // each.
    for (const CString damage : {L"dfpK1 = 'x', txtTestNote = x'FFFE00'",
                                 L"idMassFlowUnits = 99999999999, dfpK1 = 1e300", L"dtsTestDate = '?020-01-01'"}) {
        ASSERT_EQ(other.ExecuteSQL(L"UPDATE tblTestInfo_KD SET " + damage + L" WHERE idTestInfoRec = 1"), S_OK);
        EXPECT_EQ(Add(OnDay(3), SpcReference::Keep), 0u) << ToUtf8(damage);
    }
    // Reference points go to the first three tests stored: days 1, 2 and the first 3. The later
    // two of day 3 get none, and the row without a date reads as day 0 and sorts last but keeps
    // its star.
    EXPECT_EQ(History(), "3 3 3* 2* 0* ") << "what has no date is not the newest";
}

TEST_F(Records, ADamagedHistoryIsToldBeforeATestIsMissed) {
    for (WORD day = 1; day <= 3; ++day) ASSERT_EQ(Add(OnDay(day)), 0u);
    std::ifstream stored(file);
    const std::string whole{std::istreambuf_iterator(stored), {}};
    const std::string serial = ToUtf8(OnDay(1).txtSensorSerial);
    int places = 0;
    // Damages one occurrence at a time, starting from the intact copy again. The serial begins
    // with 7, so writing 8 makes table and index disagree about one row, and a search by serial
    // could miss it. Three rows, each in table and index, make 6 places.
    for (std::size_t at = 0; (at = whole.find(serial, at)) != whole.npos; ++at, ++places) {
        std::string damaged = whole;
        damaged[at] = '8';
        std::ofstream(file) << damaged;
        CFcfvDBIF again;
        EXPECT_EQ(again.Open(1033), QOR_E_DATABASE_ACCESS) << at;
        const CString message = again.ErrorOf(QOR_E_DATABASE_ACCESS, 0)->GetErrorString(true);
        EXPECT_NE(message.find(L"Rename this file, and a new history is begun: " + FromUtf8(file.string())),
                  CString::npos);
    }
    EXPECT_EQ(places, 6) << "in the table and in its index";
}

TEST_F(Records, ProgramsThatMakeTheDatabaseAtOnceAllOpenIt) {
    for (int round = 0; round < 10; ++round) {
        std::filesystem::remove(file);
        std::vector<std::future<DWORD>> programs;
        std::latch start(4);
        for (int i = 0; i < 4; ++i)
            programs.push_back(std::async(std::launch::async, [&] {
                CFcfvDBIF own;
                start.arrive_and_wait();
                return own.Open(1033);
            }));
        for (auto& program : programs) ASSERT_EQ(program.get(), 0u);
    }
}

TEST_F(Records, ReferencePointsFollowTheUsersChoice) {
    KnownDensityTest foreign = OnDay(9), withoutUnit = OnDay(8);
    foreign.txtSensorSerial = L"8";
    withoutUnit.density.unit = kNoUnit;
    ASSERT_EQ(Add(foreign) | Add(withoutUnit), 0u);
    // Day 1 comes last on purpose: Keep stars the first three stored (2, 3, 4), while FirstN below
    // goes by date and stars 1, 2, 3. Neither the foreign sensor nor the test without a unit shows
    // up or takes a place.
    for (WORD day : {2, 3, 4, 1}) ASSERT_EQ(Add(OnDay(day)), 0u);
    EXPECT_EQ(History(), "4* 3* 2* 1 ");
    ASSERT_EQ(Add(OnDay(5), SpcReference::FirstN), 0u);
    EXPECT_EQ(History(), "5 4 3* 2* 1* ");
    ASSERT_EQ(Add(OnDay(6), SpcReference::LastN), 0u);
    EXPECT_EQ(History(), "6* 5* 4* 3 2 1 ");
    // The purge removes the earlier tests of this sensor, and the new one becomes a reference
    // point. The test of sensor 8 must survive with its star.
    ASSERT_EQ(Add(OnDay(7), SpcReference::Keep, true), 0u);
    EXPECT_EQ(History(), "7* ");
    std::vector<KnownDensityTest> others;
    db.GetTestResultsKD(foreign.txtTestFluid, L"8", others);
    ASSERT_EQ(others.size(), 1u);
    EXPECT_TRUE(others[0].bSPCRef);
}

TEST_F(Records, EveryColumnComesBackAndWhatIsUnknownStaysEmpty) {
    StructuralIntegrityTest test;
    KnownDensityTest other;
    ASSERT_EQ(ColumnsOf(test).size(), 179u);
    ASSERT_EQ(ColumnsOf(other).size(), 49u);
    float next = 0.1f;
    // Gives each float column its own value, 1.1, 2.1 and so on, so that two swapped columns would
    // be noticed.
    for (const TableColumn& column : ColumnsOf(test))
        if (auto* number = std::get_if<float*>(&column.member)) **number = ++next;
    test.density.unit = 91;
    test.dataSets[4].values[1] = kUnknown;
    StructuralIntegrityTest later = test;
    // The far date sorts this test first, so read[0] is the one with empty data sets and read[1]
    // the one with numbers.
    later.dtsTestDate.year = 2999;
    later.dataSets = {};
    ASSERT_EQ(db.AddTestInfoSI(later) | db.AddTestInfoSI(test), 0u);

    std::vector<StructuralIntegrityTest> read;
    ASSERT_EQ(db.GetTestResultsSI(L"", L"", read), 0u);
    ASSERT_EQ(read.size(), 2u);
    EXPECT_EQ(read[1].idTestInfoRec, test.idTestInfoRec);
    EXPECT_TRUE(std::isnan(read[0].dataSets[0].values[0]));
    // Repeats the same additions from the same start, which makes the exact comparison of floats
    // valid.
    next = 0.1f;
    for (const TableColumn& column : ColumnsOf(read[1]))
        if (auto* number = std::get_if<float*>(&column.member)) {
            const float written = ++next;
            EXPECT_TRUE(column.name == L"dfpStiffnessRPO_4" ? std::isnan(**number) : **number == written)
                << ToUtf8(column.name);
        }
}

/// A purge and a test so large that the file must grow, by a process that may not let it.
TEST_F(Records, AFullDiskOrAKillWhileStoringLeavesTheHistoryWhole) {
    ASSERT_EQ(Add(OnDay(1)) | Add(OnDay(2)), 0u);
    // Runs in the child process of EXPECT_EXIT, so the limits and the signal handler don't touch
    // the test itself. The note of 100000 characters can't fit into the 20000 bytes of growth
    // allowed.
    const auto store = [&](sighandler_t whenFull) {
        const rlim_t size = std::filesystem::file_size(file) + 20000;
        const rlimit limit{size, size}, noCore{};
        std::signal(SIGXFSZ, whenFull);
        setrlimit(RLIMIT_FSIZE, &limit);
        setrlimit(RLIMIT_CORE, &noCore);
        KnownDensityTest test = OnDay(3);
        test.txtTestNote.assign(100000, L'x');
        // The child opens the file anew rather than work on the connection inherited from its
        // parent.
        db.Open(1033);
        _exit(Add(test, SpcReference::Keep, true) == QOR_E_DATABASE_ACCESS ? 0 : 1);
    };
    // With the signal ignored, the write fails and Add must report it; with the default action
    // below, the process dies in the middle of the write. Both times the purge must be undone too,
    // so days 2 and 1 remain.
    EXPECT_EXIT(store(SIG_IGN), testing::ExitedWithCode(0), "");
    EXPECT_EQ(History(), "2* 1* ");
    EXPECT_EXIT(store(SIG_DFL), testing::KilledBySignal(SIGXFSZ), "");
    EXPECT_EQ(History(), "2* 1* ");
}
}  // namespace
