// The tab "Display": what the transmitter's own display shows, and what its operator may do.
#include "client/views/configuration/applications/display.h"
#include "catalogue/variables.h"
#include "client/shell/page/indexpage.h"
#include "client/shell/page/pagerows.h"
#include "client/views/configuration/applications/approval.h"
#include "platform/ui/app.h"

namespace {
using namespace DisplayDialog;
const ClientText IDS_CONFIG_DISPLAY(10027, L"Configuration - Display");
const ClientText IDS_PRECISION_AND_APPROVAL(10558, L"Display Precision and Approval");
const ClientText IDS_PRECISION(10559, L"Display Precision");

/// Counted from 1, as the labels do.
constexpr Line Var(int number, const wchar_t* label) {
    const int slot = number - 1;
    const int id = slot < 8 ? FirstLabel + slot : slot < kSlots ? 1090 + slot - 8 : SlotOf(slot) - 1;
    return Row({id, label}, codes(SlotOf(slot), L"ProcVar_Display"));
}
constexpr Line kPrecision[] = {
    Row({2423, L"Var"}, codes(PrecisionVariable, L"ProcVar_DisplayPrecision")),
    Row({-1, L"Number of Decimals"}, edit(Decimals)),
};
constexpr Line kLanguage[] = {
    Box(LanguageBox, L"Display Language"),
    Row({-1, L"Select"}, codes(Language, L"LanguageCode")),
    EndBox(),
};
// clang-format off
constexpr Line kLines[] = {
    Var(1, L"Var1"), Var(2, L"Var2"), Var(3, L"Var3"), Var(4, L"Var4"), Var(5, L"Var5"),
    Var(6, L"Var6"), Var(7, L"Var7"), Var(8, L"Var8"), Var(9, L"Var9"), Var(10, L"Var10"),
    Var(11, L"Var11"), Var(12, L"Var12"), Var(13, L"Var13"), Var(14, L"Var14"), Var(15, L"Var15"),
    Column(),
    Row(check(StartStopTotalizers, L"Display Start/Stop Totalizers")),
    Row(check(TotalizerReset, L"Display Totalizer Reset")),
    Row(check(AutoScroll, L"Display Auto Scroll")),
    Row(check(OfflineMenu, L"Display Offline Menu")),
    Row(check(UseOfflinePassword, L"Display Offline Password")),
    Row(check(AlarmMenu, L"Display Alarm Menu")),
    Row(check(AckAllAlarms, L"Display Ack All Alarms")),
    Row(check(Backlight, L"Display Backlight On/Off")),
    Row(check(LedBlinking, L"Display Status LED Blinking")),
    Row(check(UseAlarmPassword, L"Display Alarm Screen Password")),
    Row({-1, L"Offline Password"}, edit(OfflinePassword, Password)),
    Row({-1, L"Auto Scroll Rate"}, edit(ScrollRate), {-1, L"Sec"}),
    Row({-1, L"Update Period"}, edit(UpdatePeriod), {2422, L"ms"}),
    Row({-1, L"Backlight Intensity"}, edit(BacklightIntensity)),
    Column(),
    Box(PrecisionBox, L"Display Precision"), Use(kPrecision), EndBox(),
    Use(kLanguage),
    kPageButtons,
};
constexpr Line kPikeLines[] = {
    Box(-1, L"Screen 1"), Var(1, L"Var1"), Var(2, L"Var2"), Var(3, L"Var3"), Var(4, L"Var4"), EndBox(),
    Box(-1, L"Screen 4"), Var(13, L"Var1"), Var(14, L"Var2"), Var(15, L"Var3"), Var(16, L"Var4"), EndBox(),
    Box(TransferFormatBox, L"Transfer Total Format"),
    Row({1970, L"Transfer Format:"}, codes(TransferFormat, L"WMPrintTransferFormat")),
    EndBox(),
    Column(),
    Box(-1, L"Screen 2"), Var(5, L"Var1"), Var(6, L"Var2"), Var(7, L"Var3"), Var(8, L"Var4"), EndBox(),
    Box(-1, L"Screen 5"), Var(17, L"Var1"), Var(18, L"Var2"), Var(19, L"Var3"), Var(20, L"Var4"), EndBox(),
    Column(),
    Box(-1, L"Screen 3"), Var(9, L"Var1"), Var(10, L"Var2"), Var(11, L"Var3"), Var(12, L"Var4"), EndBox(),
    Box(PrecisionBox, L"Display Precision"), Use(kPrecision), Row(check(Approved, L"Custody Transfer Approved")),
    EndBox(),
    Use(kLanguage),
    kPageButtons,
};
// clang-format on
constexpr DialogTemplate kDialog{177, L"Display", kLines}, kPikeDialog{283, L"Display", kPikeLines};
}  // namespace

template <class Group>
class DisplayPage : public PageOf<Group, IndexPage> {
protected:
    DisplayPage(const DialogTemplate& t, int slots)
        : PageOf<Group, IndexPage>(t, IDS_CONFIG_DISPLAY, PrecisionVariable, ConfigPage::Ids{Decimals, Approved}),
          m_slots(slots) {}
    DWORD Select(int code) override { return this->group().SelectDisplayVariable(code); }
    void UpdateControls() override {
        this->IndexPage::UpdateControls();
        const QorTransmitter& t = this->Connected();
        this->SetDlgItemText(FirstLabel, t.GetFirstOutputLabel());
        ShowWithItem(PrecisionVariable, {PrecisionBox, Decimals});
        ShowWithItem(Language, {LanguageBox});
        this->Combo(SlotOf(0)).Withhold(Variable::None);
        if (t.GetAttachedCoreDeviceType() != DeviceType::Nickel || !t.Has(Option::EnhancedDensity)) return;
        for (int slot = 0; slot < m_slots; ++slot) this->Combo(SlotOf(slot)).Withhold(Variable::EdDensityBaume);
        this->Combo(PrecisionVariable).Withhold(Variable::EdDensityBaume);
    }
    void ShowWithItem(int control, ConfigPage::Ids others = {}) {
        others.push_back(control);
        this->ShowIf(this->HasItem(control), this->RowsOf(others));
    }

private:
    const int m_slots;
};

class ConfigDisplay : public DisplayPage<ConfigDisplayGroup> {
public:
    ConfigDisplay() : DisplayPage(kDialog, kSlots) {}

protected:
    bool OnPageMessage(MSG& m) override {
        return On(m, this).Clicked(Backlight, &ConfigDisplay::OnBacklight) || IndexPage::OnPageMessage(m);
    }
    void UpdateControls() override {
        DisplayPage::UpdateControls();
        ShowWithItem(UpdatePeriod);
        ShowWithItem(BacklightIntensity);
        EnableIf(Connected().IsLaterGeneration(), {SlotOf(0)});  // before, it is the first mA output's variable
    }
    void DoDataExchange(CDataExchange& dx) override {
        if (!dx.m_bSaveAndValidate) return;
        CheckRange(dx, OfflinePassword, 0, 9999);
        CheckRange(dx, ScrollRate, 1, Connected().IsLaterGeneration() ? 30 : 10);
        CheckRange(dx, BacklightIntensity, 0, 63);
    }

private:
    /// Of what the user has typed: the transmitter's own value is its own affair.
    void CheckRange(CDataExchange& dx, int edit, int min, int max) const {
        long long value = 0;
        if (IsHot({edit})) DDX_Integer(dx, edit, value, min, max);
    }
    /// The earlier generation has it switched at once.
    void OnBacklight() {
        if (Connected().IsLaterGeneration()) return;
        DWORD result = 0;
        {
            const CWaitCursor wait;
            const ProcessingToken token = TakeToken(this);
            result = group().SetBacklight(IsChecked(Backlight));
        }
        DropEdits({Backlight});
        Report(result);
    }
};

class ConfigDisplayPike : public DisplayPage<ConfigDisplayPikeGroup> {
public:
    ConfigDisplayPike() : DisplayPage(kPikeDialog, kPikeSlots) { m_areSettingsUnrelated = true; }

protected:
    void UpdateControls() override {
        DisplayPage::UpdateControls();
        const bool isLater = Connected().IsLaterGeneration();
        SetDlgItemText(PrecisionBox, LoadString(isLater ? IDS_PRECISION_AND_APPROVAL : IDS_PRECISION));
        ShowIf(isLater, {Approved});
        EnableIf(IsApproved(Connected(), group()), {Approved});
        ShowIf(!isLater && HasItem(TransferFormat), RowsOf({TransferFormatBox, TransferFormat}));
        EnableIf(!isLater && AllowsTransfers(Connected(), group()), {TransferFormat});
    }
};

static const OfferScreen<ConfigDisplay> kOffer("ConfigDisplay");
static const OfferScreen<ConfigDisplayPike> kOfferPike("ConfigDisplayPike");
