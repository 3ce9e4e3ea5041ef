// Whatever ends the program, the transmitter is as it was. The program that dies is this one, started once more for its
// test Victim.
#include "catalogue/models.h"
#include "catalogue/registernumbers.h"
#include "catalogue/variables.h"
#include "client/device/delivery/pause.h"
#include "client/device/loans/loanfile.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "client/views/calibration/outputs/outputs.h"
#include "client/views/connect/connect.h"
#include "client/views/monitoring/processvars.h"
#include "tests/client/views/technician.h"
#include "tests/run.h"
#include <algorithm>
#include <cmath>
#include <csignal>
#include <fstream>
#include <thread>
#include <utility>

namespace {
// The steps shared by the program that dies and the one that comes after it: start the
// application, connect, and fix an output at a level of 12, which the later checks look for.
class CutShort : public Technician {
protected:
    void TearDown() override {
        // There is no main window if the test ended before Start, as when the victim failed to
        // die.
        if (app.m_pMainWnd) Technician::TearDown();
    }
    void Start(Line line) {
        SetPauseScale(0);
        ASSERT_TRUE(app.InitInstance());
        RunPending();
        Connect(line);
        ASSERT_TRUE(app.GetTransmitter());
        app.GetTransmitter()->RefreshMonitorGroup();  // the menu depends on the channels
    }
    void Connect(Line line) {
        See().click(line == HartRs485 ? ConnectDialog::HartRs485Button : ConnectDialog::ModbusRtuButton);
        See().type(ConnectDialog::Address, line == HartRs485 ? L"0" : L"1");
        See().click(ConnectDialog::Connect);
    }
    void FixOutput(int command) {
        Choose(command);
        See().type(FixDialog::Level, L"12");
        See().click(FixDialog::Fix);
        // Empties the list, so that a later count of messages starts from nothing.
        TakeMessages();
    }
};

// Killed ends the program alone, and the server lives on to give things back. Powerless ends both,
// so that only a note on disk is left for the next connection.
enum Loss : int { Killed, Powerless };
struct Task {
    Technician::Line line;
    Loss loss;
    int command;
};
/// Its settings and its transmitter are those of who has started this program.
class Victim : public CutShort {
protected:
    // The child gets these under a second name as well, and SetUp puts them back after its own
    // fixture has been constructed. Whatever that did to the variables is overruled, and both
    // programs use the same settings.
    static constexpr const char *kShared[] = {"CORVANE_SETTINGS", "HOME", "XDG_RUNTIME_DIR"}, *kTask = "VICTIM_TASK";
    static std::string NameOf(const char* shared) { return std::string("VICTIM_") + shared; }
    // Needs the variables that Kill sets, so this works only in a program started by it.
    void SetUp() override {
        for (const char* name : kShared) setenv(name, std::getenv(NameOf(name).c_str()), 1);
        std::sscanf(std::getenv(kTask), "%d %d %d", &line, &loss, &command);
    }
    void Die() {
        // The server has to go first, as nothing runs after the raise. SIGKILL can't be caught, so
        // no destructor gets a chance to tidy up.
        if (loss == Powerless) SignalServer(SIGKILL);
        std::raise(SIGKILL);
    }
    int line = 0, loss = 0, command = 0;

public:
    // Runs this same executable for the one disabled test and waits for its end. The task travels
    // as three numbers and blanks in an environment variable, in the order in which SetUp scans
    // them: line, loss, command.
    static void Kill(const Task& task) {
        for (const char* name : kShared) setenv(NameOf(name).c_str(), std::getenv(name), 1);
        std::string numbers;
        for (const int number : {int(task.line), int(task.loss), task.command}) numbers += std::to_string(number) + ' ';
        setenv(kTask, numbers.c_str(), 1);
        setenv("GTEST_ALSO_RUN_DISABLED_TESTS", "1", 1);
        std::filesystem::remove(RegistryFile().parent_path() / "Corvane4.lock");  // another program may run here
        // With these inherited, the child could find that its only test belongs to another shard,
        // and end without running it.
        for (const char* shards : {"GTEST_TOTAL_SHARDS", "GTEST_SHARD_INDEX"}) unsetenv(shards);
        // The link is read here, because /proc/self means whichever process looks at it.
        const int how = RunToItsEnd(std::filesystem::read_symlink("/proc/self/exe"), "--gtest_filter=Victim.*");
        // Anything but death by SIGKILL counts as a failure, such as a victim that could not
        // connect and ended in the normal way.
        ASSERT_TRUE(WIFSIGNALED(how) && WTERMSIG(how) == SIGKILL);
    }
};
// Disabled so that an ordinary run passes it by; Kill asks for it by name. Each command is carried
// on until something has been taken from the transmitter, and then the program dies.
TEST_F(Victim, DISABLED_DiesInTheMidstOfIt) {
    ASSERT_NO_FATAL_FAILURE(Start(Line(line)));
    switch (command) {
        case ID_PROCESS_VARIABLES:
            // Once a total is shown, its value has come in, so the slots for it must have been
            // taken.
            EXPECT_TRUE(Wait([this] { return !See().text(ProcessVarsDialog::MassTotal).empty(); }));
            break;
        case ID_METER_VERIFICATION:
            // This death comes while the dialog is open, so neither Choose nor the Die at the end
            // returns to a living program.
            ExpectDialog([this](CWnd&) { Die(); });
            Choose(command);
            break;
        case ID_FIX_DISCRETE_OUTPUT:
            ExpectDialog([this](CWnd& dialog) {
                // Switches the first output on and dies with the dialog still open, before
                // anything could release it.
                Screen{dialog}.click(FixDODialog::kOutputs[0].on);
                Die();
            });
            Choose(command);
            break;
        default:
            FixOutput(command);
    }
    Die();
}

/// What a screen takes.
struct Taken {
    // `setting` is the transmitter's own name for what is changed, `channels` is set before the
    // loss, and `question` is a part of what the user must be asked afterwards.
    int command;
    const char *setting, *channels;
    const wchar_t* question;
};
void PrintTo(const Taken& t, std::ostream* out) { *out << t.setting; }
// The 12 and the 0.25 in these texts come from FixOutput and from PlugIn; whoever changes one must
// change the other.
constexpr Taken kOutput{ID_FIX_MA1, "sfpPVCurrent", "3 1", L"mA output 1 was left fixed at 12 mA on "},
    kCutoff{ID_METER_VERIFICATION, "sfp40149_LowDensityCutoff", "3 1", L"before, it was 0.25 g/cm3."};

class Survivor : public CutShort {
protected:
    void SetUp() override {
        PlugIn({});
        ASSERT_TRUE(!entersNumbers || EnterSimulatedNumbers());
    }
    // Plugs in a transmitter with steady values, so that a setting can be compared before and
    // after. May be called again within a test, to put another one on the same line.
    void PlugIn(TransmitterSettings settings) {
        settings.moving = false;
        settings.link = registry.folder() / "line";
        // The old one must be gone before the new one is built on the same link; the assignment
        // alone would build the new one first.
        transmitter.reset();
        transmitter = std::make_unique<Transmitter>(settings);
        ::PlugIn(registry, *transmitter);
        transmitter->Set(kCutoff.setting, 0.25);
    }
    double Now(const Taken& taken) const { return transmitter->Number(taken.setting); }
    // Lets a victim take the setting and die, having noted in `former` what it was. The channels
    // come first, because they can change what the setting reads.
    void Lose(const Taken& taken, Loss loss, Line line = ModbusRtu) {
        transmitter->Tell(std::string("channels ") + taken.channels);
        former = Now(taken);
        ASSERT_NO_FATAL_FAILURE(Victim::Kill({line, loss, taken.command}));
        // After a power failure the setting must still be off its former value, or the test would
        // prove nothing. After a mere kill the server may have been quick enough to restore it.
        ASSERT_TRUE(loss == Killed || !IsBack(taken));
    }
    bool IsBack(const Taken& taken) const { return std::abs(Now(taken) - former) < 1e-3; }
    // Leaves the line and address in the dialog as they are, so this is for the same protocol as
    // last time.
    void ConnectAgain() {
        Choose(ID_CONNECT);
        See().click(ConnectDialog::Connect);
    }
    std::size_t ConnectOver(Line line) {
        Choose(ID_DISCONNECT);
        Choose(ID_CONNECT);
        Connect(line);
        return TakeMessages().size();
    }
    void LoseServerOfFixedOutput() {
        // After a Lose this is already known, and the output now stands at 12; reading it again
        // would make the fixed level the one to return to.
        if (!former) former = Now(kOutput);
        ASSERT_NO_FATAL_FAILURE(Start(ModbusRtu));
        FixOutput(kOutput.command);
        See().click(FixDialog::Fix);  // once more: the question comes once
        SignalServer(SIGKILL);
        Choose(ID_DISCONNECT);
        // Nobody is left to release the output, so the user must hear of it, and it stays at 12
        // until the next connection.
        EXPECT_FALSE(TakeMessages().empty());
        EXPECT_EQ(Now(kOutput), 12);
        ConnectAgain();
        EXPECT_EQ(TakeMessages().size(), 1u);
        EXPECT_TRUE(IsBack(kOutput));
    }
    // The release gets no answer, so the notice comes up, here after 100 ms, and is cancelled. One
    // message follows, the loan stays open, and the transmitter answers again when this returns.
    void GiveUpInASilence(const std::function<void()>& closeFixWindow) {
        transmitter->Misbehave({.kind = Misbehaviour::Silence});
        OutlastTrust();  // else it is released right away, though nobody hears of it
        const DWORD usual = std::exchange(restoreNoticeMs, 100);
        ExpectDialog([](CWnd& notice) { Screen{notice}.click(IDCANCEL); });
        closeFixWindow();
        restoreNoticeMs = usual;
        EXPECT_EQ(TakeMessages().size(), 1u);
        transmitter->Behave();
    }
    // The sixteen registers from 40753 to 40768, in the order in which SetSlots writes them back.
    std::vector<int> Slots() const {
        std::vector<int> all;
        for (int slot = 40753; slot <= 40768; ++slot)
            all.push_back(int(transmitter->Number("w" + std::to_string(slot))));
        return all;
    }
    void SetSlots(const std::vector<int>& indexes) {
        for (int slot = 40753; const int index : indexes) transmitter->Set("w" + std::to_string(slot++), index);
    }
    template <class Condition>
    static bool Soon(Condition condition) {  // while no program runs here
        // 300 rounds of 100 ms make 30 seconds at most, and it returns as soon as the condition
        // holds.
        for (int tenths = 0; tenths < 300; ++tenths) {
            if (condition()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
        return false;
    }
    double former = 0;
};
struct WithoutNumbers : Survivor {
    // Set in the constructor, because SetUp already reads it.
    WithoutNumbers() { entersNumbers = false; }
};
struct SlotsOfSurvivor : WithoutNumbers {};  // else nothing needs one
class SurvivorOf : public Survivor, public testing::WithParamInterface<std::tuple<Technician::Line, Taken>> {};
// Two lines times five settings make ten cases for each test of this suite. The discrete output
// needs channels of its own.
INSTANTIATE_TEST_SUITE_P(
    , SurvivorOf,
    testing::Combine(
        testing::Values(Technician::ModbusRtu, Technician::HartRs485),
        testing::Values(kOutput, kCutoff,
                        Taken{ID_FIX_MA2, "byAnalogOutNumCode=2 sfpAnalogOutLevel", "3 1", L"mA output 2 was"},
                        Taken{ID_FIX_FREQUENCY, "sfp3xxxx_FrequencyLevel", "3 1", L"left fixed at 12 Hz on "},
                        Taken{ID_FIX_DISCRETE_OUTPUT, "wbf30424", "4 4", L"was left fixed at \"On\" on "})));
}  // namespace

TEST_P(SurvivorOf, GetsBackFromTheServerWhatAKilledProgramHadTaken) {
    const auto& [line, taken] = GetParam();
    ASSERT_NO_FATAL_FAILURE(Lose(taken, Killed, line));
    // No client runs at this point, so the server must have done it. The start after it then finds
    // nothing to ask about.
    EXPECT_TRUE(Soon([this, t = taken] { return IsBack(t); })) << Now(taken);
    ASSERT_NO_FATAL_FAILURE(Start(line));
    EXPECT_EQ(TakeMessages(), std::vector<CString>());
}
TEST_P(SurvivorOf, GetsBackFromTheNextConnectionWhatAPowerFailureHasLeft) {
    const auto& [line, taken] = GetParam();
    ASSERT_NO_FATAL_FAILURE(Lose(taken, Powerless, line));
    ASSERT_NO_FATAL_FAILURE(Start(line));
    const std::vector<CString> asked = TakeMessages();
    // Exactly one question, and the default answer to it restores the setting.
    ASSERT_EQ(asked.size(), 1u);
    EXPECT_NE(asked[0].find(taken.question), CString::npos) << ToUtf8(asked[0]);
    EXPECT_TRUE(IsBack(taken)) << Now(taken);
}
TEST_F(SlotsOfSurvivor, AreGivenBackByTheServer) {
    const std::vector<int> before = Slots();
    ASSERT_NO_FATAL_FAILURE(Victim::Kill({ModbusRtu, Killed, ID_PROCESS_VARIABLES}));
    EXPECT_TRUE(Soon([&] { return Slots() == before; }));
}
TEST_F(SlotsOfSurvivor, AreGivenBackByTheNextConnectionWithoutAWord) {
    const std::vector<int> before = Slots();
    ASSERT_NO_FATAL_FAILURE(Victim::Kill({ModbusRtu, Powerless, ID_PROCESS_VARIABLES}));
    // Makes sure that the slots were really left taken; else the comparison after the disconnect
    // would pass by itself.
    EXPECT_NE(Slots(), before);
    ASSERT_NO_FATAL_FAILURE(Start(ModbusRtu));
    Choose(ID_DISCONNECT);
    EXPECT_EQ(Slots(), before);
    EXPECT_TRUE(TakeMessages().empty());
}
TEST_F(SlotsOfSurvivor, AreTheHostsOwnOnceTheServerHasGivenThemBack) {
    const std::vector<int> before = Slots();
    ASSERT_NO_FATAL_FAILURE(Victim::Kill({ModbusRtu, Powerless, ID_PROCESS_VARIABLES}));
    // Recorded after a power failure, because after a kill the server may give them back before
    // anybody can look.
    const std::vector<int> taken = Slots();
    ASSERT_NO_FATAL_FAILURE(Start(ModbusRtu));
    Choose(ID_DISCONNECT);
    ASSERT_NO_FATAL_FAILURE(Victim::Kill({ModbusRtu, Killed, ID_PROCESS_VARIABLES}));
    // The values alone are not enough: the notes must be gone too, or the next connection would
    // still have something to give back.
    ASSERT_TRUE(Soon([&] { return Slots() == before && std::filesystem::is_empty(LoanFolder()); }));
    // Now the host itself chooses the very values a victim would have left. Connecting and leaving
    // must not mistake them for a loan.
    SetSlots(taken);
    ConnectAgain();
    Choose(ID_DISCONNECT);
    EXPECT_EQ(Slots(), taken);
}

/// It shows neither its level nor that it is fixed.
TEST_F(WithoutNumbers, AFrequencyOutputIsReleasedAllTheSame) {
    PlugIn({.type = DeviceType::Tarn});
    const char* level = "sfp3xxxx_FrequencyLevel";
    former = transmitter->Number(level);
    ASSERT_NO_FATAL_FAILURE(Victim::Kill({ModbusRtu, Powerless, ID_FIX_FREQUENCY}));
    // The simulated transmitter is asked directly, since the client can't read this level from
    // such a model.
    ASSERT_EQ(transmitter->Number(level), 12);
    ASSERT_NO_FATAL_FAILURE(Start(ModbusRtu));
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_EQ(transmitter->Number(level), former);
}

TEST_F(Survivor, IsAskedAboutUntilTheUserSaysYes) {
    ASSERT_NO_FATAL_FAILURE(Lose(kCutoff, Powerless));
    // Only the first question is answered with no. The cutoff then stays at 0 and the note is
    // kept, so the next connection asks again.
    AnswerMessages({IDNO});
    ASSERT_NO_FATAL_FAILURE(Start(ModbusRtu));
    EXPECT_EQ(TakeMessages().size(), 1u);
    Choose(ID_DISCONNECT);
    EXPECT_EQ(Now(kCutoff), 0);
    ConnectAgain();
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_TRUE(IsBack(kCutoff));
}
// The first loan is declined and still open when the same output is fixed again and its server
// dies. The two must be merged into one question that leads back to the value before both.
TEST_F(Survivor, IsAskedOnceAboutWhatWasTakenTwice) {
    ASSERT_NO_FATAL_FAILURE(Lose(kOutput, Powerless));
    AnswerMessages({IDNO});
    LoseServerOfFixedOutput();
}
TEST_F(Survivor, GetsItsCutoffBackInAUnitThatHasNoNumberForADensityOf0) {
    constexpr int kDegreesApi = 104;
    ASSERT_NO_FATAL_FAILURE(Lose(kCutoff, Powerless));
    transmitter->Set("wnc40040_DensityUnitCode", kDegreesApi);
    ASSERT_NO_FATAL_FAILURE(Start(ModbusRtu));
    EXPECT_EQ(TakeMessages().size(), 1u);
    // API gravity is 141.5 / density - 131.5, so 0.25 g/cm3 becomes 566 - 131.5 = 434.5. A density
    // of 0 would be a division by zero, which is why the cutoff can't be recognised by its value
    // in this unit.
    EXPECT_NEAR(Now(kCutoff), 141.5 / 0.25 - 131.5, 1);
}
TEST_F(Survivor, HearsOverModbusWhatOnlyHartCanGiveBack) {
    ASSERT_NO_FATAL_FAILURE(Lose(kCutoff, Powerless, HartRs485));
    ASSERT_NO_FATAL_FAILURE(Start(ModbusRtu));
    const std::vector<CString> told = TakeMessages();
    ASSERT_EQ(told.size(), 1u);
    // The first connection can only tell where to go. It must keep the note, or the connection
    // over HART would have nothing to restore.
    EXPECT_NE(told[0].find(L"connect over HART"), CString::npos) << ToUtf8(told[0]);
    Choose(ID_DISCONNECT);
    Choose(ID_CONNECT);
    Connect(HartRs485);
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_TRUE(IsBack(kCutoff)) << Now(kCutoff);
}
TEST_F(Survivor, KeepsWhatSomebodyElseHasSetSince) {
    ASSERT_NO_FATAL_FAILURE(Lose(kOutput, Powerless));
    // A level other than the 12 in the note shows that the output is no longer as the victim left
    // it.
    transmitter->Set("sfp4xxxx_FixedMilliamp1", 9);
    ASSERT_NO_FATAL_FAILURE(Start(ModbusRtu));
    EXPECT_TRUE(TakeMessages().empty());
    EXPECT_EQ(Now(kOutput), 9);
}
/// This model doesn't tell that it is fixed.
TEST_F(Survivor, ReleasesAnOutputThatFollowsTheProcessToTheSameLevel) {
    PlugIn({.type = DeviceType::Wend});
    transmitter->Hold(Variable::MassFlow, 200);
    // A flow of 200 drives the output to 12 mA by itself, so the current looks the same whether it
    // is fixed or not. The fixed level tells the two apart: 12 while fixed, 0 once released.
    ASSERT_FLOAT_EQ(float(Now(kOutput)), 12);
    ASSERT_NO_FATAL_FAILURE(Victim::Kill({HartRs485, Powerless, kOutput.command}));
    ASSERT_EQ(transmitter->Number("sfp4xxxx_FixedMilliamp1"), 12);
    ASSERT_NO_FATAL_FAILURE(Start(HartRs485));
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_EQ(transmitter->Number("sfp4xxxx_FixedMilliamp1"), 0);
}
TEST_F(Survivor, IsToldFromAnotherTransmitter) {
    ASSERT_NO_FATAL_FAILURE(Lose(kOutput, Powerless));
    const auto plugIn = [&](TransmitterSettings other) {
        PlugIn(other);
        // Each transmitter is given the level from the note, so that only its identity can keep
        // the question away.
        transmitter->Set("sfp4xxxx_FixedMilliamp1", 12);
    };
    const auto expectNoQuestion = [&] {
        EXPECT_TRUE(TakeMessages().empty());
        EXPECT_EQ(Now(kOutput), 12);
        // The take-over succeeds only if this program has let go of the note. The temporary drops
        // it again at once, so that the right transmitter can still be asked about it.
        EXPECT_TRUE(LoanFile().TakeOver(LoanFile::ReadAll().at(0).loan.number)) << "by a program beside this one";
        Choose(ID_DISCONNECT);
    };
    plugIn({.deviceId = 7});
    ASSERT_NO_FATAL_FAILURE(Start(ModbusRtu));
    expectNoQuestion();
    plugIn({.type = DeviceType::Kavika});  // with the same ID: each type has its own
    ConnectAgain();
    expectNoQuestion();
    plugIn({});
    ConnectAgain();
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_TRUE(IsBack(kOutput));
}
TEST_F(Survivor, GetsBackFromTheNextServerWhatADeadOneHasLeft) { LoseServerOfFixedOutput(); }
TEST_F(Survivor, GetsBackWhatTheDiskCouldNotTakeANoteOf) {
    create_directories(LoanFolder().parent_path());
    // A plain file where the folder should be makes each note fail. Its parent must exist, or this
    // file could not be written either. The loan then lives on in the running program alone.
    std::ofstream(LoanFolder()) << "no folder";
    LoseServerOfFixedOutput();
}
TEST_F(Survivor, GetsBackLaterWhatTheUserHasGivenUpInASilence) {
    former = Now(kOutput);
    ASSERT_NO_FATAL_FAILURE(Start(ModbusRtu));
    FixOutput(kOutput.command);
    GiveUpInASilence([this] { Choose(ID_DISCONNECT); });
    ConnectAgain();
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_TRUE(IsBack(kOutput));
}
TEST_F(Survivor, HearsNothingMoreOfAnOutputThatWasReleasedByHand) {
    ASSERT_NO_FATAL_FAILURE(Start(HartRs485));
    for (const Line line : {HartRs485, ModbusRtu}) {
        FixOutput(kOutput.command);
        GiveUpInASilence(CloseAllViews);
        // The first pass stays on the connection that fixed the output. It ends on HART, so the
        // second fixes over HART too but releases over Modbus, where the open loan first brings
        // one message.
        EXPECT_EQ(line == ModbusRtu ? ConnectOver(line) : 1u, 1u);
        Choose(kOutput.command);
        See().click(FixDialog::Unfix);
        TakeMessages();
        // Both protocols are tried, since a loan noted over one could otherwise still come up over
        // the other.
        EXPECT_EQ(ConnectOver(ModbusRtu), 0u) << line;
        EXPECT_EQ(ConnectOver(HartRs485), 0u) << line;
    }
}
TEST_F(Survivor, HearsNothingMoreOfItInAnotherLanguageEither) {
    ASSERT_NO_FATAL_FAILURE(Start(HartRs485));
    // The loan is made under German texts and released under the default ones. The second pass
    // also puts the German name itself into the note, so that the two can't be matched by
    // comparing the texts.
    for (const bool isOldNote : {false, true}) {
        SetResourceHandle(LoadLanguagePack(ClientTexts, L"DEU"));
        FixOutput(kOutput.command);
        GiveUpInASilence(CloseAllViews);
        SetResourceHandle(nullptr);
        Choose(ID_DISCONNECT);
        // Read after the disconnect, when the loan given up in the silence is on disk; at(0)
        // throws if it isn't.
        NotedLoan note = LoanFile::ReadAll().at(0);
        if (isOldNote) note.about = L"mA-Ausgang 1";
        LoanFile().Write(note);
        Choose(ID_CONNECT);
        Connect(ModbusRtu);
        EXPECT_EQ(TakeMessages().size(), 1u);
        Choose(kOutput.command);
        See().click(FixDialog::Unfix);
        TakeMessages();
        EXPECT_EQ(ConnectOver(ModbusRtu), 0u) << isOldNote;
        EXPECT_EQ(ConnectOver(HartRs485), 0u);
    }
}
TEST_F(Survivor, IsToldThatTheAdapterIsMissingAndNotToCheckTheWiring) {
    ASSERT_NO_FATAL_FAILURE(Start(ModbusRtu));
    FixOutput(kOutput.command);
    transmitter->Unplug();
    restoreNoticeMs = 100;
    ExpectDialog([line = registry.folder() / "line"](CWnd& notice) {
        const auto tells = [&](const wchar_t* reason) {
            return std::ranges::any_of(notice.Items(), [&](CWnd* w) { return w->GetWindowText().ends_with(reason); });
        };
        EXPECT_TRUE(tells(L"Plug the adapter in again."));
        // The path exists again, so the adapter seems to be there, but nothing answers on it. This
        // would throw if Unplug had left the old link in place.
        std::filesystem::create_symlink("/dev/null", line);  // it is, but no transmitter answers
        // The open notice has to renew its reason as time passes; moving the clock on by a second
        // spares the test the wait.
        AdvanceClock(1000);
        EXPECT_TRUE(tells(L"check the wiring and the power supply."));
        Screen{notice}.click(IDCANCEL);
    });
    CloseAllViews();
    EXPECT_EQ(TakeMessages().size(), 1u);
}
