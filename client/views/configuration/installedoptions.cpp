// Which options the connected transmitter has.
#include "client/views/configuration/installedoptions.h"
#include "client/device/connection/transmitter.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/windialog.h"
#include "client/views/configuration/texts.h"
#include "shared/qorwidgets/qorbutton.h"

namespace {
using namespace InstalledOptionsDialog;
// The dialog's own button type, which lets State lay out each option as a box of this class.
struct CStateBox : QorButton {
    CStateBox() : QorButton(true) {}
};
// Read-only, because the boxes show what the transmitter reports and the user can't switch options
// here.
constexpr Control State(int id, const wchar_t* text) { return Ctl<CStateBox>(id, text, ReadOnly); }
constexpr Line kLines[] = {
    Row({-1, L"Connected Device:"}, Ctl<CEdit>(DeviceName, L"", ReadOnly)),
    Row({-1, L"Software Revision:"}, Ctl<CEdit>(Revision, L"", ReadOnly)),
    Row(Ctl<CEdit>(FeatureKey, L"", Hidden)),
    Below(),
    Row(State(CustodyTransfer, L"Custody Transfer")),
    Row(State(FlowOnly, L"Flow Only Device")),
    Row(State(DensityOnly, L"Density Only Device")),
    Row(State(ApiEnabled, L"API Enabled")),
    Row(State(EnhancedDensityEnabled, L"Enhanced Density Enabled")),
    Row(State(DiscreteBatcher, L"Discrete Batcher ")),
    Column(),
    Row(State(StandardCurves, L"Standard Curves")),
    Row(State(FrequencyInputOnly, L"Frequency Input Only")),
    Row(State(PidFunctionBlock, L"PID Function Block")),
    Row(State(AdvancedDiagnostics, L"Advanced Diagnostic Block")),
    Row(State(Noc, L"NOC")),
    Row(State(MeterVerification, L"Meter Verification")),
    Buttons(Ctl<CButton>(IDOK, L"OK", Default)),
};
constexpr DialogTemplate kDialog{239, L"Installed Options", kLines};

// Ties each box to its bit in the feature key. Bit 3 has no entry, nor has ApiEnabled, so
// OnValuesShown leaves that box alone.
constexpr struct {
    int control, bit;
} kBits[] = {
    {CustodyTransfer, 0},     {FlowOnly, 1},       {DensityOnly, 2},        {EnhancedDensityEnabled, 4},
    {DiscreteBatcher, 5},     {StandardCurves, 6}, {FrequencyInputOnly, 7}, {PidFunctionBlock, 8},
    {AdvancedDiagnostics, 9}, {Noc, 10},           {MeterVerification, 11},
};
}  // namespace

// Fills the name and revision from the session when the dialog opens, and the option boxes
// whenever values are shown. The key's own field is hidden: it is there so that its item can be
// found by number.
class InstalledOptions : public PageOf<InstalledOptionsGroup, WinDialog> {
public:
    InstalledOptions() : PageOf(kDialog, IDS_INSTALLED_OPTIONS) {}

protected:
    bool OnInitDialog() override {
        if (const auto t = Session().GetTransmitter()) {
            SetDlgItemText(DeviceName, t->GetModelName());
            SetDlgItemText(Revision, t->GetRevisionText());
        }
        return WinDialog::OnInitDialog();
    }
    void OnValuesShown() override {
        const ClientSideItem* item = GetGroup()->FindItemByControl(FeatureKey);
        int key = 0;
        // If the key can't be read the boxes stay as they are. If there is no such item at all,
        // key remains 0 and the loop shows the options as absent.
        if (item && item->GetLongValue(key)) return;
        // Example: a key of 33 has bits 0 and 5 set, so Custody Transfer and Discrete Batcher get
        // "1" and the other listed boxes "0". Without a key the enhanced density box is skipped,
        // lest the 0 overwrite what its own item shows.
        for (const auto& option : kBits)
            if (item || option.control != EnhancedDensityEnabled)  // that one has an item of its own, too
                Item<QorButton>(option.control)->Display(key >> option.bit & 1 ? L"1" : L"0");
    }
};

static const OfferScreen<InstalledOptions> kOffer("InstalledOptions");
