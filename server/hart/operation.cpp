/*
 * Gathers the items of one read or write into one query per command, sorted by port, and runs the
 * ports in parallel with each port's queries in sequence. Items must be added before the run,
 * because results and failures of tags are later looked up in the same queries.
 */
#include "server/hart/operation.h"
#include "platform/com/recentanswers.h"
#include "server/hart/tag.h"

static constexpr std::chrono::seconds kMostPause{5};  // from one request to the next

HRESULT CLoopgatePlan::AddItem(CLoopgateDataItem& item) {
    CLoopgateCommand& command = *item.GetCommand();
    Queries& queries = m_ports[command.GetDevice()->GetPort()];
    // Two forms of one command number on the same device can't share a plan; the same node again
    // is fine.
    for (const auto& [other, query] : queries)
        if (other != &command && other->GetDevice() == command.GetDevice() && other->GetNumber() == command.GetNumber())
            return E_FAIL;
    // Only a command's first item creates the query; later ones attach to it and so travel in the
    // same exchange.
    queries.try_emplace(&command, command, m_write).first->second.AttachField(item);
    return S_OK;
}

CLoopgateCommandQuery* CLoopgatePlan::FindQuery(const CLoopgateCommand& command) {
    // Looked up with find, as operator[] would add an empty port and upset the count in
    // ExecutePorts.
    const auto port = m_ports.find(command.GetDevice()->GetPort());
    if (port == m_ports.end()) return nullptr;
    const auto query = port->second.find(&command);
    return query != port->second.end() ? &query->second : nullptr;
}

HRESULT CLoopgatePlan::ExecutePorts(const CLoopgateScanner& scanner, const std::stop_token& stop,
                                    const std::stop_token& givesWay) {
    // With several ports an unserved one doesn't fail the call: its queries run with a null
    // serial, and the other ports go on.
    if (m_ports.size() == 1 && !scanner.FindSerialIO(*m_ports.begin()->first)) return E_FAIL;
    const auto since = AnswersSince::Get();
    SideBySide(m_ports, [&](auto& port) { RunPort(scanner, *port.first, port.second, stop, givesWay, since); });
    return S_OK;
}

void CLoopgatePlan::RunPort(const CLoopgateScanner& scanner, const CLoopgatePort& port, Queries& queries,
                            const std::stop_token& stop, const std::stop_token& givesWay,
                            CLoopgateCommandQuery::Clock::time_point since) {
    const auto serial = scanner.FindSerialIO(port);
    std::map<std::shared_ptr<CDeviceState>, CDeviceState::Operation> operations;
    for (auto& [command, query] : queries) {
        // Commands of one device share one operation, held until the port is done. The map's key
        // keeps the state alive for it.
        const auto state = scanner.FindDeviceState(*command->GetDevice());
        if (state) operations.try_emplace(state, *state, givesWay).first->second.GiveWay();
        // A subscription takes whatever is news to it, and doesn't ask again at once where that takes long. Repetitions
        // may have taken longer than a value looks live.
        const auto pause = std::min<CLoopgateCommandQuery::Clock::duration>(2 * query.GetCost(), kMostPause);
        const auto recent = CLoopgateCommandQuery::Clock::now() - pause;
        // A cost of 1 s gives a pause of 2 s, and 4 s gives 5 s, not 8. If the query was last sent
        // before that pause began, its own sending time is the limit.
        const auto known = givesWay.stop_possible() ? std::min(query.GetSent(), recent) : since;
        if (!stop.stop_requested()) query.Execute(state.get(), serial.get(), stop, known);
    }
}

HRESULT CLoopgatePlan::GetTagResult(COPCTag& tag) {
    const auto* item = dynamic_cast<const CLoopgateTag*>(&tag);
    // S_OK for tags without a query here, such as those of the server's own commands.
    const auto* query = item && !item->IsServerCommand() ? FindQuery(item->GetCommand()) : nullptr;
    return query ? query->GetStatusCode() : S_OK;
}

void CLoopgatePlan::OnTagFailed(COPCTag& tag) {
    const auto* item = dynamic_cast<const CLoopgateTag*>(&tag);
    if (auto* query = item && !item->IsServerCommand() ? FindQuery(item->GetCommand()) : nullptr) query->Spoil();
}
