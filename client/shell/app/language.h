#pragma once
#include <string_view>

inline constexpr int kEnglish = 1033;
/// Where the settings keep the user's language, as a Windows language number. Everybody's settings have it misspelt so.
inline constexpr std::wstring_view kLanguageSection = L"Langauge", kLanguageEntry = L"LanguageID";

/// Covers the texts of the program and its libraries with those of a language pack, where there is one.
/// False for a language that isn't known.
bool LoadLanguageResources(int language);
