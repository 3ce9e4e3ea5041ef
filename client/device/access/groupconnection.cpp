/*
 * Keeps the one connection that CurrentConnection() hands out: the constructor enters it and the
 * destructor clears it, so a call outside its lifetime fails the assertion.
 */
#include "client/device/access/groupconnection.h"
#include <cassert>

static GroupConnection* g_connection = nullptr;
GroupConnection& CurrentConnection() {
    assert(g_connection);
    return *g_connection;
}
bool IsHartProtocol() { return CurrentConnection().IsHart(); }

GroupConnection::GroupConnection() { g_connection = this; }
GroupConnection::~GroupConnection() { g_connection = nullptr; }

bool GroupConnection::IsListedDataItem(const CString& shortName) const {
    CString name;
    return FindDataItem(shortName, L"Name", name);
}
