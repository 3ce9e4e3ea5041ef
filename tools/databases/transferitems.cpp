// What a configuration file holds for each transmitter, and the HART fields that carry it. client.sql gives them their
// numbers.
#include "catalogue/transfer/translator.h"
#include "tools/databases/client.h"
#include <algorithm>
#include <set>

namespace {
using Registers = std::map<std::string_view, const std::vector<Span>*>;
using ByRegister = std::map<std::string_view, Translation>;

/// The revisions from which something may be different.
std::set<int> BoundsOf(const Model& m, const Registers& registers) {
    // Each bound starts a range that ends just before the next bound. A span of 30 to 49 adds 30
    // and 50. The closing bound, 10000, is also what a span open at its end adds, and the set
    // keeps it once.
    std::set<int> bounds = revisionsOfForms(m);
    bounds.insert(kEveryTransmitter.last + 1);
    for (const auto& [name, spans] : registers)
        for (const Span& span : *spans)
            if (span.IsFor(m)) bounds.insert({span.first, span.last + 1});
    return bounds;
}

/// A register travels over HART if the transmitter has its command, and the registers that its request needs do too.
ByRegister TranslationsFor(ModelAt at, const Registers& registers) {
    ByRegister all;
    const auto covers = [&](const Span& s) { return s.Covers(at.model, at.revision); };
    for (const auto& [name, spans] : registers)
        if (std::ranges::any_of(*spans, covers))
            if (auto translation = FindTranslation(name, at)) all.emplace(name, std::move(*translation));
    const auto isMissing = [&](const RequestField* f) { return f->NeedsRegister() && !all.contains(f->from); };
    // Repeated until a pass removes nothing, since a register that goes may be one that another's
    // request needs. If A needs B and B needs a missing C, B goes first and then A.
    while (std::erase_if(all, [&](auto& entry) { return std::ranges::any_of(entry.second.fields, isMissing); })) {
    }
    return all;
}

// Has to spell the path as BuildLoopgate names its nodes: there the devices of the specific
// commands bear the branch's name and not that of the set.
CString ItemName(const HartRow& row, std::string_view field, const Model& m) {
    const std::string_view branch = row.set().starts_with("Specific") ? m.branch : row.set();
    return FromUtf8(branch) + L"." + FromUtf8(row.name) + L"." + FromUtf8(field);
}
}  // namespace

void WriteTransferItems(Builder& db, const TextTable& table) {
    db.Run(L"CREATE TABLE TransferRegisters (Name, DownloadOrder, Type, RevisionMin, RevisionMax)");
    db.Run(L"CREATE TABLE TransferFields (Name, Type, RevisionMin, RevisionMax, ReadName, WriteName)");
    // Holds views of the names and pointers to the spans, both inside table, so table must stay
    // unchanged while this is in use.
    Registers registers;
    LONG order = 1000;  // of equal width: the client sorts them as text
    for (const TextTable::Row& row : table.rows)
        for (std::string_view names = row.fields[0]; !names.empty();) {
            const std::string_view name = takeWord(names);
            // The binary search needs kRegisters in sorted order.
            if (!std::ranges::binary_search(kRegisters, name) || !registers.emplace(name, &row.spans).second)
                Fail("no register, or listed twice: " + std::string(name));
            // The first register gets 1001, and the width stays equal up to 9999.
            ++order;
            for (const Span& s : row.spans)
                db.Insert(L"TransferRegisters", L"Name, DownloadOrder, Type, RevisionMin, RevisionMax",
                          {FromUtf8(name), order, s.type, s.first, s.last});
        }
    for (const Model& m : kModels) {
        if (m.modbusOnly) continue;
        const std::set<int> bounds = BoundsOf(m, registers);
        // Nothing changes between two neighbouring bounds, so the revision at the lower one speaks
        // for the whole range: bounds 30 and 50 give the row 30 to 49. The last bound only closes
        // a range. BoundsOf always supplies it, so the set is never empty and std::next is valid.
        for (auto bound = bounds.begin(); std::next(bound) != bounds.end(); ++bound)
            for (const auto& [name, t] : TranslationsFor({m, *bound}, registers))
                db.Insert(L"TransferFields", L"Name, Type, RevisionMin, RevisionMax, ReadName, WriteName",
                          {FromUtf8(name), m.type, *bound, *std::next(bound) - 1,
                           ItemName(*t.read, t.own[0]->readAs, m), ItemName(*t.write, t.own[0]->name, m)});
    }
}
