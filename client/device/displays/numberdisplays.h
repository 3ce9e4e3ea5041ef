// Displays that compute what they show, and dates.
#pragma once
#include "client/device/displays/displays.h"

struct ShowRevision : Display {  ///< "5.2x", or "1.23" for an enhanced core
    DWORD Show(Shown&) const override;
};
/// `factor` times the value.
struct ShowScaled : Display {
    float factor;
    explicit ShowScaled(float f) : factor(f) {}
    DWORD Show(Shown&) const override;
};
/// Of a unit: with five decimals, but no fewer than six significant digits.
struct ShowConversionFactor : Display {
    DWORD Show(Shown&) const override;
};
struct ShowTimesMillion : ShowScaled {
    ShowTimesMillion() : ShowScaled(1e6f) {}
};
struct ShowQuarter : Display {
    DWORD Show(Shown&) const override;
};
struct ShowSixteenths : Display {
    DWORD Show(Shown&) const override;
};

/// 32-bit whole numbers of registers arrive with their halves exchanged.
struct ShowWordSwappedLong : Display {
    DWORD Show(Shown&) const override;
    bool SwapsHalves() const override { return true; }

protected:
    static DWORD GetSwapped(const ClientSideItem&, DWORD& out);
};
struct ShowWordSwappedHex : ShowWordSwappedLong {
    DWORD Show(Shown&) const override;
};
struct ShowDuration : ShowWordSwappedLong {  ///< of seconds
    DWORD Show(Shown&) const override;
};

struct ShowSlaveAddress : Display {
    DWORD Show(Shown&) const override;
};

/// One part of a date. Its control shows the whole, so each part leaves the others alone.
struct ShowDatePart : Display {
    DatePart part;
    explicit ShowDatePart(DatePart p) : part(p) {}
    DWORD Show(Shown&) const override;
    int Encode(int year, int month, int day) const;  ///< what the transmitter keeps of an edited date
};
struct ShowDateDay : ShowDatePart {
    ShowDateDay() : ShowDatePart(DatePart::Day) {}
};
struct ShowDateMonth : ShowDatePart {
    ShowDateMonth() : ShowDatePart(DatePart::Month) {}
};
struct ShowDateYear : ShowDatePart {
    ShowDateYear() : ShowDatePart(DatePart::Year) {}
};
struct ShowDateYearMonth : ShowDatePart {  ///< both in one register
    ShowDateYearMonth() : ShowDatePart(DatePart::YearMonth) {}
};
