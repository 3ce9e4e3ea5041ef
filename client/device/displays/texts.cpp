/*
 * Pairs this folder's text constants with their English wording in a static table for ClientTexts.
 */
#include "client/device/displays/texts.h"
#include "client/texts/clienttexts.h"

static constexpr ResourceText kTexts[] = {
    {IDS_ABSOLUTE, L"-absolute"},
    {IDS_UNKNOWN_ALGORITHM_STATE, L"Unknown Algorithm State"},
    {IDS_DURATION, L"%dd:%.2dh:%.2dm:%.2ds"},
};
static const TextTable table(ClientTexts, kTexts);
