/*
 * Runs a query through m_rows and copies the current row into the members that a derived class
 * bound in m_fields, matching them by position. Open, MoveFirst and MoveNext go through Step,
 * which decides whether there is a current row and drops a change that was begun. AddNew and Edit
 * note the kind of change; Update then turns the bound members into an INSERT or UPDATE, while
 * Delete needs just the key of the current row. Changes run as SQL commands of their own beside
 * the open query.
 */
#include "platform/data/recordset.h"
#include <limits>
#include <utility>

template <class T>
static T Null() {
    if constexpr (std::is_same_v<T, float>) return std::numeric_limits<float>::quiet_NaN();
    // Value initialization gives 0, false, an empty text or a TIMESTAMP of zeros.
    return {};
}

HRESULT CRecordset::Open(UINT, std::wstring_view sql, std::span<const CDBVariant> values) {
    HRESULT result = S_OK;
    // Database() falls back to m_own when the given database is missing or closed, so once m_own
    // is open the next line gets it from the same call.
    if (!Database().IsOpen()) result = m_own.OpenEx(GetDefaultConnect());
    if (SUCCEEDED(result)) result = m_rows.Prepare(Database(), sql, values);
    return SUCCEEDED(result) ? Step() : result;
}

void CRecordset::Close() {
    m_rows.Close();
    m_own.Close();
    m_onRow = false;
    m_change = Change::None;
}

HRESULT CRecordset::Step() {
    const HRESULT result = m_rows.Step();
    // The end of the rows is S_FALSE from the statement and becomes S_OK here with m_onRow false.
    // An error leaves no current row either.
    m_onRow = result == S_OK;
    m_change = Change::None;
    return m_onRow ? ReadFields() : result == S_FALSE ? S_OK : result;
}
HRESULT CRecordset::MoveFirst() {
    const HRESULT result = m_rows.Restart();
    return SUCCEEDED(result) ? Step() : result;
}
// SQLite begins a finished statement again when it is stepped once more, so the end must be caught
// here.
HRESULT CRecordset::MoveNext() { return m_onRow ? Step() : DB_E_NOTFOUND; }

HRESULT CRecordset::ReadFields() {
    HRESULT result = S_OK;
    for (int column = 0; column < int(m_fields.size()) && SUCCEEDED(result); ++column)
        result = std::visit(
            [&](auto* member) -> HRESULT {
                using T = std::decay_t<decltype(*member)>;
                *member = Null<T>();
                // More bound members than columns fail the whole row, unlike a value that can't be
                // converted.
                if (column >= GetODBCFieldCount()) return DB_E_BADORDINAL;
                if (m_rows.IsNull(column)) return S_OK;
                HRESULT read = S_OK;
                // TIMESTAMP has no Get of its own and goes through the variant. A column not
                // declared DATETIME yields another alternative, and the member keeps its zeros.
                if constexpr (!std::is_same_v<T, TIMESTAMP>) {
                    read = m_rows.Get(column, *member);
                } else {
                    CDBVariant value;
                    read = m_rows.Get(column, value);
                    if (const T* time = std::get_if<T>(&value)) *member = *time;
                }
                // Get may have written a cut-off number before it failed: 4294967297 leaves 1 in a
                // LONG. The member is therefore reset once more and the loop goes on.
                if (read != DB_E_CANTCONVERTVALUE && read != DB_E_DATAOVERFLOW) return read;
                *member = Null<T>();
                return S_OK;
            },
            m_fields[std::size_t(column)]);
    return result;
}

int CRecordset::GetFieldIndexByName(std::wstring_view name) const {
    for (int i = 0; i < GetODBCFieldCount(); ++i)
        if (GetODBCFieldName(i) == name) return i;
    return -1;
}

HRESULT CRecordset::GetFieldValue(int column, CDBVariant& value) const {
    return m_onRow && column >= 0 && column < GetODBCFieldCount() ? m_rows.Get(column, value) : DB_E_NOTFOUND;
}
HRESULT CRecordset::GetFieldValue(int column, CString& value) const {
    if (!m_onRow || column < 0 || column >= GetODBCFieldCount()) return DB_E_NOTFOUND;
    value.clear();
    return m_rows.IsNull(column) ? S_OK : m_rows.Get(column, value);
}

HRESULT CRecordset::AddNew() {
    // The table is empty when the columns come from several tables or from expressions. No current
    // row is needed here.
    if (m_fields.empty() || m_rows.FindSource().table.empty()) return DB_E_READONLY;
    for (const Field& field : m_fields) std::visit([]<class T>(T* member) { *member = Null<T>(); }, field);
    m_change = Change::Add;
    return S_OK;
}
HRESULT CRecordset::Edit() {
    if (!m_onRow) return DB_E_NOTFOUND;
    if (m_fields.empty() || m_rows.FindSource().key < 0) return DB_E_READONLY;
    m_change = Change::Edit;
    return S_OK;
}

HRESULT CRecordset::Update() {
    // The change is used up before anything can fail, so another Update needs a new AddNew or
    // Edit.
    const Change change = std::exchange(m_change, Change::None);
    if (change == Change::None) return E_UNEXPECTED;
    const Statement::Source source = m_rows.FindSource();
    CString names, marks;
    std::vector<CDBVariant> values;
    for (int i = 0; i < int(m_fields.size()); ++i) {
        if (i == source.key) continue;
        // The comma depends on the values so far and not on i, because the skipped key may be
        // column 0. An edit of Name and Size after such a key gives "Name" = ?, "Size" = ?.
        const CString name = L"\"" + m_rows.SourceColumn(i) + L"\"", comma = values.empty() ? L"" : L", ";
        names += comma + name + (change == Change::Edit ? L" = ?" : L"");
        marks += comma + L"?";
        std::visit([&](auto* member) { values.emplace_back(*member); }, m_fields[std::size_t(i)]);
    }
    const CString table = L"\"" + source.table + L"\"";
    if (change == Change::Add)
        return Database().ExecuteSQL(L"INSERT INTO " + table + L" (" + names + L") VALUES (" + marks + L")", values);
    values.emplace_back();
    // The key is read from the current row, not from its bound member, and comes last to meet the
    // marker in WHERE. Changing the bound key member has no effect.
    const HRESULT result = m_rows.Get(source.key, values.back());
    const CString where = L" WHERE \"" + m_rows.SourceColumn(source.key) + L"\" = ?";
    return SUCCEEDED(result) ? Database().ExecuteSQL(L"UPDATE " + table + L" SET " + names + where, values) : result;
}

HRESULT CRecordset::Delete() {
    const Statement::Source source = m_rows.FindSource();
    if (!m_onRow) return DB_E_NOTFOUND;
    if (source.key < 0) return DB_E_READONLY;
    CDBVariant key;
    const HRESULT result = m_rows.Get(source.key, key);
    const CString sql = L"DELETE FROM \"" + source.table + L"\" WHERE \"" + m_rows.SourceColumn(source.key) + L"\" = ?";
    return SUCCEEDED(result) ? Database().ExecuteSQL(sql, std::span(&key, 1)) : result;
}
