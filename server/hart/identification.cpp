// Finding a transmitter on the line, by its polling address or by its tag.
#include "server/hart/serialio.h"
#include "server/hart/value.h"
#include <algorithm>

namespace {
/// The reply's data when the transmitter did as it was asked.
bool TakeData(const HartFrameRecord& reply, std::size_t atLeast, std::span<BYTE> data) {
    const auto given = reply.Data();
    if (reply.status[0] != 0 || given.size() < atLeast) return false;
    std::copy_n(given.begin(), std::min(given.size(), data.size()), data.begin());
    return true;
}
}  // namespace

HRESULT CLoopgateSerialIO::Identify(BYTE key, const Bytes& request) {
    m_lastIdentifiedAddress = key;
    CachedIdentity found;
    HartFrameRecord reply;
    const bool answered = Exchange(request, 12, reply) == S_OK && TakeData(reply, 12, found.identity) &&
                          Exchange(BuildLongFrameCommand13(found.identity, IsPrimary()), 21, reply) == S_OK &&
                          TakeData(reply, found.tagData.size(), found.tagData);
    if (answered)
        m_identityCache[key] = found;
    else
        m_identityCache.erase(key);
    SelectTransmitter();
    return answered ? S_OK : E_FAIL;
}

HRESULT CLoopgateSerialIO::IdentifyByPollingAddress(BYTE address) {
    if (address > 15) return E_FAIL;
    m_identifyByTagMode = false;
    return Identify(address, BuildShortFrameCommand0(address, IsPrimary()));
}

HRESULT CLoopgateSerialIO::IdentifyByTag(const CString& tag) {
    m_identifyByTagMode = true;
    m_identifyTag = ToCharacters(tag);
    return Identify(0, BuildCommand11(m_identifyTag, IsPrimary()));
}

HRESULT CLoopgateSerialIO::SetPollingAddress(BYTE address) {
    if (address > 15) return E_FAIL;
    m_pollingAddress = address;
    SelectTransmitter();
    return S_OK;
}

void CLoopgateSerialIO::SelectTransmitter() {
    const auto it = m_identityCache.find(SelectedKey());
    std::optional<HartIdentity> now;
    if (it != m_identityCache.end()) now = it->second.identity;
    if (m_selected && (!now || LongAddress(*now, true) != LongAddress(*m_selected, true)))
        for (const auto& child : m_node->GetChildren())
            if (auto* device = dynamic_cast<CLoopgateDevice*>(child.get())) device->Forget();
    m_selected = now;
}

HRESULT CLoopgateSerialIO::IdentifyDevice(CLoopgateDevice& device) {
    const BYTE key = SelectedKey();
    if (!m_identityCache.contains(key)) {
        const HRESULT hr = m_identifyByTagMode ? Identify(0, BuildCommand11(m_identifyTag, IsPrimary()))
                                               : IdentifyByPollingAddress(key);
        if (FAILED(hr)) return hr;
    }
    device.SetIdentity(m_identityCache[key].identity);
    return S_OK;
}

CString CLoopgateSerialIO::GetIdentifyResult() const {
    const auto it = m_identityCache.find(m_lastIdentifiedAddress);
    if (it == m_identityCache.end()) return Format(L"%3.3d:NODEVICE,00", m_lastIdentifiedAddress);
    const std::string tag = UnpackAscii(std::span(it->second.tagData).first(6));
    return Format(L"%3.3d:%8.8s,%2.2d", m_lastIdentifiedAddress, CString(tag.begin(), tag.end()),
                  it->second.identity[IdentityDeviceType]);
}
