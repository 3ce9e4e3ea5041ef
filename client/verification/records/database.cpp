/*
 * Keeps the history of meter tests in an SQLite file, which Open creates, checks and prepares
 * before the other operations can work. TestRows moves tests between their table and memory by way
 * of the column lists, while CFcfvDBIF adds the queries, the transactions and the lists of fluids
 * and limits. Fluids known in several languages are stored under one name and translated on the
 * way in and out. Failures come back as result codes, except that the lists of texts are then
 * empty.
 */
#include "client/verification/records/database.h"
#include "client/texts/languages.h"
#include "client/verification/records/columns.h"
#include "platform/base/letters.h"
#include "platform/base/registry.h"
#include "shared/qorfault/resultcodes.h"
#include <algorithm>
#include <set>

namespace {
const ClientText IDS_HISTORY_DAMAGED(
    L"The history of verifications is damaged. Rename this file, and a new history is begun: %1");

// The numbered parameters are fluid or device id, sensor serial and row limit, in that order; a
// limit of -1 means no limit in SQLite. "IS NULL" yields 0 for a readable date and 1 for others,
// so tests with damaged dates come last and are the first to fall to the limit. The record id
// settles equal dates.
const CString kHistoryKD = L" WHERE txtTestFluid = ?1 AND txtSensorSerial = ?2 AND idDensityUnits <> -1",
              kHistorySI = L" WHERE txtCPHartDeviceID = ?1 AND txtSensorSerial = ?2 AND idDensityUnits <> -1",
              kDatedFirst = L" ORDER BY datetime(dtsTestDate) IS NULL, ",  // a date may be damaged
    kNewestFirst = kDatedFirst + L"dtsTestDate DESC, idTestInfoRec DESC LIMIT ?3",
              kOldestFirst = kDatedFirst + L"dtsTestDate, idTestInfoRec LIMIT ?3";

/// The history goes on in another language: these fluids are stored under their English names.
constexpr const ClientText* kTranslated[] = {&IDS_AIR, &IDS_WATER};
// The spelling of any language is recognised and replaced by that of the language asked for. Other
// names, such as those typed by the user, pass unchanged.
CString FluidName(const CString& name, HINSTANCE language) {
    for (const ClientText* fluid : kTranslated)
        if (std::ranges::count(InEveryLanguage(*fluid), name)) return LoadString(language, *fluid);
    return name;
}
CString StoredFluid(const CString& name) { return FluidName(name, &ClientTexts); }
CString ShownFluid(const CString& name) { return FluidName(name, nullptr); }

DWORD Code(HRESULT result) {
    return SUCCEEDED(result) ? 0 : result == E_OUTOFMEMORY ? QOR_E_OUT_OF_MEMORY : QOR_E_DATABASE_ACCESS;
}

/// The rows of one of the two tables of tests.
template <class Test>
class TestRows : public CRecordset {
public:
    // The columns point into m_row, so fetching a record fills m_row and an update writes from it.
    explicit TestRows(CDatabase& db) : CRecordset(&db), m_columns(ColumnsOf(m_row)) {
        for (const TableColumn& column : m_columns) m_fields.push_back(column.member);
    }
    CString Definition() const {
        // Indexed by the position of the member's type in Field, so the order here must follow the
        // variant's. The assertion compares just the number of types.
        constexpr const wchar_t* kTypes[] = {L"INTEGER", L"BOOLEAN", L"DOUBLE", L"DOUBLE", L"DATETIME", L"TEXT"};
        static_assert(std::size(kTypes) == std::variant_size_v<Field>);
        // The first column becomes the key and is skipped in the loop. With AUTOINCREMENT, SQLite
        // doesn't give the ids of deleted tests to new ones.
        CString sql = L"CREATE TABLE " + kTable + L" (" + m_columns[0].name + L" INTEGER PRIMARY KEY AUTOINCREMENT";
        for (const TableColumn& column : std::span(m_columns).subspan(1))
            sql += L", " + column.name + L" " + kTypes[column.member.index()];
        return sql + L")";
    }
    HRESULT Select(const CString& condition, std::span<const CDBVariant> values = {}) {
        CString names;
        // Named one by one in the order of m_fields, so the order of the columns in an existing
        // file doesn't matter. A table that lacks one of them makes the query fail.
        for (const TableColumn& column : m_columns) names += (names.empty() ? L"" : L", ") + column.name;
        return Open(dynaset, L"SELECT " + names + L" FROM " + kTable + condition, values);
    }
    HRESULT Read(const CString& condition, std::span<const CDBVariant> values, std::vector<Test>& tests) {
        tests.clear();
        HRESULT result = Select(condition, values);
        for (; SUCCEEDED(result) && !IsEOF(); result = MoveNext())
            tests.emplace_back(m_row).txtTestFluid = ShownFluid(m_row.txtTestFluid);
        // An error midway leaves no partial history behind.
        if (FAILED(result)) tests.clear();
        return result;
    }
    HRESULT Add(const Test& test) {
        // Selects no rows: the recordset is opened just to add one.
        HRESULT result = Select(L" LIMIT 0");
        if (SUCCEEDED(result)) result = AddNew();
        m_row = test;
        m_row.txtTestFluid = StoredFluid(test.txtTestFluid);
        return SUCCEEDED(result) ? Update() : result;
    }

private:
    const CString kTable = std::is_same_v<Test, KnownDensityTest> ? L"tblTestInfo_KD" : L"tblTestInfo_SI";
    // Declared before m_columns, so that it exists when ColumnsOf takes pointers into it.
    Test m_row;
    const std::vector<TableColumn> m_columns;
};
}  // namespace

std::filesystem::path CFcfvDBIF::File() const { return UserDataSourceFile(LoadString(m_dataSource)); }
CString CFcfvDBIF::NameFile() const {
    const CString name = FromUtf8(File().string());
    return m_isDamaged ? FillText(LoadString(IDS_HISTORY_DAMAGED), {name}) : name;
}
QorErrorHolder CFcfvDBIF::ErrorOf(DWORD result, DWORD contextId) const {
    return QorErrorHolder(new QorError(result, LoadString(contextId) + L"\n" + NameFile()));
}

DWORD CFcfvDBIF::Open(int language) {
    m_language = language;
    HRESULT result = m_db.OpenOrCreate(File());
    m_isDamaged = result == ERROR_FILE_CORRUPT;
    // Asked twice, the second time inside the transaction, so that the tables aren't created again
    // if they have appeared in the meantime.
    const auto isNew = [this] { return Texts(L"SELECT name FROM sqlite_master").empty(); };
    if (SUCCEEDED(result) && isNew())  // another program may be making them, too
        result = m_db.Transact([&] { return isNew() ? CreateTables() : S_OK; });
    // These two read nothing. They make Open fail if a table or one of its columns can't be found,
    // rather than a later operation.
    if (SUCCEEDED(result)) result = TestRows<KnownDensityTest>(m_db).Select(L" LIMIT 0");
    if (SUCCEEDED(result)) result = TestRows<StructuralIntegrityTest>(m_db).Select(L" LIMIT 0");
    if (FAILED(result)) return m_db.Close(), Code(result);
    for (const ClientText* fluid : kTranslated) {  // a history can be read without them
        AddTestFluid(LoadString(*fluid));
        RenameOlder(*fluid);
    }
    return 0;
}

/// Tests of earlier versions have their fluid in the user's language.
void CFcfvDBIF::RenameOlder(DWORD fluid) {
    // History queries compare with the stored name, so tests under another spelling would not be
    // found. Once renamed, they no longer match, and later runs change nothing.
    const CString stored = LoadString(&ClientTexts, fluid);
    for (const CString& name : InEveryLanguage(fluid))
        for (const wchar_t* table : {L"tblTestInfo_KD", L"tblTestInfo_SI"}) {
            const CDBVariant names[] = {stored, name};
            const CString rename = CString(L"UPDATE ") + table + L" SET txtTestFluid = ? WHERE txtTestFluid = ?";
            if (name != stored) m_db.ExecuteSQL(rename, names);
        }
}

// Runs inside the transaction of Open and returns the first failure to it. The indexes begin with
// the two columns by which the history queries select.
HRESULT CFcfvDBIF::CreateTables() {
    const CString statements[] = {
        TestRows<KnownDensityTest>(m_db).Definition(),
        TestRows<StructuralIntegrityTest>(m_db).Definition(),
        L"CREATE INDEX idxHistory_KD ON tblTestInfo_KD (txtSensorSerial, txtTestFluid, dtsTestDate)",
        L"CREATE INDEX idxHistory_SI ON tblTestInfo_SI (txtSensorSerial, txtCPHartDeviceID, dtsTestDate)",
        L"CREATE TABLE tlkpTestFluid (idLanguage INTEGER, idTestFluid INTEGER PRIMARY KEY, txtFluidName TEXT)",
        L"CREATE TABLE tlkpUncertaintyLimit (idUncertaintyLimit INTEGER PRIMARY KEY, txtUncertaintyLimitVal TEXT)",
        L"INSERT INTO tlkpUncertaintyLimit (txtUncertaintyLimitVal)"
        L" VALUES ('0.1'), ('0.2'), ('0.3'), ('0.5'), ('1.0'), ('2.0'), ('4.0')"};
    for (const CString& sql : statements)
        if (const HRESULT result = m_db.ExecuteSQL(sql); FAILED(result)) return result;
    return S_OK;
}

// Also false when the table can't be read, as Texts is empty then.
bool CFcfvDBIF::HasTestInfoKD() { return !Texts(L"SELECT 1 FROM tblTestInfo_KD LIMIT 1").empty(); }

DWORD CFcfvDBIF::GetTestResultsKD(const CString& fluid, const CString& sensorSerial,
                                  std::vector<KnownDensityTest>& tests, int most) {
    // In the order of ?1 to ?3. The fluid is looked up under its stored name, and Read translates
    // it back.
    const CDBVariant values[] = {StoredFluid(fluid), sensorSerial, LONG(most)};
    return Code(TestRows<KnownDensityTest>(m_db).Read(kHistoryKD + kNewestFirst, values, tests));
}
DWORD CFcfvDBIF::GetTestResultsSI(const CString& deviceId, const CString& sensorSerial,
                                  std::vector<StructuralIntegrityTest>& tests, int most) {
    const CDBVariant values[] = {deviceId, sensorSerial, LONG(most)};
    return Code(TestRows<StructuralIntegrityTest>(m_db).Read(kHistorySI + kNewestFirst, values, tests));
}

DWORD CFcfvDBIF::AddTestInfoKD(KnownDensityTest& test, SpcReference reference, bool purge) {
    // Works on a copy, so the caller's test stays as it was if the transaction fails.
    KnownDensityTest row = test;
    if (purge) row.bConfigChanged = false;  // there is nothing left from which it differs
    // Serves two statements: the deletion takes the first two values, and the history query takes
    // all three, with N as its limit.
    const CDBVariant key[] = {StoredFluid(row.txtTestFluid), row.txtSensorSerial, row.nlSPCRefNumRecs};
    const HRESULT stored = m_db.Transact([&] {
        HRESULT result = AddTestFluid(row.txtTestFluid);
        if (SUCCEEDED(result) && purge)
            result = m_db.ExecuteSQL(L"DELETE FROM tblTestInfo_KD WHERE txtTestFluid = ? AND txtSensorSerial = ?",
                                     std::span(key, 2));
        std::vector<KnownDensityTest> earlier;
        if (SUCCEEDED(result)) result = TestRows<KnownDensityTest>(m_db).Read(kHistoryKD + kNewestFirst, key, earlier);
        // With N = 3 and Keep or FirstN, the new test is a reference point after two earlier tests
        // but not after three. With LastN it always is. The earlier ones must be read after the
        // purge and before the new row is added, or the count would be wrong.
        row.bSPCRef = reference == SpcReference::LastN || std::ssize(earlier) < row.nlSPCRefNumRecs;
        if (SUCCEEDED(result)) result = TestRows<KnownDensityTest>(m_db).Add(row);
        // Read straight after the insertion of the test, before other statements run.
        row.idTestInfoRec = LONG(m_db.GetLastInsertId());
        return SUCCEEDED(result) ? SetSpcReferenceKD(row, reference) : result;
    });
    if (SUCCEEDED(stored)) test = row;
    return Code(stored);
}

HRESULT CFcfvDBIF::SetSpcReferenceKD(const KnownDensityTest& test, SpcReference reference) {
    if (reference == SpcReference::Keep) return S_OK;
    // An expression that is true for the N oldest or newest tests of this sensor and fluid. It
    // appears twice in the statement, and the numbered parameters let three values serve all
    // places.
    const CString chosen = L"(idTestInfoRec IN (SELECT idTestInfoRec FROM tblTestInfo_KD" + kHistoryKD +
                           (reference == SpcReference::FirstN ? kOldestFirst : kNewestFirst) + L"))";
    const CDBVariant values[] = {StoredFluid(test.txtTestFluid), test.txtSensorSerial, test.nlSPCRefNumRecs};
    // Sets the flag on the chosen tests and clears it on the rest of the history. With LastN, N =
    // 3 and a fifth test added, the second oldest loses its flag. IS NOT also catches empty flags
    // and spares rows that are already right.
    return m_db.ExecuteSQL(
        L"UPDATE tblTestInfo_KD SET bSPCRef = " + chosen + kHistoryKD + L" AND bSPCRef IS NOT " + chosen, values);
}

DWORD CFcfvDBIF::AddTestInfoSI(StructuralIntegrityTest& test) {
    const HRESULT stored = m_db.Transact([&] {
        // The fluid goes in before the test, so the last inserted id, read after the transaction,
        // is that of the test.
        const HRESULT result = AddTestFluid(test.txtTestFluid);
        return SUCCEEDED(result) ? TestRows<StructuralIntegrityTest>(m_db).Add(test) : result;
    });
    if (SUCCEEDED(stored)) test.idTestInfoRec = LONG(m_db.GetLastInsertId());
    return Code(stored);
}

HRESULT CFcfvDBIF::AddTestFluid(const CString& name) {
    // The list holds names in the user's language, so a translated fluid already stored under
    // another spelling isn't added again.
    if (name.empty() || std::ranges::count(GetTestFluids(), name)) return S_OK;
    const CDBVariant values[] = {m_language, name};
    return m_db.ExecuteSQL(L"INSERT INTO tlkpTestFluid (idLanguage, txtFluidName) VALUES (?, ?)", values);
}

std::vector<CString> CFcfvDBIF::GetTestFluids() {
    // Names are translated before they enter the set, so two spellings of one fluid become a
    // single entry.
    std::set<CString> names;
    for (const CString& fluid : Texts(L"SELECT txtFluidName FROM tlkpTestFluid")) names.insert(ShownFluid(fluid));
    std::vector<CString> sorted(names.begin(), names.end());
    std::ranges::stable_sort(sorted, BlindToCase());
    return sorted;
}
std::vector<CString> CFcfvDBIF::GetUncertaintyLimits() {
    // Sorted as text, which agrees with the numeric order while there is one digit before the
    // point; '10.0' would come before '2.0'.
    return Texts(L"SELECT txtUncertaintyLimitVal FROM tlkpUncertaintyLimit ORDER BY 1");
}

// A failed query and one without rows both give an empty list. An error while stepping ends the
// list early, and a value that can't be read as text is skipped.
std::vector<CString> CFcfvDBIF::Texts(std::wstring_view sql) {
    std::vector<CString> texts;
    Statement rows;
    if (FAILED(rows.Prepare(m_db, sql))) return texts;
    for (CString text; rows.Step() == S_OK;)
        if (SUCCEEDED(rows.Get(0, text))) texts.push_back(text);
    return texts;
}
