// The texts of this folder.
#pragma once
#include "client/texts/clienttexts.h"

// Constants at namespace scope have internal linkage, so each source file that includes this
// header gets its own set. A text is declared either with a leading number or with its wording
// alone.
const ClientText IDS_INIT_INSTANCE(10007, L"Process Initialization (InitInstance)");
// The caller has to fill in %s with the name under which the damaged file is kept.
const ClientText IDS_SETTINGS_DAMAGED(
    L"The program's settings were damaged, and some may be missing. The damaged file is kept as %s.");
// Takes two values in this order: where the settings are, then a remark that follows as a sentence
// of its own.
const ClientText IDS_SETTINGS_UNREADABLE(L"The program's settings in %s can't be read, so the defaults apply. %s");
const ClientText IDS_CONNECTION(10369, L"Connection:  ");
const ClientText IDS_FAULT_STATUS(10370, L"Device Fault Status:  ");
const ClientText IDS_COMM_ERROR(10372, L"COMM ERROR ");
const ClientText IDS_BUSY(L"BUSY");
const ClientText IDS_UNKNOWN(10373, L"UNKNOWN ");
const ClientText IDS_NONE(10374, L"NONE ");
const ClientText IDS_ALARMS(10375, L"ALARMS ");
const ClientText IDS_NO_ALARMS(10378, L"NO ALARMS ");
const ClientText IDS_INVALID(10379, L"INVALID ");
const ClientText IDS_STOP_LOGGING(10387, L"Closing window will force logging to stop!!\nDo you want to close window?");
// ConfigPage asks this with Yes and No before it closes its frame. Yes gives up the edits, so a
// new wording must keep that sense.
const ClientText IDS_UNSAVED_PAGES(
    10392, L"One or more configuration pages have unsaved changes.  Are you sure you want to continue?");
// COptions shows this after the new language has been stored and loaded.
const ClientText IDS_RESTART_FOR_LANGUAGE(10445, L"Corvane II must be restarted for the changes to take effect.");
const ClientText IDS_TAG(10447, L"Tag:");
const ClientText IDS_BITMAP_FILE_EMPTY(10515, L"Empty bitmap file");
const ClientText IDS_BITMAP_FILE_INVALID(10516, L"Invalid bitmap file");
// A file name rather than a sentence to read.
const ClientText IDS_HELP_FILE(10527, L"corvane.chm");
const ClientText IDS_RATE_NOT_APPLICABLE(10549, L"Not Applicable");
const ClientText IDS_RATE_NORMAL(10550, L"Normal");
const ClientText IDS_RATE_SPECIAL(10551, L"Special");
const ClientText IDS_UPDATE_RATE(10552, L" Update Rate: ");
// This and the next are database names, not messages.
const ClientText IDS_CLIENT_DATABASE(13000, L"NewCorvaneDB");
const ClientText IDS_LOGGER_DATABASE(13001, L"DataLoggerDB");
const ClientText IDS_NO_LOGGER_DATABASE(L"Data logger database failed to load, feature will be disabled.");
const ClientText IDS_DISCONNECTING(L"Please wait while Corvane II disconnects.");
const ClientText IDS_EXITING(L"Please wait while Corvane II disconnects and exits.");
// Sixteen registers, both ends included. The next text names the same range, so the two change
// together.
const ClientText IDS_GIVING_SLOTS_BACK(
    L"The transmitter's variable slots (registers 40753 to 40768) are being restored.");
const ClientText IDS_SLOTS_NOT_GIVEN_BACK(
    L"Some of the transmitter's variable slots (registers 40753 to 40768) still name what Corvane's screens showed. "
    L"Connect again to restore them.");
const ClientText IDS_AWAITING_TRANSMITTER(L"Waiting for the transmitter's answer.");
