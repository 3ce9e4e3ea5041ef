// The HART commands, once for all: client item sets, server database, "DataItems", simulated transmitter.
#pragma once
#include "catalogue/models.h"
#include <cstdint>
#include <set>
#include <span>
#include <string>
#include <string_view>

/// What decides between the forms of a command, by model and software revision.
enum class When : std::uint8_t {
    Always,
    Ostra,
    OstraFrom3,
    Veyra,
    VeyraBelow3,  // without the later generation
    WendOrTarn,
    TarnOrUlme,
    Tarn,
    LarkKavik,
    LarkKavikLater,
    KavikcOrBrent,
    Fjorda,
    FjordaOrPike,
    EarlierCore,  // Veyra line without the enhanced core
    EarlierCoreFrom4,
    EnhancedCore,
    LaterGeneration
};

constexpr int kRevision3 = 30, kRevision4 = 40;

/// The revisions from which a model may have other forms; the first is 0.
inline std::set<int> revisionsOfForms(const Model& m) {
    std::set<int> revisions = {0, kRevision3, kRevision4};
    if (m.laterFrom > 1) revisions.insert(m.laterFrom);
    return revisions;
}

constexpr bool holds(When when, const ModelFacts& m) {
    const Model* model = modelOf(m.type);
    const bool enhancedCore = model && model->enhancedCore;
    const bool larkKavik = m.type >= DeviceType::Kavikc && m.type <= DeviceType::Kavikp;
    switch (when) {
        case When::Always:
            return true;
        case When::Ostra:
            return m.ostra;
        case When::OstraFrom3:
            return m.ostra && m.revision >= kRevision3;
        case When::Veyra:
            return !m.ostra;
        case When::VeyraBelow3:
            return model && !m.ostra && !m.later && m.revision < kRevision3;
        case When::WendOrTarn:
            return m.type == DeviceType::Wend || m.type == DeviceType::Tarn;
        case When::TarnOrUlme:
            return m.type == DeviceType::Tarn || m.type == DeviceType::Ulme;
        case When::Tarn:
            return m.type == DeviceType::Tarn;
        case When::LarkKavik:
            return larkKavik;
        case When::LarkKavikLater:
            return larkKavik && m.later;
        case When::KavikcOrBrent:
            return m.type == DeviceType::Kavikc || m.type == DeviceType::Brent;
        case When::Fjorda:
            return m.type == DeviceType::Fjorda;
        case When::FjordaOrPike:
            return m.type == DeviceType::Fjorda || m.type == DeviceType::Pike;
        case When::EarlierCore:
            return !m.ostra && !enhancedCore;
        case When::EarlierCoreFrom4:
            return !m.ostra && !enhancedCore && m.revision >= kRevision4;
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
///   ~               (response, alone) none for the client; the reply repeats the request
struct HartRow {
    std::string_view name;  ///< the command's, to which a form may add an ending: "_GE4"
    When when;
    std::string_view request, response;
    constexpr std::string_view command() const { return name.substr(0, name.find('_', name.find('_') + 1)); }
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

enum class HartSet : std::int16_t {  // index of the last row of each name
    Before = -1,
#define HART(when, name, request, response) name,
#undef HART_IF
#define HART_IF(when, name, request, response) name##_##when,
#include "catalogue/hartcommands.def"
#undef HART
#undef HART_IF
};

/// All forms of a command. They stand together, and the one with the plain name comes last.
constexpr std::span<const HartRow> formsOf(HartSet command) {
    std::size_t last = static_cast<std::size_t>(command), first = last;
    while (first > 0 && kHartRows[first - 1].name.starts_with(kHartRows[last].name)) --first;
    return std::span(kHartRows).subspan(first, last - first + 1);
}

/// The one that a model has: the first that holds. Null when it has no such command.
constexpr const HartRow* formOf(std::span<const HartRow> forms, const ModelFacts& m) {
    for (const HartRow& row : forms)
        if (holds(row.when, m)) return row.request.empty() && row.response.empty() ? nullptr : &row;
    return nullptr;
}
constexpr const HartRow* formOf(HartSet command, const ModelFacts& m) { return formOf(formsOf(command), m); }

/// Calls visit(forms) for each command.
template <class Visit>
void eachCommand(Visit visit) {
    for (std::size_t i = 0; i < std::size(kHartRows); ++i)
        if (i + 1 == std::size(kHartRows) || kHartRows[i + 1].command() != kHartRows[i].command())
            visit(formsOf(HartSet(i)));
}

enum class Wire : std::uint8_t { None, Byte = 1, Word = 2, Triple = 3, Float = 4, Text = 5, Packed = 6 };  // "DataType"

struct HartField {
    std::string_view stem;       // name without the counted digits
    int number = 0, digits = 0;  // 0 digits: no counted digits
    Wire type = Wire::None;
    int length = 0, offset = 0;
    char mark = 0;          // '?' known item, '#' row of "OpcItemId" (number), '!' the same when not empty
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
    while (!list.empty()) {
        std::string_view word = takeWord(list);
        if (word[0] == '~') continue;
        HartField f;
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
    for (const HartRow& row : formsOf(set))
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
