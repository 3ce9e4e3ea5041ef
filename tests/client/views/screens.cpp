#include "client/shell/screen/screens.h"
#include "platform/data/recordset.h"
#include <gtest/gtest.h>
#include <set>

/// data/client/screens.txt names a screen's class, and the class offers itself.
TEST(Screens, AreNamedByTheDatabaseAndOffered) {
    std::set<std::string> named = {
        "CConnect",  // there without a transmitter
        "EDProcessVarsNickel",
        "ConfigEDTabPlover",  // the core processor decides; see availability.cpp
        "EntrainedGasAnalyst",
        "ConfigModbus",  // no model has them yet
    };
    CDatabase database;
    ASSERT_EQ(database.OpenEx(L"DSN=NewCorvaneDB"), S_OK);
    CRecordset rows(&database);
    ASSERT_EQ(rows.Open(CRecordset::snapshot, L"SELECT DISTINCT Name FROM Screens"), S_OK);
    for (CString name; !rows.IsEOF(); rows.MoveNext()) {
        rows.GetFieldValue(0, name);
        named.insert(ToUtf8(name));
    }
    for (const auto& [screenClass, maker] : GetOfferedScreens())
        EXPECT_EQ(named.erase(std::string(screenClass)), 1u) << screenClass << " has no row";
    for (const std::string& name : named) ADD_FAILURE() << name << " isn't offered";
}
