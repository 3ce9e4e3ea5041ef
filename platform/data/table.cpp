/*
 * Prepares a statement over a whole table in two steps on the same rows object: a lookup in
 * sqlite_master that tells a missing table apart, then the SELECT that replaces it and waits
 * before the first row.
 */
#include "platform/data/table.h"

HRESULT table::Open(const CDatabase& db, std::wstring_view name, int columns, Statement& rows) {
    const CDBVariant wanted[] = {CString(name)};
    HRESULT result = rows.Prepare(db, L"SELECT 1 FROM sqlite_master WHERE name = ? COLLATE NOCASE", wanted);
    if (result == S_OK) result = rows.Step();
    if (result == S_FALSE) result = DB_E_NOTABLE;
    if (result == S_OK) result = rows.Prepare(db, L"SELECT * FROM \"" + CString(name) + L"\"");
    return result == S_OK && rows.Columns() < columns ? DB_E_BADORDINAL : result;
}
