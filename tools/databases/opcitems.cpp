#include "catalogue/hartvariants.h"
#include "catalogue/servers.h"
#include "tools/databases/client.h"
#include "tools/databases/hartitems.h"
#include <algorithm>
#include <map>
#include <optional>
#include <set>

namespace {
/// Names as the client writes them before it knows the model.
std::string ItemId(std::string_view command, std::string_view field) {
    return "COM1.Specific_GenericTransmitter." + std::string(command) + "." + std::string(field);
}

/// Nothing when the model has no such command, empty when the command lacks the field.
std::optional<std::string> FieldOf(const std::string& command, const std::string& field, const ModelFacts& model) {
    std::optional<std::string> found;
    EachHartSet("Specific_GenericTransmitter", [&](std::span<const HartRow> set) {
        const HartRow* row = set[0].name == command ? FormFor(set, model) : nullptr;
        if (!row) return;
        found = "";
        for (const HartItem& item : ItemsOf(*row, model.type))
            if (item.name == field) found = ItemId(command, field);
    });
    return found;
}

/// The field that a command marks with the code.
std::string MarkedField(int code, const ModelFacts& model) {
    std::string found;
    EachHartSet("Specific_GenericTransmitter", [&](std::span<const HartRow> set) {
        if (const HartRow* row = FormFor(set, model))
            for (std::string_view list : {row->request, row->response})
                eachField(list, model.type, [&](const HartField& f) {
                    if ((f.mark == '#' || f.mark == '!') && f.number == code) found = ItemId(row->name, f.stem);
                });
    });
    return found;
}

std::string Resolve(const TextTable::Row& row, const ModelFacts& model, int revision) {
    const std::string& item = row.fields[1];
    if (item.empty()) return MarkedField(std::stoi(row.fields[0]), model);
    const std::size_t point = item.find('.');
    std::string command = item.substr(0, point), field = item.substr(point + 1);
    if (!command.ends_with('*')) return FieldOf(command, field, model).value_or("");
    command.pop_back();
    for (const std::string& variant : variantSuffixes(model, revision))
        if (const auto found = FieldOf(command + variant, field, model)) return *found;
    return {};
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
        if (codes.insert(code).second) db.Insert(L"OpcItemId", L"Code, Modbus_ItemName", {code, FromUtf8(modbus)});
    }
    for (const Model& m : kModels) {
        std::set<int> bounds = {0, kRevision3, kRevision4, kEveryTransmitter.last + 1};
        if (m.laterFrom > 1) bounds.insert(m.laterFrom);
        for (auto bound = bounds.begin(); std::next(bound) != bounds.end(); ++bound) {
            std::map<int, std::string> items;
            for (const TextTable::Row& row : table.rows) {
                const bool applies = std::any_of(row.spans.begin(), row.spans.end(), [&](const Span& s) {
                    return (s.type == m.type || s.type == kEveryTransmitter.type) && s.first <= *bound &&
                           *bound <= s.last;
                });
                std::string& item = items[std::stoi(row.fields[0])];
                if (item.empty() && applies && !m.modbusOnly)
                    item = Resolve(row, factsOf(m.type, std::max(1, *bound)), *bound);  // no revision is 0
            }
            for (const auto& [code, item] : items)
                db.Insert(L"tmap_OpcItemId_to_Trans", L"Code, Type, RevisionMin, RevisionMax, Hart_ItemName",
                          {code, m.type, *bound, *std::next(bound) - 1, FromUtf8(item)});
        }
    }
}
