// The items that the server answers itself: settings of the port, search for slaves, direct transaction.
#pragma once
#include "server/modbus/serialio.h"

enum : WORD { TransmissionMode = 10, PollAddress = 0, SlaveAddress = 15 };  // selectors besides PortItem's

/// The caller holds the port's lock. E_FAIL for a value out of range and for an unknown item.
HRESULT ReadServerItem(CBusgateSerialIO&, ServerItemSet, WORD selector, VARIANT& value);
HRESULT WriteServerItem(CBusgateSerialIO&, CBusgatePort&, ServerItemSet, WORD selector, const VARIANT& value);
