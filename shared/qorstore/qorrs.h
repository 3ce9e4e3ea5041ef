// A record set that answers the client's result codes.
#pragma once
#include "platform/data/recordset.h"

class QorRS : public CRecordset {
public:
    /// Without an open database it opens the configuration of the HART server (`hart` not 0) or of the Modbus server.
    explicit QorRS(CDatabase* database = nullptr, int hart = 0) : CRecordset(database), m_hart(hart) {}
    CString GetDefaultConnect() override;
    void Close() override;  ///< also forgets the bound members

    DWORD QorOpen(UINT type, std::wstring_view sql);
    DWORD QorEdit();    ///< QOR_E_NO_RECORDS at the end
    DWORD QorUpdate();  ///< likewise
    DWORD QorMoveNext();
    DWORD QorGetFieldValue(std::wstring_view column, CDBVariant&);  ///< a text ends at its first null character
    DWORD QorGetFieldValue(int column, CDBVariant&);
    DWORD QorGetFieldValue(std::wstring_view column, CString&);  ///< 0 without a change when there are no columns
    DWORD QorGetFieldValue(int column, CString&);
    DWORD QorGetFieldName(int column, CString&);

private:
    int m_hart;
};
