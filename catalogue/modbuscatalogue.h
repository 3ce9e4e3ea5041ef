// The Modbus registers, once for all. A name says everything: prefix = type, digit = table, number, _StrN = length.
#pragma once
#include "catalogue/modbustype.h"
#include <algorithm>
#include <array>
#include <string_view>

inline constexpr std::string_view kRegisters[] = {
#define REG(name) #name,
#include "catalogue/modbusregisters.def"
#undef REG
};
static_assert(std::ranges::is_sorted(kRegisters), "a line of modbusregisters.def is out of order");

struct RegisterFacts {
    ModbusType type{};  ///< 0: the name is no register's
    int table = 0;      ///< 0 coils, 1 discrete inputs, 3 input registers, 4 holding registers
    int number = 0;     ///< counted from 1; 0: open, see openregisters.def
    int length = 0;     ///< characters of a text
};

constexpr RegisterFacts registerFacts(std::string_view name) {
    constexpr struct {
        std::string_view prefix;
        ModbusType type;
    } kTypes[] = {{"b", ModbusType::Bool},     {"w", ModbusType::UInt16},  {"wnc", ModbusType::UInt16},
                  {"wbf", ModbusType::UInt16}, {"ns", ModbusType::Int16},  {"dw", ModbusType::UInt32},
                  {"sfp", ModbusType::Float},  {"str", ModbusType::String}};
    const std::size_t digits = name.find_first_of("0123456789");
    RegisterFacts f;
    for (auto& t : kTypes)
        if (t.prefix == name.substr(0, digits)) f.type = t.type;
    if (f.type == ModbusType() || name.size() < digits + 5) return {};
    f.table = name[digits] - '0';
    for (std::size_t i = digits + 1; i < digits + 5 && name[i] != 'x'; ++i) f.number = f.number * 10 + (name[i] - '0');
    if (std::size_t s = name.rfind("_Str"); f.type == ModbusType::String)
        for (s += 4; s < name.size(); ++s) f.length = f.length * 10 + (name[s] - '0');
    return f;
}

/// A register named in code; an unknown name does not compile.
struct Register {
    const char* name;
    consteval Register(const char* n) : name(Known(n)) {}

private:
    static consteval const char* Known(const char* n) {
        std::size_t low = 0, high = std::size(kRegisters);
        while (low < high) {
            const std::size_t middle = (low + high) / 2;
            if (kRegisters[middle] == n) return n;
            (kRegisters[middle] < n ? low : high) = kRegisters[middle] < n ? middle + 1 : middle;
        }
        throw "no such register";
    }
    struct Checked {};
    constexpr Register(const char* n, Checked) : name(n) {}
    friend consteval Register Open(const char*);
};
