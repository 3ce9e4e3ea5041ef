/*
 * Looks up facts of a process variable by its code, hidden variables included; without a client
 * database the lookup fails and the name stays empty.
 */
#include "client/device/displays/variablename.h"
#include "client/device/connection/session.h"
#include "shared/qorstore/clientdatabase.h"

bool FindFactOfVariable(const wchar_t* table, const wchar_t* field, int code, CString& text) {
    const ClientDatabase* database = Session().GetClientDatabase();
    return database && database->GetEvenIfHidden(table, field, code, text);
}
CString NameOfVariable(int code) {
    CString name;
    FindFactOfVariable(L"ProcessVariable", L"Name", code, name);
    return name;
}
