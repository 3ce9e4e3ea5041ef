/*
 * Turns what the simulation computes into the units that the memory's unit registers name. Sources
 * are entered by code; Value asks the replacements first, then the held values, then the source,
 * and converts only what the source gives. Flow and PerSecond work back from its result. Units are
 * looked up at each call, so a newly written unit register counts from the next one.
 */
#include "tools/transmitter/state/variables.h"
#include "catalogue/units.h"
#include "shared/qortools/conversions.h"

namespace simulated {
namespace {
using enum Quantity;

FlowUnit FlowUnitOf(int unit) { return FindFlowUnit(unit).value_or(FlowUnit{kSpecialUnit, 1, 1}); }
bool IsTotal(Quantity q) { return q >= MassTotal && q <= InputTotal; }
/// Of a total: its flow's.
std::string_view UnitRegister(Quantity q) {
    // Flows and totals stand in the same order in Quantity, so VolumeTotal, 5, shares entry 1 with
    // VolumeFlow. Fixed would index past the end of the other table, so callers have to sort it
    // out first.
    constexpr std::string_view flows[] = {"wnc40039_StdOrSpclMassFlowRateUnitCode",
                                          "wnc40042_StdOrSpclVolumeFlowRateUnitCode", "wnc42601_GSVFlowRateUnitCode",
                                          "wnc41221_FrequencyInputUnitCode"},
                               others[] = {"wnc40040_DensityUnitCode", "wnc40041_TemperatureUnitCode",
                                           "wnc40044_PressureUnitCode", "wnc40043_ViscosityUnitCode"};
    return q < Density ? flows[int(q) % 4] : others[int(q) - int(Density)];
}
}  // namespace

void Variables::Define(int code, Quantity q, std::function<double()> value) { m_sources[code] = {q, std::move(value)}; }
void Variables::DefineFixed(int code, int unit, std::function<double()> value) {
    m_sources[code] = {Fixed, std::move(value), unit, true};
}
void Variables::DefineAs(int code, Quantity q, std::string_view setting) {
    // The name is copied because the caller's view may end before the function runs. The function
    // also keeps this, so the object must stay where it is.
    m_sources[code] = {q, [this, name = std::string(setting)] { return m_memory.Number(name); }, 0, true};
}

Quantity Variables::QuantityOf(int code) const {
    const auto source = m_sources.find(code);
    return source == m_sources.end() ? Fixed : source->second.quantity;
}
int Variables::Unit(int code) const {
    const Quantity q = QuantityOf(code);
    if (q == Fixed) return m_sources.contains(code) ? m_sources.at(code).unit : kUnitNotUsed;
    return IsTotal(q) ? TotalUnit(code) : m_memory.Whole(UnitRegister(q));
}
int Variables::TotalUnit(int code) const {
    const Quantity q = QuantityOf(code);
    return q < Density ? FlowUnitOf(m_memory.Whole(UnitRegister(q))).total : kUnitNotUsed;
}
void Variables::SetUnit(int code, int unit) {
    // The register belongs to the quantity, so its other variables change unit as well.
    if (const Quantity q = QuantityOf(code); q != Fixed && !IsTotal(q)) m_memory.Set(UnitRegister(q), unit);
}

double Variables::Scale(Quantity q) const {
    if (q >= Density) return 1;
    const FlowUnit unit = FlowUnitOf(m_memory.Whole(UnitRegister(q)));
    // With a size of 1000 and 60 seconds, 500 g/s become 500 * 60 / 1000 = 30, and a total of 2500
    // g becomes 2.5.
    return (IsTotal(q) ? 1 : unit.seconds) / unit.size;
}
double Variables::Flow(int code) const { return Value(code) / Scale(QuantityOf(code)); }
double Variables::Simulated(int code) const {
    const Quantity q = QuantityOf(code);
    // Flow divides the scale out again, so a held flow counts. The rest ask their source directly;
    // it exists, because a code without one is Fixed.
    return q < Density || q == Fixed ? Flow(code) : m_sources.at(code).value();
}
double Variables::PerSecond(int code) const { return Value(code) / FlowUnitOf(Unit(code)).seconds; }
double Variables::Value(int code) const {
    // A multimap keeps equal keys in the order they were added, which lets the earliest one with a
    // value win.
    for (auto [replacement, end] = m_replacements.equal_range(code); replacement != end; ++replacement)
        if (const auto value = replacement->second()) return *value;
    if (const auto held = m_held.find(code); held != m_held.end()) return held->second;
    const auto found = m_sources.find(code);
    if (found == m_sources.end()) return 0;
    const Source& source = found->second;
    const double value = source.value();
    if (source.converted) return value;
    float converted = float(value);
    switch (const int unit = Unit(code); source.quantity) {
        case Density:
            return double(QorUtility::ConvertGPerCC2Density(converted, unit));
        case Temperature:
            // Leaves early to spare the value the rounding on the way through float and
            // Fahrenheit.
            if (unit == kCelsius) return value;
            QorUtility::ConvertTemp2Fahrenheit(converted, kCelsius);
            return QorUtility::ConvertFahrenheit2Temp(converted, unit) ? double(converted) : value;
        case Pressure:
            return QorUtility::ConvertPsi2Pressure(converted, unit) ? double(converted) : value;
        default:
            return value * Scale(source.quantity);
    }
}
}  // namespace simulated
