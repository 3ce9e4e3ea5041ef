#include "client/views/configuration/measurement/rtdconverter.h"
#include <charconv>
#include <cmath>

namespace {
constexpr std::size_t kSlopeLength = 7, kOffsetLength = kCalFactorLength - kSlopeLength - 1;
constexpr double kOhmsAt0 = 100, kOhmsAt100 = 138.5, kDegreesPerOhmAt0 = 2.564, kDegreesPerOhmAt100 = 2.632;

/// Only decimals may be cut off.
std::optional<CString> Cut(double number, std::size_t length) {
    const CString text = Format(L"%1.8f", number + 0.0);  // not "-0"
    return std::isfinite(number) && text.find(L'.') <= length ? std::optional(text.substr(0, length)) : std::nullopt;
}
}  // namespace

std::optional<double> NumberIn(const CString& wide) {
    const std::string text = ToUtf8(wide);
    const char *first = text.data() + text.starts_with('+'), *end = text.data() + text.size();
    double number = 0;
    const auto read = std::from_chars(first, end, number);
    return read.ec == std::errc() && read.ptr == end ? std::optional(number) : std::nullopt;
}
std::optional<RtdResistances> ResistancesOf(const CString& factor) {
    if (factor.size() < kCalFactorLength || factor[kSlopeLength] != L'T') return {};
    const auto slope = NumberIn(factor.substr(0, kSlopeLength));
    const auto offset = NumberIn(factor.substr(kSlopeLength + 1));
    if (!slope || !offset) return {};
    const RtdResistances r{kOhmsAt0 - *offset / kDegreesPerOhmAt0,
                           (100 / *slope - *offset - 100) / kDegreesPerOhmAt100 + kOhmsAt100};
    return std::isfinite(r.at0) && std::isfinite(r.at100) ? std::optional(r) : std::nullopt;
}
std::optional<CString> CalFactorOf(RtdResistances r) {
    const double degreesAt0 = (r.at0 - kOhmsAt0) * kDegreesPerOhmAt0;
    const auto slope = Cut(100 / ((r.at100 - kOhmsAt100) * kDegreesPerOhmAt100 + 100 - degreesAt0), kSlopeLength);
    const auto offset = Cut(-degreesAt0, kOffsetLength);
    if (!slope || !offset || NumberIn(*slope) <= 0) return {};
    return *slope + L"T" + *offset;
}
