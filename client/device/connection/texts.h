// The texts of this folder.
#pragma once
#include "client/texts/clienttexts.h"

// Being const at namespace scope, these objects exist once in each source file that includes the
// header. The wording stands here and in the table of texts.cpp.
const ClientText IDS_CANNOT_CONNECT(10001, L"Error detected when attempting to connect to an QOR transmitter");
const ClientText IDS_SECONDS(10342, L"Sec");
const ClientText IDS_CYCLES(10343, L"Cycles");
const ClientText IDS_FD(10344, L"FD");
const ClientText IDS_K3(10345, L"K3");
const ClientText IDS_MA1(10409, L"mA 1");
const ClientText IDS_VAR1(10410, L"Var1");
const ClientText IDS_HERON(10512, L"Heron");
// From here on the ids are made from their wording alone, without a number.
const ClientText IDS_NOT_AVAILABLE(L"Not Available");
const ClientText IDS_ANOTHER_TRANSMITTER(
    L"Another transmitter answers on the line.  No change is sent to it.  The screens are closed and the connection "
    L"is ended; changes that were not applied are lost.");
const ClientText IDS_LEFT_AS_IT_WAS(L"In the former transmitter this was left as it was:");
const ClientText IDS_SERVER_GONE(L"The OPC server has ended or does not answer.  Disconnect, and connect again.");
