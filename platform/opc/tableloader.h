// Reads a table of the configuration database row by row; columns are known by their position.
#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"
#include <concepts>

class CDatabase;

/// One row, read from left to right. Whole numbers keep the low bits that their field has room for.
class COPCRecord {
public:
    template <class... T>
    void Read(T&... fields) {
        (Get(fields), ...);
    }
    void Skip(int columns = 1) { m_column += columns; }

private:
    friend class COPCTableLoader;
    LONG GetNumber();
    void Get(bool& field) { field = GetNumber() != 0; }
    void Get(double& field);
    void Get(CString& field);
    template <std::integral T>
    void Get(T& field) {
        field = static_cast<T>(GetNumber());
    }
    void* m_rows = nullptr;
    int m_column = 0;
    HRESULT m_status = S_OK;  // of the first value that didn't convert
};

class COPCTableLoader {
public:
    virtual ~COPCTableLoader() = default;
    /// Every row goes to OnRecord, in the table's order; the first failure ends the load. The table must have at
    /// least so many columns.
    HRESULT Load(CDatabase&, const CString& table, int columns);

protected:
    virtual HRESULT OnRecord(COPCRecord&) = 0;
};
