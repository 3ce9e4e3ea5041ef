// The client database as the build makes it.
#include "catalogue/models.h"
#include "platform/base/resource.h"
#include "platform/data/recordset.h"
#include "shared/qorstore/clientdatabase.h"
#include <gtest/gtest.h>
#include <regex>

namespace {
constexpr ResourceText kTexts[] = {{13000, L"NewCorvaneDB"}};
// ClientDatabase is given the id 13000 rather than a name. This module supplies the text for that
// id, which is also the data source that a later test opens directly as DSN=NewCorvaneDB.
const Module texts(L"test", kTexts);

// The lookup's own result is dropped. A lookup that finds nothing shows as "(none)" as long as it
// leaves the text alone, so callers can tell a missing row from one that holds an empty text.
CString Field(const ClientDatabase& db, const wchar_t* table, const wchar_t* field, int key) {
    CString text = L"(none)";
    db.GetFieldValue(table, field, key, text);
    return text;
}

TEST(NewCorvaneDB, HasEveryTableForEveryModelAndLanguage) {
    for (const int language : {1031, 2052}) {
        ClientDatabase db(13000, language);
        for (const Model& model : kModels) {
            // An assertion, since without an open database each lookup below would fail for the
            // same reason and bury the model that caused it.
            ASSERT_EQ(db.Open(model.type, 45), 0u) << model.type;
            EXPECT_NE(Field(db, L"Transmitter", L"Name", model.type), L"(none)");
            EXPECT_EQ(Field(db, L"TemperatureUnit", L"Name", 32), L"degC") << model.type;
            CString name;
            // Only success counts here. The row is chosen by a condition on another column instead
            // of by key, and the name found isn't compared.
            EXPECT_TRUE(db.GetFieldValue(L"Screens", L"Name", name, {{L"CategoryName", L"ProcessVars"}})) << model.type;
            db.Close();
        }
    }
}

// German has its own texts. French (1036) has none for this variable and must get the English
// "Density", not an empty or missing name.
TEST(NewCorvaneDB, SpeaksTheUsersLanguage) {
    for (const auto& [language, name] : {std::pair(1031, L"Dichte"), {1033, L"Density"}, {1036, L"Density"}}) {
        ClientDatabase db(13000, language);
        db.Open(36, 45);
        EXPECT_EQ(Field(db, L"ProcessVariable", L"Name", 3), name);
    }
    ClientDatabase german(13000, 1031);
    german.Open(36, 45);
    EXPECT_TRUE(Field(german, L"FCFVAbortCode", L"AbortMessage", 1).starts_with(L"Die Prüfung"));
    EXPECT_TRUE(Field(german, L"FCFVAbortCode", L"CorrectionMessage", 1).starts_with(L"Starten Sie"));
}

// Runs a query and returns its first column, one entry for each row. The open is checked with
// EXPECT because ASSERT needs a function that returns void.
std::vector<CString> Select(CDatabase& db, const CString& sql) {
    std::vector<CString> column;
    CRecordset rows(&db);
    EXPECT_EQ(rows.Open(CRecordset::snapshot, sql), S_OK) << ToUtf8(sql);
    for (; !rows.IsEOF(); rows.MoveNext()) rows.GetFieldValue(0, column.emplace_back());
    return column;
}
// Looks for German names that were left in English: a name that is the same in both languages and
// still contains an ordinary word was probably never translated.
TEST(NewCorvaneDB, ListsNothingInEnglishToAGerman) {
    // Finds a word that starts with at least three lower-case letters, after an optional capital.
    // Abbreviations in capitals pass. The words in the lookahead are spelt alike in both languages
    // or are names of materials; it has no word end, so longer words that begin with one of them
    // pass too.
    const std::wregex english(
        L"\\b(?!Normal|Standard|Terminal|Text|Trigger|Argon|Helium|Monel|Inconel|Hastelloy|Halar|Tefzel)[A-Z]?[a-z]{3,"
        L"}");
    int lists = 0;
    for (const wchar_t* source : {L"DSN=NewCorvaneDB", L"DSN=DataLoggerDB"}) {
        CDatabase db;
        ASSERT_EQ(db.OpenEx(source), S_OK);
        // Keeps the tables that have both a LangID and a Name column: the join gives one row for
        // each matching column, and only a count of 2 means both. Unit tables are left out because
        // their symbols are the same in each language.
        for (const CString& list :
             Select(db,
                    L"SELECT m.name FROM sqlite_master m JOIN pragma_table_info(m.name) c WHERE c.name IN "
                    L"('LangID', 'Name') AND m.name NOT LIKE '%Unit%' AND m.name NOT IN ('Transmitter', "
                    L"'EDConcentrationCode') GROUP BY m.name HAVING count(*) = 2")) {
            ++lists;
            // INTERSECT yields the names that occur in both languages, whatever their codes, and
            // each of them once.
            for (const CString& entry : Select(db, L"SELECT Name FROM " + list +
                                                       L" WHERE LangID = 1031 INTERSECT "
                                                       L"SELECT Name FROM " +
                                                       list + L" WHERE LangID = 1033"))
                EXPECT_FALSE(std::regex_search(entry, english)) << ToUtf8(list + L": " + entry);
        }
    }
    // Without this floor the test would pass if the query above found no tables at all. The count
    // runs over both data sources.
    EXPECT_GT(lists, 80);
}

// Each model's items, and the fields that serve it for a duty: all of them must be known items.
TEST(NewCorvaneDB, NamesItemsThatTheModelHas) {
    ClientDatabase db(13000, 1033);
    for (const Model& model : kModels)
        for (const int revision : {10, 65}) {
            ASSERT_EQ(db.Open(model.type, revision), 0u);
            // Rows that don't exist come back as "(none)" and rows without an item as an empty
            // text. Neither contains the searched word, so the loop may run past gaps in the
            // table.
            for (int row = 0; row <= 70; ++row) {
                CString item = Field(db, L"OpcItemId", L"Hart_ItemName", row), name;
                const std::size_t at = item.find(L"GenericTransmitter");
                if (at == item.npos) continue;
                // "GenericTransmitter" has 18 characters, so the rest starts at the point behind
                // it. Whatever stood before the word, such as "COM1.Specific_", gives way to the
                // model's own branch.
                const CString known = FromUtf8(model.branch) + item.substr(at + 18);
                EXPECT_TRUE(db.GetFieldValue(L"DataItems", L"Name", known, name)) << model.type << ToUtf8(known);
            }
            // The counter-check: a lookup of an item that isn't there must fail, or the successes
            // above would prove nothing.
            CString unknown;
            EXPECT_FALSE(db.GetFieldValue(L"DataItems", L"Name", L"DummyItem", unknown));
            db.Close();
        }
}

// The cases come in pairs around a change. Row 66 of model 36 names one command at revision 44 and
// its _GE5OR7 form at 45; row 47 of model 39 changes between 39 and 40. Row 4 depends on the
// model: 21 gets Str4, 41 gets Str8.
TEST(NewCorvaneDB, ChoosesTheFieldByModelAndRevision) {
    const CString generic = L"COM1.Specific_GenericTransmitter.";
    const struct {
        int type, revision, row;
        const wchar_t* item;
    } cases[] = {{36, 44, 46, L"C131_ReadStaticDataSetupParameters.sfpDensityCutoff"},
                 {36, 25, 31, L"C136_ReadFrequencyOutputFactors_VEYRA_REV_LT3.sfpFrequencySetpoint"},
                 {36, 44, 66, L"C134_WriteDirectionConfig.byFlowDirectionConfigCode"},
                 {36, 45, 66, L"C134_WriteDirectionConfig_GE5OR7.byFlowDirectionConfigCode"},
                 {39, 39, 47, L"C222_ReadRS485DigitalCommSetupParameters.byProtocolCode"},
                 {39, 40, 47, L"C222_ReadRS485DigitalCommSetupParameters_GE4.byProtocolCode"},
                 {21, 29, 0, L"C207_ReadDensityCoefForHighFlow.sfpFlowEffectOnDensCorrFactor"},
                 {21, 35, 0, L"C207_ReadDensityCoefForHighFlow_v30.sfpFlowEffectOnDensCorrFactor"},
                 {21, 35, 4, L"C130_ReadStaticDataSpecialMassUnits.strSpecialMassFlowUnitsString_Str4"},
                 {41, 45, 4, L"C130_ReadStaticDataSpecialMassUnits.strSpecialMassFlowUnitsString_Str8"},
                 {21, 35, 17, L"C211_ReadMassRateFlowFactor.sfpMassRateFlowFactor"},
                 {52, 14, 61, L"C230_ReadFeatureKey_GE5OR7.wFeatureKeyBits"},
                 {52, 45, 60, L"C215_ReadAddlDiagnostic.wStatusWord420"},
                 {52, 45, 30, L"C210_ReadOutputChannelSetup.byPowerSourceReserved252"},
                 {65, 65, 62, L"C233_ReadProcessMonitorSetup_GE5OR7.byProcessVariableCode"}};
    ClientDatabase db(13000, 1033);
    for (auto& c : cases) {
        db.Open(c.type, c.revision);
        EXPECT_EQ(Field(db, L"OpcItemId", L"Hart_ItemName", c.row), generic + c.item);
        db.Close();
    }
    // An empty text, not "(none)", is expected: the row is found but names no item. The same row
    // has a density cutoff at revision 44.
    db.Open(36, 25);
    EXPECT_EQ(Field(db, L"OpcItemId", L"Hart_ItemName", 46), L"");  // the early form of the command lacks it
    db.Close();
    db.Open(21, 35);
    EXPECT_EQ(Field(db, L"OpcItemId", L"Hart_ItemName", 61), L"");
    // The Modbus column is chosen apart from the HART one: for model 21 at revision 35, row 4 is
    // Str8 here but Str4 there.
    EXPECT_EQ(Field(db, L"OpcItemId", L"Modbus_ItemName", 4),
              L"GenericPort.GenericVeyra.str40052_SpecialMassFlowUnit_Str8");
}
}  // namespace
