/*
 * Pairs the folder's text ids with their wording and hands the pairs to ClientTexts through one
 * static object.
 */
#include "client/device/connection/texts.h"
#include "client/texts/clienttexts.h"

static constexpr ResourceText kTexts[] = {
    {IDS_CANNOT_CONNECT, L"Error detected when attempting to connect to an QOR transmitter"},
    {IDS_SECONDS, L"Sec"},
    {IDS_CYCLES, L"Cycles"},
    {IDS_FD, L"FD"},
    {IDS_K3, L"K3"},
    {IDS_MA1, L"mA 1"},
    {IDS_VAR1, L"Var1"},
    {IDS_HERON, L"Heron"},
    {IDS_NOT_AVAILABLE, L"Not Available"},
    {IDS_ANOTHER_TRANSMITTER,
     L"Another transmitter answers on the line.  No change is sent to it.  The screens are closed and the connection "
     L"is ended; changes that were not applied are lost."},
    {IDS_LEFT_AS_IT_WAS, L"In the former transmitter this was left as it was:"},
    {IDS_SERVER_GONE, L"The OPC server has ended or does not answer.  Disconnect, and connect again."},
};
// Nothing uses this object by name: its constructor does the work at start-up, so static
// initializers elsewhere can't count on the table yet.
static const TextTable table(ClientTexts, kTexts);
