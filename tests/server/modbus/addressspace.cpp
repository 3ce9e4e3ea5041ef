/*
 * Loads small configurations through BusgateTest and checks what the address space makes of their
 * rows: type, rights and size of items, the path through folders, and the request limits of
 * devices. Extra rows go into the database before Load, which reads it; the nodes are then looked
 * up by name.
 */
#include "tests/server/modbus/busgate.h"

TEST_F(BusgateTest, AnItemIsWhatItsRowSays) {
    const struct {
        Item item;
        VARTYPE type;
        // Rights are the OPC bits, 1 to read and 2 to write. Text takes two characters per
        // register, so 7 need 4; ten values of two registers need 20, and 40000 would need 80000,
        // more than a table has, which gives 0.
        int rights, registers;
    } cases[] = {
        {{L"coil", 0, 1, 1, 0, 0, 1}, VT_BOOL, 3, 1},  // a bit field or not
        {{L"input", 1, 1, 1}, VT_BOOL, 1, 1},
        {{L"measured", 3, 1, 10}, VT_R4, 1, 2},
        {{L"word", 4, 1, 7}, VT_I4, 3, 1},
        {{L"bits", 4, 1, 7, 0, 0, 1}, VT_I4, 1, 1},
        {{L"double", 4, 1, 8}, VT_R8, 3, 2},
        {{L"text", 4, 1, 16, 7}, VT_BSTR, 3, 4},
        {{L"words", 4, 1, 7, 0, 3}, VT_ARRAY | VT_UI2, 3, 3},
        {{L"doubles", 4, 1, 8, 0, 10}, VT_ARRAY | VT_UI4, 3, 20},
        {{L"no such table", 2, 1, 7}, VT_I4, 0, 0},
        {{L"no such type", 4, 1, 5}, VT_R8, 3, 0},
        {{L"coil that is no bit", 0, 1, 3}, VT_I2, 3, 0},
        {{L"more than there are", 4, 1, 8, 0, 40000}, VT_ARRAY | VT_UI4, 3, 0},
    };
    for (const auto& c : cases) Load({c.item});
    for (const auto& c : cases) {
        const CBusgateDataItem& node = Node(CString(L"Meter.") + c.item.name);
        EXPECT_EQ(node.GetCanonicalDataType(), c.type) << ToUtf8(c.item.name);
        EXPECT_EQ(node.GetAccessRights(), DWORD(c.rights)) << ToUtf8(c.item.name);
        EXPECT_EQ(node.GetTotalRegisterCount(), c.registers) << ToUtf8(c.item.name);
    }
}

TEST_F(BusgateTest, FoldersStandBetweenDeviceAndItem) {
    // Each level has its own table and numbering: 5 is the folder's own number and, one level
    // down, that of its parent.
    database.Add(L"Folders1", L"5,1,'a'");
    database.Add(L"Folders2", L"5,5,'b'");
    database.Add(L"Folders3", L"5,5,'c'");
    database.Add(L"DataItems4",
                 L"1,5,'deep',0,0,0,0,0,0,0,0,'',0,0,'','','','','',0,0,0,'','','','',4,65537,0,260,0,7");
    Load({});
    // 65537 is 0x10001, of which 1 remains; 260 is 0x104, of which 4 remains.
    EXPECT_EQ(Node(L"Meter.a.b.c.deep").GetRegisterNumber(), 1) << "the low 16 bits";
    EXPECT_EQ(Node(L"Meter.a.b.c.deep").GetFormat().bitOffset, 4) << "the low byte";
    // The slave's register 1 holds 1. The row has no bit field set, so the offset of 4 doesn't
    // shift it.
    EXPECT_EQ(ValueOf(L"Meter.a.b.c.deep"), VARIANT(LONG(1)));
}

TEST_F(BusgateTest, AFolderWithThePortsNameIsThePort) {
    database.Add(L"Folders1", L"5,99,'Line',0,1");
    Load({{L"item", 4, 7, 7}});
    // The folder's row sets the flag that the port's own row leaves at 0, yet the item is still
    // found below the port.
    EXPECT_TRUE(configuration.GetAddressSpace()->FindBranch(L"Line")->GetSimulate());
    EXPECT_EQ(Node(L"Meter.item").GetRegisterNumber(), 7);
}

TEST_F(BusgateTest, RequestsKeepTheLimitsOfTheirDevice) {
    for (int type : {3, 11, 12}) database.Add(L"Devices", Format(L"%d,1,'t%d',0,0,1,%d", type, type, type));
    Load({});
    const auto limits = [&](const wchar_t* device, RegisterClass c, bool write = false) {
        const auto& node = dynamic_cast<const CBusgateDevice&>(*configuration.GetAddressSpace()->FindBranch(device));
        BlockLimits l;
        const HRESULT h = write ? node.GetWriteBlockLimits(c, l) : node.GetReadBlockLimits(c, l);
        return std::tuple(h, int(l.count), int(l.gap), int(l.page));
    };
    using enum RegisterClass;
    // 125 registers are 250 bytes, the most that a Modbus read may ask for.
    EXPECT_EQ(limits(L"Line.t3", HoldingRegister), std::tuple(S_OK, 125, 0, 0)) << "254 don't fit into an answer";
    EXPECT_EQ(limits(L"Line.t11", InputRegister), std::tuple(S_OK, 32, 0, 100));
    EXPECT_EQ(limits(L"Line.t12", InputRegister), std::tuple(S_OK, 4, 0, 0)) << "unknown types are of type 8";
    EXPECT_EQ(limits(L"Line.Meter", InputRegister), std::tuple(S_OK, 32, 2, 0)) << "from its parameter set";
    EXPECT_EQ(limits(L"Line.Meter", Coil), std::tuple(S_OK, 64, 8, 0));
    EXPECT_EQ(limits(L"Line.Meter", HoldingRegister, true), std::tuple(S_OK, 4, 0, 0)) << "writes bridge nothing";
    // Only the result is compared where the call fails. Discrete inputs can't be written, and
    // there is no table 2.
    EXPECT_EQ(std::get<0>(limits(L"Line.Meter", DiscreteInput, true)), E_INVALIDARG);
    EXPECT_EQ(std::get<0>(limits(L"Line.Meter", RegisterClass(2))), E_INVALIDARG);
}
