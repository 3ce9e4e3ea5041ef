// Databases are SQLite files. A data source name leads to one through the settings.
#pragma once
#include "platform/base/types.h"
#include "platform/data/dbvariant.h"
#include <filesystem>
#include <functional>
#include <memory>
#include <span>

struct sqlite3;

inline constexpr HRESULT DB_E_BADORDINAL = HR(0x80040E55),  ///< fewer columns than asked for
    DB_E_CANTCONVERTVALUE = HR(0x80040E07),                 ///< NULL, or of another type than wanted
    DB_E_DATAOVERFLOW = HR(0x80040E57),                     ///< a number or a text too large for its place
    DB_E_ERRORSINCOMMAND = HR(0x80040E14),                  ///< a statement that doesn't fit the database
    DB_E_NOTABLE = HR(0x80040E37),
                         DB_E_NOTFOUND = HR(0x80040E19),  ///< no such field or row
    DB_E_READONLY = HR(0x80040E94);

/// The file of a data source: what the settings say ("Database" under HKEY_CURRENT_USER\SOFTWARE\ODBC\ODBC.INI\<name>),
/// else the one that came with the program.
std::filesystem::path DataSourceFile(std::wstring_view name);
/// The same for a database that the user fills: without a setting it lies in his own data folder.
std::filesystem::path UserDataSourceFile(std::wstring_view name);

class CDatabase {
public:
    /// "DSN=NewCorvaneDB", as a data source is named everywhere; "ODBC;" may stand before it.
    HRESULT OpenEx(std::wstring_view connect);
    HRESULT OpenFile(const std::filesystem::path&);      ///< it must exist
    HRESULT OpenOrCreate(const std::filesystem::path&);  ///< ERROR_FILE_CORRUPT: it is damaged, or no database
    bool IsOpen() const { return m_db != nullptr; }
    void Close() { m_db.reset(); }

    /// The values take the places of the statement's question marks: nothing from outside belongs into its text.
    HRESULT ExecuteSQL(std::wstring_view sql, std::span<const CDBVariant> values = {});
    std::int64_t GetLastInsertId() const;  ///< the key of the row that was added last through this object
    /// All that `work` changes is kept or, when it fails or throws or the program is killed, none of it.
    HRESULT Transact(const std::function<HRESULT()>& work);

private:
    friend class Statement;
    HRESULT Open(const std::filesystem::path&, int flags);
    HRESULT Check();
    std::shared_ptr<sqlite3> m_db;  // shared with the statements
};
