// HART commands as item sets: the fields of a command's request and reply are items of the group that uses it. Writing
// the request sends the command; reading the reply's items sends a read command, never one that writes or acts.
#pragma once
#include "catalogue/hartcatalogue.h"
#include "client/device/group/group.h"

class HartCommand {
public:
    explicit HartCommand(HartSet set) : m_set(set) {}
    HartCommand(HartSet set, QorGroup& group) : HartCommand(set) { DefineItems(group); }
    HartCommand(const HartCommand&) = delete;
    ~HartCommand();

    /// Names the fields that the connected transmitter's form of the command has. Once for an object.
    void DefineItems(QorGroup&);
    const std::vector<CString>& GetRequestIds() const { return m_request; }    ///< in the order of the request's data
    const std::vector<CString>& GetResponseIds() const { return m_response; }  ///< in the order of the reply's
    CString GetCommandName() const;                                            ///< of that form
    bool IsRead() const;                                                       ///< false: sending it changes something
    bool ActsOnEachWrite() const;                                              ///< with the request that it has now
    bool CanBeSubscribed() const { return IsRead() && m_request.empty(); }
    bool IsPolled() const { return CanBeSubscribed() && !m_isOnDemand; }  ///< by subscription
    ItemRef GetField(std::string_view name) const;  ///< empty when the model lacks it; replies' fields first

    // ---- Items in the group, whose start brings them to the server
    DWORD AddItems();  ///< for every field that has none
    DWORD RemoveItems();
    QorGroup::Items GetItems() const;
    ClientSideItem* GetItem(const CString& itemId, bool exact = true) const;  ///< not exact: by the field's name
    DWORD GetNumber(std::string_view field, int* out) const;                  ///< 0 when the group lacks it

    // ---- Reading. A read command remembers its last request, and sends it before each read: after an Execute that
    // is an exchange more than Ask needs.
    DWORD Ask(const Arguments& request);  ///< reads with this request
    bool HasRequestToSend() const;
    DWORD Read();
    DWORD ReadResponse();  ///< back, after a write

    // ---- The request, then Execute
    DWORD SetItemValue(const CString& itemId, const VARIANT&);
    /// The first fields, in their order; an empty value leaves its field alone.
    DWORD SetRequestValues(std::span<const VARIANT>);
    /// Reads `source` anew and takes over what it has under the same names, up to the first field that it lacks. A
    /// value that SetValue has put into one of its items goes in place of the transmitter's. Hold DeviceAccess from
    /// here to Execute. QOR_E_UNIT_CHANGED: something isn't as expected any more.
    DWORD CopyRequestFrom(HartCommand& source, const Expectations& = {});
    void DropRequest();  ///< half a request must not go with the group's next write
    /// Writes whatever is pending in the group, other commands' values too.
    DWORD Execute();

private:
    friend class QorGroup;
    DWORD AddMissing(const std::vector<CString>& ids);
    void Remember(Arguments request);
    DWORD SendRemembered();
    DWORD Send(const Arguments& request);
    DWORD Evaluate(const Argument&, VARIANT& value) const;
    DWORD SendPending();
    QorGroup::Items ItemsOf(const std::vector<CString>& ids) const;
    const HartSet m_set;
    const HartRow* m_form = nullptr;
    QorGroup* m_group = nullptr;
    std::vector<CString> m_request, m_response;
    mutable std::mutex m_lock;  // of the next
    Arguments m_remembered;
    bool m_isWhole = false;     // the start gives every field an item
    bool m_isOnDemand = false;  // not by subscription
};

/// By class name, for names that come from data. It has no fields until DefineItems. QOR_E_NOT_SUPPORTED for a name
/// that no command has, and for those that only act.
DWORD CreateHartCommand(const CString& className, std::unique_ptr<HartCommand>& out);

template <HartSet S>
struct FieldName {  // checked while compiling
    const char* text;
    consteval FieldName(const char* t) : text(t) {
        if (!hasField(S, t)) throw "the command has no such field";
    }
};
/// C033_ReadTransmitterVars vars{*this};  ...  bind(vars["sfpDataValue0"], {MassFlow});
template <HartSet S>
class HartCommandOf : public HartCommand {
public:
    explicit HartCommandOf(QorGroup& group) : HartCommand(S, group) {}
    ItemRef operator[](FieldName<S> name) const { return GetField(name.text); }
};
#define HART_IF(when, name, request, response)
#define HART(when, name, request, response) using name = HartCommandOf<HartSet::name>;
#include "catalogue/hartcommands.def"
#undef HART
#undef HART_IF
