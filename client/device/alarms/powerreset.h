#pragma once

/// Over Modbus a Tarn reports a power reset until it is cleared. Does so if one is reported; a failure isn't told.
void ClearPowerReset();
