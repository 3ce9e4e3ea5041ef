// Reads a table of the configuration database row by row; columns are known by their position.
#pragma once
#include "platform/data/statement.h"
#include <concepts>
#include <functional>

/// One row, read from left to right. Whole numbers keep the low bits that their field has room for.
class COPCRecord {
public:
    explicit COPCRecord(const Statement& rows) : m_rows(rows) {}
    template <class... T>
    void Read(T&... fields) {
        (Get(fields), ...);
    }
    void Skip(int columns = 1) { m_column += columns; }
    HRESULT GetStatus() const { return m_status; }  ///< a failure when a value was missing or didn't convert

private:
    template <class T>
    void Get(T& field) {
        HRESULT h = S_OK;
        if constexpr (std::integral<T> && !std::same_as<T, bool>) {
            LONG number = 0;
            h = m_rows.Get(m_column, number);
            field = static_cast<T>(number);
        } else {
            h = m_rows.Get(m_column, field);
        }
        ++m_column;
        if (SUCCEEDED(m_status)) m_status = h;
    }
    const Statement& m_rows;
    int m_column = 0;
    HRESULT m_status = S_OK;
};

class COPCTableLoader {
public:
    explicit COPCTableLoader(const CDatabase& database) : m_database(database) {}
    /// Hands every row to `onRecord`, in the table's order; the first failure ends the load. The table must have at
    /// least so many columns.
    HRESULT Load(const CString& table, int columns, const std::function<HRESULT(COPCRecord&)>& onRecord) const;

private:
    const CDatabase& m_database;
};
