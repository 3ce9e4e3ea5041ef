/*
 * Answers questions about loggable variables from two SQLite databases, the shipped one and the
 * user's favourites. Nearly all lookups run through Select, which fits its query to the columns
 * that the table really has; Translate joins a table with itself instead. Both hold m_lock while
 * they query, and ColumnsOf counts on its caller to hold it, since it fills a shared cache. An
 * error in a query looks like a result without rows.
 */
#include "client/logging/variables/database.h"
#include "client/shell/screen/recordsetex.h"
#include <cwchar>

namespace {
// Reads leading digits and ignores the rest: "12.5" gives 12, an empty text 0.
int Number(const CString& text) { return int(std::wcstol(text.c_str(), nullptr, 10)); }

// Binds the values to the question marks in their order. An error ends the loop, and the texts
// read before it are kept.
std::vector<CString> FirstColumn(CDatabase& db, const CString& sql, std::span<const CDBVariant> values) {
    std::vector<CString> texts;
    CRecordsetEx rows(&db);
    if (!db.IsOpen()) return texts;
    for (HRESULT h = rows.Open(CRecordset::forwardOnly, sql, values); SUCCEEDED(h) && !rows.IsEOF();
         h = rows.MoveNext())
        rows.GetFieldValue(0, texts.emplace_back());
    return texts;
}
}  // namespace

std::filesystem::path FavoritesFile() { return UserDataSourceFile(L"DataLoggerFavorites"); }

CDataLoggerDB::CDataLoggerDB(CDatabase& shipped, int language, int deviceType, int revision)
    : m_shipped(shipped), m_language(language), m_deviceType(deviceType), m_revision(revision) {
    // If the file can't be opened, the program goes on without favourites: FirstColumn finds the
    // database closed and returns nothing.
    if (SUCCEEDED(m_favorites.OpenOrCreate(FavoritesFile())))
        m_favorites.ExecuteSQL(L"CREATE TABLE IF NOT EXISTS Favorites (Name TEXT, LangID INT)");
}

// Asks for a table's columns once and remembers them. A missing table is remembered too, as an
// empty set, so a table created later would not be noticed.
const std::set<CString>& CDataLoggerDB::ColumnsOf(const CString& table) {
    const auto [known, isNew] = m_columns.try_emplace(table);
    const CDBVariant name[] = {table};
    if (isNew)
        for (const CString& column : FirstColumn(Holder(table), L"SELECT name FROM pragma_table_info(?)", name))
            known->second.insert(column);
    return known->second;
}
std::vector<CString> CDataLoggerDB::Select(const CString& table, const CString& column, const CString& keyColumn,
                                           const CDBVariant& key) {
    const std::lock_guard lock(m_lock);
    const std::set<CString>& columns = ColumnsOf(table);
    // SQL can't bind names of tables or columns as values, so they become part of the text. Only
    // columns that the table has get that far, and an unknown table has none.
    if (!columns.contains(column) || (!keyColumn.empty() && !columns.contains(keyColumn))) return {};
    // The condition that is always true lets every further one begin with AND.
    CString sql = L"SELECT " + column + L" FROM " + table + L" WHERE 1";
    std::vector<CDBVariant> values;
    const auto where = [&](const CString& condition, const CDBVariant& value) {
        sql += L" AND " + condition;
        values.push_back(value);
    };
    if (!keyColumn.empty()) where(keyColumn + L" = ?", key);
    if (columns.contains(L"LangID") && table != kFavorites) where(L"LangID = ?", m_language);
    // Rows with the type 999 fit whatever transmitter is connected. BETWEEN includes both ends:
    // revision 30 fits a row from 30 to 40.
    if (columns.contains(L"DeviceType")) {
        where(L"DeviceType IN (999, ?)", m_deviceType);
        where(L"? BETWEEN RevisionMin AND RevisionMax", m_revision);
    }
    // The order of the rows matters: Lookup takes the first of several, and HartCommandGroup
    // divides a command's parameters into slots by their position.
    return FirstColumn(Holder(table), sql + L" ORDER BY rowid", values);
}
// The empty key column leaves out the condition on a key, so all rows that fit the transmitter are
// listed.
std::vector<CString> CDataLoggerDB::ListValues(const CString& table, const CString& column) {
    return Select(table, column, {}, {});
}
CString CDataLoggerDB::Lookup(const CString& table, const CString& keyColumn, const CDBVariant& key,
                              const CString& column) {
    const std::vector<CString> found = Select(table, column, keyColumn, key);
    return found.empty() ? CString() : found.front();
}

/// A variable's rows differ in their names and languages only.
CString CDataLoggerDB::Translate(const CString& name, int language) {
    // The row "given" has the known name, "wanted" is the same variable in the other language.
    // They are matched by the columns below, as no common id is used.
    CString sql = L"SELECT wanted.Name FROM AllVars given JOIN AllVars wanted ON wanted.LangID = ?";
    // IS also matches two NULLs, where = would drop the row.
    for (const wchar_t* column : {L"ModbusRegName", L"Mask", L"HartWriteValue", L"HartCommandPath", L"OptionalVariable",
                                  L"DeviceType", L"RevisionMin"})
        sql += Format(L" AND wanted.%s IS given.%s", column, column);
    // One spelling may occur in several languages. A row that is already in the wanted language
    // sorts first, so a name that needs no translation comes back as it is.
    sql +=
        L" WHERE given.Name = ? AND given.DeviceType IN (999, ?) AND ? BETWEEN given.RevisionMin AND "
        L"given.RevisionMax ORDER BY given.LangID = wanted.LangID DESC";
    // Follows the question marks: the first belongs to the JOIN, the others to WHERE.
    const CDBVariant values[] = {language, name, m_deviceType, m_revision};
    const std::lock_guard lock(m_lock);
    const std::vector<CString> found = FirstColumn(m_shipped, sql, values);
    return found.empty() ? name : found.front();
}
int CDataLoggerDB::GetHartWriteValue(const CString& name) { return Number(Variable(name, L"HartWriteValue")); }
int CDataLoggerDB::GetMask(const CString& name) { return Number(Variable(name, L"Mask")); }
// Keeps "no option needed" apart from the code 0, which Number would give for an empty text.
std::optional<int> CDataLoggerDB::GetOptionalVariable(const CString& name) {
    const CString code = Variable(name, L"OptionalVariable");
    return code.empty() ? std::nullopt : std::optional(Number(code));
}
CString CDataLoggerDB::GetModbusUnitsRegName(const CString& name) {
    return Lookup(L"ModbusUnitsRegs", L"Name", name, L"ModbusUnitsRegName");
}
CString CDataLoggerDB::GetModbusSpecialUnitsRegName(const CString& unitsRegister) {
    return Lookup(L"ModbusSpecialUnits", L"ModbusUnitsRegName", unitsRegister, L"ModbusSpecialUnitsRegName");
}
CString CDataLoggerDB::GetConversionTableName(const CString& unitsRegister) {
    return Lookup(L"ModbusUnitsConversionTable", L"ModbusRegName", unitsRegister, L"TableName");
}
int CDataLoggerDB::GetCommandVarCount(const CString& pathWithDot) {
    return Number(Lookup(L"HartCommands", L"Command", pathWithDot, L"VarCount"));
}
CString CDataLoggerDB::GetParameterType(const CString& command, const CString& parameter) {
    return Lookup(command, L"Parameters", parameter, L"Type");
}
CString CDataLoggerDB::GetParameters(const CString& command, const CString& name) {
    return Lookup(command, L"Name", name, L"Parameters");
}

HRESULT CDataLoggerDB::InsertFavorite(const CString& name) {
    const CDBVariant row[] = {name, m_language};
    return m_favorites.ExecuteSQL(L"INSERT INTO Favorites (Name, LangID) VALUES (?, ?)", row);
}
HRESULT CDataLoggerDB::DeleteFavorite(const CString& name) {
    // The language is left out, so the name goes from the favourites whichever language it was
    // added in.
    const CDBVariant row[] = {name};
    return m_favorites.ExecuteSQL(L"DELETE FROM Favorites WHERE Name = ?", row);
}
