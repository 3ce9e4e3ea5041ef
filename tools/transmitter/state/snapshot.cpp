#include "tools/transmitter/state/snapshot.h"
#include <ostream>

SettingChanges Difference(const Snapshot& before, const Snapshot& after) {
    std::map<std::string, SettingChange> all;
    for (const auto& [name, value] : before.settings) all[name] = {name, value, "(none)"};
    for (const auto& [name, value] : after.settings)
        all.try_emplace(name, SettingChange{name, "(none)", {}}).first->second.after = value;
    SettingChanges changes;
    for (const auto& [name, change] : all)
        if (change.before != change.after) changes.push_back(change);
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
