// All that a transmitter remembers, once for both protocols.
#pragma once
#include "tools/transmitter/state/registermap.h"
#include "tools/transmitter/state/snapshot.h"
#include "tools/transmitter/state/values.h"
#include <functional>
#include <initializer_list>

namespace simulated {
/// A name is a register's or a HART field's:
///   "sfp41285_DiscreteBatchPresetXTarget[2]"   without "[2]": the one that its index register chooses
///   "byCutoffTypeCode=1 sfpLowFlowCutoff"      the field when the request begins with that code
///   "byCutoffTypeCode=* sfpLowFlowCutoff"      where something is defined: for every code that has nothing of its own
/// `which` is that code or index. Values are bytes, the most significant first; texts are never packed.
class Memory {
public:
    explicit Memory(int type);

    double Number(std::string_view name) const;
    int Whole(std::string_view name) const { return int(WholeOf(Load(name))); }
    std::string Text(std::string_view name) const { return TextOf(Load(name)); }
    Bytes Load(std::string_view name) const;
    void Set(std::string_view name, double);
    void Set(std::string_view name, std::string_view text) { Store(name, Bytes(text.begin(), text.end())); }
    void Store(std::string_view name, ByteView);

    struct Link {
        std::string field, where;
    };
    /// A HART field is a register under another name. With "=*", its code is the register's index.
    void Join(std::initializer_list<Link>);
    /// Another form of something else.
    void Convert(std::string_view name, std::function<Bytes(int which)> load,
                 std::function<void(int which, ByteView)> store);
    void JoinBits(std::string_view name, std::string_view where, int first, int count);
    /// Computed at each read; what is written to it is not kept. A register that the catalogue lacks comes to be.
    void Live(std::string_view name, std::function<double()>);
    void LiveEach(std::string_view name, std::function<double(int which)>);
    /// Is called before a request of either protocol stores a value there. False refuses it.
    void OnWrite(std::string_view name, std::function<bool(double value, int which)>);

    /// What an index register chooses is what this answers for its value.
    void ShowThrough(std::string_view indexRegister, std::function<int(int selected)>);

    bool Write(std::string_view name, ByteView, Role ofNewField = Role::Other);  ///< as a request does
    void KeepDigits(int count) { m_digits = count; }  ///< of floats that a request writes; 0: all
    void Force(std::string_view name);                ///< from now on it is what is stored, even if it was live
    RegisterMap& registers() { return m_registers; }

    void LeaveFactory();  ///< the present settings are those that `Restore` brings back
    void Restore();
    void Scramble();
    Snapshot TakeSnapshot() const;

private:
    struct Cell {
        Bytes bytes, start;
        Role role = Role::Other;
        bool listed = false;  // else a snapshot has it only when it was changed
        bool forced = false;
    };
    struct View {
        std::function<Bytes(int)> load;
        std::function<void(int, ByteView)> store;  // none: live
    };
    struct Place {
        std::string key, family;  // the same without its index, or with "=*"
        int which = 0;
        const RegisterEntry* entry = nullptr;
    };
    Place Locate(std::string_view name) const;
    int ChosenBy(const BankIndex&) const;
    std::string Define(std::string_view name);
    const View* ViewOf(const Place&) const;
    Cell NewCell(const Place&) const;
    Cell& CellOf(const Place&);
    void List(const RegisterEntry&);

    const int m_type;
    int m_digits = 0;
    RegisterMap m_registers;
    std::map<std::string, Cell, std::less<>> m_cells;
    std::map<std::string, std::string, std::less<>> m_links;
    std::map<std::string, View, std::less<>> m_views;
    std::multimap<std::string, std::function<bool(double, int)>, std::less<>> m_hooks;
    std::map<std::string, std::function<int(int)>, std::less<>> m_shown;  // by index registers
};
}  // namespace simulated
