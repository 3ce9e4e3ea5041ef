#include "client/transfer/records.h"
#include "client/device/connection/session.h"
#include "client/transfer/values.h"
#include "shared/qorstore/clientdatabase.h"

std::vector<TransferRecord> ReadTransferRecords() {
    constexpr int kFirstRegister = 14293;  // HART fields have the numbers below
    ClientDatabase& db = *Session().GetClientDatabase();
    const auto field = [&](const wchar_t* name) {
        CString text;
        db.GetFieldValue(name, text, db.GetActiveTableIterator());
        return text;
    };
    std::vector<TransferRecord> records;
    for (DWORD end = db.GetFirstRecord(L"ModbusUploadDownloadDataItems"); !end; end = db.GetNextRecord())
        if (ParseWhole(field(L"ID"), kFirstRegister, INT32_MAX) && field(L"bDownload") == L"Yes")
            records.push_back({field(L"Name"), field(L"ID")});
    return records;
}

CString FindHartFieldId(const TransferRecord& record, Direction direction) {
    const bool load = direction == Direction::Load;
    CString id;
    for (const CString& type : {CString(L"999"), std::to_wstring(Session().GetDeviceTypeCode())})
        if (Session().GetClientDatabase()->GetFieldValue(load ? L"HartDownload" : L"HartUpload",
                                                         load ? L"HartReadID" : L"HartWriteID", id,
                                                         {{L"ModbusID", record.id}, {L"DevType", type}}))
            break;
    return id;
}

CString FindHartItemId(const CString& fieldId) {
    CString name;
    return Session().GetClientDatabase()->GetFieldValue(L"DataItems", L"Name", name, {{L"ID", fieldId}})
               ? L"COM1." + name
               : CString();
}
