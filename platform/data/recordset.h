// The rows of a query, one current at a time. A derived class binds its members to the columns, in its constructor.
#pragma once
#include "platform/data/statement.h"

class CRecordset {
public:
    enum OpenType : UINT { snapshot = 1, dynaset = 2, forwardOnly = 8 };
    explicit CRecordset(CDatabase* database = nullptr) : m_pDatabase(database) {}
    CRecordset(const CRecordset&) = delete;
    virtual ~CRecordset() = default;

    /// On the given database when that is open, else on one of its own from GetDefaultConnect.
    HRESULT Open(UINT type, std::wstring_view sql, std::span<const CDBVariant> values = {});
    virtual void Close();
    virtual CString GetDefaultConnect() { return {}; }
    bool IsOpen() const { return m_rows.IsOpen(); }
    bool IsEOF() const { return !m_onRow; }
    HRESULT MoveFirst();  ///< runs the query again
    HRESULT MoveNext();   ///< S_OK at the end too: see IsEOF

    int GetODBCFieldCount() const { return m_rows.Columns(); }
    CString GetODBCFieldName(int column) const { return m_rows.ColumnName(column); }
    int GetFieldIndexByName(std::wstring_view name) const;  ///< the first of that name; -1: none
    HRESULT GetFieldValue(int column, CDBVariant&) const;
    HRESULT GetFieldValue(int column, CString&) const;  ///< numbers too; NULL is empty

    /// AddNew or Edit, then new values for the bound members, then Update. All columns must be of one table, and its
    /// key among them; a new row gets its key from the database.
    HRESULT AddNew();
    HRESULT Edit();
    HRESULT Update();
    HRESULT Delete();

    /// A NULL reads as 0 or empty, and so does a damaged value: the row's others are still good. For a float NULL
    /// stands for "not a number", both ways, and is what AddNew begins with.
    using Field = std::variant<LONG*, bool*, float*, double*, TIMESTAMP*, CString*>;

protected:
    std::vector<Field> m_fields;  ///< bound members, in the order of the columns

private:
    enum class Change { None, Add, Edit };
    HRESULT Step();
    HRESULT ReadFields();
    CDatabase& Database() { return m_pDatabase && m_pDatabase->IsOpen() ? *m_pDatabase : m_own; }
    CDatabase* m_pDatabase;
    CDatabase m_own;
    Statement m_rows;
    bool m_onRow = false;
    Change m_change = Change::None;
};
