// Units by their HART codes: what they measure, and what one is in terms of another.
#pragma once
#include <optional>

/// Those that the program looks for or chooses itself.
inline constexpr int kCelsius = 32, kPercent = 57, kGramsPerCm3 = 91;
/// What stands in a unit's place. A special unit is the user's own.
inline constexpr int kUnitNotUsed = 250, kUnitless = 251, kSpecialUnit = 253, kNoStandardUnit = 255;

/// What a flow unit counts, and by what time.
struct FlowUnit {
    int total;             ///< the unit of the total
    double size, seconds;  ///< of that unit in grams or litres; of the time
};
std::optional<FlowUnit> FindFlowUnit(int code);  ///< nothing for a special unit
bool IsStandardUnit(int code);                   ///< also of what can't be converted, such as percent

/// Nothing when one of them has no fixed size, as special units, or they don't measure the same.
std::optional<double> ConvertUnit(double value, int from, int to);
/// The same for a number that counts something per unit, such as pulses per gram.
std::optional<double> ConvertPerUnit(double value, int from, int to);
