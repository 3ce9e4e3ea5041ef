#include "server/modbus/range.h"
#include "platform/com/opctypes.h"
#include <algorithm>

namespace {
void AddWord(Bytes& to, unsigned v) {
    to.push_back(BYTE(v >> 8));
    to.push_back(BYTE(v));
}
WORD Reversed(WORD v) {
    WORD out = 0;
    for (int i = 0; i < 16; ++i) out = WORD(out << 1 | (v >> i & 1));
    return out;
}
}  // namespace

std::vector<CBusgateRangeData> JoinItems(const RegisterItems& items, RegisterClass c, bool write,
                                         const BlockLimits& limits) {
    const auto longest = [&](DWORD start) {  // the end of the longest range that starts there
        DWORD end = start + std::max<DWORD>(limits.count, 1);
        if (limits.page) end = std::min(end, ((start - 1) / limits.page + 1) * limits.page + 1);
        const auto border = limits.borders.upper_bound(start);
        return border == limits.borders.end() ? end : std::min(end, *border);
    };
    std::vector<CBusgateRangeData> ranges;
    for (const auto& [first, count] : items) {
        DWORD reg = first;
        const DWORD end = std::min<DWORD>(reg + count, 0x10000);
        if (!ranges.empty()) {
            CBusgateRangeData& last = ranges.back();
            const DWORD covered = DWORD(last.start) + last.count;
            if (end <= covered) continue;
            if (reg <= covered + limits.gap && end <= longest(last.start)) {
                last.count = WORD(end - last.start);
                continue;
            }
            reg = std::max(reg, covered);
        }
        for (DWORD next; reg < end; reg = next) {
            next = std::min(end, longest(reg));
            ranges.push_back({write, c, WORD(reg), WORD(next - reg)});
        }
    }
    return ranges;
}

std::vector<CBusgateRangeData> Halve(const CBusgateRangeData& range, const RegisterItems& items) {
    const DWORD end = DWORD(range.start) + range.count, middle = range.start + range.count / 2u;
    std::vector<CBusgateRangeData> halves;
    DWORD covered = 0;
    for (const auto& [first, count] : items) {
        if (first >= end) break;
        if (first > range.start && first >= covered && (halves.empty() || first <= middle)) {
            halves.assign(2, range);
            halves[0].count = WORD(covered - range.start);
            halves[1].start = first;
            halves[1].count = WORD(end - first);
        }
        covered = std::max<DWORD>(covered, first + count);
    }
    return halves;
}

HRESULT CBusgateRangeQuery::PackRead(BYTE slave) {
    static const std::map<RegisterClass, BYTE> kFunctions{
        {RegisterClass::Coil, ModbusFunction::ReadCoils},
        {RegisterClass::DiscreteInput, ModbusFunction::ReadDiscreteInputs},
        {RegisterClass::HoldingRegister, ModbusFunction::ReadHoldingRegisters},
        {RegisterClass::InputRegister, ModbusFunction::ReadInputRegisters}};
    const auto function = kFunctions.find(registerClass);
    if (function == kFunctions.end()) return E_FAIL;
    if (count > (HoldsBits(registerClass) ? kMostBitsRead : kMostWordsRead)) return E_INVALIDARG;
    m_pdu = {slave, function->second};
    AddWord(m_pdu, start - 1u);
    AddWord(m_pdu, count);
    return S_OK;
}

HRESULT CBusgateRangeQuery::PackWrite(BYTE slave) {
    const bool coils = registerClass == RegisterClass::Coil;
    if (!coils && registerClass != RegisterClass::HoldingRegister) return E_INVALIDARG;
    if (count > (coils ? kMostBitsWritten : kMostWordsWritten)) return E_INVALIDARG;
    using namespace ModbusFunction;
    m_pdu = {slave, count == 1 ? (coils ? WriteCoil : WriteRegister) : (coils ? WriteCoils : WriteRegisters)};
    AddWord(m_pdu, start - 1u);
    std::size_t bytes = 2;
    if (count != 1) {
        bytes = coils ? (count + 7u) / 8 : 2u * count;
        AddWord(m_pdu, count);
        m_pdu.push_back(BYTE(bytes));
    }
    m_values = m_pdu.size();
    m_pdu.resize(m_values + bytes);
    ForgetValues();
    return S_OK;
}

bool CBusgateRangeQuery::IsComplete() const {
    return std::find(m_placed.begin(), m_placed.end(), false) == m_placed.end();
}

bool CBusgateRangeQuery::Place(DWORD reg, std::size_t values, std::size_t& index) {
    if (reg < start || reg - start + values > m_placed.size()) return false;
    index = reg - start;
    std::fill_n(m_placed.begin() + index, values, true);
    return true;
}

HRESULT CBusgateRangeQuery::PutRegisters(DWORD reg, std::span<const WORD> words) {
    std::size_t index;
    if (!Place(reg, words.size(), index)) return E_FAIL;
    for (std::size_t at = m_values + 2 * index; WORD w : words) {
        m_pdu[at++] = BYTE(w >> 8);
        m_pdu[at++] = BYTE(w);
    }
    return S_OK;
}

HRESULT CBusgateRangeQuery::PutCoils(DWORD reg, std::span<const WORD> values) {
    std::size_t index;
    if (!Place(reg, values.size(), index)) return E_FAIL;
    for (WORD on : values) {
        BYTE& byte = m_pdu[m_values + index / 8];
        const BYTE bit = BYTE(count == 1 ? 0xFF : 1 << index % 8);
        byte = BYTE(on ? byte | bit : byte & ~bit);
        ++index;
    }
    return S_OK;
}

WORD CBusgateRangeResponse::GetQuality() const {
    if (!m_isAsked) return OPC_QUALITY_COMM_FAILURE;
    return HasValues() ? OPC_QUALITY_GOOD : OPC_QUALITY_BAD;
}

HRESULT CBusgateRangeResponse::GetResultCode() const {
    if (m_pdu.empty()) return kNotAnswered;
    return IsException() ? kNotAnswered | m_pdu[2] : kAnswered;
}

HRESULT CBusgateRangeResponse::GetRegisters(DWORD reg, std::span<WORD> words, bool reverseBits) const {
    if (!HasValues()) return S_OK;
    if (!Covers(reg, words.size())) return E_FAIL;
    for (std::size_t at = 3 + 2 * (reg - start); WORD & w : words) {
        w = WORD(m_pdu[at] << 8 | m_pdu[at + 1]);
        if (reverseBits) w = Reversed(w);
        at += 2;
    }
    return S_OK;
}

HRESULT CBusgateRangeResponse::GetBits(DWORD reg, std::span<WORD> bits) const {
    if (!HasValues()) return S_OK;
    if (!Covers(reg, bits.size())) return E_FAIL;
    for (std::size_t i = reg - start; WORD & b : bits) {
        b = m_pdu[3 + i / 8] >> i % 8 & 1;
        ++i;
    }
    return S_OK;
}
