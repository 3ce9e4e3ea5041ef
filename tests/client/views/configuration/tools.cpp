// The pages for options, alarm severities and raw registers.
#include "catalogue/variables.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "client/views/configuration/applications/display.ids.h"
#include "client/views/configuration/applications/events.ids.h"
#include "client/views/configuration/tools/alarm.ids.h"
#include "client/views/configuration/tools/namedregisters.ids.h"
#include "client/views/configuration/tools/options.ids.h"
#include "client/views/configuration/tools/rawregisters.ids.h"
#include "client/views/configuration/tools/rawvalue.h"
#include "platform/base/variant.h"
#include "shared/qorwidgets/qorcombo.h"
#include "shared/qorwidgets/qormultidoctemplate.h"
#include "tests/client/views/configuration/configtest.h"
#include <bit>

namespace {
using Names = std::vector<std::string>;
using Bytes = std::vector<std::uint8_t>;

class Tools : public ConfigTest {
protected:
    static bool IsChecked(Screen s, int box) { return s.w.Item<CButton>(box)->GetCheck(); }
    static bool Says(const wchar_t* part) {
        const std::vector<CString> messages = TakeMessages();
        return !messages.empty() && messages.back().find(part) != CString::npos;
    }
};

// ---- Options

class Options : public Tools {
protected:
    static constexpr const wchar_t* kTab = L"ConfigTransmitterOptions";
    static bool IsOpen(const wchar_t* view) {
        const auto* views = FindTemplateByViewName(view);
        return views && !views->GetDocuments().empty();
    }
    void HearStatus() {
        transmitter->ForgetRequests();
        PostMessage(app.mainFrame, WM_DEVICE_STATUS_CHANGED);
        ASSERT_TRUE(Wait(
            [&] { return std::ranges::any_of(transmitter->requests(), [](auto& r) { return r.first == 45000; }); }));
        SendMessage(app.mainFrame, WM_SYNC_CONFIG_PAGES, 0, LPARAM(transmitter->Number(kFeatureKey)));
        RunPending();
    }
};

TEST_F(Options, TheProgramFollowsEachOfThemOffAndOnAgain) {
    using namespace OptionsDialog;
    constexpr int kKey = 0xA878;  // two bits that no box has
    const struct {
        int box, mask;
        Option option;
        const wchar_t *tab, *view;
        int command, variable;
    } options[] = {
        {Api, 8, Option::API, L"ConfigApi", L"ApiProcessVars", ID_API_PROCESS_VARIABLES, Variable::ApiDensity},
        {EnhancedDensity, 16, Option::EnhancedDensity, L"ConfigEDTab1", L"EDProcessVars", ID_ED_PROCESS_VARIABLES,
         Variable::EdNetMassFlow},
        {Batcher, 32, Option::DiscreteBatcher, L"ConfigBatcher", nullptr, ID_RUN_BATCHER, -1},
        {Verification, 2048, Option::MeterVerification, nullptr, nullptr, 0, -1},
    };
    Configure({.type = DeviceType::Pike, .revision = 70}, ModbusRtu, {{kFeatureKey, kKey}});
    Screen display = Open(L"ConfigDisplay");
    PickCode(display, DisplayDialog::SlotOf(3), Variable::None);
    for (const auto& o : options)
        for (const bool on : {false, true}) {
            SCOPED_TRACE(std::to_string(o.box) + (on ? " on" : " off"));
            if (o.view && !on) {
                Choose(o.command);
                ASSERT_TRUE(IsOpen(o.view));
                AdvanceClock(20000);  // it holds the mouse until its first values
                Choose(ID_CONFIGURATION);
            }
            Screen s = Open(kTab);
            s.click(o.box);
            Apply(s);
            EXPECT_EQ(TakeMessages().size(), 1u) << "the question";
            EXPECT_EQ(transmitter->Number(kFeatureKey), on ? kKey : kKey & ~o.mask);
            EXPECT_FALSE(IsYellow(kTab));
            for (int round = 0; round < 2; ++round) {
                EXPECT_EQ(app.IsEnabled(o.option), on);
                EXPECT_TRUE(!o.tab || (Window().FindPage(o.tab) != nullptr) == on);
                EXPECT_TRUE(!o.view || !IsOpen(o.view));
                EXPECT_TRUE(!o.command || Screen{app.GetMainFrame()}.menuEnabled(o.command) == on);
                if (!round) HearStatus();
            }
            Open(L"ConfigDisplay");
            const auto* slot = display.w.Item<QorCodeCombo>(DisplayDialog::SlotOf(3));
            EXPECT_TRUE(o.variable < 0 || (slot->FindCode(o.variable) >= 0) == on);
            EXPECT_TRUE(slot->IsHot() && slot->GetSelectedCode() == Variable::None);
        }
}

TEST_F(Options, OneAtATimeAndOnlyWithBitAndCoil) {
    using namespace OptionsDialog;
    Configure({.type = DeviceType::Cobalt, .revision = 25}, ModbusRtu);
    Screen s = Open(kTab);
    s.click(Api);
    s.click(PulseOutput);
    EXPECT_TRUE(Says(L"one selection at a time"));
    EXPECT_FALSE(IsHot(s, PulseOutput));

    for (const int address : {45000, 72}) {
        transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .writes = true, .address = address});
        Apply(s);
        EXPECT_EQ(TakeMessages().size(), 2u) << "the question and the failure";
        EXPECT_TRUE(IsHot(s, Api) && !IsChecked(s, Api)) << address;
        EXPECT_TRUE(app.IsEnabled(Option::API)) << address;
    }
    transmitter->Behave();
    Apply(s);
    EXPECT_FALSE(IsYellow(kTab) || app.IsEnabled(Option::API));
    TakeMessages();
}

TEST_F(Options, OverHartNoneCanBeSwitched) {
    using namespace OptionsDialog;
    Configure({}, HartRs485);
    Screen s = Open(kTab);
    s.click(Api);
    EXPECT_EQ(Apply(s), Names{});
    EXPECT_EQ(TakeMessages().size(), 2u);
    EXPECT_TRUE(IsHot(s, Api));
}

// ---- Alarms

TEST_F(Tools, TheAlarmPageBeginsAnewAndYieldsToTheLog) {
    using namespace AlarmDialog;
    constexpr const char* kIndex = "wnc41237_AlarmIndexCode";
    Configure({.type = DeviceType::Fjorda, .revision = 20}, ModbusRtu, {{"wnc31138_OutputOptionBoard", 9}});
    Screen s = Open(L"ConfigAlarm");
    const auto *alarm = s.w.Item<QorCodeCombo>(Alarm), *severity = s.w.Item<QorCodeCombo>(Severity);
    EXPECT_LT(alarm->FindCode(53), 0) << "it has no second mA output";
    const int first = severity->GetSelectedCode();
    PickCode(s, Alarm, 2);
    PickCode(s, Severity, 3 - first - severity->GetSelectedCode());
    Open(L"ConfigSensor");
    Open(L"ConfigAlarm");
    EXPECT_EQ(transmitter->Number(kIndex), 1);
    EXPECT_EQ(severity->GetSelectedCode(), first);
    EXPECT_FALSE(IsYellow(L"ConfigAlarm"));

    Open(L"ConfigSensor");
    app.alarmLogOpenedFromMenu = true;
    transmitter->Set(kIndex, 40);
    Open(L"ConfigAlarm");
    EXPECT_TRUE(s.shown(LogNote) && !s.enabled(Alarm) && !s.enabled(Severity));
    EXPECT_EQ(transmitter->Number(kIndex), 40);
    app.alarmLogOpenedFromMenu = false;
    Open(L"ConfigSensor");
    Open(L"ConfigAlarm");
    EXPECT_TRUE(!s.shown(LogNote) && s.enabled(Severity));
    EXPECT_EQ(alarm->GetSelectedCode(), 1);
}

// ---- Raw registers

using namespace RawRegistersDialog;
constexpr const char *kByteOrder = "wnc40521_FloatingPointByteOrderCode",
                     *kFloat = "sfp40195_MassFlowCutoffForDigitalOutputs";

class Raw : public Tools {
protected:
    Screen Point(int location, int type, const wchar_t* address, bool hex = false) {
        Screen s = Open(L"ConfigModbus");
        s.click(location);
        s.click(type);
        s.type(Address, address);
        if (hex != IsChecked(s, Hexadecimal)) s.click(Hexadecimal);
        return s;
    }
    /// The last bytes of what the transmitter is sent; none without a write.
    Bytes Write(Screen s, const wchar_t* text, std::size_t count = 0) {
        transmitter->ForgetRequests();
        s.type(ValueText, text);
        s.click(WriteButton);
        const std::vector<ReceivedRequest> writes = transmitter->writes();
        if (writes.empty()) return {};
        const Bytes& data = writes.back().data;
        return count ? Bytes(data.end() - std::ptrdiff_t(count), data.end()) : data;
    }
    static CString Read(Screen s) {
        s.type(ValueText, L"");
        s.click(ReadButton);
        return s.text(ValueText);
    }
};

TEST_F(Raw, EachLocationAndTypeInEachByteOrder) {
    const struct {
        int location, type;
        const wchar_t *address, *text;
        bool hex;
        Bytes sent;  // in byte order 0
    } cases[] = {
        {Coil, Bool, L"95", L"1", false, {0xFF, 0x00}},
        {HoldingRegister, Bool, L"1445", L"1", false, {0x00, 0x01}},
        {HoldingRegister, Int, L"1445", L"-2", false, {0xFF, 0xFE}},
        {HoldingRegister, Uint, L"1445", L"65000", false, {0xFD, 0xE8}},
        {HoldingRegister, Uint, L"1445", L"00AB", true, {0x00, 0xAB}},
        {HoldingRegister, Dint, L"1439", L"-70000", false, {0xFF, 0xFE, 0xEE, 0x90}},
        {HoldingRegister, Udint, L"1439", L"4000040000", false, {0xEE, 0x6B, 0xC4, 0x40}},
        {HoldingRegister, Udint, L"1439", L"0001F00A", true, {0x00, 0x01, 0xF0, 0x0A}},
        {HoldingRegister, Real, L"195", L"1.2345", false, {0x3F, 0x9E, 0x04, 0x19}},
        // In another order these look like a signalling NaN and like infinity.
        {HoldingRegister, Real, L"195", L"1.0038911", false, {0x3F, 0x80, 0x7F, 0x81}},
        {HoldingRegister, Real, L"195", L"4.5738e-41", false, {0x00, 0x00, 0x7F, 0x80}},
    };
    constexpr std::size_t kOnTheLine[4][4] = {{0, 1, 2, 3}, {2, 3, 0, 1}, {1, 0, 3, 2}, {3, 2, 1, 0}};
    Configure({}, ModbusRtu);
    for (const auto& c : cases)
        for (int order = 0; order < 4; ++order) {
            SCOPED_TRACE(ToUtf8(c.text) + " in order " + std::to_string(order));
            transmitter->Set(kByteOrder, order);
            Screen s = order ? Open(L"ConfigModbus") : Point(c.location, c.type, c.address, c.hex);
            Bytes sent = c.sent;
            for (std::size_t i = 0; c.type == Real && i < 4; ++i) sent[i] = c.sent[kOnTheLine[order][i]];
            EXPECT_EQ(Write(s, c.text, sent.size()), sent);
            EXPECT_EQ(Read(s), c.text);
        }

    Screen s = Point(HoldingRegister, String, L"1371");
    s.type(Length, L"4");
    EXPECT_EQ(Write(s, L"Abc", 4), (Bytes{'A', 'b', 'c', ' '}));
    EXPECT_EQ(s.text(AddressName), L"GenericPort.GenericVeyra.str41371_HeaderLine1_Str22");
    EXPECT_EQ(Read(Point(InputRegister, Real, L"165")), L"1000");
    EXPECT_FALSE(s.enabled(WriteButton));
    transmitter->Tell("alarm A105");
    s.click(DiscreteInput);
    EXPECT_TRUE(IsChecked(s, Bool) && !s.enabled(Real) && !s.enabled(WriteButton));
    s.type(Address, L"230");
    EXPECT_EQ(Read(s), L"0");
    EXPECT_EQ(TakeMessages(), std::vector<CString>());
    EXPECT_FALSE(IsYellow(L"ConfigModbus"));
}

TEST(RawFloats, KeepTheirBitsAsText) {
    for (const DWORD bits : {0x15AE43FDu, 0x80000000u, 0x00000001u, 0x7F7FFFFFu, 0xFF800000u, 0xFFA00001u}) {
        VARIANT text, back;
        ASSERT_EQ(VariantChangeType(text, VARIANT(std::bit_cast<float>(bits)), VT_BSTR), S_OK);
        EXPECT_EQ(VariantChangeType(back, VARIANT(ToServerText(text.bstrVal, {RawType::Real}).value()), VT_R4), S_OK);
        EXPECT_EQ(back.ulVal, bits);
    }
}

TEST_F(Raw, NothingIsSentOnADoubt) {
    Configure({}, ModbusRtu);
    const struct {
        int type;
        const wchar_t *address, *text;
        bool hex;
        const wchar_t* message;
    } cases[] = {
        {Uint, L"1445", L"1G", true, L"write aborted"},  {Uint, L"1445", L"1FFFF", true, L"out of range"},
        {Uint, L"1445", L"1.5", false, L"out of range"}, {Int, L"1445", L"40000", false, L"out of range"},
        {Real, L"195", L"1.5x", false, L"out of range"}, {Uint, L"0", L"1", false, L"Modbus"},
        {Uint, L"14x5", L"1", false, L"Modbus"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Write(Point(HoldingRegister, c.type, c.address, c.hex), c.text), Bytes()) << c.text;
        EXPECT_TRUE(Says(c.message)) << c.text;
        Page(L"ConfigModbus").RestoreEditedFields();
    }
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 2, .address = 40521});
    Screen s = Point(HoldingRegister, Real, L"195");
    EXPECT_EQ(Write(s, L"2"), Bytes()) << "without its byte order";
    EXPECT_EQ(TakeMessages().size(), 1u);
    transmitter->Behave();
    transmitter->RefuseWrites();
    Write(s, L"2");
    EXPECT_TRUE(Says(L"rejected") && IsHot(s, ValueText));
    EXPECT_EQ(Read(Point(HoldingRegister, Uint, L"8888")), L"");
    EXPECT_TRUE(Says(L"synchronous read"));
}

TEST_F(Raw, AByteOrderWrittenByHandHoldsForTheOtherPagesAtOnce) {
    Configure({}, ModbusRtu);
    Screen events = Open(L"ConfigEvents");
    events.type(EventsDialog::Setpoint1, L"2.5");
    Write(Point(HoldingRegister, Uint, L"521"), L"2");
    EXPECT_EQ(app.GetTransmitter()->GetFloatByteOrder(), 2);
    Apply(Open(L"ConfigEvents"));
    EXPECT_EQ(transmitter->Number("sfp40241_Event1Setpoint"), 2.5);

    Screen s = Point(HoldingRegister, Real, L"241");
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .address = 40521});
    EXPECT_EQ(Read(s), L"2.5") << "in the order that was told last";
    TakeMessages();
}

TEST_F(Raw, TarnNeedsNoByteOrder) {
    Configure({.type = DeviceType::Tarn, .revision = 36}, ModbusRtu);
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 2, .address = 40521});
    Write(Point(HoldingRegister, Real, L"195"), L"2.5");
    EXPECT_EQ(transmitter->Number(kFloat), 2.5);
}

TEST_F(Raw, TheHexadecimalDisplayConvertsWhatStandsThere) {
    Configure({}, ModbusRtu);
    Screen s = Point(HoldingRegister, Udint, L"1439");
    s.type(ValueText, L"10");
    s.click(Hexadecimal);
    EXPECT_EQ(s.text(ValueText), L"0000000A");
    s.type(ValueText, L"fg");
    s.click(Hexadecimal);
    EXPECT_TRUE(Says(L"conversion aborted") && IsChecked(s, Hexadecimal));
    s.type(ValueText, L"ff");
    s.click(Int);
    EXPECT_EQ(s.text(ValueText), L"255");
    EXPECT_FALSE(IsChecked(s, Hexadecimal) || s.enabled(Hexadecimal));
}

TEST_F(Raw, NothingGoesToAnotherTransmitter) {
    Configure({}, ModbusRtu);
    Screen s = Point(HoldingRegister, Uint, L"1445");
    Write(s, L"5");
    EXPECT_TRUE(Write(Point(HoldingRegister, String, L"68"), L"X").size()) << "its own new tag is no other's";
    EXPECT_EQ(Read(Point(HoldingRegister, Uint, L"1445")), L"5");
    EXPECT_EQ(TakeMessages(), std::vector<CString>());

    transmitter->Misbehave({.kind = Misbehaviour::Busy, .address = 40127});  // nobody can tell whose line it is
    Write(s, L"5");
    s.type(ValueText, L"6");
    transmitter->Set("dw40127_SensorSerialNumber", 7);
    transmitter->Behave();
    CEvent().Lock(2100);  // as long as an identity is trusted
    s.click(WriteButton);
    EXPECT_EQ(transmitter->Number("w41445_PrinterCharsPerSecond"), 5);
    EXPECT_TRUE(Wait([&] { return !app.GetTransmitter(); }));
    TakeMessages();
}

TEST_F(Tools, RegistersByTheirNames) {
    using namespace NamedRegistersDialog;
    Configure({}, ModbusRtu, {{kByteOrder, 2}});
    const std::shared_ptr<CDialog> made = FindViewClassByName("ConfigModbus").dialog();
    auto& page = dynamic_cast<ConfigPage&>(*made);
    Window().GetSheet().AddPage(page);
    Window().GetSheet().SetActivePage(Window().GetSheet().GetPageIndex(page));
    Screen s{page};
    s.type(RegisterAddress, L"1439");
    s.click(NamedRegistersDialog::ReadRegister);
    EXPECT_EQ(s.text(RegisterName) + L" " + s.text(RegisterValue), L"dw41439_StartNumberBOL 70000");
    s.type(RegisterAddress, L"195");
    s.type(NewValue, L"1.75");
    s.click(NamedRegistersDialog::WriteRegister);
    EXPECT_EQ(transmitter->Number(kFloat), 1.75);
    EXPECT_TRUE(IsChecked(s, RegisterReadWrite));
    s.type(CoilAddress, L"95");
    s.click(SetCoil);
    EXPECT_EQ(transmitter->Number("b00095_EnableDisplayAutoScroll"), 1);
    EXPECT_TRUE(IsChecked(s, CoilState));
    EXPECT_EQ(TakeMessages(), std::vector<CString>());
    EXPECT_EQ(CrowdedIds(page), std::vector<int>());
    s.shot("ConfigModbus");

    s.type(RegisterAddress, L"0");
    s.click(NamedRegistersDialog::WriteRegister);
    EXPECT_TRUE(Says(L"Database Access Error"));
    EXPECT_EQ(s.text(RegisterValue), L"1.75000");
    Window().GetSheet().RemovePage(page);
}
}  // namespace
