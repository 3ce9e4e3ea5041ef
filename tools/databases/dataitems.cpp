/*
 * Gives HART fields and registers their IDs in DataItems and records the transmitter types and
 * revisions for which each holds. HartItems collects the fields in a map from name to spans, and
 * WriteDataItems writes them first, with IDs from 1. The registers follow from kFirstRegister on.
 * Their spans come from the exceptions, or cover every transmitter if there is no exception, and
 * CheckOneMeaning compares them with earlier registers before they are written.
 */
#include "catalogue/registernumbers.h"
#include "tools/databases/client.h"
#include "tools/databases/hartitems.h"
#include <algorithm>
#include <map>

namespace {
constexpr LONG kFirstRegister = 14293;  // below it the transfer of configurations knows HART items
constexpr LONG kAlsoWithFrequencyInputOnly = 0x80;
const std::wstring_view kMap = L"tmap_DataItems_to_Trans", kMapColumns = L"ID, Type, RevisionMin, RevisionMax";

bool IsSecret(std::string_view name) {
    // "Enable" wins over the other tests: a name such as "EnablePassword" isn't secret, "UserPwd1"
    // is.
    return name.find("Enable") == name.npos && (name.ends_with("Password") || name.find("Pwd") != name.npos);
}

void Add(std::map<std::string, std::vector<Span>>& items, const std::string& name, Span span) {
    std::vector<Span>& spans = items[name];
    // Revisions 1 to 4 followed by 5 to 9 of the same type become one span, 1 to 9. Only the last
    // span is looked at, so the revisions of a type must come in ascending order.
    if (!spans.empty() && spans.back().type == span.type && spans.back().last + 1 == span.first)
        spans.back().last = span.last;
    else
        spans.push_back(span);
}

std::map<std::string, std::vector<Span>> HartItems() {
    std::map<std::string, std::vector<Span>> items;
    for (const std::string branch : {"Universal", "Common"})
        EachHartCommand(branch, [&](std::span<const HartRow> forms) {
            // No form is chosen by model here: the items of all forms count for every transmitter.
            for (const HartRow& row : forms)
                for (const HartItem& item : ItemsOf(row, 0))
                    Add(items, branch + "." + std::string(row.name) + "." + item.name, kEveryTransmitter);
        });
    for (const Model& m : kModels) {
        if (m.modbusOnly) continue;
        const std::set<int> revisions = revisionsOfForms(m);
        for (auto first = revisions.begin(); first != revisions.end(); ++first) {
            const auto next = std::next(first);
            // A form holds until the revision before the next one: with revisions 1 and 5 the
            // spans are 1 to 4 and 5 to the end.
            const Span span{m.type, *first, next == revisions.end() ? kEveryTransmitter.last : *next - 1};
            EachHartCommand("Specific_GenericTransmitter", [&](std::span<const HartRow> forms) {
                // The forms are looked up at the first revision of the span, and a command without
                // a form for this model adds nothing.
                const HartRow* row = formOf(forms, factsOf(m.type, *first));
                if (!row) return;
                for (const HartItem& item : ItemsOf(*row, m.type))
                    Add(items, std::string(m.branch) + "." + std::string(row->name) + "." + item.name, span);
            });
        }
    }
    return items;
}

/// These coils mean different things on different models: a write under the wrong name would switch the other thing.
void CheckOneMeaning(std::string_view name, const std::vector<Span>& spans, std::multimap<int, Span>& taken) {
    const RegisterFacts f = registerFacts(name);
    if (f.table != 0 || (f.number != 84 && f.number != 85)) return;
    for (const auto& [coil, other] : taken)
        for (const Span& s : spans) {
            const bool sharesType =
                s.type == other.type || s.type == kEveryTransmitter.type || other.type == kEveryTransmitter.type;
            // Two ranges overlap if each starts no later than the other ends: 1 to 4 and 4 to 9
            // do, 1 to 3 and 4 to 9 don't.
            if (coil == f.number && sharesType && s.first <= other.last && other.first <= s.last)
                Fail("a second meaning of one coil for one transmitter: " + std::string(name));
        }
    // Entered after the check, so that the spans of one name aren't compared with each other.
    for (const Span& s : spans) taken.emplace(f.number, s);
}
}  // namespace

void WriteDataItems(Builder& db, const TextTable& exceptions) {
    db.Run(
        L"CREATE TABLE DataItems (ID INTEGER PRIMARY KEY, Name, StartingAddress, LocationType, bIsModbus, "
        L"bDoubleWordItem, bIsSensitive, MandatoryFeatureBits, bUSPOnly DEFAULT 0, UnitConversionTable DEFAULT '', "
        L"DownloadOrder, bDownload DEFAULT 'No')");
    db.Run(L"CREATE TABLE " + CString(kMap) + L" (" + CString(kMapColumns) + L")");
    db.Index(CString(kMap), L"Type");
    const std::wstring_view columns =
        L"ID, Name, StartingAddress, LocationType, bIsModbus, bDoubleWordItem, bIsSensitive, MandatoryFeatureBits, "
        L"UnitConversionTable";
    LONG id = 0;
    // The map is sorted by name, so the IDs follow the alphabet and a new field moves the IDs of
    // those behind it.
    for (const auto& [name, spans] : HartItems()) {
        db.Insert(L"DataItems", columns,
                  {++id, FromUtf8(name), {}, {}, 0, 0, IsSecret(name) ? 1 : 0, kAlsoWithFrequencyInputOnly, CString()});
        for (const Span& s : spans) db.Insert(kMap, kMapColumns, {id, s.type, s.first, s.last});
    }
    // The last HART item may have the ID 14292 at most, as the registers start at 14293.
    if (id >= kFirstRegister) Fail("too many HART items for the numbers that are left to them");
    // The loop increments before it inserts, so the first register gets exactly kFirstRegister.
    id = kFirstRegister - 1;
    std::multimap<int, Span> coils;
    for (std::string_view name : AllRegisters()) {
        const RegisterFacts f = registerFacts(name);
        // An exception is found by its first field. Its second field becomes the
        // UnitConversionTable, and its spans replace the one for every transmitter.
        const auto row = std::find_if(exceptions.rows.begin(), exceptions.rows.end(),
                                      [&](const TextTable::Row& r) { return r.fields[0] == name; });
        const bool plain = row == exceptions.rows.end();
        db.Insert(L"DataItems", columns,
                  {++id, FromUtf8(name), f.number, f.table, 1, 0, IsSecret(name) ? 1 : 0, kAlsoWithFrequencyInputOnly,
                   plain ? CString() : FromUtf8(row->fields[1])});
        const std::vector<Span> spans = plain ? std::vector{kEveryTransmitter} : row->spans;
        CheckOneMeaning(name, spans, coils);
        for (const Span& s : spans) db.Insert(kMap, kMapColumns, {id, s.type, s.first, s.last});
    }
    // A misspelt name in the exceptions would otherwise have no effect and go unnoticed. The
    // binary search needs kRegisters in ascending order.
    for (const TextTable::Row& row : exceptions.rows)
        if (!std::binary_search(std::begin(kRegisters), std::end(kRegisters), row.fields[0]) &&
            !FindOpenRegister(row.fields[0]))
            Fail("no register: " + row.fields[0]);
}
