/*
 * Lets a client walk the address space, list names and ask for the properties of items. The
 * browser keeps one position in the tree, with null for the root; ChangeBrowsePosition moves it,
 * and the listings start from it. Wanted filters what they find by name pattern, data type and
 * access rights. The property methods take whole item IDs, whatever the position, and work on the
 * tag that the address space gives them. Value, quality and time stamp are read together from the
 * device, other properties one by one from the tag.
 */
#include "platform/opc/browser.h"
#include "platform/opc/addressspace.h"
#include <algorithm>

namespace {
// GetItemProperties tests for the first three as one range, so they must stay consecutive.
constexpr DWORD kValue = 2, kQuality = 3, kTimeStamp = 4, kScanRate = 6;

/// "[...]" at the start of the pattern against one character. The pattern is left behind it.
bool MatchesList(std::wstring_view& pattern, wchar_t c) {
    // The search starts behind the "[", so "[]" is an empty list that fits nothing and "[!]" fits
    // any character. Without a "]" the list runs to the end of the pattern.
    const auto end = std::min(pattern.find(L']', 1), pattern.size());
    std::wstring_view list = pattern.substr(1, end - 1);
    pattern.remove_prefix(std::min(end + 1, pattern.size()));
    const bool inverted = list.starts_with(L'!');
    if (inverted) list.remove_prefix(1);
    bool found = false;
    while (!list.empty()) {
        // A range takes three characters, so a "-" at the end of the list stands for itself.
        // "[0-9A]" is read as the range 0 to 9 and then the single A.
        const bool range = list.size() > 2 && list[1] == L'-';
        found = found || (range ? c >= list[0] && c <= list[2] : c == list[0]);
        list.remove_prefix(range ? 3 : 1);
    }
    return found != inverted;
}

// Compares from left to right and, on a mismatch, returns to the last "*" and lets it swallow one
// more character. Going back to earlier stars is never needed. "*ab" against "aab": "a" fits, "b"
// meets "a", so the try starts again at the second "a" and succeeds. Each return shortens retry,
// which ends the loop.
bool Matches(std::wstring_view pattern, std::wstring_view text) {
    std::wstring_view afterStar, retry;  // behind the last "*", and where its text may begin next
    bool hasStar = false;
    while (true) {
        if (pattern.starts_with(L'*')) {
            pattern.remove_prefix(1);
            afterStar = pattern;
            retry = text;
            hasStar = true;
            continue;
        }
        // Both must be used up together; a rest on either side counts as a mismatch below.
        if (pattern.empty() && text.empty()) return true;
        bool fits = !pattern.empty() && !text.empty();
        if (fits && pattern[0] == L'[') {
            fits = MatchesList(pattern, text[0]);
        } else if (fits) {
            const wchar_t p = pattern[0], c = text[0];
            // Case matters. "#" fits a digit and, through p == c, also itself.
            fits = p == L'?' || p == c || (p == L'#' && c >= L'0' && c <= L'9');
            pattern.remove_prefix(1);
        }
        if (fits) {
            text.remove_prefix(1);
        } else if (hasStar && !retry.empty()) {
            retry.remove_prefix(1);
            // The failed comparison may already have used up part of the pattern, so it is taken
            // from afterStar again.
            pattern = afterStar;
            text = retry;
        } else {
            return false;
        }
    }
}

// The conditions of one listing. It refers to the caller's filter and mustn't outlive it. VT_EMPTY
// and access rights of 0 set no condition; otherwise one common bit of the rights is enough, so
// asking for readable or writable also finds an item that can just be read.
struct Wanted {
    const CString& filter;
    VARTYPE type;
    DWORD accessRights;
    bool operator()(const COPCMemoryDataItem& item) const {
        return (type == VT_EMPTY || item.GetCanonicalDataType() == type) &&
               (accessRights == 0 || (item.GetAccessRights() & accessRights)) && Fits(item.GetName());
    }
    bool Fits(const CString& name) const { return filter.empty() || Matches(filter, name); }
};

// Goes down through the branches and collects the whole IDs of the items. The filter is tried on
// an item's own name, not on its path, and branches are entered whether their names fit or not.
void AddItemsBelow(const COPCMemoryBranch& branch, const CString& path, const Wanted& wanted,
                   std::vector<CString>& names) {
    for (const auto& child : branch.GetChildren()) {
        // Without this case, items directly below the root would get a leading dot.
        const CString id = path.empty() ? child->GetName() : path + L"." + child->GetName();
        if (const auto* below = dynamic_cast<const COPCMemoryBranch*>(child.get()))
            AddItemsBelow(*below, id, wanted, names);
        else if (wanted(static_cast<const COPCMemoryDataItem&>(*child)))
            names.push_back(id);
    }
}
}  // namespace

const COPCMemoryBranch& COPCBrowser::GetPosition() const {
    // Guards the pointer, not the branch it leads to; the reference is used after the lock is
    // released.
    std::lock_guard held(m_positionLock);
    return m_position ? *m_position : GetComponent().GetAddressSpace().GetRoot();
}

HRESULT COPCBrowser::QueryOrganization(OPCNAMESPACETYPE& type) {
    type = OPC_NS_HIERARCHIAL;
    return S_OK;
}

HRESULT COPCBrowser::ChangeBrowsePosition(OPCBROWSEDIRECTION direction, const CString& name) {
    const COPCMemoryBranch& from = GetPosition();
    const COPCMemoryBranch* to = nullptr;
    switch (direction) {
        case OPC_BROWSE_UP:
            to = from.GetParent();
            // At the root going up is E_FAIL, while a name that isn't found, or an unknown
            // direction, ends in E_INVALIDARG. Either way the position stays as it was.
            if (!to) return E_FAIL;
            break;
        case OPC_BROWSE_DOWN:
            to = from.FindBranch(name);
            break;
        case OPC_BROWSE_TO:
            // An empty name leads back to the root.
            to = GetComponent().GetAddressSpace().FindBranch(name);
            break;
    }
    if (!to) return E_INVALIDARG;
    std::lock_guard held(m_positionLock);
    m_position = to;
    return S_OK;
}

HRESULT COPCBrowser::BrowseOPCItemIDs(OPCBROWSETYPE type, const CString& filter, VARTYPE dataType, DWORD accessRights,
                                      std::vector<CString>& names) {
    names.clear();
    const COPCMemoryBranch& position = GetPosition();
    const Wanted wanted{filter, dataType, accessRights};
    if (type == OPC_FLAT) {
        AddItemsBelow(position, position.GetItemID(), wanted, names);
    } else if (type == OPC_BRANCH || type == OPC_LEAF) {
        for (const auto& child : position.GetChildren()) {
            const auto* item = dynamic_cast<const COPCMemoryDataItem*>(child.get());
            // Data type and access rights apply to items alone; a branch is tested by its name.
            if (type == OPC_LEAF ? item && wanted(*item) : !item && wanted.Fits(child->GetName()))
                names.push_back(child->GetName());
        }
    } else {
        return E_INVALIDARG;
    }
    // An empty list is a success of its own kind, S_FALSE.
    return names.empty() ? S_FALSE : S_OK;
}

HRESULT COPCBrowser::GetItemID(const CString& name, CString& itemID) {
    const COPCMemoryBranch& position = GetPosition();
    // An empty name means the position itself. Otherwise an item here goes before a branch of the
    // same name, and both go before a whole ID.
    const COPCMemoryNode* node = name.empty() ? &position : position.FindLeaf(name);
    if (!node) node = position.FindBranch(name);
    if (!node) node = GetComponent().GetAddressSpace().FindItem(name);  // a flat browse has whole IDs already
    if (!node) return E_INVALIDARG;
    itemID = node->GetItemID();
    return S_OK;
}

HRESULT COPCBrowser::BrowseAccessPaths(const CString& itemID, std::vector<CString>& paths) {
    std::shared_ptr<COPCTag> tag;
    paths.clear();
    const HRESULT h = GetComponent().GetAddressSpace().GetTag(itemID, tag);
    // The tag is fetched just to report a bad ID; for a good one the list stays empty.
    return FAILED(h) ? h : S_FALSE;
}

HRESULT COPCBrowser::QueryAvailableProperties(const CString& itemID, std::vector<DWORD>& ids,
                                              std::vector<CString>& descriptions, std::vector<VARTYPE>& dataTypes) {
    std::shared_ptr<COPCTag> tag;
    if (const HRESULT h = GetComponent().GetAddressSpace().GetTag(itemID, tag); FAILED(h)) return h;
    std::vector<COPCProperty> properties = tag->GetProperties();
    // The scan rate belongs to the server and not to the tag, so it is added here, and the sort
    // puts it in its place by ID.
    properties.push_back({kScanRate, L"Server Scan Rate", VT_R4});
    std::sort(properties.begin(), properties.end(), [](const auto& a, const auto& b) { return a.id < b.id; });
    for (const COPCProperty& p : properties) {
        ids.push_back(p.id);
        descriptions.push_back(p.name);
        dataTypes.push_back(p.type);
    }
    return S_OK;
}

HRESULT COPCBrowser::GetItemProperties(const CString& itemID, std::span<const DWORD> ids, std::vector<VARIANT>& data,
                                       std::vector<HRESULT>& errors) {
    // Sized before the tag is looked up, so each answer can go to the place of its ID, and a bad
    // item ID still leaves both lists in full length.
    data.assign(ids.size(), {});
    errors.assign(ids.size(), S_OK);
    std::shared_ptr<COPCTag> tag;
    if (const HRESULT h = GetComponent().GetAddressSpace().GetTag(itemID, tag); FAILED(h)) return h;

    std::vector<COPCItem> live;  // one request for all three
    // Where each entry of live belongs in the answer: the IDs 3, 6, 4 give two live entries with
    // the places 0 and 2, since 6 is answered at once.
    std::vector<std::size_t> places;
    for (std::size_t i = 0; i < ids.size(); ++i) {
        if (ids[i] == kScanRate) {
            data[i] = VARIANT(float(GetComponent().GetSettings().minUpdateRate));
        } else if (ids[i] >= kValue && ids[i] <= kTimeStamp) {
            const OPCSource source = ids[i] == kValue     ? OPCSource::Value
                                     : ids[i] == kQuality ? OPCSource::Quality
                                                          : OPCSource::TimeStamp;
            live.push_back({tag, 0, ids[i] == kQuality ? VT_I2 : VT_EMPTY, source});
            places.push_back(i);
        } else {
            errors[i] = tag->GetProperty(ids[i], data[i]);
        }
    }
    if (!live.empty()) {
        std::vector<OPCITEMSTATE> states;
        std::vector<HRESULT> results;
        const HRESULT h = ReadDevice(GetComponent().GetScanner(), live, states, results);
        for (std::size_t i = 0; i < live.size(); ++i) {
            // A failure of the whole request goes to each of its IDs, and results isn't touched
            // then. Other success codes become S_OK.
            errors[places[i]] = FAILED(h) ? h : FAILED(results[i]) ? results[i] : S_OK;
            if (SUCCEEDED(errors[places[i]])) data[places[i]] = std::move(states[i].vDataValue);
        }
    }
    // S_FALSE tells the caller to look through errors, where at least one ID failed.
    return std::any_of(errors.begin(), errors.end(), FAILED) ? S_FALSE : S_OK;
}

HRESULT COPCBrowser::LookupItemIDs(const CString& itemID, std::span<const DWORD> ids, std::vector<CString>& itemIDs,
                                   std::vector<HRESULT>& errors) {
    std::shared_ptr<COPCTag> tag;
    if (const HRESULT h = GetComponent().GetAddressSpace().GetTag(itemID, tag); FAILED(h)) return h;
    itemIDs.assign(ids.size(), {});
    errors.assign(ids.size(), E_FAIL);  // no property is an item of its own
    // The item ID was good, but each entry of errors is a failure, hence not S_OK.
    return S_FALSE;
}
