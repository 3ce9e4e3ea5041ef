/*
 * Wraps the record set so that callers get 0 or one of the client's codes instead of an HRESULT.
 * Columns given by name are turned into an index and passed to the overload that takes one.
 */
#include "shared/qorstore/qorrs.h"
#include "shared/qorfault/resultcodes.h"
#include <algorithm>

namespace {
// Any success code counts as 0, and of the failures only lack of memory keeps a code of its own.
DWORD ToCode(HRESULT result) {
    return SUCCEEDED(result) ? 0 : result == E_OUTOFMEMORY ? QOR_E_OUT_OF_MEMORY : QOR_E_DATABASE_ACCESS;
}
}  // namespace

CString QorRS::GetDefaultConnect() { return m_hart ? L"ODBC;DSN=LoopgateServerDB" : L"ODBC;DSN=BusgateServerDB"; }
void QorRS::Close() {
    CRecordset::Close();
    m_fields.clear();
}

DWORD QorRS::QorOpen(UINT type, std::wstring_view sql) { return ToCode(Open(type, sql)); }
// At the end there is no current record to change, so the base class isn't called.
DWORD QorRS::QorEdit() { return IsEOF() ? QOR_E_NO_RECORDS : ToCode(Edit()); }
DWORD QorRS::QorUpdate() { return IsEOF() ? QOR_E_NO_RECORDS : ToCode(Update()); }
DWORD QorRS::QorMoveNext() { return ToCode(MoveNext()); }

DWORD QorRS::QorGetFieldValue(int column, CDBVariant& value) {
    const HRESULT result = GetFieldValue(column, value);
    // "ab", a null and padding become "ab". Without a null, find gives npos and min keeps the
    // whole length.
    if (auto* text = std::get_if<CString>(&value)) text->resize(std::min(text->size(), text->find(L'\0')));
    return ToCode(result);
}
DWORD QorRS::QorGetFieldValue(std::wstring_view column, CDBVariant& value) {
    return QorGetFieldValue(GetFieldIndexByName(column), value);
}
DWORD QorRS::QorGetFieldValue(int column, CString& text) { return ToCode(GetFieldValue(column, text)); }
DWORD QorRS::QorGetFieldValue(std::wstring_view column, CString& text) {
    return GetODBCFieldCount() ? QorGetFieldValue(GetFieldIndexByName(column), text) : 0;
}
DWORD QorRS::QorGetFieldName(int column, CString& name) {
    const bool known = column >= 0 && column < GetODBCFieldCount();
    name = known ? GetODBCFieldName(column) : CString();
    return known ? 0 : QOR_E_DATABASE_ACCESS;
}
