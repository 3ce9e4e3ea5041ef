// The texts of this folder.
#pragma once
#include "client/texts/clienttexts.h"

const ClientText IDS_ABSOLUTE(64018, L"-absolute");
const ClientText IDS_UNKNOWN_ALGORITHM_STATE(64028, L"Unknown Algorithm State");
const ClientText IDS_DURATION(64036, L"%dd:%.2dh:%.2dm:%.2ds");
