#include "client/views/configuration/texts.h"
#include "client/texts/clienttexts.h"

static constexpr ResourceText kTexts[] = {
    {IDS_INSTALLED_OPTIONS, L"Installed Options"},
    {IDS_PREFERENCES, L"Preferences"},
    {IDS_PREFERENCES_TITLE, L"Preferences - "},
};
static const TextTable table(ClientTexts, kTexts);
