// All that a transmitter has been set to, at one moment.
#pragma once
#include <iosfwd>
#include <map>
#include <optional>
#include <string>
#include <vector>

/// In which a setting is; or per which, like pulses per gram.
struct SettingUnit {
    int code = 0;
    bool isPer = false;
    std::optional<double> Convert(double value, const SettingUnit& from) const;
};

/// Values as text by name; floats have as many digits as tell them apart. A setting bears its register's name whichever
/// protocol changed it, one of several with its index: "sfp41285_DiscreteBatchPresetXTarget[2]". What no register holds
/// bears its HART field's. Process values, states and actions are no part of it.
struct Snapshot {
    std::map<std::string, std::string> settings;
    std::map<std::string, SettingUnit> units = {};  ///< of those settings that have one
    std::map<std::string, std::string> indexes;     ///< registers that only choose what others show
};

struct SettingChange {
    std::string name, before, after;
    bool operator==(const SettingChange&) const = default;
};
using SettingChanges = std::vector<SettingChange>;

/// Of the settings, by name. One that only was converted to another unit is the same.
SettingChanges Difference(const Snapshot& before, const Snapshot& after);
std::vector<std::string> NamesOf(const SettingChanges&);
std::ostream& operator<<(std::ostream&, const SettingChange&);  ///< "name: before -> after"
