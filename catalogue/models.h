// The transmitter models: what a device type code stands for.
#pragma once
#include <string_view>

namespace DeviceType {
enum : int {
    Wend = 7,
    Tarn = 21,
    Sorn = 30,
    Ulme = 33,
    Kavikc = 36,
    Brent = 37,
    Kaviki = 38,
    Larki = 39,
    Cobalt = 40,
    Larka = 41,
    Kavika = 42,
    Kavikf = 43,
    Kavikp = 44,
    Nickel = 50,
    Quilla = 51,
    Fjorda = 52,
    Fjordf = 53,
    Fjordd = 54,
    Fjordp = 55,
    FjordFilling = 57,
    CalderNOC = 60,
    Pike = 65,
};
}

enum class Family : unsigned char { None, Ostra, Veyra };

struct Model {
    int type;                 ///< device type code
    std::string_view name;    ///< class of the model's object: "Qor" and this
    std::string_view branch;  ///< of its HART commands in the server's address space
    Family line;
    bool series = false;  ///< Lark-Kavik series
    bool enhancedCore = false;
    int laterFrom = 0;        ///< software revision from which it is of the later generation; 0: never, 1: always
    bool modbusOnly = false;  ///< or its HART commands aren't known
};

inline constexpr Model kModels[] = {
    {DeviceType::Wend, "Wend", "Specific_Wend", Family::Ostra},
    {DeviceType::Tarn, "Tarn", "Specific_Tarn", Family::Ostra},
    {DeviceType::Sorn, "Sorn", "Specific_Sorn", Family::Ostra},
    {DeviceType::Ulme, "Ulme", "Specific_Ulme", Family::Ostra},
    {DeviceType::Kavikc, "Kavikc", "Specific_KavikC", Family::Veyra, true, false, 45},
    {DeviceType::Brent, "Brent", "Specific_Brent", Family::Veyra, true, false, 45},
    {DeviceType::Kaviki, "Kaviki", "Specific_KavikI", Family::Veyra, true, false, 45},
    {DeviceType::Larki, "Larki", "Specific_LarkI", Family::Veyra, true, false, 45},
    {DeviceType::Cobalt, "Cobalt", "Specific_KavikC", Family::Veyra, false, false, 0, true},
    {DeviceType::Larka, "Larka", "Specific_LarkA", Family::Veyra, true, false, 45},
    {DeviceType::Kavika, "Kavika", "Specific_KavikA", Family::Veyra, true, false, 45},
    {DeviceType::Kavikf, "Kavikf", "Specific_KavikA", Family::Veyra, false, false, 35},
    {DeviceType::Kavikp, "Kavikp", "Specific_KavikA", Family::Veyra},
    {DeviceType::Nickel, "Nickel", "Specific_KavikC", Family::Veyra, false, true, 1, true},
    {DeviceType::Quilla, "Quilla", "Specific_QuillA", Family::Veyra, false, true, 1},
    {DeviceType::Fjorda, "Fjorda", "Specific_FjordA", Family::Veyra, false, true, 1},
    {DeviceType::Fjordf, "Fjordf", "Specific_FjordF", Family::Veyra, false, true, 1},
    {DeviceType::Fjordd, "Fjordd", "Specific_FjordD", Family::Veyra, false, true, 1},
    {DeviceType::Fjordp, "Fjordp", "Specific_FjordP", Family::Veyra, false, true, 1},
    {DeviceType::FjordFilling, "FjordFilling", "Specific_FjordFilling", Family::Veyra, false, true, 1, true},
    {DeviceType::CalderNOC, "CalderNOC", "Unknown", Family::None, false, false, 0, true},
    {DeviceType::Pike, "Pike", "Specific_Pike", Family::Veyra, false, false, 65},
};

/// Null for a type that no model has.
constexpr const Model* modelOf(int type) {
    for (const Model& m : kModels)
        if (m.type == type) return &m;
    return nullptr;
}

constexpr bool isLater(const Model& m, int revision) {
    return m.laterFrom == 1 || (m.laterFrom != 0 && revision >= m.laterFrom);
}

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

struct ModelFacts {  // 0: any Veyra model, as for commands that all share
    int type = 0;
    int revision = 0;  ///< of the software, in tenths
    bool ostra = false, later = false;
};

/// An unknown type counts as no model in particular.
constexpr ModelFacts factsOf(int type, int revision) {
    const Model* m = modelOf(type);
    return m ? ModelFacts{type, revision, m->line == Family::Ostra, isLater(*m, revision)} : ModelFacts{type};
}
