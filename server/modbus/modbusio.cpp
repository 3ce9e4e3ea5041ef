#include "server/modbus/modbusio.h"
#include "platform/base/time.h"
#include "server/modbus/serialio.h"
#include <algorithm>

namespace {
constexpr std::size_t kLongestValue = 40;

bool IsAllowed(WORD selector, LONG v) {
    const auto oneOf = [v](std::initializer_list<LONG> allowed) {
        return std::find(allowed.begin(), allowed.end(), v) != allowed.end();
    };
    switch (selector) {
        case CModbusIO::LocationTypeCode:
            return oneOf({0, 1, 3, 4});
        case CModbusIO::DataTypeCode:
            return oneOf({1, 3, 4, 7, 8, 10, 16});
        case CModbusIO::StartingAddress:
            return v >= 1 && v <= 0xFFFF;
        case CModbusIO::DataLength:
            return v >= 1 && v <= LONG(kLongestValue);
        case CModbusIO::WriteToDevice:
        case CModbusIO::PerformRequest:
            return oneOf({0, 1});
        case CModbusIO::ResultCode:
            return true;
        default:
            return false;
    }
}
}  // namespace

VARIANT CModbusIO::Get(WORD selector) const {
    if (selector == Value) return m_value;
    return selector < Value ? m_numbers[selector] : 0;
}

HRESULT CModbusIO::Set(WORD selector, const VARIANT& value, CBusgateSerialIO& serial, BYTE slave) {
    if (selector == Value) {
        VARIANT text;
        if (FAILED(VariantChangeType(text, value, VT_BSTR)) || text.bstrVal.size() > kLongestValue) return E_FAIL;
        m_value = text.bstrVal;
        return S_OK;
    }
    VARIANT number;
    if (FAILED(VariantChangeType(number, value, VT_I4)) || !IsAllowed(selector, number.lVal)) return E_FAIL;
    m_numbers[selector] = number.lVal;
    if (selector == PerformRequest && number.lVal) m_numbers[ResultCode] = Run(serial, slave);
    return S_OK;
}

HRESULT CModbusIO::Run(CBusgateSerialIO& serial, BYTE slave) {
    const bool write = m_numbers[WriteToDevice];
    const auto table = RegisterClass(m_numbers[LocationTypeCode]);
    // low word first: the client puts 32-bit values into the transmitter's order
    const RegisterFormat format{ModbusType(m_numbers[DataTypeCode]), WORD(m_numbers[DataLength]), true};
    const WORD start = WORD(m_numbers[StartingAddress]);
    std::vector<WORD> words(format.RegisterCount());
    if (!write) m_value.clear();  // never the last register's value under the next one's number
    if (HoldsBits(table) && format.type != ModbusType::Bool) return E_INVALIDARG;
    if (start + words.size() - 1 > 0xFFFF) return E_INVALIDARG;

    CBusgateRangeQuery query({write, table, start, WORD(words.size())});
    HRESULT h = write ? query.PackWrite(slave) : query.PackRead(slave);
    if (SUCCEEDED(h) && write) h = ValueToRegisters(format, m_value, words);
    if (SUCCEEDED(h) && write) h = HoldsBits(table) ? query.PutCoils(start, words) : query.PutRegisters(start, words);
    if (FAILED(h)) return h;
    query.acts = write;  // only the user knows what it does

    CBusgateRangeResponse response(query, CoFileTimeNow());
    serial.Transact(query, ExchangeTimes::Of(serial.GetBaudRate(), 1000, 1000), response);
    if (response.GetResultCode() != kAnswered) return response.GetResultCode();
    if (write) return S_OK;
    h = HoldsBits(table) ? response.GetBits(start, words) : response.GetRegisters(start, words, false);
    VARIANT value;
    if (SUCCEEDED(h)) h = ValueFromRegisters(format, TypeOfValue(format.type, false), words, value);
    if (value.vt == VT_BOOL) value = LONG(value.lVal != 0);  // "1", not "True"
    if (SUCCEEDED(h)) h = VariantChangeType(value, value, VT_BSTR);
    if (SUCCEEDED(h)) m_value = value.bstrVal;
    return h;
}
