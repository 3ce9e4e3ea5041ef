/*
 * Steps through a table and wraps each row in a fresh record for the callback, stopping at the
 * first failure.
 */
#include "platform/opc/tableloader.h"
#include "platform/base/debug.h"

HRESULT COPCTableLoader::Load(const CString& table, int columns,
                              const std::function<HRESULT(COPCRecord&)>& onRecord) const {
    Statement rows;
    HRESULT h = rows.OpenTable(m_database, table, columns);
    if (FAILED(h)) OutputDebugString(Format(L"Failed opening loader for \"%s\" in DBExchange.", table));
    while (h == S_OK && (h = rows.Step()) == S_OK) {
        COPCRecord record(rows);
        h = onRecord(record);
        // Checked only after the callback, because its reads are what set the record's status.
        if (SUCCEEDED(h)) h = record.GetStatus();
    }
    return FAILED(h) ? h : S_OK;
}
