/*
 * Hands the texts of this folder that have a resource entry to ClientTexts, as pairs of identifier
 * and English wording, through one static object.
 */
#include "client/transfer/texts.h"
#include "client/texts/clienttexts.h"

// The wording is the same as in the header, so a change belongs in both places. The gaps, such as
// %s, must keep their number and kind, since the callers fill them.
static constexpr ResourceText kTexts[] = {
    {IDS_CANNOT_OPEN_FILE, L"Cannot Open File %s"},
    {IDS_DOWNLOAD_ABORTED, L"Download Aborted"},
    {IDS_GENERATING_ERROR_LOG,
     L"A write or read error has occured, generating error log file.\nPlease select file location."},
    {IDS_NO_RELEVANT_DATA, L" has no relevant data."},
    {IDS_USE_FILE_ANYWAY,
     L"The device type or software version, or the communications protocol of the selected file may not match "
     L"settings currently in use.\nDo you want to use this file anyway?"},
    {IDS_CANNOT_WRITE_FILE, L"%s could not be written."},
    {IDS_FILE_INCOMPLETE, L"The configuration in %s is incomplete."},
    {IDS_EARLIER_FILE_KEPT, L"%s is as it was before."},
    {IDS_TRANSFER_PROGRESS, L"%d of %d."},
    {IDS_DOWNLOAD_CAPTION, L"Download Device Configuration To File"},
    {IDS_UPLOAD_CAPTION, L"Upload Device Configuration From File"},
    {IDS_DOWNLOAD_BUTTON, L"Download Configuration"},
    {IDS_UPLOAD_BUTTON, L"Upload Configuration"},
    {IDS_TRANSFER_CLOSE, L"Close"},
    {IDS_UPLOAD_ABORTED, L"Upload Aborted"},
    {IDS_TRANSFER_STOP, L"Stop"},
    {IDS_UPLOAD_SUFFIX, L".Upload"},
    {IDS_DOWNLOAD_SUFFIX, L".Download"},
    {IDS_ERROR_LOG_SUFFIX, L".ErrorLog"},
};
// Nothing refers to this object by name: its constructor does the work, during static
// initialization.
static const TextTable kTable(ClientTexts, kTexts);
