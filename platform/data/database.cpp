#include "platform/data/database.h"
#include "platform/base/folder.h"
#include "platform/base/registry.h"
#include "platform/base/resource.h"
#include "platform/data/statement.h"
#include <sqlite3.h>

std::filesystem::path DataSourceFile(std::wstring_view name) {
    const CRegKey source(L"HKEY_CURRENT_USER\\SOFTWARE\\ODBC\\ODBC.INI\\" + CString(name));
    if (const auto file = source.GetText(L"Database")) return ToUtf8(*file);
    return ProgramFolder().parent_path() / "data" / (ToUtf8(name) + ".db");
}

HRESULT CDatabase::OpenEx(std::wstring_view connect) {
    constexpr std::wstring_view key = L"DSN=";
    const std::size_t at = connect.find(key);
    if (at == connect.npos) return E_INVALIDARG;
    connect.remove_prefix(at + key.size());
    return OpenFile(DataSourceFile(connect.substr(0, connect.find(L';'))));
}

HRESULT CDatabase::OpenFile(const std::filesystem::path& file) {
    Close();
    sqlite3* db = nullptr;
    const int opened = sqlite3_open_v2(file.c_str(), &db, SQLITE_OPEN_READWRITE, nullptr);
    const std::shared_ptr<sqlite3> owner(db, sqlite3_close_v2);
    if (opened != SQLITE_OK) return opened == SQLITE_NOMEM ? E_OUTOFMEMORY : E_FAIL;
    m_db = owner;
    const HRESULT readable = ExecuteSQL(L"PRAGMA schema_version");  // nothing has been read until now
    if (FAILED(readable)) Close();
    return readable;
}

HRESULT CDatabase::ExecuteSQL(std::wstring_view sql, std::span<const CDBVariant> values) {
    Statement statement;
    HRESULT result = statement.Prepare(*this, sql, values);
    while (result == S_OK) result = statement.Step();
    return result == S_FALSE ? S_OK : result;
}
