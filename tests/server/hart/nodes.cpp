#include "platform/com/opctypes.h"
#include "server/hart/loopgate.h"
#include "tests/server/hart/hartdatabase.h"

namespace {
class HartNodes : public testing::Test {
protected:
    HartDatabase m_database;
    CLoopgateConfiguration m_configuration;

    HartNodes() {
        m_database.Add(L"Ports", L"1,7,'COM1',0,0,1,'COM1',1200,8,0,-1,258");
        m_database.Add(L"Devices", L"10,1,'Common'");
        m_database.Add(L"Commands", L"100,10,'C033_ReadTransmitterVars',0,0,33");
    }
    HRESULT Load() { return m_configuration.Load(m_database.db); }
    COPCMemoryAS& Tree() { return *m_configuration.GetAddressSpace(); }
    template <class T>
    T* Branch(std::wstring_view itemID) {
        return dynamic_cast<T*>(const_cast<COPCMemoryBranch*>(Tree().FindBranch(itemID)));
    }
};

TEST_F(HartNodes, AnItemIsOneFieldOfACommand) {
    m_database.AddField(1000, 100, {L"sfpDataValue0", 0, 0, 4, 4, 65541});
    ASSERT_EQ(Load(), S_OK);
    const CString id = L"COM1.Common.C033_ReadTransmitterVars.sfpDataValue0";
    auto* item = dynamic_cast<CLoopgateDataItem*>(Tree().FindItem(id));
    ASSERT_TRUE(item);
    EXPECT_EQ(item->GetItemID(), id);
    EXPECT_EQ(item->GetItemSelector(), 5);  // low 16 bits
    EXPECT_EQ(item->GetCommand()->GetNumber(), 33);
    EXPECT_EQ(item->GetCommand()->GetDevice()->GetPort()->GetMasterMode(), 1u);
    const auto* port = Branch<CLoopgatePort>(L"COM1");
    EXPECT_TRUE(port->GetParityChecking() && port->GetParityScheme() == 2 && port->GetBaudRate() == 1200);
    EXPECT_EQ(Tree().FindItem(L"COM1.Common.sfpDataValue0"), nullptr);
}

TEST_F(HartNodes, KindAndTypeDecideRightsAndTypes) {
    const struct {
        HartDatabase::Field field;
        DWORD rights;
        VARTYPE canonical;
    } cases[] = {
        {{L"response", 0, 0, 1, 1}, OPC_READABLE, VT_I2},
        {{L"request", 1, 0, 2, 2}, OPC_WRITEABLE, VT_I4},
        {{L"both", 2, 0, 3, 3}, OPC_READABLE | OPC_WRITEABLE, VT_I4},
        {{L"bothReadOnly", 2, 1, 4, 4}, OPC_READABLE, VT_R4},
        {{L"text", 0, 0, 5, 20}, OPC_READABLE, VT_BSTR},
        {{L"packed", 0, 0, 6, 6}, OPC_READABLE, VT_BSTR},
        {{L"unknownKindAndType", 5, 0, 7, 1}, 0, VT_R8},
    };
    for (int i = 0; const auto& c : cases) m_database.AddField(1000 + i++, 100, c.field);
    ASSERT_EQ(Load(), S_OK);
    for (const auto& c : cases) {
        SCOPED_TRACE(ToUtf8(c.field.name));
        auto* item = dynamic_cast<CLoopgateDataItem*>(
            Tree().FindItem(L"COM1.Common.C033_ReadTransmitterVars." + CString(c.field.name)));
        ASSERT_TRUE(item);
        EXPECT_EQ(item->GetAccessRights(), c.rights);
        EXPECT_EQ(item->GetCanonicalDataType(), c.canonical);
        EXPECT_EQ(item->GetDataType(), c.field.type);
    }
}

TEST_F(HartNodes, OrphansHangUnderTheRoot) {
    m_database.Add(L"Devices", L"11,99,'Lost'");
    m_database.AddField(1000, 77, {L"loose"});
    ASSERT_EQ(Load(), S_OK);
    ASSERT_TRUE(Branch<CLoopgateDevice>(L"Lost"));
    EXPECT_EQ(Branch<CLoopgateDevice>(L"Lost")->GetPort(), nullptr);
    EXPECT_TRUE(Tree().FindItem(L"loose"));
}

TEST_F(HartNodes, TheLaterOfTwoRowsOfOneNameWins) {
    m_database.Add(L"Ports", L"2,0,'COM1',0,0,0,'COM2',9600");
    m_database.Add(L"Devices", L"12,2,'OfTheSecond'");
    ASSERT_EQ(Load(), S_OK);
    EXPECT_EQ(Branch<CLoopgatePort>(L"COM1")->GetPortName(), L"COM2");
    EXPECT_TRUE(Branch<CLoopgateDevice>(L"COM1.Common"));
    EXPECT_TRUE(Branch<CLoopgateDevice>(L"OfTheSecond"));  // the second row made no node
}

TEST_F(HartNodes, ARowNeverFillsANodeOfAnotherKind) {
    m_database.Add(L"Devices", L"13,99,'COM1',0,0,5");  // an orphan that meets the port
    ASSERT_EQ(Load(), S_OK);
    EXPECT_EQ(Branch<CLoopgatePort>(L"COM1")->GetBaudRate(), 1200u);
    EXPECT_EQ(Tree().GetRoot().GetChildren().size(), 1u);
}

TEST_F(HartNodes, AMissingTableEndsTheLoadAndKeepsWhatStands) {
    m_database.db.ExecuteSQL(L"DROP TABLE Commands");
    EXPECT_EQ(Load(), DB_E_NOTABLE);
    EXPECT_TRUE(Branch<CLoopgateDevice>(L"COM1.Common"));
}

TEST_F(HartNodes, ParametersFollowTheTypeOrTheRow) {
    m_database.Add(L"DeviceParameters",
                   L"5,0,'',0,10,20,30,40,0,0,0,0,50,60,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,1");
    m_database.Add(L"Devices", L"20,1,'ByRow',0,0,0,0,5");
    m_database.Add(L"Devices", L"21,1,'BuiltIn',0,0,0,4,5");
    ASSERT_EQ(Load(), S_OK);
    EXPECT_TRUE(Branch<CLoopgateDevice>(L"COM1.ByRow")->GetParameterC());
    EXPECT_FALSE(Branch<CLoopgateDevice>(L"COM1.BuiltIn")->GetParameterC());
    EXPECT_FALSE(Branch<CLoopgateDevice>(L"COM1.Common")->GetParameterC());
    const auto row = *m_configuration.FindDeviceParameters(5);
    EXPECT_EQ(row.GetParameterBlockA(), (CDeviceParameters::BlockA{0, 10, 20, 30, 40, 0, 0, 0, 0, 50, 60, 0, 0, 0}));
    EXPECT_EQ(
        CDeviceParameters::BuiltinDeviceParameters(4).GetParameterBlockA()[CDeviceParameters::ReadHoldingRegisters],
        125);
    EXPECT_EQ(CDeviceParameters::BuiltinDeviceParameters(12).GetParameterBlockA()[0], 8);
    EXPECT_EQ(m_configuration.FindDeviceParameters(6), nullptr);
}

TEST_F(HartNodes, APortShowsItsSettingsAsItems) {
    ASSERT_EQ(Load(), S_OK);
    std::shared_ptr<COPCTag> tag;
    ASSERT_EQ(Tree().GetTag(L"COM1.BaudRate", tag), S_OK);
    EXPECT_EQ(tag->GetCache().value, VARIANT(LONG(1200)));
    EXPECT_EQ(Tree().GetTag(L"COM1.Colour", tag), OPC_E_UNKNOWNITEMID);
    EXPECT_EQ(Tree().GetTag(L"COM1.Common.BaudRate", tag), OPC_E_UNKNOWNITEMID);
    EXPECT_EQ(Tree().GetTag(L"", tag), OPC_E_INVALIDITEMID);
}

TEST(HartDataItem, KeepsTheBytesLastWritten) {
    CLoopgateDataItem item;
    BYTE bytes[65] = {1, 2, 3, 4}, read[4] = {};
    EXPECT_EQ(item.GetValueBytes(read), E_FAIL);
    EXPECT_EQ(item.SetValueBytes(bytes), E_FAIL);
    EXPECT_EQ(item.SetValueBytes(std::span(bytes, 4)), S_OK);
    EXPECT_EQ(item.GetValueBytes(read), S_OK);
    EXPECT_EQ(read[3], 4);
}
}  // namespace
