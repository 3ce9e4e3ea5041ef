// What the program believes when the transmitter is exchanged or busy, or the server is gone.
#include "catalogue/servers.h"
#include "client/device/access/groupconnection.h"
#include "client/device/access/servergroup.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/identity.h"
#include "client/device/connection/serverwatch.h"
#include "client/device/delivery/answerwatch.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/delivery/pause.h"
#include "client/device/group/hartcommand.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/advice.h"
#include "client/shell/screen/restore.h"
#include "client/shell/screen/screens.h"
#include "client/views/connect/connect.h"
#include "client/views/monitoring/diagnostics.h"
#include "client/views/monitoring/processvars.h"
#include "client/views/configuration/configview.h"
#include "platform/com/place.h"
#include "platform/ui/readout.h"
#include "tests/client/views/technician.h"
#include <csignal>
#include <gmock/gmock.h>
#include <thread>
#include <unistd.h>

namespace {
using ProcessVarsDialog::MassFlow;
using testing::ElementsAre;
using testing::HasSubstr;

// Fixture for tests that exchange, silence or stop the far end and then watch what the screens
// say. Its helpers poll, because the program learns of a loss on its own timers. Two aliases name
// the same class, so that tests can be grouped by protocol; the line itself is chosen in each test
// by ConnectTo.
class Watching : public Technician {
protected:
    // Leaves deviceId at its default, so a copy with deviceId 77 is a twin that agrees in type,
    // revision and tag.
    TransmitterSettings First() {
        return {.type = 41, .revision = 45, .tag = "FIRST", .link = registry.folder() / "line"};
    }
    // The limit is static and outlives a test. It has to be put back here because a test may end,
    // or be cut short by an ASSERT, while the limit is still lowered.
    void TearDown() override {
        ServerWatch::longestAnswer = m_longestAnswer;
        Technician::TearDown();
    }
    template <class Condition>
    bool Soon(Condition condition) {
        // The comma operator moves the clock on by 500 before each look and then yields the
        // condition, so timers of the program come due much sooner than in real time.
        return Wait([&] { return AdvanceClock(500), condition(); }, 60);
    }
    bool IsLive() {
        // View() is asked first because the program may have closed the window. The text must be
        // there as well: an empty field that is not marked stale would otherwise pass for a live
        // one.
        return Soon([&] { return View() && !See().text(MassFlow).empty() && !IsStale(*View()->GetDlgItem(MassFlow)); });
    }
    // Any banner will do here, whatever it says; BannerSays also checks the wording.
    bool IsSilent() {
        return Soon([&] { return See().shown(TemplateWithAdvice::Advice); });
    }
    bool BannerSays(const wchar_t* text) {
        constexpr int kBanner = TemplateWithAdvice::Advice;
        return Soon([&] { return See().shown(kBanner) && See().text(kBanner).find(text) != CString::npos; });
    }
    // The id is that of the pane, not its position, so it goes through CommandToIndex before the
    // text is read.
    bool PaneSays(int id, const wchar_t* text) {
        auto& bar = *static_cast<CStatusBar*>(app.GetMainFrame().GetDlgItem(59393));
        return Soon([&] { return bar.GetPaneText(bar.CommandToIndex(id)).find(text) != CString::npos; });
    }
    // Converted to UTF-8 so that the gmock string matchers can compare with narrow literals.
    static std::vector<std::string> Messages() {
        std::vector<std::string> all;
        for (const CString& message : TakeMessages()) all.push_back(ToUtf8(message));
        return all;
    }
    // The loss is noted first so that the verdict is one reached after a loss. Only Same counts: a
    // busy, silent or different transmitter gives false.
    static bool IsRecognised() {
        CurrentGuard()->NoteLoss();
        return CurrentGuard()->Check() == TransmitterGuard::Same;
    }
    // FaultPane follows ConnectionPane directly, so it is 59145; putting a name between them would
    // change it.
    enum { ConnectionPane = 59144, FaultPane };
    // Read when the fixture is constructed, which is before a test body can lower the limit.
    const DWORD m_longestAnswer = ServerWatch::longestAnswer;
};
using HartTrust = Watching;
using ModbusTrust = Watching;
// Each test starts from a live connection to First() on the line given as parameter. If either
// assertion fails here, googletest skips the test body.
struct Trust : Watching, testing::WithParamInterface<Technician::Line> {
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(ConnectTo(First(), GetParam()));
        ASSERT_TRUE(IsLive());
    }
};
// With the empty prefix, the names read like Trust.OneUnansweredReadIsALoss/Hart.
INSTANTIATE_TEST_SUITE_P(, Trust, testing::Values(Technician::ModbusRtu, Technician::HartRs485),
                         [](auto& p) { return p.param == Technician::ModbusRtu ? "Modbus" : "Hart"; });

// A modal dialog with nothing but Cancel. It keeps DoModal running while the test changes the
// transmitter behind it.
struct Question : CDialog {
    static constexpr ::Line kLines[] = {Buttons(Ctl<CButton>(IDCANCEL, L"Cancel"))};
    static constexpr DialogTemplate kDialog{1, L"Question", kLines};
    Question() : CDialog(kDialog) {}
};
}  // namespace

TEST_P(Trust, AnotherTransmittersValuesAreNeverShown) {
    TransmitterSettings twin = First();  // it differs in its number alone
    twin.deviceId = 77;
    // The cable goes first and the banner is awaited, so the program knows of the loss before the
    // twin appears.
    transmitter->Unplug();
    ASSERT_TRUE(BannerSays(L"Plug the adapter in"));
    EXPECT_TRUE(IsStale(*View()->GetDlgItem(MassFlow))) << "nothing looks live beside the banner";
    See().shot("portgone");
    Exchange(twin);
    // 999 marks the twin: a mass flow that begins with it can only have been read from the wrong
    // transmitter.
    transmitter->Hold(0, 999);
    // The wait ends at either outcome, the view closing or the twin's value showing. The next line
    // decides which it was; waiting for the view alone could pass over a value shown briefly.
    EXPECT_TRUE(Soon([&] { return !View() || See().text(MassFlow).starts_with(L"999"); }));
    EXPECT_FALSE(View() || app.GetTransmitter());
    EXPECT_THAT(Messages(), ElementsAre(HasSubstr("Another transmitter")));
    EXPECT_TRUE(transmitter->writes().empty());
}

TEST_P(Trust, OneUnansweredReadIsALoss) {
    // With no view open, no screen's own reading has to notice the exchange; the single read below
    // is what meets the silence.
    CloseAllViews();
    const bool isHart = GetParam() != ModbusRtu;
    // The silence covers just what is read below: command 16 on Hart, register 40195 on Modbus.
    // Everything else still answers, the identity check included.
    transmitter->Misbehave(
        {.kind = Misbehaviour::Silence, .command = isHart ? 16 : -1, .address = isHart ? -1 : 40195});
    ExchangeUnnoticed();
    VARIANT value;
    // The read must report an error, since 0 stands for success.
    EXPECT_NE(GetProxyServer().ReadItem(isHart ? L"COM1.Universal.C016_ReadFinalAssyNumber.dwFinalAssyNumber"
                                               : QorGroup::IdOf("sfp40195_MassFlowCutoffForDigitalOutputs"),
                                        value),
              0u);
    // The test notes no loss itself. That the guard finds another transmitter shows that the
    // failed read was enough to make it look again.
    EXPECT_EQ(CurrentGuard()->Check(), TransmitterGuard::Another);
    EXPECT_TRUE(Soon([&] { return !app.GetTransmitter(); }));
    TakeMessages();
}

// While a modal dialog is open, the program may learn of the exchange and refuse to restore, but
// it must not yet take the view away. It disconnects after DoModal has returned.
TEST_P(Trust, ADialogGoesFirstAndNothingIsRestoredInAnotherTransmitter) {
    EXPECT_TRUE(MayRestore(L"The cutoff is 0."));
    ExpectDialog([&](CWnd&) {
        if (GetParam() == ModbusRtu)
            ExchangeUnnoticed();
        else
            Exchange({.type = 41, .revision = 45, .tag = "SECOND", .deviceId = 77});  // deaf to the first's address
        // The refused sentence is kept for the user: it is the one that ends the message checked
        // below. "The cutoff is 0." was allowed before the exchange and so must not stand in that
        // list.
        EXPECT_TRUE(Soon([] { return !MayRestore(L"mA output 1 is still fixed."); }));
        // Gives anything already posted its chance to run, so that a view closed too early would
        // be gone by the next check.
        RunPending();
        EXPECT_TRUE(View()) << "its code may be what waits for the dialog";
    });
    EXPECT_EQ(Question().DoModal(), IDCANCEL);
    EXPECT_TRUE(Soon([&] { return !app.GetTransmitter(); }));
    EXPECT_THAT(Messages(), ElementsAre(testing::EndsWith("as it was:\nmA output 1 is still fixed.")));
}

TEST_F(ModbusTrust, ARestoreGoesOnUntilItIsDoneOrRefused) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo(First(), ModbusRtu));
    CloseAllViews();
    // Scale 0 takes the waiting out of the pauses between tries. It is set back to 1 at the end,
    // as later tests need real pauses.
    SetPauseScale(0);
    int calls = 0;
    // Calls 1 and 2 note a loss and fail, call 3 fails without a new loss, and call 4 returns 0.
    // Restore has to come back a fourth time to succeed.
    const auto restore = [&]() -> DWORD {
        if (++calls < 3) CurrentGuard()->NoteLoss();  // before the third try the transmitter is recognised
        return calls > 3 ? 0 : QOR_E_SYNC_WRITE_FAILED;
    };
    EXPECT_TRUE(Restore(nullptr, {}, restore, Patience::UntilAnswered));
    for (const DWORD putOff : {QOR_E_ALREADY_BUSY, QOR_E_SYNC_READ_FAILED, QOR_S_NO_RESPONSE}) {
        int left = 9;
        // left counts 9 down to 1 for nine refusals, and the tenth call returns 0. Restore must
        // stop there: an eleventh would find left at -1 and be put off again.
        const auto waits = [&] { return left-- ? putOff : 0; };
        EXPECT_TRUE(Restore(nullptr, {}, waits, Patience::UntilAnswered)) << putOff;
    }
    // A rejected value is an answer, so even Patience::UntilAnswered ends here, with false.
    EXPECT_FALSE(Restore(
        nullptr, {}, []() -> DWORD { return QOR_S_VALUE_REJECTED; }, Patience::UntilAnswered));
    SetPauseScale(1);
}

TEST_P(Trust, WhatTheProgramChangedItselfIsNoOtherTransmitter) {
    {
        // The block matters: own is destroyed at its end, so the change of tag is over before the
        // transmitter has to be recognised.
        const OwnIdentityChange own;
        transmitter->Set("str40068_Tag_Str8", "FACTORY");
    }
    EXPECT_TRUE(IsRecognised());
    // Binds the tag in the way each protocol needs: on Hart it is read through command 13 and
    // written through command 18, on Modbus it is a register of its own. The commands are optional
    // members because only Hart creates them, in the constructor's body, when the empty optionals
    // already exist.
    struct TagWriter : QorGroup {
        TagWriter() : QorGroup({L"TAG", false}) {
            tag = IsHart() ? bind(m_read.emplace(*this)["strTag_Pck8"], {}, through(m_write.emplace(*this)))
                           : bind("str40068_Tag_Str8");
        }
        ClientSideItem* tag;
        std::optional<C013_ReadTagDescriptorDate> m_read;
        std::optional<C018_WriteTagDescriptorDate> m_write;
    } group;
    ASSERT_EQ(group.Start({}, true), 0u);
    const VARIANT tag(L"mine");
    // On Hart the tag goes out with its write command, on Modbus as a plain item; both give 0 on
    // success.
    const auto write = [&] {
        return group.IsHart() ? group.WriteItemByMethod(group.tag, tag) : group.WriteItem(group.tag, tag);
    };
    ASSERT_EQ(write(), 0u);
    EXPECT_TRUE(IsRecognised());
    transmitter->Set("str40068_Tag_Str8", "ITS OWN");
    EXPECT_TRUE(IsRecognised()) << "another master gave it a new tag";
    // The new tag is set before the exchange so that the last check can tell whether "mine" was
    // written over it.
    transmitter->Set("str40068_Tag_Str8", "FOREIGN");
    ExchangeUnnoticed();
    EXPECT_FALSE(IsRecognised());
    // The write must fail by itself, without the user being asked, and leave the other
    // transmitter's tag as it was.
    EXPECT_NE(write(), 0u);
    EXPECT_EQ(transmitter->Text("str40068_Tag_Str8"), "FOREIGN");
    app.OnDisconnect();
    EXPECT_THAT(Messages(), ElementsAre(HasSubstr("Another transmitter")));
}

TEST_P(Trust, ABusyTransmittersValuesAreStaleAndItsLampIsNotGreen) {
    ASSERT_TRUE(PaneSays(FaultPane, L"NO ALARMS"));
    transmitter->Misbehave({Misbehaviour::Busy});
    EXPECT_TRUE(Soon([&] { return IsStale(*View()->GetDlgItem(MassFlow)); }));
    EXPECT_TRUE(PaneSays(FaultPane, L"UNKNOWN"));
    EXPECT_TRUE(BannerSays(L"busy"));
    // A stale value is greyed, not wiped: the last reading stays legible.
    EXPECT_NE(See().text(MassFlow), L"");
    // A name for each protocol, so that one run does not overwrite the other's picture.
    See().shot(GetParam() == ModbusRtu ? "busymodbus" : "busyhart");
    transmitter->Behave();
    EXPECT_TRUE(IsLive());
    EXPECT_TRUE(Soon([&] { return !See().shown(TemplateWithAdvice::Advice); }));
}

TEST_F(ModbusTrust, ASeriesThatKeepsTheTransmitterBusyGreysNoOtherWindow) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.orders = {"set w31202 40"}}, ModbusRtu));  // it has a fingerprint
    ASSERT_TRUE(IsLive() && PaneSays(FaultPane, L"NO ALARMS"));
    // Fetched before the command is chosen, since View() may give another window afterwards.
    const CWnd* flow = View()->GetDlgItem(MassFlow);
    auto& bar = *static_cast<CStatusBar*>(app.GetMainFrame().GetDlgItem(59393));
    transmitter->Tell("storing 0.4");
    Choose(ID_FINGER_PRINT);
    const auto isGrey = [&] {
        return IsStale(*flow) || bar.GetPaneText(bar.CommandToIndex(FaultPane)).find(L"UNKNOWN") != CString::npos;
    };
    // A wait that is meant to run out: it passes only if neither the value nor the pane turns grey
    // in all that time, so a good run takes the full 6 seconds.
    EXPECT_FALSE(Wait(isGrey, 6));
}

TEST_F(ModbusTrust, ASilenceMarksEveryScreenAndLeavesNoAlarmInTheStatusBar) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.orders = {"alarm A105"}}, ModbusRtu));
    ASSERT_TRUE(IsLive() && PaneSays(FaultPane, L"ALARMS"));
    // Both controls are kept as pointers because View() follows the window in front, while the
    // silence has to mark the windows behind it too.
    const CWnd* flow = View()->GetDlgItem(MassFlow);
    Choose(ID_DIAGNOSTIC_INFORMATION);
    const CWnd* gain = View()->GetDlgItem(DiagnosticsDialog::DriveGain);
    // The gain must have shown a value first, or its turning stale would prove nothing.
    ASSERT_TRUE(Wait([&] { return !gain->GetWindowText().empty(); }));
    Choose(ID_STATUS);
    transmitter->Misbehave({Misbehaviour::Silence});
    EXPECT_TRUE(Wait([&] { return IsStale(*flow) && IsStale(*gain); }));
    EXPECT_TRUE(PaneSays(ConnectionPane, L"COMM ERROR"));
    RunPending();
    EXPECT_TRUE(PaneSays(FaultPane, L"UNKNOWN"));
}

TEST_F(ModbusTrust, ASilenceIsSeenWhileSomebodyReadsIntoIt) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo(First(), ModbusRtu));
    ASSERT_TRUE(IsLive());
    CEvent reads, isOver;
    // The thread takes the group lock and holds it until isOver is set, like a read that is stuck
    // in the silence. reads tells the test that the lock is really held.
    std::thread reader([&] {
        const QorGroupLock lock;
        reads.SetEvent();
        isOver.Lock();
    });
    reads.Lock();
    CurrentGuard()->NoteLoss();
    double flow = 100;
    // Each look changes the flow, 101, 102 and so on, so that there is fresh work to do; the wait
    // ends when upkeep is using the line.
    const auto doWorkersWait = [&] { return transmitter->Hold(0, ++flow), LineUse::IsUnderWay(Need::Upkeep); };
    EXPECT_TRUE(Wait(doWorkersWait, 10));
    CurrentGuard()->NoteSilence();
    // From the start of the thread to join, use EXPECT and not ASSERT: an early return would
    // destroy a joinable std::thread, which terminates the whole test program.
    EXPECT_TRUE(Wait([&] { return IsStale(*View()->GetDlgItem(MassFlow)); }, 5));
    isOver.SetEvent();
    reader.join();
}

TEST_F(ModbusTrust, AValueThatKeepsMeetingABusyTransmitterTurnsGreyThoughOthersChange) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo(First(), ModbusRtu));
    const CWnd* temperature = View()->GetDlgItem(ProcessVarsDialog::ExternalTemperature);
    ASSERT_TRUE(IsLive() && Soon([&] { return !IsStale(*temperature); }));
    // Only this register is busy. The others go on answering, so no general loss can be what greys
    // the temperature.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .address = 40449});
    double flow = 100;
    // The flow changes at each look so that other values keep arriving. The next check shows that
    // they are still live when the temperature has turned grey.
    EXPECT_TRUE(Wait([&] { return transmitter->Hold(0, ++flow), IsStale(*temperature); }, 15));
    EXPECT_FALSE(IsStale(*View()->GetDlgItem(MassFlow)));
}

TEST_F(ModbusTrust, ACableMovedWithoutALossShowsNoValueOfTheOther) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo(First(), ModbusRtu));
    ASSERT_TRUE(IsLive() && IsRecognised());
    ExchangeUnnoticed();
    // No loss is noted here, so only the running out of the guard's trust can make it look at the
    // identity again.
    OutlastTrust();
    transmitter->Hold(0, 999);
    EXPECT_TRUE(Wait([&] { return !View() || See().text(MassFlow).starts_with(L"999"); }));
    EXPECT_FALSE(View());
    TakeMessages();
}

TEST_F(ModbusTrust, OneBadAnswerToTheCheckIsNoSilence) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo(First(), ModbusRtu));
    CloseAllViews();
    using Guard = TransmitterGuard;
    // A busy answer is passed on as the verdict of that check, while a cut one is made good within
    // the same check, which still ends in Same. In both rounds the next check finds the
    // transmitter again.
    for (const auto& [kind, verdict] : {std::pair(Misbehaviour::Busy, Guard::Busy), {Misbehaviour::Cut, Guard::Same}}) {
        ASSERT_TRUE(IsRecognised());
        // Without this the recognition just above would still hold, and the check might not ask
        // the transmitter at all.
        OutlastTrust();
        transmitter->Misbehave({.kind = kind, .times = 1, .address = 40122});
        EXPECT_EQ(CurrentGuard()->CheckBeforeWrite(), verdict);
        EXPECT_EQ(CurrentGuard()->CheckBeforeWrite(), Guard::Same);
    }
}

TEST_F(ModbusTrust, WhatABusyCheckKeptBackComesThoughItHasNotChanged) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo(First(), ModbusRtu));
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .address = 40122});  // the values' registers answer
    OutlastTrust();
    Choose(ID_DIAGNOSTIC_INFORMATION);
    const auto isStale = [&] { return IsStale(*View()->GetDlgItem(DiagnosticsDialog::DriveGain)); };
    EXPECT_TRUE(Wait(isStale));
    transmitter->Behave();
    // A field that is no longer stale but empty would not do: the value held back has to arrive.
    EXPECT_TRUE(Soon([&] { return !isStale() && !See().text(DiagnosticsDialog::DriveGain).empty(); }));
}

TEST_F(HartTrust, OneSilenceStandsForAllSubscribedValues) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo(First(), HartRs485));
    Choose(ID_DIAGNOSTIC_INFORMATION);
    const auto isStale = [&] { return IsStale(*View()->GetDlgItem(DiagnosticsDialog::DriveGain)); };
    ASSERT_TRUE(Soon([&] { return !See().text(DiagnosticsDialog::DriveGain).empty(); }));
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .command = 0});  // the drive gain's own command answers
    // Also the trigger: the check inside runs into the silent command 0, and from that alone the
    // drive gain has to turn stale.
    ASSERT_FALSE(IsRecognised());
    EXPECT_TRUE(Wait(isStale));
    transmitter->Behave();
    EXPECT_TRUE(Soon([&] { return !isStale(); })) << "though it hasn't changed";
}

TEST_F(HartTrust, ASilenceBeforeTheConnectionHidesNoneWithin) {
    // Only gets as far as the Connect dialog, so that the silence can be noted before there is a
    // connection.
    ASSERT_NO_FATAL_FAILURE(Begin(First()));
    CurrentGuard()->NoteSilence();  // what busgate tells of the last transmitter, or while one is being switched on
    See().click(ConnectDialog::HartRs485Button);
    See().click(ConnectDialog::Connect);
    ASSERT_TRUE(app.GetTransmitter());
    Choose(ID_DIAGNOSTIC_INFORMATION);
    const CWnd* gain = View()->GetDlgItem(DiagnosticsDialog::DriveGain);
    ASSERT_TRUE(Wait([&] { return !gain->GetWindowText().empty() && !IsStale(*gain); }));
    transmitter->Misbehave({Misbehaviour::Silence});
    // Reported by hand, so the value must turn grey within 2 seconds without waiting for its own
    // reads to fail.
    CurrentGuard()->NoteSilence();
    EXPECT_TRUE(Wait([&] { return IsStale(*gain); }, 2)) << "it would wait for each of its reads";
}

TEST_F(HartTrust, AConfigurationPageTellsASilenceThoughItsRefreshWaits) {
    constexpr int kSeconds = 8;  // the refresh would take longer
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = DeviceType::Kavikc, .revision = 50}, HartRs485));
    Choose(ID_CONFIGURATION);
    QorPropertySheet& sheet = dynamic_cast<ConfigView&>(*View()).GetSheet();
    Screen{sheet}.tab(L"Alarm");  // nothing on it is subscribed
    transmitter->Misbehave({Misbehaviour::Silence});
    // The active page is asked for at each look, as it is the page that carries the banner and not
    // the sheet.
    const auto isSeen = [&] { return Screen{*sheet.GetActivePage()}.shown(TemplateWithAdvice::Advice); };
    EXPECT_TRUE(Wait(isSeen, kSeconds));
}

TEST_F(HartTrust, ASilenceIsSeenBeforeTheReadsInItHaveEnded) {
    constexpr int kSeconds = 6;  // three requests take as long
    ASSERT_NO_FATAL_FAILURE(ConnectTo(First(), HartRs485));
    // The ids come from different enums, so both are cast to int to give the pairs one type.
    for (const auto& [command, id] : {std::pair(ID_DIAGNOSTIC_INFORMATION, int(DiagnosticsDialog::DriveGain)),
                                      {ID_PROCESS_VARIABLES, int(MassFlow)}}) {
        Choose(command);
        const CWnd* value = View()->GetDlgItem(id);
        ASSERT_TRUE(Soon([&] { return !value->GetWindowText().empty() && !IsStale(*value); }));
        transmitter->Misbehave({Misbehaviour::Silence});
        const auto isSeen = [&] { return IsStale(*value) && See().shown(TemplateWithAdvice::Advice); };
        // Steps of 100 instead of the 500 that Soon takes, and a shorter limit: here the time it
        // takes is what is tested.
        EXPECT_TRUE(Wait([&] { return AdvanceClock(100), isSeen(); }, kSeconds)) << command;
        // The next screen has to fill with live values before it can be silenced.
        transmitter->Behave();
    }
}

TEST_F(HartTrust, OnlyTheTransmitterCountsAsAnAnswer) {
    constexpr UINT kAnswered = WM_APP + 99;
    ASSERT_NO_FATAL_FAILURE(ConnectTo(First(), HartRs485));
    CloseAllViews();
    const DeviceAccess access;  // no answer to the status read is on its way
    transmitter->Misbehave({Misbehaviour::Silence});
    // Asked for after the silence has begun, so an earlier answer cannot post the message.
    PostAtNextAnswer(app.mainFrame, kAnswered);
    EXPECT_FALSE(GetProxyServer().FindHartDeviceAnew());
    // The filter lets only kAnswered through, and finding none means that the failed search was
    // not taken for an answer.
    EXPECT_FALSE(PeekMessage(nullptr, app.mainFrame, kAnswered, kAnswered, true)) << "the lamp would turn green";
    transmitter->Behave();
}

TEST_F(HartTrust, ASilentRefreshOfCommandsWithoutARequestShowsTheBanner) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo(First(), HartRs485));
    transmitter->Misbehave({Misbehaviour::Silence});
    Choose(ID_OUTPUT_LEVELS);
    EXPECT_TRUE(IsSilent());
    transmitter->Behave();
}

TEST_F(HartTrust, ByTagAStrangerIsNeverAskedAndAReplacementIsAnotherTransmitter) {
    ASSERT_NO_FATAL_FAILURE(Begin(First()));
    See().click(ConnectDialog::HartRs485Button);
    See().click(ConnectDialog::ByTag);
    See().type(ConnectDialog::Tag, L"FIRST");
    See().click(ConnectDialog::Connect);
    ASSERT_TRUE(app.GetTransmitter());
    RunPending();
    ASSERT_TRUE(IsLive());
    // It bears another tag, so it does not answer to "FIRST". The program sees a silence and not
    // an exchange, and stays connected.
    Exchange({.type = 41, .revision = 45, .tag = "SECOND", .deviceId = 66});  // on a shared line: a mere neighbour
    EXPECT_TRUE(BannerSays(L"tag \"FIRST\""));
    See().shot("tagsilent");
    EXPECT_NE(GetProxyServer().WriteItem(L"COM1.Universal.C019_WriteFinalAssyNumber.dwFinalAssyNumber", VARIANT(7)),
              0u);
    EXPECT_TRUE(transmitter->writes().empty());

    TransmitterSettings twin = First();
    // This one does answer to the tag, and only its number gives it away. Now the program must
    // disconnect.
    twin.deviceId = 77;
    Exchange(twin);
    EXPECT_TRUE(Soon([&] { return !app.GetTransmitter(); }));
    EXPECT_THAT(Messages(), ElementsAre(HasSubstr("Another transmitter")));
    EXPECT_TRUE(transmitter->writes().empty());
}

TEST_P(Trust, AConnectionKnowsTheCoreAndTheOptionsOrFails) {
    // Makes just the reading of the options busy, by register on Modbus and by command on Hart.
    const Misbehaviour atKey = GetParam() == ModbusRtu ? Misbehaviour{.kind = Misbehaviour::Busy, .address = 45000}
                                                       : Misbehaviour{.kind = Misbehaviour::Busy, .command = 230};
    // Sets the single bit whose position is the option's number, so Has() must find it in the word
    // read from the transmitter.
    transmitter->Set("wbf45000_FeatureKeyCode", 1 << int(Option::MeterVerification));
    // Once busy must be survived, and the connection then knows its options. With -1 the
    // transmitter stays busy, and connecting must fail with one message instead of going on
    // without them.
    for (const int times : {1, -1}) {
        app.OnDisconnect();
        OpenScreen(L"Connect");
        Misbehaviour busy = atKey;
        busy.times = times;
        transmitter->Misbehave(busy);
        See().click(ConnectDialog::Connect);
        const auto t = app.GetTransmitter();
        ASSERT_EQ(t != nullptr, times == 1);
        EXPECT_EQ(Messages().size(), t ? 0u : 1u);
        EXPECT_TRUE(!t || (t->Has(Option::MeterVerification) && t->GetAttachedCoreDeviceType()));
        RunPending();
    }
}

TEST_P(Trust, ConnectingOutlastsALostFirstAnswer) {
    app.OnDisconnect();
    OpenScreen(L"Connect");
    // Only the first request is lost, so a second try within the same Connect must succeed.
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .times = 1});
    See().click(ConnectDialog::Connect);
    EXPECT_TRUE(app.GetTransmitter());
}

TEST_F(ModbusTrust, AnotherClientsServerThatStandsStillIsNamed) {
    ASSERT_NO_FATAL_FAILURE(Begin(First()));
    // Listens where the server would, but never answers: to the program a server is running there
    // that stands still. Closing the socket clears the place for the second Connect.
    const int deaf = com::Place(GUID::Parse(kBusgate.appId)).Listen();
    See().click(ConnectDialog::ModbusRtuButton);
    See().type(ConnectDialog::Address, L"1");
    See().click(ConnectDialog::Connect);
    EXPECT_THAT(Messages(), ElementsAre(HasSubstr("is running, but does not answer")));
    close(deaf);
    See().click(ConnectDialog::Connect);
    EXPECT_TRUE(app.GetTransmitter());
}

TEST_P(Trust, AServerThatDiesOrStandsStillIsNamedAndReplaced) {
    // A killed server is gone, but a stopped one still exists and merely falls silent, so only the
    // limit on its answers gives it away. That limit is lowered for this round to keep the wait
    // short.
    for (const int signal : {SIGKILL, SIGSTOP}) {
        if (signal == SIGSTOP) ServerWatch::longestAnswer = 1500;
        ASSERT_NO_FATAL_FAILURE(SignalServer(signal));
        EXPECT_TRUE(BannerSays(L"The OPC server"));
        EXPECT_TRUE(Soon([&] { return IsStale(*View()->GetDlgItem(MassFlow)); }));
        EXPECT_TRUE(PaneSays(ConnectionPane, L"COMM ERROR"));
        EXPECT_TRUE(PaneSays(FaultPane, L"UNKNOWN"));
        See().shot("servergone");
        // Set back before connecting again, so that the new server gets the usual time to answer.
        ServerWatch::longestAnswer = m_longestAnswer;
        app.OnDisconnect();
        OpenScreen(L"Connect");
        See().click(ConnectDialog::Connect);
        ASSERT_TRUE(app.GetTransmitter());
        RunPending();
        ASSERT_TRUE(IsLive());
    }
    ServerWatch::longestAnswer = 1500;  // the program has to end beside such a one, too
    // Late answers keep a status request under way long enough for the server to be stopped in the
    // middle of it. The test ends like that on purpose, and TearDown has to get through.
    transmitter->Misbehave({.kind = Misbehaviour::Late});
    EXPECT_TRUE(Soon([] { return LineUse::IsUnderWay(Need::Status); }));
    SignalServer(SIGSTOP);
}
