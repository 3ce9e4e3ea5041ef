#include "platform/opc/tableloader.h"

HRESULT LoadTable(const CDatabase& database, const CString& name, int columns,
                  const std::function<HRESULT(COPCRecord&)>& onRecord) {
    Statement rows;
    HRESULT h = rows.OpenTable(database, name, columns);
    while (h == S_OK && (h = rows.Step()) == S_OK) {
        COPCRecord record(rows);
        h = onRecord(record);
        if (SUCCEEDED(h)) h = record.GetStatus();
    }
    return FAILED(h) ? h : S_OK;
}
