// Units by their codes, exactly. The library's rounded factors are several per cent off at the density of a gas.
#pragma once
#include <optional>

namespace GasUnits {
// Nothing for an unknown code
std::optional<double> ToKelvin(double, int unit);
std::optional<double> ToPascal(double, int unit);
std::optional<double> ToKgPerM3(double, int unit);
std::optional<double> FromKgPerM3(double, int unit);
std::optional<double> KilogramsOf(int massUnit);
std::optional<double> CubicMetresOf(int standardVolumeUnit);
}  // namespace GasUnits
