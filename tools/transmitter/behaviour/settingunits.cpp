// The units of settings. When one changes, a transmitter may keep the numbers that are in it, or convert them.
#include "catalogue/settingunits.h"
#include "tools/transmitter/behaviour/behaviour.h"
#include <set>
#include <utility>

namespace simulated {
namespace {
class SettingUnits : public Behaviour {
public:
    explicit SettingUnits(State& s) : Behaviour(s) {
        for (const SettingWithUnit& setting : SettingsWithUnits())
            for (int i = 0; i < setting.count; ++i)
                Add(setting, setting.count > 1 ? "[" + std::to_string(i) + "]" : "");
        OnOrder("units", "keep|convert: what a change of unit does to the settings", [this](std::istream& words) {
            std::string what;
            words >> what;
            m_converts = what == "convert";
            for (const auto& [name, unit] : state.units) m_units[name] = unit();
            return m_converts || what == "keep";
        });
    }
    /// What came with the new unit stays as it is; so does what measures something else now.
    void Pass(double) override {
        if (!m_converts) return;
        for (auto& [name, unit] : m_units) {
            const SettingUnit before = std::exchange(unit, state.units[name]());
            if (before.code == unit.code || m_written.contains(name)) continue;
            if (const auto value = unit.Convert(memory.Number(name), before)) memory.Set(name, *value);
        }
        m_written.clear();
    }

private:
    void Add(const SettingWithUnit& setting, const std::string& index) {
        const std::string name = setting.name.name + index;
        const bool hasOwnVariable =
            !setting.unit.chosenBy.empty() && !setting.IsOfTotal();  // all batches count the same
        const std::string chosenBy = std::string(setting.unit.chosenBy) + (hasOwnVariable ? index : "");
        // Earlier models have a flow switch for mass flow alone.
        const bool isOfMassFlow =
            !state.model.later && setting.unit.chosenBy == "wnc41161_FlowRateSwitchProcessVariable";
        state.units[name] = [=, this, &setting] {
            const int variable = isOfMassFlow       ? +Variable::MassFlow
                                 : chosenBy.empty() ? setting.unit.variable
                                                    : memory.Whole(chosenBy);
            return SettingUnit{setting.IsOfTotal() ? variables.TotalUnit(variable) : variables.Unit(variable),
                               setting.IsPer()};
        };
        if (index.empty() || index == "[0]")
            memory.OnWrite(setting.name.name, [this, &setting, isOne = index.empty()](double, int which) {
                m_written.insert(setting.name.name + (isOne ? "" : "[" + std::to_string(which) + "]"));
                return true;
            });
    }

    bool m_converts = false;
    std::map<std::string, SettingUnit> m_units;
    std::set<std::string> m_written;  // since the last look
};
const Offer<SettingUnits> offered;
}  // namespace
}  // namespace simulated
