/*
 * Turns the plain text tables into tables of a database. ReadTables goes through a file line by
 * line: a header opens a table and sets the defaults of its columns, and the rows after it go to
 * that table, already expanded and filled up to its width. ReadTranslations collects texts by
 * language, with the English text as the key. Write then creates the table, and the map table if
 * the header names one, and looks up each text while it inserts the rows. It relies on each row
 * having as many fields as the table has columns.
 */
#include "tools/databases/tables.h"
#include "catalogue/alarms.h"
#include "platform/base/resource.h"
#include <algorithm>
#include <fstream>

namespace {
// Strips spaces only; a tab stays. Text of nothing but spaces becomes empty.
std::string Trim(std::string_view text) {
    const std::size_t first = text.find_first_not_of(' ');
    return first == text.npos ? "" : std::string(text.substr(first, text.find_last_not_of(' ') - first + 1));
}
// Gives at least one part, so callers may use the first without asking. The loop runs while at <=
// size so that a separator at the end still yields its empty part: "a|" gives "a" and "", and
// empty text gives one empty part.
std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (std::size_t at = 0; at <= text.size();) {
        const std::size_t end = std::min(text.find(separator, at), text.size());
        parts.push_back(Trim(text.substr(at, end - at)));
        at = end + 1;
    }
    return parts;
}
// Nine digits at most, so that std::stoi can't overflow an int. A leading zero makes it text: "0"
// is a number, "007" isn't, and neither is "-5".
bool IsNumber(std::string_view text) {
    return !text.empty() && text.size() < 10 && text.find_first_not_of("0123456789") == text.npos &&
           (text[0] != '0' || text == "0");
}

/// "0-3 7" as numbers; anything else as it is.
std::vector<std::string> Expand(const std::string& field) {
    std::vector<std::string> values;
    for (const std::string& part : Split(field, ' ')) {
        const std::size_t dash = part.find('-');
        // A single number is a range from itself to itself, so "0-3 7" gives 0, 1, 2, 3 and 7.
        const std::string first = part.substr(0, dash), last = dash == part.npos ? first : part.substr(dash + 1);
        // One part that isn't a number makes the whole field text, and drops the numbers found
        // before it: "0-3 x" comes back as "0-3 x". An empty field comes back as one empty value,
        // so its row isn't lost.
        if (!IsNumber(first) || !IsNumber(last)) return {field};
        for (int n = std::stoi(first); n <= std::stoi(last); ++n) values.push_back(std::to_string(n));
    }
    return values;
}

std::vector<Span> ReadSpans(const std::string& text) {
    std::vector<Span> spans;
    for (const std::string& word : Split(text, ' ')) {
        const std::size_t colon = word.find(':');
        const std::string who = word.substr(0, colon);
        // Without a colon the word is taken as open at both ends. "Tarn:30-" splits into "30" and
        // "", which is 30 to 9999. A single revision has to be written "30-30", as "30" alone
        // gives one part and fails.
        const std::vector<std::string> revisions = Split(colon == word.npos ? "-" : word.substr(colon + 1), '-');
        if (revisions.size() != 2) Fail("no revisions: " + word);
        const int first = revisions[0].empty() ? kEveryTransmitter.first : std::stoi(revisions[0]);
        const int last = revisions[1].empty() ? kEveryTransmitter.last : std::stoi(revisions[1]);
        const std::size_t before = spans.size();
        if (who == "All") spans.push_back({kEveryTransmitter.type, first, last});
        // A group's name becomes one span for each model in it. "Later" also raises the start to
        // the model's own: with laterFrom 50, "Later:30-" covers 50 to 9999. A laterFrom of 1
        // counts as 0, and one of 0 means that the model isn't in the group.
        for (const Model& m : kModels)
            if (who == "Later" && m.laterFrom)
                spans.push_back({m.type, std::max(first, m.laterFrom == 1 ? 0 : m.laterFrom), last});
            else if (who == m.name || (who == "Ostra" && m.line == Family::Ostra) ||
                     (who == "Veyra" && m.line == Family::Veyra) || (who == "Series" && m.series) ||
                     (who == "Enhanced" && m.enhancedCore))
                spans.push_back({m.type, first, last});
        // A word that added no span is an error, so a misspelt model doesn't quietly lose its row.
        if (spans.size() == before) Fail("no transmitter: " + word);
    }
    return spans;
}

TextTable ReadHeader(const std::string& line) {
    TextTable table;
    // The line must start with "[". A missing "]" is npos and so greater than arrow, which is at
    // most the line's length; the one comparison below catches that and a bracket behind the
    // arrow.
    const std::size_t bracket = line.find(']'), arrow = std::min(line.find("->"), line.size());
    if (bracket > arrow) Fail("no header of a table: " + line);
    table.name = line.substr(1, bracket - 1);
    if (arrow < line.size()) table.map = Trim(line.substr(arrow + 2));
    // LangID only sets the flag, since rows have no field for it; Write appends the column itself.
    // A default such as "=0" is still part of the column's name here, and ReadTables cuts it off.
    for (const std::string& column : Split(line.substr(bracket + 1, arrow - bracket - 1), '|'))
        if (column == "LangID")
            table.hasLanguage = true;
        else
            table.columns.push_back(column);
    return table;
}

void ReadRow(const std::string& line, const std::vector<std::string>& defaults, TextTable& table) {
    std::size_t at = std::min(line.rfind(" @"), line.size());
    if (at + 2 < line.size() && line[at + 2] == ' ') at = line.size();  // "inHg @ 0C"
    TextTable::Row row{Split(line.substr(0, at), '|'), {kEveryTransmitter}};
    if (at < line.size()) row.spans = ReadSpans(line.substr(at + 2));
    if (row.fields[0].ends_with('?')) {
        row.fields[0].pop_back();
        row.isAssumed = true;
    }
    if (row.fields.size() > table.columns.size()) Fail(table.name + " has no column for the last field of: " + line);
    // Only fields missing at the end get defaults; one left empty between bars stays empty. Here
    // defaults must be as long as the columns.
    for (std::size_t i = row.fields.size(); i < table.columns.size(); ++i) row.fields.push_back(defaults[i]);
    for (const std::string& first : Expand(row.fields[0])) {
        row.fields[0] = first;
        // Stored first, so that size() counts this row and "#" starts at 1. Only the stored copy
        // is changed: row keeps its "#", and the next number of a range gets a number of its own.
        table.rows.push_back(row);
        for (std::string& field : table.rows.back().fields)
            if (field == "#") field = std::to_string(table.rows.size());
    }
}

CDBVariant ToValue(const std::string& field) {
    if (IsNumber(field)) return LONG(std::stoi(field));
    return FromUtf8(field);
}
CString Join(const std::vector<std::string>& names) {
    CString list;
    for (const std::string& name : names) list += (list.empty() ? L"" : L", ") + FromUtf8(name);
    return list;
}
bool IsMap(const std::string& name) { return name.starts_with("tmap_") && name.ends_with("_to_Trans"); }
}  // namespace

std::vector<TextTable> ReadTables(const std::filesystem::path& file) {
    std::ifstream in(file);
    if (!in) Fail("can't read " + file.string());
    std::vector<TextTable> tables;
    std::vector<std::string> defaults;
    for (std::string line; std::getline(in, line);) {
        // Since "#" in the first place makes a comment, a row whose first field is "#" needs a
        // space before it.
        if (Trim(line).empty() || line[0] == '#') continue;
        if (line[0] != '[') {
            if (tables.empty()) Fail("a row without a table: " + line);
            ReadRow(line, defaults, tables.back());
            continue;
        }
        tables.push_back(ReadHeader(line));
        defaults.clear();
        // "IsFixed=0" becomes the column IsFixed with the default "0"; without "=" the default is
        // empty. Done before any row is read, as ReadRow takes the defaults by the column's
        // position.
        for (std::string& column : tables.back().columns) {
            const std::size_t equals = std::min(column.find('='), column.size());
            defaults.push_back(equals < column.size() ? column.substr(equals + 1) : "");
            column.resize(equals);
        }
    }
    return tables;
}

Translations ReadTranslations(const std::filesystem::path& folder, const std::filesystem::path& packs) {
    Translations translations;
    for (const LONG language : kLanguages) {
        std::map<std::string, std::string>& own = translations[language];
        std::ifstream in(folder / (std::to_string(language) + ".txt"));  // a language may do without
        // Lines without exactly one bar are passed over, and a later line replaces an earlier one
        // for the same text.
        for (std::string line; std::getline(in, line);)
            if (const auto texts = Split(line, '|'); line[0] != '#' && texts.size() == 2) own[texts[0]] = texts[1];
        // Read after the folder's file, so for an alarm the pack's text wins. The "=" belongs to
        // the key; without it the text 12 would also match the line of 120.
        std::ifstream pack(packs / ("corvane" + ToUtf8(GetLanguageAbbreviation(LCID(language))) + ".txt"));
        for (std::string line; std::getline(pack, line);)
            for (const AlarmFacts& a : AllAlarms())
                if (const std::string key = std::to_string(a.textId) + "="; line.starts_with(key))
                    own[ToUtf8(a.text)] = line.substr(key.size());
    }
    return translations;
}

void Write(Builder& db, const TextTable& table, const Translations& translations) {
    std::vector<std::string> columns = table.columns;
    const auto has = [&](const char* column) { return std::find(columns.begin(), columns.end(), column); };
    // Taken before more columns are appended. A table that names a map must have a column Code, as
    // this position is used for each row of the map.
    const std::size_t code = std::size_t(has("Code") - columns.begin());
    const bool isMap = IsMap(table.name);
    // The rows below append their values in this same order: the span first, the language last.
    if (isMap) columns.insert(columns.end(), {"Type", "RevisionMin", "RevisionMax"});
    if (table.hasLanguage) columns.push_back("LangID");
    // of each code the client asks whether the user may name it
    const CString more =
        isMap || !table.hasLanguage || has("IsConfigurable") != columns.end() ? L"" : L", IsConfigurable DEFAULT 0";
    const CString name = FromUtf8(table.name), map = FromUtf8(table.map), list = Join(columns);
    db.Run(L"CREATE TABLE " + name + L" (" + list + more + L")");
    if (isMap || table.hasLanguage) db.Index(name, isMap ? L"Type" : L"LangID, " + FromUtf8(columns[0]));
    if (!map.empty()) {
        db.Run(L"CREATE TABLE " + map + L" (Code, Type, RevisionMin, RevisionMax)");
        db.Index(map, L"Type");
    }

    // Only Name and the columns ending in Message are translated, and only when the whole field
    // matches; otherwise the English stays. The mark of an assumed number is added after the
    // lookup, because "Bidirectional (2)" wouldn't be found among the texts.
    const auto valuesIn = [&](const TextTable::Row& row, LONG language) {
        std::vector<CDBVariant> values;
        const auto texts = translations.find(language);
        for (std::size_t i = 0; i < row.fields.size(); ++i) {
            const std::string& field = row.fields[i];
            const bool isText = columns[i] == "Name" || columns[i].ends_with("Message");
            const bool found = isText && texts != translations.end() && texts->second.count(field);
            const std::string mark = row.isAssumed && columns[i] == "Name" ? " (" + row.fields[0] + ")" : "";
            values.push_back(ToValue((found ? texts->second.at(field) : field) + mark));
        }
        return values;
    };
    for (const TextTable::Row& row : table.rows)
        for (const Span& span : row.spans) {
            const CDBVariant applies[] = {span.type, span.first, span.last};
            if (!map.empty())
                db.Insert(map, L"Code, Type, RevisionMin, RevisionMax",
                          {ToValue(row.fields[code]), applies[0], applies[1], applies[2]});
            // The map gets a row for every span, but the table itself only with the first one. A
            // row for two models in a table with LangID thus makes two rows in the map and four in
            // the table, one for each language. The addresses are compared, so the loop has to go
            // by reference.
            if (!isMap && &span != &row.spans[0]) continue;
            for (const LONG language : kLanguages) {
                std::vector<CDBVariant> values = valuesIn(row, language);
                if (isMap) values.insert(values.end(), std::begin(applies), std::end(applies));
                if (table.hasLanguage) values.emplace_back(language);
                db.Insert(name, list, values);
                // Without LangID the rows of the languages couldn't be told apart, so only the
                // first is written, which is English.
                if (!table.hasLanguage) break;
            }
        }
}
