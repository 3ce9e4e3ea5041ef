// A whole Modbus server over a small configuration, with a slave on its line.
#pragma once
#include "server/modbus/busgate.h"
#include "tests/server/core/configdatabase.h"
#include "tests/server/modbus/slave.h"

// Tests fill this by position, so a new member belongs at the end. {"coil", 0, 1, 1, 0, 0, 1} sets
// bitField, as length and elements come before it.
struct Item {
    const wchar_t* name;
    int registerClass, number, dataType;
    int length = 0, elements = 0, bitField = 0, bitOffset = 0, bitCount = 0, local = 0, device = 1, lowerBound = 0;
};
/// An item that the server answers itself.
constexpr Item Setting(const wchar_t* name, int selector, int type, int device, int length = 0) {
    // The 1 before device is local, which marks the item as one for the server.
    return {name, 4, selector, type, length, 0, 0, 0, 0, 1, device};
}

class BusgateTest : public testing::Test {
protected:
    // Lays down the rows that each test shares: one port, one parameter set, and the device Meter
    // that uses it. Nothing is read from them before Load.
    BusgateTest() {
        database.Add(L"Ports", L"1,0,'Line',0,0,1,'COM41',38400,8");
        database.Add(L"DeviceParameters", L"1,0,'',0,64,64,4,32,0,0,0,0,64,4");
        database.Add(L"Devices", L"1,1,'Meter',0,0,1,0,1,100,100,1,60000,8,2");
        // 256 to 258 serve as the number of the device and as its type.
        int type = 256;
        for (const wchar_t* name : {L"Port", L"Polling", L"IO"})
            database.Add(L"Devices", Format(L"%d,1,'%s',0,0,0,%d", type, name, type)), ++type;
    }
    // Runs after TearDown, so the slave is stopped first and the scanner while its configuration
    // still exists.
    ~BusgateTest() override { scanner.Stop(); }
    void TearDown() override { slave.Stop(); }

    void Load(std::initializer_list<Item> items) {
        // rows goes on counting over several calls, so a later Load adds items with new numbers
        // and reads the whole database again.
        for (const Item& i : items)
            database.Add(
                L"DataItems1",
                Format(L"%d,%d,'%s',0,0,0,0,%d,%d,%d,%d,'',0,0,'','','','','',0,0,0,'','','','',%d,%d,%d,%d,%d,"
                       L"%d,%d",
                       ++rows, i.device, i.name, i.elements != 0, i.lowerBound, i.elements, i.local, i.registerClass,
                       i.number, i.bitField, i.bitOffset, i.bitCount, i.dataType, i.length));
        ASSERT_EQ(configuration.Load(database.db), S_OK);
        scanner.SetConfiguration(configuration);
    }
    CBusgateDataItem& Node(const CString& name) {
        // A cast to a reference throws if the item is of another class.
        return dynamic_cast<CBusgateDataItem&>(*configuration.GetAddressSpace()->FindItem(L"Line." + name));
    }
    std::vector<COPCItem> Items(std::initializer_list<const wchar_t*> names) {
        std::vector<COPCItem> items;
        // The element is added even if the tag isn't found, so results keep the positions of the
        // names.
        for (const CString name : names)
            EXPECT_EQ(configuration.GetAddressSpace()->GetTag(L"Line." + name, items.emplace_back().tag), S_OK);
        return items;
    }
    // states and errors are overwritten by the next Read, ValueOf included.
    HRESULT Read(std::initializer_list<const wchar_t*> names) {
        const auto operation = scanner.CreateReadOperation();
        EXPECT_EQ(operation->SetUp(Items(names)), S_OK);
        return operation->Read(states, errors);
    }
    HRESULT Write(std::initializer_list<const wchar_t*> names, std::vector<VARIANT> values) {
        const auto operation = scanner.CreateWriteOperation();
        EXPECT_EQ(operation->SetUp(Items(names)), S_OK);
        return operation->Write(values, errors);
    }
    VARIANT ValueOf(const wchar_t* name) {
        Read({name});
        return states.at(0).vDataValue;
    }
    /// Without those that find out who the slave is.
    std::vector<Bytes> Queries() {
        std::vector<Bytes> queries = slave.Queries();
        // q[1] is the function, q[2] and q[3] the first register. A test's own reads of holding
        // registers that start at 67 or 119 on the wire are dropped as well.
        std::erase_if(queries, [](const Bytes& q) { return q[1] == 3 && q[2] == 0 && (q[3] == 67 || q[3] == 119); });
        return queries;
    }

    ConfigDatabase database{{L"Folders1", 5},    {L"Folders2", 5},    {L"Folders3", 5},   {L"DataItems1", 37},
                            {L"DataItems2", 37}, {L"DataItems3", 37}, {L"DataItems4", 37}};
    Slave slave{L"COM41"};
    CConfigurationOf<Busgate> configuration;
    // Declared after the configuration it is given, and so destroyed before it.
    CBusgateScanner scanner;
    std::vector<OPCITEMSTATE> states;
    std::vector<HRESULT> errors;
    int rows = 0;
};
