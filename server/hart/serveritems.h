// The items that the server answers itself: settings of the port, and the search for a transmitter.
#pragma once
#include "server/hart/serialio.h"

enum ServerCommand : WORD { PortSettings = 256, DevicePolling = 257 };     // no transmitter has these
enum : WORD { MasterMode = 10, ConverterTogglesRTS = 11, IsSilent = 12 };  // selectors besides PortItem's
enum : WORD { PollAddress = 0, ShortAddress = 15, PollTag = 16 };

/// The caller holds the port's lock. An unknown item reads 0 and can't be written; E_FAIL for a value out of range.
VARIANT ReadServerItem(const CLoopgateSerialIO&, WORD command, WORD selector);
HRESULT WriteServerItem(CLoopgateSerialIO&, CLoopgatePort&, WORD command, WORD selector, const VARIANT& value);
