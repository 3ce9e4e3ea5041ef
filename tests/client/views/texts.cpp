// The texts of the whole program, which its folders bring one by one.
#include "client/texts/clienttexts.h"
#include "platform/base/folder.h"
#include "platform/com/errortext.h"
#include "platform/data/recordset.h"
#include "platform/ui/exchange.h"
#include "shared/qorfault/messages.h"
#include "shared/qortools/texts.h"
#include "shared/qorwidgets/texts.h"
#include <algorithm>
#include <fstream>
#include <gtest/gtest.h>

// If two entries shared a number, Find could return just one of their texts, and the other would
// fail here unless it read the same.
TEST(Texts, ANumberHasOneText) {
    for (const ResourceText& t : ClientTexts.GetTexts()) EXPECT_STREQ(ClientTexts.Find(t.id), t.text) << t.id;
}

TEST(Texts, ALanguagePackNamesOnlyTextsThatExist) {
    for (const Module* module : {&std::as_const(ClientTexts), &QorToolsTexts, &QorFaultTexts, &QorWidgetsTexts}) {
        std::ifstream file(ProgramFolder() / ToUtf8(CString(module->name()) + L"DEU.txt"));
        int texts = 0;
        for (std::string line; std::getline(file, line);) {
            const std::string key = line.substr(0, line.find('='));
            // A key is either a number or the English text itself.
            const bool isNumber = key.find_first_not_of("0123456789ABCDEFx.-") == key.npos;
            if (line[0] == '#' || line[0] == '.' || line.empty() || (isNumber && key.find('.') != key.npos)) continue;
            const auto isNamed = [&](const ResourceText& t) {
                // Base 0 lets the prefix decide, so 0x10 is 16 and 10 is ten.
                return isNumber ? t.id == std::stoul(key, nullptr, 0) : t.text == Unescape(FromUtf8(key));
            };
            CString answer;  // of a server
            // A number in this pack may also be the error code of a server, whose text isn't in
            // the module's list but is found through GetErrorText.
            const bool isAnswer = module == &QorFaultTexts && isNumber &&
                                  SUCCEEDED(GetErrorText(HR(DWORD(std::stoul(key, nullptr, 0))), answer));
            EXPECT_TRUE(isAnswer || std::ranges::any_of(module->GetTexts(), isNamed) ||
                        (module == &ClientTexts && std::ranges::any_of(ExchangeTexts.GetTexts(), isNamed)))
                << ToUtf8(module->name()) << " " << key;
            ++texts;
        }
        // A file that can't be opened yields no lines, and would otherwise pass unnoticed.
        EXPECT_GT(texts, 0) << ToUtf8(module->name());
    }
}

/// The logger compares some of the client's names with the database's.
TEST(Texts, AVariableHasOneNameInGerman) {
    // Pairs the English (1033) and German (1031) names of a variable by its code, then looks for
    // client texts equal to the English one. Where there is one, the language pack must translate
    // it exactly as the database does.
    const HINSTANCE german = LoadLanguagePack(ClientTexts, L"DEU");
    CDatabase database;
    ASSERT_EQ(database.OpenEx(L"DSN=NewCorvaneDB"), S_OK);
    CRecordset rows(&database);
    ASSERT_EQ(rows.Open(CRecordset::snapshot,
                        L"SELECT DISTINCT e.Name, g.Name FROM ProcessVariable e JOIN ProcessVariable g USING (Code) "
                        L"WHERE e.LangID = 1033 AND g.LangID = 1031"),
              S_OK);
    int shared = 0;
    for (CString english, name; !rows.IsEOF(); rows.MoveNext()) {
        rows.GetFieldValue(0, english);
        rows.GetFieldValue(1, name);
        for (const ResourceText& t : ClientTexts.GetTexts()) {
            // Many names may have no counterpart in the client, so they are passed over. A text
            // that occurs under several numbers is compared for each.
            if (t.text != english) continue;
            ++shared;
            EXPECT_EQ(LoadString(german, t.id), name) << ToUtf8(english);
        }
    }
    // Guards against a test that compares nothing, as it would if the query gave no rows or the
    // English names no longer matched.
    EXPECT_GT(shared, 3);
}
