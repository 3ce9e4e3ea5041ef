// The tab "Device" of the models whose addresses and digital settings can be changed there.
#include "client/views/configuration/device/devicebase.h"
#include "client/views/configuration/device/reconnect.h"
#include "shared/qortools/numbers.h"

namespace {
using namespace DeviceDialog;
const ClientText IDS_SPECIAL_RATE_WITH_ED(
    10544, L"Note: Inventories and Enhanced Density variables are not updated when update rate is special.");
const ClientText IDS_SPECIAL_RATE(10545, L"Note: Inventories are not updated when update rate is special.");

constexpr Line kHartAddress = Row({1108, L"HART Address"}, edit(HartAddress));
constexpr Line kLoopCurrent = Row(check(LoopCurrent, L"Enable Loop Current Mode"));
constexpr Line kDigital[] = {
    Row({1622, L"HART Device ID"}, edit(DeviceId)),
    Row({1105, L"Modbus Address"}, edit(ModbusAddress)),
    Row({1876, L"Floating Pt Ordering"}, codes(ByteOrder, L"ByteOrderCode")),
    Row({1877, L"Add Comm Resp Delay"}, edit(ResponseDelay), {1878, L"2/3 char time"}),
};
constexpr Line kEnhancedPorts[] = {
    Row(check(DisableAscii, L"Disable Modbus ASCII")),
    Row(check(Irda, L"Enable IrDA Communication")),
    Row(check(IrdaWriteProtection, L"Enable Write Protect IrDA Port")),
};
constexpr Line kUpdateRate = Row({1109, L"Update Rate"}, codes(UpdateRate, L"UpdateRate"));
constexpr Line kResponseTime[] = {
    Row({1112, L"Response Time"}, codes(ResponseTime, L"ResponseTime")),
    Row(edit(FrequencyFilter, Hidden), edit(PhaseFilter, Hidden)),
};
// clang-format off
constexpr Line kFull[] = {
    Use(kIdentity), Use(kFirmware), kRestore,
    Column(),
    Use(kNamesAndSerial), kSensorType,
    kFaultSetting, kHartAddress, kLoopCurrent, Use(kDigital), kWriteProtection,
    Row({2608, L"Write Protect"}, codes(WriteProtectAction, L"WriteProtect")),
    Column(),
    kUpdateRate,
    Row({1110, L"100 Hz Variable"}, codes(FastVariable, L"100HzVariable")),
    Use(kResponseTime),
    Row({UpdateRateNote, L"", Note}),
    Use(kBurst),
    kPageButtons,
};
constexpr Line kFjord[] = {
    Use(kIdentity), kOptionBoard,
    Row({1177, L"ETO"}, edit(Eto, ReadOnly)),
    Row({1189, L"CP Software Rev"}, edit(CoreRevision, ReadOnly)),
    Use(kNamesAndSerial), kSensorType,
    Column(),
    kFaultSetting, kHartAddress, kLoopCurrent, Use(kDigital), Use(kEnhancedPorts),
    Row({2608, L"Write Protect IrDA Port"}, codes(WriteProtectAction, L"WriteProtect")),
    Use(kResponseTime), kRestore,
    Column(),
    Use(kBurst),
    kPageButtons,
};
constexpr Line kCobalt[] = {
    Use(kIdentity),
    Row({1191, L"Device Order #"}, edit(OrderNumber, Wide)),
    Use(kNamesAndSerial), kRestore,
    Column(),
    kFaultSetting, kFaultTimeout, kHartAddress, Use(kDigital), Use(kEnhancedPorts), kUpdateRate, Use(kResponseTime),
    kPageButtons,
};
// clang-format on
constexpr DialogTemplate kFullDialog{168, L"Device", kFull}, kFjordDialog{350, L"Device", kFjord},
    kCobaltDialog{216, L"Device", kCobalt};

constexpr int kSpecialResponse = 1, kLongestDelay = 255, kLastAddressOfHart6 = 63;
}  // namespace

/// What the three pages share.
class ConfigDigitalDevice : public ConfigDeviceBase {
protected:
    ConfigDigitalDevice(const DialogTemplate& t, ScreenGroup<> group) : ConfigDeviceBase(t, std::move(group)) {
        Own({ResponseTime}, {FrequencyFilter, PhaseFilter});
    }
    bool OnPageMessage(MSG& m) override {
        return On(m, this)
                   .Selected(ResponseTime, &ConfigDigitalDevice::OnResponseTimeChanged)
                   .Changed(HartAddress, &ConfigDigitalDevice::OnHartAddressChanged) ||
               (GetDlgItem(LoopCurrent) &&
                On(m, this).Clicked(LoopCurrent, &ConfigDigitalDevice::OnLoopCurrentModeClicked)) ||
               ConfigDeviceBase::OnPageMessage(m);
    }
    void DoDataExchange(CDataExchange&) override;
    void UpdateControls() override;
    void OnValuesShown() override;

    Ids WrittenLast() const override;
    int AddressControl() const override { return IsHartProtocol() ? HartAddress : ModbusAddress; }
    DWORD FollowAddress(int address) override;

private:
    bool ShowsAddressZero() const;
    void OnHartAddressChanged();
    void OnLoopCurrentModeClicked();
    void OnResponseTimeChanged();

    bool m_hadNewHartAddress = false;  // before the present edit
};

void ConfigDigitalDevice::DoDataExchange(CDataExchange& dx) {
    ConfigDeviceBase::DoDataExchange(dx);
    CheckRange(dx, DeviceId, 0, kLargestSerialNumber);
    CheckRange(dx, ResponseDelay, 0, kLongestDelay);
    CheckRange(dx, ModbusAddress, 1, kLastModbusAddress);
    if (!IsHartProtocol()) CheckRange(dx, HartAddress, 0, kLastAddressOfHart6);
    if (long long address = 0; dx.m_bSaveAndValidate && IsHartProtocol() && IsHot(WrittenLast()))  // one command
        DDX_Integer(dx, HartAddress, address, 0, kLastPollingAddress);
}
void ConfigDigitalDevice::UpdateControls() {
    ConfigDeviceBase::UpdateControls();
    ShowIfBound({Checksum, Eto, CoreRevision, CoreEto, CoreChecksum, ByteOrder, ResponseDelay, WriteProtection});
    ShowIf(IsHartProtocol() && Connected().IsLaterGeneration(), RowsOf({WriteProtectAction}));
    ShowIf(!IsHartProtocol(), {IrdaWriteProtection});
    ShowIf(HasItem(PhaseFilter), RowsOf({ResponseTime}));
    EnableIf(Connected().GetAttachedCoreDeviceType() == DeviceType::Nickel, {ResponseTime});
    EnableIf(!IsHartProtocol() && IsUnset(DeviceId) && !Connected().Is("Nickel"), {DeviceId});
    EnableIf(!IsLockedByBatcher(), RowsOf({HartAddress, DeviceId}));
    for (const int id : {ModbusAddress, UpdateRate}) EnableIf(HasItem(id), RowsOf({id}));
    m_hadNewHartAddress = IsHot({HartAddress});
}
ConfigPage::Ids ConfigDigitalDevice::WrittenLast() const {
    if (IsHartProtocol()) return {HartAddress, LoopCurrent};
    return ConnectionSettings::Load().protocol == ModbusAscii ? Ids{ModbusAddress, DisableAscii} : Ids{ModbusAddress};
}
DWORD ConfigDigitalDevice::FollowAddress(int address) {
    if (Connected().isServicePort) return 0;
    ChangeConnectionSettings([=](ConnectionSettings& s) { s.address = address; });
    return ConnectAt(address);
}

// ---- A loop current belongs to address 0

bool ConfigDigitalDevice::ShowsAddressZero() const {
    const CString text = GetDlgItemText(HartAddress);
    return text.find(L'0') != text.npos && IntegerValue(text) == 0;
}
void ConfigDigitalDevice::OnHartAddressChanged() {
    if (m_hadNewHartAddress && !IsHot({HartAddress})) DropEdits({LoopCurrent});
    if (!IsHot({HartAddress}) || !GetDlgItem(LoopCurrent) || !HasItem(LoopCurrent)) return;
    QorButton& box = CheckBox(LoopCurrent);
    box.SetCheck(ShowsAddressZero());
    box.HasCurrentValueChanged() ? box.SetHot(true) : box.ClearHot(false);
}
void ConfigDigitalDevice::OnLoopCurrentModeClicked() {
    if (IsHot({LoopCurrent}) && IsChecked(LoopCurrent) && !IsLockedByBatcher() && !ShowsAddressZero())
        Propose(HartAddress, L"0");
}

// ---- The response time stands for two filters

void ConfigDigitalDevice::OnResponseTimeChanged() {
    if (!IsHot({ResponseTime})) return DropEdits({FrequencyFilter, PhaseFilter});
    const bool isSpecial = CodeOf(ResponseTime) == kSpecialResponse;
    Propose(FrequencyFilter, QorUtility::FormatDouble(isSpecial ? kSpecialFilter : 0.01, 6, true));
    Propose(PhaseFilter, QorUtility::FormatDouble(isSpecial ? kSpecialFilter : 0.04, 6, true));
}
void ConfigDigitalDevice::OnValuesShown() {
    ConfigDeviceBase::OnValuesShown();
    QorCodeCombo& combo = Combo(ResponseTime);
    if (IsHot({FrequencyFilter, PhaseFilter}) || combo.GetDroppedState()) return;
    const bool isKnown = !GetDlgItemText(PhaseFilter).empty();
    combo.Display(isKnown ? std::to_wstring(dynamic_cast<IConfigDevice&>(*GetGroup()).GetResponseTimeIndex()) : L"");
    combo.ClearHot(true);
}

// ---- The pages

class ConfigDevice : public PageOf<ConfigDeviceGroup, ConfigDigitalDevice> {
public:
    ConfigDevice() : PageOf(kFullDialog) {}

protected:
    bool OnInitDialog() override {
        if (IsHartProtocol()) {
            Combo(UpdateRate).SetTableName(L"UpdateRateHart");
            Combo(UpdateRate).Init(Session().GetClientDatabase());
        }
        return PageOf::OnInitDialog();
    }
    void UpdateControls() override {
        constexpr int kSpecialOverModbus = 100, kSpecialOverHart = 2;
        const QorTransmitter& t = Connected();
        const bool isSpecial = CodeOf(UpdateRate) == kSpecialOverModbus || CodeOf(UpdateRate) == kSpecialOverHart;
        PageOf::UpdateControls();
        ShowIf(isSpecial, RowsOf({FastVariable}));
        EnableIf(isSpecial, {FastVariable});
        EnableIf(!t.Has(Option::FrequencyInputOnly), RowsOf({SensorType}));
        SetDlgItemText(UpdateRateNote,
                       LoadString(t.Has(Option::EnhancedDensity) ? IDS_SPECIAL_RATE_WITH_ED : IDS_SPECIAL_RATE));
        ShowIf(t.IsLarkKavik(), {UpdateRateNote});
    }
};

struct ConfigDeviceFjord : PageOf<ConfigDeviceGroup, ConfigDigitalDevice> {
    ConfigDeviceFjord() : PageOf(kFjordDialog) {}
};

struct ConfigDeviceCobalt : PageOf<ConfigDeviceCobaltGroup, ConfigDigitalDevice> {
    ConfigDeviceCobalt() : PageOf(kCobaltDialog) {}
    void UpdateControls() override {
        PageOf::UpdateControls();
        ShowIfBound({OrderNumber});
        ShowIf(!Connected().Is("Cobalt Nickel"), {Irda, IrdaWriteProtection});
    }
};

static const OfferScreen<ConfigDevice> kOffer("ConfigDevice");
static const OfferScreen<ConfigDeviceFjord> kOfferFjord("ConfigDeviceFjord");
static const OfferScreen<ConfigDeviceCobalt> kOfferCobalt("ConfigDeviceCobalt");
