// Finding a transmitter on the line, by its polling address or by its tag.
#include "server/core/answers.h"
#include "server/hart/serialio.h"
#include "server/hart/value.h"
#include <algorithm>

namespace {
// HartIdentity has room for 13 bytes, but 12 are enough. The six packed bytes of a tag unpack to
// eight characters.
constexpr std::size_t kIdentityBytes = 12, kPackedTag = 6;
}  // namespace

/// Goes through all addresses, most of them in vain.
bool CLoopgateSerialIO::IsSearch(const HartFrameRecord& request) const {
    // Only short frames carry a polling address, in the low four bits; the mask drops the master
    // and burst bits. 0x83 is the primary master asking address 3.
    return !(request.delimiter & kLongFrame) && (request.address[0] & 0x0F) != m_expectedAddress;
}

/// True when the transmitter did as it was asked.
bool CLoopgateSerialIO::AskIdentity(const Bytes& request, std::size_t atLeast, std::span<BYTE> data,
                                    HartFrameRecord& reply) {
    {
        // The lock covers the ledger only and is released before Exchange. ParseFrame must succeed
        // here, so the request has to be a whole one.
        std::lock_guard held(m_link);
        m_ledger.Forget(*ParseFrame(request));
    }
    // Cleared first, so that a failed exchange doesn't leave an older answer's busy for Keep to
    // report.
    m_isBusy = false;
    if (Exchange(request, WORD(atLeast), reply) != S_OK) return false;
    m_isBusy = reply.status[0] == kBusy;
    const auto given = reply.Data();
    if (reply.status[0] != 0 || given.size() < atLeast) return false;
    // A longer reply is cut to the room there is, a shorter one leaves the rest of `data` as it
    // was.
    std::copy_n(given.begin(), std::min(given.size(), data.size()), data.begin());
    return true;
}

// The order counts: command 13 goes out in a long frame, whose address comes from the identity
// just read. If either fails, nothing is returned.
std::optional<CLoopgateSerialIO::CachedIdentity> CLoopgateSerialIO::Identify(const Bytes& request) {
    CachedIdentity found;
    auto& [identity, tag] = found.replies;
    if (AskIdentity(request, kIdentityBytes, found.identity, identity) &&
        AskIdentity(BuildLongFrameCommand13(found.identity, IsPrimary()), found.tagData.size(), found.tagData, tag)) {
        found.heard = std::chrono::steady_clock::now();
        return found;
    }
    return {};
}

// Writes the cache only on success; a failure leaves the entry to the caller. Key 5 without a
// device gives "005:NODEVICE,00".
HRESULT CLoopgateSerialIO::Keep(BYTE key, const std::optional<CachedIdentity>& found) {
    m_identifyResultText = Format(L"%3.3d:NODEVICE,00", key);
    if (found) {
        m_identityCache[key] = *found;
        const std::string tag = UnpackAscii(std::span(found->tagData).first(kPackedTag));
        m_identifyResultText =
            Format(L"%3.3d:%8.8s,%2.2d", key, CString(tag.begin(), tag.end()), found->identity[IdentityDeviceType]);
    }
    // Needed after a failure too, as the caller may have erased the selected entry.
    SelectTransmitter();
    return found ? S_OK : m_isBusy ? kDeviceBusy : E_FAIL;
}

HRESULT CLoopgateSerialIO::IdentifyByPollingAddress(BYTE address) {
    if (address > 15) return E_FAIL;
    m_identifyByTagMode = false;
    // Erased before asking, so that a device that no longer answers doesn't stay known.
    m_identityCache.erase(address);
    const HRESULT hr = Keep(address, Identify(BuildShortFrameCommand0(address, IsPrimary())));
    // Set only after the exchange: until then IsSearch takes the request for a search, unless this
    // address was expected already.
    m_expectedAddress = address;
    return hr;
}

HRESULT CLoopgateSerialIO::IdentifyByTag(const CString& tag) {
    m_identifyByTagMode = true;
    m_identifyTag = ToCharacters(tag);
    return SearchTag();
}

/// A tag that nobody has says nothing against the transmitters that are known.
HRESULT CLoopgateSerialIO::SearchTag() {
    const Bytes request = BuildCommand11(m_identifyTag, IsPrimary());
    auto found = Identify(request);
    // the reply doesn't repeat the tag: it may be a late one to the search for another
    if (found && !std::ranges::equal(ParseFrame(request)->Data(), std::span(found->tagData).first(kPackedTag)))
        found.reset();
    // What a tag finds is filed under address 0, so IdentifyDevice sees it only while
    // m_pollingAddress is 0.
    return Keep(0, found);
}

HRESULT CLoopgateSerialIO::SetPollingAddress(BYTE address) {
    if (address > 15) return E_FAIL;
    m_pollingAddress = address;
    SelectTransmitter();
    return S_OK;
}

// Both addresses are built as the primary master's, so only the device makes a difference. When
// the selected one changes or goes, all devices of the node forget what they hold; a first
// selection forgets nothing.
void CLoopgateSerialIO::SelectTransmitter() {
    const auto it = m_identityCache.find(m_pollingAddress);
    std::optional<HartIdentity> now;
    if (it != m_identityCache.end()) now = it->second.identity;
    if (m_selected && (!now || LongAddress(*now, true) != LongAddress(*m_selected, true)))
        for (CLoopgateDevice* device : m_node->GetDevices()) device->Forget();
    m_selected = now;
}

HRESULT CLoopgateSerialIO::IdentifyDevice(CLoopgateDevice& device) {
    if (!m_identityCache.contains(m_pollingAddress)) {
        // Set before asking, unlike in IdentifyByPollingAddress, so that IsSearch doesn't take
        // this for a search.
        m_expectedAddress = m_pollingAddress;
        const HRESULT hr = m_identifyByTagMode ? SearchTag() : IdentifyByPollingAddress(m_pollingAddress);
        if (FAILED(hr)) return hr;
    }
    const auto known = m_identityCache.find(m_pollingAddress);
    if (known == m_identityCache.end()) return E_FAIL;  // found by its tag, but another address is selected
    device.SetIdentity(known->second.identity);
    // Passes the time at which the replies were heard, which for a cached identity may be long
    // ago.
    for (const HartFrameRecord& reply : known->second.replies) device.KeepIdentification(reply, known->second.heard);
    return S_OK;
}
