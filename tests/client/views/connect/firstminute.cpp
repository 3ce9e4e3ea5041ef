// From the program's start to the first values, and what a new user meets on the way.
#include "catalogue/servers.h"
#include "client/device/delivery/pause.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/advice.h"
#include "client/shell/screen/screens.h"
#include "client/views/connect/connect.h"
#include "client/views/monitoring/processvars.h"
#include "platform/base/ports.h"
#include "platform/com/localserver.h"
#include "tests/client/views/technician.h"
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

using namespace ConnectDialog;

namespace {
// One model on one protocol. The name becomes both the test's name and the screenshot's, so it has
// to be unique and made of characters that GoogleTest accepts. The texts in shown are compared
// whole, decimals included.
struct Case {
    const char* name;
    int type, revision, protocol;
    std::vector<std::pair<int, const wchar_t*>> shown;
    std::vector<int> hidden;
};
namespace P = ProcessVarsDialog;
namespace F = FlowOnlyDialog;
// The protocol and revision matter as much as the type: type 21 shows its viscosity over Modbus in
// revision 37, but hides the value and its label over HART in revision 38.
const Case kCases[] = {
    {"LarkOverModbus",
     41,
     45,
     ModbusRtuButton,
     {{P::MassFlow, L"250.00000"}, {P::MassFlowUnit, L"g/s"}, {P::ExternalTemperature, L"22.00000"}},
     {P::GasFlow}},
    {"EarlyKavikOverHart",
     36,
     33,
     HartRs485Button,
     {{P::MassFlow, L"250.00000"}, {P::VolumeFlowUnit, L"l/s"}, {P::Density, L"0.99800"}},
     {P::ExternalTemperature}},
    {"TarnOverModbus", 21, 37, ModbusRtuButton, {{P::Viscosity, L"1.10000"}}, {}},
    {"TarnOverHart", 21, 38, HartRs485Button, {{P::Pressure, L"43.50000"}}, {P::Viscosity, P::ViscosityLabel}},
    {"SornOverHart", 30, 40, HartRs485Button, {{F::Flow, L"250.00000"}, {F::Temperature, L"23.50000"}}, {}},
    {"WendOverHart", 7, 10, HartRs485Button, {{F::Flow, L"250.00000"}, {F::Density, L"0.99800"}}, {}},
};
struct Models : Technician, testing::WithParamInterface<Case> {};
}  // namespace

TEST_P(Models, ShowTheirProcessVariables) {
    const Case& c = GetParam();
    Begin({.type = c.type, .revision = c.revision});
    See().click(c.protocol);
    // The screen starts with address 111 and keeps it for Modbus, so the transmitter's address 1
    // has to be typed. Choosing HART sets 0 by itself.
    if (c.protocol == ModbusRtuButton) See().type(Address, L"1");
    See().click(Connect);
    EXPECT_EQ(TakeMessages(), std::vector<CString>());
    for (const auto& [control, text] : c.shown)
        EXPECT_TRUE(Wait([&] { return See().text(control) == text; })) << control << ToUtf8(See().text(control));
    // Looked at after the values have arrived, because a control could also be absent merely
    // because the screen is not up yet.
    for (const int control : c.hidden) EXPECT_FALSE(See().shown(control)) << control;
    Screen{app.GetMainFrame()}.shot(c.name);
}
INSTANTIATE_TEST_SUITE_P(, Models, testing::ValuesIn(kCases), [](const auto& c) { return c.param.name; });

TEST_F(Technician, EveryFailureSaysWhatToDoAndTheProgramGoesOn) {
    Begin({.type = 41, .revision = 45});
    // Returns the text if there was exactly one message, otherwise their number as text. A search
    // for a phrase then fails on none or several, and a connection without trouble reads "0
    // messages".
    const auto connect = [&] {
        See().click(Connect);
        const auto messages = TakeMessages();
        return messages.size() == 1 ? messages[0] : Format(L"%d messages", int(messages.size()));
    };
    See().type(Address, L"1");
    auto& ports = *View()->Item<CComboBox>(Port);
    // Lends its terminal as a port that exists but is taken: the exclusive lock below plays the
    // other program, until close releases it. COM2 gets a path with nothing behind it, for the
    // missing adapter.
    const Transmitter other;
    const int held = open(other.port().c_str(), O_RDWR | O_NOCTTY | O_CLOEXEC);
    ASSERT_EQ(flock(held, LOCK_EX), 0);
    CRegKey(kPortsKey).Set({{L"COM2", CString(L"/dev/ttyNothing")}, {L"COM3", FromUtf8(other.port())}});
    // The screen was open before these ports were entered, so time passes before they are picked
    // from its list.
    AdvanceClock(1000);
    See().pick(Port, L"COM2");
    EXPECT_NE(connect().find(L"Plug the adapter in"), CString::npos);
    // The list names a port together with its path below /dev, so a terminal /dev/pts/5 would read
    // "COM3 (pts/5)".
    See().pick(Port, L"COM3 (" + FromUtf8(std::filesystem::relative(other.port(), "/dev").string()) + L")");
    EXPECT_NE(connect().find(L"in use by another program"), CString::npos);
    close(held);

    // Back to the port of the simulated transmitter, which is now there but keeps silent. The
    // advice has to move from the port to the connection parameters.
    ports.SetCurSel(0);
    transmitter->Misbehave({.kind = Misbehaviour::Silence});
    const CString silent = connect();
    EXPECT_NE(silent.find(L"is open, but the device did not respond"), CString::npos);
    EXPECT_NE(silent.find(L"connection parameters"), CString::npos);
    transmitter->Behave();
    See().type(Address, L"65001");
    EXPECT_NE(connect().find(L"65000"), CString::npos);
    // 65001 breaks the general limit, whereas 248 is within it and breaks only the narrower range
    // of Modbus, so the two messages name different limits.
    See().type(Address, L"248");
    EXPECT_NE(connect().find(L"from 1 to 247"), CString::npos);
    See().click(HartRs485Button);
    See().click(ByTag);
    // The escape ends before the T, which is no hex digit, so the second character is U+0130, one
    // that a tag can't carry.
    See().type(Tag, L"F\x130T-101");
    EXPECT_NE(connect().find(L"has a character"), CString::npos) << "the wiring isn't to blame";
    See().click(ModbusRtuButton);

    See().type(Address, L"1");
    constexpr const char* kModel = "wnc40120_DeviceTypeCode";
    // Kept so that the right type can be put back at the end. The last connection has to succeed
    // in the same session, which shows that none of the failures above left anything behind.
    const double known = transmitter->Number(kModel);
    transmitter->Set(kModel, 99);
    EXPECT_TRUE(connect().starts_with(L"The device answers")) << "and is not said to be out of reach";
    transmitter->Set(kModel, DeviceType::Nickel);
    See().click(HartRs485Button);
    EXPECT_NE(connect().find(L"does not support"), CString::npos) << "nor is one that is reached over Modbus only";
    See().click(ModbusRtuButton);
    transmitter->Set(kModel, known);
    EXPECT_EQ(connect(), L"0 messages");
    EXPECT_TRUE(Wait([&] { return See().text(P::MassFlow) == L"250.00000"; }));
}

TEST_F(Technician, ABusyTransmitterIsAskedAgainAndIsNotSaidToBeSilent) {
    Begin({.type = 41, .revision = 45});
    // Both protocols must tell a busy device from a silent one, at whatever point of the
    // connection it becomes busy.
    for (const int protocol : {ModbusRtuButton, HartRs485Button}) {
        See().click(protocol);
        See().type(Address, protocol == ModbusRtuButton ? L"1" : L"0");
        for (int known = 0; known < 6; ++known) {  // it may have told who it is, and more
            // The device answers as usual for the first few requests and is busy from then on, so
            // the six rounds break the connection at six different points.
            transmitter->Misbehave({.kind = Misbehaviour::Busy, .after = known});
            // Takes away the pauses while the device stays busy, or every round would sit through
            // them. The scale goes back to 1 before anything else runs.
            SetPauseScale(0);
            See().click(Connect);
            SetPauseScale(1);
            const auto messages = TakeMessages();
            ASSERT_EQ(messages.size(), 1u) << known;
            EXPECT_NE(messages[0].find(L"is busy"), CString::npos) << known << ToUtf8(messages[0]);
        }
        // Busy four times and then normal again: the repeated requests must bridge that without
        // telling the user.
        transmitter->Misbehave({.kind = Misbehaviour::Busy, .times = 4});
        See().click(Connect);
        EXPECT_EQ(TakeMessages(), std::vector<CString>());
        EXPECT_TRUE(Wait([&] { return See().text(P::MassFlow) == L"250.00000"; }));
        // Leaves the connection and brings the connect screen back, where the next protocol is
        // chosen.
        Choose(ID_DISCONNECT);
        Choose(ID_CONNECT);
    }
}

TEST_F(Technician, ThePortIsFreeWhenDisconnectIsDone) {
    for (const int protocol : {HartBell202Button, ModbusRtuButton}) {
        // The transmitter is started in the first round only and serves both. Disconnecting leaves
        // no view, so the second round has to open the screen itself.
        if (!transmitter) Begin({.type = 41, .revision = 45});
        if (!View()) OpenScreen(L"Connect");
        See().click(protocol);
        if (protocol == ModbusRtuButton) See().type(Address, L"1");
        See().click(Connect);
        ASSERT_TRUE(app.GetTransmitter());
        EXPECT_EQ(FindPortTrouble(L"COM1"), PortTrouble::InUse);
        app.OnDisconnect();
        // Asked straight after OnDisconnect with no waiting in between: the port must already be
        // released when the call returns, not some time later.
        EXPECT_EQ(FindPortTrouble(L"COM1"), PortTrouble::None);
    }
}

TEST_F(Technician, ASearchFindsTheDeviceAndADoubleClickConnects) {
    Begin({.type = 41, .revision = 45});
    See().click(HartRs485Button);
    See().click(Poll);
    // While the search has the port, the user can neither connect nor choose another one.
    EXPECT_FALSE(See().shown(Connect) || See().enabled(Port));
    See().shot("search");
    auto& found = *View()->Item<CListBox>(FoundDevices);
    ASSERT_TRUE(Wait([&] { return found.GetCount() == 1; }));
    // Poll address in three digits, then the tag filled up with spaces to eight characters, then
    // the type with the model's name.
    EXPECT_EQ(found.GetText(0), L"000:FT-101  ,41 (Lark A)");
    found.SetCurSel(0);
    // Selecting a device doesn't stop the search: the field moves on from 0 to the addresses asked
    // next. Only after the stop does it show the address of the selected device.
    ASSERT_TRUE(Wait([&] { return See().text(Address) != L"0"; })) << "it goes on";
    See().click(Poll);
    EXPECT_EQ(TakeMessages(), std::vector<CString>()) << "the user has stopped it";
    RunPending();
    EXPECT_EQ(See().text(Address), L"0") << "of the chosen device";
    See().click(Poll);
    ASSERT_TRUE(Wait([&] { return found.GetCount() == 1; }));
    // This time the search is still running when the double click comes, so the click has to end
    // it and connect as well.
    found.SetCurSel(0);
    See().doubleClick(FoundDevices);
    EXPECT_TRUE(Wait([&] { return See().text(P::MassFlow) == L"250.00000"; }));
}

TEST_F(Technician, EnterConnectsFromTheListOfDevicesToo) {
    Begin({.type = 41, .revision = 45});
    // No search has run, so there is no device in the list that Enter could choose; it has to act
    // as the Connect button does.
    See().key(FoundDevices, VK_RETURN);
    EXPECT_TRUE(app.GetTransmitter());
}

TEST_F(Technician, AStoppedSearchGivesTheAddressBack) {
    Begin({.type = 41, .revision = 45});
    See().type(Address, L"200");
    See().click(Poll);
    const auto asked = [&] { return std::stoi(See().text(Address)); };
    // The field shows the address being asked. A value between 1 and 200 can only come from the
    // search, so the 200 read after the stop is the typed one put back and not one the search has
    // reached.
    ASSERT_TRUE(Wait([&] { return asked() > 1 && asked() < 200; }, 60));
    See().click(Poll);
    EXPECT_EQ(See().text(Address), L"200");
}

TEST_F(Technician, ARegisteredServerGoesBeforeTheShippedOne) {
    Begin({.type = 41, .revision = 45});
    // Registers the server's own class under a path that doesn't exist. The failure to start
    // proves that the registered entry was used and that the program did not quietly fall back on
    // the shipped server.
    RegisterServer({GUID::Parse(kBusgate.appId),
                    L"",
                    L"other",
                    {{{GUID::Parse(kBusgate.classId), {}}, kBusgate.progId, {}, {}, {}}}},
                   L"/nowhere/busgate");
    See().click(Connect);
    EXPECT_NE(TakeMessages().at(0).find(L"could not be started"), CString::npos);
}

TEST_F(Technician, OldValuesDoNotPassAsPresentOnes) {
    Begin({.type = 41, .revision = 45, .link = registry.folder() / "line"});
    See().click(HartRs485Button);
    See().click(Connect);
    const auto shows = [&](const wchar_t* flow) {
        return Wait([&] {
            // Each look moves the program's clock on, since values grow old, and a lost line is
            // tried again, by that clock. An empty text stands for a value that has been taken
            // away.
            AdvanceClock(1000);
            return See().text(P::MassFlow) == flow;
        });
    };
    EXPECT_TRUE(shows(L"250.00000"));
    // Measured while the values are good: the advice may need room when it appears, and the frame
    // must be back at this height once it has gone.
    const int height = View()->GetParentFrame()->GetWindowRect().Height();
    transmitter->Unplug();
    EXPECT_TRUE(shows(L""));
    EXPECT_TRUE(See().shown(TemplateWithAdvice::Advice));
    // Only the value is withdrawn; the unit stays, as it is a setting and doesn't grow old.
    EXPECT_EQ(See().text(P::MassFlowUnit), L"g/s");
    transmitter->Plug();
    EXPECT_TRUE(shows(L"250.00000"));
    EXPECT_FALSE(See().shown(TemplateWithAdvice::Advice));
    EXPECT_EQ(View()->GetParentFrame()->GetWindowRect().Height(), height);

    transmitter->Unplug();
    Choose(ID_CONFIGURATION);
    EXPECT_NE(TakeMessages().at(0).find(L"Plug the adapter in"), CString::npos) << "the wiring is in order";
    const auto& bar = *static_cast<CStatusBar*>(app.GetMainFrame().GetDlgItem(59393));
    EXPECT_TRUE(Wait([&] { return !bar.GetPaneText(0).empty(); }));
    Choose(ID_DISCONNECT);
    EXPECT_EQ(bar.GetPaneText(0), L"") << "it may be plugged in again by now, and nobody would look";
}

TEST_F(Technician, APlcThatLeavesNoPauseIsNamedNotTheWiring) {
    constexpr std::wstring_view kAdvice = L"Another master, such as a PLC, is asking on this line.";
    constexpr const char *kNow = "plc 0.01", *kAndThen = "plc 1";
    Begin({.type = 41, .revision = 45});
    See().type(Address, L"1");
    const auto connect = [&](const char* how) {
        // The ending says how the other master talks: " 19200" gives it another speed, " ascii"
        // another mode, and an empty one leaves it as it is. The at(0) below also fails the test
        // if connecting brings no message.
        transmitter->Tell(std::string(kNow) + how);
        See().click(Connect);
        return TakeMessages().at(0).find(kAdvice) != CString::npos;
    };
    EXPECT_FALSE(connect(" 19200")) << "it might be noise";
    EXPECT_TRUE(connect(" ascii")) << "ours is RTU";
    EXPECT_TRUE(connect(""));
    See().click(ServicePortButton);
    // The same PLC, but at the service port the advice goes on with what to stop, so the search
    // takes in the word that follows the common sentence.
    transmitter->Tell(kNow);
    See().click(Connect);
    EXPECT_NE(TakeMessages().at(0).find(L"on this line. Stop"), CString::npos) << "he is at the service port";
    See().click(ModbusRtuButton);

    // With longer pauses the PLC leaves room for our requests, and the connection succeeds. It
    // turns to the short ones only when values are on the screen, to show that the advice also
    // comes up during a running connection.
    transmitter->Tell(kAndThen);
    See().click(Connect);
    EXPECT_EQ(TakeMessages(), std::vector<CString>());
    ASSERT_TRUE(Wait([&] { return See().text(P::MassFlow) == L"250.00000"; }));
    transmitter->Tell(kNow);
    const auto& bar = *static_cast<CStatusBar*>(app.GetMainFrame().GetDlgItem(59393));
    EXPECT_TRUE(Wait([&] { return See().text(TemplateWithAdvice::Advice).starts_with(kAdvice); }));
    EXPECT_TRUE(Wait([&] { return bar.GetPaneText(0).starts_with(kAdvice); }));
    Screen{app.GetMainFrame()}.shot("plc");
    Choose(ID_CONFIGURATION);
    EXPECT_NE(TakeMessages().at(0).find(kAdvice), CString::npos);
    See().close();
    // Silences the PLC. The advice has to go from both the screen and the status bar, or it would
    // blame a master that no longer asks.
    transmitter->Tell("plc 0");
    EXPECT_TRUE(Wait([&] { return !See().shown(TemplateWithAdvice::Advice) && bar.GetPaneText(0).empty(); }));
}
