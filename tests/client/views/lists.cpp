// The lists about the models against each other. What pages edit and files hold is compared by the sweep.
#include "catalogue/registernumbers.h"
#include "client/logging/dataloggerdialog.h"
#include "client/logging/variables/database.h"
#include "client/shell/screen/availability.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/windialog.h"
#include "client/shell/screen/winformview.h"
#include "client/views/configuration/configview.h"
#include "client/views/monitoring/status/statuspage.h"
#include "platform/data/recordset.h"
#include "tests/client/connectedtest.h"
#include "tests/registry.h"
#include <algorithm>
#include <regex>

namespace {
// Joins a simulated session with the shipped logger database in m_shipped, from which OnEach makes
// a log for the model at hand. The models are run through inside one test body, so a finding
// reported by EXPECT still lets the remaining models be checked.
struct Lists : ConnectedTest {
    // A fatal failure in here keeps GoogleTest from running the test body, so the tests can rely
    // on m_shipped being open.
    void SetUp() override {
        ConnectedTest::SetUp();
        ASSERT_TRUE(EnterSimulatedNumbers());
        ASSERT_EQ(m_shipped.OpenEx(L"DSN=DataLoggerDB"), S_OK);
    }
    /// On every model, early and late, over both protocols.
    template <class Check>
    void OnEach(Check check) {
        // Gives four sessions for a model, two revisions by two protocols, or two sessions if it
        // is modbusOnly.
        for (const Model& m : kModels)
            for (const int revision : {20, 70})
                for (const bool hart : {false, true}) {
                    if (hart && m.modbusOnly) continue;
                    // The check doesn't know which round it is in; this puts, for example, "Pike
                    // 70 HART" under its failures.
                    SCOPED_TRACE(std::string(m.name) + " " + std::to_string(revision) + (hart ? " HART" : " Modbus"));
                    Open(m.type, revision, hart);
                    CDataLoggerDB log(m_shipped, 1033, m.type, revision);
                    // An ASSERT that fails in the check leaves only the check, so the loop goes on
                    // with the next session.
                    check(log);
                }
    }
    // Tries the dialog as each of the given types in turn. A cast that fails keeps the group found
    // so far, and null comes back if no type fits or the one that fits has no group.
    template <class... Screens>
    static const QorGroup* GroupOfAny(CDialog& dialog) {
        const QorGroup* group = nullptr;
        // Generic, because GetGroup is called on the type that was cast to, not on CDialog.
        const auto ask = [&](auto* screen) { group = screen ? screen->GetGroup() : group; };
        (ask(dynamic_cast<Screens*>(&dialog)), ...);
        return group;
    }
    // Drops duplicates and gives the tests a quick contains().
    static std::set<CString> SetOf(const std::vector<CString>& texts) { return {texts.begin(), texts.end()}; }

private:
    // No test uses it by name; it only has to live as long as the fixture, and longer than
    // m_shipped.
    const TestRegistry m_registry;
    CDatabase m_shipped;
};

// Takes the items from the views themselves and looks their ids up among the register names of the
// log, so a variable added to a screen but not to the database is found.
TEST_F(Lists, WhatALiveScreenShowsCanBeLogged) {
    OnEach([](CDataLoggerDB& log) {
        if (IsHartProtocol()) return;  // the same variables; there only their codes tell them apart
        const std::set<CString> logged = SetOf(log.ListValues(L"AllVars", L"ModbusRegName"));
        for (const wchar_t* screen : {L"ProcessVars", L"ProcessVarsMoss", L"ApiProcessVars", L"DiagnosticInfo",
                                      L"OutputLevels", L"TotalizerControl"}) {
            // From the screen's name to the class that stands for it in this session, and from
            // there to its maker. Without a view maker there is nothing to compare.
            const ScreenMaker maker = FindViewClassByName(ToUtf8(GetScreenClassName(screen)));
            if (!maker.view) continue;
            const auto view = maker.view();
            for (const auto& item : dynamic_cast<WinFormView&>(*view).GetGroup()->GetItems()) {
                // This one has the prefix of a live value but is a setting, so it needn't be
                // logged.
                const bool isSetting = item->id.find(L"sfp40319_APIReferenceTemp") != CString::npos;
                // The dot ties the prefix to the start of the register's name: an id with
                // ".sfp41289" counts, one with ".w42801" doesn't. Items without controls aren't
                // seen by the user.
                if (item->id.find(L".sfp") != CString::npos && !item->controls.empty() && !isSetting) {
                    EXPECT_TRUE(logged.contains(item->id)) << ToUtf8(item->id) << " on " << ToUtf8(screen);
                }
            }
        }
    });
}

// Compares by the text of the alarm, not by a code, so the page and the log must word it alike for
// the same model and revision.
TEST_F(Lists, AnAlarmThatAStatusPageShowsCanBeLogged) {
    OnEach([this](CDataLoggerDB& log) {
        std::set<CString> logged = SetOf(log.ListValues(L"AllVars", L"Name"));
        if (IsHartProtocol()) {
            logged.clear();
            // The last part of a path names the list to read: "A.B.C" gives "C". A path without a
            // dot is taken whole, as npos + 1 is 0. Names that occur in several lists are merged
            // into one.
            for (const CString& path : log.ListValues(L"HartStatusParams", L"ParamPath"))
                logged.merge(SetOf(log.ListValues(path.substr(path.rfind(L'.') + 1), L"Name")));
        }
        const Model& model = *modelOf(session.GetDeviceTypeCode());
        // A session without the status view has no pages to compare; without this the ASSERT below
        // could fail for it.
        if (GetScreenClassName(L"StatusView").empty()) return;
        for (const wchar_t* screen : {L"StatusPageCritical", L"StatusPageOperational", L"StatusPageInformational"}) {
            std::unique_ptr<StatusPage> page;
            ASSERT_EQ(CreateScreenObject(screen, page), 0u);
            for (const StatusGroup::Light& light : dynamic_cast<StatusGroup&>(*page->GetGroup()).GetLights()) {
                // Asked with the session's own revision, since the facts about an alarm are looked
                // up by model and revision.
                const CString name = FactsOf(light.alarm, model, session.GetSoftwareRevision()).text;
                EXPECT_TRUE(logged.contains(name)) << ToUtf8(name);
            }
        }
    });
}

// Reads the screen names once from the client's database, then tries to make each of them in every
// Modbus session.
TEST_F(Lists, OverModbusEachOfferedScreenHasItemsAndTheConfigurationTabs) {
    CDatabase database;
    ASSERT_EQ(database.OpenEx(L"DSN=NewCorvaneDB"), S_OK);
    std::vector<CString> screens;
    CRecordset rows(&database);
    ASSERT_EQ(rows.Open(CRecordset::snapshot, L"SELECT CategoryName FROM ScreenCategory"), S_OK);
    for (CString name; !rows.IsEOF(); rows.MoveNext()) {
        rows.GetFieldValue(0, name);
        // The one's items are chosen by the user, the other's the server's own.
        if (name != L"DataLogger" && name != L"ConfigModbus") screens.push_back(name);
    }
    OnEach([&](CDataLoggerDB&) {
        if (IsHartProtocol()) return;  // some show there what needs no items
        for (const CString& name : screens) {
            std::unique_ptr<CDialog> screen;
            // A result other than 0 means that there is no such screen here, which is no failure
            // in this test.
            if (CreateScreenObject(name, screen)) continue;
            const QorGroup* group = GroupOfAny<WinFormView, WinDialog, ConfigPage, StatusPage>(*screen);
            // Only a group that exists and is empty is wrong; a screen without a group passes.
            EXPECT_TRUE(!group || !group->GetItems().empty()) << ToUtf8(name);
        }
        // Holds in both directions: a configuration view without a tab fails, and so does a tab
        // that is offered without the view.
        EXPECT_EQ(!GetScreenClassName(L"ConfigView").empty(),
                  std::ranges::any_of(ConfigView::PageNames(),
                                      [](const wchar_t* tab) { return !GetScreenClassName(tab).empty(); }));
    });
}

// Keeps the transmitter's type and software the same and changes only the core processor, so a
// difference between the two rounds comes from the core.
TEST_F(Lists, TheCoreProcessorDecidesOverItsCurvesScreens) {
    const auto set = [this](const wchar_t* item, int value) {
        server->Set(CString(L"GenericPort.GenericVeyra.") + item, VARIANT(value));
    };
    set(L"wnc40120_DeviceTypeCode", DeviceType::Kavikc);
    set(L"w31200_TransmitterSoftwareVersionNumber", 500);
    // With Cobalt both names lead to themselves, with Nickel to the Plover and Skua classes.
    for (const auto& [core, setup, table] : {std::tuple{DeviceType::Cobalt, L"ConfigEDTab1", L"ConfigEDTab2"},
                                             {DeviceType::Nickel, L"ConfigEDTabPlover", L"ConfigEDTabSkua"}}) {
        set(L"w31202_CoreProcessorDeviceType", core);
        // The session must identify the device again and read its data after the server was
        // changed, before the class names are asked for.
        ASSERT_EQ(Identify(), 0u);
        ASSERT_EQ(session.GetTransmitter()->ReadDeviceData(), 0u);
        EXPECT_EQ(GetScreenClassName(L"ConfigEDTab1"), setup);
        EXPECT_EQ(GetScreenClassName(L"ConfigEDTab2"), table);
    }
}

// Collects the texts of a dialog template. A line can refer to a run of further lines, whose
// length is in count, as well as hold cells, so it calls itself until a line has no part.
void AddTexts(std::span<const Line> lines, std::set<CString>& texts) {
    for (const Line& line : lines) {
        if (line.part) AddTexts({line.part, std::size_t(line.count)}, texts);
        for (const Control& c : line.cells)
            if (!c.make || c.make()->GetNative() != Native::Combo) texts.insert(c.text);  // a combo box names its list
    }
}
// First gathers the texts over the models, then looks them up in one pass, so a text that several
// screens share is checked once.
TEST_F(Lists, EveryTextOfAScreenHasItsGerman) {
    std::set<CString> texts;
    // Holds views, not copies, so the names must outlive the loop over the models.
    std::set<std::string_view> seen;
    for (const Model& m : kModels) {
        Open(m.type, 70, !m.modbusOnly);
        for (const auto& [name, maker] : GetOfferedScreens()) {
            CString row;
            // A screen already gathered isn't asked for again. One that has no row in Screens
            // isn't marked as seen, so a later model asks anew.
            if (!seen.contains(name) &&
                session.GetClientDatabase()->GetFieldValue(L"Screens", L"Code", row, {{L"Name", FromUtf8(name)}})) {
                // The data logger isn't made without the whole program.
                AddTexts(name == "DataLogger" ? DataLoggerDialog::kDialog.lines : maker.dialog()->GetTemplate().lines,
                         texts);
                seen.insert(name);
            }
        }
    }
    // Without this, the loop below would pass with nothing gathered.
    EXPECT_GT(texts.size(), 500u);
    const HINSTANCE german = LoadLanguagePack(ClientTexts, L"DEU");
    // What needs a translation: the whole text has no "=", has three small letters in a row and
    // doesn't begin with one of the listed words. "Flow Rate" needs one; "kg", "Status bits" and
    // "a=open" don't.
    const std::wregex english(
        L"(?!Alarm|DeltaT|Maximum|Minimum|Minute|Modbus|Status|Trigger|Variable|dac|deg|\\.)[^=]*[a-z]{3}[^=]*");
    // The pack's keys have a dot in front. The pattern is tried only on texts that the pack lacks.
    for (const CString& text : texts)
        EXPECT_TRUE(german->FindInPack(L"." + text) || !std::regex_match(text, english)) << ToUtf8(text);
}
}  // namespace
