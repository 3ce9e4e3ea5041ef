// A query on its way through its rows. Columns count from 0.
#pragma once
#include "platform/data/database.h"
#include <vector>

struct sqlite3_stmt;

class Statement {
public:
    HRESULT Prepare(const CDatabase&, std::wstring_view sql, std::span<const CDBVariant> values = {});
    /// All rows of a table in its order, for reading by position. DB_E_BADORDINAL: it has fewer columns than that.
    HRESULT OpenTable(const CDatabase&, std::wstring_view name, int columns);
    HRESULT Step();     ///< S_OK: on a row; S_FALSE: there is none left
    HRESULT Restart();  ///< before the first row, with the same values
    void Close() { m_stmt.reset(); }
    bool IsOpen() const { return m_stmt != nullptr; }

    int Columns() const { return int(m_types.size()); }
    CString ColumnName(int) const;
    bool IsNull(int) const;
    HRESULT Get(int, CDBVariant&) const;  ///< typed as the column is declared
    // NULL and values of another type are refused; a text takes numbers too.
    HRESULT Get(int, LONG&) const;
    HRESULT Get(int, bool&) const;
    HRESULT Get(int, float&) const;
    HRESULT Get(int, double&) const;
    HRESULT Get(int, CString&, std::size_t maxLength = CString::npos) const;  ///< a longer text is refused

    /// Where the first column comes from, and which column is the key of that table (-1: none).
    struct Source {
        CString table;
        int key = -1;
    };
    Source FindSource() const;
    CString SourceColumn(int) const;  ///< its name in the table

private:
    std::shared_ptr<sqlite3> m_db;
    std::shared_ptr<sqlite3_stmt> m_stmt;
    std::vector<DBVariantType> m_types;  // DBVT_NULL: as the value is stored
};
