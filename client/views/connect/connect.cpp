// The connection view: the first screen of the program. It reaches a transmitter, and gives way to its values.
#include "client/views/connect/connect.h"
#include "catalogue/registernumbers.h"
#include "client/device/connection/transmitter.h"
#include "client/device/group/fieldlimits.h"
#include "client/shell/app/app.h"
#include "client/shell/app/leftover.h"
#include "client/shell/app/mainframe.h"
#include "client/shell/screen/modelessmessage.h"
#include "client/shell/screen/reasons.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/texts.h"
#include "client/shell/screen/windowtitle.h"
#include "client/shell/screen/winformview.h"
#include "client/views/connect/connectionsettings.h"
#include "client/views/connect/devicesearch.h"
#include "client/views/connect/texts.h"
#include "platform/base/ports.h"
#include "platform/com/recentanswers.h"
#include "platform/com/results.h"
#include "platform/ui/keepdrawing.h"
#include "shared/qorfault/messages.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qortools/messagebox.h"
#include <algorithm>
#include <cwchar>

namespace {
using namespace ConnectDialog;
constexpr Control Choice(int id, const wchar_t* text, unsigned style = 0) { return Ctl<CRadioButton>(id, text, style); }
constexpr Line kLines[] = {
    Box(ProtocolBox, L"P&rotocol"),
    Row(Choice(ModbusRtuButton, L"Modbus RTU (8-Bit)")),
    Row(Choice(ModbusAsciiButton, L"Modbus ASCII (7-Bit)")),
    Row(Choice(ServicePortButton, L"Service Port")),
    Row(Choice(HartRs485Button, L"HART RS-485")),
    Row(Choice(HartBell202Button, L"HART BELL 202")),
    EndBox(),
    Box(PortBox, L"Serial &Port"),
    Row(Ctl<CComboBox>(Port)),
    Row(Ctl<CCheckBox>(RtsToggle, L"Converter Toggles RTS")),
    EndBox(),
    Column(),
    Box(BaudBox, L"&Baud Rate"),
    Row(Choice(Baud1200, L"1200"), Choice(Baud2400, L"2400"), Choice(Baud4800, L"4800")),
    Row(Choice(Baud9600, L"9600"), Choice(Baud19200, L"19200"), Choice(Baud38400, L"38400")),
    EndBox(),
    Box(ParityBox, L"P&arity"),
    Row(Choice(ParityNone, L"None"), Choice(ParityOdd, L"Odd"), Choice(ParityEven, L"Even")),
    EndBox(),
    Box(StopBitsBox, L"S&top Bits"),
    Row(Choice(OneStopBit, L"1"), Choice(TwoStopBits, L"2")),
    EndBox(),
    Box(MasterBox, L"Ma&ster", KeepsRoom),
    Row(Choice(SecondaryMaster, L"Secondary", KeepsRoom), Choice(PrimaryMaster, L"Primary", KeepsRoom)),
    EndBox(),
    Column(),
    Box(PollBox, L"Connect via P&olling"),
    Row({FoundLabel, L"Devices Found:"}),
    Row(Ctl<CListBox>(FoundDevices, L"", Lines)),
    Row(Ctl<CButton>(Poll, L"Poll")),
    EndBox(),
    Below(),
    Box(ConnectBox, L"Co&nnect "),
    Row(Choice(ByAddress, L"Address"), Ctl<CEdit>(Address), Choice(ByTag, L"Tag", KeepsRoom),
        Ctl<CEdit>(Tag, L"", KeepsRoom)),
    EndBox(),
    Buttons(Ctl<CButton>(Connect, L"Connect", Default | KeepsRoom), Ctl<CButton>(Cancel, L"Cancel")),
};
constexpr DialogTemplate kDialog{189, L"Connect", kLines};

/// Why it failed, in words that help.
DWORD ReasonOfPort(const CString& port) {
    if (GetProxyServer().HasOpenedPort()) return ReasonOfSilence(IDS_NO_RESPONSE);
    switch (FindPortTrouble(port)) {
        case PortTrouble::Missing:
            return IDS_NO_SUCH_PORT;
        case PortTrouble::Forbidden:
            return IDS_PORT_FORBIDDEN;
        case PortTrouble::InUse:
            return IDS_PORT_IN_USE;
        default:
            return !IsHartProtocol() && HasSimulatedNumbers() ? IDS_SIMULATED_NUMBERS : IDS_NO_PORT;
    }
}
DWORD ReasonOf(DWORD result, const CString& port) {
    switch (result) {
        case QOR_E_OPC_CALL_FAILED:
            return HRESULT(QorError::GetLastError()) == RPC_E_TIMEOUT ? IDS_SERVER_STANDS : IDS_NO_SERVER;
        case QOR_E_SERIAL_PORT_OPEN_FAILED:
            return ReasonOfPort(port);
        case QOR_E_ITEM_HAS_NO_DATA:
            return ReasonOfSilence(IDS_NO_REVISION);
        case QOR_E_UNKNOWN_TRANSMITTER_TYPE:
            return IDS_UNKNOWN_MODEL;
        case QOR_E_ALREADY_BUSY:
            return IDS_STILL_BUSY;
        case QOR_E_DATABASE_OPEN_FAILED:
            return IDS_NO_CLIENT_DATABASE;
        case QOR_E_TRANSMITTER_NOT_CONNECTED:
            return ReasonOfSilence(IDS_NO_RESPONSE);
    }
    return IDS_UNEXPECTED_CODE;
}
}  // namespace

class CConnect : public CCorvaneFormView {
public:
    CConnect() : CCorvaneFormView(kDialog) {}
    bool OnMessage(MSG&) override;

protected:
    void OnInitialUpdate() override;
    void OnActivateView(bool active) override;
    void DoDataExchange(CDataExchange&) override;

private:
    enum : UINT { PortsTimer = 1 };
    void OnProtocolClicked();
    void OnAddressTypeClicked();
    void OnConnect();
    void OnPoll();
    void OnCancelClicked();
    void OnSelectDevice();
    void OnDeviceDoubleClick();
    void OnPollProgress(WPARAM address, LPARAM);
    void OnDeviceFound(WPARAM, LPARAM, CString device);
    void OnSearchEnded(WPARAM result, LPARAM);
    void OnDestroy() { m_search.StopSearch(); }

    void ShowPorts();
    void ApplyProtocol();
    void EnableControls();
    void SetSearchMode(bool searching);
    void ShowAddress(int);
    bool IsTransmitterPossible();  ///< by its address or tag; tells if it isn't
    DWORD ConnectServer();
    DWORD ConnectTransmitter();
    void OpenFirstScreen();
    void ReportConnectError(DWORD result);
    void StopSearch();

    ConnectionSettings m_settings = ConnectionSettings::Load();
    std::vector<SerialPortName> m_ports;
    bool m_isSearching = false;
    int m_addressBeforeSearch = 0;
    DeviceSearch m_search;
};

bool CConnect::OnMessage(MSG& m) {
    return On(m, this)
               .Clicked({ModbusRtuButton, ModbusAsciiButton, ServicePortButton, HartRs485Button, HartBell202Button},
                        &CConnect::OnProtocolClicked)
               .Clicked({ByAddress, ByTag}, &CConnect::OnAddressTypeClicked)
               .Clicked(RtsToggle, &CConnect::OnProtocolClicked)
               .Clicked(Connect, &CConnect::OnConnect)
               .Clicked(Poll, &CConnect::OnPoll)
               .Clicked(Cancel, &CConnect::OnCancelClicked)
               .Selected(FoundDevices, &CConnect::OnSelectDevice)
               .Notified(FoundDevices, LBN_DBLCLK, &CConnect::OnDeviceDoubleClick)
               .Message(DeviceSearch::Asking, &CConnect::OnPollProgress)
               .Message(DeviceSearch::Found, &CConnect::OnDeviceFound)
               .Message(DeviceSearch::Ended, &CConnect::OnSearchEnded)
               .Timer(PortsTimer, &CConnect::ShowPorts)
               .Message(WM_DESTROY, &CConnect::OnDestroy) ||
           CCorvaneFormView::OnMessage(m);
}

void CConnect::OnInitialUpdate() {
    ShowPorts();
    SetTimer(PortsTimer, 1000);  // an adapter may be plugged in now
    Item<CEdit>(Tag)->SetLimitText(8);
    CCorvaneFormView::OnInitialUpdate();
    if (GetDocument()) GetDocument()->SetTitle(LoadWindowTitle(IDS_CONNECT_TITLE));
    ApplyProtocol();
}
void CConnect::OnActivateView(bool active) {
    if (active && !m_isSearching && m_settings.IsHart()) ShowAddress(0);
}
void CConnect::DoDataExchange(CDataExchange& dx) {
    int port = int(std::ranges::find(kPorts, m_settings.port) - kPorts);
    DDX_CBIndex(dx, Port, port);
    if (port >= 0) m_settings.port = kPorts[port];
    DDX_Radio(dx, Baud1200, m_settings.baudRate);
    DDX_Radio(dx, ModbusRtuButton, m_settings.protocol);
    DDX_Radio(dx, ParityNone, m_settings.parity);
    DDX_Radio(dx, OneStopBit, m_settings.stopBits);
    DDX_Radio(dx, SecondaryMaster, m_settings.master);
    DDX_Radio(dx, ByAddress, m_settings.addressType);
    long long address = m_settings.address;
    DDX_Integer(dx, Address, address, 0, 65000);
    m_settings.address = int(address);
    DDX_Text(dx, Tag, m_settings.tag);
    DDV_MaxChars(dx, Tag, m_settings.tag, 8);
    DDX_Check(dx, RtsToggle, m_settings.rtsToggle);
}

// ---- What can be chosen

void CConnect::ShowPorts() {
    auto& box = *Item<CComboBox>(Port);
    if (box.GetDroppedState()) return;
    const auto before = std::exchange(m_ports, ListPorts());
    if (before == m_ports) return;
    const int chosen = box.GetCurSel();
    box.ResetContent();
    for (const auto& [name, device] : m_ports) box.AddString(device.empty() ? name : name + L" (" + device + L")");
    if (chosen < 0) return;
    const bool isInUse = m_isSearching || Item<CListBox>(FoundDevices)->GetCount();
    const CString port = isInUse ? kPorts[chosen] : ProposePort(m_ports, kPorts[chosen]);
    box.SetCurSel(int(std::ranges::find(kPorts, port) - kPorts));
}
void CConnect::OnProtocolClicked() {
    if (GetDlgItemText(Address).empty()) ShowAddress(m_settings.address);
    if (!UpdateData(true)) {  // the protocol is chosen all the same
        ShowAddress(m_settings.address);
        UpdateData(true);
    }
    ApplyProtocol();
}
void CConnect::OnAddressTypeClicked() {
    if (!m_isSearching) OnProtocolClicked();
}
void CConnect::ApplyProtocol() {
    m_settings.ApplyProtocol();
    EnableControls();
    ResizeParentToFit();
    UpdateData(false);
}
void CConnect::EnableControls() {
    const int protocol = m_settings.protocol;
    const bool isFree = !m_isSearching, isHart = m_settings.IsHart(), isByTag = m_settings.IsByTag();
    EnableItems({ProtocolBox, ModbusRtuButton, ModbusAsciiButton, ServicePortButton, HartRs485Button, HartBell202Button,
                 PortBox, Port},
                isFree);
    EnableItems({BaudBox, Baud1200, Baud2400, Baud4800, Baud9600, Baud19200, Baud38400, ParityBox, ParityNone,
                 ParityOdd, ParityEven, StopBitsBox, OneStopBit, TwoStopBits},
                isFree && !m_settings.HasFixedLine());
    EnableItems({MasterBox, SecondaryMaster, PrimaryMaster}, isFree && isHart);
    ShowItems({MasterBox, SecondaryMaster, PrimaryMaster}, isHart);
    EnableItems({RtsToggle}, isFree && protocol == HartBell202);

    EnableItems({Poll, FoundDevices}, protocol != ServicePort && !isByTag);
    EnableItems({ByAddress}, protocol != ServicePort);
    EnableItems({Address}, protocol != ServicePort && !isByTag);
    EnableItems({ByTag}, isHart);
    EnableItems({Tag}, isByTag);
    Item<CEdit>(Address)->SetReadOnly(m_isSearching);
    ShowItems({ConnectBox, Connect, ByTag, Tag}, isFree);
    SetDlgItemText(Poll, LoadString(m_isSearching ? IDS_STOP : IDS_POLL));
}

// ---- Connecting

void CConnect::OnConnect() {
    if (!UpdateData(true) || !IsTransmitterPossible()) return;
    const CWaitCursor wait;
    App().connectionAttempted = true;
    if (const DWORD result = ConnectTransmitter()) return ReportConnectError(result);
    GiveBackWhatWasLeft();
    OpenFirstScreen();
}
bool CConnect::IsTransmitterPossible() {
    const bool isByTag = m_settings.IsByTag();
    const auto [first, last] = m_settings.IsHart() ? std::pair(0, 15) : std::pair(1, 247);
    CString complaint;
    if (VARIANT tag(m_settings.tag); isByTag)  // caps lock makes it "FİT-101" in Turkey
        complaint = MessageOf(FitToField(L"strTag_Pck8", tag));
    else if (m_settings.address < first || m_settings.address > last)
        complaint = FillText(LoadString(IDS_ADDRESS_RANGE), {std::to_wstring(first), std::to_wstring(last)});
    if (complaint.empty()) return true;
    QorUtility::QorMessageBox(GetSafeHwnd(), complaint, {}, MB_ICONEXCLAMATION);
    GetDlgItem(isByTag ? Tag : Address)->SetFocus();
    return false;
}
DWORD CConnect::ConnectTransmitter() {
    if (!m_settings.Save()) CreateQorError(QOR_W_REGISTRY_WRITE_FAILED)->ReportError();
    const AnswersSince begun;
    if (const DWORD result = ConnectServer()) return result;
    const CWinModelessMessage message(LoadString(IDS_LOADING_DATABASE) + L"\n" + LoadString(IDS_ASKING_TRANSMITTER),
                                      this);
    return App().CompleteConnection(m_settings.GetParameters().address);
}
DWORD CConnect::ConnectServer() {
    const CWinModelessMessage message(LoadString(IDS_CONNECTING), this);
    const ConnectParameters parameters = m_settings.GetParameters();
    const DWORD result = GetProxyServer().ConnectDevice(parameters);
    if (!result) App().baudRate = parameters.baudRate;
    return result;
}
void CConnect::ReportConnectError(DWORD result) {
    GetProxyServer().Disconnect();
    App().baudRate = -1;
    if (result == QOR_E_CONNECT_PARAMETERS_NOT_SUPPORTED) return;  // it has been reported
    const DWORD reason = ReasonOf(result, m_settings.port);
    if (reason == IDS_UNKNOWN_MODEL || reason == IDS_STILL_BUSY)  // it was reached
        return void(QorUtility::QorMessageBox(GetSafeHwnd(), reason, {}, MB_ICONEXCLAMATION));
    const QorErrorHolder error = CreateQorError(QOR_E_DEVICE_CONNECT_FAILED, reason);
    if (reason == IDS_NO_RESPONSE)
        error->AddTo(QOR_E_CANNOT_COMMUNICATE, 0);  // a wrong baud rate or address looks like a broken wire
    error->ReportError();
}
void CConnect::OpenFirstScreen() {
    const auto t = App().GetTransmitter();
    App().SetUSP(t->isServicePort);
    GetParentFrame()->ShowWindow(SW_HIDE);  // the next screen takes its place
    PostMessage(GetParentFrame()->GetSafeHwnd(), WM_CLOSE);
    const CWinModelessMessage message(LoadString(IDS_LOADING_PROCESS_VARS), &App().GetMainFrame());
    OpenScreen(t->Has(Option::FrequencyInputOnly) ? L"ProcessVarsMoss" : L"ProcessVars");
}

// ---- Looking for devices

void CConnect::OnPoll() {
    if (m_isSearching) return StopSearch();
    if (!UpdateData(true)) return;
    const CWaitCursor wait;
    m_addressBeforeSearch = std::exchange(m_settings.address, 0);
    Item<CListBox>(FoundDevices)->ResetContent();
    App().ReopenDatabases();  // for the models' names
    SetSearchMode(true);
    UpdateData(false);
    m_search.StartSearch(m_settings.GetParameters(), GetSafeHwnd());
}
void CConnect::StopSearch() {
    const CWaitCursor wait;
    const CKeepDrawing drawing;
    m_search.StopSearch();
    SetSearchMode(false);
    ShowAddress(m_addressBeforeSearch);
    OnSelectDevice();
}
void CConnect::SetSearchMode(bool searching) {
    m_isSearching = searching;
    EnableControls();
}
void CConnect::ShowAddress(int address) {
    m_settings.address = address;
    SetDlgItemText(Address, std::to_wstring(address));
}
void CConnect::OnPollProgress(WPARAM address, LPARAM) {
    if (m_isSearching) ShowAddress(int(address));
}
void CConnect::OnDeviceFound(WPARAM, LPARAM, CString device) { Item<CListBox>(FoundDevices)->AddString(device); }
void CConnect::OnSearchEnded(WPARAM result, LPARAM) {
    if (!m_isSearching) return;
    StopSearch();
    if (result)
        ReportConnectError(DWORD(result));
    else if (!Item<CListBox>(FoundDevices)->GetCount())
        QorUtility::QorMessageBox(
            GetSafeHwnd(), LoadString(IDS_NO_DEVICE_FOUND) + L"\n\n" + LoadString(ReasonOfSilence(IDS_NO_RESPONSE)), {},
            MB_ICONINFORMATION);
}
void CConnect::OnSelectDevice() {
    const auto* list = Item<CListBox>(FoundDevices);
    if (list->GetCurSel() < 0) return;
    const CString address = list->GetText(list->GetCurSel()).substr(0, 3);
    ShowAddress(int(std::wcstol(address.c_str(), nullptr, 10)));
}
void CConnect::OnDeviceDoubleClick() {
    if (m_isSearching) StopSearch();
    OnSelectDevice();
    OnConnect();
}
void CConnect::OnCancelClicked() { PostMessage(GetParentFrame()->GetSafeHwnd(), WM_CLOSE); }

static const OfferScreen<CConnect> kOffer("CConnect");
