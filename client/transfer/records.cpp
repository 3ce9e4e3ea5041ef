/*
 * Reads from the client database which registers a transfer may touch and, over HART, which field
 * carries each. The lookups by ID are filled first and the list of registers is walked last,
 * because Field reads from the row at which the running Walk stands. Walks must therefore follow
 * one another and never be nested.
 */
#include "client/transfer/records.h"
#include "client/device/connection/session.h"
#include "client/transfer/values.h"
#include "shared/qorstore/clientdatabase.h"

namespace {
using Lookup = std::map<CString, CString>;

// A field that can't be read gives an empty text.
CString Field(const wchar_t* name) {
    const ClientDatabase& db = *Session().GetClientDatabase();
    CString text;
    db.GetFieldValue(name, text, db.GetActiveTableIterator());
    return text;
}
template <class Visit>
void Walk(const wchar_t* table, Visit visit) {
    ClientDatabase& db = *Session().GetClientDatabase();
    for (DWORD end = db.GetFirstRecord(table); !end; end = db.GetNextRecord()) visit();
}

/// By the register's ID. A row for every type wins over the model's own.
Lookup HartFieldIds(Direction direction) {
    const bool load = direction == Direction::Load;
    const CString ownType = std::to_wstring(Session().GetDeviceTypeCode());
    Lookup ids;
    Walk(load ? L"HartDownload" : L"HartUpload", [&] {
        const CString type = Field(L"DevType"), modbusId = Field(L"ModbusID");
        // A row of type 999 overwrites what is there, while one of the model's own type only fills
        // a gap, so the order of the rows doesn't matter between the two.
        if (type == L"999" || (type == ownType && !ids.contains(modbusId)))
            ids[modbusId] = Field(load ? L"HartReadID" : L"HartWriteID");
    });
    return ids;
}
}  // namespace

std::vector<TransferRecord> ReadTransferRecords(Direction direction) {
    constexpr int kFirstRegister = 14293;  // HART fields have the numbers below
    Lookup fieldIds, itemIds;
    if (Session().IsHart()) {
        fieldIds = HartFieldIds(direction);
        Walk(L"DataItems", [&] { itemIds[Field(L"ID")] = L"COM1." + Field(L"Name"); });
    }
    std::vector<TransferRecord> records;
    Walk(L"ModbusUploadDownloadDataItems", [&] {
        if (!ParseWhole(Field(L"ID"), kFirstRegister, INT32_MAX) || Field(L"bDownload") != L"Yes") return;
        // An ID that isn't in the lookup gives an empty text. Over Modbus both lookups are empty,
        // so the records carry names only.
        const CString& fieldId = fieldIds[Field(L"ID")];
        records.push_back({Field(L"Name"), fieldId, itemIds[fieldId]});
    });
    return records;
}
