// For pages that change how the transmitter is reached: the program follows what it has confirmed.
#pragma once
#include "client/views/connect/connectionsettings.h"
#include <functional>

/// Over Modbus, before a write that changes how the transmitter speaks: the server's scans would wait out a silence for
/// each block of registers, or bring floats in the wrong order. They go on when the window next handles its messages.
void PauseAllScans();
/// Points the running server at the new settings, and proves them by a read.
DWORD Reconnect(const ConnectParameters&);
void ReportLostConnection(DWORD adviceText);
/// After a failed write of an address or port settings: it may have arrived all the same. Says so if nothing answers.
void WarnIfOutOfReach();
/// For the next connection. A failure is reported.
void ChangeConnectionSettings(const std::function<void(ConnectionSettings&)>&);
