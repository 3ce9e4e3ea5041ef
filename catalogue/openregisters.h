// Names an open or assumed register in code. Include it in .cpp files only: they are rebuilt when one is added.
#pragma once
#include "catalogue/registernumbers.h"

inline constexpr OpenRegister kOpenRegisters[] = {
#define READS(name, where, text) {#name, OpenRegister::Reads, OpenRegister::where, text},
#define WRITES(name, where, text) {#name, OpenRegister::Writes, OpenRegister::where, text},
#define ASSUMED(name, text) {#name, OpenRegister::Assumed, OpenRegister::AlsoHart, text},
#include "catalogue/openregisters.def"
#undef READS
#undef WRITES
#undef ASSUMED
};

/// bind(Open("sfp3xxxx_FactoryZero"), {FactoryZero}); an unknown name does not compile.
consteval Register Open(const char* name) {
    for (const OpenRegister& r : kOpenRegisters)
        if (r.name == name) return Register(name, Register::Checked{});
    throw "no such open register";
}
