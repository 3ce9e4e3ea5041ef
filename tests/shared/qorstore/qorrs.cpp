/*
 * Checks that the recordset wrapper answers with result codes where a plain recordset could fail
 * in other ways. One test walks a small scratch table through open, read, move and edit, in an
 * order that matters because each step relies on the row the last one left. The other opens the
 * server's own configuration without a database being passed in.
 */
#include "shared/qorfault/resultcodes.h"
#include "shared/qorstore/qorrs.h"
#include "tests/platform/data/scratch.h"

TEST(QorRS, AnswersResultCodes) {
    // The blob is "a", a null character and "b", which a plain literal couldn't hold. The second
    // row has NULL for its text, and reading it must still succeed.
    ScratchDatabase scratch({L"CREATE TABLE t(Code INTEGER PRIMARY KEY, Text)",
                             L"INSERT INTO t VALUES(1, CAST(x'610062' AS TEXT)), (2, NULL)"});
    QorRS rows(&scratch.db);
    EXPECT_EQ(rows.QorOpen(CRecordset::snapshot, L"SELECT * FROM nothing"), QOR_E_DATABASE_ACCESS);
    CString text = L"before";
    EXPECT_EQ(rows.QorGetFieldValue(L"Text", text), 0u);  // no columns
    EXPECT_EQ(text, L"before");
    ASSERT_EQ(rows.QorOpen(CRecordset::snapshot, L"SELECT * FROM t"), 0u);
    CDBVariant value;
    EXPECT_EQ(rows.QorGetFieldValue(L"Text", value), 0u);
    EXPECT_EQ(value, CDBVariant(CString(L"a")));  // up to the null character
    EXPECT_EQ(rows.QorGetFieldValue(L"Other", text), QOR_E_DATABASE_ACCESS);
    EXPECT_EQ(rows.QorGetFieldName(-1, text), QOR_E_DATABASE_ACCESS);
    // Failed calls on an open set leave the text empty, whereas the read without columns above
    // left "before" in place.
    EXPECT_EQ(text, L"");
    EXPECT_EQ(rows.QorMoveNext(), 0u);
    EXPECT_EQ(rows.QorGetFieldValue(1, text), 0u);
    EXPECT_EQ(rows.QorMoveNext(), 0u);
    // The second move went past the last of the two rows, so there is no record to edit.
    EXPECT_EQ(rows.QorEdit(), QOR_E_NO_RECORDS);
}

TEST(QorRS, OpensTheServersConfiguration) {
    // With no database given, the flag decides which configuration is opened: Commands is looked
    // for with 1, DataItems1 with 0.
    for (const auto& [hart, table] : {std::pair(1, L"Commands"), std::pair(0, L"DataItems1")}) {
        QorRS rows(nullptr, hart);
        EXPECT_EQ(rows.QorOpen(CRecordset::snapshot, L"SELECT * FROM " + CString(table)), 0u);
        EXPECT_FALSE(rows.IsEOF());
    }
}
