// What a group's constructor says, and what follows from it at the start and at each refresh.
#include "client/device/delivery/datacallback.h"
#include "client/device/group/group.h"
#include "client/device/group/groupconnection.h"
#include "client/device/group/hartcommand.h"
#include "client/device/delivery/messages.h"
#include "client/device/group/servergroup.h"
#include "shared/qortools/itemnames.h"

ClientSideItem* QorGroup::bind(ItemRef ref, Controls controls, DisplayPtr display, WriteRoad road) {
    std::vector<int> ids;
    for (ControlId control : controls) ids.push_back(control.id);
    std::unique_ptr<ClientSideItem> item;
    if (ref && !road.missing) item = CreateItem(ref.id, ids, std::move(display));
    if (!item) {
        m_disabled.insert(m_disabled.end(), ids.begin(), ids.end());
        return nullptr;
    }
    item->command = ref.command;
    item->road = road;
    if (road.command) {  // written with the other fields of both commands
        whole(*road.command);
        if (ref.command) whole(*ref.command);
    }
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
WriteRoad QorGroup::through(Opc row) {
    const ItemRef write = item(row);
    return write ? through(*write.command) : WriteRoad{.missing = true};
}
void QorGroup::whole(HartCommand& command) { command.m_isWhole = true; }
void QorGroup::onDemand(HartCommand& command) {
    whole(command);
    command.m_isOnDemand = m_needsRefresh = true;
}
void QorGroup::refresh(HartCommand& command, Arguments request) {
    onDemand(command);
    m_refresh.push_back({&command, std::move(request)});
}

void QorGroup::CompleteCommands() {
    for (HartCommand* command : m_commands) {
        if (command->m_isWhole) command->AddItems(true);
        if (!command->IsPolled())
            for (auto& item : command->GetItems()) item->isActive = false;
    }
}
DWORD QorGroup::execute(HartCommand& command, const Arguments& request) {
    const DeviceAccess access;
    std::vector<VARIANT> values;
    for (const Argument& a : request) {
        const ClientSideItem* from = a.from ? FindItem(a.from) : nullptr;
        if (a.from && !from) return QOR_E_ITEM_NOT_FOUND;
        values.push_back(from ? from->GetValue() : a.value);
        if (values.back().vt == VT_EMPTY) return QOR_E_ITEM_HAS_NO_DATA;
    }
    const DWORD result = command.SetRequestValues(values);
    return result ? result : command.Execute();
}
DWORD QorGroup::ask(HartCommand& command, const Arguments& request) {
    if (IsReadSuspended()) return QOR_S_READ_SUSPENDED;
    const DeviceAccess access;
    const DWORD result = execute(command, request);
    if (result == QOR_S_NO_RESPONSE || result == QOR_E_OPC_CALL_FAILED) command.DropValues();
    if (result) return result;
    return IsReadSuspended() ? QOR_S_READ_SUSPENDED : command.Read();
}
DWORD QorGroup::ReadSpecialData() {
    for (const Step& step : m_refresh) {
        if (ask(*step.command, step.request) == QOR_S_READ_SUSPENDED) return QOR_S_READ_SUSPENDED;
        if (m_showEachStep) SendMessage(m_window, WM_DATA_STEP, 100);
    }
    return 0;
}
void QorGroup::Forget(HartCommand& command) {
    std::erase(m_commands, &command);
    for (auto& item : GetItems()) {
        if (item->command == &command) item->command = nullptr;
        if (item->road.command == &command) item->road = {};
    }
}
