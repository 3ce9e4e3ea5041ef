/*
 * Translates settings between the form of the configuration file and that of their HART field.
 * ToFileForm and ToHartForm pick the conversion by register name and model, and pass other
 * settings through unchanged. Most conversions need the one value; the density text is put
 * together from three registers of the file.
 */
#include "client/transfer/converters.h"
#include "catalogue/modbuscatalogue.h"
#include "client/transfer/values.h"
#include <algorithm>
#include <cmath>

namespace {
using Text = std::optional<CString>;

// ---- The update rate: hertz in the register, a code over HART
constexpr Register kUpdateRate = "ns40366_DSPBasicCalcUpdateRate";
constexpr struct Rate { std::wstring_view hertz, code; } kRates[] = {{L"20", L"0"}, {L"100", L"2"}};

// The two member pointers give the direction. The match is by exact text: "100" becomes "2", while
// "100.0" gives nothing.
Text OtherForm(const CString& text, std::wstring_view Rate::*from, std::wstring_view Rate::*to) {
    const Rate* rate = std::ranges::find(kRates, text, from);
    return rate == std::end(kRates) ? Text() : CString(rate->*to);
}

// ---- The pulse width: milliseconds in the register, seconds over HART
bool IsScaledPulseWidth(std::string_view name, const Model& model) {
    return name == Register("sfp40227_FreqOutputMaxPulseWidth").name && model.type != DeviceType::Tarn;
}
/// Moves the decimal point, and keeps every digit.
Text TimesPowerOfTen(const CString& text, int exponent) {
    // A text that parses as a float but not as a decimal is passed on as it is.
    const auto number = ParseDecimal(text);
    if (!number) return ParseFloat(text) ? text : Text();
    const CString digits = FloatText(float(*number));
    const auto decimals = [](const CString& t) { return int(t.size() - std::min(t.find(L'.'), t.size() - 1) - 1); };
    // Moving the point to the left needs more decimals: "0.1234" with exponent -3 gets at least 4
    // + 3 = 7, enough for 0.0001234. There are never fewer than five asked for.
    return FixedText(*number * std::pow(10.0, exponent),
                     std::max(5, std::max(decimals(text), decimals(digits)) - exponent));
}

// ---- Wend and Sorn keep K1, K2 and the temperature coefficient in one text
constexpr std::size_t kDensityTextLength = 14;
// The parts lie end to end and fill the text: 5 + 5 + 4 = 14 characters.
constexpr struct DensityPart {
    Register name;
    std::size_t first, length;
    // The greatest value that still fits its places: 99999.49 is rounded to 99999, but 99999.5
    // would become 100000 and push the next part along.
    double highest;
} kDensityParts[] = {{"sfp40159_DensityCalConstant1", 0, 5, 99999.49},
                     {"sfp40161_DensityCalConstant2", 5, 5, 99999.49},
                     {"sfp40163_DensityTemperatureCoefficient", 10, 4, 999.49}};

const DensityPart* FindDensityPart(std::string_view name, const Model& model) {
    if (ModelNames("Wend Sorn").Contain(model))
        for (const DensityPart& part : kDensityParts)
            if (part.name.name == name) return &part;
    return nullptr;
}
// Reads all three registers whichever of them was asked for, so each gives the same whole text.
// One that is out of range spoils it for all.
Text DensityText(const ConfigFile& file) {
    std::vector<double> numbers;
    for (const DensityPart& part : kDensityParts) {
        const auto number = ParseDecimal(file.GetFileValue(part.name.name).value_or(L""));
        if (!number || *number < 0 || *number > part.highest) return {};
        numbers.push_back(std::abs(*number));  // no "-0"
    }
    const CString coefficient = FixedText(numbers[2], 4);
    // Leading zeros of the coefficient are dropped to leave room for digits, and the rest is cut,
    // not rounded, to four characters. 1234, 54321 and 4.25 give "01234543214.25"; a coefficient
    // of 0.1234 gives ".123".
    return Format(L"%05.0f%05.0f", numbers[0], numbers[1]) + coefficient.substr(coefficient.find_first_not_of(L'0'), 4);
}
}  // namespace

Text ToFileForm(std::string_view name, const CString& text, const Model& model) {
    if (name == kUpdateRate.name) return OtherForm(text, &Rate::code, &Rate::hertz);
    if (IsScaledPulseWidth(name, model)) return TimesPowerOfTen(text, 3);
    if (const DensityPart* part = FindDensityPart(name, model))
        return text.size() == kDensityTextLength ? text.substr(part->first, part->length) : Text();
    return text;
}

Text ToHartForm(std::string_view name, const CString& text, const Model& model, const ConfigFile& file) {
    if (name == kUpdateRate.name) return OtherForm(text, &Rate::hertz, &Rate::code);
    if (IsScaledPulseWidth(name, model)) return TimesPowerOfTen(text, -3);
    return FindDensityPart(name, model) ? DensityText(file) : text;
}
