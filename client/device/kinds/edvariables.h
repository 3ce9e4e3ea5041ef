// The variables of enhanced density: in which modes they are computed, and their registers.
#pragma once
#include "catalogue/openregisters.h"
#include "catalogue/variables.h"
#include <initializer_list>

struct EdVariable {
    int code;
    unsigned modes;  ///< a bit for each
    Register where;
    // A negative mode is never computed. Modes above 31 look at bit 31, which keeps the shift
    // within the word: mode 40 is true for Reference, whose high bits are all set, and false for
    // NetMass.
    constexpr bool IsComputedIn(int mode) const { return mode >= 0 && modes >> (mode < 31 ? mode : 31) & 1; }
};

namespace EdModes {
// Modes have to be 0 to 31, one bit each: 0, 3 and 4 give 1 + 8 + 16 = 25.
constexpr unsigned Of(std::initializer_list<int> modes) {
    unsigned bits = 0;
    for (const int mode : modes) bits |= 1u << mode;
    return bits;
}
// Reference is every mode but 0, so a mode added later is included in it without a change here;
// the other sets have to be extended by hand.
inline constexpr unsigned Reference = ~Of({0}), NetMass = Of({0, 3, 4}), NetVolume = Of({5, 6}),
                          Gravity = Of({2, 4, 6, 8}), Concentration = Of({0, 3, 4, 5, 6, 7, 8});
}  // namespace EdModes

inline constexpr EdVariable kEdVariables[] = {
    {Variable::EdStandardVolumeFlow, EdModes::Reference, Open("sfp3xxxx_EDStandardVolumeFlow")},
    {Variable::EdStandardVolumeTotal, EdModes::Reference, Open("sfp3xxxx_EDStandardVolumeTotal")},
    {Variable::EdStandardVolumeInventory, EdModes::Reference, Open("sfp3xxxx_EDStandardVolumeInventory")},
    {Variable::EdNetMassFlow, EdModes::NetMass, Open("sfp3xxxx_EDNetMassFlow")},
    {Variable::EdNetMassTotal, EdModes::NetMass, Open("sfp3xxxx_EDNetMassTotal")},
    {Variable::EdNetMassInventory, EdModes::NetMass, Open("sfp3xxxx_EDNetMassInventory")},
    {Variable::EdNetVolumeFlow, EdModes::NetVolume, Open("sfp3xxxx_EDNetVolumeFlow")},
    {Variable::EdNetVolumeTotal, EdModes::NetVolume, Open("sfp3xxxx_EDNetVolumeTotal")},
    {Variable::EdNetVolumeInventory, EdModes::NetVolume, Open("sfp3xxxx_EDNetVolumeInventory")},
    {Variable::EdDensityAtReference, EdModes::Reference, Open("sfp3xxxx_EDDensityAtReference")},
    {Variable::EdDensitySG, EdModes::Gravity, Open("sfp3xxxx_EDDensitySG")},
    {Variable::EdConcentration, EdModes::Concentration, Open("sfp3xxxx_EDConcentration")},
    {Variable::EdDensityBaume, EdModes::Gravity, Open("sfp3xxxx_EDDensityBaume")},
};
constexpr const EdVariable& EdVariableOf(int code) {
    // The code must be one of the table's, since the search ends only at a match. The order of the
    // rows doesn't matter.
    const EdVariable* found = kEdVariables;
    while (found->code != code) ++found;
    return *found;
}
