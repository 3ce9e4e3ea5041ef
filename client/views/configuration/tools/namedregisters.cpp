// Another tab "Modbus", which no model is offered: one register and one coil of those that have a name.
#include "client/views/configuration/tools/namedregisters.h"
#include "catalogue/servers.h"
#include "client/device/access/busy.h"
#include "client/device/displays/numberdisplays.h"
#include "client/shell/page/pagerows.h"
#include "client/shell/screen/controlvalue.h"
#include "client/views/configuration/tools/registerrange.h"
#include "client/views/configuration/tools/texts.h"
#include "platform/ui/app.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qortools/itemnames.h"

namespace {
using namespace NamedRegistersDialog;

constexpr Control access(int id, const wchar_t* text) { return Ctl<CRadioButton>(id, text, Disabled); }
constexpr Line kLines[] = {
    Box(RegisterBox, L"Register"),
    Row({-1, L"Address:"}, Ctl<CEdit>(RegisterAddress), button(ReadRegister, L"Read Register")),
    Row({-1, L"New Value:"}, edit(NewValue), button(WriteRegister, L"Write New Value")),
    Row({1304, L"Name:"}, Ctl<CEdit>(RegisterName, L"", Disabled | Fill)),
    Row({-1, L"Value:"}, edit(RegisterValue, Disabled)),
    Row({-1, L"Type:"}, codes(RegisterType, L"CanonicalDataType", Disabled)),
    Row(access(RegisterReadOnly, L"Read Only"), access(RegisterWriteOnly, L"Write Only"),
        access(RegisterReadWrite, L"Read/Write")),
    Row({1302, L"All values displayed as decimal."}),
    EndBox(),
    Box(CoilBox, L"Coil"),
    Row({-1, L"Actual Address:"}, Ctl<CEdit>(CoilAddress), button(ReadCoil, L"Read Coil")),
    Row({1305, L"Name:"}, Ctl<CEdit>(CoilName, L"", Disabled | Fill)),
    Row({-1, L"State:"}, check(CoilState, L"", Disabled), button(SetCoil, L"Set Coil"),
        button(ClearCoil, L"Clear Coil")),
    Row(access(CoilReadOnly, L"Read Only"), access(CoilWriteOnly, L"Write Only"), access(CoilReadWrite, L"Read/Write")),
    EndBox(),
    Row({PortWarning,
         L"WARNING!  You are connected via 485 which masks many modbus registers and coils.  The USP gives full "
         L"access.",
         Note}),
};
constexpr DialogTemplate kDialog{157, L"Modbus", kLines};

/// One half of the page.
struct Watch {
    int address, name, value, readOnly, readWrite;
    RegisterTable table;  // that is searched first
};
constexpr Watch kRegister{RegisterAddress,  RegisterName,      RegisterValue,
                          RegisterReadOnly, RegisterReadWrite, kInputRegisters};
constexpr Watch kCoil{CoilAddress, CoilName, CoilState, CoilReadOnly, CoilReadWrite, kCoils};
}  // namespace

class ConfigModbus : public PageOf<ConfigModbusGroup> {
public:
    ConfigModbus() : PageOf(kDialog, IDS_CONFIG_MODBUS) { Own({NewValue}); }

protected:
    bool OnPageMessage(MSG& m) override {
        return bool(On(m, this)
                        .Changed(RegisterAddress, &ConfigModbus::OnControlChanged)
                        .Clicked(ReadRegister, &ConfigModbus::OnReadRegister)
                        .Clicked(ReadCoil, &ConfigModbus::OnReadCoil)
                        .Clicked(WriteRegister, &ConfigModbus::OnWriteRegister)
                        .Clicked({SetCoil, ClearCoil}, &ConfigModbus::OnWriteCoil));
    }
    void UpdateControls() override {
        ShowIf(!Session().IsUSP(), {PortWarning});
        MaskIf(GetRange(kRegister).HoldsPassword(), Edit(NewValue));
    }

private:
    void OnReadRegister() { Report(Read(kRegister)); }
    void OnReadCoil() { Report(Read(kCoil)); }
    void OnWriteRegister();
    void OnWriteCoil(WPARAM button, LPARAM);
    RegisterRange GetRange(const Watch& w) const { return RegisterRange::Of(w.table, GetDlgItemText(w.address), 1); }
    DWORD Read(const Watch&);
    DWORD Write(const Watch&);
    DWORD WatchItem(const Watch&, const CString& name);
    void ReportRejected(DWORD result) const;
};

DWORD ConfigModbus::Read(const Watch& watch) {
    const CString name = GetRange(watch).FindName();
    if (name.empty()) return QOR_E_DATABASE_ACCESS;
    const CWaitCursor wait;
    const ProcessingToken token = TakeToken(this);
    if (const DWORD result = WatchItem(watch, name)) return result;
    ClientSideItem* item = group().FindItemByControl(watch.value);
    const DWORD result = group().ReadItems({&item, 1});
    ShowValues(group(), false);  // after a failure it has no value
    return result;
}
DWORD ConfigModbus::WatchItem(const Watch& watch, const CString& name) {
    if (ClientSideItem* former = group().FindItemByControl(watch.value))
        if (const DWORD result = group().RemoveItems({&former, 1})) return result;
    const RegisterFacts facts = registerFacts(ToUtf8(name));
    const bool isReadOnly = facts.table == kDiscreteInputs || facts.table == kInputRegisters;
    SetDlgItemText(watch.name, name);
    Item<CButton>(isReadOnly ? watch.readOnly : watch.readWrite)->SetCheck(true);
    if (watch.value == RegisterValue) {
        Combo(RegisterType).Display(std::to_wstring(int(facts.type)));
        MaskIf(GetRange(watch).HoldsPassword(), Edit(RegisterValue));
    }

    const DisplayPtr display = facts.type == ModbusType::UInt32 ? ShowWordSwappedLong{} : DisplayPtr();
    std::vector<std::unique_ptr<ClientSideItem>> items;
    items.emplace_back(
        new ClientSideItem(&group(), QorUtility::ExpandRegisterName(name, kRegisterBranch), display, {watch.value}));
    return group().AddItems(std::move(items));
}
/// What has been requested of the item.
DWORD ConfigModbus::Write(const Watch& watch) {
    const CWaitCursor wait;
    const ProcessingToken token = TakeToken(this);
    ClientSideItem* item = group().FindItemByControl(watch.value);
    item->FlagPending();
    const RegisterRange range = RegisterRange::Of(ToUtf8(GetDlgItemText(watch.name)));
    if (const DWORD result = WriteByHand(range, [this] { return group().WritePendingItems(true); })) return result;
    if (!group().ReadItems({&item, 1})) ShowValues(group(), true);
    return 0;
}

void ConfigModbus::OnWriteRegister() {
    DWORD result = Read(kRegister);
    if (!result) result = TakeControlValue(*group().FindItemByControl(RegisterValue), Edit(NewValue));
    if (!result) result = Write(kRegister);
    if (result) return ReportRejected(result);
    Edit(NewValue).ClearHot(true);
    OnControlChanged();
}
void ConfigModbus::OnWriteCoil(WPARAM button, LPARAM) {
    DWORD result = Read(kCoil);
    if (!result) result = group().FindItemByControl(CoilState)->SetText(int(button) == SetCoil ? L"1" : L"0");
    if (!result) result = Write(kCoil);
    if (result) ReportRejected(result);
}
void ConfigModbus::ReportRejected(DWORD result) const {
    const auto error = CreateQorError(result, m_contextId);
    if (!IsRefusal(result) && result != QOR_S_NO_RESPONSE) error->AddTo(QOR_S_VALUE_REJECTED, m_contextId);
    error->ReportError();
}

static const OfferScreen<ConfigModbus> kOffer("ConfigModbus");
