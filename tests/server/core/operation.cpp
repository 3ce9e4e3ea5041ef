/*
 * Tests reading and writing of items against the model's instrument, without a module or a client.
 * A test adds its rows, then calls Load, and may call Item after that, since it looks tags up in
 * the loaded configuration. Read and Write run one operation for their items and leave the results
 * in m_states and m_errors, in the order of the items. The instrument's request count shows what
 * went out to the device.
 */
#include "platform/opc/conversion.h"
#include "tests/server/core/configdatabase.h"
#include "tests/server/core/model.h"

namespace {
constexpr DWORD kBoth = OPC_READABLE | OPC_WRITEABLE;

// Named initialisers must follow the order of these members.
struct Options {
    int simulated = 0, signal = 0, local = 0, conversion = 0;
    const wchar_t* initial = L"";
};

class Operation : public testing::Test {
protected:
    ConfigDatabase m_database{{L"Registers", 32}};
    CConfigurationOf<Labgate> m_configuration;
    RegisterScanner m_scanner;
    int m_rows = 0;
    std::vector<OPCITEMSTATE> m_states;
    std::vector<HRESULT> m_errors;

    Operation() {
        theInstrument = {};
        m_database.Add(L"Ports", L"1,0,'COM1'");
        m_database.Add(L"Devices", L"1,1,'Lab'");
        // Conversion 3 maps 4 to 20 mA onto 0 to 200 units.
        m_database.Add(L"Conversions", L"3,0,'mA',0,1,0,200,4,20,0,0,1");
        m_database.Add(L"SimulationSignals", L"5,0,'reads',0,0");
    }
    void AddItem(const wchar_t* name, VARTYPE type, DWORD rights, Options o = {}) {
        // ++m_rows gives the row's id; the conversion is passed as a flag and then as its id. Add
        // fills the 28 values to 32.
        m_database.Add(
            L"Registers",
            Format(L"%d,1,'%s',0,0,%d,%d,0,0,0,%d,'%s',%d,%d,'','','','','',0,0,0,'','','','',%d,%d", ++m_rows, name,
                   o.simulated, o.signal, o.local, o.initial, o.conversion != 0, o.conversion, int(type), rights));
    }
    void Load() {
        ASSERT_EQ(m_configuration.Load(m_database.db), S_OK);
        m_scanner.SetConfiguration(m_configuration);
    }
    COPCItem Item(const CString& name, OPCSource source = OPCSource::Device, VARTYPE type = VT_EMPTY) {
        // 7 is a client handle that must come back in the state.
        COPCItem item{nullptr, 7, type, source};
        EXPECT_EQ(m_configuration.GetAddressSpace()->GetTag(L"COM1.Lab." + name, item.tag), S_OK);
        return item;
    }
    HRESULT Read(std::vector<COPCItem> items) {
        const auto operation = m_scanner.CreateReadOperation();
        EXPECT_EQ(operation->SetUp(items), S_OK);
        return operation->Read(m_states, m_errors);
    }
    HRESULT Write(std::vector<COPCItem> items, std::vector<VARIANT> values) {
        const auto operation = m_scanner.CreateWriteOperation();
        EXPECT_EQ(operation->SetUp(items), S_OK);
        return operation->Write(values, m_errors);
    }
};

TEST_F(Operation, ReadsEveryItemInItsTypeFromOneRequest) {
    AddItem(L"flow", VT_R4, kBoth);
    AddItem(L"count", VT_I2, OPC_READABLE);
    Load();
    theInstrument.registers = {{L"flow", 1.5f}, {L"count", LONG(200)}};
    // The register holds a LONG, but count is VT_I2 and comes as such; the third item asks for
    // text instead.
    EXPECT_EQ(Read({Item(L"count"), Item(L"flow"), Item(L"flow", OPCSource::Device, VT_BSTR)}), S_OK);
    EXPECT_EQ(m_states[0].vDataValue, VARIANT(std::int16_t(200)));
    EXPECT_EQ(m_states[1].vDataValue, VARIANT(1.5f));
    EXPECT_EQ(m_states[2].vDataValue, VARIANT(L"1.5"));
    EXPECT_TRUE(m_states[0].hClient == 7 && m_states[0].wQuality == 192 && m_states[0].ftTimeStamp != FILETIME());
    EXPECT_EQ(m_errors, std::vector<HRESULT>(3, 0x00048000));  // the device's own status
    EXPECT_EQ(theInstrument.requests, 1);
}

TEST_F(Operation, OneBadItemLeavesTheOthersAlone) {
    AddItem(L"flow", VT_R4, kBoth);
    AddItem(L"order", VT_R4, OPC_WRITEABLE);
    AddItem(L"name", VT_BSTR, kBoth);
    Load();
    theInstrument.registers = {{L"flow", 1.5f}, {L"name", L"FT-101"}};
    // The four fail or succeed on their own: no right to read, a text that is no number, no tag,
    // and a good one.
    EXPECT_EQ(Read({Item(L"order"), Item(L"name", OPCSource::Device, VT_R4), COPCItem(), Item(L"flow")}), S_FALSE);
    EXPECT_EQ(m_errors, (std::vector{OPC_E_BADRIGHTS, DISP_E_TYPEMISMATCH, OPC_E_INVALIDHANDLE, HRESULT(0x00048000)}));
    EXPECT_EQ(m_states[3].vDataValue, VARIANT(1.5f));
    EXPECT_EQ(m_states[1].vDataValue, VARIANT());
}

TEST_F(Operation, ABadValueIsKeptOnlyAsTheLastKnown) {
    AddItem(L"flow", VT_R4, kBoth);
    Load();
    theInstrument.registers = {{L"flow", 1.5f}};
    theInstrument.quality = OPC_QUALITY_COMM_FAILURE;
    EXPECT_EQ(Read({Item(L"flow")}), S_OK);
    // With a communication failure the value 1.5 is withheld; with last known it is delivered.
    EXPECT_TRUE(m_states[0].vDataValue == VARIANT() && m_states[0].wQuality == OPC_QUALITY_COMM_FAILURE);
    theInstrument.quality = OPC_QUALITY_LAST_KNOWN;
    EXPECT_EQ(Read({Item(L"flow"), Item(L"flow", OPCSource::Quality)}), S_OK);
    EXPECT_EQ(m_states[0].vDataValue, VARIANT(1.5f));
    // OPCSource::Quality gives the quality as the value, and that answer is itself good.
    EXPECT_TRUE(m_states[1].vDataValue == VARIANT(OPC_QUALITY_LAST_KNOWN) && m_states[1].wQuality == OPC_QUALITY_GOOD);
}

TEST_F(Operation, TheCacheHasWhatWasReadLast) {
    AddItem(L"flow", VT_R4, kBoth);
    Load();
    const COPCItem item = Item(L"flow", OPCSource::Cache, VT_R8);
    // Nothing has been read yet, so the cache is empty and its quality is bad.
    EXPECT_EQ(ReadCache(std::span(&item, 1), m_states, m_errors), S_OK);
    EXPECT_TRUE(m_states[0].wQuality == OPC_QUALITY_BAD && m_states[0].vDataValue == VARIANT());
    theInstrument.registers = {{L"flow", 1.5f}};
    EXPECT_EQ(Read({Item(L"flow")}), S_OK);
    // The register changes behind the cache, which still has 1.5 from the last read, here
    // converted to VT_R8.
    theInstrument.registers = {{L"flow", 9.f}};
    EXPECT_EQ(ReadCache(std::span(&item, 1), m_states, m_errors), S_OK);
    EXPECT_EQ(m_states[0].vDataValue, VARIANT(1.5));
    EXPECT_EQ(theInstrument.requests, 1);
}

TEST_F(Operation, ScalesToUnitsAndBack) {
    AddItem(L"current", VT_I4, kBoth, {.conversion = 3});
    Load();
    theInstrument.registers = {{L"current", LONG(8)}};
    // Scaling can yield fractions, and the type offered is VT_R8 instead of the register's VT_I4.
    EXPECT_EQ(Item(L"current").tag->GetCanonicalDataType(), VT_R8);
    EXPECT_EQ(Read({Item(L"current")}), S_OK);
    // (8 - 4) / 16 * 200 = 50.
    EXPECT_EQ(m_states[0].vDataValue, VARIANT(50.0));
    EXPECT_EQ(Write({Item(L"current")}, {VARIANT(100)}), S_OK);
    // 4 + 100 / 200 * 16 = 12, sent in the register's own type.
    EXPECT_EQ(theInstrument.registers[L"current"], VARIANT(LONG(12)));
    VARIANT high;
    EXPECT_EQ(Item(L"current").tag->GetProperty(102, high), S_OK);
    EXPECT_EQ(high, VARIANT(200.0));
}

TEST_F(Operation, ARequestWithAFailedValueIsNotSent) {
    AddItem(L"flow", VT_R4, kBoth);
    AddItem(L"limit", VT_R4, kBoth);
    Load();
    // 2.0 is a good value but is not sent, because 12x spoils the request that both share; so flow
    // reports 0x40048000.
    EXPECT_EQ(Write({Item(L"flow"), Item(L"limit")}, {VARIANT(2.f), VARIANT(L"12x")}), S_FALSE);
    EXPECT_EQ(m_errors, (std::vector{HRESULT(0x40048000), DISP_E_TYPEMISMATCH}));
    // An empty value has its own error, unlike a text that can't be converted.
    EXPECT_EQ(Write({Item(L"flow")}, {VARIANT()}), S_FALSE);
    EXPECT_EQ(m_errors[0], OPC_E_BADTYPE);
    EXPECT_EQ(theInstrument.requests, 0);
    EXPECT_EQ(Write({Item(L"flow")}, {VARIANT(L"2.5")}), S_OK);
    EXPECT_EQ(m_errors[0], 0x00048000);
    EXPECT_EQ(theInstrument.registers[L"flow"], VARIANT(2.5f));
    theInstrument.answer = 0x40048000;  // silence
    EXPECT_EQ(Write({Item(L"flow")}, {VARIANT(3)}), S_FALSE);
}

TEST_F(Operation, SimulatedAndLocalItemsNeedNoDevice) {
    AddItem(L"held", VT_R4, kBoth, {.simulated = 1, .initial = L"12.5"});
    AddItem(L"counted", VT_I4, OPC_READABLE, {.simulated = 1, .signal = 5});
    AddItem(L"local", VT_BSTR, kBoth, {.local = 1, .initial = L"COM1"});
    // The initial text is no number, so this VT_I2 item starts with 0.
    AddItem(L"odd", VT_I2, kBoth, {.simulated = 1, .initial = L"none"});
    Load();
    EXPECT_EQ(Read({Item(L"held"), Item(L"counted"), Item(L"odd")}), S_OK);
    EXPECT_EQ(theInstrument.starts, 0);
    EXPECT_EQ(m_states[0].vDataValue, VARIANT(12.5f));
    // Signal 5 yields 1 on the first read.
    EXPECT_EQ(m_states[1].vDataValue, VARIANT(1));
    EXPECT_EQ(m_states[2].vDataValue, VARIANT(std::int16_t(0)));
    const COPCItem held = Item(L"held"), local = Item(L"local");
    EXPECT_EQ(Write({held, local}, {VARIANT(3), VARIANT(L"COM2")}), S_OK);
    // Written values are held by the items themselves and come back on the next read.
    EXPECT_EQ(Read({held, local}), S_OK);
    EXPECT_EQ(m_states[0].vDataValue, VARIANT(3.f));
    EXPECT_TRUE(m_states[1].vDataValue == VARIANT(L"COM2") && m_states[1].wQuality == 219);
}
}  // namespace
