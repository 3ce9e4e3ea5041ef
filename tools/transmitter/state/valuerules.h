// The table of valid values. What it lacks: a float or a count gets a number of its own, a code or a switch 0 or 1.
#pragma once
#include "tools/transmitter/state/values.h"

namespace simulated {
struct ValueRule {
    std::string_view names;      ///< a register's meaning or a HART field begins with this; after "*", contains it
    std::vector<double> values;  ///< the first at the start, the next when scrambled or behind the next index
    Role role = Role::Setting;
    bool family = false;  ///< of several registers: neighbours start at different values
};
const ValueRule* RuleFor(std::string_view meaning, int type);
std::string_view StartText(std::string_view meaning);  ///< empty where any will do
}  // namespace simulated
