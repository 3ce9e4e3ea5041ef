// The items that the server answers itself: settings of the port, search for slaves, direct transaction.
#pragma once
#include "server/modbus/serialio.h"

constexpr WORD kHearsOtherMaster = 11, kIsSilent = 12;  ///< of the serial port; read without the port's lock

// The caller holds the port's lock.
VARIANT ReadServerItem(CBusgateSerialIO&, ServerItemSet, WORD selector);  ///< 0 for an unknown item
/// E_FAIL for a value out of range and for an unknown item.
HRESULT WriteServerItem(CBusgateSerialIO&, CBusgatePort&, ServerItemSet, WORD selector, const VARIANT& value);
