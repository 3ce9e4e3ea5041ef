/*
 * Supplies the wordings of this folder's texts as a table, which is attached to ClientTexts when
 * the program's static objects are built.
 */
#include "client/shell/screen/texts.h"
#include "client/texts/clienttexts.h"

// The wordings also stand in texts.h, so a change has to be made in both places. The %s in
// IDS_TAG_SILENT must survive any rewording, since the tag goes there.
static constexpr ResourceText kTexts[] = {
    {IDS_NO_RESPONSE,
     L"The serial port is open, but the device did not respond.  Connection wiring should be checked."},
    {IDS_TRANSMITTER_NOT_CONNECTED, L"Transmitter Not Connected"},
    {IDS_REV, L", Rev "},
    {IDS_NOT_YET_IMPLEMENTED, L"Not Yet Implemented"},
    {IDS_SELECTION_GONE,
     L"Your current combo selection has been changed.\nThe transmitter configuration no longer supports your current "
     L"selection."},
    {IDS_PROGRESS, L"Progress"},
    {IDS_PROCESSING_SERVER_DATA, L"Processing Incoming Server Data - Please Wait"},
    {IDS_CANCEL, L"Cancel"},
    {IDS_PORT_GONE, L"The serial port has gone.  Plug the adapter in again."},
    {IDS_TAG_SILENT,
     L"No transmitter with the tag \"%s\" responds.  Check the wiring; to work with another transmitter, disconnect "
     L"and connect again."},
    {IDS_NO_VALUES, L"The transmitter is busy, or refuses to tell its values.  Those that are marked are out of date."},
};
// Nothing refers to this object by name; constructing it is what matters.
static const TextTable table(ClientTexts, kTexts);
