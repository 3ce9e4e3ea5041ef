// The servers' address spaces, from the catalogue.
#include "catalogue/registernumbers.h"
#include "tools/databases/builder.h"
#include "tools/databases/hartitems.h"
#include <algorithm>
#include <map>
#include <optional>
#include <vector>

namespace {
constexpr std::size_t kLongestName = 50;  // that the servers read

// The limit counts the UTF-8 bytes before conversion: 50 pass and 51 fail. A dot is refused
// because ItemName joins branch, command and field with dots, and a dot inside one of them would
// add a level to the path.
CString NodeName(std::string_view name) {
    if (name.size() > kLongestName || name.find('.') != name.npos) Fail("no name for a node: " + std::string(name));
    return FromUtf8(name);
}

/// "wbf30422_5" is bit 5 of its register.
std::optional<int> BitOf(std::string_view name) {
    const std::size_t underscore = name.find('_');
    if (!name.starts_with("wbf") || underscore == name.npos) return {};
    // Only the word up to the next underscore counts, and it must be all digits. "wbf30422_5"
    // leaves "5", whereas "wbf30001_TransmitterStatus1" leaves a word with letters and so is no
    // bit.
    const std::string_view rest = name.substr(underscore + 1), word = rest.substr(0, rest.find('_'));
    if (word.empty() || word.find_first_not_of("0123456789") != word.npos) return {};
    return std::stoi(std::string(word));
}

// Three tables linked by ParentID: a device, its commands, their items. The counters are the IDs
// of the rows written last, so a parent has to be inserted before its children, and devices can't
// be interleaved.
class Loopgate {
public:
    explicit Loopgate(Builder& db) : m_db(db) {}
    /// One branch for the transmitters that share it: each form of a command that one of them has.
    void AddDevice(std::string_view name, std::string_view set, const std::vector<ModelFacts>& transmitters) {
        // A braced list is evaluated from left to right, so the Sequence further on already sees
        // the raised number and equals the ID.
        m_db.Insert(L"Devices", L"ID, ParentID, Name, Sequence, TimeoutsToSuspend, SuspendPeriod",
                    {++m_device, 1, NodeName(name), m_device, 3, 10000});
        EachHartCommand(set, [&](std::span<const HartRow> forms) {
            // A fresh map for each command. Transmitters with the same row share one node, and
            // forms with different names get a node each.
            std::map<std::string_view, const HartRow*> added;
            for (const ModelFacts& transmitter : transmitters) {
                const HartRow* row = formOf(forms, transmitter);
                if (!row) continue;
                // Rows are compared by address. Two different rows of one name would need two
                // layouts under one node, so that fails. The type of the first transmitter that
                // has the row decides sizes and items.
                if (const auto [known, isNew] = added.emplace(row->name, row); isNew)
                    AddCommand(*row, transmitter.type);
                else if (known->second != row)
                    Fail("models of " + std::string(name) + " differ in " + std::string(row->name));
            }
        });
    }

private:
    void AddCommand(const HartRow& row, int type) {
        const std::vector<HartItem> items = ItemsOf(row, type);
        const bool sendsData = row.request != "byNoParms";
        const LONG fields =
            LONG(std::count_if(items.begin(), items.end(), [](const HartItem& i) { return i.kind != 0; }));
        // A write would be sent again and again if subscriptions read it; a reply always has at least its status.
        m_db.Insert(L"Commands",
                    L"ID, ParentID, Name, Sequence, Command, RequestFields, RequestBytes, Scan, ResponseBytes",
                    {++m_command, m_device, NodeName(row.name), m_command, row.number(), sendsData ? fields : 0,
                     sendsData ? sizeOf(row.request, type) : 0, row.isRead() ? 1 : 0,
                     std::max(1, sizeOf(row.repeatsRequest() ? row.request : row.response, type))});
        // Items of kind 0 are written too, though RequestFields doesn't count them. Their Sequence
        // runs on through all commands and doesn't start again at 1.
        for (const HartItem& i : items)
            m_db.Insert(L"DataItems", L"ParentID, Name, Sequence, FieldKind, ByteOffset, DataType, Length",
                        {m_command, NodeName(i.name), ++m_item, i.kind, i.offset, i.type, i.length});
    }
    Builder& m_db;
    // Each is raised before use: the first device written gets 2, the first command 3 and the
    // first item 1.
    LONG m_device = 1, m_command = 2, m_item = 0;  // the server's own come first
};
}  // namespace

void BuildLoopgate(Builder& db) {
    Loopgate loopgate(db);
    std::vector<ModelFacts> all;
    // Sorted by name, so the branches get their IDs in that order whatever the order of kModels:
    // Universal is 2, Common 3, and the first branch 4.
    std::map<std::string_view, std::vector<ModelFacts>> branches;
    for (const Model& m : kModels)
        for (const int revision : revisionsOfForms(m)) {
            if (m.modbusOnly) continue;
            all.push_back(factsOf(m.type, revision));
            branches[m.branch].push_back(all.back());
        }
    loopgate.AddDevice("Universal", "Universal", all);
    loopgate.AddDevice("Common", "Common", all);
    for (auto& [branch, transmitters] : branches)
        loopgate.AddDevice(branch, "Specific_GenericTransmitter", transmitters);
}

void BuildBusgate(Builder& db) {
    LONG sequence = 0;
    for (std::string_view name : AllRegisters()) {
        const RegisterFacts r = registerFacts(name);
        // A bit of a register is offered as a Bool of its own: "wbf30422_5" gets BitField 1,
        // BitOffset 5 and BitCount 1. Other registers keep their type and have 0 in all three.
        const std::optional<int> bit = BitOf(name);
        db.Insert(L"DataItems1",
                  L"ParentID, Name, Sequence, RegisterClass, RegisterNumber, DataTypeCode, StringLength, BitField, "
                  L"BitOffset, "
                  L"BitCount",
                  {1, NodeName(name), ++sequence, r.table, r.number, LONG(bit ? ModbusType::Bool : r.type), r.length,
                   bit ? 1 : 0, bit.value_or(0), bit ? 1 : 0});
    }
}
