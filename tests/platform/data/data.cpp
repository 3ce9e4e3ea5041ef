#include "platform/data/recordset.h"
#include "platform/data/table.h"
#include "tests/platform/data/scratch.h"

namespace {
struct Folder {
    LONG id, parent;
    STR<6> name;
    bool simulate;
    double scale;
    auto Columns() { return std::tie(id, parent, name, simulate, scale); }
};

TEST(ReadTable, BindsColumnsByPosition) {
    ScratchDatabase scratch({L"CREATE TABLE Folders(c1 INTEGER, c2 INTEGER, c3 TEXT, c4 INTEGER, c5 DOUBLE, more TEXT)",
                             L"INSERT INTO Folders VALUES(7, 1, 'Grüße', -1, 2.5, 'x'), (8, 1, '', 0, 3, NULL)"});
    std::vector<Folder> rows;
    EXPECT_EQ(ReadTable<Folder>(scratch.db, L"Folders", [&](const Folder& f) { return rows.push_back(f), S_OK; }),
              S_OK);
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(rows[0].name, L"Grüße");
    EXPECT_TRUE(rows[0].simulate);
    EXPECT_EQ(rows[0].scale, 2.5);
    EXPECT_EQ(rows[1].id, 8);
    int calls = 0;
    EXPECT_EQ(ReadTable<Folder>(scratch.db, L"Folders", [&](const Folder&) { return ++calls, E_INVALIDARG; }),
              E_INVALIDARG);
    EXPECT_EQ(calls, 1);
}

TEST(ReadTable, NamesWhatIsWrong) {
    const struct {
        std::wstring_view table;
        HRESULT result;
    } cases[] = {{L"CREATE TABLE Other(a)", DB_E_NOTABLE},
                 {L"CREATE TABLE Folders(a, b, c, d)", DB_E_BADORDINAL},
                 {L"CREATE TABLE Folders AS SELECT 1, 2, 'longer', 0, 1.0", DB_E_DATAOVERFLOW},
                 {L"CREATE TABLE Folders AS SELECT 1, 5000000000, '', 0, 1.0", DB_E_DATAOVERFLOW},
                 {L"CREATE TABLE Folders AS SELECT 1, '2x', '', 0, 1.0", DB_E_CANTCONVERTVALUE},
                 {L"CREATE TABLE Folders AS SELECT 1, 2, NULL, 0, 1.0", DB_E_CANTCONVERTVALUE}};
    for (auto& c : cases) {
        ScratchDatabase scratch({c.table});
        int rows = 0;
        EXPECT_EQ(ReadTable<Folder>(scratch.db, L"Folders", [&](const Folder&) { return ++rows, S_OK; }), c.result)
            << ToUtf8(c.table);
        EXPECT_EQ(rows, 0);
    }
}

TEST(CDatabase, RefusesWhatIsNoDatabase) {
    ScratchDatabase scratch({L"CREATE TABLE t(a)", L"INSERT INTO t VALUES(zeroblob(20000))"});
    CDatabase db;
    EXPECT_NE(db.OpenFile(scratch.file.string() + "missing"), S_OK);
    EXPECT_FALSE(std::filesystem::exists(scratch.file.string() + "missing"));
    std::filesystem::resize_file(scratch.file, 9000);
    EXPECT_NE(db.OpenFile(scratch.file), S_OK);
    EXPECT_FALSE(db.IsOpen());
    std::ofstream(scratch.file, std::ios::trunc) << "some other file, long enough to look at its first bytes";
    EXPECT_NE(db.OpenFile(scratch.file), S_OK);
}

struct Fluids : CRecordset {
    LONG id = 0;
    CString name;
    TIMESTAMP since;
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
    fluids.name = L"O'Hara's; DROP TABLE Fluid";
    EXPECT_EQ(fluids.Update(), S_OK);
    EXPECT_EQ(fluids.AddNew(), S_OK);
    fluids.name = L"Oil";
    EXPECT_EQ(fluids.Update(), S_OK);

    Fluids all(scratch.db);
    ASSERT_EQ(all.Open(CRecordset::dynaset, L"SELECT * FROM Fluid ORDER BY id"), S_OK);
    EXPECT_EQ(all.name, L"Air");
    EXPECT_EQ(all.Delete(), S_OK);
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
    EXPECT_EQ(rows.GetODBCFieldName(2), L"Code");
    EXPECT_EQ(rows.GetFieldIndexByName(L"Code"), 0);
    EXPECT_EQ(rows.GetFieldIndexByName(L"Type"), 3);
}
}  // namespace
