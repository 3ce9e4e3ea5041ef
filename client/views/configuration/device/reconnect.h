// For pages that change how the transmitter is reached: the program follows what it has confirmed.
#pragma once
#include "client/views/connect/connectionsettings.h"
#include <functional>

/// Points the running server at the new settings, and proves them by a read.
DWORD Reconnect(const ConnectParameters&);
void ReportLostConnection(DWORD adviceText);
/// After a failed write of an address or port settings: it may have arrived all the same. Says so if nothing answers.
void WarnIfOutOfReach();
/// For the next connection. A failure is reported.
void ChangeConnectionSettings(const std::function<void(ConnectionSettings&)>&);
