// The texts of the whole program, which its folders bring one by one.
#include "client/texts/clienttexts.h"
#include "platform/base/folder.h"
#include "platform/com/errortext.h"
#include "platform/ui/exchange.h"
#include "shared/qorfault/messages.h"
#include "shared/qortools/texts.h"
#include "shared/qorwidgets/texts.h"
#include <algorithm>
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
            const bool isNumber = key.find_first_not_of("0123456789ABCDEFx.-") == key.npos;
            if (line[0] == '#' || line.empty() || (isNumber && key.find('.') != key.npos)) continue;
            const auto isNamed = [&](const ResourceText& t) {
                return isNumber ? t.id == std::stoul(key, nullptr, 0) : t.text == Unescape(FromUtf8(key));
            };
            CString answer;  // of a server
            const bool isAnswer = module == &QorFaultTexts && isNumber &&
                                  SUCCEEDED(GetErrorText(HR(DWORD(std::stoul(key, nullptr, 0))), answer));
            EXPECT_TRUE(isAnswer || std::ranges::any_of(module->GetTexts(), isNamed) ||
                        (module == &ClientTexts && std::ranges::any_of(ExchangeTexts.GetTexts(), isNamed)))
                << ToUtf8(module->name()) << " " << key;
            ++texts;
        }
        EXPECT_GT(texts, 0) << ToUtf8(module->name());
    }
}
