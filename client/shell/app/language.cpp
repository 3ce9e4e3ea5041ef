/*
 * Finds language packs by the language's abbreviation and hands them to the program and three
 * libraries, each of which has texts of its own.
 */
#include "client/shell/app/language.h"
#include "client/texts/clienttexts.h"
#include "shared/qorfault/messages.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qortools/texts.h"
#include "shared/qorwidgets/qorcontrol.h"
#include "shared/qorwidgets/texts.h"

bool LoadLanguageResources(int language) {
    const CString abbreviation = GetLanguageAbbreviation(LCID(language));
    const auto pack = [&](const Module& texts) {
        // English passes null to all four, in place of a pack set earlier.
        return language == kEnglish ? nullptr : LoadLanguagePack(texts, abbreviation);
    };
    SetResourceHandle(pack(ClientTexts));
    QorUtility::SetResourceInstance(pack(QorToolsTexts));
    QorError::SetResourceInstance(pack(QorFaultTexts));
    QorControl::SetResourceInstance(pack(QorWidgetsTexts));
    return !abbreviation.empty();
}
