#include "catalogue/registernumbers.h"
#include "catalogue/openregisters.h"
#include "platform/base/registry.h"
#include <algorithm>
#include <charconv>

namespace {
enum Table { Coils = 0, Discretes = 1, Inputs = 3, Holdings = 4 };
constexpr int kTableSize = 10000;
constexpr int kSimulatedWidth = 4;  // registers, at least

constexpr bool IsWellNamed(const OpenRegister& r) {
    const RegisterFacts f = registerFacts(r.name);
    const bool isWritable = f.table == Coils || f.table == Holdings;
    const auto twins = std::ranges::count(kOpenRegisters, r.name, &OpenRegister::name);
    return f.type != ModbusType() && twins == 1 && (f.type == ModbusType::Bool) == (f.table <= Discretes) &&
           (r.use == OpenRegister::Assumed ? f.number != 0
                                           : !f.number && isWritable == (r.use == OpenRegister::Writes));
}
static_assert(std::ranges::all_of(kOpenRegisters, IsWellNamed), "see the head of openregisters.def");

CRegKey Section() { return CRegKey(CString(kRegisterSection)); }

/// "30123.4"
std::optional<int> ReadBit(std::string_view text, DWORD& number) {
    constexpr int kBits = 16;
    int bit = 0;
    const char *const end = text.data() + text.size(), *const dot = std::from_chars(text.data(), end, number).ptr;
    if (dot == end || *dot != '.') return number = 0, std::nullopt;
    const auto [last, error] = std::from_chars(dot + 1, end, bit);
    if (error != std::errc() || last != end || bit < 0 || bit >= kBits) return number = 0, std::nullopt;
    return bit;
}

/// A manual may keep what we only read in the other table of its kind.
bool Fits(const OpenRegister& r, int table) {
    const int own = registerFacts(r.name).table;
    if (r.use == OpenRegister::Writes) return table == own;
    return own <= Discretes ? table <= Discretes : table == Inputs || table == Holdings;
}
}  // namespace

std::span<const OpenRegister> OpenRegisters() { return kOpenRegisters; }
const OpenRegister* FindOpenRegister(std::string_view name) {
    const auto found = std::ranges::find(kOpenRegisters, name, &OpenRegister::name);
    return found == std::end(kOpenRegisters) ? nullptr : found;
}
std::vector<std::string_view> AllRegisters() {
    std::vector<std::string_view> names(std::begin(kRegisters), std::end(kRegisters));
    for (const OpenRegister& r : kOpenRegisters) names.push_back(r.name);
    return names;
}

bool HasEntry(const OpenRegister& r) {
    const CString name = FromUtf8(r.name);
    return Section().GetNumber(name) || Section().GetText(name);
}
EnteredRegister EnteredFacts(const OpenRegister& r) {
    EnteredRegister f{registerFacts(r.name)};
    if (!HasEntry(r)) return f;
    const CString name = FromUtf8(r.name);
    DWORD entered = Section().GetNumber(name).value_or(0);
    if (const auto text = Section().GetText(name); text && r.use == OpenRegister::Reads && f.type == ModbusType::Bool)
        f.bit = ReadBit(ToUtf8(*text), entered);
    f.number = 0;  // the owner has said that ours is wrong
    if (const int table = int(entered / kTableSize); f.bit ? table == Inputs || table == Holdings : Fits(r, table)) {
        f.table = table;
        f.number = int(entered % kTableSize);
    }
    return f;
}

RegisterFacts SimulatedFacts(std::string_view name) {
    RegisterFacts wanted = registerFacts(name);
    if (wanted.number) return wanted;
    int next = kFirstSimulatedNumber;
    for (const OpenRegister& r : kOpenRegisters) {
        if (r.name == name) return wanted.number = next, wanted;
        if (const RegisterFacts f = registerFacts(r.name); !f.number && f.table == wanted.table)
            next += std::max(kSimulatedWidth, (f.length + 1) / 2);
    }
    return wanted;
}
bool EnterSimulatedNumbers() {
    std::vector<CRegKey::Value> values;
    for (const OpenRegister& r : kOpenRegisters)
        if (const RegisterFacts f = SimulatedFacts(r.name); f.number && !HasEntry(r))
            values.push_back({FromUtf8(r.name), DWORD(f.table * kTableSize + f.number)});
    return SUCCEEDED(Section().Set(values));
}
bool HasSimulatedNumbers() {
    return std::ranges::any_of(Section().GetValues(), [](const CRegKey::Value& value) {
        const DWORD* number = std::get_if<DWORD>(&value.data);
        return number && *number % kTableSize >= kFirstSimulatedNumber;
    });
}
