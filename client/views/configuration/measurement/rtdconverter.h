// Between the two resistances of a platinum RTD and the transmitter's calibration factor, "1.00000T0.0000".
#pragma once
#include "platform/base/text.h"
#include <optional>

inline constexpr std::size_t kCalFactorLength = 14;

struct RtdResistances {
    double at0, at100;  ///< ohms at 0 °C and 100 °C
};
std::optional<double> NumberIn(const CString&);                         ///< wholly one, in "C" form
std::optional<RtdResistances> ResistancesOf(const CString& calFactor);  ///< none for another text, or a slope of 0
std::optional<CString> CalFactorOf(RtdResistances);                     ///< none if they don't fit, or are exchanged
