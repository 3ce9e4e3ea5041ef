/*
 * Answers questions about the connected transmitter from two sources: facts fixed by model and
 * revision, and what the monitor group has read. Questions to the group go through Ask, which puts
 * a fallback in place of an answer when there is no group, so the callers work before
 * CreateMonitorGroup too. Options read from the device go out through the session and are then
 * read back from m_options. Options and byte order are atomic and may be touched from several
 * threads.
 */
#include "client/device/connection/transmitter.h"
#include "client/device/connection/texts.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/group/selection.h"
#include "client/device/kinds/connectgroups.h"
#include "client/device/kinds/labelgroups.h"
#include "client/device/kinds/options.h"
#include "shared/qorstore/clientdatabase.h"
#include <bit>

// The model is kept by reference and must outlive this object. An Ostra keeps the 100 for good, as
// the byte order functions below never ask it.
QorTransmitter::QorTransmitter(const Model& model, int softwareRevision, int ceqNumber)
    : m_model(model),
      m_softwareRevision(softwareRevision),
      m_ceqNumber(ceqNumber),
      m_floatByteOrder(model.line == Family::Ostra ? 100 : 1) {}
// Defined here because the header only declares the group classes, and unique_ptr needs them
// complete to delete them.
QorTransmitter::~QorTransmitter() = default;

void QorTransmitter::SetOption(Option option, bool on) {
    // The option's number is its bit position: number 3 gives mask 8. It must stay below 32.
    const DWORD bit = 1u << int(option);
    on ? m_options |= bit : m_options &= ~bit;
}

// ---- Texts

CString QorTransmitter::GetModelNameOfType(int deviceType) {
    CString name;
    Session().Find(L"Transmitter", L"Name", deviceType, name);
    return name;
}
CString QorTransmitter::GetModelName() const {
    const CString name = GetModelNameOfType(m_model.type);
    // A Heron shares its type code with another model, so the table can't tell them apart. An
    // empty name stays empty.
    return !name.empty() && IsHeron() ? LoadString(IDS_HERON) : name;
}
CString QorTransmitter::GetConfigFileKey() const {
    CString name;
    if (IsHeron())
        name = LoadString(IDS_HERON);
    else
        Session().Find(L"Transmitter", L"DefaultDownloadName", m_model.type, name);
    return L"ConfigFile." + name + (IsHartProtocol() ? L".HART" : L".MODBUS");
}
CString QorTransmitter::GetRevisionText() const {
    // Equal numbers mean that the version is in tenths as well: 38 gives "3.8x". Otherwise 382
    // gives "3.8x" over HART and "3.82" over Modbus.
    if (m_softwareVersion == m_softwareRevision) return Format(L"%#1.1fx", m_softwareRevision / 10.0);
    const double version = m_softwareVersion / 100.0;
    return IsHartProtocol() ? Format(L"%#1.1fx", version) : Format(L"%#1.2f", version);
}
CString QorTransmitter::GetCoreRevisionText() const {
    // Over HART only a later transmitter without the enhanced core gets past this. The enhanced
    // core's revision is in hundredths (412 is "4.12"), the others' in tenths (32 is "3.2x").
    const bool notOverHart = HasEnhancedCore() || !IsLaterGeneration();
    if ((IsHartProtocol() && notOverHart) || IsOstra() ||
        (m_model.type == DeviceType::Pike && Has(Option::FrequencyInputOnly)))
        return LoadString(&ClientTexts, IDS_NOT_AVAILABLE);
    return HasEnhancedCore() ? Format(L"%.2f", m_coreSoftwareRevision / 100.0)
                             : Format(L"%.1fx", m_coreSoftwareRevision / 10.0);
}
CString QorTransmitter::GetSpecificSection() const { return CString(m_model.branch.begin(), m_model.branch.end()); }
CString QorTransmitter::GetDensityFactorName() const {
    const bool k3 = IsOstra() && !(Is("Tarn Ulme") && m_softwareRevision >= 36);
    return LoadString(k3 ? IDS_K3 : IDS_FD);
}
CString QorTransmitter::GetPeriodUnitsText() const { return LoadString(IsOstra() ? IDS_CYCLES : IDS_SECONDS); }
CString QorTransmitter::GetFirstOutputLabel() const {
    // Revisions are in tenths: 4.4 still gets "mA 1", 4.5 gets "Var1".
    const bool numbered = (IsLarkKavik() || m_model.line == Family::None) && m_softwareRevision <= 44;
    return LoadString(numbered ? IDS_MA1 : IDS_VAR1);
}

// ---- Numbers

static constexpr float kReleaseOutput = std::bit_cast<float>(0x7FA00000);  // "not used" over HART

// The Tarn's value is a NaN: it can be written, but a comparison with == never finds it.
float QorTransmitter::GetUnfixValue() const { return m_model.type == DeviceType::Tarn ? kReleaseOutput : 0; }
float QorTransmitter::GetUnfixFrequencyValue() const {
    return IsHartProtocol() && m_softwareRevision < 30 ? 0 : GetUnfixValue();
}
void QorTransmitter::GetAddlStatusItem(CString& itemId, int& mask) const {
    // Set first, so that the models that leave early return an empty id and the negative mask.
    itemId.clear();
    mask = -1;
    if (m_model.type == DeviceType::Wend || m_model.type == DeviceType::Tarn) return;
    // Sorn is tested before the generation, which would otherwise choose its byte. A later
    // transmitter gets byStatus14 with mask 8.
    const auto [byte, bit] = m_model.type == DeviceType::Sorn ? std::pair(L"byStatus03", 0x10)
                             : IsLaterGeneration()            ? std::pair(L"byStatus14", 0x08)
                                                              : std::pair(L"byStatus15", 0x04);
    itemId = CString(L"COM1.Common.C048_ReadAddlTransmitterStatus.") + byte;
    mask = bit;
}
int QorTransmitter::GetCurveWriteDelay() const {
    return m_softwareRevision < 34 && m_model.type != DeviceType::Cobalt && m_model.type != DeviceType::Nickel ? 650
                                                                                                               : 0;
}
bool QorTransmitter::HasStandardCore() const {
    // A core type of 0 means that none was told; the generation then decides.
    return m_coreDeviceType ? m_coreDeviceType == DeviceType::Cobalt : !IsLaterGeneration();
}
int QorTransmitter::GetFingerPrintDelay() const {
    return HasEnhancedCore() || m_softwareRevision >= 34 || m_model.type == DeviceType::Cobalt ? 200 : 2000;
}

// ---- From the monitor group

QorGroup* QorTransmitter::GetMonitorGroup() const { return m_monitor.get(); }
DWORD QorTransmitter::CreateMonitorGroup() {
    // The group stays in place even when Start returns an error, so later questions still reach
    // it.
    m_monitor = MonitorGroup::CreateGroup();
    return m_monitor->Start({}, false);
}
DWORD QorTransmitter::RefreshMonitorGroup() {
    QorGroup* group = GetMonitorGroup();
    if (!group) return QOR_E_NOT_SUPPORTED;
    const bool isStatus = LineUse::GivesWay();  // else the transfer itself wants to know the options
    // A table read, or a transfer during a status read, leaves time only for the items whose
    // values are required.
    if (LineUse::IsUnderWay(Need::Table) || (isStatus && LineUse::IsUnderWay(Need::Transfer))) {
        std::vector<ClientSideItem*> shown;
        for (const auto& item : Select(*group, [](ClientSideItem& i) { return i.isValueRequired; }))
            shown.push_back(item.get());
        // Success ends here with the other items unread. With no such item, or after a failure,
        // the full read below decides the result.
        if (!shown.empty() && !group->ReadItems(shown)) return 0;
    }
    return group->ReadEachItem(QorGroup::Missing::IsMarked);
}
/// What the monitor group answers, or `otherwise` without one.
template <class R>
static R Ask(QorGroup* group, R (IMonitor::*question)(), std::type_identity_t<R> otherwise) {
    // The cast gives null both for no group and for one that isn't a monitor. type_identity_t
    // keeps the fallback out of the deduction, so it converts to the answer's type.
    auto* monitor = dynamic_cast<IMonitor*>(group);
    return monitor ? (monitor->*question)() : otherwise;
}
/// The same for answers with a result code.
template <class R>
static R Ask(QorGroup* group, DWORD (IMonitor::*question)(R*), R otherwise) {
    auto* monitor = dynamic_cast<IMonitor*>(group);
    R answer = otherwise;
    // A nonzero result code discards the answer, even if something was written to it.
    return monitor && !(monitor->*question)(&answer) ? answer : otherwise;
}
int QorTransmitter::GetFaultStatus() const {
    return Ask(GetMonitorGroup(), &IMonitor::GetFaultStatus, StatusCode::FaultUnknown);
}
int QorTransmitter::GetUpdateRateStatus() const {
    return Ask(GetMonitorGroup(), &IMonitor::GetUpdateRateStatus, StatusCode::RateNotApplicable);
}
int QorTransmitter::GetConnectionStatus() const {
    return Ask(GetMonitorGroup(), &IMonitor::GetConnectionStatus, StatusCode::Disconnected);
}
int QorTransmitter::GetChannelBAssignment() const {
    const int code = Ask(GetMonitorGroup(), &IMonitor::GetChannelBAssignment, -1);
    if (code >= 0) return code;
    const int type = m_model.type;
    // Without an answer, these types still have a known channel B; others return the -1.
    const bool fixed = type == DeviceType::Brent ||
                       ((type == DeviceType::Larki || type == DeviceType::Larka) && !Has(Option::DensityOnlyDevice));
    return fixed ? +ChannelType::FrequencyOutput : code;
}
int QorTransmitter::GetChannelCAssignment() const {
    // Here the monitor isn't asked, but it must exist: without one the answer is -1, as for the
    // other models.
    if (GetMonitorGroup() && m_model.type == DeviceType::Brent && IsHartProtocol()) return ChannelType::FrequencyOutput;
    return Ask(GetMonitorGroup(), &IMonitor::GetChannelCAssignment, -1);
}
int QorTransmitter::ReadFeatureKeyCode() const {
    constexpr int kApi = KeyBitOf(Option::API);
    const int present = int(m_options), key = Ask(GetMonitorGroup(), &IMonitor::GetFeatureKeyBits, present);
    // The bits that the key can vouch for. Over HART the API bit may not be among them, and is
    // then taken from the options; other untold bits come out as 0. Say kApi is 4, told 3, key 5
    // and present 6: the result is 1 | 4 = 5.
    const int told = KeyBitsOf(m_model.type) & ~(IsHartProtocol() && !IsApiInFeatureKey() ? kApi : 0);
    return (key & told) | (present & kApi & ~told);
}
int QorTransmitter::GetFloatByteOrder() const {
    if (!IsOstra())
        m_floatByteOrder = Ask(GetMonitorGroup(), &IMonitor::GetFloatingPointByteOrder, m_floatByteOrder.load());
    return m_floatByteOrder;
}
int QorTransmitter::ReadFloatByteOrder() {
    if (!IsOstra() && !IsHartProtocol())
        m_floatByteOrder = Ask(GetMonitorGroup(), &IMonitor::ReadFloatingPointByteOrder, kUnknownByteOrder);
    return m_floatByteOrder;
}
DWORD QorTransmitter::RenewFloatByteOrder(std::chrono::milliseconds trust) {
    if (IsOstra() || IsHartProtocol()) return 0;
    const auto now = std::chrono::steady_clock::now();
    int order = GetFloatByteOrder(), before;
    const bool isKnown = order != kUnknownByteOrder;
    // Trust holds only for the order that was last renewed; one that has changed since is read
    // again at once.
    if (isKnown && order == m_renewedByteOrder && now - m_byteOrderRenewed.load() < trust) return 0;
    do {  // another one must be told twice: the next number is written in it
        before = order;
        // A failure is passed over while an order is known and the device has never told one.
        // Without a monitor group the fallback 0 counts as success.
        if (const DWORD result = Ask(GetMonitorGroup(), &IMonitor::RenewFloatingPointByteOrder, DWORD()))
            return isKnown && !m_tellsByteOrder ? 0 : result;
        m_tellsByteOrder = true;
        order = GetFloatByteOrder();
    } while (before != kUnknownByteOrder && before != order);
    m_renewedByteOrder = order;
    // The time from before the reads, so the trust doesn't last longer for a slow line.
    m_byteOrderRenewed = now;
    return 0;
}
bool QorTransmitter::ReadGasStdVolEnabled() {
    // The present setting is the fallback, so a missing answer doesn't switch the option off. Data
    // logging below is switched off in that case.
    Session().Enable(Option::GSV, Ask(GetMonitorGroup(), &IMonitor::HasGsv, Has(Option::GSV)));
    return Has(Option::GSV);
}
bool QorTransmitter::ReadDeviceDataLoggingEnabled() {
    Session().Enable(Option::DeviceDataLogging, Ask(GetMonitorGroup(), &IMonitor::HasDeviceDataLogging, false));
    return Has(Option::DeviceDataLogging);
}
bool QorTransmitter::ReadDIAssigned() {
    Session().Enable(Option::DIAssigned,
                     Ask(GetMonitorGroup(), &IMonitor::IsDiscreteInputAssigned, Has(Option::DIAssigned)));
    return Has(Option::DIAssigned);
}
