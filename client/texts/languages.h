#pragma once
#include "client/texts/clienttexts.h"
#include <vector>

inline constexpr int kEnglish = 1033;  ///< by its Windows number, as all languages

/// For what was stored under a text that the program shows: another language may have been the user's then.
std::vector<CString> InEveryLanguage(DWORD text);
