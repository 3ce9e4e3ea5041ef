// The HTML reports with a "{%Key%}" for each text. They are the same in every language.
#pragma once
#include <string>

enum : int { KnownDensityTemplate = 353, StructuralIntegrityTemplate = 137 };
std::string LoadHtmlTemplate(int);
