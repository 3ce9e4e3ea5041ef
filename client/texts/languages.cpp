/*
 * Collects one text from five modules. The packs are loaded at the first call and kept; equal
 * texts aren't merged, so the result has five entries.
 */
#include "client/texts/languages.h"

std::vector<CString> InEveryLanguage(DWORD text) {
    static const HINSTANCE kLanguages[] = {nullptr, &ClientTexts, LoadLanguagePack(ClientTexts, L"DEU"),
                                           LoadLanguagePack(ClientTexts, L"FRA"),
                                           LoadLanguagePack(ClientTexts, L"CHS")};
    std::vector<CString> texts;
    for (const HINSTANCE language : kLanguages) texts.push_back(LoadString(language, text));
    return texts;
}
