/*
 * Swaps certain variable names between the database's spelling and the displayed one. Names
 * outside the table pass unchanged in both directions, as does every name while no transmitter is
 * known to DisplayName.
 */
#include "client/logging/variables/names.h"
#include "client/device/connection/transmitter.h"
#include "client/logging/texts.h"
#include "client/texts/languages.h"
#include <algorithm>

static const struct {
    DWORD database, shown;
} kRenamed[] = {{IDS_NAME_MASS_FLOW, IDS_NAME_FLOW}, {IDS_NAME_MASS_TOTAL, IDS_NAME_TOTAL}};

CString DisplayName(const CString& name) {
    const auto t = Session().GetTransmitter();
    if (!t || !t->Is("Wend Sorn")) return name;
    for (const auto& renamed : kRenamed)
        if (name == LoadString(renamed.database)) return LoadString(renamed.shown);
    return name;
}
CString DatabaseName(const CString& name) {
    // Compares with all languages, so a name written under another language setting is still
    // recognised.
    for (const auto& renamed : kRenamed)
        if (std::ranges::count(InEveryLanguage(renamed.shown), name)) return LoadString(renamed.database);
    return name;
}
