#pragma once
#include "client/texts/languages.h"
#include <string_view>

/// Where the settings keep the user's language, as a Windows language number. Everybody's settings have it misspelt so.
inline constexpr std::wstring_view kLanguageSection = L"Langauge", kLanguageEntry = L"LanguageID";

/// Covers the texts of the program and its libraries with those of a language pack, where there is one.
/// False for a language that isn't known.
bool LoadLanguageResources(int language);
