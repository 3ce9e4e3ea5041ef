/*
 * Runs the combo and list boxes that fill themselves from code tables, against a small scratch
 * database reached through a registered data source. The fixture sets up the registry entry, then
 * the database, then the shared database pointer, and creates the dialog last, because the combos
 * fill as it is created. The tests then play both sides: Display brings a value of the device,
 * pick is the user's choice, and a control is hot while the two differ.
 */
#include "platform/base/resource.h"
#include "shared/qorfault/resultcodes.h"
#include "shared/qorstore/clientdatabase.h"
#include "shared/qorwidgets/qorcombo.h"
#include "tests/platform/data/scratch.h"
#include "tests/registry.h"
#include "tests/screentest.h"

namespace {
constexpr ResourceText kTexts[] = {{13000, L"ClientTest"}};
const Module texts(L"test", kTexts);

enum : int { Unit = 10, Direction = 11, List = 12 };
constexpr Line kLines[] = {
    Row({1, L"Mass Flow Units"}, Ctl<QorCodeCombo>(Unit, L"MassFlowUnit")),
    Row({3, L"Units"}, Ctl<QorCodeCombo>(Direction, L"MassFlowUnit,DensityUnit")),
    Row({4, L"Devices"}, Ctl<CListBox>(List)),
};
constexpr DialogTemplate kDialog{10, L"Units", kLines};

// Members are built in this order and destroyed in reverse, so the dialog goes before the database
// and the database before its scratch file.
class CodeCombos : public ScreenTest {
protected:
    TestRegistry registry;
    // The four units are mapped to type 999 only, yet the tests open model 36 and see them. Codes
    // 2 and 4 differ only in case, and the name of code 3 has spaces around it and is the only
    // configurable one.
    ScratchDatabase scratch{
        {L"CREATE TABLE Transmitter(Type, LangID, Name)",
         L"INSERT INTO Transmitter VALUES(36, 1033, 'K'), (998, 1033, ''), (999, 1033, '')",
         L"CREATE TABLE MassFlowUnit(Code, LangID, Name, IsConfigurable)",
         L"INSERT INTO MassFlowUnit VALUES(1, 1033, 'lb/min', 0), (2, 1033, 'lb', 0), (3, 1033, ' own ', 1), "
         L"(4, 1033, 'LB', 0)",
         L"CREATE TABLE tmap_MassFlowUnit_to_Trans(Code, Type, RevisionMin, RevisionMax)",
         L"INSERT INTO tmap_MassFlowUnit_to_Trans VALUES(1, 999, 0, 9999), (2, 999, 0, 9999), (3, 999, 0, 9999), "
         L"(4, 999, 0, 9999)"}};
    ClientDatabase db{13000, 1033};
    CDialog dialog{kDialog};
    Screen s{dialog};
    void SetUp() override {
        // ClientTest is the text of resource 13000. The entry has to exist before db.Open, which
        // finds the scratch file through it.
        const CRegKey source(L"HKEY_CURRENT_USER\\SOFTWARE\\ODBC\\ODBC.INI\\ClientTest");
        ASSERT_EQ(source.Set({{L"Database", FromUtf8(scratch.file.string())}}), S_OK);
        db.Open(36, 30);
        QorCodeCombo::SetDatabase(&db);
        ASSERT_TRUE(dialog.Create());
    }
    void TearDown() override {
        // The pointer is shared by all combos and would outlive this fixture's database.
        QorCodeCombo::SetDatabase(nullptr);
        ScreenTest::TearDown();
    }
    QorCodeCombo& unit() { return *dialog.Item<QorCodeCombo>(Unit); }
};
}  // namespace

TEST_F(CodeCombos, FillThemselvesFromTheirTablesWithoutRepeats) {
    // Four rows make three entries: "LB" repeats "lb", and " own " is trimmed. The order is that
    // of the table, which the indexes below rely on.
    EXPECT_EQ(unit().GetCount(), 3);
    EXPECT_EQ(unit().GetText(2), L"own");
    EXPECT_EQ(unit().FindCode(4), -1) << "the same name again";
    // Own texts replace only names that the table marks as configurable: code 3 takes "special",
    // code 1 keeps "lb/min".
    const CodeTexts own = {{1, L"mine"}, {3, L"special"}};
    EXPECT_EQ(unit().Init(&db, &own), 0u);
    EXPECT_EQ(unit().GetText(0), L"lb/min") << "not configurable";
    EXPECT_EQ(unit().GetText(2), L"special");
    EXPECT_EQ(unit().Init(nullptr), QOR_E_CLIENT_DATABASE_ACCESS);
    unit().SetTableName(L"NoSuchTable");
    EXPECT_EQ(unit().Init(&db), QOR_E_CLIENT_DATABASE_ACCESS);
}

TEST_F(CodeCombos, GoBackToTheDevicesValueExactly) {
    unit().Display(L"2");
    EXPECT_EQ(s.text(Unit), L"lb");
    s.pick(Unit, L"own");
    EXPECT_TRUE(unit().IsHot());
    EXPECT_EQ(unit().GetCode(unit().GetCurSel()), 3u);
    s.shot("units");
    // The entry has to be found by its whole text or its code. "lb/min" stands first and begins
    // with "lb", so a search by prefix would stop there.
    unit().ChangeToCoolValue();
    EXPECT_EQ(s.text(Unit), L"lb") << "and not the lb/min before it";
    EXPECT_FALSE(unit().IsHot());
    s.pick(Unit, L"own");
    unit().SetNotYetDrawn();  // a value of the device came, but the list was open
    // The value to return to must still be "lb", although "own" was selected when the display was
    // marked as out of date.
    s.pick(Unit, L"lb/min");
    unit().ChangeToCoolValue();
    EXPECT_EQ(s.text(Unit), L"lb");
    s.pick(Unit, L"own");
    s.pick(Unit, L"lb");
    EXPECT_FALSE(unit().IsHot());
}

TEST_F(CodeCombos, ACodeThatTheListLacksShowsItsNumberWhileItIsTheDevices) {
    // Code 77 gets an entry with its number as text. It must go again once the device reports a
    // listed code, or the list would grow with each unknown one.
    const int listed = unit().GetCount();
    unit().Display(L"2");
    unit().Display(L"77");
    EXPECT_EQ(s.text(Unit), L"77");
    unit().Display(L"2");
    EXPECT_EQ(s.text(Unit), L"lb");
    EXPECT_EQ(unit().GetCount(), listed);
}

TEST_F(CodeCombos, ARefillKeepsTheDevicesCodeAndTheUsersChoice) {
    unit().Display(L"77");
    s.pick(Unit, L"lb");
    // The table has no row for 77, so a refill alone would lose it. Both the user's "lb" and the
    // device's 77 must survive, as the step back shows.
    EXPECT_TRUE(unit().Refill(&db));
    EXPECT_TRUE(unit().IsHot());
    EXPECT_EQ(unit().GetSelectedCode(), 2);
    unit().ChangeToCoolValue();
    EXPECT_EQ(s.text(Unit), L"77");
}

TEST_F(CodeCombos, EntriesComeAndGoByTheirText) {
    // The text is already there but for its case, so the call succeeds without adding an entry.
    EXPECT_EQ(unit().AddMyEntry(L"LB/MIN", 9), 0u);
    EXPECT_EQ(unit().GetCount(), 3);
    // Here the start of the text is enough: "LB" removes "lb/min", the first entry that begins
    // with it, and "lb" moves up to index 0.
    EXPECT_TRUE(unit().DeleteMyEntry(L"LB"));
    EXPECT_EQ(unit().GetText(0), L"lb");
    EXPECT_FALSE(unit().DeleteMyEntry(L"kg"));
}

TEST_F(CodeCombos, ListBoxStaysCoolWhateverIsSelected) {
    QorListBox list(L"MassFlowUnit");
    CDataExchange dx{dialog, false};
    DDX_Control(dx, List, list);
    EXPECT_EQ(list.Init(&db), 0u);
    // Unlike the combo, the list box keeps both "lb" and "LB".
    EXPECT_EQ(list.GetCount(), 4);
    s.pick(List, L"lb");
    EXPECT_EQ(list.GetCode(list.GetCurSel()), 2u);
    EXPECT_FALSE(list.IsHot());
}
