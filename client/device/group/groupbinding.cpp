// What a group's constructor says, and what follows from it at the start and at each refresh.
#include "client/device/access/busy.h"
#include "client/device/access/datacallback.h"
#include "client/device/access/groupconnection.h"
#include "client/device/access/servergroup.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/delivery/messages.h"
#include "client/device/group/group.h"
#include "client/device/group/hartcommand.h"
#include "platform/base/time.h"
#include "shared/qortools/itemnames.h"

// An empty ref, a missing road and a null from CreateItem all end alike: the controls go into
// m_disabled and the caller gets nullptr, so a constructor may bind a row the device lacks and
// must expect null.
ClientSideItem* QorGroup::bind(ItemRef ref, Controls controls, DisplayPtr display, WriteRoad road) {
    std::vector<int> ids;
    for (ControlId control : controls) ids.push_back(control.id);
    std::unique_ptr<ClientSideItem> item;
    if (ref && !road.missing) item = CreateItem(ref, ids, std::move(display));
    if (!item) {
        m_disabled.insert(m_disabled.end(), ids.begin(), ids.end());
        return nullptr;
    }
    item->command = ref.command;
    item->road = road;
    // This only sets marks. CompleteCommands acts on them later, so every bind has to come before
    // it.
    if (road.command) {  // written with the other fields of both commands
        whole(*road.command);
        if (ref.command) whole(*ref.command);
    }
    // Taken before the move, which leaves `item` empty. The group owns the object from then on.
    ClientSideItem* bound = item.get();
    Append({std::move(item)});
    return bound;
}
void QorGroup::disable(Controls controls) {
    for (ControlId control : controls) m_disabled.push_back(control.id);
}
void QorGroup::hide(Controls controls) {
    for (ControlId control : controls) m_hidden.push_back(control.id);
}
// Rows whose IDs lead to the same command name share one HartCommand: the first row creates it and
// lets it define its items, the second finds it in m_created. An empty ref comes back for an empty
// ID or when CreateHartCommand answers nonzero, and then nothing is kept.
ItemRef QorGroup::item(Opc row) {
    const CString id = GetOpcItemId(row);
    if (id.empty()) return {};
    const CString name = QorUtility::GetHartCommandName(id);
    for (auto& command : m_created)
        if (command->GetCommandName() == name) return {command.get(), id};
    std::unique_ptr<HartCommand> command;
    if (CreateHartCommand(name, command)) return {};
    command->DefineItems(*this);
    m_created.push_back(std::move(command));
    return {m_created.back().get(), id};
}
// A row without a command becomes a road marked missing, which bind turns into disabled controls.
WriteRoad QorGroup::through(Opc row) {
    const ItemRef write = item(row);
    return write ? through(*write.command) : WriteRoad{.missing = true};
}
void QorGroup::whole(HartCommand& command) { command.m_isWhole = true; }
void QorGroup::onDemand(HartCommand& command) {
    whole(command);
    command.m_isOnDemand = m_needsRefresh = true;
}
// Only the first request is remembered for a read command, so a second refresh step with other
// arguments does not replace it. Remember has to come before the push, which moves `request` away.
void QorGroup::refresh(HartCommand& command, Arguments request) {
    onDemand(command);
    if (command.IsRead() && !command.HasRequestToSend()) command.Remember(request);
    m_refresh.push_back({&command, std::move(request)});
}

void QorGroup::CompleteCommands() {
    for (HartCommand* command : m_commands) {
        // Comes before the loop below, so that items it adds to an unpolled command are made
        // inactive too.
        if (command->m_isWhole) command->AddItems();
        if (!command->IsPolled())
            for (auto& item : command->GetItems()) item->isActive = false;
    }
}
DWORD QorGroup::execute(HartCommand& command, const Arguments& request) {
    const DeviceAccess access;
    // Remembered before sending and whatever Send answers, so later reads use this request.
    if (command.IsRead()) command.Remember(request);
    return command.Send(request);
}
/// A long series over Modbus selects entry after entry, which may keep the transmitter busy: between two of
/// them others have it for a while.
bool QorGroup::IsReadSuspended() const {
    // The order counts: TakeBusyNote is reached only over Modbus, for a shown group whose thread
    // gives way but need not do so now.
    return !m_isShown || LineUse::MustGiveWay() || (!IsHart() && LineUse::GivesWay() && TakeBusyNote());
}
DWORD QorGroup::ask(HartCommand& command, const Arguments& request) {
    const DWORD result = IsReadSuspended() ? QOR_S_READ_SUSPENDED : command.Ask(request);
    if (!result || result == QOR_S_READ_SUSPENDED) return result;
    // Busy, for instance: the values stay, but not as present ones.
    const bool isLost = result == QOR_S_NO_RESPONSE || result == QOR_E_OPC_CALL_FAILED || CurrentGuard()->HasLoss();
    // Reached only after a real failure; success and suspension return above and leave the items
    // as they are.
    for (auto& item : command.GetItems())
        item->Deliver({}, isLost ? OPC_QUALITY_COMM_FAILURE : OPC_QUALITY_UNCERTAIN, CoFileTimeNow(), true);
    return result;
}
// A failing step does not stop the later ones, and the first failure is what counts: results 0, A,
// B give A. Suspension ends the row at once and is returned even after an earlier failure.
DWORD QorGroup::ReadSpecialData() {
    DWORD result = 0;
    for (const Step& step : m_refresh) {
        if (step.command == m_skipped) continue;
        const DWORD r = ask(*step.command, step.request);
        if (r == QOR_S_READ_SUSPENDED) return r;
        if (!result) result = r;
        if (m_showEachStep) PostMessage(m_window, WM_DATA_ARRIVED, 0, m_number);
    }
    return result;
}
// Items outlive the command, so both of their pointers to it are cleared; a road through it is
// reset as a whole.
void QorGroup::Forget(HartCommand& command) {
    std::erase(m_commands, &command);
    for (auto& item : GetItems()) {
        if (item->command == &command) item->command = nullptr;
        if (item->road.command == &command) item->road = {};
    }
}
