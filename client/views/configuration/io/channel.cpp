// The tab "Channel": what each pair of terminals is used for, and who powers it.
#include "client/views/configuration/io/channel.h"
#include "client/shell/page/pagerows.h"
#include "client/views/configuration/io/codes.h"
#include "shared/qortools/messagebox.h"

namespace {
using namespace ChannelDialog;
const ClientText IDS_CONFIG_CHANNEL(10032, L"Configuration - Channel");
const ClientText IDS_LOOP_LOSES_POWER(
    10542,
    L"Hart communication will be lost until an external power supply is added to the loop. Do you want to continue?");

constexpr Line kLines[] = {
    Box(BoxA, L"Channel A"),
    Row({TypeLabelA, L"Type Assignment"}, codes(TypeA, L"ChAOutputType", Disabled)),
    Row({1572, L"Power Type"}, codes(PowerA, L"ChAPowerSourceCode")),
    EndBox(),
    Box(BoxB, L"Channel B"),
    Row({1568, L"Type Assignment"}, codes(TypeB, L"ChBOutputType")),
    Row({1574, L"Power Type"}, codes(PowerB, L"ChBPowerSourceCode")),
    EndBox(),
    Box(BoxC, L"Channel C"),
    Row({1570, L"Type Assignment"}, codes(TypeC, L"ChCOutputType")),
    Row({1576, L"Power Type"}, codes(PowerC, L"ChCPowerSourceCode")),
    EndBox(),
    kPageButtons,
};
constexpr DialogTemplate kDialog{200, L"Channel", kLines};
}  // namespace

class ConfigChannel : public PageOf<ConfigChannelGroup> {
public:
    ConfigChannel() : PageOf(kDialog, IDS_CONFIG_CHANNEL) {}

protected:
    bool OnPageMessage(MSG& m) override {
        return bool(On(m, this).Selected(PowerA, &ConfigChannel::OnChannelAPowerChanged));
    }
    void UpdateControls() override {
        const QorTransmitter& t = Connected();
        ShowIf(!t.Is("Quilla Fjorda FjordFilling"), RowsOf({BoxC, TypeC, PowerC}));
        EnableIf(t.Is("Fjorda FjordFilling"), RowsOf({BoxA, PowerA}));
        if (t.Is("Fjorda") && t.GetOutputOptionBoard() == OutputBoard::OneMilliamp && CodeOf(TypeB) >= 0)
            Combo(TypeB).Withhold(ChannelType::MilliampOutput);
        UpdatePowerB();
    }
    Applied Apply() override {
        const Applied applied = ApplyChanges();
        if (applied == Applied::Written) PostMessage(Session().mainFrame, WM_DEVICE_STATUS_CHANGED);  // for its menus
        return applied;
    }

private:
    /// A milliamp output is powered by the transmitter. Any other shows what the transmitter last reported.
    void UpdatePowerB() {
        const bool isMilliamp = CodeOf(TypeB) == ChannelType::MilliampOutput;
        EnableIf(!isMilliamp, {PowerB});
        QorCodeCombo& power = Combo(PowerB);
        if (!HasItem(PowerB) || (!isMilliamp && (power.IsHot() || power.GetDroppedState()))) return;
        const int code = isMilliamp ? ChannelPower::Internal : QorGroup::ValueOf(group().FindItemByControl(PowerB));
        power.Display(code < 0 ? L"" : std::to_wstring(code));
        power.ClearHot(true);
    }
    void OnChannelAPowerChanged() {
        if (IsHartProtocol() && IsHot({PowerA}) && CodeOf(PowerA) == ChannelPower::External &&
            QorUtility::QorMessageBox(GetSafeHwnd(), IDS_LOOP_LOSES_POWER, {}, MB_YESNO) != IDYES)
            DropEdits({PowerA});
    }
};

static const OfferScreen<ConfigChannel> kOffer("ConfigChannel");
