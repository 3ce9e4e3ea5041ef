/*
 * Shares one HART command among the variables that it can be asked for. The constructor learns
 * from the database which reply items belong to which slot; Ask then sends the members' codes and
 * hands each member its slot's value and unit. No slots means that the command can't be used: Ask
 * fails, so AddVariable admits no member and the loop in Refresh, which steps by the number of
 * slots, never starts.
 */
#include "client/logging/variables/hartcommandgroup.h"
#include "client/device/group/hartcommand.h"
#include <algorithm>

HartCommandGroup::HartCommandGroup(QorGroup& group, CDataLoggerDB& database, const CString& commandPath) {
    constexpr std::size_t kParametersOfSlot = 3;
    const CString name = LastPart(commandPath);
    if (CreateHartCommand(name, m_command)) return;
    m_command->DefineItems(group);
    if (m_command->AddItems()) return;
    m_slots.resize(std::size_t(database.GetCommandVarCount(commandPath + L".")));
    const std::vector<CString> parameters = database.ListValues(name, L"Parameters");
    // Three parameters make a slot: 0 to 2 belong to slot 0, 3 to 5 to slot 1. Surplus ones are
    // ignored.
    for (std::size_t i = 0; i < parameters.size() && i / kParametersOfSlot < m_slots.size(); ++i) {
        Slot& slot = m_slots[i / kParametersOfSlot];
        const CString role = database.GetParameterType(name, parameters[i]);
        // The "write" parameter carries the code and isn't a reply. Whatever is neither "write"
        // nor "value" counts as the units.
        if (role != L"write") (role == L"value" ? slot.value : slot.units) = m_command->GetItem(parameters[i], false);
    }
}
HartCommandGroup::~HartCommandGroup() {
    if (m_command) m_command->RemoveItems();
}
CString HartCommandGroup::GetFirstItemId(CDataLoggerDB& database, const CString& commandPath) {
    const std::vector<CString> parameters = database.ListValues(LastPart(commandPath), L"Parameters");
    return parameters.empty() ? CString() : commandPath + L"." + parameters.front();
}

bool HartCommandGroup::Ask(std::span<const Member> batch) {
    Arguments codes;
    for (std::size_t k = 0; k < m_slots.size(); ++k)  // a request with an empty field isn't sent
        codes.emplace_back(batch[std::min(k, batch.size() - 1)].code);
    const bool isAnswered = !m_slots.empty() && !m_command->Ask(codes);
    for (std::size_t k = 0; k < batch.size(); ++k) {
        // A failure clears the old value, so that it isn't logged as a new one.
        batch[k].variable->current = isAnswered ? SampleOf(m_slots[k].value) : std::nullopt;
        batch[k].variable->answered = LogClock::now();
        batch[k].variable->unitsCode = isAnswered ? CodeIn(m_slots[k].units) : std::nullopt;
    }
    return isAnswered;
}
bool HartCommandGroup::AddVariable(VarBase& variable, int code) {
    const Member member{&variable, code};
    if (!Ask({&member, 1})) return false;
    m_members.insert(m_members.begin(), member);
    return true;
}
void HartCommandGroup::RemoveVariable(const VarBase& variable) {
    std::erase_if(m_members, [&](const Member& m) { return m.variable == &variable; });
}
bool HartCommandGroup::Refresh(const std::atomic<bool>& stop) {
    for (std::size_t first = 0; first < m_members.size(); first += m_slots.size()) {
        if (stop) return false;
        // Five members and four slots make requests of four and one. A failed request doesn't keep
        // the next from being sent.
        Ask(std::span(m_members).subspan(first, std::min(m_slots.size(), m_members.size() - first)));
    }
    return true;
}
