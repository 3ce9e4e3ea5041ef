// What happens between an open line and a transmitter object that knows its device.
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/texts.h"
#include "client/device/connection/transmitter.h"
#include "client/device/kinds/connectgroups.h"
#include "client/device/kinds/labelgroups.h"
#include "shared/qorfault/qorerror.h"

static std::shared_ptr<QorTransmitter> Fail(DWORD code, DWORD& result) {
    result = code;
    return nullptr;
}
// Each step runs only if the ones before it left `result` at 0, so the first error ends the chain
// and stays in `result`. The transmitter is made from what was read here; its options and core
// come later, from ReadDeviceData.
std::shared_ptr<QorTransmitter> QorTransmitter::IdentifyTransmitter(DWORD& result) {
    const auto group = PreConnectGroup::CreateGroup();
    int type = 0, revision = 0, version = 0, ceq = 0;
    result = group->Start({}, false);
    // When the full read fails, reading the identity may still save the attempt, and its success
    // clears the error. If both fail, the second error stands, except that a busy first read is
    // reported as busy, so the caller can still tell that case.
    if (const DWORD unread = result ? 0 : group->ReadAllItems(); unread)
        if (result = group->ReadDeviceIdentity(); result && unread == QOR_E_ALREADY_BUSY) result = unread;
    if (!result) result = group->GetDeviceTypeCode(&type);
    if (!result) result = group->GetSoftwareRevision(&revision, &version);
    if (!result) result = group->GetCeqNumber(&ceq);
    if (result) return nullptr;

    const Model* model = modelOf(type);
    if (!model) return Fail(QOR_E_UNKNOWN_TRANSMITTER_TYPE, result);
    if (model->modbusOnly && IsHartProtocol()) {
        CreateQorError(QOR_E_CONNECT_PARAMETERS_NOT_SUPPORTED, IDS_CANNOT_CONNECT)->ReportError();
        return Fail(QOR_E_CONNECT_PARAMETERS_NOT_SUPPORTED, result);
    }
    // The guard remembers the device only after its model has been accepted. The function borrows
    // the local `group` by reference, so it mustn't be called after this method has returned. An
    // item that is unknown or has no good value yields an empty VARIANT.
    CurrentGuard()->Remember([&](const CString& id) {
        const ClientSideItem* item = group->FindItem(id);
        return item && item->HasGoodValue() ? item->GetValue() : VARIANT();
    });
    return std::make_shared<QorTransmitter>(*model, revision, ceq);
}

static DWORD StartAndRead(QorGroup& group) {
    const DWORD result = group.Start({}, false);
    return result ? result : group.ReadEachItem();
}
// Goes through locals, so that a failure leaves both former values as they were, never one new and
// one old.
template <class Group>
static void ReadRevision(Group& group, int& revision, int& version) {
    int r = 0, v = 0;
    if (group.GetSoftwareRevision(&r, &v)) return;
    revision = r;
    version = v;
}
// The session must already hold this transmitter: Enable sets the options on the session's one,
// not on `this`. The result is 0 or the first error that counts as fatal.
DWORD QorTransmitter::ReadDeviceData() {
    if (IsOstra()) {
        const auto group = ConnectTarnGroup::CreateGroup();
        if (const DWORD r = StartAndRead(*group)) return r;
        if (const DWORD r = group->GetSoftwareRevision(&m_softwareRevision, &m_softwareVersion)) return r;
        // For a Tarn the option follows from the revision: 20 has it, 19 doesn't.
        if (m_model.type == DeviceType::Tarn) Session().Enable(Option::API, m_softwareRevision >= 20);
        return CreateMonitorGroup();
    }
    const auto group = ConnectGroup::CreateGroup();
    if (const DWORD r = StartAndRead(*group)) return r;
    ReadRevision(*group, m_softwareRevision, m_softwareVersion);
    int order = 0;
    // Without an answer the former order stays and m_tellsByteOrder isn't set, but connecting goes
    // on.
    if (!group->GetFloatingPointByteOrder(&order)) {
        m_floatByteOrder = order;
        m_tellsByteOrder = true;
    }
    if (HasEnhancedCore())  // these are their own core
        m_coreDeviceType = DeviceType::Nickel;
    else if (Is("Cobalt"))
        m_coreDeviceType = DeviceType::Cobalt;
    else
        group->GetAttachedCoreDeviceType(&m_coreDeviceType);
    // An unreadable core revision counts as 0 and doesn't end the connection.
    if (group->GetAttachedCoreSoftwareRevision(&m_coreSoftwareRevision)) m_coreSoftwareRevision = 0;

    // The position is the Option's number: entry i answers Option(i). A new Option needs its
    // question at the same place. The assertion below notices a missing entry, but not two that
    // are swapped.
    static constexpr bool (IConnect::*kQuestions[])() = {
        // as in Option
        &IConnect::HasCustodyTransfer,
        &IConnect::IsFlowOnlyDevice,
        &IConnect::IsDensityOnlyDevice,
        &IConnect::HasApi,
        &IConnect::HasEnhancedDensity,
        &IConnect::HasDiscreteBatcher,
        &IConnect::HasStandardCurves,
        &IConnect::IsFrequencyInputOnly,
        &IConnect::HasFunctionBlock,
        &IConnect::HasAdvancedDiagnosticBlock,
        &IConnect::HasNoc,
        &IConnect::HasMeterVerification,
        &IConnect::HasGsv,
        &IConnect::HasDeviceDataLogging,
        &IConnect::IsDiscreteInputAssigned,
    };
    static_assert(std::size(kQuestions) == std::size_t(Option::Count));
    // Goes through the session, so that the client database hears of each option too.
    for (int i = 0; i < int(Option::Count); ++i) Session().Enable(Option(i), (*group.*kQuestions[i])());

    if (const DWORD r = group->GetOutputOptionBoard(&m_outputOptionBoard)) return r;
    return CreateMonitorGroup();
}

// The groups are made and started at the first call and kept; later calls only read the labels
// again.
void QorTransmitter::LoadTotalizerLabels() {
    if (m_model.type != DeviceType::Pike || IsHartProtocol() || !IsLaterGeneration()) return;
    if (m_labelGroups.empty()) {
        m_labelGroups = LabelGroup::MakeAll();
        for (auto& group : m_labelGroups) group->Start({}, false);
    }
    for (auto& group : m_labelGroups) group->ReadLabels(m_labels);
}
