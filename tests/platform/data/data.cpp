/*
 * Tries the database classes against small SQLite files. A Statement reads tables by column
 * position and reports what a variable cannot hold; a CDatabase is opened by file or by data
 * source name; a CRecordset ties members to columns and writes them back with Update after Edit or
 * AddNew. Each test makes its tables in a ScratchDatabase, whose file is removed at the end of the
 * test.
 */
#include "platform/data/recordset.h"
#include "tests/platform/data/scratch.h"
#include "tests/registry.h"

namespace {
TEST(Statement, ReadsATableByPosition) {
    ScratchDatabase scratch({L"CREATE TABLE Folders(c1 INTEGER, c2 TEXT, c3 INTEGER, c4 DOUBLE, more TEXT)",
                             L"INSERT INTO Folders VALUES(7, 'Grüße', -1, 2.5, NULL), (8, '', 0, 3, 'x')"});
    Statement rows;
    LONG id = 0;
    CString name;
    bool simulate = false;
    double scale = 0;
    // Table names are matched without regard to case, and fewer columns may be asked for than the
    // table has: 4 of 5 here, while 6 is refused below.
    ASSERT_EQ(rows.OpenTable(scratch.db, L"folders", 4), S_OK);
    ASSERT_EQ(rows.Step(), S_OK);
    // S_OK is 0, so the results joined by | give S_OK when each of the four calls did.
    EXPECT_EQ(rows.Get(0, id) | rows.Get(1, name, 5) | rows.Get(2, simulate) | rows.Get(3, scale), S_OK);
    EXPECT_TRUE(id == 7 && name == L"Grüße" && simulate && scale == 2.5);
    // The limit counts characters, not bytes: Grüße has 5 characters and 7 bytes in UTF-8, so it
    // fits 5 above and overflows 4 here.
    EXPECT_EQ(rows.Get(1, name, 4), DB_E_DATAOVERFLOW);
    ASSERT_EQ(rows.Step(), S_OK);
    EXPECT_EQ(rows.Get(3, scale), S_OK);
    EXPECT_EQ(scale, 3);
    EXPECT_EQ(rows.Step(), S_FALSE);
    EXPECT_EQ(rows.OpenTable(scratch.db, L"Folders", 6), DB_E_BADORDINAL);
    EXPECT_EQ(rows.OpenTable(scratch.db, L"Devices", 1), DB_E_NOTABLE);
}

TEST(Statement, RefusesWhatAPlaceCannotHold) {
    // 5000000000 lies above 2147483647, the most a LONG holds, and 2x begins like a number but is
    // none as a whole.
    ScratchDatabase scratch({L"CREATE TABLE t AS SELECT 5000000000, '2x', NULL"});
    Statement row;
    ASSERT_EQ(row.OpenTable(scratch.db, L"t", 3), S_OK);
    ASSERT_EQ(row.Step(), S_OK);
    LONG number = 0;
    double real = 0;
    CString text;
    EXPECT_EQ(row.Get(0, number), DB_E_DATAOVERFLOW);
    EXPECT_EQ(row.Get(1, number), DB_E_CANTCONVERTVALUE);
    EXPECT_EQ(row.Get(1, real), DB_E_CANTCONVERTVALUE);
    EXPECT_EQ(row.Get(2, number), DB_E_CANTCONVERTVALUE);
    EXPECT_EQ(row.Get(2, text), DB_E_CANTCONVERTVALUE);

    ASSERT_EQ(scratch.db.ExecuteSQL(L"CREATE TABLE small(a TINYINT, b SMALLINT)"), S_OK);
    // One more than a TINYINT (255) and a SMALLINT (32767) hold. SQLite stores them whatever type
    // was declared, so the check falls to Get.
    ASSERT_EQ(scratch.db.ExecuteSQL(L"INSERT INTO small VALUES(256, 32768)"), S_OK);
    ASSERT_EQ(row.OpenTable(scratch.db, L"small", 2), S_OK);
    ASSERT_EQ(row.Step(), S_OK);
    CDBVariant value;
    EXPECT_EQ(row.Get(0, value), DB_E_DATAOVERFLOW);
    EXPECT_EQ(row.Get(1, value), DB_E_DATAOVERFLOW);
}

TEST(CDatabase, RefusesWhatIsNoDatabase) {
    // The blob of 20000 bytes makes the file longer than the 9000 it is cut to below. The cut
    // leaves the first bytes as they were, so a look at those alone would not reveal it.
    ScratchDatabase scratch({L"CREATE TABLE t(a)", L"INSERT INTO t VALUES(zeroblob(20000))"});
    CDatabase db;
    EXPECT_NE(db.OpenFile(scratch.file.string() + "missing"), S_OK);
    // SQLite makes a missing file unless told otherwise; a failed open must not leave one behind.
    EXPECT_FALSE(std::filesystem::exists(scratch.file.string() + "missing"));
    std::filesystem::resize_file(scratch.file, 9000);
    EXPECT_NE(db.OpenFile(scratch.file), S_OK);
    EXPECT_FALSE(db.IsOpen());
    std::ofstream(scratch.file, std::ios::trunc) << "some other file, long enough to look at its first bytes";
    EXPECT_NE(db.OpenFile(scratch.file), S_OK);
}

TEST(CDatabase, FindsADataSource) {
    TestRegistry registry;
    ScratchDatabase scratch({L"CREATE TABLE Mine(a)"});
    CDatabase db;
    Statement rows;
    EXPECT_EQ(db.OpenEx(L"ODBC;DSN=LoopgateServerDB;"), S_OK);  // as the build made it
    EXPECT_EQ(rows.OpenTable(db, L"Ports", 14), S_OK);
    const CRegKey source(L"HKEY_CURRENT_USER\\SOFTWARE\\ODBC\\ODBC.INI\\LoopgateServerDB");
    // The entry in the registry now leads the same name to the scratch file; the table Mine shows
    // which file was opened.
    ASSERT_EQ(source.Set({{L"Database", FromUtf8(scratch.file.string())}}), S_OK);
    EXPECT_EQ(db.OpenEx(L"DSN=LoopgateServerDB"), S_OK);
    EXPECT_EQ(rows.OpenTable(db, L"Mine", 1), S_OK);
    EXPECT_NE(db.OpenEx(L"DSN="), S_OK);
}

struct Fluids : CRecordset {
    LONG id = 0;
    CString name;
    TIMESTAMP since;
    // The order is that of the columns in the SELECT, and the addresses point into this object.
    explicit Fluids(CDatabase& db) : CRecordset(&db) { m_fields = {&id, &name, &since}; }
};

TEST(CRecordset, ChangesTheRowItIsOn) {
    ScratchDatabase scratch({L"CREATE TABLE Fluid(id INTEGER PRIMARY KEY, name TEXT, since DATETIME)",
                             L"INSERT INTO Fluid VALUES(1, 'Air', NULL), (2, 'Water', '2024-02-29 23:59:58')"});
    Fluids fluids(scratch.db);
    const CDBVariant name[] = {CString(L"Water")};
    ASSERT_EQ(fluids.Open(CRecordset::dynaset, L"SELECT * FROM Fluid AS f WHERE name <> 'Air' OR name = ?", name),
              S_OK);
    EXPECT_EQ(fluids.since, (TIMESTAMP{2024, 2, 29, 23, 59, 58}));
    EXPECT_EQ(fluids.Update(), E_UNEXPECTED);
    EXPECT_EQ(fluids.Edit(), S_OK);
    // The quote and the semicolon must arrive as plain text: read back below, the name is whole
    // and the table still there.
    fluids.name = L"O'Hara's; DROP TABLE Fluid";
    EXPECT_EQ(fluids.Update(), S_OK);
    EXPECT_EQ(fluids.AddNew(), S_OK);
    // No id is set for the new row, and SQLite gives an INTEGER PRIMARY KEY the number after the
    // largest: 3.
    fluids.name = L"Oil";
    EXPECT_EQ(fluids.Update(), S_OK);

    Fluids all(scratch.db);
    ASSERT_EQ(all.Open(CRecordset::dynaset, L"SELECT * FROM Fluid ORDER BY id"), S_OK);
    EXPECT_EQ(all.name, L"Air");
    EXPECT_EQ(all.Delete(), S_OK);
    // After a Delete the next row is the one behind the deleted row; none is skipped.
    EXPECT_EQ(all.MoveNext(), S_OK);
    EXPECT_EQ(all.name, L"O'Hara's; DROP TABLE Fluid");
    EXPECT_EQ(all.since.year, 2024);
    EXPECT_EQ(all.MoveNext(), S_OK);
    EXPECT_EQ(all.name, L"Oil");
    EXPECT_EQ(all.id, 3);
    EXPECT_EQ(all.MoveNext(), S_OK);
    EXPECT_TRUE(all.IsEOF());
    EXPECT_EQ(all.Edit(), DB_E_NOTFOUND);
    EXPECT_EQ(all.MoveFirst(), S_OK);
    EXPECT_EQ(all.id, 2);
}

TEST(CRecordset, FirstColumnOfANameWins) {
    ScratchDatabase scratch({L"CREATE TABLE a(Code, Text)", L"CREATE TABLE b(Code, Type)",
                             L"INSERT INTO a VALUES(1, 'one')", L"INSERT INTO b VALUES(1, 999)"});
    CRecordset rows(&scratch.db);
    ASSERT_EQ(rows.Open(CRecordset::snapshot, L"SELECT * FROM (a INNER JOIN b ON a.Code = b.Code)"), S_OK);
    // The joined columns are Code, Text, Code, Type, numbered 0 to 3, so the name Code stands at 0
    // and at 2.
    EXPECT_EQ(rows.GetODBCFieldName(2), L"Code");
    EXPECT_EQ(rows.GetFieldIndexByName(L"Code"), 0);
    EXPECT_EQ(rows.GetFieldIndexByName(L"Type"), 3);
}
}  // namespace
