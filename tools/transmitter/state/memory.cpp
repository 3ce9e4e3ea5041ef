/*
 * Keeps values as bytes in cells and sends reads and writes by name through `Locate`, which
 * follows links, completes short register names and fills in missing indexes. A view found at that
 * place answers instead of the cell, either converting another value or computing a live one.
 * Requests enter through `Write`, which asks the hooks first, while `Store` and `Set` bypass them.
 * `Restore` and `Scramble` work on the cells themselves, by role, and run neither hooks nor views.
 */
#include "tools/transmitter/state/memory.h"
#include <charconv>
#include <cstdio>
#include <cstdlib>

namespace simulated {
namespace {
// The detour over int64 is needed because converting a negative double straight to an unsigned
// type is undefined; this way -1 becomes 0xFFFFFFFF.
Bytes Encode(Form form, double value) {
    return form == Form::Float ? BytesOfFloat(value) : BytesOf(std::uint32_t(std::int64_t(value)), 4);
}
double Decode(Form form, ByteView bytes) { return form == Form::Float ? FloatOf(bytes) : WholeOf(bytes); }
// Brings a value to the register's width, two bytes per word; a HART field has no entry and keeps
// the width it was given. Any nonzero bit value becomes 1, as 0xFF00 does. A float passes as its
// bit pattern, not as a number.
Bytes Fit(const RegisterEntry* entry, ByteView bytes) {
    if (!entry) return {bytes.begin(), bytes.end()};
    const std::size_t size = std::size_t(2 * entry->words());
    if (FormOf(entry->name) == Form::Text) return BytesOfText(std::string(bytes.begin(), bytes.end()), size);
    return BytesOf(entry->isBit() ? WholeOf(bytes) != 0 : WholeOf(bytes), size);
}
// Counts significant digits, not decimals: with 3, 1.23456 becomes 1.23 and 1234.5 becomes
// 1.23e+03, which is 1230.
Bytes Rounded(ByteView bytes, int digits) {
    char text[32];
    std::snprintf(text, sizeof text, "%.*g", digits, FloatOf(bytes));
    return BytesOfFloat(std::atof(text));
}
// Without the cast to float, the shortest text would be that of the double, 0.10000000149011612
// instead of 0.1. Text ends at its first zero byte.
std::string Shown(Form form, ByteView bytes) {
    if (form == Form::Whole) return std::to_string(WholeOf(bytes));
    if (form == Form::Text) return TextOf(Bytes(bytes.begin(), std::ranges::find(bytes, 0)));
    char text[32];
    return {text, std::to_chars(text, std::end(text), float(FloatOf(bytes))).ptr};
}
int DigitsOf(std::string_view indexes) {  // "[1,2]" gives 12
    int number = 0;
    // The remainder keeps the last five digits, so a long index text can't overflow the int.
    for (const char c : indexes)
        if (c >= '0' && c <= '9') number = (number * 10 + (c - '0')) % 100000;
    return number;
}
}  // namespace

Memory::Memory(int type) : m_type(type), m_registers(type) {
    for (const auto& [name, entry] : m_registers.all()) List(entry);
}
// Makes a cell for each combination of indexes: two banks of 0 to 5 give 36, from "[0,0]" to
// "[5,5]". The closing bracket is added last, since each further index extends the suffix.
void Memory::List(const RegisterEntry& entry) {
    std::vector<std::string> suffixes{""};
    for (const BankIndex& index : entry.indexes) {
        std::vector<std::string> longer;
        for (const std::string& s : suffixes)
            for (int i = index.first; i <= index.last; ++i)
                longer.push_back(s + (s.empty() ? "[" : ",") + std::to_string(i));
        suffixes = std::move(longer);
    }
    const Values values(entry.name, m_type);
    // Tables 0 and 4, coils and holding registers, are the writable ones; the others get
    // `Role::Other` and so stay out of snapshots and restores.
    const bool index = IsIndexRegister(AddressOf(entry.facts)), writable = entry.facts.table % 4 == 0;
    for (const std::string& s : suffixes) {
        const Bytes start = Fit(&entry, index ? Bytes{} : values.Start(DigitsOf(s)));
        // An existing cell is left alone, so defining a known register again doesn't reset its
        // value.
        m_cells.try_emplace(entry.name + s + (s.empty() ? "" : "]"), Cell{start, start,
                                                                          index      ? Role::Index
                                                                          : writable ? values.role()
                                                                                     : Role::Other,
                                                                          true});
    }
}

// Needs the register's full name, because `ChosenBy` looks it up by the name of the entry.
void Memory::ShowThrough(std::string_view indexRegister, std::function<int(int selected)> shown) {
    m_shown[std::string(indexRegister)] = std::move(shown);
}
int Memory::ChosenBy(const BankIndex& index) const {
    const std::string_view name = m_registers.At(index.address).entry->name;
    const auto shown = m_shown.find(name);
    return shown == m_shown.end() ? Whole(name) : shown->second(Whole(name));
}
// Turns a name into the key of its cell and the family under which views and hooks are found.
// "byCutoffTypeCode=1 sfpLowFlowCutoff" gets `which` 1 and the family "byCutoffTypeCode=*
// sfpLowFlowCutoff". Links are followed recursively, so they must not form a circle.
Memory::Place Memory::Locate(std::string_view name) const {
    Place p{std::string(name), std::string(name)};
    if (const std::size_t equals = name.find('='); equals != name.npos) {
        p.which = std::atoi(p.key.c_str() + equals + 1);
        p.family = p.key.substr(0, equals + 1) + "*" + p.key.substr(name.find(' '));
    }
    // The exact code goes before "=*", so one code can lead elsewhere than the rest. A link by
    // family appends the code as an index: code 1 leads to "[1]".
    if (const auto link = m_links.find(p.key); link != m_links.end()) return Locate(link->second);
    if (const auto link = m_links.find(p.family); link != m_links.end())
        return Locate(link->second + "[" + std::to_string(p.which) + "]");

    const std::size_t bracket = name.find('[');
    p.entry = m_registers.Find(name.substr(0, bracket));
    if (!p.entry) return p;
    p.key = p.family = p.entry->name;
    if (p.entry->indexes.empty()) return p;
    if (bracket != name.npos) {
        p.key += name.substr(bracket);
    } else {
        // Reading an index register comes back here, but those have no indexes of their own, which
        // ends the recursion.
        for (const BankIndex& index : p.entry->indexes)
            p.key += (p.key == p.family ? "[" : ",") + std::to_string(ChosenBy(index));
        p.key += "]";
    }
    // Stops at the comma: of "[2,3]", `which` is 2.
    p.which = std::atoi(p.key.c_str() + p.family.size() + 1);
    return p;
}
const Memory::View* Memory::ViewOf(const Place& p) const {
    auto view = m_views.find(p.key);
    if (view == m_views.end()) view = m_views.find(p.family);
    if (view == m_views.end()) return nullptr;
    const auto cell = m_cells.find(p.key);
    // Forcing sets aside just a live view; one that has a store stays in effect.
    return !view->second.store && cell != m_cells.end() && cell->second.forced ? nullptr : &view->second;
}
// For a HART field the rules are asked by the part after the space. Its floats start by code,
// while its other values start alike for every code.
Memory::Cell Memory::NewCell(const Place& p) const {
    const std::string_view name = std::string_view(p.family).substr(p.family.find(' ') + 1);
    const Values values(name, m_type);
    const Bytes start = Fit(p.entry, values.Start(p.entry || FormOf(name) == Form::Float ? p.which : 0));
    return {start, start, p.entry ? values.role() : Role::Other};
}
Memory::Cell& Memory::CellOf(const Place& p) {
    const auto cell = m_cells.find(p.key);
    return cell != m_cells.end() ? cell->second : m_cells[p.key] = NewCell(p);
}

// Reading doesn't create a cell: an untouched value is worked out anew each time, and the cell
// appears at the first write.
Bytes Memory::Load(std::string_view name) const {
    const Place p = Locate(name);
    if (const View* view = ViewOf(p)) return Fit(p.entry, view->load(p.which));
    const auto cell = m_cells.find(p.key);
    return cell != m_cells.end() ? cell->second.bytes : NewCell(p).bytes;
}
// What is stored to a live value is dropped silently, unless `Force` was called for it.
void Memory::Store(std::string_view name, ByteView bytes) {
    const Place p = Locate(name);
    if (const View* view = ViewOf(p); !view)
        CellOf(p).bytes = Fit(p.entry, bytes);
    else if (view->store)
        view->store(p.which, bytes);
}
double Memory::Number(std::string_view name) const { return Decode(FormOf(name), Load(name)); }
void Memory::Set(std::string_view name, double value) { Store(name, Encode(FormOf(name), value)); }
void Memory::Force(std::string_view name) { CellOf(Locate(name)).forced = true; }
// Hooks are looked up by family and run in the order they were added; the first refusal ends the
// write, but what earlier hooks did remains. True means that no hook refused, not that the value
// was kept.
bool Memory::Write(std::string_view name, ByteView bytes, Role ofNewField) {
    const Place p = Locate(name);
    for (auto [hook, end] = m_hooks.equal_range(p.family); hook != end; ++hook)
        if (!hook->second(Decode(FormOf(p.key), bytes), p.which)) return false;
    if (!p.entry && !ViewOf(p)) CellOf(p).role = ofNewField;
    Store(name,  // a hook may have moved its index
          m_digits && FormOf(p.key) == Form::Float ? Rounded(bytes, m_digits) : Bytes(bytes.begin(), bytes.end()));
    return true;
}

// Gives the name under which `Locate` will look: a short register name becomes the full one, a
// HART field's stays as it is.
std::string Memory::Define(std::string_view name) {
    m_registers.Add(name);
    const RegisterEntry* entry = m_registers.Find(name);
    if (entry) List(*entry);
    return entry ? entry->name : std::string(name);
}
void Memory::Join(std::initializer_list<Link> links) {
    for (const Link& link : links) m_links[link.field] = link.where;
}
void Memory::Convert(std::string_view name, std::function<Bytes(int)> load, std::function<void(int, ByteView)> store) {
    m_views[Define(name)] = {std::move(load), std::move(store)};
}
// With `first` 4 and `count` 3 the mask is 0x70: reading 0x95 gives 1, and writing 5 turns it into
// 0xD5. `count` must stay below 32. The word is changed by `Store`, so its own hooks don't run.
void Memory::JoinBits(std::string_view name, std::string_view whereName, int first, int count) {
    const std::uint32_t mask = ((1u << count) - 1) << first;
    const std::string where(whereName);
    Convert(
        name, [=, this](int) { return BytesOf((WholeOf(Load(where)) & mask) >> first, 4); },
        [=, this](int, ByteView bits) {
            Store(where, BytesOf((WholeOf(Load(where)) & ~mask) | (WholeOf(bits) << first & mask), 4));
        });
}
void Memory::Live(std::string_view name, std::function<double()> value) {
    LiveEach(name, [value](int) { return value(); });
}
void Memory::LiveEach(std::string_view name, std::function<double(int)> value) {
    Convert(
        name, [value, form = FormOf(name)](int which) { return Encode(form, value(which)); }, nullptr);
}
void Memory::OnWrite(std::string_view name, std::function<bool(double, int)> hook) {
    m_hooks.emplace(Define(name), std::move(hook));
}

void Memory::LeaveFactory() {
    for (auto& [key, cell] : m_cells) cell.start = cell.bytes;
}
void Memory::Restore() {
    // `Kept` cells are restored too, though `Scramble` leaves them alone; index registers stay
    // where they are.
    for (auto& [key, cell] : m_cells)
        if (cell.role == Role::Setting || cell.role == Role::Kept) cell.bytes = cell.start;
}
void Memory::Scramble() {
    for (auto& [key, cell] : m_cells) {
        if (cell.role != Role::Setting || !cell.listed) continue;
        const Place p = Locate(key);
        cell.bytes = Fit(p.entry, Values(p.family, m_type).Another(cell.bytes));
    }
}
Snapshot Memory::TakeSnapshot() const {
    Snapshot all;
    for (const auto& [key, cell] : m_cells) {
        const Form form = FormOf(key);
        // An unlisted cell comes from a HART field or an index beyond the bank, so it counts just
        // when its text differs from the start.
        if (cell.role == Role::Other || (!cell.listed && Shown(form, cell.bytes) == Shown(form, cell.start))) continue;
        const Place p = Locate(key);
        const View* view = ViewOf(p);
        if (view && !view->store) continue;
        // Where two names share an address, the snapshot takes the one that answers there, and the
        // other just if a link leads to it. Otherwise one setting would appear twice.
        if (p.entry && m_registers.At(AddressOf(p.entry->facts)).entry != p.entry &&
            std::ranges::none_of(m_links, [&](const auto& link) { return link.second == key; }))
            continue;  // the other name of a number
        (cell.role == Role::Index ? all.indexes : all.settings)[key] = Shown(form, view ? Load(key) : cell.bytes);
    }
    return all;
}
}  // namespace simulated
