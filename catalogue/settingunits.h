// Which settings are in a unit, and whose.
#pragma once
#include "catalogue/modbuscatalogue.h"
#include <span>

struct SettingWithUnit {
    Register name;
    struct Unit {
        int variable;                    ///< whose unit it is; None: that of the one which `chosenBy` names
        std::string_view chosenBy = {};  ///< a register
        enum Form { Rate, Total, PerTotal, PerUnit } form = Rate;  ///< of the total: what a flow is counted in
    } unit;
    int count = 1;                                              ///< of those behind an index
    bool isInput = false;                                       ///< a PLC may write it all the time
    bool IsPer() const { return unit.form >= Unit::PerTotal; }  ///< such as pulses per gram
    bool IsOfTotal() const { return unit.form == Unit::Total || unit.form == Unit::PerTotal; }
};
std::span<const SettingWithUnit> SettingsWithUnits();
const SettingWithUnit* FindSettingWithUnit(std::string_view registerName);

/// The register that the user sets a variable's unit in, for a total that of its flow; empty for a variable without
/// one.
std::string_view FindUnitRegister(int variable);
/// The registers that say what the special unit is that this one can be set to; empty for other registers.
std::span<const std::string_view> SpecialUnitOf(std::string_view unitRegister);
/// The transmitter may convert the number when the other register changes: its unit, a part of a special one, or the
/// variable that it belongs to.
bool IsConvertedBy(std::string_view number, std::string_view otherRegister);
