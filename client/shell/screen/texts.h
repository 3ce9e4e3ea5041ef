// The texts of this folder.
#pragma once
#include "client/texts/clienttexts.h"

// Constants at namespace scope have internal linkage, so each .cpp file that includes this header
// gets its own objects. Some texts carry a fixed number, others just their wording.
const ClientText IDS_NO_RESPONSE(
    10081, L"The serial port is open, but the device did not respond.  Connection wiring should be checked.");
const ClientText IDS_TRANSMITTER_NOT_CONNECTED(10304, L"Transmitter Not Connected");
// Goes between model name and revision in a caption, hence the comma in front and the space at the
// end.
const ClientText IDS_REV(10305, L", Rev ");
const ClientText IDS_NOT_YET_IMPLEMENTED(10308, L"Not Yet Implemented");
// Travels as a number in a posted WM_TELL, and is turned into words by the screen that receives
// it.
const ClientText IDS_SELECTION_GONE(
    10327,
    L"Your current combo selection has been changed.\nThe transmitter configuration no longer supports your current "
    L"selection.");
const ClientText IDS_PROGRESS(10340, L"Progress");
const ClientText IDS_PROCESSING_SERVER_DATA(10396, L"Processing Incoming Server Data - Please Wait");
const ClientText IDS_CANCEL(10436, L"Cancel");
const ClientText IDS_APPLY_FIRST(L"The transmitter doesn't have your changes yet. Press Apply first.");
const ClientText IDS_PORT_GONE(L"The serial port has gone.  Plug the adapter in again.");
const ClientText IDS_TAG_SILENT(
    L"No transmitter with the tag \"%s\" responds.  Check the wiring; to work with another transmitter, disconnect "
    L"and connect again.");
const ClientText IDS_NO_VALUES(
    L"The transmitter is busy, or refuses to tell its values.  Those that are marked are out of date.");
