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
};
static const TextTable table(ClientTexts, kTexts);
