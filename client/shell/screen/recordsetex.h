#pragma once
#include "platform/data/recordset.h"

/// The client's record sets: any column as text, whatever its type and length. NULL is an empty text.
class CRecordsetEx : public CRecordset {
public:
    using CRecordset::CRecordset;
    using CRecordset::GetFieldValue;
    /// DB_E_NOTFOUND: no column has this name.
    HRESULT GetFieldValue(std::wstring_view column, CString& text) const {
        return GetFieldValue(GetFieldIndexByName(column), text);
    }
};
