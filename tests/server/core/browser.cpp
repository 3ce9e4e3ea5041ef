/*
 * Tests browsing of a server's address space, from the database rows to names, item ids and
 * properties. The fixture writes the settings and the rows first and attaches the client last,
 * since attaching loads the configuration from the file that FileName points to. Browsing keeps a
 * current position, so the steps of a test build on each other.
 */
#include "platform/com/com.h"
#include "platform/opc/browser.h"
#include "tests/registry.h"
#include "tests/server/core/configdatabase.h"
#include "tests/server/core/model.h"

namespace {
using Names = std::vector<CString>;

// Gives the browser its component, which Attach fills in after the object is created; GetComponent
// must not be called before that.
struct Server : ComObject, COPCBrowser {
    std::shared_ptr<COPCComponent> component;
    COPCComponent& GetComponent() const override { return *component; }
};

class Browser : public testing::Test {
protected:
    // Declared first, so that the settings folder is there before the module and goes after it.
    TestRegistry m_registry;
    ConfigDatabase m_database{{L"Registers", 32}};
    CModuleOf<Labgate> m_module;
    CComPtr<Server> m_server;

    Browser() {
        theInstrument = {};
        theInstrument.registers = {{L"flow", 1.5f}};
        CRegKey(L"HKEY_LOCAL_MACHINE\\SOFTWARE\\QOR\\Lab OPC-DA & OPC-AE Server\\Configuration")
            .Set({{L"FileName", FromUtf8(m_database.file.string())}});
        m_database.Add(L"Ports", L"1,0,'COM1'");
        m_database.Add(L"Devices", L"1,1,'Lab'");
        m_database.Add(L"Devices", L"2,1,'Store'");
        const struct {
            const wchar_t* name;
            int type, rights;
        } items[] = {{L"flow", VT_R4, 3}, {L"total1", VT_R8, 1}, {L"total2", VT_R8, 2}, {L"name", VT_BSTR, 1}};
        // Ids run from 1. The 28 values put the item under device 1, Lab, and end with type and
        // rights; Add fills the row to 32.
        for (int id = 0; const auto& i : items)
            m_database.Add(L"Registers",
                           Format(L"%d,1,'%s',0,0,0,0,0,0,0,0,'',0,0,'kg/s','','','','',0,0,0,'','','','',%d,%d", ++id,
                                  i.name, i.type, i.rights));
        CreateObject(&m_server);
        EXPECT_EQ(m_module.Attach(OPCClient::DataAccess, m_server->component), S_OK);
    }
    Names Browse(OPCBROWSETYPE type, const wchar_t* filter = L"", VARTYPE dataType = VT_EMPTY, DWORD rights = 0) {
        Names names;
        const HRESULT h = m_server->BrowseOPCItemIDs(type, filter, dataType, rights, names);
        // An empty result is S_FALSE, not an error.
        EXPECT_EQ(h, names.empty() ? S_FALSE : S_OK);
        return names;
    }
};

TEST_F(Browser, WalksTheTree) {
    EXPECT_EQ(Browse(OPC_BRANCH), (Names{L"COM1"}));
    EXPECT_EQ(Browse(OPC_LEAF), Names());
    EXPECT_EQ(m_server->ChangeBrowsePosition(OPC_BROWSE_UP, L""), E_FAIL);
    EXPECT_EQ(m_server->ChangeBrowsePosition(OPC_BROWSE_DOWN, L"COM2"), E_INVALIDARG);
    ASSERT_EQ(m_server->ChangeBrowsePosition(OPC_BROWSE_DOWN, L"COM1"), S_OK);
    EXPECT_EQ(Browse(OPC_BRANCH), (Names{L"Lab", L"Store"}));
    ASSERT_EQ(m_server->ChangeBrowsePosition(OPC_BROWSE_TO, L"COM1.Lab"), S_OK);
    EXPECT_EQ(Browse(OPC_LEAF), (Names{L"flow", L"total1", L"total2", L"name"}));
    CString id;
    EXPECT_EQ(m_server->GetItemID(L"flow", id), S_OK);
    EXPECT_EQ(id, L"COM1.Lab.flow");
    EXPECT_EQ(m_server->GetItemID(L"pressure", id), E_INVALIDARG);
    ASSERT_EQ(m_server->ChangeBrowsePosition(OPC_BROWSE_UP, L""), S_OK);
    ASSERT_EQ(m_server->ChangeBrowsePosition(OPC_BROWSE_TO, L""), S_OK);
    // The filter is matched with the item's own name: the full id starts with C and would not fit
    // t*.
    EXPECT_EQ(Browse(OPC_FLAT, L"t*"), (Names{L"COM1.Lab.total1", L"COM1.Lab.total2"}));
}

TEST_F(Browser, FiltersByNameTypeAndRights) {
    m_server->ChangeBrowsePosition(OPC_BROWSE_TO, L"COM1.Lab");
    // # stands for one digit: name has an a but doesn't end in a digit.
    EXPECT_EQ(Browse(OPC_LEAF, L"*a*#"), (Names{L"total1", L"total2"}));
    EXPECT_EQ(Browse(OPC_LEAF, L"total[!2-9]"), (Names{L"total1"}));
    EXPECT_EQ(Browse(OPC_LEAF, L"?l??"), (Names{L"flow"}));
    // A bracket that isn't closed matches nothing.
    EXPECT_EQ(Browse(OPC_LEAF, L"total["), Names());
    EXPECT_EQ(Browse(OPC_LEAF, L"", VT_R8), (Names{L"total1", L"total2"}));
    // The rights are tested as bits: flow has 3 and total2 has 2, but total1 has 1.
    EXPECT_EQ(Browse(OPC_LEAF, L"", VT_EMPTY, OPC_WRITEABLE), (Names{L"flow", L"total2"}));
}

TEST_F(Browser, PropertiesComeFromRowAndDevice) {
    std::vector<DWORD> ids;
    Names texts;
    std::vector<VARTYPE> types;
    ASSERT_EQ(m_server->QueryAvailableProperties(L"COM1.Lab.flow", ids, texts, types), S_OK);
    EXPECT_EQ(std::vector(ids.begin(), ids.begin() + 8), (std::vector<DWORD>{1, 2, 3, 4, 5, 6, 100, 101}));
    EXPECT_EQ(types[1], VT_R4);
    std::vector<VARIANT> data;
    std::vector<HRESULT> errors;
    const DWORD wanted[] = {2, 3, 5, 100, 102};
    // Property 102 needs a conversion, which flow lacks; that one error makes the whole call
    // S_FALSE.
    EXPECT_EQ(m_server->GetItemProperties(L"COM1.Lab.flow", wanted, data, errors), S_FALSE);
    EXPECT_EQ(data, (std::vector<VARIANT>{1.5f, std::int16_t(192), LONG(3), L"kg/s", {}}));
    EXPECT_EQ(errors, (std::vector<HRESULT>{S_OK, S_OK, S_OK, S_OK, OPC_E_INVALID_PID}));
    // Value and quality come from the same request.
    EXPECT_EQ(theInstrument.requests, 1);
    EXPECT_EQ(m_server->GetItemProperties(L"COM1.Lab.none", wanted, data, errors), OPC_E_UNKNOWNITEMID);
}
}  // namespace
