// Registers that show one of several things: which one, an index register says.
#pragma once
#include "catalogue/modbuscatalogue.h"
#include "tools/transmitter/line/wire.h"
#include <map>
#include <span>
#include <vector>

class Registers;
class Banks {
public:
    explicit Banks(Registers&);
    static bool IsIndex(int holding);
    void Keep();    ///< before an index changes: what is shown belongs to the present ones
    void Change();  ///< after it: the new ones show something else

private:
    struct Shown {
        std::string_view name;
        RegisterFacts what;
        std::span<const int> indexes;
        std::vector<int> selected = {};
        std::map<std::vector<int>, Bytes> kept = {};  // by the values of the indexes
    };
    std::vector<int> Selected(const Shown&) const;
    Bytes Fresh(const Shown&, const std::vector<int>& selected) const;
    Registers& m_registers;
    std::vector<Shown> m_shown;
};
