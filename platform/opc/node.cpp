#include "platform/opc/node.h"
#include <algorithm>

CString COPCMemoryNode::GetItemID() const {
    if (!m_parent) return {};
    CString above = m_parent->GetItemID();
    return above.empty() ? m_name : above + L"." + m_name;
}

COPCMemoryBranch* COPCMemoryBranch::FindBranch(std::wstring_view name) const {
    const auto found = m_branches.find(name);
    return found == m_branches.end() ? nullptr : found->second;
}

COPCMemoryNode* COPCMemoryBranch::FindLeaf(std::wstring_view name) const {
    const auto found = m_leaves.find(name);
    return found == m_leaves.end() ? nullptr : found->second;
}

COPCMemoryNode& COPCMemoryBranch::Add(std::unique_ptr<COPCMemoryNode> child, const CString& name) {
    COPCMemoryNode& node = *m_children.emplace_back(std::move(child));
    node.m_name = name;
    node.m_parent = this;
    m_longestName = std::max(m_longestName, name.size());
    if (auto* branch = dynamic_cast<COPCMemoryBranch*>(&node))
        m_branches[name] = branch;
    else
        m_leaves[name] = &node;
    return node;
}

// Names may hold dots, so the path is split wherever a branch of that name exists.
COPCMemoryNode* COPCMemoryBranch::Find(std::wstring_view path, bool leaf) const {
    if (COPCMemoryNode* node = leaf ? FindLeaf(path) : FindBranch(path)) return node;
    for (auto dot = path.find(L'.'); dot <= m_longestName && dot < path.size(); dot = path.find(L'.', dot + 1))
        if (const COPCMemoryBranch* branch = FindBranch(path.substr(0, dot)))
            if (COPCMemoryNode* node = branch->Find(path.substr(dot + 1), leaf)) return node;
    return nullptr;
}
