// The pages for options, alarm severities and raw registers.
#include "catalogue/variables.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "client/views/configuration/applications/display.h"
#include "client/views/configuration/applications/events.h"
#include "client/views/configuration/applications/functionblocks.h"
#include "client/views/configuration/preferences.h"
#include "client/views/configuration/tools/alarm.h"
#include "client/views/configuration/tools/namedregisters.h"
#include "client/views/configuration/tools/options.h"
#include "client/views/configuration/tools/rawregisters.h"
#include "client/views/configuration/tools/rawvalue.h"
#include "platform/base/variant.h"
#include "platform/ui/readout.h"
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
    // Looks at the last message alone and takes the others away with it, so a later check starts
    // from an empty list.
    static bool Says(const wchar_t* part) {
        const std::vector<CString> messages = TakeMessages();
        return !messages.empty() && messages.back().find(part) != CString::npos;
    }
};

// ---- Options

class Options : public Tools {
protected:
    static constexpr const wchar_t* kTab = L"ConfigTransmitterOptions";
    struct View {
        int command;
        const wchar_t* name;
    };
    // One box of the options page and what depends on it. Members left at their defaults mean that
    // there is nothing to follow: no coil, no bit of the key, no tab, no views, no entry in a
    // list.
    struct Switch {
        int box;
        const char* coil = nullptr;
        Option option = Option::Count;  // its bit of the key
        const wchar_t* tab = nullptr;
        std::vector<View> views = {};
        int variable = -1;  // that only it offers
    };

    static bool IsOpen(const View& view) {
        const auto* views = FindTemplateByViewName(view.name);
        return views && !views->GetDocuments().empty();
    }
    // Passes on the key as the transmitter holds it now, the way a status read does, and lets the
    // program react. A change that the program has made only for itself would come to light here.
    void HearStatus() {
        if (!app.GetTransmitter()->HasFeatureKey()) return;
        SendMessage(app.mainFrame, WM_SYNC_CONFIG_PAGES, 0, app.GetTransmitter()->ReadFeatureKeyCode());
        RunPending();
    }
    // The views have to be closed in both cases: switching off closes them, and switching on just
    // enables their commands.
    void ExpectFollowed(const Switch& o, bool on) {
        EXPECT_TRUE(o.option == Option::Count || app.IsEnabled(o.option) == on);
        EXPECT_TRUE(!o.tab || (Window().FindPage(o.tab) != nullptr) == on);
        for (const View& view : o.views) {
            EXPECT_FALSE(IsOpen(view)) << view.name;
            EXPECT_EQ(Screen{app.GetMainFrame()}.menuEnabled(view.command), on) << view.name;
        }
    }
    // Switches one option, then checks the write and looks at its effects twice: right after it,
    // and again once the transmitter's key has been heard.
    void Turn(const Switch& o, bool on) {
        // Switching off begins with its views open, or their closing would prove nothing; for
        // switching on the list is empty.
        for (const View& view : on ? std::vector<View>() : o.views) {
            Choose(view.command);
            ASSERT_TRUE(IsOpen(view));
            AdvanceClock(20000);  // it holds the mouse until its first values
        }
        Choose(ID_CONFIGURATION);
        const int key = int(transmitter->Number(kFeatureKey));
        Screen s = Open(kTab);
        ASSERT_NE(IsChecked(s, o.box), on);
        s.click(o.box);
        Apply(s);
        EXPECT_EQ(TakeMessages().size(), 1u) << "the question";
        // The shift binds before the xor: one bit is flipped and the rest stay as they were. If
        // the option had the number 3, 0xA978 would become 0xA970. A switch that is a coil alone
        // leaves the key unchanged.
        EXPECT_EQ(transmitter->Number(kFeatureKey), o.option == Option::Count ? key : key ^ 1 << int(o.option));
        EXPECT_TRUE(!o.coil || transmitter->Number(o.coil) == on);
        EXPECT_FALSE(IsYellow(kTab));
        ExpectFollowed(o, on);
        HearStatus();
        ExpectFollowed(o, on);
    }
    /// Each off and on again, while `box` of another tab holds an edit.
    void TurnEach(TransmitterSettings model, Line line, const wchar_t* tab, int box, const std::vector<Switch>& all) {
        Presets presets = {
            {kFeatureKey, 0xA978},  // with two bits that no box has
            {"w31202_CoreProcessorDeviceType", model.type == DeviceType::Cobalt ? model.type : DeviceType::Nickel}};
        // Coils start at 1, since Turn insists that the box isn't in the wanted state yet, and
        // switching off comes first.
        for (const Switch& o : all)
            if (o.coil) presets.emplace_back(o.coil, 1);
        Configure(model, line, presets);
        Screen other = Open(tab);
        const auto* edited = other.w.Item<QorCodeCombo>(box);
        // Any entry but the chosen one: the first, or the second if the first is chosen. The list
        // may lose or gain an entry when an option is switched, so the edit is followed by its
        // code and not by its position.
        other.pick(box, edited->GetText(edited->GetCurSel() ? 0 : 1));
        const int code = edited->GetSelectedCode();
        for (const Switch& o : all)
            for (const bool on : {false, true}) {
                SCOPED_TRACE(std::to_string(o.box) + (on ? " on" : " off"));
                Turn(o, on);
                Open(tab);
                EXPECT_TRUE(o.variable < 0 || (edited->FindCode(o.variable) >= 0) == on);
                EXPECT_TRUE(edited->IsHot() && edited->GetSelectedCode() == code);
            }
    }
};

// clang-format off
TEST_F(Options, TabsMenusListsAndViewsFollowEachOfThem) {
    using namespace OptionsDialog;
    TurnEach({.type = DeviceType::Pike, .revision = 70}, ModbusRtu, L"ConfigDisplay", DisplayDialog::SlotOf(3), {
        {Api, "b00072_EnableAPI2540", Option::API, L"ConfigApi",
         {{ID_API_PROCESS_VARIABLES, L"ApiProcessVars"}, {ID_API_TOTALIZER_CONTROL, L"APITotalizerControl"}},
         Variable::ApiDensity},
        {EnhancedDensity, "b00073_EnableEnhancedDensity", Option::EnhancedDensity, L"ConfigEDTab1",
         {{ID_ED_PROCESS_VARIABLES, L"EDProcessVars"}, {ID_ED_TOTALIZER_CONTROL, L"EDTotalizerControl"}},
         Variable::EdNetMassFlow},
        {Batcher, nullptr, Option::DiscreteBatcher, L"ConfigBatcher",
         {{ID_RUN_BATCHER, L"BatcherRun"}, {ID_BATCHER_INVENTORIES, L"BatcherInventory"}}},
        {Verification, nullptr, Option::MeterVerification},
    });
}
TEST_F(Options, TheFillerFollowsTheBatcher) {
    TurnEach({.type = DeviceType::Brent, .revision = 44}, ModbusRtu, L"ConfigEvents", EventsDialog::Type1, {
        {OptionsDialog::Batcher, nullptr, Option::DiscreteBatcher, L"ConfigFilling", {{ID_RUN_FILLER, L"RunFiller"}}},
    });
}
TEST_F(Options, ThePidBlockIsABitAlone) {
    TurnEach({.type = DeviceType::Kavikf, .revision = 40}, ServicePort, L"ConfigFunctionBlocks",
             FunctionBlocksDialog::IntegratorType, {{OptionsDialog::PidBlock, nullptr, Option::FunctionBlock}});
}
TEST_F(Options, TheOthersAreCoilsAlone) {
    using namespace OptionsDialog;
    // These name no option, so the key has to stay the same while the coil changes.
    TurnEach({.type = DeviceType::Cobalt, .revision = 25}, ModbusRtu, L"ConfigEvents", EventsDialog::Type1, {
        {VolumeFlow, "b00071_EnableLineVolumeFlowCalcs"}, {Fingerprinting, "b00074_EnableMeterFingerprinting"},
        {Cryogenic, "b00081_EnableCryogenicModulusComp"}, {DrivePower, "b00084_EnableDrivePowerCompensation"},
        {PulseOutput, "b00085_EnablePulseOutput"},
    });
}
// clang-format on

TEST_F(Options, OneAtATimeAndOnlyWithBitAndCoil) {
    using namespace OptionsDialog;
    Configure({.type = DeviceType::Pike, .revision = 70}, ModbusRtu);
    Screen s = Open(kTab);
    EXPECT_EQ(s.text(ViscosityBox), L"Viscosity") << "there is no tab to see";
    // This click is an edit that isn't applied yet, and that is what makes the page turn down the
    // next one.
    s.click(Api);
    s.click(Cryogenic);
    EXPECT_TRUE(Says(L"one selection at a time"));
    EXPECT_FALSE(IsHot(s, Cryogenic));

    // The write to 45000 is refused in the first round, that to coil 72 (b00072_EnableAPI2540) in
    // the second. API needs both, so after either failure the option and its tab must still be
    // there, and HearStatus would show a key left half switched. The box keeps its edit, which is
    // why no second click is needed.
    for (const int address : {45000, 72}) {
        transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .writes = true, .address = address});
        EXPECT_EQ(Apply(s), Names{}) << address;
        EXPECT_EQ(TakeMessages().size(), 2u) << "the question and the failure";
        HearStatus();
        EXPECT_TRUE(IsHot(s, Api) && !IsChecked(s, Api)) << address;
        EXPECT_TRUE(app.IsEnabled(Option::API) && Window().FindPage(L"ConfigApi")) << address;
    }
    transmitter->Behave();
    Apply(s);
    EXPECT_FALSE(IsYellow(kTab) || app.IsEnabled(Option::API));
    TakeMessages();
}

TEST_F(Options, InASilenceNoneLooksSwitchedOff) {
    using namespace OptionsDialog;
    Configure({.type = DeviceType::Pike, .revision = 70}, ModbusRtu);
    Screen s = Open(kTab);
    // Without answers the box turns unknown, so that an old state isn't taken for the present one;
    // a click replaces this by the user's choice.
    const auto isUnknown = [&] { return IsUnknown(*s.w.GetDlgItem(Api)); };
    EXPECT_FALSE(isUnknown());
    transmitter->Misbehave({.kind = Misbehaviour::Silence});
    EXPECT_TRUE(Wait(isUnknown));
    s.click(Api);
    EXPECT_FALSE(isUnknown()) << "it shows the edit";
}

struct KeyOver : Options, testing::WithParamInterface<Technician::Line> {};
INSTANTIATE_TEST_SUITE_P(, KeyOver, testing::Values(Technician::ModbusRtu, Technician::HartRs485));
TEST_P(KeyOver, AStatusReadTakesNoBitThatMeansNothingOnTheModel) {
    // 0x382 sets the bits 1, 7, 8 and 9. The options as they were after connecting have to survive
    // when HearStatus brings the raw key again.
    Configure({.type = DeviceType::Kavikc, .revision = 50}, GetParam(),
              {{kFeatureKey, 0x382}, {"b00073_EnableEnhancedDensity", 1}});
    const auto t = app.GetTransmitter();
    EXPECT_FALSE(t->Has(Option::FrequencyInputOnly));
    // Repeats the refresh until it returns false, so that the options are noted after it has
    // settled.
    ASSERT_TRUE(Wait([&] { return !t->RefreshMonitorGroup(); }));
    const DWORD connected = t->GetOptions();
    HearStatus();
    EXPECT_EQ(t->GetOptions(), connected);
}

TEST_F(Options, OverHartNoneCanBeSwitched) {
    using namespace OptionsDialog;
    Configure({}, HartRs485);
    Screen s = Open(kTab);
    s.click(Api);
    EXPECT_EQ(Apply(s), Names{});
    EXPECT_TRUE(Says(L"over Modbus only"));
    EXPECT_FALSE(IsHot(s, Api));
}

TEST_F(Options, BelowRevision3NoHartCommandTellsOfThePressureCompensation) {
    using namespace OptionsDialog;
    constexpr int kFirstFrame = 1839;
    Configure({.type = DeviceType::Kavikc, .revision = 25}, HartRs485);
    Screen s = Open(kTab);
    const auto top = [&](int id) { return s.w.GetDlgItem(id)->GetWindowRect().top; };
    EXPECT_FALSE(s.shown(PressureCompensation));
    EXPECT_EQ(top(ViscosityBox), top(kFirstFrame)) << "its frame leaves no gap";
    EXPECT_TRUE(s.text(ViscosityBox).ends_with(L"see the Viscosity Tab"));
    EXPECT_TRUE(IsUnknown(*s.w.GetDlgItem(VolumeFlow)) && !IsUnknown(*s.w.GetDlgItem(Api)));
    EXPECT_FALSE(s.enabled(kFirstFrame)) << "all in it is grey";
    Choose(ID_PREFERENCES);
    EXPECT_TRUE(See().shown(PreferencesDialog::ExternalTemperature));
    EXPECT_FALSE(See().shown(PreferencesDialog::PressureCompensation));
}

// ---- Alarms

TEST_F(Tools, TheAlarmPageBeginsAnewAndYieldsToTheLog) {
    using namespace AlarmDialog;
    // Chooses in the transmitter which alarm is meant. The page and the alarm log both move it, so
    // they can't use it at the same time.
    constexpr const char* kIndex = "wnc41237_AlarmIndexCode";
    Configure({.type = DeviceType::Fjorda, .revision = 20}, ModbusRtu, {{"wnc31138_OutputOptionBoard", 9}});
    Screen s = Open(L"ConfigAlarm");
    const auto *alarm = s.w.Item<QorCodeCombo>(AlarmCode), *severity = s.w.Item<QorCodeCombo>(Severity);
    EXPECT_LT(alarm->FindCode(53), 0) << "it has no second mA output";
    const int first = severity->GetSelectedCode();
    PickCode(s, AlarmCode, 2);
    // Leaving and returning sets the page back to the first alarm, in the transmitter as well: the
    // index is 1 instead of the 2 picked above, and the severity is that of the first one again.
    Open(L"ConfigSensor");
    Open(L"ConfigAlarm");
    for (int i = 1; i < alarm->GetCount(); ++i) EXPECT_LT(alarm->GetCode(i - 1), alarm->GetCode(i));
    EXPECT_EQ(transmitter->Number(kIndex), 1);
    EXPECT_EQ(severity->GetSelectedCode(), first);

    Open(L"ConfigSensor");
    // From here the log owns the index. The page must leave the 40 in the register, show its note
    // and disable both lists, while it still names its own alarm 1.
    app.alarmLogOpenedFromMenu = true;
    transmitter->Set(kIndex, 40);
    Open(L"ConfigAlarm");
    EXPECT_TRUE(s.shown(LogNote) && !s.enabled(AlarmCode) && !s.enabled(Severity));
    EXPECT_EQ(alarm->GetSelectedCode(), 1) << "and not the log's alarm";
    EXPECT_EQ(transmitter->Number(kIndex), 40);
    app.alarmLogOpenedFromMenu = false;
    Open(L"ConfigSensor");
    Open(L"ConfigAlarm");
    EXPECT_TRUE(!s.shown(LogNote) && s.enabled(Severity));
    EXPECT_EQ(alarm->GetSelectedCode(), 1);

    transmitter->Tell("nolog 1");
    PickCode(s, AlarmCode, 3);
    Open(L"ConfigSensor");
    Open(L"ConfigAlarm");
    RunPending();
    EXPECT_EQ(alarm->GetSelectedCode(), 3) << "it has no first alarm, and that is no error";
}

TEST_F(Tools, TheAlarmLogAsksBeforeItTakesTheEntryOfAnEdit) {
    using namespace AlarmDialog;
    Configure({.type = DeviceType::Fjorda, .revision = 20}, ModbusRtu);
    Screen s = Open(L"ConfigAlarm");
    const auto* severity = s.w.Item<QorCodeCombo>(Severity);
    PickCode(s, Severity, severity->GetSelectedCode() ? 0 : 1);
    // The no keeps the edit and leaves the log closed; the yes gives up the edit and opens the
    // log. Two messages for two commands mean that nothing else was said.
    AnswerMessages({IDNO, IDYES});
    Choose(ID_ALARM_LOG);
    EXPECT_TRUE(IsHot(s, Severity) && !app.alarmLogOpenedFromMenu);
    Choose(ID_ALARM_LOG);
    EXPECT_TRUE(!IsHot(s, Severity) && app.alarmLogOpenedFromMenu);
    EXPECT_EQ(TakeMessages().size(), 2u) << "and no notice afterwards";
}

TEST_F(Tools, AfterTheAlarmLogThePageShowsItsOwnAlarmAgain) {
    using namespace AlarmDialog;
    constexpr const char* kIndex = "wnc41237_AlarmIndexCode";
    Configure({.type = DeviceType::Fjorda, .revision = 20}, ModbusRtu);
    Screen s = Open(L"ConfigAlarm");
    PickCode(s, AlarmCode, 3);
    Choose(ID_ALARM_LOG);
    // The log has to move the index away from 3 first, or finding 3 at the end would prove
    // nothing. Each look advances the clock by 500 beforehand.
    ASSERT_TRUE(Wait([&] { return AdvanceClock(500), transmitter->Number(kIndex) != 3; }));
    // Closing the log's view gives the index back to the page, which writes its own alarm 3 to the
    // transmitter.
    app.GetMainFrame().GetActiveView()->DestroyWindow();
    RunPending();
    EXPECT_EQ(s.w.Item<QorCodeCombo>(AlarmCode)->GetSelectedCode(), 3);
    EXPECT_TRUE(s.enabled(AlarmCode) && !s.shown(LogNote));
    EXPECT_EQ(transmitter->Number(kIndex), 3);
}

// ---- Raw registers

using namespace RawRegistersDialog;
// On the page a holding register goes without the 40000 of its name: 195 is sfp40195, and 521 is
// wnc40521. Misbehave takes the full number, such as 40521.
constexpr const char *kByteOrder = "wnc40521_FloatingPointByteOrderCode",
                     *kFloat = "sfp40195_MassFlowCutoffForDigitalOutputs";

class Raw : public Tools {
protected:
    // The order of the clicks matters: the location limits the types that can be chosen, and the
    // type decides whether Hexadecimal is enabled. That box is a toggle, so it is clicked just
    // when it differs from what is wanted.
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
        // Without this, the last write could be that of an earlier call, and one that didn't go
        // out would be missed.
        transmitter->ForgetRequests();
        s.type(ValueText, text);
        s.click(WriteButton);
        const std::vector<ReceivedRequest> writes = transmitter->writes();
        if (writes.empty()) return {};
        const Bytes& data = writes.back().data;
        return count ? Bytes(data.end() - std::ptrdiff_t(count), data.end()) : data;
    }
    static CString Read(Screen s) {
        // Emptied first, so that what stands there afterwards was really read: after a failure the
        // text stays empty.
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
    // For each byte order, the place in order 0 of the byte that goes out at each position. 1.2345
    // is 3F 9E 04 19 in order 0, so order 1 sends 04 19 3F 9E, order 2 sends 9E 3F 19 04, and
    // order 3 sends 19 04 9E 3F.
    constexpr std::size_t kOnTheLine[4][4] = {{0, 1, 2, 3}, {2, 3, 0, 1}, {1, 0, 3, 2}, {3, 2, 1, 0}};
    Configure({}, ModbusRtu);
    for (const auto& c : cases)
        for (int order = 0; order < 4; ++order) {
            SCOPED_TRACE(ToUtf8(c.text) + " in order " + std::to_string(order));
            transmitter->Set(kByteOrder, order);
            // Order 0 sets the page up. For the others it is just opened again, after the new
            // order is set in the transmitter, and has to keep its location, type and address.
            Screen s = order ? Open(L"ConfigModbus") : Point(c.location, c.type, c.address, c.hex);
            Bytes sent = c.sent;
            // Of these types only Real follows the byte order: -70000 as a Dint goes out as FF FE
            // EE 90 in all four.
            for (std::size_t i = 0; c.type == Real && i < 4; ++i) sent[i] = c.sent[kOnTheLine[order][i]];
            EXPECT_EQ(Write(s, c.text, sent.size()), sent);
            EXPECT_EQ(Read(s), c.text);
        }

    Screen s = Point(HoldingRegister, String, L"1371");
    s.type(Length, L"4");
    // Four characters were asked for, so Abc is filled up with a blank.
    EXPECT_EQ(Write(s, L"Abc", 4), (Bytes{'A', 'b', 'c', ' '}));
    EXPECT_EQ(s.text(AddressName), L"GenericPort.GenericVeyra.str41371_HeaderLine1_Str22");
    EXPECT_EQ(Read(Point(InputRegister, Real, L"165")), L"1000");
    EXPECT_FALSE(s.enabled(WriteButton));
    transmitter->Tell("alarm A105");
    s.click(DiscreteInput);
    // Picking a discrete input moves the type from Real to Bool by itself, since it holds a single
    // bit.
    EXPECT_TRUE(IsChecked(s, Bool) && !s.enabled(Real) && !s.enabled(WriteButton));
    s.type(Address, L"230");
    EXPECT_EQ(Read(s), L"0");
    EXPECT_EQ(TakeMessages(), std::vector<CString>());
    EXPECT_FALSE(IsYellow(L"ConfigModbus"));
}

TEST(RawFloats, KeepTheirBitsAsText) {
    // Negative zero, the smallest denormal, the largest finite number, negative infinity and a
    // signalling NaN are among them. The bits are compared because as floats -0 equals 0, and a
    // NaN isn't even equal to itself.
    for (const DWORD bits : {0x15AE43FDu, 0x80000000u, 0x00000001u, 0x7F7FFFFFu, 0xFF800000u, 0xFFA00001u}) {
        VARIANT text, back;
        ASSERT_EQ(VariantChangeType(text, VARIANT(std::bit_cast<float>(bits)), VT_BSTR), S_OK);
        EXPECT_EQ(VariantChangeType(back, VARIANT(ToServerText(text.bstrVal, {ModbusType::Float}).value()), VT_R4),
                  S_OK);
        EXPECT_EQ(back.ulVal, bits);
    }
}

TEST_F(Raw, NothingIsSentOnADoubt) {
    Configure({}, ModbusRtu);
    // The doubts: 1G is no hexadecimal number, 1FFFF is above the 65535 of a Uint, 40000 is above
    // the 32767 of an Int, 1.5 isn't whole, 1.5x is no number, and 0 and 14x5 are no addresses.
    const struct {
        int type;
        const wchar_t *address, *text;
        bool hex;
        const wchar_t* message;
    } cases[] = {
        {Uint, L"1445", L"1G", true, L"write aborted"},    {Uint, L"1445", L"1FFFF", true, L"out of range"},
        {Uint, L"1445", L"1.5", false, L"out of range"},   {Int, L"1445", L"40000", false, L"out of range"},
        {Real, L"195", L"1.5x", false, L"enter a number"}, {Uint, L"0", L"1", false, L"Modbus"},
        {Uint, L"14x5", L"1", false, L"Modbus"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Write(Point(HoldingRegister, c.type, c.address, c.hex), c.text), Bytes()) << c.text;
        EXPECT_TRUE(Says(c.message)) << c.text;
        Page(L"ConfigModbus").RestoreEditedFields();
    }
    // A float can't be put in order without register 40521, so nothing goes out here. On Tarn and
    // CalderNOC, in WithoutByteOrder, the same refusal doesn't stop the write.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 2, .address = 40521});
    Screen s = Point(HoldingRegister, Real, L"195");
    EXPECT_EQ(Write(s, L"2"), Bytes()) << "without its byte order";
    EXPECT_EQ(TakeMessages().size(), 1u);
    transmitter->Behave();
    transmitter->RefuseWrites();
    // A write that the transmitter rejects leaves the text as an edit, so the user can send it
    // again.
    Write(s, L"2");
    EXPECT_TRUE(Says(L"rejected") && IsHot(s, ValueText));
    EXPECT_EQ(Read(Point(HoldingRegister, Uint, L"8888")), L"");
    EXPECT_TRUE(Says(L"synchronous read"));
}

/// It may reset or start something, and only the user knows.
TEST_F(Raw, AWriteGoesOutOnceThoughItIsNotConfirmed) {
    constexpr int kAcknowledged = 5;  // still at it
    Configure({}, ModbusRtu);
    // In both cases the transmitter may have done the work already. The silence lasts for one
    // request, so a repeated write would get through and be counted, and the size would be 2.
    for (const Misbehaviour m : {Misbehaviour{.kind = Misbehaviour::Silence, .times = 1, .writes = true},
                                 Misbehaviour{.kind = Misbehaviour::Remark, .code = kAcknowledged, .writes = true}}) {
        transmitter->ForgetRequests();
        transmitter->Misbehave(m);
        Write(Point(Coil, Bool, L"40"), L"1");
        EXPECT_EQ(transmitter->writes().size(), 1u);
        EXPECT_TRUE(Says(L"No response"));
    }
    // Busy means that the write wasn't carried out, so it can be repeated without doing something
    // twice. It succeeds once the transmitter is ready, and is reported if that stays busy.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .times = 1, .writes = true});
    Write(Point(Coil, Bool, L"40"), L"1");
    EXPECT_EQ(TakeMessages(), std::vector<CString>()) << "nothing was done: it goes again";
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .writes = true});
    Write(Point(Coil, Bool, L"40"), L"1");
    EXPECT_TRUE(Says(L"is busy"));
}

TEST_F(Raw, AValueStaysWithItsRegisterUnlessItWasTyped) {
    Configure({}, ModbusRtu, {{"w41445_PrinterCharsPerSecond", 120}});
    Screen s = Point(HoldingRegister, Uint, L"1445");
    EXPECT_EQ(Read(s), L"120");
    // The 120 was read from 41445, so it disappears with the address. The 7 below is typed and
    // belongs to the user: it stays when the address changes.
    s.type(Address, L"1446");
    EXPECT_EQ(s.text(ValueText), L"");
    s.type(ValueText, L"7");
    s.type(Address, L"1445");
    EXPECT_EQ(s.text(ValueText), L"7");
    // The text 5 is sent as a Bool, so the page shows 1 afterwards. That no longer counts as
    // typed, and choosing another type clears it.
    Write(Point(HoldingRegister, Bool, L"1445"), L"5");
    EXPECT_EQ(s.text(ValueText), L"1") << "what was sent";
    s.click(Int);
    EXPECT_EQ(s.text(ValueText), L"");
    s.click(String);
    transmitter->ForgetRequests();
    s.click(WriteButton);
    EXPECT_EQ(transmitter->writes().size(), 0u) << "nobody has typed a text";
    EXPECT_EQ(TakeMessages().size(), 1u);
}

TEST_F(Raw, AByteOrderWrittenByHandHoldsForTheOtherPagesAtOnce) {
    Configure({}, ModbusRtu);
    Screen events = Open(L"ConfigEvents");
    // Typed before the order changes and applied after it: the edit has to be sent in the order
    // that holds then.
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

class WithoutByteOrder : public Raw, public testing::WithParamInterface<int> {
    void Prepare() override {
        Raw::Prepare();
        transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 2, .address = 40521});
    }
};
TEST_P(WithoutByteOrder, FloatsAreWrittenInTheServers) {
    Configure({.type = GetParam(), .revision = 36}, ModbusRtu);
    // The number arrives as 2.5 though no order was told, so the one that the program falls back
    // on fits what the simulated transmitter uses.
    Write(Point(HoldingRegister, Real, L"195"), L"2.5");
    EXPECT_EQ(transmitter->Number(kFloat), 2.5);
}
INSTANTIATE_TEST_SUITE_P(, WithoutByteOrder, testing::Values(DeviceType::Tarn, DeviceType::CalderNOC));

TEST_F(Raw, TheHexadecimalDisplayConvertsWhatStandsThere) {
    Configure({}, ModbusRtu);
    Screen s = Point(HoldingRegister, Udint, L"1439");
    s.type(ValueText, L"10");
    // The click converts the text that is there: 10 becomes 0000000A, with eight digits for the 32
    // bits of a Udint.
    s.click(Hexadecimal);
    EXPECT_EQ(s.text(ValueText), L"0000000A");
    s.type(ValueText, L"fg");
    s.click(Hexadecimal);
    EXPECT_TRUE(Says(L"conversion aborted") && IsChecked(s, Hexadecimal));
    s.type(ValueText, L"ff");
    // Int has no hexadecimal display, so picking it turns ff into 255, clears the box and disables
    // it.
    s.click(Int);
    EXPECT_EQ(s.text(ValueText), L"255");
    EXPECT_FALSE(IsChecked(s, Hexadecimal) || s.enabled(Hexadecimal));
}

TEST_F(Raw, NothingGoesToAnotherTransmitter) {
    Configure({}, ModbusRtu);
    Screen s = Point(HoldingRegister, Uint, L"1445");
    Write(s, L"5");
    // Changing the tag must not make the program take the transmitter for another one: the next
    // reading still works.
    EXPECT_TRUE(Write(Point(HoldingRegister, String, L"68"), L"X").size()) << "its own new tag is no other's";
    EXPECT_EQ(Read(Point(HoldingRegister, Uint, L"1445")), L"5");
    EXPECT_EQ(TakeMessages(), std::vector<CString>());

    transmitter->Misbehave({.kind = Misbehaviour::Busy, .address = 40122});  // nobody can tell whose line it is
    Write(s, L"5");
    s.type(ValueText, L"6");
    // The transmitter is exchanged behind the program's back and the time of trust runs out, so
    // the program has to find out who answers before it sends. The 6 isn't written, the register
    // keeps its 5, and the connection is given up.
    ExchangeUnnoticed();
    transmitter->Behave();
    OutlastTrust();
    s.click(WriteButton);
    EXPECT_EQ(transmitter->Number("w41445_PrinterCharsPerSecond"), 5);
    EXPECT_TRUE(Wait([&] { return !app.GetTransmitter(); }));
    TakeMessages();
}

TEST_F(Raw, PasswordsAreMaskedAndNotLeftBehind) {
    Configure({.type = DeviceType::Pike, .revision = 70}, ModbusRtu);
    // Masking depends on the registers that a value spans: 1114 is open as a Uint, but as a Udint
    // it takes in 1115 as well and is masked. The plus sign of +1358 makes no difference.
    const struct {
        int location, type;
        const wchar_t* address;
        bool isMasked;
    } cases[] = {
        {HoldingRegister, Uint, L"1115", true},  {HoldingRegister, Uint, L"1116", false},
        {HoldingRegister, Udint, L"1114", true}, {HoldingRegister, Uint, L"1114", false},
        {HoldingRegister, Uint, L"+1358", true}, {Coil, Bool, L"97", false},
    };
    for (const auto& c : cases) {
        Screen s = Point(c.location, c.type, c.address);
        // A field that isn't masked must not begin with what the case before has shown: it is
        // empty until it is read.
        EXPECT_TRUE(c.isMasked || s.text(ValueText).empty()) << c.address;
        EXPECT_NE(Read(s), L"");
        EXPECT_EQ(s.w.Item<CEdit>(ValueText)->IsMasked(), c.isMasked) << c.address;
    }
}

// ---- Registers by their names

class Named : public Tools {
protected:
    // The tab ConfigModbus shows the page for raw registers, so this one is made by hand from the
    // view class of that name and added to the sheet. m_page keeps it alive meanwhile.
    Screen OpenPage() {
        m_page = FindViewClassByName("ConfigModbus").dialog();
        auto& page = dynamic_cast<ConfigPage&>(*m_page);
        Window().GetSheet().AddPage(page);
        Window().GetSheet().SetActivePage(Window().GetSheet().GetPageIndex(page));
        return {page};
    }
    static void Read(Screen s, const wchar_t* address) {
        s.type(NamedRegistersDialog::RegisterAddress, address);
        s.click(NamedRegistersDialog::ReadRegister);
    }
    static void Write(Screen s, const wchar_t* address, const wchar_t* text) {
        s.type(NamedRegistersDialog::RegisterAddress, address);
        s.type(NamedRegistersDialog::NewValue, text);
        s.click(NamedRegistersDialog::WriteRegister);
    }
    void TearDown() override {
        // The sheet must let go of the page before m_page is reset, and both come before the
        // teardown of the base class.
        if (m_page) Window().GetSheet().RemovePage(dynamic_cast<ConfigPage&>(*m_page));
        m_page.reset();
        Tools::TearDown();
    }

private:
    std::shared_ptr<CDialog> m_page;
};

TEST_F(Named, AreReadAndWritten) {
    using namespace NamedRegistersDialog;
    Configure({}, ModbusRtu, {{kByteOrder, 2}});
    Screen s = OpenPage();
    Read(s, L"1439");
    EXPECT_EQ(s.text(RegisterName) + L" " + s.text(RegisterValue), L"dw41439_StartNumberBOL 70000");
    // The write of order 3 must take effect at once, since the next line sends a float; in the old
    // order 2 it wouldn't arrive as 1.75.
    Write(s, L"521", L"3");
    Write(s, L"195", L"1.75");
    EXPECT_EQ(transmitter->Number(kFloat), 1.75) << "in the new byte order";
    EXPECT_TRUE(IsChecked(s, RegisterReadWrite));
    s.type(CoilAddress, L"95");
    s.click(SetCoil);
    EXPECT_EQ(transmitter->Number("b00095_EnableDisplayAutoScroll"), 1);
    EXPECT_TRUE(IsChecked(s, CoilState));
    EXPECT_EQ(TakeMessages(), std::vector<CString>());
    EXPECT_EQ(CrowdedIds(s.w), std::vector<int>());
    s.shot("ConfigModbus");

    Write(s, L"0", L"1");
    EXPECT_TRUE(Says(L"Database Access Error"));
    EXPECT_EQ(s.text(RegisterValue), L"1.75000");
}

TEST_F(Named, OnBothPagesAWriteWithoutAnAnswerIsNotCalledRejected) {
    Configure({}, ModbusRtu);
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .writes = true});
    const auto expectUnanswered = [&](double written) {
        // The transmitter has taken the value and only its answer is missing, so a message that
        // calls the write rejected would be wrong.
        EXPECT_EQ(transmitter->Number(kFloat), written);
        const CString told = TakeMessages().at(0);
        EXPECT_TRUE(told.find(L"No response") != told.npos && told.find(L"rejected") == told.npos) << ToUtf8(told);
    };
    Screen raw = Open(L"ConfigModbus");
    for (const int choice : {HoldingRegister, Real}) raw.click(choice);
    raw.type(Address, L"195");
    raw.type(ValueText, L"2");
    raw.click(WriteButton);
    expectUnanswered(2);
    // Takes back the unconfirmed edit before the other page is opened.
    Page(L"ConfigModbus").RestoreEditedFields();
    Write(OpenPage(), L"195", L"3");
    expectUnanswered(3);
}

TEST_F(Named, PasswordsAreMaskedAndNotLeftBehind) {
    using namespace NamedRegistersDialog;
    Configure({}, ModbusRtu);
    Screen s = OpenPage();
    const auto isMasked = [&](int edit) { return s.w.Item<CEdit>(edit)->IsMasked(); };
    Write(s, L"1115", L"987");
    EXPECT_EQ(transmitter->Number("w41115_DisplayOfflinePassword"), 987);
    EXPECT_TRUE(isMasked(NewValue) && isMasked(RegisterValue));
    s.type(RegisterAddress, L"1116");
    // The new value is cleared with the address because it belonged to the password. The register
    // value still shows the old reading, so it stays masked until the next one.
    EXPECT_TRUE(!isMasked(NewValue) && s.text(NewValue).empty() && isMasked(RegisterValue));
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 2, .address = 41116});
    Read(s, L"1116");
    // Once the failed reading has emptied the field, there is nothing left to mask.
    EXPECT_TRUE(!isMasked(RegisterValue) && s.text(RegisterValue).empty());
    TakeMessages();
}
}  // namespace
