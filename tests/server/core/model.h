// The smallest server that has a device: its items are named registers, all fetched or sent in one request.
// HART and Modbus are built in the same way.
#pragma once
#include "platform/base/time.h"
#include "platform/opc/tableloader.h"
#include "server/core/component.h"
#include "server/core/nodes.h"
#include <set>

struct Instrument {  // what would be at the other end of the line
    std::map<CString, VARIANT> registers;
    int requests = 0, starts = 0, stops = 0;
    WORD quality = OPC_QUALITY_GOOD;
    // Status reported for a transferred tag; a test replaces it to let the device fall silent.
    HRESULT answer = 0x00048000;
};
// Inline, so the sources of a test program share one object; a fixture has to reset it, or counts
// of earlier tests remain.
inline Instrument theInstrument;

class RegisterItem : public COPCMemoryDataItem {
public:
    void LoadRecord(COPCRecord& row, COPCConfiguration& configuration) override {
        WORD type = 0;
        DWORD rights = 0;
        // The common columns come first; type and rights are read from the columns that follow
        // them, so the order is fixed.
        LoadItemColumns(row, configuration);
        row.Read(type, rights);
        SetRawDataType(VARTYPE(type));
        SetAccessRights(rights);
    }
};

// Tags put their names into wanted, Execute fetches them together, and the tags pick their values
// from answers.
class RegisterRead : public COPCReadOperation {
public:
    using COPCReadOperation::COPCReadOperation;
    HRESULT SetUp(std::span<const COPCItem> items) override {
        // Names of an earlier set-up must go before tags join again.
        wanted.clear();
        return COPCReadOperation::SetUp(items);
    }
    // As a set, it asks once for a register that two items share.
    std::set<CString> wanted;
    std::map<CString, VARIANT> answers;

protected:
    HRESULT Execute() override {
        // With no names there is nothing to send, and no request is counted.
        if (!wanted.empty()) ++theInstrument.requests;
        answers.clear();
        // A register that isn't there yet is created with an empty value.
        for (const CString& name : wanted) answers[name] = theInstrument.registers[name];
        return S_OK;
    }
    HRESULT GetTagResult(COPCTag&) override { return theInstrument.answer; }
};

class RegisterWrite : public COPCWriteOperation {
public:
    using COPCWriteOperation::COPCWriteOperation;
    HRESULT SetUp(std::span<const COPCItem> items) override {
        values.clear();
        return COPCWriteOperation::SetUp(items);
    }
    std::map<CString, VARIANT> values;

protected:
    // One value that can't be converted holds back the whole request, since the registers are sent
    // together.
    void OnTagFailed(COPCTag&) override { m_spoilt = true; }
    HRESULT Execute() override {
        if (m_spoilt || values.empty()) return S_OK;
        ++theInstrument.requests;
        for (const auto& [name, value] : values) theInstrument.registers[name] = value;
        return S_OK;
    }
    // After a spoilt request the good tags must not report the device's answer either, as nothing
    // was sent.
    HRESULT GetTagResult(COPCTag&) override { return m_spoilt ? 0x40048000 : theInstrument.answer; }

private:
    bool m_spoilt = false;
};

class RegisterTag : public COPCMemoryTag {
public:
    HRESULT Initialize(std::span<COPCMemoryNode* const> path) override {
        return path.size() < 3 ? E_FAIL : COPCMemoryTag::Initialize(path);  // port, device, item
    }
    HRESULT JoinReadOperation(COPCReadOperation& operation) override {
        // The cast holds because RegisterScanner makes no other kind of read operation.
        static_cast<RegisterRead&>(operation).wanted.insert(Name());
        return S_OK;
    }

protected:
    HRESULT ReadValue(COPCReadOperation& operation, FILETIME&, WORD& quality, VARIANT& value) override {
        quality = theInstrument.quality;
        value = static_cast<RegisterRead&>(operation).answers[Name()];
        return S_OK;
    }
    HRESULT WriteValue(COPCWriteOperation& operation, const VARIANT& value) override {
        // Collects the value; Execute sends it together with the others.
        static_cast<RegisterWrite&>(operation).values[Name()] = value;
        return S_OK;
    }

private:
    // COM1.Lab.flow gives flow. Without a dot, rfind's npos plus 1 is 0 and the whole id remains.
    CString Name() const { return GetItemID().substr(GetItemID().rfind(L'.') + 1); }
};

class RegisterScanner : public COPCScanner {
public:
    std::unique_ptr<COPCReadOperation> CreateReadOperation() override { return std::make_unique<RegisterRead>(*this); }
    std::unique_ptr<COPCWriteOperation> CreateWriteOperation() override {
        return std::make_unique<RegisterWrite>(*this);
    }

protected:
    HRESULT StartCommunication() override {
        ++theInstrument.starts;
        return S_OK;
    }
    HRESULT StopCommunication() override {
        ++theInstrument.stops;
        return S_OK;
    }
};

struct Labgate {
    static constexpr const wchar_t *componentName = L"Labgate", *protocol = L"Lab";
    static constexpr GUID appID{"2A1D5BA4-7A5C-4D49-8E0E-7F3B1C0A9D01"},
        classID{"2A1D5BA4-7A5C-4D49-8E0E-7F3B1C0A9D02"}, eventClassID{"2A1D5BA4-7A5C-4D49-8E0E-7F3B1C0A9D03"};
    // The number after the name is the index of the parent's table: devices hang under 0, Ports,
    // and registers under 1, Devices. The column counts are those that the tests' ConfigDatabase
    // creates.
    static constexpr AddressTable tables[] = {TableOf<CServerPort>(L"Ports", AddressTable::Root, 14),
                                              TableOf<CServerDevice>(L"Devices", 0, 14),
                                              TableOf<RegisterItem>(L"Registers", 1, 32)};
    using Tag = RegisterTag;
    using Scanner = RegisterScanner;
};
