// The items that a server offers.
#pragma once
#include "platform/opc/tag.h"
#include <map>
#include <mutex>

class CDatabase;
class COPCConfiguration;

/// Offers further items below every node of its class: "COM1.BaudRate".
class COPCClassBranch {
public:
    virtual ~COPCClassBranch() = default;
    virtual std::shared_ptr<COPCTag> CreateTag(COPCMemoryNode&, const CString& property) const = 0;
};
/// The serial settings of a port.
class COPCPortClassBranch : public COPCClassBranch {
public:
    std::shared_ptr<COPCTag> CreateTag(COPCMemoryNode&, const CString& property) const override;
};

class COPCMemoryAS : public std::enable_shared_from_this<COPCMemoryAS> {
public:
    COPCMemoryAS();
    COPCMemoryAS(const COPCMemoryAS&) = delete;
    virtual ~COPCMemoryAS();

    COPCMemoryFolder& GetRoot() { return m_root; }
    /// The branch of that path; an empty one is the root. Null when there is none.
    COPCMemoryBranch* FindBranch(std::wstring_view itemID);
    COPCMemoryDataItem* FindItem(std::wstring_view itemID);
    /// The item's tag, made when nobody uses it yet. OPC_E_INVALIDITEMID for an empty ID, OPC_E_UNKNOWNITEMID, or
    /// what the tag says against the item.
    HRESULT GetTag(const CString& itemID, std::shared_ptr<COPCTag>& tag);

    void AddClassBranch(const CString& name, std::unique_ptr<COPCClassBranch>);
    void SetNodeClass(COPCMemoryNode&, const CString& className);

    /// Loads the tree. Saving isn't known: E_NOTIMPL.
    virtual HRESULT DBExchange(CDatabase&, bool save, COPCConfiguration&) = 0;

protected:
    virtual std::shared_ptr<COPCMemoryTag> CreateTag() const { return std::make_shared<COPCMemoryTag>(); }

private:
    COPCMemoryFolder m_root;
    std::map<CString, std::unique_ptr<COPCClassBranch>> m_classes;
    std::map<COPCMemoryNode*, COPCClassBranch*> m_nodeClasses;
    std::mutex m_tagLock;
};
