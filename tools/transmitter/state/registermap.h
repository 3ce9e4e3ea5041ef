// The registers that a transmitter has: their names, their addresses, and the indexes that some stand behind.
#pragma once
#include "catalogue/modbuscatalogue.h"
#include <map>
#include <string>
#include <vector>

namespace simulated {
struct BankIndex {
    int address;  ///< of the register that chooses
    int first, last;
};

struct RegisterEntry {
    std::string name;
    RegisterFacts facts;
    std::vector<BankIndex> indexes;  ///< empty unless it shows one of several things
    bool isBit() const { return facts.table <= 1; }
    int words() const {
        using enum ModbusType;
        return facts.type == String ? (facts.length + 1) / 2 : facts.type == UInt32 || facts.type == Float ? 2 : 1;
    }
};

/// Addresses are written as in the names: 40195, 30247, coil 5.
class RegisterMap {
public:
    explicit RegisterMap(int type);
    RegisterMap(const RegisterMap&) = delete;

    struct Word {
        const RegisterEntry* entry = nullptr;
        int offset = 0;
    };
    Word At(int address) const;
    /// Also by type and number alone, "wbf30420". Null for the name of a HART field.
    const RegisterEntry* Find(std::string_view name) const;
    /// One that the catalogue lacks; nothing happens for a known one or a HART field.
    void Add(std::string_view name);
    const std::map<std::string, RegisterEntry, std::less<>>& all() const { return m_entries; }

private:
    void Add(std::string_view name, RegisterFacts, bool addressed);
    std::map<std::string, RegisterEntry, std::less<>> m_entries;
    std::map<int, Word> m_words;
};

std::string_view MeaningOf(std::string_view name);  ///< of a register, the text behind its number
bool IsIndexRegister(int address);                  ///< it only chooses what others show
/// Each slot shows any process variable: one register says which, another has its value.
inline constexpr int kSlots = 32, kSlotIndexes = 40751, kSlotValues = 30783;
inline int AddressOf(const RegisterFacts& f) { return f.table * 10000 + f.number; }
}  // namespace simulated
