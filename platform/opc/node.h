// The address space's tree. One thread loads it; afterwards it doesn't change and is read without a lock.
#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"
#include <map>
#include <memory>
#include <string_view>
#include <vector>

class COPCConfiguration;
class COPCMemoryBranch;
class COPCRecord;

/// Nodes are known by their address and live as long as their address space.
class COPCMemoryNode {
public:
    COPCMemoryNode() = default;
    COPCMemoryNode(const COPCMemoryNode&) = delete;
    virtual ~COPCMemoryNode() = default;

    const CString& GetName() const { return m_name; }
    bool GetSimulate() const { return m_simulate; }
    COPCMemoryBranch* GetParent() const { return m_parent; }
    /// The parent when it is of that class, else null.
    template <class T>
    T* GetParent() const;
    CString GetItemID() const;  ///< the names from the top, joined by "."

    void SetSimulate(bool v) { m_simulate = v; }
    /// Takes the columns behind `Simulate` from the node's row. Runs again when a later row has the same name.
    virtual void LoadRecord(COPCRecord&, COPCConfiguration&) {}

private:
    friend class COPCMemoryBranch;
    CString m_name;
    bool m_simulate = false;
    COPCMemoryBranch* m_parent = nullptr;
};

/// Branches and leaves are looked up apart: one of each may have the same name.
class COPCMemoryBranch : public COPCMemoryNode {
public:
    const std::vector<std::unique_ptr<COPCMemoryNode>>& GetChildren() const { return m_children; }
    COPCMemoryBranch* FindBranch(std::wstring_view name) const;
    COPCMemoryNode* FindLeaf(std::wstring_view name) const;
    COPCMemoryNode* Find(std::wstring_view path, bool leaf) const;  ///< the path counts from here
    COPCMemoryNode& Add(std::unique_ptr<COPCMemoryNode>, const CString& name);

private:
    std::vector<std::unique_ptr<COPCMemoryNode>> m_children;  // in the order of their rows
    std::map<CString, COPCMemoryBranch*, std::less<>> m_branches;
    std::map<CString, COPCMemoryNode*, std::less<>> m_leaves;
    std::size_t m_longestName = 0;
};

/// A branch whose simulate switch makes everything below it simulated.
class COPCMemoryFolder : public COPCMemoryBranch {};

template <class T>
T* COPCMemoryNode::GetParent() const {
    return dynamic_cast<T*>(m_parent);
}

/// A serial line's settings, in the codes of the platform's device control block.
class COPCSerialPort : public COPCMemoryFolder {
public:
    const CString& GetPortName() const { return m_portName; }
    DWORD GetBaudRate() const { return m_baudRate; }
    BYTE GetByteSize() const { return m_byteSize; }
    bool GetOutxCtsFlow() const { return m_outxCtsFlow; }
    bool GetParityChecking() const { return m_parityChecking; }
    BYTE GetParityScheme() const { return m_parityScheme; }  ///< 0 none, 1 odd, 2 even, 3 mark, 4 space
    BYTE GetRtsControl() const { return m_rtsControl; }
    BYTE GetStopBits() const { return m_stopBits; }  ///< 0 one, 1 one and a half, 2 two

protected:
    CString m_portName;
    DWORD m_baudRate = 0;
    BYTE m_byteSize = 0, m_parityScheme = 0, m_rtsControl = 0, m_stopBits = 0;
    bool m_outxCtsFlow = false, m_parityChecking = false;
};
