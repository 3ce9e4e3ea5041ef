// The data logger's database, from the client's variables and units, logger.txt and the catalogue's alarms.
#include "catalogue/alarms.h"
#include "catalogue/hartcatalogue.h"
#include "catalogue/servers.h"
#include "catalogue/variables.h"
#include "tools/databases/tables.h"
#include <algorithm>
#include <set>

namespace {
using Row = TextTable::Row;
// Stands in the place of a units register or units field when a variable's unit is fixed; the unit
// is then in the table of this name.
constexpr char kPreset[] = "PresetUnits";

std::string RegisterId(std::string_view name) { return ToUtf8(kRegisterBranch) + std::string(name); }
std::string CommandPath(const std::string& name, std::string_view specificBranch = "Specific_GenericTransmitter") {
    // The name must match exactly, and an unknown one ends the program. A command of the set
    // "Common" gets "COM1.Common." before its name; for a set that starts with "Specific" the
    // caller's branch is used instead.
    const HartRow* row = std::ranges::find(kHartRows, name, &HartRow::name);
    if (row == std::end(kHartRows)) Fail("no command: " + name);
    return "COM1." + std::string(row->set().starts_with("Specific") ? specificBranch : row->set()) + "." + name;
}

struct FieldPath {
    explicit FieldPath(std::string text = "") {
        // Splits "command.value.units" at the points. Parts that are missing stay empty: "A.B"
        // gives the command A, the value B and no units.
        for (std::string* part : {&command, &value, &units}) {
            *part = text.substr(0, text.find('.'));
            text.erase(0, part->size() + 1);
        }
    }
    std::string SornId(const std::string& field) const {
        // The test for an empty field comes first because a default FieldPath has no command
        // either, and CommandPath would end the program on it.
        return field.empty() ? "" : CommandPath(command, modelOf(DeviceType::Sorn)->branch) + "." + field;
    }
    std::string command, value, units;
};

struct Logged {
    // `list` is the table that takes the name, and `reg` is a register without its branch, which
    // Add puts before it.
    std::string name, list, reg;
    std::vector<Span> spans;
    FieldPath hart, sorn = FieldPath();
    // Stays -1 where no code has to be written to the command to choose the value.
    int hartCode = -1;
    CDBVariant optionalVariable = {}, mask = {};
};

// Loads the client's tables into one map and derives the logger's rows from them. Variables,
// outputs and alarms are each turned into a Logged, and Add writes it to its list, to AllVars and,
// if it names a value field, to the table of its HART command. Tables named after units, commands
// and status fields are created when they are first needed; the others must exist before Build.
class LoggerBuilder {
public:
    LoggerBuilder(Builder& db, const std::filesystem::path& data, const Translations& translations)
        : m_db(db), m_translations(translations) {
        // Rows are kept by table name alone, so a name that occurs in two files would leave only
        // the rows read last.
        for (const char* file : {"transmitters.txt", "units.txt", "variables.txt", "logger.txt"})
            for (TextTable& table : ReadTables(data / file)) m_tables[table.name] = std::move(table.rows);
    }
    void Build() {
        for (const Row& quantity : m_tables.at("Quantity")) AddUnits(quantity);
        AddSlots();
        for (const Row& row : m_tables.at("Variables")) AddVariable(row);
        for (const Row& row : m_tables.at("Outputs")) AddOutput(row);
        for (const Model& m : kModels) {
            // A model with laterFrom 5 gets its alarms twice, for revisions 0 to 4 and from 5 on.
            // With laterFrom 1 or less there is one span from 0.
            if (m.laterFrom > 1) AddStatus(m, {m.type, 0, m.laterFrom - 1});
            AddStatus(m, {m.type, m.laterFrom > 1 ? m.laterFrom : 0, kEveryTransmitter.last});
        }
    }

private:
    const Row* Find(const char* table, const std::string& key) const {
        const std::vector<Row>& rows = m_tables.at(table);
        const auto row = std::ranges::find_if(rows, [&](const Row& r) { return r.fields[0] == key; });
        // The pointer leads into m_tables, which doesn't change after the constructor. Null means
        // that no row has the key as its first field.
        return row == rows.end() ? nullptr : &*row;
    }
    CString Translated(const std::string& text, LONG language) {
        const auto& texts = m_translations.at(language);
        // A text without a translation is used as it is.
        return FromUtf8(texts.contains(text) ? texts.at(text) : text);
    }
    void Create(const std::string& table, const CString& columns) {
        // Several callers ask for the same table, for example two models with the same status
        // byte, so an existing one is left alone.
        m_db.Run(L"CREATE TABLE IF NOT EXISTS " + FromUtf8(table) + L" (" + columns + L")");
    }
    /// A row for each language, with its texts in it, and for each span.
    void Insert(const std::string& table, const CString& columns, const std::string& name,
                const std::vector<CDBVariant>& rest, const std::vector<Span>& spans = {}) {
        // `columns` must start with the column for the name, followed by those for `rest` in the
        // same order; the language and the span are appended here.
        const CString all = columns + (spans.empty() ? L", LangID" : L", LangID, DeviceType, RevisionMin, RevisionMax");
        for (const LONG language : kLanguages) {
            std::vector<CDBVariant> values{Translated(name, language)};
            for (const CDBVariant& value : rest) {
                // Texts in `rest` are translated like the name, while numbers and empty values
                // pass unchanged.
                const auto* text = std::get_if<CString>(&value);
                values.push_back(text ? Translated(ToUtf8(*text), language) : value);
            }
            values.emplace_back(language);
            if (spans.empty()) m_db.Insert(FromUtf8(table), all, values);
            for (const Span& s : spans) {
                // Works on a copy, because the next span needs the values without this one's type
                // and revisions.
                std::vector<CDBVariant> whole = values;
                whole.insert(whole.end(), {s.type, s.first, s.last});
                m_db.Insert(FromUtf8(table), all, whole);
            }
        }
    }

    void AddUnits(const Row& quantity) {
        const std::string &source = quantity.fields[1], &special = quantity.fields[3];
        // A quantity that names no table of units has nothing to convert.
        if (source.empty()) return;
        const std::string table = source == "TemperatureUnit" ? "TempUnits" : source;
        const CString unitsId = FromUtf8(RegisterId(quantity.fields[2]));
        Create(table, L"Code INT, LangID INT, UnitsString TEXT");
        // The source rows have the code first and the text second, and only the text differs
        // between languages.
        for (const Row& unit : m_tables.at(source))
            Insert(table, L"UnitsString, Code", unit.fields[1], {std::stoi(unit.fields[0])});
        m_db.Insert(L"ModbusUnitsConversionTable", L"ModbusRegName, TableName", {unitsId, FromUtf8(table)});
        if (!special.empty())
            m_db.Insert(L"ModbusSpecialUnits", L"ModbusUnitsRegName, ModbusSpecialUnitsRegName",
                        {unitsId, FromUtf8(RegisterId(special))});
    }
    void AddPresetUnit(const std::string& name, const std::string& unit, Span span = kEveryTransmitter) {
        Insert(kPreset, L"Name, UnitsString", name, {FromUtf8(unit)}, {span});
    }
    void AddUnitsRegister(const std::string& name, const std::string& id) {
        Insert("ModbusUnitsRegs", L"Name, ModbusUnitsRegName", name, {FromUtf8(id)});
    }

    void CreateCommand(const std::string& name) { Create(name, L"Name TEXT, Parameters TEXT, Units TEXT, Type TEXT"); }
    void AddSlots() {
        std::map<std::string, LONG> counts;
        for (const Row& slot : m_tables.at("Slots")) {
            CreateCommand(slot.fields[0]);
            // Counts the slots of a command while their rows are written; the totals go to
            // HartCommands afterwards.
            ++counts[slot.fields[0]];
            // The three roles take fields 1, 2 and 3 of the row in this order; field 0 is the
            // command and the name of the table.
            for (std::size_t field = 1; const CString role : {L"write", L"value", L"units"})
                m_db.Insert(FromUtf8(slot.fields[0]), L"Parameters, Type", {FromUtf8(slot.fields[field++]), role});
        }
        for (const auto& [command, count] : counts)
            m_db.Insert(L"HartCommands", L"Command, VarCount", {FromUtf8(CommandPath(command) + "."), count});
    }

    void Add(const Logged& v) {
        Insert(v.list, L"Name", v.name, {}, v.spans);
        Insert("AllVars",
               L"Name, HartCommandPath, HartCommandPathSorn, HartUnitsParamPathSorn, HartWriteValue, ModbusRegName, "
               L"OptionalVariable, Mask",
               v.name,
               {FromUtf8(CommandPath(v.hart.command)), FromUtf8(v.sorn.SornId(v.sorn.value)),
                FromUtf8(v.sorn.SornId(v.sorn.units)), v.hartCode, FromUtf8(RegisterId(v.reg)), v.optionalVariable,
                v.mask},
               v.spans);
        // Alarms and variables that are read by code have a command without a value field, and the
        // command's table needs no row for them.
        if (v.hart.value.empty()) return;
        CreateCommand(v.hart.command);
        // The command's table has no language column. The set keeps a name that is the same in
        // several languages from being inserted more than once.
        std::set<CString> names;
        for (const LONG language : kLanguages) names.insert(Translated(v.name, language));
        for (const CString& name : names)
            m_db.Insert(FromUtf8(v.hart.command), L"Name, Parameters, Units",
                        {name, FromUtf8(v.hart.value), FromUtf8(v.hart.units.empty() ? kPreset : v.hart.units)});
    }
    void AddVariable(const Row& row) {
        const std::string &code = row.fields[0], &field = row.fields[3];
        const Row* variable = Find("Variable", code);
        if (!variable) Fail("no variable to log: " + code);
        // Optional: without such a row the Sorn path is made from the same field as the general
        // one.
        const Row* sorn = Find("Sorn", code);
        const std::string& name = variable->fields[1];
        // The row's own register and spans win over those of the variable, but a first span for
        // every transmitter means that the variable's spans are taken. Without a field, the
        // variable is read through C033_ReadTransmitterVars and its code goes to hartCode; with a
        // field, the code isn't needed and hartCode is -1.
        Add({.name = name,
             .list = row.fields[1],
             .reg = row.fields[2].empty() ? variable->fields[3] : row.fields[2],
             .spans = row.spans[0].type == kEveryTransmitter.type ? variable->spans : row.spans,
             .hart = FieldPath(field.empty() ? "C033_ReadTransmitterVars" : field),
             .sorn = FieldPath(sorn ? sorn->fields[1] : field),
             .hartCode = field.empty() ? std::stoi(code) : -1,
             .optionalVariable = variable->fields[5] == "0" ? CDBVariant() : CDBVariant(std::stoi(code))});

        // The variable's quantity must have a row in "Quantity", as the result of Find is used
        // directly. An empty units register leads to the preset units.
        const std::string& units = Find("Quantity", variable->fields[2])->fields[2];
        AddUnitsRegister(name, units.empty() ? kPreset : RegisterId(units));
        // The unit of the drive gain depends on the transmitter type, which is the first field of
        // a PickOffUnit row. Other variables get a preset unit only if the table of fixed units
        // lists them.
        if (std::stoi(code) == Variable::DriveGain)
            for (const Row& unit : m_tables.at("PickOffUnit"))
                AddPresetUnit(name, unit.fields[1], {std::stoi(unit.fields[0]), 0, kEveryTransmitter.last});
        else if (const Row* fixed = Find("tmap_ProcVar_FixedUnits_to_Trans", code))
            AddPresetUnit(name, fixed->fields[1]);
    }
    void AddOutput(const Row& row) {
        const FieldPath field(row.fields[3]);
        // The same field serves both paths, since SornId puts it under the Sorn branch by itself.
        Add({row.fields[0], "OutputVars", row.fields[2], row.spans, field, field, std::stoi(row.fields[4])});
        AddUnitsRegister(row.fields[0], kPreset);
        AddPresetUnit(row.fields[0], row.fields[1]);
    }

    /// The last one first: of two that share a bit, it is the one that this model means.
    static std::vector<AlarmFacts> AlarmsOf(const Model& m, int revision) {
        std::vector<AlarmFacts> alarms;
        // The limits are tested in ascending order, so each line covers only the alarms above the
        // limit before it. Past SornFrequencyFixed, alarms belong to Wend alone.
        for (const AlarmFacts& a : AllAlarms())
            if (a.alarm <= Alarm::DiscreteInput2       ? m.line != Family::Ostra
                : a.alarm <= Alarm::Event1             ? m.line == Family::Ostra
                : a.alarm <= Alarm::SornFrequencyFixed ? m.type == DeviceType::Sorn
                                                       : m.type == DeviceType::Wend)
                alarms.insert(alarms.begin(), FactsOf(a.alarm, m, revision));
        // AddStatus keeps the first text that it meets for a bit, which is why the order is
        // reversed here.
        return alarms;
    }
    /// The item of a HART command that has the alarm's bit, and its mask. Command 215 only for what 48 lacks.
    static std::pair<std::string, unsigned> HartBit(const AlarmFacts& a, const Model& m, int revision) {
        if (a.byte.mask) {
            // The number has two digits: 3 gives ".byStatus03".
            const std::string field = ToUtf8(Format(L".byStatus%02d", a.byte.number));
            return {CommandPath("C048_ReadAddlTransmitterStatus") + field, a.byte.mask};
        }
        // An empty pair has the mask 0, and AddStatus takes that as no HART bit.
        if (!a.word.mask || !isLater(m, revision)) return {};
        const HartRow* command = formOf(HartSet::C215_ReadAddlDiagnostic, factsOf(m.type, revision));
        return {CommandPath(std::string(command->name)) + ".wStatusWord" + std::to_string(a.word.number), a.word.mask};
    }
    void AddStatus(const Model& m, Span span) {
        using Bits = std::map<std::pair<std::string, unsigned>, std::string>;
        // The key is a register or an item path together with the mask, the value is the alarm's
        // text.
        Bits hart, modbus;
        // The alarms at the first revision stand for the whole span, so a span must not reach
        // across laterFrom.
        for (const AlarmFacts& a : AlarmsOf(m, span.first)) {
            if (const auto bit = HartBit(a, m, span.first); bit.second) hart.try_emplace(bit, ToUtf8(a.text));
            // Word 2 gives the register "wbf302". An alarm without a word but with an input uses
            // the input's own register and the mask 1.
            if (a.word.mask)
                modbus.try_emplace({"wbf30" + std::to_string(a.word.number), a.word.mask}, ToUtf8(a.text));
            else if (a.input)
                modbus.try_emplace({std::string(a.input->name), 1}, ToUtf8(a.text));
        }
        for (const auto& [bit, name] : modbus)
            Add({.name = name,
                 .list = "StatusVars",
                 .reg = bit.first,
                 .spans = {span},
                 .hart = FieldPath("C048_ReadAddlTransmitterStatus"),
                 .mask = LONG(bit.second)});
        std::set<std::string> paths;
        for (const auto& [bit, name] : hart) {
            // The table is named after the last part of the path: "byStatus03" for a path that
            // ends in ".byStatus03".
            const std::string field = bit.first.substr(bit.first.rfind('.') + 1);
            Create(field, L"HartBitValue INT, Name TEXT, LangID INT, DeviceType INT, RevisionMin INT, RevisionMax INT");
            Insert(field, L"Name, HartBitValue", name, {LONG(bit.second)}, {span});
            // Several bits share a path, but the path is listed once for each call, that is, once
            // for each span of a model.
            if (paths.insert(bit.first).second)
                m_db.Insert(L"HartStatusParams", L"ParamPath, DeviceType, RevisionMin, RevisionMax",
                            {FromUtf8(bit.first), span.type, span.first, span.last});
        }
    }

    Builder& m_db;
    const Translations& m_translations;
    std::map<std::string, std::vector<Row>> m_tables;
};
}  // namespace

void BuildDataLogger(Builder& db, const std::filesystem::path& data, const Translations& translations) {
    LoggerBuilder(db, data / "client", translations).Build();
}
