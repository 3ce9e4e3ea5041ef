/*
 * Checks which records a client database offers for a transmitter's type, revision, options and
 * language. The fixture builds a small scratch database and registers it as an ODBC data source,
 * which Open then finds by name. Records are read by walking a table or by looking up single
 * fields, and both leave out what the transmitter doesn't have.
 */
#include "platform/base/resource.h"
#include "shared/qorfault/resultcodes.h"
#include "shared/qorstore/clientdatabase.h"
#include "tests/platform/data/scratch.h"
#include "tests/registry.h"

namespace {
// Text 1 is the data source's name: the fixture passes 1 to ClientDatabase, and SetUp registers
// the scratch file under the same name.
constexpr ResourceText kTexts[] = {{1, L"ClientTest"}};
const Module texts(L"test", kTexts);

// A few of the tables; the others are missing.
struct ClientDatabaseTest : testing::Test {
    TestRegistry registry;
    // In the map table, type 999 holds for every type tested, while 998 holds for 36 and 65 but
    // not for 35. The German "zehn" must never appear, as the database is opened for language
    // 1033.
    ScratchDatabase scratch{
        {L"CREATE TABLE Transmitter(Type, LangID, Name)",
         L"INSERT INTO Transmitter VALUES(36, 1033, 'K'), (65, 1033, 'P'), (35, 1033, 'X'), (998, 1033, ''), (999, "
         L"1033, '')",
         L"CREATE TABLE DensityUnit(Code, LangID, Name)",
         L"INSERT INTO DensityUnit VALUES(2, 1033, 'two'), (10, 1033, 'ten'), (10, 1031, 'zehn'), (91, 1033, 'g/cm³')",
         L"CREATE TABLE tmap_DensityUnit_to_Trans(Code, Type, RevisionMin, RevisionMax)",
         L"INSERT INTO tmap_DensityUnit_to_Trans VALUES(2, 999, 0, 9999), (10, 998, 30, 39), (91, 36, 0, 9999)",
         L"CREATE TABLE EventState(Code, LangID, Name, MandatoryFeatureBits, bUSPOnly)",
         L"INSERT INTO EventState VALUES(0, 1033, 'api', 8, 0), (1, 1033, 'gsv', 131072, 0), (2, 1033, 'no gsv', "
         L"65536, 0), "
         L"(3, 1033, 'batch', 32, 0), (4, 1033, 'service', 0, 1), (5, 1033, 'frequency', 128, 0)"}};
    ClientDatabase db{1, 1033};
    void SetUp() override {
        const CRegKey source(L"HKEY_CURRENT_USER\\SOFTWARE\\ODBC\\ODBC.INI\\ClientTest");
        ASSERT_EQ(source.Set({{L"Database", FromUtf8(scratch.file.string())}}), S_OK);
    }
    // Joins the names in the order in which the records come. Asking again after the end must
    // still report the end, even if the table gave no records at all.
    CString Names(const wchar_t* table) {
        CString all, name;
        for (DWORD r = db.GetFirstRecord(table); r == 0; r = db.GetNextRecord()) {
            EXPECT_EQ(db.GetFieldValue(L"Name", name, db.GetActiveTableIterator()), 0u);
            all += (all.empty() ? L"" : L", ") + name;
        }
        EXPECT_EQ(db.GetNextRecord(), QOR_W_END_OF_RECORDS);
        return all;
    }
};

TEST_F(ClientDatabaseTest, ReadsWhatTheTypeAndRevisionHave) {
    // Both revision limits are inclusive: "ten", mapped to 30 to 39, is there at 30 and 39 but not
    // at 29 or 40. The names follow their codes compared as text: 10, 2, 91.
    const struct {
        int type, revision;
        const wchar_t* names;
    } cases[] = {{36, 30, L"ten, two, g/cm³"},
                 {36, 29, L"two, g/cm³"},
                 {65, 39, L"ten, two"},
                 {65, 40, L"two"},
                 {35, 35, L"two"}};
    for (auto& c : cases) {
        EXPECT_EQ(db.Open(c.type, c.revision), QOR_E_DATABASE_ACCESS);  // for the missing tables; the others are there
        EXPECT_EQ(Names(L"DensityUnit"), c.names) << c.type << " " << c.revision;
        db.Close();
        EXPECT_EQ(Names(L"DensityUnit"), L"");
    }
    EXPECT_EQ(db.GetFirstRecord(L"NoSuchTable"), QOR_E_CLIENT_DATABASE_ACCESS);
    std::filesystem::remove(scratch.file);
    EXPECT_EQ(db.Open(36, 30), QOR_E_DATABASE_OPEN_FAILED);
}

TEST_F(ClientDatabaseTest, HidesWhatTheTransmitterLacks) {
    db.Open(36, 45);
    // Without options, "api" and "gsv" are missing for want of their feature bits, and "service"
    // because it is marked as USP only. "no gsv" is the opposite case and disappears once GSV is
    // enabled.
    EXPECT_EQ(Names(L"EventState"), L"no gsv, batch, frequency");
    db.Enable(Option::GSV, true);
    db.Enable(Option::API, true);
    db.SetUSP(true);
    EXPECT_EQ(Names(L"EventState"), L"api, gsv, batch, service, frequency");
    db.Close();
    db.Open(65, 45);
    // The options and the USP setting outlast Close and Open, while "batch" goes because of the
    // new type.
    EXPECT_EQ(Names(L"EventState"), L"api, gsv, service, frequency");
    db.Enable(Option::FrequencyInputOnly, true);
    // This option hides even "service", which asks for no feature bits.
    EXPECT_EQ(Names(L"EventState"), L"frequency");
}

TEST_F(ClientDatabaseTest, FindsByKeyAndByValues) {
    db.Open(36, 30);
    CString text = L"before";
    // Keys are matched as text, so "010" doesn't find 10. A failed lookup by key leaves the
    // caller's text alone.
    EXPECT_FALSE(db.GetFieldValue(L"DensityUnit", L"Name", L"010", text));
    EXPECT_FALSE(db.GetFieldValue(L"DensityUnit", L"NoSuchField", 10, text));
    EXPECT_FALSE(db.GetFieldValue(L"EventState", L"Name", 0, text));  // hidden
    EXPECT_EQ(text, L"before");
    EXPECT_TRUE(db.GetFieldValue(L"DensityUnit", L"Name", 10, text));
    EXPECT_EQ(text, L"ten");
    // All the given values must match the same record.
    EXPECT_TRUE(db.GetFieldValue(L"EventState", L"Code", text, {{L"bUSPOnly", L"0"}, {L"Name", L"batch"}}));
    EXPECT_EQ(text, L"3");
    // GSV isn't enabled here, so the record is hidden. Unlike a lookup by key, a failed lookup by
    // values empties the text.
    EXPECT_FALSE(db.GetFieldValue(L"EventState", L"Code", text, {{L"Name", L"gsv"}}));
    EXPECT_EQ(text, L"");
}
}  // namespace
