// The variables that the user has chosen, as items of a group, with their values and statistics.
#pragma once
#include "client/device/group/group.h"
#include "client/logging/run/logclock.h"
#include "client/logging/variables/database.h"
#include <list>

struct VarBase {
    CString name;  ///< the database's
    CString units = {};
    ClientSideItem* item = nullptr;     ///< null for one that a HART command has to be asked for
    int mask = 0;                       ///< of a status bit
    std::optional<float> current = {};  ///< none: its read has failed
    CString unitsRegister = {};         ///< empty: its unit never changes
    ClientSideItem* unitsItem = nullptr;
    std::optional<int> unitsCode = {}, namedCode = {};  ///< that came with `current`; that `units` stands for
    LogClock::time_point answered = {};                 ///< when `current` came
    struct Statistics {
        std::int64_t count = 0;
        double average = 0, minimum = 0, maximum = 0;
    } statistics = {};
};

/// During a run it belongs to the collector's thread, else to the view's.
class ProtocolGroup {
public:
    static std::unique_ptr<ProtocolGroup> Create(QorGroup&, CDataLoggerDB&);  ///< for the connected protocol
    virtual ~ProtocolGroup() = default;

    bool IsOffered(const CString& name) const;  ///< by the databases: the transmitter isn't asked
    bool AddVariable(const CString& name);      ///< false when the transmitter doesn't give it
    bool RemoveVariable(const CString& name);   ///< false when the server kept its items; it leaves all the same
    const std::list<VarBase>& GetVariables() const { return m_variables; }  ///< in the order added
    QorGroup& GetGroup() const { return m_group; }

    virtual bool NeedsPolling() const { return false; }  ///< the subscription doesn't bring all of them
    /// Takes the items' present values, and asks for the others. False: `stop` was set before it was through.
    virtual bool Refresh(const std::atomic<bool>& stop);
    /// After Refresh. True: a variable has another unit now, or none if it can't be told, and new statistics.
    bool UpdateUnits();
    void UpdateStatistics();  ///< with what Refresh has brought
    void BeginRun();          ///< without statistics, and with no unit taken on trust

protected:
    ProtocolGroup(QorGroup& group, CDataLoggerDB& database) : m_group(group), m_database(database) {}
    virtual CString GetItemId(const CString& name) const = 0;  ///< one that must exist for it; empty: there is none
    virtual CString GetUnitsItemId(const VarBase&) const = 0;  ///< to be read with it; empty: there is none
    virtual bool Attach(VarBase&);                             ///< with a first read
    virtual bool Detach(VarBase&);
    virtual std::optional<CString> NameUnits(const VarBase&, int code) = 0;  ///< a special one is read

    ClientSideItem* AddItem(const CString& itemId);
    bool RemoveItem(ClientSideItem* item) { return !item || !m_group.RemoveItems({&item, 1}); }
    std::optional<CString> ReadText(const CString& itemId);
    CString UnitsTextFromCode(const CString& unitsRegister, int code);

    QorGroup& m_group;
    CDataLoggerDB& m_database;

private:
    bool UpdateUnits(VarBase&);
    std::list<VarBase> m_variables;
};

std::unique_ptr<ProtocolGroup> CreateHartGroup(QorGroup&, CDataLoggerDB&);
std::unique_ptr<ProtocolGroup> CreateModbusGroup(QorGroup&, CDataLoggerDB&);

/// Reads the subscribed items from the device. One that doesn't come loses its value: it must not pass as measured.
DWORD ReadOrForget(QorGroup&);
std::optional<float> SampleOf(const ClientSideItem*, int mask = 0);
std::optional<int> CodeIn(const ClientSideItem*);
inline CString LastPart(const CString& itemId) { return itemId.substr(itemId.rfind(L'.') + 1); }
