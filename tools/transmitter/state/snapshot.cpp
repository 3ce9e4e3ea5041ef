/*
 * Compares two snapshots as text and lists the settings that differ, sorted by name. `Difference`
 * pairs the values and asks `IsConverted` about each unequal pair, so that a mere change of unit
 * isn't reported.
 */
#include "tools/transmitter/state/snapshot.h"
#include "catalogue/units.h"
#include <cmath>
#include <ostream>

std::optional<double> SettingUnit::Convert(double value, const SettingUnit& from) const {
    return (isPer ? ConvertPerUnit : ConvertUnit)(value, from.code, code);
}
static bool IsConverted(const SettingChange& change, const Snapshot& before, const Snapshot& after) {
    const auto from = before.units.find(change.name), to = after.units.find(change.name);
    if (from == before.units.end() || to == after.units.end() || from->second.code == to->second.code) return false;
    // Both texts must be numbers here, or `stod` throws. The tolerance is relative: 100.0005
    // passes for an expected 100, being off by less than 0.001, but a new value of 0 must match
    // exactly.
    const double value = std::stod(change.after);
    const auto expected = to->second.Convert(std::stod(change.before), from->second);
    return expected && std::abs(value - *expected) <= 1e-5 * std::abs(value);
}

SettingChanges Difference(const Snapshot& before, const Snapshot& after) {
    std::map<std::string, SettingChange> all;
    for (const auto& [name, value] : before.settings) all[name] = {name, value, "(none)"};
    // A name new in `after` enters with "(none)" before it; a known one just gets its new value.
    for (const auto& [name, value] : after.settings)
        all.try_emplace(name, SettingChange{name, "(none)", {}}).first->second.after = value;
    SettingChanges changes;
    for (const auto& [name, change] : all)
        if (change.before != change.after && !IsConverted(change, before, after)) changes.push_back(change);
    return changes;
}
std::vector<std::string> NamesOf(const SettingChanges& changes) {
    std::vector<std::string> names;
    for (const SettingChange& change : changes) names.push_back(change.name);
    return names;
}
std::ostream& operator<<(std::ostream& out, const SettingChange& change) {
    return out << change.name << ": " << change.before << " -> " << change.after;
}
