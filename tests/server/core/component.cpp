/*
 * Tests when a component starts, stops and loads its settings. The module hands its clients one
 * shared component, which lives as long as somebody holds it; the next Attach then makes a new one
 * that reads registry and database again. The fixture must store FileName before the first Attach.
 */
#include "server/core/settings.h"
#include "tests/registry.h"
#include "tests/server/core/configdatabase.h"
#include "tests/server/core/model.h"

namespace {
const CString kKey = L"HKEY_LOCAL_MACHINE\\SOFTWARE\\QOR\\Lab OPC-DA & OPC-AE Server";

class Component : public testing::Test {
protected:
    TestRegistry m_registry;
    ConfigDatabase m_database{{L"Registers", 32}};
    CModuleOf<Labgate> m_module;

    Component() {
        theInstrument = {};
        CRegKey(kKey + L"\\Configuration").Set({{L"FileName", FromUtf8(m_database.file.string())}});
    }
    std::shared_ptr<COPCComponent> Attach(OPCClient client = OPCClient::DataAccess) {
        std::shared_ptr<COPCComponent> component;
        EXPECT_EQ(m_module.Attach(client, component), S_OK);
        return component;
    }
};

TEST_F(Component, LivesFromTheFirstClientToTheLast) {
    auto first = Attach(), second = Attach();
    EXPECT_EQ(first, second);
    // Data access alone doesn't start the devices.
    EXPECT_EQ(theInstrument.starts, 0);
    auto events = Attach(OPCClient::AlarmsAndEvents);  // needs the devices at once
    EXPECT_EQ(theInstrument.starts, 1);
    first = nullptr;
    EXPECT_EQ(theInstrument.stops, 0);
    second = nullptr;
    events = nullptr;
    EXPECT_EQ(theInstrument.stops, 1);
    EXPECT_TRUE(Attach());
}

TEST_F(Component, ReadsItsSettingsAtEveryStart) {
    CRegKey(kKey).Set({{L"MinimumRTUFrameTimeout", DWORD(0xFFFFFFFF)}, {L"ConverterTogglesRTS", DWORD(2)}});
    // The result is dropped, so the component ends here and the next Attach starts afresh.
    Attach();
    // 4294967295 ms are 4294967.295 s, and the nearest float is 4294967.5; read as a signed number
    // it would be -1 ms.
    EXPECT_EQ(GetMinimumRTUFrameTimeout(), 4294967.5f);
    EXPECT_TRUE(GetConverterTogglesRTS());
    CRegKey(kKey).Set({{L"MinimumRTUFrameTimeout", DWORD(50)}, {L"ConverterTogglesRTS", CString(L"1")}});
    Attach();
    EXPECT_EQ(GetMinimumRTUFrameTimeout(), 0.05f);
    EXPECT_FALSE(GetConverterTogglesRTS());  // a text isn't a number
}

TEST_F(Component, AFailedLoadFailsTheClientAndLeavesTheSettings) {
    // Set beforehand to show that a failed load doesn't replace it.
    SetMinimumRTUFrameTimeout(7);
    m_database.Add(L"Conversions", L"1,0,'',0,0,0,0,4,20,0,0,1");  // no range of engineering units
    std::shared_ptr<COPCComponent> component;
    EXPECT_EQ(m_module.Attach(OPCClient::DataAccess, component), E_INVALIDARG);
    EXPECT_FALSE(component);
    EXPECT_EQ(GetMinimumRTUFrameTimeout(), 7);
    m_database.db.ExecuteSQL(L"DELETE FROM Conversions");
    EXPECT_TRUE(Attach());
}
}  // namespace
