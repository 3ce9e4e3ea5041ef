/*
 * Moves the settings and readings of meter verification between items and numbers or texts,
 * turning readings without good quality into NaN or -1. The low density cutoff takes the most
 * care: its value and unit are separate items, so ReadBoth fetches them together and fixes the
 * unit of the texts, while Read and Write convert between that unit and the one now set.
 * DescribeLoan relies on Write to put the former cutoff back.
 */
#include "client/device/kinds/verificationgroups.h"
#include "catalogue/units.h"
#include "client/device/group/rehearsal.h"
#include <charconv>
#include <cmath>
#include <limits>

float LiveFloat(const ClientSideItem* item) {
    float value = 0;
    return item && item->HasGoodValue() && !item->GetFloatValue(value) ? value
                                                                       : std::numeric_limits<float>::quiet_NaN();
}
int LiveCode(const ClientSideItem* item) { return item && item->HasGoodValue() ? QorGroup::ValueOf(item) : -1; }

static DWORD Write(QorGroup& group, ClientSideItem* item, const VARIANT& value) {
    return group.IsHart() ? group.WriteItemByMethod(item, value) : group.WriteItem(item, value);
}
// The whole text must be a number: "0.2" passes, while "0.2 " stops at the blank and fails, as do
// an empty text and a leading plus.
static bool ParseExact(const CString& text, float& value) {
    const std::string digits = ToUtf8(text);
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    return error == std::errc() && !*end;
}
DWORD WriteExactText(QorGroup& group, ClientSideItem* item, const CString& text) {
    float value = 0;
    return ParseExact(text, value) ? Write(group, item, VARIANT(value)) : QOR_E_VALUE_OUT_OF_RANGE;
}

DWORD LowDensityCutoff::ReadBoth(QorGroup& group) {
    ClientSideItem* const both[] = {m_value, m_unit};
    if (const DWORD result = group.ReadItems(both)) return result;
    // Set once and then kept, so that texts from different reads stay comparable. Write converts
    // from this unit too.
    if (m_readIn < 0) m_readIn = LiveCode(m_unit);
    return m_readIn < 0 ? QOR_E_ITEM_HAS_NO_DATA : 0;
}
DWORD LowDensityCutoff::Read(QorGroup& group, CString* text) {
    text->clear();
    if (!m_value || !m_unit) return QOR_E_ITEM_NOT_FOUND;
    if (const DWORD result = ReadBoth(group)) return result;
    const float held = LiveFloat(m_value);
    if (!std::isfinite(held)) return QOR_E_ITEM_HAS_NO_DATA;
    const auto value = ConvertUnit(held, LiveCode(m_unit), m_readIn);
    if (!value) return QOR_E_UNIT_UNUSABLE;
    // Without a precision, to_chars gives the shortest digits that make the same float again. Even
    // the smallest floats fit in 64 characters in fixed notation.
    char digits[64];
    text->assign(digits, std::to_chars(digits, std::end(digits), float(*value), std::chars_format::fixed).ptr);
    return 0;
}
DWORD LowDensityCutoff::Write(QorGroup& group, const CString& text) {
    float wanted = 0;
    if (!ParseExact(text, wanted)) return QOR_E_VALUE_OUT_OF_RANGE;
    if (!m_value || !m_unit) return QOR_E_ITEM_NOT_FOUND;
    if (const DWORD result = ReadBoth(group)) return result;
    constexpr int kTries = 3;
    // Each try converts the wanted number afresh, so rounding doesn't add up. 0.2 g/cm3 goes out
    // as 200 if the unit is kg/m3; if the unit read afterwards differs, that 200 is wrong and the
    // next try converts for the new unit.
    for (int tries = 0; tries < kTries; ++tries) {
        const int unit = LiveCode(m_unit);
        // 0 degrees of a hydrometer are nearly water.
        const auto value = ConvertUnit(wanted, wanted == 0 ? kGramsPerCm3 : m_readIn, unit);
        if (!value) return QOR_E_UNIT_UNUSABLE;
        if (const DWORD result = ::Write(group, m_value, VARIANT(float(*value)))) return result;
        if (group.IsHart()) return 0;
        // It has gone without its unit, which another master may have changed just before.
        if (const DWORD result = ReadBoth(group)) return result;
        if (LiveCode(m_unit) == unit) return 0;
    }
    // The last value written stays in the device, so this error doesn't mean that nothing has
    // changed.
    return QOR_E_UNIT_CHANGED;
}
DWORD LowDensityCutoff::DescribeLoan(QorGroup& group, const CString& former, Loan& loan) {
    const LoanSign cleared{m_value, VARIANT(0.f)};
    if (const DWORD r = ::DescribeLoan(
            {&cleared, 1}, [&] { return Write(group, former); }, loan))
        return r;
    // A bare float means nothing once the unit is changed, so the unit it was taken in goes along
    // with it.
    for (LoanField& field : loan.former)
        if (field.value.vt == VT_R4 && field.source.empty()) {
            field.unitItem = m_unit->GetServerId();
            field.unit = LiveCode(m_unit);
        }
    return 0;
}
// The tolerance is relative to the second text: against 0.2 it is 0.000002, so 0.200001 is the
// same and 0.20001 is not. Against 0 only 0 matches, and a text that is no number matches nothing.
bool LowDensityCutoff::AreSame(const CString& text, const CString& other) {
    float a = 0, b = 0;
    return ParseExact(text, a) && ParseExact(other, b) && std::abs(a - b) <= 1e-5f * std::abs(b);
}
DWORD WriteCode(QorGroup& group, ClientSideItem* item, int code) {
    return Write(group, item, VARIANT(std::int16_t(code)));
}

// "1000.05.13" is cut to "1000.0" and gives 1000; uncut, the parser would run on to 1000.05. The
// result is 0 if there is no text or no number in it.
float FlowCalFactorOf(const ClientSideItem* item) {
    constexpr std::size_t kFactorLength = 6;  // the temperature coefficient follows
    CString text;
    if (!item || item->GetValueText(text)) return 0;
    const std::string digits = ToUtf8(text.substr(0, kFactorLength));
    float factor = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), factor);
    return factor;
}
