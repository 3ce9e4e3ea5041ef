// The variables of enhanced density: in which modes they are computed, and where Modbus shows them.
#pragma once
#include "catalogue/openregisters.h"
#include "catalogue/variables.h"
#include <initializer_list>

struct EdVariable {
    int code;
    unsigned modes;        ///< a bit for each
    Register index, slot;  ///< a standard core shows it in a slot, once that is told to
    Register own;          ///< of an enhanced core
    constexpr bool IsComputedIn(int mode) const { return mode >= 0 && modes >> (mode < 31 ? mode : 31) & 1; }
};

namespace EdModes {
constexpr unsigned Of(std::initializer_list<int> modes) {
    unsigned bits = 0;
    for (const int mode : modes) bits |= 1u << mode;
    return bits;
}
inline constexpr unsigned Reference = ~Of({0}), NetMass = Of({0, 3, 4}), NetVolume = Of({5, 6}),
                          Gravity = Of({2, 4, 6, 8}), Concentration = Of({0, 3, 4, 5, 6, 7, 8});
}  // namespace EdModes

inline constexpr EdVariable kEdVariables[] = {
    {Variable::EdStandardVolumeFlow, EdModes::Reference, "w40756_TransmitterVarIndexSlot05",
     "sfp30793_TransmitterVarSlot05", Open("sfp3xxxx_EDStandardVolumeFlow")},
    {Variable::EdStandardVolumeTotal, EdModes::Reference, "w40757_TransmitterVarIndexSlot06",
     "sfp30795_TransmitterVarSlot06", Open("sfp3xxxx_EDStandardVolumeTotal")},
    {Variable::EdStandardVolumeInventory, EdModes::Reference, "w40758_TransmitterVarIndexSlot07",
     "sfp30797_TransmitterVarSlot07", Open("sfp3xxxx_EDStandardVolumeInventory")},
    {Variable::EdNetMassFlow, EdModes::NetMass, "w40759_TransmitterVarIndexSlot08", "sfp30799_TransmitterVarSlot08",
     Open("sfp3xxxx_EDNetMassFlow")},
    {Variable::EdNetMassTotal, EdModes::NetMass, "w40760_TransmitterVarIndexSlot09", "sfp30801_TransmitterVarSlot09",
     Open("sfp3xxxx_EDNetMassTotal")},
    {Variable::EdNetMassInventory, EdModes::NetMass, "w40761_TransmitterVarIndexSlot10",
     "sfp30803_TransmitterVarSlot10", Open("sfp3xxxx_EDNetMassInventory")},
    {Variable::EdNetVolumeFlow, EdModes::NetVolume, "w40762_TransmitterVarIndexSlot11", "sfp30805_TransmitterVarSlot11",
     Open("sfp3xxxx_EDNetVolumeFlow")},
    {Variable::EdNetVolumeTotal, EdModes::NetVolume, "w40763_TransmitterVarIndexSlot12",
     "sfp30807_TransmitterVarSlot12", Open("sfp3xxxx_EDNetVolumeTotal")},
    {Variable::EdNetVolumeInventory, EdModes::NetVolume, "w40764_TransmitterVarIndexSlot13",
     "sfp30809_TransmitterVarSlot13", Open("sfp3xxxx_EDNetVolumeInventory")},
    {Variable::EdDensityAtReference, EdModes::Reference, "w40765_TransmitterVarIndexSlot14",
     "sfp30811_TransmitterVarSlot14", Open("sfp3xxxx_EDDensityAtReference")},
    {Variable::EdDensitySG, EdModes::Gravity, "w40766_TransmitterVarIndexSlot15", "sfp30813_TransmitterVarSlot15",
     Open("sfp3xxxx_EDDensitySG")},
    {Variable::EdConcentration, EdModes::Concentration, "w40767_TransmitterVarIndexSlot16",
     "sfp30815_TransmitterVarSlot16", Open("sfp3xxxx_EDConcentration")},
    {Variable::EdDensityBaume, EdModes::Gravity, "w40768_TransmitterVarIndexSlot17", "sfp30817_TransmitterVarSlot17",
     Open("sfp3xxxx_EDDensityBaume")},
};
constexpr const EdVariable& EdVariableOf(int code) {
    const EdVariable* found = kEdVariables;
    while (found->code != code) ++found;
    return *found;
}
