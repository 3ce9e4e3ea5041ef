/*
 * Holds the common behaviour of the device pages and carries out a write that may cut the
 * connection. Apply validates, warns and asks first, and only then sends the changes in turns,
 * each turn naming the controls it must leave for later. The order matters: protections come off
 * first and go on last, and an address is followed before anything else is sent. The same care is
 * taken when factory values are restored, since byte order may change there too.
 */
#include "client/views/configuration/device/devicebase.h"
#include "client/device/connection/identity.h"
#include "client/device/connection/proxyserver.h"
#include "client/views/configuration/device/reconnect.h"
#include "platform/ui/app.h"
#include "shared/qortools/messagebox.h"
#include <algorithm>
#include <optional>

namespace {
using namespace DeviceDialog;
const ClientText IDS_CONFIG_DEVICE(10026, L"Configuration - Device");
const ClientText IDS_RECONNECT_AT_ADDRESS(
    10084, L"Error in reconnecting, please disconnect and connect with the new address.");
const ClientText IDS_MANUFACTURER(10328, L"Halvern, Inc.");
const ClientText IDS_DISTRIBUTOR(10329, L"Halvern, Inc.");
const ClientText IDS_NO_HARDWARE_REVISION(10330, L"Not Available");
const ClientText IDS_RESTORE_FACTORY(
    10547,
    L"You are about to overwrite the device configuration with factory values. Before continuing, set the control "
    L"loop for manual operation and ensure existing configuration values are documented or saved to a file. If the "
    L"device connection is lost, reconnect using the service port or defaults. Proceed?");
const ClientText IDS_RESTORE_FAILED(10548, L"Failed to restore factory configuration.");
const ClientText IDS_ALL_BURST_VARIABLES(
    L"Over HART the four burst variables are written together.  Please choose all of them.");
const ClientText IDS_MAY_BE_RESTORED(
    L"The transmitter may have taken the factory values all the same: please check its settings.");

// Apply treats these apart: one being switched off must go out before the other changes, one being
// switched on after them.
constexpr int kProtections[] = {WriteProtection, IrdaWriteProtection};

ConfigPage::Ids Joined(ConfigPage::Ids ids, const ConfigPage::Ids& more) {
    ids.insert(ids.end(), more.begin(), more.end());
    return ids;
}

const ConfigPage::Ids kBurstVariables = {BurstVariable1, BurstVariable2, BurstVariable3, BurstVariable4};
constexpr int kReadTransmitterVariables = 33;
}  // namespace

ConfigDeviceBase::ConfigDeviceBase(const DialogTemplate& t, ScreenGroup<> group)
    : ConfigPage(t, IDS_CONFIG_DEVICE, std::move(group)) {}

// A template without the restore button answers false here, so the message is left to others.
bool ConfigDeviceBase::OnPageMessage(MSG& m) {
    return GetDlgItem(RestoreFactory) &&
           On(m, this).Clicked(RestoreFactory, &ConfigDeviceBase::OnRestoreFactoryConfiguration);
}
bool ConfigDeviceBase::OnInitDialog() {
    // These three rows are filled from the client's own texts, whereas model and software revision
    // come from the session's transmitter and are left alone when there is none.
    SetDlgItemText(Manufacturer, LoadString(IDS_MANUFACTURER));
    SetDlgItemText(Distributor, LoadString(IDS_DISTRIBUTOR));
    SetDlgItemText(HardwareRevision, LoadString(IDS_NO_HARDWARE_REVISION));
    if (const auto t = Session().GetTransmitter()) {
        SetDlgItemText(ModelName, t->GetModelName());
        SetDlgItemText(SoftwareRevision, t->GetRevisionText());
    }
    return ConfigPage::OnInitDialog();
}
// The session's tag follows the one just shown, but only if the item holds a good value, its text
// can be had (zero means success) and it differs. Without the comparison every display of the
// values would post a status change.
void ConfigDeviceBase::OnValuesShown() {
    const ClientSideItem* item = GetGroup()->FindItemByControl(Tag);
    if (CString tag; item && item->HasGoodValue() && !item->GetValueText(tag) && tag != Session().GetTag()) {
        Session().SetTag(tag);
        PostMessage(Session().mainFrame, WM_DEVICE_STATUS_CHANGED);
    }
}

// ---- Rules

void ConfigDeviceBase::UpdateControls() {
    if (GetDlgItem(BurstBox)) UpdateBurstControls();
    ShowIf(Connected().IsLaterGeneration(), {RestoreFactory});
    // For these models the serial number can be typed only while the transmitter still holds 0.
    if (Connected().Is("Fjordf Fjordd Fjordp")) EnableIf(IsUnset(SerialNumber), {SerialNumber});
}
void ConfigDeviceBase::UpdateBurstControls() {
    // A batcher lock outweighs the ticked box, so command and variables stay disabled even if
    // burst is on.
    const bool isOn = !IsLockedByBatcher() && IsChecked(Burst);
    ShowIf(HasItem(BurstCommand), RowsOf({BurstBox, Burst, BurstCommand}));
    ShowIf(HasItem(BurstCommand), RowsOf(kBurstVariables));
    ShowIf(IsHartProtocol(), {BurstNote});
    EnableIf(!IsLockedByBatcher(), {BurstBox, Burst});
    EnableIf(isOn, RowsOf({BurstCommand}));
    // The variables matter to command 33 alone: with burst on and 33 chosen they are enabled, with
    // another command they are not.
    EnableIf(isOn && CodeOf(BurstCommand) == kReadTransmitterVariables, RowsOf(kBurstVariables));
}
// Lets one template serve transmitters with different sets of items: a row whose control has no
// item is hidden whole.
void ConfigDeviceBase::ShowIfBound(const Ids& ids) {
    for (const int id : ids) ShowIf(HasItem(id), RowsOf({id}));
}
// A missing item or a failed read (a result other than zero) counts as not unset, so in doubt the
// field stays closed.
bool ConfigDeviceBase::IsUnset(int number) const {
    const ClientSideItem* item = GetGroup()->FindItemByControl(number);
    DWORD value = 0;
    return item && !item->GetULongValue(value) && value == 0;
}
bool ConfigDeviceBase::IsLockedByBatcher() const {
    return Connected().Is("Brent") && Connected().Has(Option::DiscreteBatcher);
}

void ConfigDeviceBase::DoDataExchange(CDataExchange& dx) {
    CheckRange(dx, SerialNumber, 0, kLargestSerialNumber);
    // One changed variable is enough to require all four. If the user picks variable 2 while
    // variable 4 is blank, CodeOf gives a negative number for 4 and the check fails there.
    if (dx.m_bSaveAndValidate && IsHartProtocol() && IsHot(kBurstVariables))
        for (const int id : kBurstVariables)
            if (CodeOf(id) < 0) dx.Fail(id, LoadString(IDS_ALL_BURST_VARIABLES));
}
void ConfigDeviceBase::CheckRange(CDataExchange& dx, int edit, int min, int max) const {
    // An untouched field isn't checked, so a value out of range that came from the transmitter
    // doesn't block the writing of other changes.
    if (!dx.m_bSaveAndValidate || !IsHot({edit})) return;
    long long value = 0;
    DDX_Integer(dx, edit, value, min, max);
}

// ---- The write

Applied ConfigDeviceBase::Apply() {
    if (!IsHot()) return Applied::Nothing;
    // Runs DoDataExchange with its range checks before any question is asked or anything is sent.
    if (!UpdateData(true)) return Applied::Failed;
    // The special warning comes first and only if a control of WrittenLast has changed. Declining
    // either question leaves the transmitter as it was.
    if ((IsHot(WrittenLast()) && !WarnOfLast()) || !Confirm()) return Applied::Declined;
    Ids protections;  // that are to be switched on
    for (const int box : kProtections)
        if (IsHot({box}) && IsChecked(box)) protections.push_back(box);
    // What the first two turns must hold back: the risky controls and the protections about to be
    // switched on.
    const Ids last = Joined(WrittenLast(), protections);
    if (IsHot({AddressControl(), ByteOrder})) PauseAllScans();
    // The chain stops at the first failure, while a turn with nothing to write lets it go on.
    // Example: on the fieldbus page the user changes message and tag and ticks write protection.
    // The first turn finds no protection to lift, the second writes the message, the next two have
    // nothing to do, ApplyChanges writes the tag, and the last turn switches the protection on.
    const bool failed =
        LiftProtections(protections) == Applied::Failed ||
        ApplyTurn(Joined(last, {ByteOrder, LoopCurrent})) == Applied::Failed || ApplySecond(last) == Applied::Failed ||
        ApplyAddress(protections) == Applied::Failed ||
        ApplyChanges({.confirm = false, .after = After::Nothing, .except = protections}) == Applied::Failed ||
        ApplyTurn({}) == Applied::Failed;
    return failed ? Applied::Failed : Applied::Written;
}
/// The next turn may change how the transmitter speaks, so no scan is begun for this one.
Applied ConfigDeviceBase::ApplyTurn(const Ids& except) {
    // Apply has already asked the user, so no turn asks again.
    return ApplyChanges({.confirm = false, .after = After::RereadGroup, .except = except});
}
// Works by exclusion: all controls other than the protections are held back, as are the
// protections being switched on. With write protection unticked and the infrared one ticked, only
// the first goes out here.
Applied ConfigDeviceBase::LiftProtections(const Ids& switchedOn) {
    Ids others = switchedOn;
    for (const CWnd* control : Items())
        if (!std::ranges::count(kProtections, control->GetDlgCtrlID())) others.push_back(control->GetDlgCtrlID());
    return ApplyTurn(others);
}
/// The floats have gone out in their former order, and the HART address that a loop current follows is taken.
Applied ConfigDeviceBase::ApplySecond(const Ids& last) {
    // Noted before the turn, because the write itself may clear the mark of a change.
    const bool reorders = IsHot({ByteOrder});
    const Applied applied = ApplyTurn(last);
    if (!reorders) return applied;
    Session().GetTransmitter()->ReadFloatByteOrder();  // a write that wasn't confirmed may have arrived, too
    RefreshControls();
    return applied;
}
/// Without what would end the connection before it has followed.
Applied ConfigDeviceBase::ApplyAddress(const Ids& protections) {
    // A page that names no address control, or whose address is unchanged, leaves the rest of
    // WrittenLast to the later step in Apply.
    if (!IsHot({AddressControl()})) return Applied::Nothing;
    const int address = IntegerValue(GetDlgItemText(AddressControl()));
    const Applied applied =
        ApplyChanges({.confirm = false, .after = After::Nothing, .except = Joined(protections, {DisableAscii})});
    if (applied != Applied::Written) {
        // Over HART the session goes back to what the item now holds rather than to the typed
        // address, which wasn't confirmed.
        if (IsHartProtocol())  // none, if the write may have arrived
            Session().pollingAddress = QorGroup::ValueOf(GetGroup()->FindItemByControl(AddressControl()));
        WarnIfOutOfReach();
        return applied;
    }
    Session().pollingAddress = address;
    // Zero means that the connection was found again. Otherwise the write itself succeeded, yet
    // Failed is returned so that Apply sends nothing more over a lost connection.
    if (!FollowAddress(address)) return applied;
    ReportLostConnection(IDS_RECONNECT_AT_ADDRESS);
    return Applied::Failed;
}
DWORD ConfigDeviceBase::ConnectAt(int address) { return Reconnect({.hart = IsHartProtocol(), .address = address}); }

// ---- The factory's values

void ConfigDeviceBase::OnRestoreFactoryConfiguration() {
    const HWND window = GetSafeHwnd();
    // Restore runs only after a Yes. Its zero ends the matter silently, any other result leads to
    // the message below.
    if (QorUtility::QorMessageBox(window, IDS_RESTORE_FACTORY, {}, MB_YESNO) != IDYES || !Restore()) return;
    // Even a refusal may be that of a repeated request, or of the second one.
    const CString text = LoadString(IDS_RESTORE_FAILED) + L"\n\n" + LoadString(IDS_MAY_BE_RESTORED);
    QorUtility::QorMessageBox(window, text, {}, MB_ICONEXCLAMATION);
}
DWORD ConfigDeviceBase::Restore() {
    const CWaitCursor wait;
    PauseAllScans();
    ProcessingToken token = TakeToken(this);
    // Held in an optional so that it can end right after the request, before the byte order is
    // read, and not at the end of the method.
    std::optional<OwnIdentityChange> own(std::in_place);
    const DWORD result = dynamic_cast<IConfigDevice&>(*GetGroup()).RestoreFactoryConfiguration();
    own.reset();
    Session().GetTransmitter()->ReadFloatByteOrder();  // a request that wasn't confirmed may have arrived, too
    // Given back by hand, so that ReadValues starts without this token still being held.
    token.Release();
    ReadValues();
    return result;
}
