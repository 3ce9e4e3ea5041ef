/*
 * Adds the texts of the process-variable screens to the client's text table when the program
 * starts.
 */
#include "client/views/monitoring/texts.h"
#include "client/texts/clienttexts.h"

static constexpr ResourceText kTexts[] = {
    {IDS_PROCESS_VARS, L"Process Variable Dialog"},
    {IDS_VOLUME, L"Volume"},
    {IDS_GAS_VOLUME, L"Gas Volume"},
    {IDS_PROCESS_VARS_TITLE, L"Process Variables - "},
};
static const TextTable table(ClientTexts, kTexts);
