// The two tables of tests. These lists make the tables, read the rows and write them.
#pragma once
#include "client/verification/records/tests.h"
#include "platform/data/recordset.h"

struct TableColumn {
    CString name;
    CRecordset::Field member;
};
// The key comes first. Stored files depend on the names.
std::vector<TableColumn> ColumnsOf(KnownDensityTest&);
std::vector<TableColumn> ColumnsOf(StructuralIntegrityTest&);
