// The transmitter models: what a device type code stands for.
#pragma once
#include <string_view>

enum class Family : unsigned char { None, Ostra, Veyra };

struct Model {
    int type;                 ///< device type code
    std::string_view name;    ///< class of the model's object: "Qor" and this
    std::string_view branch;  ///< of its HART commands in the server's address space
    Family line;
    bool series = false;  ///< Lark-Kavik series
    bool enhancedCore = false;
    int laterFrom = 0;  ///< software revision from which it is of the later generation; 0: never, 1: always
    bool modbusOnly = false;
};

inline constexpr Model kModels[] = {
    {7, "Wend", "Specific_Wend", Family::Ostra},
    {21, "Tarn", "Specific_Tarn", Family::Ostra},
    {30, "Sorn", "Specific_Sorn", Family::Ostra},
    {33, "Ulme", "Specific_Ulme", Family::Ostra},
    {36, "Kavikc", "Specific_KavikC", Family::Veyra, true, false, 45},
    {37, "Brent", "Specific_Brent", Family::Veyra, true, false, 45},
    {38, "Kaviki", "Specific_KavikI", Family::Veyra, true, false, 45},
    {39, "Larki", "Specific_LarkI", Family::Veyra, true, false, 45},
    {40, "Cobalt", "Specific_KavikC", Family::Veyra, false, false, 0, true},
    {41, "Larka", "Specific_LarkA", Family::Veyra, true, false, 45},
    {42, "Kavika", "Specific_KavikA", Family::Veyra, true, false, 45},
    {43, "Kavikf", "Specific_KavikA", Family::Veyra, false, false, 35},
    {44, "Kavikp", "Specific_KavikA", Family::Veyra},
    {50, "Nickel", "Specific_KavikC", Family::Veyra, false, true, 1, true},
    {51, "Quilla", "Specific_QuillA", Family::Veyra, false, true, 1},
    {52, "Fjorda", "Specific_FjordA", Family::Veyra, false, true, 1},
    {53, "Fjordf", "Specific_FjordF", Family::Veyra, false, true, 1},
    {54, "Fjordd", "Specific_FjordD", Family::Veyra, false, true, 1},
    {55, "Fjordp", "Specific_FjordP", Family::Veyra, false, true, 1},
    {57, "FjordFilling", "Specific_FjordFilling", Family::Veyra, false, true, 1, true},
    {60, "CalderNOC", "Unknown", Family::None, false, false, 0, true},
    {65, "Pike", "Specific_Pike", Family::Veyra, false, false, 65},
};

/// Null for a type that no model has.
constexpr const Model* modelOf(int type) {
    for (const Model& m : kModels)
        if (m.type == type) return &m;
    return nullptr;
}

constexpr bool isLater(const Model& m, int revision) { return m.laterFrom != 0 && revision >= m.laterFrom; }

/// Cuts the first word off a list.
constexpr std::string_view takeWord(std::string_view& list, char end = ' ') {
    const std::size_t at = list.find(end);
    const std::string_view word = list.substr(0, at);
    list = at == list.npos ? std::string_view() : list.substr(at + 1);
    return word;
}

/// Models by name, "Tarn Ulme"; an unknown one doesn't compile.
class ModelNames {
public:
    consteval ModelNames(const char* text) {
        std::string_view names = text;
        while (!names.empty()) {
            const std::string_view name = takeWord(names);
            std::size_t i = 0;
            while (kModels[i].name != name) ++i;  // beyond the table it doesn't compile
            m_bits |= 1u << i;
        }
    }
    constexpr bool Contain(const Model& m) const { return m_bits >> (&m - kModels) & 1; }

private:
    unsigned m_bits = 0;
};
