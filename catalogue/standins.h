// Where a transmitter also tells what an open or assumed register holds. Used while the owner has entered no number.
#pragma once
#include "catalogue/models.h"
#include <optional>
#include <string_view>

struct StandIn {
    enum Meaning {
        Same,
        Bit,        ///< on while the source has a bit of `operand`
        Code,       ///< on while the source is `operand`
        TotalUnit,  ///< what the flow of the source's unit is counted in
        Slot        ///< no register of its own: any slot shows variable `operand`, once it is told to
    };
    std::string_view name;
    Meaning meaning;
    std::string_view source = {};  ///< a register with a known number
    int operand = 0;
    int slot = 0;  ///< the one that is meant for the variable; 0: any
};
const StandIn* FindStandIn(std::string_view name, const Model&);  ///< null: there is none

/// The slots of the Veyra line, each an index register and a value register.
inline constexpr int kFirstSlot = 2, kLastSlot = 17;
