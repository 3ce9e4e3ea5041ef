// The texts of this folder.
#pragma once
#include "client/texts/clienttexts.h"

const ClientText IDS_INSTALLED_OPTIONS(10058, L"Installed Options");
const ClientText IDS_PREFERENCES(10059, L"Preferences");
const ClientText IDS_PREFERENCES_TITLE(10745, L"Preferences - ");
