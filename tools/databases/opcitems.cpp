/*
 * Finds the HART item behind each code for each model and range of revisions. Resolve takes a row
 * of the table either to FieldOf, which looks for a named field, or to MarkedField, which looks
 * for a field marked with the code. WriteOpcItems first writes the codes with their register
 * names, then the items for each range in which a model's command forms stay the same.
 */
#include "catalogue/servers.h"
#include "tools/databases/client.h"
#include "tools/databases/hartitems.h"
#include <algorithm>
#include <map>
#include <set>

namespace {
/// Names as the client writes them before it knows the model.
std::string ItemId(std::string_view command, std::string_view field) {
    return "COM1.Specific_GenericTransmitter." + std::string(command) + "." + std::string(field);
}

/// Empty when the model's form of the command lacks the field.
std::string FieldOf(std::string_view command, std::string_view field, const ModelFacts& model) {
    std::string found;
    EachHartCommand("Specific_GenericTransmitter", [&](std::span<const HartRow> forms) {
        // A command is known by the name of its last form, while the item gets the name of the
        // form that suits the model; the two can differ.
        const HartRow* row = forms.back().name == command ? formOf(forms, model) : nullptr;
        if (!row) return;
        for (const HartItem& item : ItemsOf(*row, model.type))
            if (item.name == field) found = ItemId(row->name, field);
    });
    return found;
}

/// The field that a command marks with the code.
std::string MarkedField(int code, const ModelFacts& model) {
    std::string found;
    EachHartCommand("Specific_GenericTransmitter", [&](std::span<const HartRow> forms) {
        // Request and reply are both searched, and of several matches the last one stays.
        if (const HartRow* row = formOf(forms, model))
            for (std::string_view list : {row->request, row->response})
                eachField(list, model.type, [&](const HartField& f) {
                    if ((f.mark == '#' || f.mark == '!') && f.number == code) found = ItemId(row->name, f.stem);
                });
    });
    return found;
}

std::string Resolve(const TextTable::Row& row, const ModelFacts& model) {
    const std::string_view item = row.fields[1];
    // A row without an item is looked up by its code. Otherwise "command.field" is split at its
    // first point.
    if (item.empty()) return MarkedField(std::stoi(row.fields[0]), model);
    const std::size_t point = item.find('.');
    return FieldOf(item.substr(0, point), item.substr(point + 1), model);
}
}  // namespace

void WriteOpcItems(Builder& db, const TextTable& table) {
    db.Run(L"CREATE TABLE OpcItemId (Code, Modbus_ItemName)");
    db.Run(L"CREATE TABLE tmap_OpcItemId_to_Trans (Code, Type, RevisionMin, RevisionMax, Hart_ItemName)");
    db.Index(L"tmap_OpcItemId_to_Trans", L"Type");
    std::set<int> codes;
    for (const TextTable::Row& row : table.rows) {
        const int code = std::stoi(row.fields[0]);
        const std::string modbus = row.fields[2].empty() ? "" : ToUtf8(kRegisterBranch) + row.fields[2];
        // A code may have several rows, for different spans. The register name is taken from the
        // first of them.
        if (codes.insert(code).second) db.Insert(L"OpcItemId", L"Code, Modbus_ItemName", {code, FromUtf8(modbus)});
    }
    for (const Model& m : kModels) {
        std::set<int> bounds = revisionsOfForms(m);
        // Closes the last range: revisions 1 and 5 give the ranges 1 to 4 and 5 to
        // kEveryTransmitter.last, each ending one before the next bound.
        bounds.insert(kEveryTransmitter.last + 1);
        for (auto bound = bounds.begin(); std::next(bound) != bounds.end(); ++bound) {
            std::map<int, std::string> items;
            for (const TextTable::Row& row : table.rows) {
                const bool applies = std::any_of(row.spans.begin(), row.spans.end(), [&](const Span& s) {
                    return (s.type == m.type || s.type == kEveryTransmitter.type) && s.first <= *bound &&
                           *bound <= s.last;
                });
                // The entry is made even if the row doesn't apply, so a code without an item still
                // gets its row, with an empty name. The first row that yields an item wins, and
                // models with Modbus only keep empty names.
                std::string& item = items[std::stoi(row.fields[0])];
                if (item.empty() && applies && !m.modbusOnly) item = Resolve(row, factsOf(m.type, *bound));
            }
            for (const auto& [code, item] : items)
                db.Insert(L"tmap_OpcItemId_to_Trans", L"Code, Type, RevisionMin, RevisionMax, Hart_ItemName",
                          {code, m.type, *bound, *std::next(bound) - 1, FromUtf8(item)});
        }
    }
}
