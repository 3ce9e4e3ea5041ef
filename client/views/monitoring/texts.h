// The texts of this folder.
#pragma once
#include "client/texts/clienttexts.h"

// The wording of these four stands in texts.cpp as well, so a change belongs in both places.
const ClientText IDS_PROCESS_VARS(10004, L"Process Variable Dialog");
const ClientText IDS_VOLUME(10537, L"Volume");
const ClientText IDS_GAS_VOLUME(10538, L"Gas Volume");
const ClientText IDS_PROCESS_VARS_TITLE(10700, L"Process Variables - ");
