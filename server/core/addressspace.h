// Builds the tree from a list of tables, each with the class of its nodes.
#pragma once
#include "platform/opc/addressspace.h"
#include <concepts>
#include <span>

struct AddressTable {
    const wchar_t* name;
    int parent;  ///< place of the table that `ParentID` refers to; Root: not read
    int columns;
    bool isLeaf;
    std::unique_ptr<COPCMemoryNode> (*create)();
    bool (*isOne)(const COPCMemoryNode&);           ///< a node of this table's class
    bool (*exists)(const CString& name) = nullptr;  ///< null: every row counts
    static constexpr int Root = -1;
};
template <class Node>
constexpr AddressTable TableOf(const wchar_t* name, int parent, int columns, bool (*exists)(const CString&) = nullptr) {
    return {name,
            parent,
            columns,
            !std::derived_from<Node, COPCMemoryBranch>,
            []() -> std::unique_ptr<COPCMemoryNode> { return std::make_unique<Node>(); },
            [](const COPCMemoryNode& n) { return dynamic_cast<const Node*>(&n) != nullptr; },
            exists};
}

class CServerAddressSpace : public COPCMemoryAS {
public:
    /// Parents come before their children. The tables outlive the address space.
    explicit CServerAddressSpace(std::span<const AddressTable> tables);
    HRESULT DBExchange(const CDatabase&, bool save, COPCConfiguration&) override;

private:
    std::span<const AddressTable> m_tables;
};
