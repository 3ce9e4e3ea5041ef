// The items that a server offers.
#pragma once
#include "platform/opc/tag.h"
#include <map>

class CDatabase;
class COPCConfiguration;

/// Offers further items below every node of its class: "COM1.BaudRate". Browsing doesn't show them.
class COPCClassBranch {
public:
    virtual ~COPCClassBranch() = default;
    /// Null for a property that the class doesn't have. The tag keeps the owner, and with it the node.
    virtual std::shared_ptr<COPCTag> CreateTag(std::shared_ptr<const COPCMemoryAS> owner, const COPCMemoryNode&,
                                               std::wstring_view property) const = 0;
};
/// The serial settings of a port.
class COPCPortClassBranch : public COPCClassBranch {
public:
    std::shared_ptr<COPCTag> CreateTag(std::shared_ptr<const COPCMemoryAS> owner, const COPCMemoryNode&,
                                       std::wstring_view property) const override;
};

class COPCMemoryAS : public std::enable_shared_from_this<COPCMemoryAS> {
public:
    COPCMemoryAS();  ///< with the class "Port"
    COPCMemoryAS(const COPCMemoryAS&) = delete;
    virtual ~COPCMemoryAS() = default;

    COPCMemoryFolder& GetRoot() { return m_root; }
    /// An empty ID is the root. Null when there is no such branch or item.
    const COPCMemoryBranch* FindBranch(std::wstring_view itemID) const;
    COPCMemoryDataItem* FindItem(std::wstring_view itemID) const;
    /// The item's tag, made when nobody uses it yet. OPC_E_INVALIDITEMID for an empty ID, OPC_E_UNKNOWNITEMID, or what
    /// the tag says against the item.
    HRESULT GetTag(std::wstring_view itemID, std::shared_ptr<COPCTag>& tag);

    void AddClassBranch(const CString& name, std::unique_ptr<COPCClassBranch>);
    void SetNodeClass(const COPCMemoryNode&, const CString& className);

    /// Loads the tree. Saving isn't known: E_NOTIMPL.
    virtual HRESULT DBExchange(const CDatabase&, bool save, COPCConfiguration&) = 0;

protected:
    virtual std::shared_ptr<COPCMemoryTag> CreateTag() const { return std::make_shared<COPCMemoryTag>(); }

private:
    std::shared_ptr<COPCTag> FindClassTag(std::wstring_view itemID);
    COPCMemoryFolder m_root;
    std::map<CString, std::unique_ptr<COPCClassBranch>> m_classes;
    std::map<const COPCMemoryNode*, const COPCClassBranch*> m_nodeClasses;
    std::mutex m_tagLock;
};
