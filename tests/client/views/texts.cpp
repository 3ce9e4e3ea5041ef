// The texts of the whole program, which its folders bring one by one.
#include "client/texts/clienttexts.h"
#include "platform/base/folder.h"
#include "platform/ui/exchange.h"
#include "shared/qorfault/messages.h"
#include "shared/qortools/texts.h"
#include "shared/qorwidgets/texts.h"
#include <fstream>
#include <gtest/gtest.h>

TEST(Texts, ANumberHasOneText) {
    for (const ResourceText& t : ClientTexts.GetTexts()) EXPECT_STREQ(ClientTexts.Find(t.id), t.text) << t.id;
}

TEST(Texts, ALanguagePackNamesOnlyTextsThatExist) {
    for (const Module* module : {&std::as_const(ClientTexts), &QorToolsTexts, &QorFaultTexts, &QorWidgetsTexts}) {
        std::ifstream file(ProgramFolder() / ToUtf8(CString(module->name()) + L"DEU.txt"));
        int texts = 0;
        for (std::string line; std::getline(file, line);) {
            const std::string key = line.substr(0, line.find('='));
            if (line[0] == '#' || key.find('.') != key.npos || line.empty()) continue;
            const DWORD id = DWORD(std::stoul(key, nullptr, 0));
            EXPECT_TRUE(module->Find(id) || (module == &ClientTexts && ExchangeTexts.Find(id)))
                << ToUtf8(module->name()) << " " << key;
            ++texts;
        }
        EXPECT_GT(texts, 0) << ToUtf8(module->name());
    }
}
