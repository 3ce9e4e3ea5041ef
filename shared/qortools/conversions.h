// Engineering units, named by their HART unit code, and back. In single precision, with rounded factors.
#pragma once

namespace QorUtility {
// 0 for a code that can't be converted
float ConvertTemp2Celsius(float value, int code);
float ConvertGPerCC2Density(float value, int code);
float ConvertDensity2KgPerM3(float value, int code);
float ConvertKgPerCuM2Density(float value, int code);

// In place; 0 and false for a code that can't be converted
bool ConvertTemp2Fahrenheit(float& value, int code);
bool ConvertFahrenheit2Temp(float& value, int code);
bool ConvertDensity2GramPerCm3(float& value, int code);  ///< true for every code
bool ConvertDensity2LbPerCuFt(float& value, int code);
bool ConvertLbPerCuFt2Density(float& value, int code);
bool ConvertMass2GPerSec(float& value, int code);
bool ConvertPressure2Psi(float& value, int code);
bool ConvertPsi2Pressure(float& value, int code);
}  // namespace QorUtility
