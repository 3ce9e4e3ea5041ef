// Result codes of the component layer.
#pragma once
#include "platform/base/types.h"

// The top bit is set in each, so they count as failures. Codes from 0x80040200 up are defined by
// each interface for itself: the three CONNECT_E values have their meaning only where connection
// points are concerned.
inline constexpr HRESULT CLASS_E_NOAGGREGATION = HR(0x80040110), REGDB_E_CLASSNOTREG = HR(0x80040154),
                         CO_E_CLASSSTRING = HR(0x800401F3), CO_E_SERVER_EXEC_FAILURE = HR(0x80080005),
                         CO_E_SERVER_STOPPING = HR(0x80080008), RPC_E_DISCONNECTED = HR(0x80010108),
                         RPC_E_FAULT = HR(0x80010104), RPC_E_INVALID_DATA = HR(0x8001000F),
                         RPC_E_TIMEOUT = HR(0x8001011F), RPC_E_SERVERCALL_RETRYLATER = HR(0x8001010A),
                         CONNECT_E_NOCONNECTION = HR(0x80040200), CONNECT_E_ADVISELIMIT = HR(0x80040201),
                         CONNECT_E_CANNOTCONNECT = HR(0x80040202);
