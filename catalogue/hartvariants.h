#pragma once
#include "catalogue/hartcatalogue.h"
#include <vector>

inline constexpr int kRevision3 = 30, kRevision4 = 40;  ///< where variants of commands begin

/// What may follow a command's name at a software revision. The first variant that the model has is the one to use.
inline std::vector<std::string> variantSuffixes(const ModelFacts& model, int revision) {
    std::vector<std::string> suffixes;
    if (model.later) suffixes.push_back("_GE5OR7");
    if (revision >= kRevision4) suffixes.push_back("_GE4");
    if (revision >= kRevision3 && model.ostra) suffixes.push_back("_v30");
    if (revision < kRevision3 && !model.ostra && !model.later) suffixes.push_back("_VEYRA_REV_LT3");
    suffixes.push_back("");
    return suffixes;
}
