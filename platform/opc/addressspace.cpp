/*
 * Finds the nodes behind item IDs and hands out tags for them. GetTag searches the tree first and
 * shares one tag among the users of an item. When the tree has no such item, FindClassTag takes
 * the part behind the last dot as a property of the node before it, and the class set for that
 * node makes a read-only tag. Classes are registered by name in m_classes, and SetNodeClass links
 * a node's address to one of them.
 */
#include "platform/opc/addressspace.h"
#include "platform/base/time.h"
#include "platform/com/opctypes.h"

namespace {
using Get = VARIANT (*)(const COPCSerialPort&);
// One setting that a port offers. The type is announced as the canonical type, so it must be the
// one that get puts into its VARIANT.
struct PortProperty {
    std::wstring_view name;
    VARTYPE type;
    Get get;
};
// Widens the byte to 16 bits, as the VT_I2 in the table demands.
VARIANT Short(BYTE value) { return VARIANT(std::int16_t(value)); }
constexpr PortProperty kPortProperties[] = {
    {L"FileName", VT_BSTR, [](const COPCSerialPort& p) { return VARIANT(p.GetPortName()); }},
    {L"BaudRate", VT_I4, [](const COPCSerialPort& p) { return VARIANT(LONG(p.GetBaudRate())); }},
    {L"ByteSize", VT_I2, [](const COPCSerialPort& p) { return Short(p.GetByteSize()); }},
    {L"ParityScheme", VT_I2, [](const COPCSerialPort& p) { return Short(p.GetParityScheme()); }},
    {L"RtsControl", VT_I2, [](const COPCSerialPort& p) { return Short(p.GetRtsControl()); }},
    {L"StopBits", VT_I2, [](const COPCSerialPort& p) { return Short(p.GetStopBits()); }},
    {L"OutxCtsFlow", VT_BOOL, [](const COPCSerialPort& p) { return VARIANT(p.GetOutxCtsFlow()); }},
    {L"ParityChecking", VT_BOOL, [](const COPCSerialPort& p) { return VARIANT(p.GetParityChecking()); }},
};

// A tag for one setting, answered from the port object without any device. It refers to the port
// by reference, so m_owner must hold the address space for as long as the tag lives. The property
// rows are constants and outlive it anyway.
class COPCPortClassTag : public COPCTag {
public:
    COPCPortClassTag(std::shared_ptr<const COPCMemoryAS> owner, const COPCSerialPort& port,
                     const PortProperty& property)
        : m_owner(std::move(owner)), m_port(port), m_property(property) {
        // Gives the cache a value before the first Read. Now uses m_port and m_property, which are
        // set by this point.
        SetCache(Now());
    }
    CString GetItemID() const override { return m_port.GetItemID() + L"." + CString(m_property.name); }
    DWORD GetAccessRights() const override { return OPC_READABLE; }
    VARTYPE GetCanonicalDataType() const override { return m_property.type; }
    bool IsSimulated() const override { return true; }  // no device has to be asked
    HRESULT Read(COPCReadOperation&, COPCValue& value) override {
        value = Now();
        return S_OK;
    }
    HRESULT Write(COPCWriteOperation&, const VARIANT&) override { return OPC_E_BADRIGHTS; }

private:
    COPCValue Now() const { return {CoFileTimeNow(), OPC_QUALITY_GOOD, m_property.get(m_port)}; }
    std::shared_ptr<const COPCMemoryAS> m_owner;
    const COPCSerialPort& m_port;
    const PortProperty& m_property;
};
}  // namespace

std::shared_ptr<COPCTag> COPCPortClassBranch::CreateTag(std::shared_ptr<const COPCMemoryAS> owner,
                                                        const COPCMemoryNode& node, std::wstring_view property) const {
    // A node that isn't a port gives null here, and then no property fits. Names are compared
    // exactly, so "baudrate" finds nothing.
    const auto* port = dynamic_cast<const COPCSerialPort*>(&node);
    for (const PortProperty& p : kPortProperties)
        if (port && p.name == property) return std::make_shared<COPCPortClassTag>(std::move(owner), *port, p);
    return nullptr;
}

COPCMemoryAS::COPCMemoryAS() { AddClassBranch(L"Port", std::make_unique<COPCPortClassBranch>()); }

void COPCMemoryAS::AddClassBranch(const CString& name, std::unique_ptr<COPCClassBranch> branch) {
    // m_nodeClasses holds plain pointers to these branches, so a name must not get a new branch
    // once nodes use it.
    m_classes[name] = std::move(branch);
}

void COPCMemoryAS::SetNodeClass(const COPCMemoryNode& node, const CString& className) {
    // An unknown class name is passed over, and the node keeps the class it had, if any.
    if (const auto found = m_classes.find(className); found != m_classes.end())
        m_nodeClasses[&node] = found->second.get();
}

COPCMemoryDataItem* COPCMemoryAS::FindItem(std::wstring_view itemID) const {
    return dynamic_cast<COPCMemoryDataItem*>(m_root.Find(itemID, true));
}

const COPCMemoryBranch* COPCMemoryAS::FindBranch(std::wstring_view itemID) const {
    return itemID.empty() ? &m_root : dynamic_cast<const COPCMemoryBranch*>(m_root.Find(itemID, false));
}

HRESULT COPCMemoryAS::GetTag(std::wstring_view itemID, std::shared_ptr<COPCTag>& tag) {
    tag = nullptr;
    if (itemID.empty()) return OPC_E_INVALIDITEMID;
    COPCMemoryDataItem* item = FindItem(itemID);
    if (!item) {
        tag = FindClassTag(itemID);
        return tag ? S_OK : OPC_E_UNKNOWNITEMID;
    }
    // Held from the look at m_tag until the new tag is stored, so that two callers can't make two
    // tags for one item.
    std::lock_guard held(m_tagLock);
    // The item doesn't keep its tag alive: when the last user lets go, lock gives null and a new
    // one is made.
    if ((tag = item->m_tag.lock())) return S_OK;
    std::vector<COPCMemoryNode*> path;
    // Climbs from the item and puts each parent in front, leaving out the root: item C in A.B
    // gives A, B, C.
    for (COPCMemoryNode* node = item; node != &m_root; node = node->GetParent()) path.insert(path.begin(), node);
    const std::shared_ptr<COPCMemoryTag> made = CreateTag();
    // shared_from_this requires that the address space itself is held by a shared_ptr.
    made->m_addressSpace = shared_from_this();
    if (const HRESULT h = made->Initialize(path); FAILED(h)) return h;
    // Stored after Initialize has succeeded; after a failure tag stays null and the next call
    // tries afresh.
    item->m_tag = tag = made;
    return S_OK;
}

std::shared_ptr<COPCTag> COPCMemoryAS::FindClassTag(std::wstring_view itemID) {
    // "Line.COM1.BaudRate" splits into the node "Line.COM1" and the property "BaudRate".
    const auto dot = itemID.rfind(L'.');
    if (dot == itemID.npos) return nullptr;
    const COPCMemoryNode* node = m_root.Find(itemID.substr(0, dot), false);
    const auto found = m_nodeClasses.find(node);
    // Covers a missing node as well: SetNodeClass takes references, so null is never a key. Unlike
    // items, these tags are made anew on each call.
    if (found == m_nodeClasses.end()) return nullptr;
    return found->second->CreateTag(shared_from_this(), *node, itemID.substr(dot + 1));
}
