// The process variables by their codes, each in the unit that the transmitter is set to.
#pragma once
#include "catalogue/variables.h"
#include "tools/transmitter/state/memory.h"
#include <optional>

namespace simulated {
/// Each is simulated in one unit: g/s, l/s, Nl/s, l/s; g, l, Nl, l; g/cm3, degC, psi, cP.
enum class Quantity {
    MassFlow,
    VolumeFlow,
    GasFlow,
    InputFlow,
    MassTotal,
    VolumeTotal,
    GasTotal,
    InputTotal,
    Density,
    Temperature,
    Pressure,
    Viscosity,
    Fixed
};

class Variables {
public:
    explicit Variables(Memory& memory) : m_memory(memory) {}
    /// `value` is in the unit that its quantity is simulated in.
    void Define(int code, Quantity, std::function<double()> value);
    void DefineFixed(int code, int unit, std::function<double()> value);
    /// Shows a setting, which is in the present unit already.
    void DefineAs(int code, Quantity, std::string_view setting);
    void Hold(int code, double value) { m_held[code] = value; }  ///< in its present unit
    /// As long as this gives a value, in the present unit, it stands for the measured one. Of several the first counts.
    void Replace(int code, std::function<std::optional<double>()> value) {
        m_replacements.emplace(code, std::move(value));
    }

    double Value(int code) const;      ///< 0 for one that doesn't exist
    double Flow(int code) const;       ///< of a flow, held or not, in the unit that it is simulated in
    double Simulated(int code) const;  ///< of any, in that unit; a held density, temperature or pressure doesn't count
    double PerSecond(int code) const;  ///< of a flow, in the unit of its total
    int Unit(int code) const;          ///< kUnitNotUsed for one that doesn't exist
    int TotalUnit(int code) const;     ///< what a flow is counted in
    void SetUnit(int code, int unit);  ///< totals follow their flow's
    Quantity QuantityOf(int code) const;

private:
    struct Source {
        Quantity quantity;
        std::function<double()> value;
        int unit = 0;  // of a fixed one
        bool converted = false;
    };
    double Scale(Quantity) const;
    Memory& m_memory;
    std::map<int, Source> m_sources;
    std::map<int, double> m_held;
    std::multimap<int, std::function<std::optional<double>()>> m_replacements;
};
}  // namespace simulated
