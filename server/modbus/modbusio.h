// "Control_ModbusIO": one transaction with any register, set up item by item and run by the last one.
#pragma once
#include "platform/base/variant.h"
#include "server/modbus/value.h"

class CBusgateSerialIO;

class CModbusIO {
public:
    enum Selector : WORD {
        LocationTypeCode = 1,
        DataTypeCode,
        StartingAddress,
        DataLength,
        WriteToDevice,
        PerformRequest,
        ResultCode,
        Value
    };
    VARIANT Get(WORD selector) const;
    /// E_FAIL for a value out of range, which changes nothing. Setting PerformRequest to 1 runs the transaction; what
    /// became of it is its result code, 0 for success.
    HRESULT Set(WORD selector, const VARIANT& value, CBusgateSerialIO&, BYTE slave);

private:
    HRESULT Run(CBusgateSerialIO&, BYTE slave);
    LONG m_numbers[Value] = {0, 4, 7, 1, 2, 0, 0, 0};  // by selector
    CString m_value;
};
