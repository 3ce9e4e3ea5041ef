// The tab "RS-485": the transmitter's own port. A Modbus connection through that port follows the change.
#include "client/views/configuration/device/comm.h"
#include "client/device/kinds/portcodes.h"
#include "client/shell/page/pagerows.h"
#include "client/views/configuration/device/reconnect.h"
#include "shared/qortools/messagebox.h"

namespace {
using namespace CommDialog;
const ClientText IDS_CONFIG_COMM(10030, L"Configuration - 485 Comm");
const ClientText IDS_CHANGES_PROTOCOL(
    10368,
    L"You have elected to change protocols.  If this operation succeeds, you will lose communication with the "
    L"transmitter.  To resume, you will need to re-connect.  Do you want to continue?");
const ClientText IDS_RECONNECT_WITH_SETTINGS(
    L"Error in reconnecting, please disconnect and connect with the new port settings.");

constexpr Line Radio(Id id, const wchar_t* text) { return Row(Ctl<QorGroupButton>(id, text)); }
// clang-format off
constexpr Line kLines[] = {
    Box<QorGroupBox>(ProtocolBox, L"Protocol"),
    Radio(AsciiButton, L"Modbus ASCII"), Radio(RtuButton, L"Modbus RTU"), Radio(HartButton, L"HART"),
    Radio(PrinterButton, L"Printer"),
    EndBox(), Column(),
    Box<QorGroupBox>(BaudRateBox, L"Baud Rate"),
    Radio(Baud1200, L"1200"), Radio(Baud2400, L"2400"), Radio(Baud4800, L"4800"), Radio(Baud9600, L"9600"),
    Radio(Baud19200, L"19200"), Radio(Baud38400, L"38400"),
    EndBox(), Column(),
    Box<QorGroupBox>(ParityBox, L"Parity"),
    Radio(NoParity, L"None"), Radio(OddParity, L"Odd"), Radio(EvenParity, L"Even"),
    EndBox(), Column(),
    Box<QorGroupBox>(StopBitsBox, L"Stop Bits"),
    Radio(OneStopBit, L"1"), Radio(TwoStopBits, L"2"),
    EndBox(), Below(),
    Row(button(TypicalHart, L"Choose Typical Hart Settings")),
    kPageButtons,
};
constexpr struct {
    Id box, button;
    int code;
} kChoices[] = {
    {ProtocolBox, AsciiButton, PortProtocol::Ascii}, {ProtocolBox, RtuButton, PortProtocol::Rtu},
    {ProtocolBox, HartButton, PortProtocol::Hart}, {ProtocolBox, PrinterButton, PortProtocol::Printer},
    {BaudRateBox, Baud1200, 0}, {BaudRateBox, Baud2400, 1}, {BaudRateBox, Baud4800, 2}, {BaudRateBox, Baud9600, 3},
    {BaudRateBox, Baud19200, 4}, {BaudRateBox, Baud38400, 5},
    {ParityBox, NoParity, 0}, {ParityBox, OddParity, 1}, {ParityBox, EvenParity, 2},
    {StopBitsBox, OneStopBit, 1}, {StopBitsBox, TwoStopBits, 2},
};
// clang-format on
constexpr DialogTemplate kDialog{176, L"RS-485", kLines};
constexpr Id kBoxes[] = {ProtocolBox, BaudRateBox, ParityBox, StopBitsBox};

/// In the transmitter's codes.
struct Port {
    int protocol, rate, parity, stopBits;
};

Protocol WayToConnect(int protocol) {
    return protocol == PortProtocol::Hart      ? HartRs485
           : protocol == PortProtocol::Ascii   ? ModbusAscii
           : protocol == PortProtocol::Printer ? ServicePort
                                               : ModbusRtu;
}
}  // namespace

class ConfigComm : public PageOf<ConfigCommGroup> {
public:
    ConfigComm() : PageOf(kDialog, IDS_CONFIG_COMM) {}

protected:
    bool OnPageMessage(MSG& m) override {
        return bool(On(m, this).Clicked(TypicalHart, &ConfigComm::OnTypicalHartSettings));
    }
    bool OnInitDialog() override {
        for (const auto& c : kChoices) Choice(c.box).AddGroupButton(Item<QorGroupButton>(c.button), c.code);
        return PageOf::OnInitDialog();
    }
    void UpdateControls() override;
    Applied Apply() override;

private:
    QorGroupBox& Choice(Id box) const { return static_cast<QorGroupBox&>(CheckBox(box)); }
    int Wanted(Id box) const {
        return IsHot({box}) ? Choice(box).GetWriteValue() : QorGroup::ValueOf(group().FindItemByControl(box));
    }
    void OnTypicalHartSettings();
    Applied ApplyInOneRequest();
    static Applied Follow(const Port&, bool changedProtocol);
};

void ConfigComm::UpdateControls() {
    const QorTransmitter& t = Connected();
    const bool speaksHart = !t.Is("Brent") && !t.IsHeron();
    EnableIf(t.Is("Pike"), {PrinterButton});
    EnableIf(speaksHart, {HartButton});
    ShowIf(speaksHart, {TypicalHart});
    EnableIf(group().ValueOf("wnc41132_RS485ProtocolSetting") != PortProtocol::Printer ||
                 group().ValueOf("wnc41441_PrinterTypeCode") != PrinterKind::Terminal,
             {OneStopBit, TwoStopBits});
}
void ConfigComm::OnTypicalHartSettings() {
    for (const auto& c : kChoices)
        CheckBox(c.button).SetCheck(c.button == HartButton || c.button == Baud1200 || c.button == OddParity ||
                                    c.button == OneStopBit);
    for (const Id box : kBoxes) Choice(box).SimulateUserClick();
    OnControlChanged();
}

Applied ConfigComm::Apply() {
    if (Connected().isServicePort || !IsHot()) return ApplyChanges();
    if (IsHartProtocol()) {
        const Applied applied = ApplyChanges();
        if (applied == Applied::Failed) WarnIfOutOfReach();
        return applied;
    }
    const bool changesProtocol = IsHot({ProtocolBox});
    if (changesProtocol && !PortProtocol::IsModbus(Wanted(ProtocolBox)) &&
        QorUtility::QorMessageBox(GetSafeHwnd(), IDS_CHANGES_PROTOCOL, {}, MB_YESNO) != IDYES)
        return Applied::Declined;
    if (!Confirm()) return Applied::Declined;
    PauseAllScans();
    if (const DWORD result = ReadValues()) return Report(result), Applied::Failed;
    // Now: after the write the silence takes the values away.
    const Port port = {Wanted(ProtocolBox), Wanted(BaudRateBox), Wanted(ParityBox), Wanted(StopBitsBox)};
    const Applied applied = ApplyInOneRequest();
    if (applied == Applied::Failed) WarnIfOutOfReach();
    return applied == Applied::Written ? Follow(port, changesProtocol) : applied;
}
/// A second request would go out with the old settings. So the registers between the changed ones go along.
Applied ConfigComm::ApplyInOneRequest() {
    std::vector<ClientSideItem*> unchanged;
    for (const Id box : kBoxes)
        if (ClientSideItem* item = group().FindItemByControl(box); item && !IsHot({box}) && item->HasGoodValue())
            unchanged.push_back(item);
    for (ClientSideItem* item : unchanged) {
        item->SetRequestedValue(item->GetValue());
        item->FlagPending();
    }
    const Applied applied = ApplyChanges({.confirm = false, .after = After::Nothing});
    for (ClientSideItem* item : unchanged) item->ClearPending();
    return applied;
}
Applied ConfigComm::Follow(const Port& port, bool changedProtocol) {
    const int protocol = port.protocol, rate = port.rate, parity = port.parity;
    const bool twoStopBits = port.stopBits == 2;
    if (changedProtocol)
        ChangeConnectionSettings([&](ConnectionSettings& s) {
            s.protocol = WayToConnect(protocol);
            s.baudRate = rate;
            s.parity = parity;
            s.stopBits = twoStopBits;
        });
    const ConnectParameters line = {.baudRate = rate >= 0 && rate <= Baud38400 - Baud1200 ? 1200 << rate : -1,
                                    .parity = parity,
                                    .stopBits = twoStopBits ? 2 : 0,
                                    .mode = protocol == PortProtocol::Rtu};
    if (!PortProtocol::IsModbus(protocol) || !Reconnect(line)) return Applied::Written;
    ReportLostConnection(IDS_RECONNECT_WITH_SETTINGS);
    return Applied::Failed;
}

static const OfferScreen<ConfigComm> kOffer("ConfigComm");
