// What the servers say of an item whose device was asked, besides failures.
#pragma once
#include "platform/com/results.h"

constexpr HRESULT kAnswered = HR(0x00048000);     ///< HART's response code and device status go into the low bytes
constexpr HRESULT kNotAnswered = HR(0x40048000);  ///< or misheard; a Modbus exception goes into the low byte
constexpr HRESULT kNoSuchRegister = kNotAnswered | 2;

/// Of a device that is asked who it is: it is there, but busy.
constexpr HRESULT kDeviceBusy = RPC_E_SERVERCALL_RETRYLATER;
