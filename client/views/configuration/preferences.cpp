// A few switches: three of the transmitter's, and one of the client's own.
#include "client/views/configuration/preferences.h"
#include "client/device/connection/transmitter.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/winformview.h"
#include "client/views/configuration/texts.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qorwidgets/qorbutton.h"

namespace {
using namespace PreferencesDialog;
constexpr Line kLines[] = {
    Row(Ctl<QorButton>(ExternalTemperature, L"Use External Temperature")),
    Row(Ctl<QorButton>(InventoryReset, L"Enable Inventory Totals Reset")),
    Row(Ctl<QorButton>(PressureCompensation, L"Enable External Pressure Compensation")),
    Row(Ctl<QorButton>(CopperRTD, L"Copper RTD (for Sensor Line RTD only)")),
    Buttons(Ctl<CButton>(Restore, L"Restore Fields"), Ctl<CButton>(PreferencesDialog::Apply, L"Apply", Default)),
};
constexpr DialogTemplate kDialog{182, L"Preferences", kLines};

/// What the transmitter takes from another device while it uses it. Switched off, it needn't be asked for any more.
constexpr struct { int control, variable; } kPolled[] = {{PressureCompensation, 53}, {ExternalTemperature, 55}};
}  // namespace

class Preferences : public PageOf<PreferencesGroup, WinFormView> {
public:
    Preferences() : PageOf(kDialog, IDS_PREFERENCES, IDS_PREFERENCES_TITLE, true) {}
    bool OnMessage(MSG& m) override {
        return On(m, this)
                   .Clicked(Restore, &Preferences::OnRestore)
                   .Clicked(PreferencesDialog::Apply, &Preferences::OnApply) ||
               WinFormView::OnMessage(m);
    }

protected:
    void OnInitialUpdate() override {
        WinFormView::OnInitialUpdate();
        ShowInventoryReset();
        UpdateControls();
    }
    void OnValuesShown() override { UpdateControls(); }

private:
    QorButton& Box(int id) const { return *Item<QorButton>(id); }
    void ShowInventoryReset() {
        Box(InventoryReset).ClearHot(false);
        Box(InventoryReset).Display(Session().offersInventoryReset ? L"1" : L"0");
    }
    void UpdateControls();
    void OnRestore();
    void OnApply();
};

void Preferences::UpdateControls() {
    const auto t = Session().GetTransmitter();
    if (!t) return;
    const auto disableWhen = [this](bool missing, int id) {
        if (missing) QorControl::EnableWindow(false, GetDlgItem(id));
    };
    const bool hasNone = t->Has(Option::FrequencyInputOnly) || t->Is("Tarn");
    disableWhen(hasNone || t->Is("Kavikp") || (t->Is("Kavikf") && t->GetSoftwareRevision() < 30), ExternalTemperature);
    disableWhen(hasNone || t->Is("Kavikp Cobalt"), PressureCompensation);
    disableWhen(hasNone || IsHartProtocol() || t->HasEnhancedCore(), CopperRTD);
}
void Preferences::OnRestore() {
    RestoreEditedControls();
    ShowValues(*GetGroup(), false);  // a hot control has missed the news
    ShowInventoryReset();
}
void Preferences::OnApply() {
    bool wasHot[std::size(kPolled)];
    for (std::size_t i = 0; i < std::size(kPolled); ++i) wasHot[i] = Box(kPolled[i].control).IsHot();
    const bool inventoryReset = Box(InventoryReset).GetCheck() != 0;
    WinFormView::Apply(true);
    for (std::size_t i = 0; i < std::size(kPolled); ++i) {
        const QorButton& box = Box(kPolled[i].control);
        if (!wasHot[i] || box.IsHot() || box.GetCheck()) continue;
        if (const DWORD result = group().UnpollVariable(kPolled[i].variable))
            CreateQorError(result, IDS_PREFERENCES)->ReportError();
    }
    Session().offersInventoryReset = inventoryReset;
    ShowInventoryReset();
}

static const OfferScreen<Preferences> kOffer("Preferences");
