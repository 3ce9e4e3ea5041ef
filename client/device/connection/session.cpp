/*
 * Holds the transmitter, its tag and the client database, and answers the questions of screens and
 * groups from them. The transmitter and the tag lie behind a lock, and their getters hand out
 * copies: a caller's shared pointer keeps the transmitter alive even if another thread replaces it
 * meanwhile. Without a transmitter, the methods answer with neutral values.
 */
#include "client/device/connection/session.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/proxyserver.h"
#include "client/device/connection/transmitter.h"
#include "client/texts/clienttexts.h"
#include "shared/qorstore/clientdatabase.h"

// The cast isn't checked, so the current connection has to be a DeviceSession.
DeviceSession& Session() { return static_cast<DeviceSession&>(CurrentConnection()); }
DeviceSession::DeviceSession() {
    SetErrorServer(&GetProxyServer());
    SetResourceHandle(&ClientTexts);
}
DeviceSession::~DeviceSession() {
    // Before the transmitter goes, so that the workers don't outlast it.
    StopWorkers();
    DeleteTransmitter();
}
void DeviceSession::StartWorkers() {
    serverRequests.Start();
    hartHelper.Start();
}
void DeviceSession::StopWorkers() {
    requests.Close();  // who waits for the token goes on without
    serverRequests.Stop();
    hartHelper.Stop();
}

// ---- The transmitter

std::shared_ptr<QorTransmitter> DeviceSession::GetTransmitter() const {
    std::lock_guard lock(m_lock);
    return m_transmitter;
}
void DeviceSession::SetTransmitter(std::shared_ptr<QorTransmitter> t) {
    std::lock_guard lock(m_lock);
    std::swap(m_transmitter, t);  // the former one dies after the lock
}
void DeviceSession::DeleteTransmitter() {
    SetTransmitter(nullptr);
    pollingAddress = -1;
}
CString DeviceSession::GetTag() const {
    std::lock_guard lock(m_lock);
    return m_tag;
}
void DeviceSession::SetTag(const CString& tag) {
    std::lock_guard lock(m_lock);
    m_tag = tag;
}
int DeviceSession::GetDeviceTypeCode() const {
    const auto t = GetTransmitter();
    // The -1 here and in GetSoftwareRevision means that there is no transmitter; as a revision it
    // also fails any test for a minimum.
    return t ? t->GetDeviceTypeCode() : -1;
}
int DeviceSession::GetSoftwareRevision() const {
    const auto t = GetTransmitter();
    return t ? t->GetSoftwareRevision() : -1;
}
bool DeviceSession::IsEnabled(Option option) const {
    const auto t = GetTransmitter();
    return t && t->Has(option);
}
// The transmitter gets the option as it is, the database with one exception: for a Brent over HART
// the batcher stays off there. So Has(Option::DiscreteBatcher) can be true while the database
// treats it as disabled.
void DeviceSession::Enable(Option option, bool on) {
    if (const auto t = GetTransmitter()) t->SetOption(option, on);
    const bool hidden =
        option == Option::DiscreteBatcher && IsHartProtocol() && GetDeviceTypeCode() == DeviceType::Brent;
    if (m_database) m_database->Enable(option, on && !hidden);
}
void DeviceSession::SetUSP(bool on) {
    m_isServicePort = on;
    if (m_database) m_database->SetUSP(on);
}

// ---- The client database

void DeviceSession::SetClientDatabase(std::unique_ptr<ClientDatabase> database) { m_database = std::move(database); }
void DeviceSession::CloseDatabases() {
    if (m_database) m_database->Close();
}
bool DeviceSession::Find(std::wstring_view table, std::wstring_view field, int key, CString& text) const {
    return m_database && m_database->IsOpen() && m_database->GetFieldValue(table, field, key, text);
}
bool DeviceSession::FindDataItem(const CString& shortName, std::wstring_view field, CString& text) const {
    return m_database && m_database->IsOpen() && m_database->GetFieldValue(L"DataItems", field, shortName, text);
}

// ---- For the groups

bool DeviceSession::IsHart() const { return GetProxyServer().IsHart(); }
CComPtr<IOPCServer> DeviceSession::GetServer() const { return GetProxyServer().GetServer(); }
bool DeviceSession::FindHartDeviceAnew() { return GetProxyServer().FindHartDeviceAnew(); }
void DeviceSession::Queue(std::unique_ptr<ServerData> data) {
    // Pushed before the message is posted, so that the worker finds the data when it wakes.
    requests.Push(std::move(data));
    serverRequests.PostThreadMessage(TM_PROCESS_SERVER_DATA);
}
ModelFacts DeviceSession::GetModel() const {
    const auto t = GetTransmitter();
    return t ? factsOf(t->GetDeviceTypeCode(), t->GetSoftwareRevision()) : ModelFacts{};
}
bool DeviceSession::HasVariable(int code) const {
    CString name;
    return Find(L"ProcessVariable", L"Name", code, name);
}
int DeviceSession::GetCurveWriteDelay() const {
    const auto t = GetTransmitter();
    return t ? t->GetCurveWriteDelay() : 0;
}
int DeviceSession::GetFloatByteOrder() const {
    const auto t = GetTransmitter();
    // With no transmitter the order is taken to be 1.
    return t ? t->GetFloatByteOrder() : 1;
}
DWORD DeviceSession::RenewFloatByteOrder(int trustMs) {
    const auto t = GetTransmitter();
    // With no transmitter there is nothing to renew, and that counts as success.
    return t ? t->RenewFloatByteOrder(std::chrono::milliseconds(trustMs)) : 0;
}
bool DeviceSession::HasDataItem(const CString& shortName) const {
    // Only an open database can deny an item. Without one every item counts as present, the
    // opposite of Find, which then finds nothing.
    return !m_database || !m_database->IsOpen() || IsListedDataItem(shortName);
}
// The row's number is the key, and the protocol chooses the column. A missing row gives an empty
// ID, which ReadItem and WriteItem of the proxy server answer with an error.
CString DeviceSession::GetOpcItemId(Opc row) const {
    CString id;
    if (!Find(L"OpcItemId", IsHartProtocol() ? L"Hart_ItemName" : L"Modbus_ItemName", int(row), id)) return {};
    return TranslateItemId(id);
}
// Item IDs in the database name a neutral section, which is replaced by the connected model's own.
// If that is "X", "COM1.Specific_GenericTransmitter.Y" becomes "COM1.X.Y". Other IDs, and all of
// them without a transmitter, come back unchanged.
CString DeviceSession::TranslateItemId(const CString& itemId) const {
    static constexpr std::wstring_view kNeutral = L"COM1.Specific_GenericTransmitter";
    const auto t = GetTransmitter();
    if (!t || !itemId.starts_with(kNeutral)) return itemId;
    return L"COM1." + t->GetSpecificSection() + itemId.substr(kNeutral.size());
}
