// What a transmitter's memory holds when it leaves the factory, and what else would be valid there.
#pragma once
#include "tools/transmitter/line/wire.h"

namespace simulated {
enum class Form { Whole, Float, Text };
Form FormOf(std::string_view name);  ///< of a register or a HART field, by its prefix

enum class Role {
    Setting,
    Kept,  ///< a setting that scrambling leaves alone
    Index,
    Other  ///< a reading, a state or an action
};

struct ValueRule;
/// The values of one register or HART field.
class Values {
public:
    explicit Values(std::string_view name, int type);
    Role role() const;  ///< of one that can be written
    /// `place` tells apart those behind an index: their values differ, so that a mix-up shows.
    Bytes Start(int place) const;
    Bytes Another(ByteView present) const;

private:
    Bytes Encode(double) const;
    std::string_view m_name, m_meaning;
    Form m_form;
    int m_number;  // of the register
    const ValueRule* m_rule;
};
}  // namespace simulated
