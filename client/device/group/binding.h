// What a group's constructor says: which item, shown by which controls, turned into text how, written how.
#pragma once
#include "platform/base/text.h"
#include "shared/qorfault/resultcodes.h"
#include <initializer_list>
#include <memory>
#include <type_traits>
#include <vector>

class ClientSideItem;
class HartCommand;
class QorGroup;

/// A control of the group's dialog, named by an enumerator; a bare number doesn't compile.
struct ControlId {
    int id;
    template <class E>
    requires std::is_enum_v<E>
    constexpr ControlId(E e) : id(int(e)) {}
};
using Controls = std::initializer_list<ControlId>;

/// An item as groups name it: a field of a HART command (`command["field"]`) or a register. Empty: the model has none.
struct ItemRef {
    HartCommand* command = nullptr;
    CString id;
    explicit operator bool() const { return !id.empty(); }
};

enum class DatePart { Day, Month, Year, YearMonth };

/// The controls of the screen that shows a group, as far as displays need them.
struct ScreenControls {
    virtual ~ScreenControls() = default;
    virtual CString GetText(int control) const = 0;
    virtual void SetText(int control, const CString& text) = 0;
    virtual void SetDatePart(int control, DatePart, int value) = 0;
    virtual void SetCodeTable(int combo, const CString& table) = 0;  ///< fills the box anew
    virtual void AddCode(int combo, const CString& text, int code) = 0;
    virtual void RefillCodes(int combo) = 0;  ///< from its own table, by what the transmitter has now
};

/// One item on its way to its controls.
struct Shown {
    QorGroup& group;
    ClientSideItem& item;
    CString& text;
    ScreenControls* screen;                            ///< null without a window
    std::vector<std::unique_ptr<ClientSideItem>> add;  ///< companions that the group gets after this pass
    std::vector<ClientSideItem*> remove;               ///< and those it loses
};

/// Turns a value into text. The type says what is shown, its members are the parameters.
struct Display {
    virtual ~Display() = default;
    /// 0: the text goes into the item's controls. QOR_S_ALREADY_DISPLAYED: they are filled. Else nothing is shown.
    virtual DWORD Show(Shown&) const = 0;
    /// Of a 32-bit whole number that is shown with its halves exchanged, and so has to be written that way.
    virtual bool SwapsHalves() const { return false; }
    /// The item tells the unit of a number that has this control beside it, or the variable that the unit depends on.
    virtual bool TellsUnit(const ClientSideItem&, int /*control*/) const { return false; }
    /// The other item that names that variable, if there is one.
    virtual ClientSideItem* FindVariable(const QorGroup&) const { return nullptr; }
};
struct DisplayPtr : std::shared_ptr<const Display> {
    DisplayPtr() = default;
    template <class D>
    requires std::is_base_of_v<Display, D> DisplayPtr(D d) : shared_ptr(std::make_shared<D>(std::move(d))) {}
};

/// How an edited value reaches the transmitter.
struct WriteRoad {
    enum Method {
        Plain = -1,       ///< the item itself is written
        Command = 0,      ///< with the other fields of its command
        IndexedCode = 1,  ///< as an index and a code
        FaultOutput = 2,  ///< with the fault level of its output
        ByGroup = 3,      ///< QorGroup::WriteByGroup
        AsShown = 4       ///< with the other fields as the screen shows them: no command reads them
    };
    HartCommand* command = nullptr;
    Method method = Plain;
    int index = 0;
    bool missing = false;  ///< the model has no command for it: the item isn't bound either
};
