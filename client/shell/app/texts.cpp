/*
 * Pairs text ids with their wording and hands the list to a TextTable for ClientTexts, built
 * during static initialization.
 */
#include "client/shell/app/texts.h"
#include "client/texts/clienttexts.h"

// The ids declared in texts.h have the same wording here as there, so a change has to be made in
// both. Blanks at the end of a text, as in "NONE ", belong to it. Ids of texts.h that are absent
// here, such as IDS_BUSY, have their wording only there.
static constexpr ResourceText kTexts[] = {
    {IDS_INIT_INSTANCE, L"Process Initialization (InitInstance)"},
    {IDS_CONNECTION, L"Connection:  "},
    {IDS_FAULT_STATUS, L"Device Fault Status:  "},
    {IDS_COMM_ERROR, L"COMM ERROR "},
    {IDS_UNKNOWN, L"UNKNOWN "},
    {IDS_NONE, L"NONE "},
    {IDS_ALARMS, L"ALARMS "},
    {IDS_NO_ALARMS, L"NO ALARMS "},
    {IDS_INVALID, L"INVALID "},
    {IDS_STOP_LOGGING, L"Closing window will force logging to stop!!\nDo you want to close window?"},
    {IDS_UNSAVED_PAGES, L"One or more configuration pages have unsaved changes.  Are you sure you want to continue?"},
    {IDS_RESTART_FOR_LANGUAGE, L"Corvane II must be restarted for the changes to take effect."},
    {IDS_TAG, L"Tag:"},
    {IDS_BITMAP_FILE_EMPTY, L"Empty bitmap file"},
    {IDS_BITMAP_FILE_INVALID, L"Invalid bitmap file"},
    {IDS_BITMAP_COMPRESS, L"Unable to compress this DIB"},
    {IDS_BITMAP_READ, L"Read error"},
    {IDS_BITMAP_WRITE, L"write error"},
    {IDS_HELP_FILE, L"corvane.chm"},
    {IDS_RATE_NOT_APPLICABLE, L"Not Applicable"},
    {IDS_RATE_NORMAL, L"Normal"},
    {IDS_RATE_SPECIAL, L"Special"},
    {IDS_UPDATE_RATE, L" Update Rate: "},
    {IDS_CLIENT_DATABASE, L"NewCorvaneDB"},
    {IDS_LOGGER_DATABASE, L"DataLoggerDB"},
    {IDS_NO_LOGGER_DATABASE, L"Data logger database failed to load, feature will be disabled."},
    {IDS_DISCONNECTING, L"Please wait while Corvane II disconnects."},
    {IDS_EXITING, L"Please wait while Corvane II disconnects and exits."},
};
// Nothing refers to this object by name; it is there for what its constructor does.
static const TextTable table(ClientTexts, kTexts);
