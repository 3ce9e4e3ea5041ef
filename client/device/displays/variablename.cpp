#include "client/device/displays/variablename.h"
#include "client/device/connection/session.h"
#include "shared/qorstore/clientdatabase.h"

CString NameOfVariable(int code) {
    const ClientDatabase* database = Session().GetClientDatabase();
    return database ? database->GetNameEvenIfHidden(L"ProcessVariable", code) : CString();
}
