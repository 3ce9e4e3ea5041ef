// The HART commands, once for all: client item sets, server database, "DataItems", simulated transmitter.
#pragma once
#include "catalogue/models.h"
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

/// What decides between the rows of one item set. The first row that holds counts, else the last one.
enum class When : std::uint8_t {
    Always,
    Ostra,
    Veyra,
    WendOrTarn,
    TarnOrUlme,
    Tarn,
    LarkKavik,
    Kavikc,
    Fjorda,
    FjordaOrPike,
    EarlierCore,  // Veyra line without the enhanced core
    EnhancedCore,
    LaterGeneration
};

struct ModelFacts {  // 0: any Veyra model, as for commands that all share
    int type = 0;
    bool ostra = false, later = false;
};

/// Of a type at a software revision; an unknown type counts as no model in particular.
constexpr ModelFacts factsOf(int type, int revision) {
    const Model* m = modelOf(type);
    return m ? ModelFacts{type, m->line == Family::Ostra, isLater(*m, revision)} : ModelFacts{type};
}

constexpr bool holds(When when, const ModelFacts& m) {
    const Model* model = modelOf(m.type);
    const bool enhancedCore = model && model->enhancedCore;
    switch (when) {
        case When::Always:
            return true;
        case When::Ostra:
            return m.ostra;
        case When::Veyra:
            return !m.ostra;
        case When::WendOrTarn:
            return m.type == DeviceType::Wend || m.type == DeviceType::Tarn;
        case When::TarnOrUlme:
            return m.type == DeviceType::Tarn || m.type == DeviceType::Ulme;
        case When::Tarn:
            return m.type == DeviceType::Tarn;
        case When::LarkKavik:
            return m.type >= DeviceType::Kavikc && m.type <= DeviceType::Kavikp;
        case When::Kavikc:
            return m.type == DeviceType::Kavikc;
        case When::Fjorda:
            return m.type == DeviceType::Fjorda;
        case When::FjordaOrPike:
            return m.type == DeviceType::Fjorda || m.type == DeviceType::Pike;
        case When::EarlierCore:
            return !m.ostra && !enhancedCore;
        case When::EnhancedCore:
            return enhancedCore;
        case When::LaterGeneration:
            return m.later;
    }
    return false;
}

/// A field list is text: fields in list order, separated by blanks.
///   sfpCutoff       type and length follow from the name; its bytes come after the field before it
///   byStatus00..05  six fields          byFlags@8  byte 8          byUnitsCode0..3@1+6  bytes 1, 7, 13, 19
///   ?byModeCode:36,37   only where "DataItems" knows it: on device types 36 and 37 (no types: on all)
///   #4:strText      row 4 of "OpcItemId", always, and the field that it names
///   #13?bySensor    row 13 when it isn't empty, and its field; without a field it is empty on these models
///   =C211_Other     (first) the item IDs that follow bear this item set's name
///   ~               (response, alone) none for the client; the reply repeats the request
struct HartRow {
    std::string_view name;
    When when;
    std::string_view request, response;
    constexpr int number() const { return (name[1] - '0') * 100 + (name[2] - '0') * 10 + (name[3] - '0'); }
    constexpr std::string_view set() const {
        return number() < 20 ? "Universal" : number() < 122 ? "Common" : "Specific_GenericTransmitter";
    }
    constexpr bool isRead() const { return name.substr(name.find('_'), 5) == "_Read"; }
    constexpr bool repeatsRequest() const { return response == "~"; }
};

inline constexpr HartRow kHartRows[] = {
#define HART(when, name, request, response) {#name, When::when, request, response},
#define HART_IF HART
#include "catalogue/hartcommands.def"
#undef HART
};

enum class HartSet : std::int16_t {  // index of the last row of each item set
    Before = -1,
#define HART(when, name, request, response) name,
#undef HART_IF
#define HART_IF(when, name, request, response) name##_##when,
#include "catalogue/hartcommands.def"
#undef HART
#undef HART_IF
};

constexpr std::span<const HartRow> rowsOf(HartSet set) {
    std::size_t last = static_cast<std::size_t>(set), first = last;
    while (first > 0 && kHartRows[first - 1].name == kHartRows[last].name) --first;
    return std::span(kHartRows).subspan(first, last - first + 1);
}

constexpr const HartRow& rowFor(std::span<const HartRow> rows, const ModelFacts& m) {
    for (const HartRow& row : rows)
        if (holds(row.when, m)) return row;
    return rows.back();
}

enum class Wire : std::uint8_t { None, Byte = 1, Word = 2, Triple = 3, Float = 4, Text = 5, Packed = 6 };  // "DataType"

struct HartField {
    std::string_view stem;       // name without the counted digits
    int number = 0, digits = 0;  // 0 digits: no counted digits
    Wire type = Wire::None;
    int length = 0, offset = 0;
    char mark = 0;          // '?' known item, '#' row of "OpcItemId" (number), '!' the same when not empty
    std::string_view set;   // other item set that the ID names, or empty
    std::string_view only;  // the device types that have it, or empty: all
    std::string name() const {
        std::string n(stem), d = digits ? std::to_string(number) : std::string();
        return n + std::string(digits > int(d.size()) ? digits - d.size() : 0, '0') + d;
    }
};

constexpr int numberAt(std::string_view text, std::size_t& at) {
    int n = 0;
    while (at < text.size() && text[at] >= '0' && text[at] <= '9') n = n * 10 + (text[at++] - '0');
    return n;
}

constexpr bool existsOn(const HartField& f, int type) {
    for (std::size_t at = 0; at < f.only.size(); ++at)
        if (numberAt(f.only, at) == type) return true;
    return f.only.empty();
}

/// From the name's prefix and ending; None for "byNoParms" and for a name that has neither.
constexpr void typeOf(std::string_view stem, HartField& f) {
    if (stem.starts_with("p_")) stem.remove_prefix(2);
    if (stem == "byNoParms") return;
    if (stem.starts_with("by"))
        f.type = Wire::Byte, f.length = 1;
    else if (stem.starts_with("sfp"))
        f.type = Wire::Float, f.length = 4;
    else if (stem.starts_with("dw"))
        f.type = Wire::Triple, f.length = 3;
    else if (stem.starts_with("w"))
        f.type = Wire::Word, f.length = 2;
    else if (stem.starts_with("str")) {
        std::size_t at = stem.rfind('_') + 4;
        const bool packed = stem.substr(at - 3, 3) == "Pck";
        f.length = numberAt(stem, at);
        f.type = packed ? Wire::Packed : Wire::Text;
        if (packed) f.length = f.length * 6 / 8;
    }
}

/// Calls visit(field) for each field of a list; with a device type only for those that it has.
template <class Visit>
constexpr void eachField(std::string_view list, int type, Visit visit) {
    int next = 0;
    std::string_view set;
    while (!list.empty()) {
        std::string_view word = takeWord(list);
        if (word[0] == '~') continue;
        if (word[0] == '=') {
            set = word.substr(1);
            continue;
        }
        HartField f;
        f.set = set;
        if (word[0] == '#') {
            std::size_t at = 1;
            f.number = numberAt(word, at);
            f.mark = word[at] == '?' ? '!' : '#';
            f.stem = word.substr(at + 1);
            if (type && f.stem.empty()) continue;
            if (!f.stem.empty()) typeOf(f.stem, f);
            f.offset = next;
            next += f.length;
            visit(f);
            continue;
        }
        if (word[0] == '?') {
            f.mark = '?';
            f.only = word.substr(1);
            word = takeWord(f.only, ':');
            if (type && !existsOn(f, type)) continue;
        }
        int stride = -1, at = -1, count = 1;
        if (std::size_t a = word.find('@'); a != word.npos) {
            std::size_t p = a + 1;
            at = numberAt(word, p);
            if (p < word.size()) stride = numberAt(word, ++p);
            word = word.substr(0, a);
        }
        if (std::size_t dots = word.find(".."); dots != word.npos) {
            std::size_t p = dots + 2;
            const int last = numberAt(word, p);
            std::size_t first = dots;
            while (word[first - 1] >= '0' && word[first - 1] <= '9') --first;
            p = first;
            f.number = numberAt(word, p);
            f.digits = int(dots - first);
            count = last - f.number + 1;
            word = word.substr(0, first);
        }
        f.stem = word;
        typeOf(word, f);
        if (at >= 0) next = at;
        for (; count > 0; --count, ++f.number) {
            f.offset = next;
            visit(f);
            next += stride > 0 ? stride : f.length;
        }
        if (stride > 0) next += f.length - stride;
    }
}

template <class Visit>
constexpr void eachField(std::string_view list, Visit visit) {
    eachField(list, 0, visit);
}

constexpr bool sameName(const HartField& f, std::string_view name) {
    if (!f.digits) return f.stem == name;
    if (name.size() != f.stem.size() + f.digits || !name.starts_with(f.stem)) return false;
    std::size_t at = f.stem.size();
    return numberAt(name, at) == f.number && at == name.size();
}

constexpr bool hasField(HartSet set, std::string_view name) {
    bool found = false;
    for (const HartRow& row : rowsOf(set))
        for (std::string_view list : {row.request, row.response})
            eachField(list, [&](const HartField& f) { found = found || sameName(f, name); });
    return found;
}

/// Byte count of a field list.
constexpr int sizeOf(std::string_view list, int type = 0) {
    int size = 0;
    eachField(list, type, [&](const HartField& f) {
        if (size < f.offset + f.length) size = f.offset + f.length;
    });
    return size;
}
