/*
 * Fills the node tree from the database, one table after another in the order of m_tables. Each
 * row looks up its parent among the branches that an earlier table left in positions, then reuses
 * the node of that name or adds a new one. Saving is refused, and the first table that fails ends
 * the load.
 */
#include "server/core/addressspace.h"
#include "platform/base/debug.h"
#include "platform/opc/tableloader.h"

static constexpr int kOfEveryNode = 5;  // columns

CServerAddressSpace::CServerAddressSpace(std::span<const AddressTable> tables) : m_tables(tables) {}

HRESULT CServerAddressSpace::DBExchange(const CDatabase& database, bool save, COPCConfiguration& configuration) {
    if (save) return E_NOTIMPL;
    std::vector<std::map<LONG, COPCMemoryBranch*>> positions(m_tables.size());  // by table and row ID
    for (std::size_t i = 0; i < m_tables.size(); ++i) {
        const AddressTable& table = m_tables[i];
        const HRESULT h = COPCTableLoader(database).Load(table.name, table.columns, [&](COPCRecord& row) {
            LONG id = 0, parentID = 0;
            CString name;
            bool simulate = false;
            // Columns are read strictly in order, so one that isn't needed must still be skipped.
            row.Read(id, parentID, name);
            row.Skip();  // Sequence
            row.Read(simulate);
            if (table.exists && !table.exists(name)) return S_OK;

            COPCMemoryBranch* parent = &GetRoot();  // of orphans too
            if (table.parent != AddressTable::Root) {
                const auto& parents = positions[std::size_t(table.parent)];
                // If the parent's row was itself skipped, it isn't found here and the node goes
                // under the root.
                if (const auto found = parents.find(parentID); found != parents.end()) parent = found->second;
            }
            COPCMemoryNode* node = table.isLeaf ? parent->FindLeaf(name) : parent->FindBranch(name);
            if (node && !table.isOne(*node)) {
                OutputDebugString(
                    Format(L"Row %d of \"%s\" skipped: \"%s\" is a node of another kind.", id, table.name, name));
                return S_OK;
            }
            if (!node) {
                node = &parent->Add(table.create(), name);
                if (auto* branch = dynamic_cast<COPCMemoryBranch*>(node)) positions[i][id] = branch;
            }
            node->SetSimulate(simulate);
            // The five columns are ID, parent ID, name, Sequence and the simulate flag. A table
            // with 7 leaves two for LoadRecord.
            if (table.columns > kOfEveryNode) node->LoadRecord(row, configuration);  // a folder's may name a port
            return S_OK;
        });
        if (FAILED(h)) return h;
    }
    return S_OK;
}
