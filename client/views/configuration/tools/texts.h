// The texts of the two pages for registers.
#pragma once
#include "client/texts/clienttexts.h"
#include "platform/base/types.h"

const ClientText IDS_CONFIG_MODBUS(10036, L"Configuration - Modbus");
const ClientText IDS_NOT_HEX_CONVERSION(10459, L"Non-hexadecimal digits found - conversion aborted.");
const ClientText IDS_NOT_HEX_WRITE(10460, L"Non-hexadecimal digits found - write aborted.");
const ClientText IDS_NOT_FOUND(10524, L"<not found>");
