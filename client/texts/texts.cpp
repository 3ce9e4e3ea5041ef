/*
 * Holds the client's English texts by number and hands them to the module from which they are
 * loaded.
 */
#include "client/texts/texts.h"

// Callers join or fill these texts as they stand, so spaces and placeholders count: IDS_DURATION
// turns 1, 2, 3, 4 into "1d:02h:03m:04s".
static constexpr ResourceText kTexts[] = {
    {IDS_CANNOT_CONNECT, L"Error detected when attempting to connect to an QOR transmitter"},
    {IDS_TRANSMITTER_NOT_CONNECTED, L"Transmitter Not Connected"},
    {IDS_REV, L", Rev "},
    {IDS_SELECTION_GONE,
     L"Your current combo selection has been changed.\nThe transmitter configuration no longer supports your current "
     L"selection."},
    {IDS_SECONDS, L"Sec"},
    {IDS_CYCLES, L"Cycles"},
    {IDS_FD, L"FD"},
    {IDS_K3, L"K3"},
    {IDS_PROCESSING_SERVER_DATA, L"Processing Incoming Server Data - Please Wait"},
    {IDS_MA1, L"mA 1"},
    {IDS_VAR1, L"Var1"},
    {IDS_HERON, L"Heron"},
    {IDS_NOT_AVAILABLE, L"Not Available"},
    {IDS_ABSOLUTE, L"-absolute"},
    {IDS_UNKNOWN_ALGORITHM_STATE, L"Unknown Algorithm State"},
    {IDS_DURATION, L"%dd:%.2dh:%.2dm:%.2ds"},
};
const Module ClientTexts(L"corvane", kTexts);
