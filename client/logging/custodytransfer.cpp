// Switches the weights-and-measures security of a transmitter on or off, with codes that the owner keeps in the
// settings.
#include "client/logging/custodytransfer.h"
#include "client/device/group/group.h"
#include "client/logging/texts.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/unconfirmed.h"
#include "platform/base/registry.h"
#include "platform/ui/app.h"
#include "platform/ui/dialog.h"
#include "platform/ui/readout.h"

namespace {
using namespace CustodyDialog;

// The notice about a missing code starts hidden and is shown by Switch when needed. Close is the
// default button.
constexpr Line kLines[] = {
    Row(Ctl<CNotice>(MissingCode, L"", Hidden)),
    Row({-1, L"Instructions:"}),
    Row({Instructions}),
    Box(-1, L"Status of last operation attempted:"),
    Row({Outcome, L"No operation attempted."}),
    EndBox(),
    Buttons(Ctl<CButton>(EnableButton, L"Enable Custody Transfer"),
            Ctl<CButton>(DisableButton, L"Disable Custody Transfer"), Ctl<CButton>(IDCANCEL, L"Close", Default)),
};
constexpr DialogTemplate kDialog{273, L"Custody Transfer", kLines};

// Opens a group just for this one write and lets it go on return. The steps depend on each other:
// the item must exist, the group must be started and own the item before a value can be written.
// The first error ends it.
DWORD WriteSwitch(int code) {
    const CWaitCursor wait;
    QorGroup group(GroupKind{L"CUSTODY_TRANSFER"});
    std::vector<std::unique_ptr<ClientSideItem>> items;
    const CString id = QorGroup::IdOf("wnc45003_CustodyTransferSecuritySwitch");
    // A plain pointer is kept because the vector is handed to the group below. The item itself
    // stays at its address, as only its unique_ptr moves.
    ClientSideItem* item = items.emplace_back(group.CreateItem(id)).get();
    if (!item) return QOR_E_NOT_SUPPORTED;  // over HART
    if (const DWORD r = group.Start({}, false)) return r;
    if (const DWORD r = group.AddItems(std::move(items))) return r;
    return group.WriteItem(item, VARIANT(code));
}

// Both buttons take the same path through Switch and differ only in the setting that holds the
// code and in the texts for the outcome.
class CCustodyTransfer : public CDialog {
public:
    CCustodyTransfer() : CDialog(kDialog) {}
    bool OnMessage(MSG& m) override {
        return On(m, this)
                   .Clicked(EnableButton, &CCustodyTransfer::Enable)
                   .Clicked(DisableButton, &CCustodyTransfer::Disable) ||
               CDialog::OnMessage(m);
    }

private:
    bool OnInitDialog() override {
        SetDlgItemText(Instructions, LoadString(IDS_CUSTODY_INSTRUCTIONS));
        const bool result = CDialog::OnInitDialog();
        GetDlgItem(IDCANCEL)->SetFocus();  // Enter must not switch anything
        return result;
    }
    void Enable() { Switch(L"EnableCode", IDS_ENABLE_COMPLETED, IDS_ENABLE_FAILED); }
    void Disable() { Switch(L"DisableCode", IDS_DISABLE_COMPLETED, IDS_DISABLE_FAILED); }
    // Writes the code kept under the given setting and shows how it went. The dialog stays open,
    // so another attempt can follow.
    void Switch(const wchar_t* setting, DWORD completed, DWORD failed) {
        // Marks a setting that isn't there. A stored -1 looks the same, so it can't serve as a
        // code.
        constexpr int kNone = -1;
        const int code = GetProfileInt(L"CustodyTransfer", setting, kNone);
        // Filled in at each attempt, but visible only if the code is missing. It names the setting
        // and the file where the owner can add it.
        SetDlgItemText(MissingCode,
                       FillText(LoadString(IDS_CUSTODY_CODE_MISSING), {setting, FromUtf8(RegistryFile().string())}));
        ShowItems({MissingCode}, code == kNone);
        // Without a code nothing is sent to the transmitter, and the attempt counts as failed.
        const DWORD result = code == kNone ? QOR_E_NOT_SUPPORTED : WriteSwitch(code);
        SetDlgItemText(Outcome, LoadString(result ? failed : completed));
        // Comes after the outcome is on the screen and gets the result itself, as the text tells
        // only success from failure.
        TellIfUnconfirmed(GetSafeHwnd(), result);
    }
};

// Ties the menu command to the dialog, which is created anew each time.
const OfferCommand kOffer(ID_CUSTODY_TRANSFER, [] { CCustodyTransfer().DoModal(); });
}  // namespace
