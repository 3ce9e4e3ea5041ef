// The tabs "Device" and "RS-485": changes that could cut the line.
#include "client/device/connection/identity.h"
#include "client/device/delivery/pause.h"
#include "client/device/kinds/portcodes.h"
#include "client/shell/app/commands.h"
#include "client/views/configuration/device/comm.h"
#include "client/views/configuration/device/device.h"
#include "client/views/configuration/measurement/flow.h"
#include "client/views/connect/connect.h"
#include "client/views/connect/connectionsettings.h"
#include "shared/qorwidgets/qorcombo.h"
#include "tests/client/views/configuration/configtest.h"
#include <algorithm>

namespace {
using namespace DeviceDialog;
using namespace CommDialog;
// Names under which the simulated transmitter keeps its settings. Their digits are the register
// that a Modbus write of the setting leaves in Written(): w40047 shows up there as 40047, b00083
// as 83.
constexpr const char *kPollingAddress = "w40047_HARTSlaveAddressNickname", *kLoop = "w42620_Bell202HARTLoopCurrentMode",
                     *kBurst = "b00083_EnableHARTBurstMode", *kDamping = "sfp40189_FlowRateInternalDamping";
// Passed to Misbehave as the command, so that reads of a register fail while a write to the same
// register still gets through.
constexpr int kReadHoldingRegisters = 3;
TransmitterSettings Kavik() { return {.type = DeviceType::Kavika, .revision = 50}; }

// Common ground of the tests below: Answer() presses Apply and collects the messages, Written()
// tells what reached the transmitter and in which order, Profile() what was stored for the next
// connection, and ExpectFloatsTravel() whether the line still works.
class DevicePage : public ConfigTest {
protected:
    /// The messages of an Apply that gets these answers.
    static std::vector<CString> Answer(Screen s, std::initializer_list<int> answers) {
        // The replies must be queued before the click, since the messages come up while it is
        // handled. The result may be longer than the replies: one IDOK yields two messages when a
        // refusal follows the question.
        AnswerMessages(answers);
        s.click(ConfigPage::ApplyButton);
        return TakeMessages();
    }
    // One number per write request, in order of arrival: the command over HART, the first register
    // over Modbus. Refused writes count too, and a request that covers several registers shows up
    // once.
    std::vector<int> Written() const {
        std::vector<int> numbers;
        for (const ReceivedRequest& r : transmitter->writes()) numbers.push_back(r.hart ? r.command : r.first);
        return numbers;
    }
    // Reads and writes one float through the flow tab, which works only if line settings and byte
    // order agree on both sides. The last comparison is exact, so pass numbers that a float holds
    // exactly, such as 2.5 or 3.25, and not the present damping. Edits pending on another tab stay
    // pending. The flow tab is left open, so callers open their own again.
    void ExpectFloatsTravel(double next) {
        Screen flow = Open(L"ConfigFlow");
        EXPECT_NEAR(std::stod(flow.text(FlowDialog::Damping)), transmitter->Number(kDamping), 1e-4);
        flow.type(FlowDialog::Damping, std::to_wstring(next));
        EXPECT_EQ(Answer(flow, {IDOK}).size(), 1u);
        EXPECT_EQ(transmitter->Number(kDamping), next);
    }
    // Loads the stored settings afresh, so it tells what was saved and not what the application
    // holds at the moment. The address comes first and is followed by a space, which lets a test
    // compare the beginning alone: "address 5 " does not match address 50.
    static std::string Profile() {
        const ConnectionSettings s = ConnectionSettings::Load();
        return ToUtf8(Format(L"address %d protocol %d baud %d parity %d stop %d", s.address, s.protocol, s.baudRate,
                             s.parity, s.stopBits));
    }
};

// ---- Whatever moves the transmitter

struct Move {
    // Becomes part of the test's name, so it must be unique within the table and consist of
    // letters and digits.
    const char* name;
    int type;
    Technician::Line line;
    const wchar_t* tab;
    // A plain function pointer, so the lambdas in the table can't capture anything.
    void (*edit)(Screen);
    std::vector<int> writes;        ///< commands, or the first register of each request
    const char* profile = nullptr;  ///< how it begins afterwards; null: as before
};
// The writes are listed in the order they must arrive, which need not be the order of the edits. A
// row without a profile expects the stored settings to be exactly those from before the change,
// even though the connection goes on.
const Move kMoves[] = {
    {"ModbusAddressLastAndByteOrderBefore",
     DeviceType::Kavika,
     Technician::ModbusRtu,
     L"ConfigDevice",
     [](Screen s) {
         // The address is typed first, yet its register 40313 must be written last: after it the
         // transmitter no longer listens to the address that the other two requests are sent to.
         s.type(ModbusAddress, L"17");
         s.pick(ByteOrder, L"1-0 3-2");
         s.pick(ResponseTime, L"Special");
     },
     {41061, 40521, 40313},
     "address 17 "},
    {"PollingAddress",
     DeviceType::Kavika,
     Technician::HartRs485,
     L"ConfigDevice",
     [](Screen s) {
         // Command 6 sets the polling address and has to follow command 18, which carries the
         // descriptor and still goes to the old address.
         s.type(HartAddress, L"5");
         s.type(Descriptor, L"PUMP");
     },
     {18, 6},
     "address 5 "},
    {"ServicePortStays",
     DeviceType::Kavika,
     Technician::ServicePort,
     L"ConfigDevice",
     [](Screen s) { s.type(ModbusAddress, L"17"); },
     {40313}},
    {"StationAddressIsNoModbusAddress",
     DeviceType::Kavikp,
     Technician::ModbusRtu,
     L"ConfigDevice",
     [](Screen s) { s.type(StationAddress, L"17"); },
     {41186}},
    {"SornIsFollowedButNotSaved",
     DeviceType::Sorn,
     Technician::HartRs485,
     L"ConfigDevice",
     [](Screen s) { s.type(OstraHartAddress, L"4"); },
     {6}},
    {"TarnIsFollowedToo",
     DeviceType::Tarn,
     Technician::HartRs485,
     L"ConfigDevice",
     [](Screen s) { s.type(OstraHartAddress, L"4"); },
     {6}},
    {"BaudRateAndStopBitsInOneRequest",
     DeviceType::Kavika,
     Technician::ModbusRtu,
     L"ConfigComm",
     [](Screen s) {
         // Both choices travel in the single request that starts at 41132. Sent separately, the
         // second would have to reach a transmitter whose baud rate had already changed.
         s.click(Baud19200);
         s.click(TwoStopBits);
     },
     {41132}},
    {"Ascii",
     DeviceType::Kavika,
     Technician::ModbusRtu,
     L"ConfigComm",
     [](Screen s) {
         s.click(AsciiButton);
         s.click(EvenParity);
     },
     {41132},
     "address 1 protocol 1 baud 3 parity 2 stop 0"},
};

class Moving : public DevicePage, public testing::WithParamInterface<Move> {};
// Takes the same edits through a cancelled question, a refused write and a confirmed one. Until
// the transmitter confirms, the stored profile, the baud rate in use and the connection must stay
// as they were; afterwards all must fit the new settings.
TEST_P(Moving, IsFollowedOnlyWhenConfirmed) {
    const Move& move = GetParam();
    ASSERT_NO_FATAL_FAILURE(Configure({.type = move.type, .revision = 50}, move.line));
    const std::string profile = Profile();
    const int baudRate = app.baudRate;
    // The edits are made this one time. They must outlast the cancelled question, the refusal and
    // a visit to the flow tab, because the last Apply sends them without any retyping.
    move.edit(Open(move.tab));

    EXPECT_EQ(Answer(Open(move.tab), {IDCANCEL}).size(), 1u);
    transmitter->RefuseWrites();
    EXPECT_EQ(Answer(Open(move.tab), {IDOK}).size(), 2u) << "the question and the refusal";
    transmitter->RefuseWrites(false);
    EXPECT_TRUE(IsYellow(move.tab));
    EXPECT_EQ(Profile(), profile);
    EXPECT_EQ(app.baudRate, baudRate);
    // The line must still work by the former settings after the refusal.
    ExpectFloatsTravel(2.5);

    // The refused attempt and the damping just written are on record as well and would otherwise
    // turn up in Written().
    transmitter->ForgetRequests();
    EXPECT_EQ(Answer(Open(move.tab), {IDOK}).size(), 1u);
    EXPECT_EQ(Written(), move.writes);
    EXPECT_FALSE(IsYellow(move.tab));
    EXPECT_TRUE(Profile().starts_with(move.profile ? move.profile : profile)) << Profile();
    ExpectFloatsTravel(3.25);
}
INSTANTIATE_TEST_SUITE_P(, Moving, testing::ValuesIn(kMoves), [](auto& p) { return p.param.name; });

// Counts the requests that reach the line without the transmitter taking them as its own. A scan
// request sent by the old settings after the change, or by the new ones before it, would raise
// that count.
TEST_F(DevicePage, NoScanAsksByTheFormerSettingsAndAllGoOnByTheNewOnes) {
    ASSERT_NO_FATAL_FAILURE(Configure(Kavik(), ModbusRtu));
    const auto unheard = [&] {
        for (;;) {  // both counts from between the same two requests
            // A request arriving between the two readings would spoil the difference. With 10 in
            // all and 9 heard, one more heard in between would give 10 - 10 = 0 instead of 1, so
            // the total is read again and the pair dropped if it has moved.
            const int all = transmitter->traffic().requests, heard = int(transmitter->requests().size());
            if (all == transmitter->traffic().requests) return all - heard;
        }
    };
    const struct {
        const wchar_t* tab;
        void (*edit)(Screen);
        // First register of a read that recurs while the tab is open; seeing it proves that the
        // scan is running.
        int scanned;
    } cases[] = {{L"ConfigDevice", [](Screen s) { s.type(ModbusAddress, L"17"); }, 40313},
                 {L"ConfigComm", [](Screen s) { s.click(Baud19200); }, 41132}};
    // The second case starts from what the first has left behind, so the baud rate changes on a
    // transmitter that already has address 17.
    for (const auto& c : cases) {
        SCOPED_TRACE(ToUtf8(c.tab));
        Screen s = Open(c.tab);
        c.edit(s);
        // The record is emptied first, so that a request from before the call can't pass for a
        // running scan.
        const auto isScanned = [&] {
            transmitter->ForgetRequests();
            return Wait(
                [&] { return std::ranges::count(transmitter->requests(), c.scanned, &ReceivedRequest::first); });
        };
        // Without pauses, and with each answer 25 ms late, the scan keeps the line busy, which
        // makes it likely that the change meets a request under way.
        SetPauseScale(0);
        transmitter->Misbehave({.kind = Misbehaviour::Late, .delay = std::chrono::milliseconds(25)});
        ASSERT_TRUE(isScanned());
        // Taken after isScanned(), which clears the record that this count relies on; nothing may
        // clear it again before the comparison.
        const int before = unheard();
        SetPauseScale(1);
        Answer(s, {IDOK});
        EXPECT_EQ(unheard(), before);
        transmitter->Behave();
        EXPECT_TRUE(isScanned());
    }
}

TEST_F(DevicePage, AFailedReconnectionIsReported) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Wend, .revision = 30}, HartRs485));
    Screen s = Open(L"ConfigDevice");
    s.type(OstraHartAddress, L"4");
    // Command 0 is how a HART master identifies a device. With it unanswered the new address can
    // still be written, but the search for the transmitter there fails, which is what the second
    // message reports.
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .command = 0});
    const auto messages = Answer(s, {IDOK});
    ASSERT_EQ(messages.size(), 2u);
    EXPECT_NE(messages[1].find(L"connect with the new address"), CString::npos);
    transmitter->Behave();
}

TEST_F(DevicePage, NoFloatIsWrittenWhileTheNewByteOrderIsUnknown) {
    ASSERT_NO_FATAL_FAILURE(Configure(Kavik(), ModbusRtu));
    const double damping = transmitter->Number(kDamping);
    Screen flow = Open(L"ConfigFlow"), s = Open(L"ConfigDevice");
    PickCode(s, ByteOrder, 3);
    // The new order is accepted, but reading it back meets a busy transmitter, so the application
    // can't tell which order holds. A float sent now might arrive as a different number.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = kReadHoldingRegisters, .address = 40521});
    Answer(s, {IDOK});
    ASSERT_EQ(transmitter->Number("wnc40521_FloatingPointByteOrderCode"), 3);
    Page(L"ConfigDevice").RestoreEditedFields();
    Open(L"ConfigFlow").type(FlowDialog::Damping, L"2.3");
    // The question is followed by a second message, and the damping stays untouched.
    EXPECT_EQ(Answer(flow, {IDOK}).size(), 2u);
    EXPECT_EQ(transmitter->Number(kDamping), damping);

    transmitter->Behave();
    Page(L"ConfigFlow").RestoreEditedFields();
    // Each try advances the clock by 5000 and then looks whether the order has been read. Going on
    // earlier would test the floats while the order is still unknown.
    ASSERT_TRUE(Wait([&] { return AdvanceClock(5000), app.GetFloatByteOrder() == 3; }));
    Open(L"ConfigDevice");
    ExpectFloatsTravel(2.5);
}

TEST_F(DevicePage, NumbersFollowAByteOrderThatSomebodyElseHasJustSet) {
    ASSERT_NO_FATAL_FAILURE(Configure(Kavik(), ModbusRtu));
    const std::string order = "wnc40521_FloatingPointByteOrderCode";
    Screen flow = Open(L"ConfigFlow");
    const double damping = transmitter->Number(kDamping);
    flow.type(FlowDialog::Damping, L"0.8");
    // Set directly in the transmitter, past the application, which still believes in the old
    // order.
    transmitter->Set(order, 2);
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = kReadHoldingRegisters, .address = 40521});
    // The order can't be read just now, so the float is held back. Its text stays in the field,
    // and the next Apply sends it without retyping.
    EXPECT_EQ(Answer(flow, {IDOK}).size(), 2u);
    EXPECT_EQ(transmitter->Number(kDamping), damping);
    transmitter->Behave();
    EXPECT_EQ(Answer(flow, {IDOK}).size(), 1u);
    // The register holds a 32-bit float, and 0.8f differs from the double 0.8, so the suffix is
    // needed for the comparison to hold.
    EXPECT_EQ(transmitter->Number(kDamping), 0.8f);

    // Here the order turns to 0 while the damping is being dealt with, so knowing it beforehand
    // doesn't help. The outcome has to be reported as another value and not pass for a success.
    transmitter->Tell("meanwhile " + order + " 0 " + kDamping);
    flow.type(FlowDialog::Damping, L"1.6");
    const auto messages = Answer(flow, {IDOK, IDOK});
    ASSERT_EQ(messages.size(), 2u);
    EXPECT_NE(messages[1].find(L"holds another value"), CString::npos);

    flow.type(FlowDialog::Damping, L"1.6");
    EXPECT_EQ(Answer(flow, {IDOK}).size(), 1u);
    EXPECT_EQ(transmitter->Number(kDamping), 1.6f);
}

struct Loss {
    const char* name;
    Technician::Line line;
    const wchar_t* tab;
    void (*edit)(Screen);
    // What happens to the confirmation of the one write. None is enough for the protocol over
    // HART: leaving HART on the very port in use already takes the connection away.
    Misbehaviour::Kind confirmation;
};
const Loss kLosses[] = {
    {"Address", Technician::ModbusRtu, L"ConfigDevice", [](Screen s) { s.type(ModbusAddress, L"17"); },
     Misbehaviour::Cut},
    {"BaudRate", Technician::ModbusRtu, L"ConfigComm", [](Screen s) { s.click(Baud19200); }, Misbehaviour::Cut},
    {"ProtocolOverHart", Technician::HartRs485, L"ConfigComm", [](Screen s) { s.click(AsciiButton); },
     Misbehaviour::None},
};
class Losing : public DevicePage, public testing::WithParamInterface<Loss> {};
// The write takes effect but its confirmation doesn't come through. The last message must then
// leave open what happened, and the stored profile must keep the former settings.
TEST_P(Losing, TellsWhereTheTransmitterMayHaveGone) {
    const Loss& loss = GetParam();
    ASSERT_NO_FATAL_FAILURE(Configure(Kavik(), loss.line));
    const std::string profile = Profile();
    const Snapshot before = transmitter->snapshot();
    Screen s = Open(loss.tab);
    loss.edit(s);
    // Limited to a single write, so that requests after it are treated normally.
    transmitter->Misbehave({.kind = loss.confirmation, .times = 1, .writes = true});
    EXPECT_NE(Answer(s, {IDOK}).back().find(L"may have taken"), CString::npos);
    EXPECT_EQ(transmitter->ChangesSince(before).size(), 1u);
    EXPECT_EQ(Profile(), profile);
}
INSTANTIATE_TEST_SUITE_P(, Losing, testing::ValuesIn(kLosses), [](auto& p) { return p.param.name; });

TEST_F(DevicePage, AHartAddressWhoseAnswerIsLostIsNoLongerKnown) {
    ASSERT_NO_FATAL_FAILURE(Configure(Kavik(), HartRs485));
    // An error code is a definite no, so the field goes back to the known 0. Silence leaves the
    // address unknown and the field blank. Silence has to come last, because the checks after the
    // loop rely on the state it leaves.
    for (const auto& [kind, shown] : {std::pair{Misbehaviour::Code, L"0"}, {Misbehaviour::Silence, L""}}) {
        Screen s = Open(L"ConfigDevice");
        s.type(HartAddress, L"5");
        transmitter->Misbehave({.kind = kind, .code = 3, .times = 1, .writes = true});
        EXPECT_EQ(Answer(s, {IDOK}).size(), 2u);
        Page(L"ConfigDevice").RestoreEditedFields();
        EXPECT_EQ(s.text(HartAddress), shown);
    }
    EXPECT_EQ(app.pollingAddress, -1) << "for the next window";
    // With no known address to compare with, the 5 counts as a change and is sent.
    Open(L"ConfigDevice").type(HartAddress, L"5");
    EXPECT_EQ(Answer(Open(L"ConfigDevice"), {IDOK}).size(), 1u);
    EXPECT_EQ(app.pollingAddress, 5);
}

TEST_F(DevicePage, OverAsciiItsEndComesAfterTheOtherChanges) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Fjorda, .revision = 20}, ModbusAscii));
    Screen s = Open(L"ConfigDevice");
    s.click(DisableAscii);
    s.type(Descriptor, L"PUMP");
    s.type(ModbusAddress, L"17");
    EXPECT_EQ(Answer(s, {IDOK}).size(), 1u);
    // ASCII was switched off first but goes out last, as 256: the descriptor and the address still
    // have to travel over the ASCII connection that it ends. One question covers the whole Apply.
    EXPECT_EQ(Written(), (std::vector{40096, 40313, 256}));
}

// Protection would block the other writes of the same Apply. Switched on it therefore follows
// them, as 237 after 40096 and 40313; switched off it precedes them, as 237 before 83.
TEST_F(DevicePage, WriteProtectionComesOnLastAndOffFirst) {
    ASSERT_NO_FATAL_FAILURE(Configure(Kavik(), ModbusRtu));
    Screen s = Open(L"ConfigDevice");
    s.click(WriteProtection);
    s.type(Descriptor, L"PUMP");
    s.type(ModbusAddress, L"7");
    EXPECT_EQ(Answer(s, {IDOK}).size(), 1u);
    EXPECT_EQ(Written(), (std::vector{40096, 40313, 237}));

    transmitter->ForgetRequests();
    s.click(WriteProtection);
    s.click(Burst);
    EXPECT_EQ(Answer(s, {IDOK}).size(), 1u);
    EXPECT_EQ(Written(), (std::vector{237, 83}));
}

TEST_F(DevicePage, LeavingModbusAsksFirstAndIsSavedWithoutAnError) {
    ASSERT_NO_FATAL_FAILURE(Configure(Kavik(), ModbusRtu));
    Screen s = Open(L"ConfigComm");
    EXPECT_FALSE(s.enabled(PrinterButton));
    s.click(TypicalHart);
    EXPECT_TRUE(IsYellow(L"ConfigComm"));
    // The first question is whether to leave Modbus at all; No ends the Apply before anything is
    // sent. After Yes comes a second one, answered with OK.
    EXPECT_EQ(Answer(s, {IDNO}).size(), 1u);
    EXPECT_EQ(Written(), std::vector<int>());
    EXPECT_EQ(Answer(s, {IDYES, IDOK}).size(), 2u);
    EXPECT_EQ(transmitter->Number("wnc41132_RS485ProtocolSetting"), PortProtocol::Hart);
    EXPECT_EQ(Profile(), "address 1 protocol 3 baud 0 parity 1 stop 0");
}

TEST_F(DevicePage, TarnWarnsOfItsAddressAndTakesItsDateWhole) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Tarn, .revision = 38}, ModbusRtu));
    Screen s = Open(L"ConfigDevice");
    const std::string profile = Profile();
    s.type(TarnModbusAddress, L"200");
    s.date(Date, 2024, 2, 29);
    // The high address brings up a warning of its own ahead of the usual question. No stops the
    // date as well, which is why Written() later holds just the two requests of the second Apply.
    EXPECT_EQ(Answer(s, {IDNO}).size(), 1u);
    EXPECT_EQ(Answer(s, {IDYES, IDOK}).size(), 2u);
    ASSERT_EQ(Written(), (std::vector{40050, 40313}));
    // The date fills two registers and goes out in one request, so the transmitter can't be left
    // with half of it.
    EXPECT_EQ(transmitter->writes()[0].count, 2);
    EXPECT_EQ(Profile(), profile);
}

TEST_F(DevicePage, AnEarlyTarnHasOneAddressForBothProtocols) {
    ASSERT_NO_FATAL_FAILURE(
        Configure({.type = DeviceType::Tarn, .revision = 36, .pollingAddress = 4, .slaveAddress = 4}, ModbusRtu,
                  {{"w40313_ModbusSlaveAddress", 9}}));
    Screen s = Open(L"ConfigDevice");
    // The shared address has to suit HART too, whose short polling addresses end at 15. So 16
    // sends nothing, while 5 suits both and goes to the polling address register 40047. Register
    // 40313, preset to 9, is left alone.
    s.type(TarnModbusAddress, L"16");
    EXPECT_FALSE(s.enabled(OstraHartAddress));
    Answer(s, {});
    s.type(TarnModbusAddress, L"5");
    Answer(s, {IDYES, IDOK});
    EXPECT_EQ(Written(), std::vector{40047});
}

TEST_F(DevicePage, TheFieldbusTagGoesLastAndStaysHotUntilConfirmed) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Kavikf, .revision = 40}, ServicePort));
    Screen s = Open(L"ConfigDevice");
    s.type(Tag, L"FLOW OF THE SECOND LINE");
    s.type(AlertTimeout, L"9");
    // Both questions come before the first write: OK to one and Cancel to the other leaves even
    // the harmless timeout unsent.
    Answer(s, {IDOK, IDCANCEL});
    EXPECT_EQ(Written(), std::vector<int>());
    // Refuses the tag alone. The timeout, 41512, has gone ahead and is settled, so the tag is the
    // one field still marked and the one the next Apply has to send.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 3, .writes = true, .address = 41489});
    EXPECT_EQ(Answer(s, {IDOK, IDOK}).size(), 3u);
    EXPECT_EQ(Written(), (std::vector{41512, 41489}));
    EXPECT_TRUE(IsHot(s, Tag) && !IsHot(s, AlertTimeout));
    transmitter->Behave();
    Answer(s, {IDOK, IDOK});
    EXPECT_EQ(app.GetTag(), L"FLOW OF THE SECOND LINE");
}

// ---- The factory's values

class Restoring : public DevicePage, public testing::WithParamInterface<Technician::Line> {};
TEST_P(Restoring, BringsBackTheStartValuesOnce) {
    ASSERT_NO_FATAL_FAILURE(Configure(Kavik(), GetParam()));
    // Taken before any edit, since these start values are what the restore must bring back.
    const Snapshot factory = transmitter->snapshot();
    Screen s = Open(L"ConfigDevice");
    s.type(Tag, L"OTHER");
    // Over HART the byte order is left out of the test.
    if (!IsHartProtocol()) PickCode(s, ByteOrder, 3);
    Answer(s, {IDOK});
    // Clears the record before the button is pressed, so that Written() covers this attempt alone.
    const auto restore = [&](int answer) {
        transmitter->ForgetRequests();
        AnswerMessages({answer});
        s.click(RestoreFactory);
        return TakeMessages();
    };
    restore(IDNO);
    EXPECT_EQ(Written(), std::vector<int>());
    transmitter->RefuseWrites();
    EXPECT_TRUE(restore(IDYES).back().starts_with(L"Failed to restore factory configuration."));
    EXPECT_EQ(Written().size(), 1u);
    transmitter->RefuseWrites(false);

    EXPECT_EQ(restore(IDYES).size(), 1u);
    EXPECT_EQ(transmitter->ChangesSince(factory), SettingChanges());
    EXPECT_EQ(s.text(Tag), L"FT-101");
    ExpectFloatsTravel(2.5);
    // Opening the tab again must not repeat the restore: the damping written since then has to
    // survive.
    Open(L"ConfigDevice");
    EXPECT_EQ(transmitter->Number(kDamping), 2.5);
}
TEST_P(Restoring, ExcusesAnotherTagButNoOtherDeviceId) {
    TransmitterSettings settings = Kavik();
    settings.link = registry.folder() / "cable";
    ASSERT_NO_FATAL_FAILURE(Connect(settings, GetParam()));
    {
        // Marks a change of identity as the application's own doing, as a restore causes one. Even
        // so, a device ID that is one higher must be taken for another transmitter.
        const OwnIdentityChange restore;
        ++settings.deviceId;
        Exchange(settings);
    }
    ASSERT_TRUE(Wait([&] { return AdvanceClock(5000), !app.GetTransmitter(); }));
    EXPECT_TRUE(TakeMessages().back().starts_with(L"Another transmitter"));
}
INSTANTIATE_TEST_SUITE_P(, Restoring, testing::Values(Technician::ModbusRtu, Technician::HartRs485));

TEST_F(DevicePage, ARestoreWhoseAnswerIsLostMayHaveHappened) {
    ASSERT_NO_FATAL_FAILURE(Configure(Kavik(), HartRs485));
    Screen s = Open(L"ConfigDevice");
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .times = 1, .writes = true});
    s.click(RestoreFactory);
    EXPECT_NE(TakeMessages().back().find(L"may have taken the factory values"), CString::npos);
    // The restore may have changed the polling address too, so it counts as unknown and the field
    // is blank.
    EXPECT_EQ(s.text(HartAddress), L"");
}

// ---- What HART can't ask

class Multidrop : public DevicePage, public testing::WithParamInterface<bool> {
protected:
    // Address 3 with the loop current on is a state that typing an address here doesn't produce,
    // because a non-zero one clears the check box. The tab must show it as it is and write nothing
    // on opening.
    void Prepare() override {
        transmitter->Set(kLoop, 1);
        transmitter->Set(kBurst, 1);
    }
};
// HART command 6 carries the polling address and the loop current mode together, so changing one
// also sends the other as shown. Connected by tag, the application doesn't know the address: the
// field is blank, and nothing can be sent until one is typed.
TEST_P(Multidrop, OpeningLeavesItAloneAndCommand6HasBothFieldsAsShown) {
    const bool byTag = GetParam();
    ASSERT_NO_FATAL_FAILURE(Begin({.type = DeviceType::Kavika, .revision = 50, .pollingAddress = 3}));
    See().click(ConnectDialog::HartRs485Button);
    if (byTag) See().click(ConnectDialog::ByTag);
    See().type(byTag ? ConnectDialog::Tag : ConnectDialog::Address, byTag ? L"FT-101" : L"3");
    See().click(ConnectDialog::Connect);
    Choose(ID_CONFIGURATION);
    Open(L"ConfigDevice");
    Open(L"ConfigComm");
    Screen s = Open(L"ConfigDevice");
    EXPECT_EQ(Written(), std::vector<int>());
    EXPECT_EQ(s.text(HartAddress), byTag ? L"" : L"3");
    EXPECT_TRUE(s.w.Item<CButton>(LoopCurrent)->GetCheck() && s.w.Item<CButton>(Burst)->GetCheck());

    // The 4 clears the loop current box; going back to the first text must restore the box as
    // well, or the tab would stay marked as changed.
    s.type(HartAddress, L"4");
    s.type(HartAddress, byTag ? L"" : L"3");
    EXPECT_FALSE(IsYellow(L"ConfigDevice")) << "the loop current comes back with the address";

    s.click(LoopCurrent);
    if (byTag) {
        Answer(s, {IDOK});
        EXPECT_EQ(Written(), std::vector<int>()) << "no address is shown";
        s.type(HartAddress, L"3");
    }
    Answer(s, {IDOK});
    EXPECT_EQ(Written(), std::vector{6});
    EXPECT_EQ(transmitter->Number(kPollingAddress), 3);
    EXPECT_EQ(transmitter->Number(kLoop), 0);

    // The two fields drive each other: switching the loop current on sets the address to 0, a 7
    // switches it off, and "00" is read as the number 0 and switches it on again.
    s.click(LoopCurrent);
    EXPECT_EQ(s.text(HartAddress), L"0");
    s.type(HartAddress, L"7");
    EXPECT_FALSE(s.w.Item<CButton>(LoopCurrent)->GetCheck());
    s.type(HartAddress, L"00");
    EXPECT_TRUE(s.w.Item<CButton>(LoopCurrent)->GetCheck());
}
INSTANTIATE_TEST_SUITE_P(, Multidrop, testing::Bool());

TEST_F(DevicePage, ARefusedHartAddressLeavesTheLoopCurrentOn) {
    ASSERT_NO_FATAL_FAILURE(Configure(Kavik(), ModbusRtu));
    Screen s = Open(L"ConfigDevice");
    s.type(HartAddress, L"20");
    // Over Modbus the address and the loop current are separate writes. If the address is refused,
    // the loop current must not be switched off on its own; once it is accepted, both go through.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 3, .writes = true, .address = 40047});
    EXPECT_EQ(Answer(s, {IDOK}).size(), 2u);
    EXPECT_EQ(transmitter->Number(kLoop), 1);
    transmitter->Behave();
    Answer(s, {IDOK});
    EXPECT_EQ(transmitter->Number(kLoop), 0);
}

TEST_F(DevicePage, BurstVariablesGoAllFourOrNotAtAll) {
    ASSERT_NO_FATAL_FAILURE(Configure(Kavik(), HartRs485, {{kBurst, 1}}));
    Screen s = Open(L"ConfigDevice");
    EXPECT_FALSE(s.enabled(BurstVariable1));
    PickCode(s, BurstCommand, 33);
    // Command 107 carries all four variables at once. With one chosen and the others unset there
    // is nothing complete to send, so even the burst command is held back.
    PickCode(s, BurstVariable2, 2);
    EXPECT_EQ(Answer(s, {IDOK}).size(), 1u);
    EXPECT_EQ(Written(), std::vector<int>());
    for (const int box : {BurstVariable1, BurstVariable3, BurstVariable4}) PickCode(s, box, 4);
    Answer(s, {IDOK});
    EXPECT_EQ(Written(), (std::vector{108, 107}));
    PickCode(s, BurstVariable3, 1);
    Answer(s, {IDOK});
    // Changing the third variable to 1 resends the whole set: 4, 2, 1, 4.
    EXPECT_EQ(transmitter->writes().back().data, (std::vector<std::uint8_t>{4, 2, 1, 4}));
}

TEST_F(DevicePage, NumbersBeyondTheirBoundsStopTheWholeWrite) {
    // Larger than the 16777215 that can be typed as a serial number, but it comes from the
    // transmitter and isn't edited, so it must not block the final Apply.
    ASSERT_NO_FATAL_FAILURE(Configure(Kavik(), ModbusRtu, {{"dw40048_FinalAssemblyNumber", 20'000'000}}));
    Screen s = Open(L"ConfigDevice");
    EXPECT_FALSE(s.enabled(DeviceId));
    // Each text lies just outside its range: three bytes end at 16777215, one byte at 255, Modbus
    // addresses run from 1 to 247 and HART addresses from 0 to 63.
    const std::pair<int, const wchar_t*> kBeyond[] = {{SerialNumber, L"16777216"},
                                                      {ResponseDelay, L"256"},
                                                      {ModbusAddress, L"248"},
                                                      {ModbusAddress, L"0"},
                                                      {HartAddress, L"64"}};
    for (const auto& [edit, text] : kBeyond) {
        // A valid edit beside the bad one: it must be held back too, so an Apply is checked as a
        // whole before its first write.
        s.type(Descriptor, L"PUMP");
        s.type(edit, text);
        Answer(s, {IDOK});
        EXPECT_EQ(Written(), std::vector<int>()) << edit;
        Page(L"ConfigDevice").RestoreEditedFields();
    }
    s.type(Descriptor, L"PUMP");
    Answer(s, {IDOK});
    EXPECT_EQ(Written(), std::vector{40096}) << "the transmitter's own large number is no obstacle";
}
}  // namespace
