// The tab "System": the clock, the front panel's passwords, and the weights-and-measures approval.
#include "client/views/configuration/applications/system.h"
#include "client/shell/page/pagerows.h"
#include "client/views/configuration/applications/approval.h"
#include "platform/ui/readout.h"

namespace {
using namespace SystemDialog;
const ClientText IDS_CONFIG_SYSTEM(10065, L"Configuration - System");
const ClientText IDS_WORLD_AREA(10541, L"World Area");

// One key press of a password: a narrow list of codes in password style, used four times for each
// password.
constexpr Control key(int id) { return codes(id, L"PasswordCode", Password | Narrow); }
// Used by both dialogs, as is kReset, so the two pages keep the same controls for approval and
// reset.
constexpr Line kApproval[] = {
    Row({2201, L"Approval"}, codes(Approval, L"WMApproval")),
    Row({2623, L"Software Rev"}, Value(ApprovedRevision)),
};
constexpr Line kReset[] = {
    Box(2615, L"Reset Options"),
    Row({2614, L"Totalizer Reset Options"}, codes(ResetOption, L"TotalizerResetOptionCode")),
    EndBox(),
};
constexpr Line kLines[] = {
    Box(-1, L"Real-Time Clock"),
    Row({-1, L"Year"}, edit(Year, Narrow), {-1, L"Month"}, edit(Month, Narrow), {-1, L"Day"}, edit(Day, Narrow)),
    Row({-1, L"Hour"}, edit(Hour, Narrow), {-1, L"Minute"}, edit(Minute, Narrow), {-1, L"Second"},
        edit(Second, Narrow)),
    EndBox(),
    Box(-1, L"Security"),
    Row(check(Security, L"Enable Security"), {-1, L"Press 1"}, {-1, L"Press 2"}, {-1, L"Press 3"}, {-1, L"Press 4"}),
    Row({-1, L"Maintenance Password"}, key(Maintenance1), key(Maintenance2), key(Maintenance3), key(Maintenance4)),
    Row({-1, L"Configuration Password"}, key(Configuration1), key(Configuration2), key(Configuration3),
        key(Configuration4)),
    Row(check(AlarmSecurity, L"Enable Alarm Security")),
    Row({AlarmPasswordLabel, L"Alarm Password"}, key(Alarm1), key(Alarm2), key(Alarm3), key(Alarm4)),
    Row(check(PanelZero, L"Enable Front Panel Sensor Zero Security")),
    Row(check(RemoteZero, L"Enable Remote Communication Sensor Zero Security")),
    Row(check(PanelBatchReset, L"Enable Front Panel Batch Reset Security")),
    Row(check(RemoteBatchReset, L"Enable Remote Communication Batch Reset Security")),
    EndBox(),
    Column(),
    Box(ApprovalBox, L"Weights and Measures"),
    Use(kApproval),
    Row(check(ApiApproval, L"Enable OIML CT Approval for API")),
    Row(check(DensityApproval, L"Enable OIML CT Approval for Enhanced Density")),
    Row(check(MonitorApproval, L"Enable OIML CT Approval for Process Monitor")),
    Row(check(BatcherApproval, L"Enable OIML CT Approval for Discrete Batcher")),
    EndBox(),
    Use(kReset),
    kPageButtons,
};
constexpr Line kFjordaLines[] = {
    Box(ApprovalBox, L"Weights and Measures"), Use(kApproval), EndBox(), Use(kReset), kPageButtons,
};
constexpr DialogTemplate kDialog{284, L"System", kLines}, kFjordaDialog{319, L"System", kFjordaLines};
}  // namespace

// The full page, with clock, passwords and approval. What it offers depends on the software
// revision, the options and the approval last read.
class ConfigSystem : public PageOf<ConfigSystemGroup> {
public:
    ConfigSystem() : PageOf(kDialog, IDS_CONFIG_SYSTEM) {}

protected:
    void UpdateControls() override;
    // Takes over the approval when values are shown, not when the list is changed. The approval
    // boxes therefore do not open for a choice that has not been applied; UpdateControls asks
    // m_approval and not the list.
    void OnValuesShown() override { m_approval = CodeOf(Approval); }

private:
    int m_approval = -1;  // a choice counts only from the next values on
};

void ConfigSystem::UpdateControls() {
    const QorTransmitter& t = Connected();
    const int revision = t.GetSoftwareRevision();
    const bool hasCustody = t.Has(Option::CustodyTransfer);
    // Below revision 62 the box is titled with the world area instead.
    if (revision < 62) SetDlgItemText(ApprovalBox, LoadString(IDS_WORLD_AREA));
    // The row of the approved revision appears just when the group has an item for it.
    ShowIf(HasItem(ApprovedRevision), RowsOf({ApprovedRevision}));
    EnableIf(hasCustody, RowsOf({Approval}));
    EnableIf(t.IsLaterGeneration(), RowsOf({ResetOption}));

    // These four are shown up to revision 65. To be enabled they also need a revision below
    // kTransferRevision, custody transfer and OIML as the world area, which the group reports and
    // not the list on the page.
    const Ids secured = {PanelZero, RemoteZero, PanelBatchReset, RemoteBatchReset};
    ShowIf(revision <= 65, secured);
    EnableIf(revision < kTransferRevision && hasCustody && group().GetWorldAreaCode() == kOiml, secured);
    // The two zero settings have a further condition: a device with nothing but a frequency input
    // does not offer them.
    EnableIf(!t.Has(Option::FrequencyInputOnly), {PanelZero, RemoteZero});

    // Alarm1 stands for the whole row of the alarm password, whose other three lists are not named
    // here.
    EnableIf(m_approval == kOiml && hasCustody && t.IsLaterGeneration(),
             RowsOf({ApiApproval, DensityApproval, MonitorApproval, BatcherApproval, AlarmSecurity, Alarm1}));
    // The label has a number of its own so that it can follow the item of AlarmSecurity.
    EnableIf(HasItem(AlarmSecurity), {AlarmPasswordLabel});
    // Three of the approvals concern an optional function and also need that option.
    // MonitorApproval has no such line, as it depends on the common condition alone.
    EnableIf(t.Has(Option::API), {ApiApproval});
    EnableIf(t.Has(Option::EnhancedDensity), {DensityApproval});
    EnableIf(t.Has(Option::DiscreteBatcher), {BatcherApproval});
}

// The short page, without clock and passwords. It works on a group type of its own, which unlike
// that of ConfigSystem also has a HART class.
class ConfigSystemFjorda : public PageOf<ConfigSystemFjordaGroup> {
public:
    ConfigSystemFjorda() : PageOf(kFjordaDialog, IDS_CONFIG_SYSTEM) {}

protected:
    void UpdateControls() override {
        // Same rule as on the full page, since both take the row from kApproval.
        ShowIf(HasItem(ApprovedRevision), RowsOf({ApprovedRevision}));
        EnableIf(Connected().Has(Option::CustodyTransfer) && !IsHartProtocol(), {Approval});  // no command writes it
    }
};

// The window asks for "ConfigSystem" in either case; the class for the model comes from the table
// "Screens".
static const OfferScreen<ConfigSystem> kOffer("ConfigSystem");
static const OfferScreen<ConfigSystemFjorda> kOfferFjorda("ConfigSystemFjorda");
