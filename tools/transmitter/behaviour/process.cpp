#include "tools/transmitter/behaviour/process.h"
#include "shared/qortools/conversions.h"
#include <algorithm>
#include <cmath>
#include <iterator>

namespace {
enum Quantity { Plain, MassFlow, Density, Temperature, Pressure };
struct Simulated {
    int code, unit;
    Quantity quantity;
    double mean, swing;  // swing: how far it moves to each side
    int totalOf = -1;    // a total or an inventory counts that flow, which is a second's
};
constexpr Simulated kVariables[] = {
    {0, 70, MassFlow, 250, 15},        // g/s
    {1, 32, Temperature, 23.5, 0.8},   // degC
    {2, 60, Plain, 0, 0, 0},           // mass total, g
    {3, 91, Density, 0.998, 0.002},    // g/cm3
    {4, 60, Plain, 0, 0, 0},           // and inventory
    {5, 24, Plain, 0.2505, 0.015},     // volume flow, l/s
    {6, 41, Plain, 0, 0, 5},           // l
    {7, 41, Plain, 0, 0, 5},           //
    {8, 55, Plain, 1.1, 0.05},         // viscosity, cP
    {9, 6, Pressure, 43.5, 0.5},       // psi
    {15, 91, Density, 0.997, 0.002},   // petroleum: density at reference
    {16, 24, Plain, 0.251, 0.015},     // volume flow
    {17, 41, Plain, 0, 0, 16},         //
    {18, 41, Plain, 0, 0, 16},         //
    {19, 91, Density, 0.9975, 0},      // average density
    {20, 32, Temperature, 23.4, 0},    // average temperature
    {21, 91, Density, 0.9965, 0.002},  // concentration measurement: density at reference
    {22, 90, Plain, 0.9982, 0.002},    // specific gravity
    {23, 24, Plain, 0.252, 0.015},     // volume flow
    {24, 41, Plain, 0, 0, 23},         //
    {25, 41, Plain, 0, 0, 23},         //
    {26, 70, MassFlow, 50, 3},         // net mass flow
    {27, 60, Plain, 0, 0, 26},         //
    {28, 60, Plain, 0, 0, 26},         //
    {29, 24, Plain, 0.05, 0.003},      // net volume flow
    {30, 41, Plain, 0, 0, 29},         //
    {31, 41, Plain, 0, 0, 29},         //
    {32, 57, Plain, 20, 0.3},          // concentration, %
    {33, 251, Plain, 0.9992, 0},       // petroleum: correction for temperature
    {46, 38, Plain, 98.2, 0.05},       // tube frequency, Hz
    {47, 57, Plain, 4.2, 0.1},         // drive gain, %
    {48, 32, Temperature, 24.1, 0.3},  // case
    {49, 58, Plain, 0.1602, 0.0004},   // left pickoff, V
    {50, 58, Plain, 0.1598, 0.0004},   // right pickoff
    {51, 32, Temperature, 31.4, 0.2},  // board
    {52, 58, Plain, 23.9, 0.05},       // supply, V
    {53, 6, Pressure, 43.5, 0.5},      // external pressure
    {54, 70, MassFlow, 0.02, 0.01},    // live zero
    {55, 32, Temperature, 22, 0.4},    // external temperature
    {56, 102, Plain, 9.8, 0.1},        // concentration measurement: degrees Baume
    {62, 180, Plain, 12.5, 0.6},       // gas at standard volume, Nl/s
    {63, 167, Plain, 0, 0, 62},        //
    {64, 167, Plain, 0, 0, 62},        //
    {91, 24, Plain, 0.5, 0.02},        // frequency input
    {92, 41, Plain, 0, 0, 91},         //
    {93, 41, Plain, 0, 0, 91},         //
};
constexpr int kInventories[] = {4, 7, 18, 25, 28, 31, 64, 93}, kNotUsed = 250;

const Simulated* Find(int code) {
    const auto found =
        std::find_if(std::begin(kVariables), std::end(kVariables), [&](const Simulated& v) { return v.code == code; });
    return found == std::end(kVariables) ? nullptr : found;
}
double ToUnit(const Simulated& v, double value, int unit) {
    if (unit == v.unit) return value;
    float one = 1, base = float(value);
    switch (v.quantity) {
        case MassFlow:
            return QorUtility::ConvertMass2GPerSec(one, unit) ? value / double(one) : value;
        case Density:
            return double(QorUtility::ConvertGPerCC2Density(base, unit));
        case Temperature:
            QorUtility::ConvertTemp2Fahrenheit(base, 32);
            return QorUtility::ConvertFahrenheit2Temp(base, unit) ? double(base) : value;
        case Pressure:
            return QorUtility::ConvertPsi2Pressure(base, unit) ? double(base) : value;
        case Plain:
            break;
    }
    return value;
}
}  // namespace

double Process::Present(int code) const {
    const Simulated* v = Find(code);
    if (!v) return 0;
    if (v->totalOf >= 0) {
        const auto total = m_totals.find(code);
        return total == m_totals.end() ? 0 : total->second;
    }
    const double seconds = std::chrono::duration<double>(m_now - m_start).count();
    return v->mean + (m_moving ? v->swing * std::sin(seconds / (3 + code % 7)) : 0);
}
double Process::Value(int code) const {
    const auto held = m_held.find(code);
    if (held != m_held.end()) return held->second;
    const Simulated* v = Find(code);
    return v ? ToUnit(*v, Present(code), Unit(code)) : 0;
}
int Process::Unit(int code) const {
    const auto chosen = m_units.find(code);
    if (chosen != m_units.end()) return chosen->second;
    const Simulated* v = Find(code);
    return v ? v->unit : kNotUsed;
}
void Process::SetUnit(int code, int unit) {
    if (Find(code)) m_units[code] = unit;
}

void Process::Advance(Clock::time_point now) {
    now += m_pushed;
    const double seconds = std::chrono::duration<double>(now - m_now).count();
    m_now = now;
    if (!m_counting || seconds <= 0) return;
    for (const Simulated& v : kVariables)
        if (v.totalOf >= 0) m_totals[v.code] += Present(v.totalOf) * seconds;
}
void Process::ControlTotals(int code) {
    static constexpr struct {
        int code, variable;
    } kResets[] = {{5, 92}, {8, 2}, {9, 63}, {12, 63}, {6, 17}, {13, 4}, {14, 7}, {15, 18}, {16, 6}, {20, 64}};
    if (code == 1 || code == 2) m_counting = code == 1;
    if (code == 4) ResetTotals(false);
    for (const auto& reset : kResets)
        if (reset.code == code) m_totals[reset.variable] = 0;
}
void Process::ResetTotals(bool inventories) {
    for (auto& [code, value] : m_totals)
        if ((std::find(std::begin(kInventories), std::end(kInventories), code) != std::end(kInventories)) ==
            inventories)
            value = 0;
}
