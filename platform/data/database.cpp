#include "platform/data/database.h"
#include "platform/base/folder.h"
#include "platform/base/registry.h"
#include "platform/base/resource.h"
#include "platform/data/statement.h"
#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

static std::optional<CString> NamedInSettings(std::wstring_view name) {
    return CRegKey(L"HKEY_CURRENT_USER\\SOFTWARE\\ODBC\\ODBC.INI\\" + CString(name)).GetText(L"Database");
}
std::filesystem::path DataSourceFile(std::wstring_view name) {
    if (const auto file = NamedInSettings(name)) return ToUtf8(*file);
    return ProgramFolder().parent_path() / "data" / (ToUtf8(name) + ".db");
}
std::filesystem::path UserDataSourceFile(std::wstring_view name) {
    if (const auto file = NamedInSettings(name)) return ToUtf8(*file);
    return UserDataFolder() / (ToUtf8(name) + ".db");
}

HRESULT CDatabase::OpenEx(std::wstring_view connect) {
    constexpr std::wstring_view key = L"DSN=";
    // From "ODBC;DSN=Plant;UID=x" this finds 5, drops 9 characters and cuts at the next semicolon,
    // which leaves "Plant". Without a semicolon the whole rest is the name.
    const std::size_t at = connect.find(key);
    if (at == connect.npos) return E_INVALIDARG;
    connect.remove_prefix(at + key.size());
    return OpenFile(DataSourceFile(connect.substr(0, connect.find(L';'))));
}

HRESULT CDatabase::OpenFile(const std::filesystem::path& file) { return Open(file, SQLITE_OPEN_READWRITE); }
HRESULT CDatabase::OpenOrCreate(const std::filesystem::path& file) {
    if (!file.is_absolute()) return E_INVALIDARG;  // some other names mean a database that is gone when it is closed
    if (const int made = ::OpenOrCreate(file, O_RDWR | O_EXCL, 0644); made >= 0) close(made);
    const HRESULT opened = Open(file, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
    const HRESULT whole = SUCCEEDED(opened) ? Check() : opened;
    if (FAILED(whole)) Close();
    return whole;
}
/// What is damaged may read as if it weren't there.
HRESULT CDatabase::Check() {
    Statement check;
    CString verdict;
    // The 1 ends the check at the first fault. A sound database answers with a single row, "ok".
    HRESULT result = check.Prepare(*this, L"PRAGMA integrity_check(1)");
    if (SUCCEEDED(result)) result = check.Step();
    if (SUCCEEDED(result)) result = check.Get(0, verdict);
    return SUCCEEDED(result) && verdict != L"ok" ? ERROR_FILE_CORRUPT : result;
}

HRESULT CDatabase::Open(const std::filesystem::path& file, int flags) {
    constexpr int kWaitForOthers = 2000;  // ms
    Close();
    sqlite3* db = nullptr;
    const int opened = sqlite3_open_v2(file.c_str(), &db, flags, nullptr);
    // SQLite usually hands out a connection even when opening fails, and it must be closed too, so
    // it gets its owner before the result is looked at.
    const std::shared_ptr<sqlite3> owner(db, sqlite3_close_v2);
    if (opened != SQLITE_OK) return opened == SQLITE_NOMEM ? E_OUTOFMEMORY : E_FAIL;
    m_db = owner;
    sqlite3_busy_timeout(db, kWaitForOthers);
    const HRESULT readable = ExecuteSQL(L"PRAGMA schema_version");  // nothing has been read until now
    if (FAILED(readable)) Close();
    return readable;
}

HRESULT CDatabase::ExecuteSQL(std::wstring_view sql, std::span<const CDBVariant> values) {
    Statement statement;
    // Rows are stepped over and dropped; S_FALSE marks the end and becomes S_OK for the caller.
    HRESULT result = statement.Prepare(*this, sql, values);
    while (result == S_OK) result = statement.Step();
    return result == S_FALSE ? S_OK : result;
}

std::int64_t CDatabase::GetLastInsertId() const { return m_db ? sqlite3_last_insert_rowid(m_db.get()) : 0; }

HRESULT CDatabase::Transact(const std::function<HRESULT()>& work) {
    // IMMEDIATE takes the write lock at once, not at the first change halfway through the work.
    // SQLite refuses a BEGIN inside a transaction, so calls can't be nested.
    HRESULT result = ExecuteSQL(L"BEGIN IMMEDIATE");
    if (FAILED(result)) return result;
    try {
        result = work();
    } catch (...) {
        ExecuteSQL(L"ROLLBACK");
        throw;
    }
    if (SUCCEEDED(result)) result = ExecuteSQL(L"COMMIT");
    // A COMMIT that fails can leave the transaction open, so it is rolled back too. The caller
    // gets the first failure, not the outcome of the rollback.
    if (FAILED(result)) ExecuteSQL(L"ROLLBACK");
    return result;
}
