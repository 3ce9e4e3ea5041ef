// Plain text tables. One table after the other, each headed by its columns:
//
//     [FlowDirection] Code | LangID | Name -> tmap_FlowDirection_to_Trans
//     0 | Forward Only
//     4 | Negate/Forward Only @Veyra Tarn:30-
//
// A row is written once for each language, and once for each number of its first field ("0-3 7"). "IsFixed=0" gives a
// column its value in rows that end before it, "Code=#" numbers the rows. After "@" stand the transmitters that have
// the row, with their software revisions: a model's name, or All, Ostra, Veyra, Series, Enhanced, Later. They go into
// the map table that the header names, or into the row itself where the table is such a map. A "?" behind the
// first field marks its number as assumed: the name then ends in it, "Bidirectional (2)".
#pragma once
#include "catalogue/models.h"
#include "tools/databases/builder.h"
#include <map>
#include <vector>

inline constexpr LONG kLanguages[] = {1033, 1031, 1036, 2052};  // English first: what has no language is written once

struct Span {  // of software revisions of a transmitter type
    int type, first, last;
    bool IsFor(const Model&) const;
    bool Covers(const Model& m, int revision) const { return IsFor(m) && first <= revision && revision <= last; }
};
inline constexpr Span kEveryTransmitter{999, 0, 9999};
inline bool Span::IsFor(const Model& m) const { return type == m.type || type == kEveryTransmitter.type; }

struct TextTable {
    struct Row {
        std::vector<std::string> fields;  ///< as the columns, without the language
        std::vector<Span> spans;
        bool isAssumed = false;
    };
    std::string name, map;
    std::vector<std::string> columns;
    bool hasLanguage = false;
    std::vector<Row> rows;
};

std::vector<TextTable> ReadTables(const std::filesystem::path&);

/// The other languages' texts by the English one.
using Translations = std::map<LONG, std::map<std::string, std::string>>;
/// From "<language>.txt" with "English | other" lines. The alarms' are those of the program's language packs.
Translations ReadTranslations(const std::filesystem::path& folder, const std::filesystem::path& packs);

void Write(Builder&, const TextTable&, const Translations&);

void BuildClient(Builder&, const std::filesystem::path& data, const Translations&);
void BuildDataLogger(Builder&, const std::filesystem::path& data, const Translations&);
