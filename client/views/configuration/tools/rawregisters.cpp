// The tab "Modbus": any register or bit, read and written by hand through the server's direct transaction.
#include "client/views/configuration/tools/rawregisters.h"
#include "catalogue/servers.h"
#include "client/shell/page/pagerows.h"
#include "client/views/configuration/tools/registerrange.h"
#include "client/views/configuration/tools/texts.h"
#include "platform/ui/app.h"
#include "shared/qorfault/typednumber.h"
#include "shared/qortools/itemnames.h"
#include "shared/qortools/messagebox.h"

namespace {
using namespace RawRegistersDialog;

constexpr Line radio(int id, const wchar_t* text) { return Row(Ctl<QorGroupButton>(id, text)); }
constexpr Line kLines[] = {
    Box<QorGroupBox>(Location, L"&Location Type"),
    radio(Coil, L"0xxxx: Coil (bit, r/w)"),
    radio(DiscreteInput, L"1xxxx: Input (bit, ro)"),
    radio(InputRegister, L"3xxxx: Input register (word, ro)"),
    radio(HoldingRegister, L"4xxxx: Holding register (word, r/w)"),
    EndBox(),
    Column(),
    Box<QorGroupBox>(Type, L"&Modbus Type"),
    radio(Bool, L"BOOL"),
    radio(Int, L"INT"),
    radio(Dint, L"DINT"),
    radio(Uint, L"UINT"),
    radio(Udint, L"UDINT"),
    radio(Real, L"REAL"),
    radio(String, L"STRING"),
    EndBox(),
    Column(),
    Row({1870, L"Da&ta Length (bytes):"}, edit(Length)),
    Row({-1, L"Starting &Address:"}, edit(Address)),
    Row({-1, L"&Value:"}, edit(ValueText, Wide)),
    Row({}, Ctl<CCheckBox>(Hexadecimal, L"Hexadecimal Display")),
    Below(),
    Row({-1, L"Address Name:"}, Ctl<CEdit>(AddressName, L"", ReadOnly | Fill)),
    Row({1873,
         L"Enter the Modbus address as listed in the user manual.  It is not necessary to subtract 1 from the address.",
         Note}),
    Row({PortNote,
         L"NOTE:\tYou are connected through the RS-485 port, which masks many Modbus registers and coils.\n\tPlease "
         L"connect through the service port for more complete access to device data.",
         Note}),
    Buttons(button(ReadButton, L"&Read", Default), button(WriteButton, L"&Write")),
};
constexpr DialogTemplate kDialog{272, L"Modbus", kLines};

constexpr struct {
    int button, table;
} kLocations[] = {{Coil, kCoils},
                  {DiscreteInput, kDiscreteInputs},
                  {InputRegister, kInputRegisters},
                  {HoldingRegister, kHoldingRegisters}};
constexpr struct {
    int button;
    ModbusType type;
} kTypes[] = {{Bool, ModbusType::Bool},    {Int, ModbusType::Int16},    {Dint, ModbusType::Int32},
              {Uint, ModbusType::UInt16},  {Udint, ModbusType::UInt32}, {Real, ModbusType::Float},
              {String, ModbusType::String}};
}  // namespace

class ConfigModbus2 : public PageOf<ConfigModbus2Group> {
public:
    ConfigModbus2() : PageOf(kDialog, IDS_CONFIG_MODBUS) { Own({ValueText}); }

protected:
    bool OnPageMessage(MSG& m) override {
        return bool(On(m, this)
                        .Clicked(ReadButton, &ConfigModbus2::ReadRegister)
                        .Clicked(WriteButton, &ConfigModbus2::WriteRegister)
                        .Clicked({Coil, DiscreteInput}, &ConfigModbus2::OnBitLocation)
                        .Clicked({Bool, Int, Dint, Uint, Udint, Real, String}, &ConfigModbus2::OnType)
                        .Clicked(Hexadecimal, &ConfigModbus2::OnHexDisplay));
    }
    bool OnInitDialog() override;
    bool OnSetActive() override;
    void UpdateControls() override;

private:
    void ReadRegister();
    void WriteRegister();
    void OnBitLocation();
    void OnType();
    void OnHexDisplay();
    void SetParameter(int control, int value);
    bool SendParameters();
    void ShowValue(const CString&);
    void LookUpAddressName();
    void DropValueFromElsewhere();
    DWORD LearnByteOrder(RawFormat&) const;
    RegisterRange GetRange() const;  // as the controls tell it
    ModbusType GetType() const { return ModbusType(Item<QorGroupBox>(Type)->GetWriteValue()); }
    bool IsBitLocation() const { return IsChecked(Coil) || IsChecked(DiscreteInput); }

    std::pair<RegisterRange, ModbusType> m_shown;  // where the value has come from
};

bool ConfigModbus2::OnInitDialog() {
    for (const auto& l : kLocations)
        Item<QorGroupBox>(Location)->AddGroupButton(Item<QorGroupButton>(l.button), l.table);
    for (const auto& t : kTypes) Item<QorGroupBox>(Type)->AddGroupButton(Item<QorGroupButton>(t.button), int(t.type));
    return PageOf::OnInitDialog();
}
bool ConfigModbus2::OnSetActive() {
    const bool result = PageOf::OnSetActive();
    PostMessage(GetSafeHwnd(), WM_COMMAND, ReadButton);  // a failure is told once the page can be seen
    return result;
}
void ConfigModbus2::UpdateControls() {
    ShowIf(!Session().IsUSP() && Connected().IsVeyra() && !Connected().Is("Cobalt"), {PortNote});
    EnableIf(IsChecked(String), RowsOf({Length}));
    EnableIf(IsChecked(Coil) || IsChecked(HoldingRegister), {WriteButton});
    EnableIf(!IsBitLocation(), {Int, Dint, Uint, Udint, Real, String});
    const bool isUnsigned = IsChecked(Uint) || IsChecked(Udint);
    EnableIf(isUnsigned, {Hexadecimal});
    if (!isUnsigned && IsChecked(Hexadecimal)) {
        Item<CButton>(Hexadecimal)->SetCheck(false);
        Edit(ValueText).Display(ValueHexToDecimal(GetDlgItemText(ValueText)));
    }
    DropValueFromElsewhere();
    LookUpAddressName();
    MaskIf(GetRange().HoldsPassword(), Edit(ValueText));
}
RegisterRange ConfigModbus2::GetRange() const {
    const int length = int(ParseWholeNumber(GetDlgItemText(Length)).value_or(1));
    return RegisterRange::Of(Item<QorGroupBox>(Location)->GetWriteValue(), GetDlgItemText(Address),
                             CountBytes(GetType(), length));
}
void ConfigModbus2::LookUpAddressName() {
    const CString name = GetRange().FindName();
    SetDlgItemText(AddressName,
                   name.empty() ? LoadString(IDS_NOT_FOUND) : QorUtility::ExpandRegisterName(name, kRegisterBranch));
}

// ---- The parameters, which the server keeps

void ConfigModbus2::SetParameter(int control, int value) {
    DWORD result = 0;
    {
        const ProcessingToken token = TakeToken(this);
        ClientSideItem* item = group().FindItemByControl(control);
        result = group().WriteItem(item, VARIANT(value));
        if (!result) result = group().ReadItems({&item, 1});
    }
    if (result) return Report(result);
    DropEdits({control});
    RefreshControls();
}
void ConfigModbus2::OnBitLocation() { SetParameter(Type, int(ModbusType::Bool)); }
void ConfigModbus2::OnType() { SetParameter(Length, CountBytes(GetType(), 1)); }
/// False: the server has refused one of them, and would work with the former.
bool ConfigModbus2::SendParameters() {
    return ApplyChanges({.confirm = false, .after = After::RereadGroup}) != Applied::Failed;
}

// ---- The value

void ConfigModbus2::ShowValue(const CString& text) {
    m_shown = {GetRange(), GetType()};
    Edit(ValueText).Display(text);
    Edit(ValueText).ResetCoolStateValue();
    Edit(ValueText).ClearHot(true);
    OnControlChanged();
}
/// Else "Write" would send it to a register that it doesn't belong to.
void ConfigModbus2::DropValueFromElsewhere() {
    if (IsHot({ValueText}) || m_shown == std::pair{GetRange(), GetType()}) return;
    Edit(ValueText).Display({});
    Edit(ValueText).ResetCoolStateValue();
}
void ConfigModbus2::OnHexDisplay() {
    const CString text = GetDlgItemText(ValueText);
    if (IsChecked(Hexadecimal))
        Edit(ValueText).Display(ValueDecimalToHex(text, GetType()));
    else if (IsHexText(text))
        Edit(ValueText).Display(ValueHexToDecimal(text));
    else {
        Item<CButton>(Hexadecimal)->SetCheck(true);
        QorUtility::QorMessageBox(GetSafeHwnd(), IDS_NOT_HEX_CONVERSION, {}, MB_ICONEXCLAMATION);
    }
}
/// A failure leaves the one that was told last.
DWORD ConfigModbus2::LearnByteOrder(RawFormat& format) const {
    if (format.type != ModbusType::Float) return 0;
    const DWORD result = Session().RenewFloatByteOrder(0);
    format.byteOrder = Connected().GetFloatByteOrder();
    return result;
}
void ConfigModbus2::ReadRegister() {
    if (!SendParameters()) return;
    RawFormat format{GetType(), IsChecked(Hexadecimal)};
    CString text;
    DWORD result = 0;
    {
        const CWaitCursor wait;
        const ProcessingToken token = TakeToken(this);
        LearnByteOrder(format);
        result = group().ReadRaw(&text);
    }
    ShowValue(result ? CString() : ToShownText(text, format));
    Report(result);
}
void ConfigModbus2::WriteRegister() {
    const CString typed = GetDlgItemText(ValueText);
    RawFormat format{GetType(), IsChecked(Hexadecimal)};
    if (format.isHex && !IsHexText(typed)) {
        QorUtility::QorMessageBox(GetSafeHwnd(), IDS_NOT_HEX_WRITE, {}, MB_ICONEXCLAMATION);
        return;
    }
    const bool isNothing = typed.empty() && !IsHot({ValueText});  // which would empty a text
    if (isNothing || !ToServerText(typed, format)) {
        const bool isNumber = format.type != ModbusType::String && !format.isHex;
        return Report(isNumber ? WhyRefused(typed) : QOR_E_VALUE_OUT_OF_RANGE);
    }
    if (!SendParameters()) return;
    const RegisterRange range = GetRange();
    DWORD result = 0;
    {
        const CWaitCursor wait;
        const ProcessingToken token = TakeToken(this);
        result = LearnByteOrder(format);
        if (!result) result = WriteByHand(range, [&] { return group().WriteRaw(*ToServerText(typed, format)); });
    }
    if (!result) ShowValue(format.type == ModbusType::Bool ? *ToServerText(typed, format) : typed);
    Report(result);
}

static const OfferScreen<ConfigModbus2> kOffer("ConfigModbus2");
