// Which number a register has on this machine: the catalogue's, the one in the owner's settings, or none.
#pragma once
#include "catalogue/modbuscatalogue.h"
#include <optional>
#include <span>
#include <vector>

struct OpenRegister {
    enum Use { Reads, Writes, Assumed };
    enum Where { ModbusOnly, AlsoHart };
    std::string_view name;
    Use use;
    Where where;
    std::string_view text;  ///< for the owner
};
std::span<const OpenRegister> OpenRegisters();
const OpenRegister* FindOpenRegister(std::string_view name);  ///< null: its number is known, or it is no register
std::vector<std::string_view> AllRegisters();                 ///< kRegisters, then the open and assumed ones

/// Its values are named as the registers are, and hold numbers like 30123, or 56 for a coil. What is only read may be a
/// bit of a register: the text "30123.4", counted from the lowest, 0.
inline constexpr std::wstring_view kRegisterSection =
    L"HKEY_LOCAL_MACHINE\\SOFTWARE\\QOR\\Modbus OPC-DA & OPC-AE Server\\Registers";
bool HasEntry(const OpenRegister&);  ///< the owner has entered something, be it that there is none
struct EnteredRegister : RegisterFacts {
    std::optional<int> bit = {};
};
/// By the settings. Number 0: none is entered, or one that can't be this register's.
EnteredRegister EnteredFacts(const OpenRegister&);

// ---- The simulated transmitter has numbers of its own for the open ones
inline constexpr int kFirstSimulatedNumber = 9001;
RegisterFacts SimulatedFacts(std::string_view name);  ///< of any register
bool EnterSimulatedNumbers();                         ///< false: the settings can't be written
/// Such settings lead to no real port.
bool HasSimulatedNumbers();
