// Over HART a logged variable is a field of a command's reply, or a code that a command is asked for.
#include "catalogue/units.h"
#include "catalogue/variables.h"
#include "client/device/connection/session.h"
#include "client/device/displays/displays.h"
#include "client/logging/variables/hartcommandgroup.h"
#include <algorithm>

namespace {
// Sorts the variables into two kinds by CodeOf. Those with a code are served by a HartCommandGroup
// for their command's path; the rest are plain items, which the base class attaches and refreshes.
// For Sorn every variable is of the plain kind, so m_commands stays empty.
class HartGroup : public ProtocolGroup {
public:
    HartGroup(QorGroup& group, CDataLoggerDB& database) : ProtocolGroup(group, database) {}
    bool NeedsPolling() const override { return !m_commands.empty(); }
    bool Refresh(const std::atomic<bool>& stop) override {
        // A command returns false only when it is told to stop, and all_of then leaves out the
        // remaining ones.
        return ProtocolGroup::Refresh(stop) &&
               std::ranges::all_of(m_commands, [&](auto& command) { return command.second.Refresh(stop); });
    }

private:
    static constexpr int kNotAsked = -1;
    int CodeOf(const CString& name) const { return m_isSorn ? kNotAsked : m_database.GetHartWriteValue(name); }
    // An empty field must give an empty id; otherwise the path with a bare dot would pass for an
    // item.
    CString FieldId(const CString& commandPath, const CString& field) const {
        return field.empty() ? field : Session().TranslateItemId(commandPath + L"." + field);
    }

    CString GetItemId(const CString& name) const override {
        if (m_isSorn) return m_database.GetHartCommandPathSorn(name);
        const CString path = m_database.GetHartCommandPath(name);
        // A variable asked for by code has no item of its own. The command's first parameter
        // stands in for it, so that IsOffered can check whether the transmitter lists the command.
        if (CodeOf(name) != kNotAsked) return HartCommandGroup::GetFirstItemId(m_database, path);
        return FieldId(path, m_database.GetParameters(LastPart(path), name));  // a status bit has none
    }
    bool Attach(VarBase& variable) override {
        const int code = CodeOf(variable.name);
        if (code == kNotAsked) return ProtocolGroup::Attach(variable);
        const CString path = m_database.GetHartCommandPath(variable.name);
        // The first variable of a path creates its command, later ones join it. If the command
        // refuses its first variable, it stays here empty until AddVariable of the base class
        // cleans up through Detach.
        return m_commands.try_emplace(path, m_group, m_database, path).first->second.AddVariable(variable, code);
    }
    bool Detach(VarBase& variable) override {
        for (auto& [path, command] : m_commands) command.RemoveVariable(variable);
        // Erasing a command runs its destructor, which takes its items out of the group.
        std::erase_if(m_commands, [](const auto& command) { return command.second.IsEmpty(); });
        return ProtocolGroup::Detach(variable);
    }

    CString GetUnitsItemId(const VarBase& variable) const override {
        if (m_isSorn) return m_database.GetHartUnitsParamPathSorn(variable.name);
        const CString path = m_database.GetHartCommandPath(variable.name);
        return FieldId(path, m_database.GetUnits(LastPart(path), variable.name));
    }
    // An empty text means that the unit is unknown, nullopt that it could not be read. UpdateUnits
    // names the first as an unknown unit and tries the second again.
    std::optional<CString> NameUnits(const VarBase& variable, int code) override {
        return code == kSpecialUnit ? ReadSpecialUnit(variable.unitsRegister) : UnitsText(variable.unitsRegister, code);
    }
    /// The flow and total of Wend and Sorn may be volumes.
    CString UnitsText(const CString& unitsRegister, int unit) {
        // The variable's own register goes first; the tables for volume flow and volume total are
        // tried only when it has no text for the code.
        for (const CString& source : {unitsRegister, QorGroup::IdOf("wnc40042_StdOrSpclVolumeFlowRateUnitCode"),
                                      QorGroup::IdOf("wnc30046_StdOrSpclVolumeTotalOrInventUnitCode")})
            if (const CString text = UnitsTextFromCode(source, unit); !text.empty()) return text;
        // The blank isn't empty, so UpdateUnits takes it as the name and a Sorn shows no unknown
        // unit.
        return m_isSorn ? L" " : L"";
    }
    /// From the HART item that has the duty of the special unit's register.
    std::optional<CString> ReadSpecialUnit(const CString& unitsRegister) {
        // Only the last parts of the names are compared, as what stands before them may differ.
        const CString wanted = LastPart(m_database.GetModbusSpecialUnitsRegName(unitsRegister));
        for (const Opc row : {Opc::MassFlowText, Opc::MassTotalText, Opc::VolumeFlowText, Opc::VolumeTotalText,
                              Opc::GasFlowText, Opc::GasTotalText})
            if (CString reg; Session().Find(L"OpcItemId", L"Modbus_ItemName", int(row), reg) && LastPart(reg) == wanted)
                return ReadText(QorGroup::GetOpcItemId(row));
        // No item has this duty: the unit counts as unknown, not as unread.
        return CString();
    }

    // Fixed when the group is created, so a group must not outlive the connection to its
    // transmitter.
    const bool m_isSorn = Session().GetDeviceTypeCode() == DeviceType::Sorn;
    std::map<CString, HartCommandGroup> m_commands;  // by path
};
}  // namespace

std::unique_ptr<ProtocolGroup> CreateHartGroup(QorGroup& group, CDataLoggerDB& database) {
    return std::make_unique<HartGroup>(group, database);
}
