// All that a transmitter has been set to, at one moment.
#pragma once
#include <iosfwd>
#include <map>
#include <string>
#include <vector>

/// Values as text by name; floats have as many digits as tell them apart. A setting bears its register's name whichever
/// protocol changed it, one of several with its index: "sfp41285_DiscreteBatchPresetXTarget[2]". What no register holds
/// bears its HART field's. Process values, states and actions are no part of it.
struct Snapshot {
    std::map<std::string, std::string> settings;
    std::map<std::string, std::string> indexes;  ///< registers that only choose what others show
};

struct SettingChange {
    std::string name, before, after;
    bool operator==(const SettingChange&) const = default;
};
using SettingChanges = std::vector<SettingChange>;

SettingChanges Difference(const Snapshot& before, const Snapshot& after);  ///< of the settings, by name
std::vector<std::string> NamesOf(const SettingChanges&);
std::ostream& operator<<(std::ostream&, const SettingChange&);  ///< "name: before -> after"
