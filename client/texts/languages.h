// For what was stored under a text that the program shows: another language may have been the user's then.
#pragma once
#include "client/texts/clienttexts.h"
#include <vector>

std::vector<CString> InEveryLanguage(DWORD text);
