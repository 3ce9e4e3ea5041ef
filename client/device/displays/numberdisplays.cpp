/*
 * Computes the text of numeric items: scaled numbers, revisions, durations, addresses and dates.
 * Each Show reads the item first and, for most, hands a failed read's code back without composing
 * a text. The displays of 32-bit registers share GetSwapped, which puts the halves in order before
 * formatting. Dates bypass s.text and go to the date controls through s.screen;
 * ShowDatePart::Encode is the way back for an edited date.
 */
#include "client/device/displays/numberdisplays.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/texts.h"
#include "shared/qortools/numbers.h"
#include <algorithm>
#include <charconv>
#include <cmath>

namespace {
constexpr int kDecimals = 5;
CString Localized(double value) { return QorUtility::FormatDouble(value, kDecimals, true); }
ClientSideItem* FindRegister(const QorGroup& group, Register r) { return group.FindItem(r); }
}  // namespace

DWORD ShowRevision::Show(Shown& s) const {
    int revision = 0;
    s.text.clear();
    if (const DWORD r = s.item.GetLongValue(revision)) return r;
    const auto t = Session().GetTransmitter();
    // Revision 123 of an enhanced core becomes "1.23"; 52 becomes "5.2x", with an enhanced core
    // too, since it is below 100.
    const bool isInHundredths = t && t->HasEnhancedCore() && revision >= 100;
    s.text = isInHundredths ? Format(L"%.2f", revision / 100.) : Format(L"%.1fx", revision / 10.);
    return 0;
}
DWORD ShowScaled::Show(Shown& s) const {
    float value = 0;
    const DWORD result = s.item.GetFloatValue(value);
    if (!result) s.text = Localized(value * factor);
    return result;
}
DWORD ShowConversionFactor::Show(Shown& s) const {
    float value = 0;
    const DWORD result = s.item.GetFloatValue(value);
    // Zero, subnormal, infinite and NaN values give no usable logarithm below, so the item's own
    // text serves. A failed read ends here too, and GetValueText's result is returned.
    if (result || !std::isnormal(value)) return s.item.GetValueText(s.text);
    // Each leading zero behind the point adds a decimal: 0.00123 has a floored logarithm of -3, so
    // 5 + 3 = 8 decimals give 0.00123000. From 1 upwards it stays at five.
    const int decimals = kDecimals + std::max(0, -int(std::floor(std::log10(std::abs(value)))));
    // Fixed notation of a normal float needs fewer than 50 characters here, whether it has 39
    // digits before the point or 43 decimals behind it.
    char text[100];
    char* const end = std::to_chars(text, std::end(text), value, std::chars_format::fixed, decimals).ptr;
    s.text = QorUtility::GetLocaleFormatedString(CString(std::begin(text), end), decimals);
    return 0;
}
DWORD ShowQuarter::Show(Shown& s) const {
    float value = 0;
    const DWORD result = s.item.GetFloatValue(value);
    if (!result) s.text = QorUtility::FormatDouble(value / 4, s.item.GetPrecision(), true);
    return result;
}
DWORD ShowSixteenths::Show(Shown& s) const {
    DWORD value = 0;
    const DWORD result = s.item.GetULongValue(value);
    if (!result) s.text = Localized(value / 16.);
    return result;
}

DWORD ShowWordSwappedLong::GetSwapped(const ClientSideItem& item, DWORD& out) {
    VARIANT whole = item.GetValue();
    out = 0;
    if (whole.vt == VT_EMPTY || whole.vt == VT_NULL) return QOR_E_ITEM_HAS_NO_DATA;
    if (whole.vt != VT_UI4 && FAILED(VariantChangeType(whole, whole, VT_I4))) return QOR_E_UNKNOWN_DATA_TYPE;
    // 86400 is 0x00015180 and arrives as 0x51800001. ulVal is unsigned, so the right shift brings
    // in zeros even after the conversion to VT_I4.
    out = whole.ulVal << 16 | whole.ulVal >> 16;
    return 0;
}
DWORD ShowWordSwappedLong::Show(Shown& s) const {
    DWORD value = 0;
    const DWORD result = GetSwapped(s.item, value);
    if (!result) s.text = Format(L"%u", value);
    return result;
}
DWORD ShowWordSwappedHex::Show(Shown& s) const {
    DWORD value = 0;
    const DWORD result = GetSwapped(s.item, value);
    if (!result) s.text = Format(L"0x%X", value);
    return result;
}
DWORD ShowDuration::Show(Shown& s) const {
    DWORD v = 0;
    if (const DWORD r = GetSwapped(s.item, v)) return r;
    // 93784 seconds give 1, 02, 03 and 04: the remainders keep hours below 24, and minutes and
    // seconds below 60.
    s.text = FillText(LoadString(IDS_DURATION), {Format(L"%d", v / 86400), Format(L"%.2d", v / 3600 % 24),
                                                 Format(L"%.2d", v / 60 % 60), Format(L"%.2d", v % 60)});
    return 0;
}

DWORD ShowSlaveAddress::Show(Shown& s) const {
    int address = 0;
    if (const DWORD r = s.item.GetLongValue(address)) return r;
    if (address == 0) {
        address = 1;
        // This register falls back on the nickname: 0 is shown if that item is absent or
        // unreadable, 1 if it holds 0, else the nickname itself.
        if (s.item.id == QorGroup::IdOf("w40313_ModbusSlaveAddress")) {
            int nickname = 0;
            const ClientSideItem* other = FindRegister(s.group, "w40047_HARTSlaveAddressNickname");
            address = !other || other->GetLongValue(nickname) ? 0 : nickname ? nickname : 1;
        }
    }
    s.text = Format(L"%d", address);
    return 0;
}

DWORD ShowDatePart::Show(Shown& s) const {
    DWORD value = 0;
    // After a failed read the date controls stay as they are; the result still keeps any text from
    // being put into them.
    if (!s.item.GetULongValue(value) && s.screen)
        for (const int control : s.item.controls) {
            if (part == DatePart::YearMonth) {
                // The low byte counts years from 1900, the next holds the month: 0x0C7C is
                // December 2024. A month of 0 is raised to 1.
                s.screen->SetDatePart(control, DatePart::Year, 1900 + int(value & 0xFF));
                s.screen->SetDatePart(control, DatePart::Month, std::max(1, int(value >> 8 & 0xFF)));
            } else
                s.screen->SetDatePart(control, part,
                                      part == DatePart::Year ? 1900 + int(value) : std::max(1, int(value)));
        }
    return QOR_S_ALREADY_DISPLAYED;
}
// Reverses Show: December 2024 becomes 12 << 8 | 124. The combined form needs a year from 1900 to
// 2155, or the year spills out of its byte.
int ShowDatePart::Encode(int year, int month, int day) const {
    switch (part) {
        case DatePart::Day:
            return day;
        case DatePart::Month:
            return month;
        case DatePart::Year:
            return year - 1900;
        case DatePart::YearMonth:
            return month << 8 | (year - 1900);
    }
    return 0;
}
