#pragma once
#include "catalogue/modbuscatalogue.h"

/// What tells one transmitter from another over Modbus, the type first. A model may lack some.
inline constexpr Register kIdentityRegisters[] = {"wnc40120_DeviceTypeCode", "dw40127_SensorSerialNumber",
                                                  "dw40122_CobaltHartDevID_Cobalt", "dw31187_CobaltHartDevID",
                                                  "str40068_Tag_Str8"};
