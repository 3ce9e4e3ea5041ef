// The dialog, and what it does when something goes wrong.
#include "client/device/access/transmitterguard.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "client/transfer/configfile.h"
#include "client/transfer/uploaddownload.h"
#include "client/views/monitoring/processvars.h"
#include "platform/ui/readout.h"
#include "tests/client/transfer/transferring.h"
#include <algorithm>
#include <csignal>
#include <gmock/gmock.h>
#include <random>
#include <sys/resource.h>

using namespace TransferDialog;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// While it lives, no file grows beyond a few lines.
class FullDisk {
public:
    // A limit on the size of written files stands in for a full disk. Exceeding it raises SIGXFSZ,
    // which ends the process by default; once that is ignored, the write fails with an error that
    // the program can report. The signal stays ignored after this object is gone.
    FullDisk() {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &m_before);
        // The soft limit falls to 200 bytes while the hard one keeps its value. An unprivileged
        // process can't raise a hard limit again, so lowering that too would leave the destructor
        // unable to restore the old state.
        const rlimit full{200, m_before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &m_before); }

private:
    rlimit m_before;
};

// The first argument of ConnectOver chooses HART when true and Modbus when false. Here it is HART,
// where the trim box is neither ticked nor enabled in either direction. Loading shows address and
// zero offset ticked but locked; sending shows them unticked and leaves the choice to the user.
TEST_F(Transferring, TheBoxesFollowDirectionAndProtocol) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(true, {.type = DeviceType::Kaviki, .revision = 40}));
    for (const bool load : {true, false}) {
        // The file and the visitor of the dialog have to be in place before Choose, because the
        // command asks for the one and then opens the other.
        ExpectFile(files.Path("file"));
        ExpectDialog([&](CWnd& dialog) {
            Screen screen{dialog};
            for (const int box : {IncludeAddress, IncludeTrim, IncludeZeroOffset}) {
                EXPECT_EQ(dialog.Item<CButton>(box)->GetCheck(), load && box != IncludeTrim) << box;
                EXPECT_EQ(screen.enabled(box), !load && box != IncludeTrim) << box;
            }
            EXPECT_EQ(screen.text(IDOK), load ? L"Download Configuration" : L"Upload Configuration");
            EXPECT_THAT(CrowdedIds(dialog), IsEmpty());
            screen.shot(load ? "transfer-load" : "transfer-send");
            screen.close();
        });
        Choose(load ? ID_LOAD_CONFIGURATION : ID_SEND_CONFIGURATION);
    }
    // The dialog was closed without pressing OK in both rounds, so choosing a name alone must not
    // create the file.
    EXPECT_FALSE(files.Has("file"));

    // An empty path is what remains when the user picks no file. The command has to end there, so
    // the visitor fails the test as soon as a dialog turns up.
    ExpectFile({});
    ExpectDialog([](CWnd&) { ADD_FAILURE() << "it stays open without a file"; });
    Choose(ID_LOAD_CONFIGURATION);
}

// A save collects its lines in a second file with ".incomplete" added to the name, and the chosen
// file is replaced once that is whole. The test runs through a stop, a read error, a full disk, a
// missing folder and a lost line, and the old content must survive them.
TEST_F(Transferring, AnEarlierFileOutlivesEverySaveThatFails) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {.type = DeviceType::Sorn, .revision = 20}));
    const CString path = files.Put("file", "earlier");
    const CString kept = L" is incomplete.\n" + path + L" is as it was before.";

    // Late answers keep the save running long enough for the visitor to look at the files and stop
    // it halfway.
    transmitter->Misbehave({.kind = Misbehaviour::Late, .delay = std::chrono::milliseconds(100)});
    Save("file", [&](Screen screen) {
        ASSERT_TRUE(Wait([&] { return !screen.text(ItemCount).starts_with(L"0"); }));
        EXPECT_EQ(files.Get("file"), "earlier") << "a program that is killed now";
        EXPECT_EQ(screen.text(IDCANCEL), L"Stop");
        screen.shot("transfer-running");
        screen.close();
        if (!screen.enabled(IDOK)) screen.close();
    });
    EXPECT_THAT(TakeMessages(),
                ElementsAre(L"Download Aborted", L"The configuration in " + path + L".incomplete" + kept));
    // What was read before the stop remains in the second file, with the line ends of a complete
    // one, so the user can still look into it.
    EXPECT_THAT(files.Get("file.incomplete"), HasSubstr("[wnc40039_StdOrSpclMassFlowRateUnitCode][70]\r\n"));

    // No earlier file exists under this name, so the message must end after "is incomplete." and
    // not promise that something was kept.
    Save("new", [](Screen screen) { screen.close(); });
    EXPECT_THAT(
        TakeMessages(),
        ElementsAre(L"Download Aborted", L"The configuration in " + files.Path("new.incomplete") + L" is incomplete."));
    EXPECT_FALSE(files.Has("new")) << "it would be taken for a whole one";

    // One refused register is an error in the log, yet nobody stopped the save. The message about
    // the incomplete file therefore comes without "Download Aborted" before it.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 2, .address = 40189});
    EXPECT_THAT(Save("file"), ElementsAre("Item 4: Read failed for [sfp40189_FlowRateInternalDamping]"));
    EXPECT_THAT(TakeMessages(), ElementsAre(L"The configuration in " + path + L".incomplete" + kept));
    transmitter->Behave();

    // The limit declared in the if statement lasts until Save has returned and is lifted before
    // the next line, so it hits the writing of the configuration and not the rest of the test.
    if (const FullDisk full; true) Save("file");
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(path + L" could not be written.")));

    Save("nowhere/file");
    EXPECT_THAT(TakeMessages(), ElementsAre(files.Path("nowhere/file") + L" could not be written."));

    transmitter->Unplug();
    // With the cable out the very first item fails. More failures may follow before the dialog
    // closes, hence Contains and not an exact list.
    EXPECT_THAT(Save("file",
                     [&](Screen screen) {
                         ASSERT_TRUE(Wait([&] { return !screen.text(ItemCount).starts_with(L"0"); }, 100));
                         if (!screen.enabled(IDOK)) screen.close();
                     }),
                testing::Contains(HasSubstr("Item 1: Read failed")));
    EXPECT_THAT(TakeMessages(), testing::Contains(HasSubstr(kept)));
    EXPECT_EQ(files.Get("file"), "earlier");
}

// A setting that this device refuses as unknown is left out without an error, in contrast to the
// refused damping in the test above, which makes a save incomplete. The first save shows that the
// setting is normally there, so its absence later comes from the refusal. The shorter file must
// also be sendable without complaint.
TEST_F(Transferring, AnEarlyKavikThatHasNoPolarityIsSavedWholeWithoutIt) {
    constexpr const char* kPolarity = "wnc41152_DiscreteOutput1Polarity";
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {.type = DeviceType::Kavika, .revision = 44}));
    EXPECT_THAT(Save("file"), IsEmpty());
    EXPECT_TRUE(SettingsIn("file").contains(kPolarity));
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 2, .address = 41152});
    EXPECT_THAT(Save("file"), IsEmpty());
    EXPECT_FALSE(SettingsIn("file").contains(kPolarity));
    EXPECT_THAT(Send("file"), IsEmpty());
}

TEST_F(Transferring, AForeignFileIsSentOnlyWhenTheUserInsistsAndThenWritesNothing) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {}));
    files.Put("empty", "");
    Send("empty");
    EXPECT_THAT(TakeMessages(), ElementsAre(files.Path("empty") + L" has no relevant data."));

    // The first line of a file names the device it belongs to. This one names another, so the user
    // is asked, and the IDNO set up below ends the send there.
    files.Put("other", "ConfigFile.Other\n[sfp40189_FlowRateInternalDamping][9]\n");
    AnswerMessages({IDNO});
    Send("other");
    std::string noise(20000, 0);
    std::ranges::generate(noise, std::minstd_rand());
    files.Put("noise", noise);
    EXPECT_THAT(Send("noise"), testing::Contains("Line 2: Incorrect format, write skipped"));
    // One question for "other" and one for "noise" make two. Had the declined file gone further,
    // there would be more.
    EXPECT_EQ(TakeMessages().size(), 2u);
    // The log has no room on the disk either, so the message itself has to carry the errors, which
    // is why "Line " follows directly after the sentence about the log.
    if (const FullDisk full; true) Send("noise");
    EXPECT_THAT(TakeMessages(), ElementsAre(testing::_, HasSubstr(L"log could not be written.\nLine ")));
    EXPECT_THAT(transmitter->writes(), IsEmpty());
}

// The twenty lines write 1 to 20 to the same setting in this order. The value found in the
// transmitter is therefore the number of lines that were sent, which lets the test check the count
// in the message whatever the moment of the stop.
TEST_F(Transferring, ASendAsksFirstAndAStopTellsWhatTheTransmitterHolds) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {}));
    std::string lines = ToUtf8(BuildDeviceHeader(*app.GetTransmitter())) + "\n";
    for (int i = 1; i <= 20; ++i) lines += "[w40136_MaxZeroTime][" + std::to_string(i) + "]\n";
    files.Put("file", lines);
    Save("whole");
    const std::size_t all = SettingsIn("whole").size();
    // The warning counts different settings and not lines. Twenty lines name a single setting, so
    // the file lacks all but one of those that a full save contains.
    EXPECT_THAT(SendAndDecline("file"),
                testing::AllOf(HasSubstr(files.Path("file")), HasSubstr(L"\"FT-101\""), HasSubstr(L"overwrite"),
                               HasSubstr(Format(L"lacks %d of the %d settings", all - 1, all))))
        << "it may be cut off";
    EXPECT_THAT(SendAndDecline("whole"), testing::Not(HasSubstr(L"lacks")));
    EXPECT_THAT(transmitter->writes(), IsEmpty());

    Choose(ID_PROCESS_VARIABLES);
    // A value counts as live when it has text and isn't marked stale. It must be so before the
    // send, cease during it, because the transfer has the line to itself, and come back
    // afterwards.
    const auto looksLive = [&] {
        const CWnd& flow = *View()->GetDlgItem(ProcessVarsDialog::MassFlow);
        return !flow.GetWindowText().empty() && !IsStale(flow);
    };
    ASSERT_TRUE(Wait(looksLive));
    transmitter->Misbehave({.kind = Misbehaviour::Late, .delay = std::chrono::milliseconds(100)});
    Send("file", {}, [&](Screen screen) {
        // With the focus on Stop, a press of the space bar would end the transfer, so no button
        // may have it.
        EXPECT_EQ(screen.buttonWithFocus(), L"");
        // Two writes must have happened before the stop, so that the transmitter really holds a
        // part of the file.
        ASSERT_TRUE(Wait([&] { return transmitter->writes().size() >= 2; }));
        EXPECT_FALSE(looksLive()) << "the line is the transfer's";
        // Escape and Ctrl+F4 would close an ordinary dialog. Here they must leave the transfer
        // running, and a click on the button is what stops it.
        for (const UINT key : {UINT(VK_ESCAPE), (VK_F1 + 3) | Screen::WithCtrl}) screen.key(IDCANCEL, key);
        EXPECT_TRUE(screen.enabled(IDCANCEL)) << "stopped by a stray key";
        screen.click(IDCANCEL);
    });
    const int sent = int(transmitter->Number("w40136_MaxZeroTime"));
    EXPECT_LT(sent, 20);
    // If the stop came after the seventh line, the setting holds 7 and the message has to say ": 7
    // of 20."
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L": " + std::to_wstring(sent) + L" of 20.")));
    EXPECT_TRUE(Wait(looksLive));
}

// These tests run twice, with true for HART and false for Modbus, because both must give the user
// the same result by different commands.
class OverEither : public Transferring, public testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(Protocols, OverEither, testing::Bool());

// A number such as 600 means another flow in another unit. When the line with the unit fails, the
// numbers that depend on it have to be held back, even though the transmitter would accept them.
TEST_P(OverEither, NoNumberIsSentWithoutItsUnit) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(GetParam(), {}));
    const Snapshot before = transmitter->snapshot();
    transmitter->Misbehave(GetParam()
                               ? Misbehaviour{.kind = Misbehaviour::Code, .code = 2, .command = 53}
                               : Misbehaviour{.kind = Misbehaviour::Code, .code = 3, .writes = true, .address = 40039});
    EXPECT_THAT(SendLines("[wnc40039_StdOrSpclMassFlowRateUnitCode][75]\n"
                          "[sfp40195_MassFlowCutoffForDigitalOutputs][600]\n"),
                ElementsAre(HasSubstr("Line 2: Write failed"), HasSubstr("Line 3: Not sent")));
    transmitter->Behave();
    if (!GetParam()) transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 3, .writes = true, .address = 40132});
    EXPECT_THAT(SendLines("[wnc40132_BaseMassUnit][63]\n"  // over HART its command needs the other parts, too
                          "[wnc40039_StdOrSpclMassFlowRateUnitCode][253]\n"
                          "[sfp40195_MassFlowCutoffForDigitalOutputs][600]\n"),
                ElementsAre(HasSubstr("Line 2: "), HasSubstr("Line 3: Not sent"), HasSubstr("Line 4: Not sent")));
    transmitter->Behave();
    EXPECT_EQ(transmitter->ChangesSince(before), SettingChanges());

    const double density = transmitter->Number("sfp40453_GSVDensityForCalculation");
    EXPECT_THAT(SendLines("[b00078_EnableGasStdVolCalcs][1]\n[sfp40453_GSVDensityForCalculation][1.8]\n"
                          "[wnc42603_BaseGSVUnit][167]\n[wnc42604_BaseTimeUnitForSpecialGSVUnit][52]\n"
                          "[sfp42605_SpecialGSVUnitConversionFactor][1]\n[str42607_SpecialGSVFlowUnit_Str8][A]\n"
                          "[str42611_SpecialGSVTotalOrInventUnit_Str8][B]\n[wnc42601_GSVFlowRateUnitCode][176]\n"
                          "[sfp40461_GSVFlowCutOff][0]\n"),
                ElementsAre(HasSubstr("Line 3: Not sent")));
    EXPECT_EQ(transmitter->Number("sfp40453_GSVDensityForCalculation"), density) << "nor with another line's command";

    transmitter->Tell("units convert");
    // The two limits stand before the variable and the unit that give them their meaning, and one
    // of them occurs twice. The send must find a workable order by itself and let the last value
    // count, so 950 gives way to 900.
    EXPECT_EQ(SendLines("[sfp40209_PrimaryVariableAt20mA][950]\n[sfp40211_PrimaryVariableAt4mA][800]\n"
                        "[wnc40015_QuaternaryVariableCodeHART][1]\n[wnc40014_FreqPulseOutputVariableCode][0]\n"
                        "[wnc40013_SecondaryVariableCodeHART][0]\n[wnc40012_PrimaryMAOVariableCode][3]\n"
                        "[wnc40040_DensityUnitCode][92]\n[sfp40209_PrimaryVariableAt20mA][900]\n"),
              Lines())
        << "a file that was sorted otherwise, and got a new value at its end";
    EXPECT_EQ(transmitter->Number("sfp40209_PrimaryVariableAt20mA"), 900);
}

TEST_P(OverEither, BadLinesAreLoggedAndTheNextIsSent) {
    const bool hart = GetParam();
    ASSERT_NO_FATAL_FAILURE(ConnectOver(hart, {}));
    const Snapshot before = transmitter->snapshot();
    transmitter->Misbehave(hart
                               ? Misbehaviour{.kind = Misbehaviour::Code, .code = 3, .command = 55}
                               : Misbehaviour{.kind = Misbehaviour::Code, .code = 3, .writes = true, .address = 40191});
    // The values test the edges of the translation. "1,5" is no number with a decimal point, 65536
    // is one more than 16 bits can hold, and 65535 just fits. The password must not appear in the
    // log, so it is masked there or left out.
    const Lines log = SendLines(
        "[sfp40191_TemperatureInternalDamping][9]\n"
        "[b00005_PerformAutoFlowZero][1]\n"
        "[wnc45003_CustodyTransferSecuritySwitch][1]\n"
        "[nothing][1]\n"
        "[sfp40189_FlowRateInternalDamping][1,5]\n"
        "[w40136_MaxZeroTime][65536]\n"
        "[w41115_DisplayOfflinePassword][12345678]\n"
        "[str40104_UserMessage_Str32][A][1]\n"
        "[w40136_MaxZeroTime][65535]\n");
    // A name that may not be written is turned away at different stages: HART finds no command for
    // it, Modbus can't add it as an item.
    const auto foreign = [&](const std::string& name) {
        return hart ? "No HART write mapping found for [" + name + "]" : "Add item failed for [" + name + "]";
    };
    EXPECT_THAT(
        log, ElementsAre(
                 "Line 2: Write failed for [sfp40191_TemperatureInternalDamping][9]",
                 "Line 3: " + foreign("b00005_PerformAutoFlowZero"),
                 "Line 4: " + foreign("wnc45003_CustodyTransferSecuritySwitch"),
                 hart ? "Line 5: Modbus item [nothing] not found in database" : "Line 5: Add item failed for [nothing]",
                 "Line 6: Translation failed for [sfp40189_FlowRateInternalDamping][1,5]",
                 "Line 7: Translation failed for [w40136_MaxZeroTime][65536]",
                 hart ? "Line 8: Add command failed for [w41115_DisplayOfflinePassword]:"
                        "[COM1.Specific_KavikC.C221_WriteLocalDisplayOptionSetup_GE5OR7.wOfflinePassword]"
                      : "Line 8: Translation failed for [w41115_DisplayOfflinePassword][****]",
                 "Line 9: Incorrect format, write skipped"));
    EXPECT_THAT(transmitter->ChangesSince(before), ElementsAre(SettingChange{"w40136_MaxZeroTime", "20", "65535"}));
    // Five tries for the refused damping and one write for the last line make six. Lines that fail
    // in translation don't reach the transmitter.
    EXPECT_GE(transmitter->writes().size(), 6u) << "the first is tried five times";
}

// The four settings travel in one HART command. It is tried five times in all, and its failure is
// then logged for each of the four lines; trying anew for each line would make twenty writes.
TEST_F(Transferring, WhatIsRefusedOverHartIsNotTriedAnewForEachOfItsSettings) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(true, {}));
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 3, .command = 51});
    EXPECT_EQ(SendLines("[wnc40012_PrimaryMAOVariableCode][5]\n[wnc40013_SecondaryVariableCodeHART][1]\n"
                        "[wnc40014_FreqPulseOutputVariableCode][0]\n[wnc40015_QuaternaryVariableCodeHART][2]\n")
                  .size(),
              4u);
    EXPECT_EQ(transmitter->writes().size(), 5u);
}

TEST_F(Transferring, OverHartWendsDampingIsTheFlowsOnlyWhileAFlowIsPrimary) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(true, {.type = DeviceType::Wend, .revision = 20}));
    transmitter->Set("wnc40012_PrimaryMAOVariableCode", 3);
    EXPECT_EQ(Save("file"), Lines());
    EXPECT_FALSE(SettingsIn("file").contains("sfp40189_FlowRateInternalDamping"));
    EXPECT_THAT(SendLines("[wnc40012_PrimaryMAOVariableCode][3]\n[wnc40013_SecondaryVariableCodeHART][1]\n"
                          "[wnc40014_FreqPulseOutputVariableCode][0]\n[wnc40015_QuaternaryVariableCodeHART][2]\n"
                          "[sfp40189_FlowRateInternalDamping][9]\n"),
                ElementsAre(HasSubstr("Line 6: No HART write mapping")));
    EXPECT_NE(transmitter->Number("sfp40193_DensityInternalDamping"), 9);
}

TEST_F(Transferring, TheLogSaysWhatIsAnotherMetersNow) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {}));
    EXPECT_THAT(SendLines("[str40068_Tag_Str8][FIT-205]\n[w40136_MaxZeroTime][30]\n[nothing][1]\n"),
                ElementsAre(HasSubstr("Line 4"), testing::EndsWith("file now: [str40068_Tag_Str8][FIT-205]")));
}

// When an answer is lost, the sender can't tell whether the write was carried out. It has to
// repeat it, and the losses must neither show up in the log nor keep the last line from arriving.
TEST_P(OverEither, LostAnswersLoseNoSetting) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(GetParam(), {}));
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .times = 6, .after = 2});
    EXPECT_EQ(SendLines("[w40136_MaxZeroTime][65]\n[sfp40189_FlowRateInternalDamping][1.5]\n"
                        "[sfp40191_TemperatureInternalDamping][9]\n"),
              Lines());
    EXPECT_EQ(transmitter->Number("sfp40191_TemperatureInternalDamping"), 9);
}

TEST_P(OverEither, AddressTrimAndZeroStayUnlessTheirBoxIsTicked) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(GetParam(), {.type = DeviceType::Quilla, .slaveAddress = 7}));
    const Snapshot before = transmitter->snapshot();
    const std::string lines =
        "[sfp40233_FlowSignalOffsetAtZeroFlow][0.5]\n[b00256_DisableModbusASCIISupport][1]\n"
        "[w40313_ModbusSlaveAddress][9]\n";
    // Without ticked boxes the trim, both addresses and the zero offset are passed over without a
    // log entry. Of the five lines just b00256 is written.
    EXPECT_EQ(SendLines("[sfp41189_MAO1TrimConstant_4mA][4.5]\n[w40047_HARTSlaveAddressNickname][3]\n" + lines),
              Lines());
    EXPECT_THAT(NamesOf(transmitter->ChangesSince(before)), ElementsAre("b00256_DisableModbusASCIISupport"));

    EXPECT_EQ(SendLines(lines, kAllBoxes), Lines());
    EXPECT_EQ(transmitter->Number("sfp40233_FlowSignalOffsetAtZeroFlow"), 0.5);
    EXPECT_EQ(transmitter->Number("w40313_ModbusSlaveAddress"), 9);
    // The Modbus address matters to the connection only when that is Modbus. There the program
    // must change from address 7 to 9 itself, or the next send would get no answer.
    if (GetParam()) return;
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(CString(L"a new address"))));
    EXPECT_EQ(SendLines("[w40136_MaxZeroTime][77]\n"), Lines()) << "the program has followed";
}

// The line after the baud rate must still arrive, and the session has to take over the new rate,
// 19200 for code 4, so that the connection outlives the change.
TEST_F(Transferring, TheProgramFollowsNewPortSettings) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {.type = DeviceType::Kavika, .revision = 50}));
    EXPECT_EQ(SendLines("[wnc41133_RS485BaudRateSetting][4]\n[w40136_MaxZeroTime][65]\n"), Lines());
    EXPECT_EQ(transmitter->Number("w40136_MaxZeroTime"), 65);
    EXPECT_EQ(Session().baudRate, 19200);
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(CString(L"new port settings"))));
}

// Twenty busy answers are far more than the five tries that a refused write gets, and still the
// log must stay empty: being busy passes, so it calls for more patience than a refusal.
TEST_F(Transferring, NoLineIsLostWhileANewDerivedVariableKeepsTheTransmitterBusy) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {.type = DeviceType::Kavika, .revision = 50}));
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .times = 20, .after = 1, .writes = true});
    EXPECT_EQ(SendLines("[b00085_EnableLockedEDCurves][1]\n[wnc40524_EnhancedDensityMode][4]\n"
                        "[w40136_MaxZeroTime][65]\n"),
              Lines());
    // The lock stands first in the file but has to be written last.
    EXPECT_EQ(transmitter->writes().back().first, 85) << "the lock may keep the variable out";
    EXPECT_EQ(transmitter->Number("wnc40524_EnhancedDensityMode"), 4);
    EXPECT_EQ(transmitter->Number("w40136_MaxZeroTime"), 65);
}

// The write succeeds, so the difference is found by reading back. With two digits 1.23456 becomes
// 1.2, which is noted, while 65 comes back unchanged and gets no note.
TEST_P(OverEither, TheLogTellsWhatTheTransmitterHasSetOtherwise) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(GetParam(), {.type = DeviceType::Kavika, .revision = 45}));
    transmitter->Tell("digits 2");
    EXPECT_THAT(SendLines("[sfp40191_TemperatureInternalDamping][1.23456]\n[w40136_MaxZeroTime][65]\n"),
                ElementsAre(HasSubstr("[sfp40191_TemperatureInternalDamping][1.20000], and not the file's 1.23456")));
}

// The unit is sent as 75 and found as 70 after the cutoff was written. The 600 may then stand for
// another flow, so a mere note about a rounded value would say too little.
TEST_F(Transferring, AUnitThatSomebodyChangesDuringASendIsAnErrorAndNoNote) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {}));
    transmitter->Tell("afterwards wnc40039_StdOrSpclMassFlowRateUnitCode 70 sfp40195_MassFlowCutoffForDigitalOutputs");
    EXPECT_THAT(SendLines("[wnc40039_StdOrSpclMassFlowRateUnitCode][75]\n"
                          "[sfp40195_MassFlowCutoffForDigitalOutputs][600]\n"),
                testing::Contains(HasSubstr("[70], and not the file's 75.  It was changed meanwhile")));
}

TEST_P(OverEither, TheLogTellsOfWhatIsNotSentAndDiffers) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(GetParam(), {.type = DeviceType::Kavika, .revision = 45}));
    transmitter->Set("sfp41103_FrequencyOutputUnitsPerPulse", 4);
    transmitter->Set("b00079_EnableCopperRTD", 0);
    EXPECT_THAT(SendLines("[b00079_EnableCopperRTD][1]\n[b00087_EnableAutoFreqTargetBasedOnK1][1]\n"
                          "[sfp41103_FrequencyOutputUnitsPerPulse][2]\n[sfp41189_MAO1TrimConstant_4mA][4.5]\n"),
                testing::UnorderedElementsAre(
                    HasSubstr(GetParam() ? "No HART write mapping found for [b00079" : "[b00079_EnableCopperRTD][0]"),
                    HasSubstr("Line 3: ")))
        << "what this way of scaling doesn't use, and what wasn't asked for, may differ";
}

TEST_F(Transferring, WhatCannotBeReadBackIsToldAndASilentLineEndsTheComparison) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {.link = ToUtf8(files.Path("line"))}));
    // The write goes through and just the reading of this register stays busy. The setting may be
    // right, but the log must admit that this wasn't confirmed.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = 3, .address = 40191});
    EXPECT_THAT(SendLines("[sfp40191_TemperatureInternalDamping][9]\n"), ElementsAre(HasSubstr("Not all settings")));
    transmitter->Behave();

    ASSERT_NO_FATAL_FAILURE(ChangeOverTo(true));
    // Three refusals in passing are overcome by repeating and leave no trace in the log.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 6, .command = 54, .times = 3});
    EXPECT_EQ(SendLines("[sfp40191_TemperatureInternalDamping][8]\n"), Lines());
    Save("file");
    transmitter->Misbehave({.kind = Misbehaviour::Late, .delay = std::chrono::milliseconds(50)});
    const Lines log = Send("file", {}, [&](Screen screen) {
        ASSERT_TRUE(Wait([&] { return screen.text(ItemCount).starts_with(L"Comparing with the file: "); }));
        transmitter->Unplug();
    });
    // Many settings are still to be compared when the cable is pulled, yet a single read failure
    // is logged. Otherwise the user would wait for a timeout with each of them.
    EXPECT_THAT(log, ElementsAre(HasSubstr("Comparison: Read failed"), HasSubstr("Not all settings"),
                                 HasSubstr("calibration factors")));
}

// Tells when a stop would fall into the comparison and no longer into the sending. "Comparing with
// the file: 0 of 90" doesn't count yet, "3 of 90" does.
static bool HasComparedSome(Screen screen) {
    const CString text = screen.text(ItemCount), comparing = L"Comparing with the file: ";
    return text.starts_with(comparing) && text[comparing.size()] != L'0';
}
// A stop during the comparison comes after the last write, so the message must not speak of a
// part. After an intact file it says that the whole was sent; after one with a broken last line it
// points to the error log instead.
TEST_F(Transferring, WhoStopsTheComparisonLearnsWhetherAllWasSent) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(true, {.type = DeviceType::Tarn, .revision = 36}));
    Save("file");
    const CString all = std::to_wstring(SettingsIn("file").size());
    files.Put("damaged", files.Get("file") + "[w40136_MaxZer");
    transmitter->Misbehave({.kind = Misbehaviour::Late, .delay = std::chrono::milliseconds(20)});
    const auto stopComparing = [&](Screen screen) {
        ASSERT_TRUE(Wait([&] { return HasComparedSome(screen); }));
        screen.shot("transfer-comparing");
        screen.click(IDCANCEL);
    };
    EXPECT_THAT(Send("file", {}, stopComparing), IsEmpty());
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"The whole file was sent.")));
    // The count left standing is that of the lines sent, not that of the settings compared so far.
    EXPECT_EQ(lastCount, all + L" of " + all + L".");
    EXPECT_THAT(Send("damaged", {}, stopComparing), testing::Contains(HasSubstr("Incorrect format")));
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"The error log says")));
}
TEST_F(Transferring, NobodyMissesANoteWhenAnotherTransmitterEndsTheComparison) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {}));
    Save("file");
    transmitter->Set("b00079_EnableCopperRTD", 1);  // it keeps its own
    transmitter->Misbehave({.kind = Misbehaviour::Late, .delay = std::chrono::milliseconds(20)});
    // The other transmitter takes the place while the comparison runs, and NoteLoss gives the
    // guard a reason to check who is there.
    Send("file", {}, [&](Screen screen) {
        ASSERT_TRUE(Wait([&] { return HasComparedSome(screen); }));
        ExchangeUnnoticed();
        CurrentGuard()->NoteLoss();
    });
    // The clock is moved on with each look, so that the guard's timed check comes due. The comma
    // operator discards its result, and the wait ends when the program has let go of the
    // transmitter.
    EXPECT_TRUE(Wait([&] { return AdvanceClock(200), !app.GetTransmitter(); }));
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"Another transmitter")));
}

TEST_F(Transferring, ASendWithoutErrorsForcesNoLogOnAnybody) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {}));
    Save("file");
    // The pulses per unit now differ from the file, but the file scales in another way and doesn't
    // use them. Such a difference must bring neither a question nor a log.
    transmitter->Set("sfp41101_FrequencyOutputPulsesPerUnit", 7);  // not the file's way of scaling
    EXPECT_THAT(SendWithoutNotes("file"), IsEmpty());
    EXPECT_THAT(TakeMessages(), IsEmpty());

    transmitter->Set("b00079_EnableCopperRTD", 1);  // it keeps its own
    // A difference that matters is no error, so the user is asked whether to save a list, and a No
    // leaves no log behind. The Send at the end does take the list, which shows that the note was
    // there.
    AnswerMessages({IDNO});
    EXPECT_THAT(SendWithoutNotes("file"), IsEmpty());
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"save a list")));
    EXPECT_THAT(Send("file"), testing::Contains(HasSubstr("[b00079_EnableCopperRTD][1]")));
}

TEST_F(Transferring, AFileThatEndsTheConnectionIsNotSentIntoTheSilence) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {.type = DeviceType::Kavika, .revision = 50}));
    EXPECT_EQ(SendLines("[wnc41132_RS485ProtocolSetting][1]\n[wnc41133_RS485BaudRateSetting][4]\n"
                        "[w40136_MaxZeroTime][65]\n"),
              Lines());
    // Both port lines can cut the connection, so they are kept for the end, although they come
    // first in the file. The third line is sent before them, one port line follows, and the other
    // would go unanswered: 2 of 3.
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(CString(L": 2 of 3")), HasSubstr(CString(L"new port settings"))));
    EXPECT_EQ(transmitter->Number("w40136_MaxZeroTime"), 65);
}

TEST_P(OverEither, AReplacementTakesOverTagAndSerialNumber) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(GetParam(), {.type = DeviceType::Tarn, .revision = 36}));
    // 65538 is 1 times 65536 plus 2, so both 16-bit halves count: exchanged they would give
    // 131073. The empty description is a valid value and must not be logged as a bad line.
    EXPECT_EQ(
        SendLines("[dw40127_SensorSerialNumber][65538]\n[str40068_Tag_Str8][FT-7]\n[str40096_Description_Str16][]\n"
                  "[w40050_DateDay][12]\n[w40051_DateMonthYear][1798]\n"),
        Lines());
    EXPECT_EQ(transmitter->Number("dw40127_SensorSerialNumber"), 65538);
    EXPECT_EQ(transmitter->Text("str40068_Tag_Str8"), "FT-7");
    EXPECT_EQ(transmitter->Number("w40051_DateMonthYear"), 1798);
    EXPECT_EQ(Session().GetTag(), L"FT-7") << "the status bar's";
}

// Here a refusal isn't tried five times. Once the transmitter is known to be write-protected, no
// repeat and no further line can succeed, so one write is made and the message counts 0 of 2.
TEST_P(OverEither, AWriteProtectedTransmitterSaysSoAtOnce) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(GetParam(), {}));
    transmitter->Set("b00237_EnableWriteProtection", 1);
    transmitter->RefuseWrites();
    const std::string lines = "[w40136_MaxZeroTime][44]\n[sfp40191_TemperatureInternalDamping][9]\n";
    EXPECT_THAT(SendLines(lines), ElementsAre("Line 2: Write failed for [w40136_MaxZeroTime][44]"));
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"is write-protected.\nThe transmitter holds only a part of the "
                                                      L"file's settings now: 0 of 2.")));
    EXPECT_EQ(transmitter->writes().size(), 1u);
    transmitter->RefuseWrites(false);
    transmitter->Set("b00237_EnableWriteProtection", 0);
    EXPECT_EQ(SendLines(lines), Lines());
}

TEST_F(Transferring, AFieldThatTheFileLacksStaysAsItIsOrNothingIsWritten) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(true, {.type = DeviceType::Tarn, .revision = 36}));
    transmitter->Set("sfpStdDeviationLimit", 0.25);
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 6, .command = 167});
    EXPECT_THAT(SendLines("[w40136_MaxZeroTime][44]\n"), ElementsAre(HasSubstr("Line 2: Add command failed")));
    transmitter->Behave();
    // HART packs such text into six bits a character, which has no room for "~". The line fails
    // while the command is put together, so the transmitter sees nothing of it.
    EXPECT_THAT(
        SendLines("[str40104_UserMessage_Str32][~]\n"),
        ElementsAre("Line 2: Parameter setup failed for [COM1.Universal.C017_WriteMessage.strMessage_Pck32][~]"));
    EXPECT_THAT(transmitter->writes(), IsEmpty());
    EXPECT_EQ(SendLines("[w40136_MaxZeroTime][44]\n"), Lines());
    EXPECT_EQ(transmitter->Number("w40136_MaxZeroTime"), 44);
    EXPECT_EQ(transmitter->Number("sfpStdDeviationLimit"), 0.25);
}

TEST_F(Transferring, ASwitchDecidesAboutTheLinesThatFollow) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {}));
    transmitter->Set("b00087_EnableExternTempForModulusComp", 1);
    // The lines are accepted, but the switches that are off decide what can hold. The table type
    // doesn't become 100 and the last switch stays 0, and the comparison reports both.
    EXPECT_THAT(SendLines("[b00072_EnableAPI2540][0]\n[wnc40351_API2540CTLTableType][100]\n"
                          "[b00086_EnableUseExternalTempForCalcs][0]\n[b00087_EnableExternTempForModulusComp][1]\n"),
                ElementsAre(HasSubstr("ModulusComp][0], and not the file's 1"), HasSubstr("not the file's 100")));
    EXPECT_NE(transmitter->Number("wnc40351_API2540CTLTableType"), 100);
    EXPECT_EQ(transmitter->Number("b00087_EnableExternTempForModulusComp"), 0);

    transmitter->Misbehave({.kind = Misbehaviour::Busy, .address = 45000});  // the options can't be read back
    EXPECT_EQ(SendLines("[b00072_EnableAPI2540][1]\n[wnc40351_API2540CTLTableType][100]\n"), Lines());
    EXPECT_EQ(transmitter->Number("wnc40351_API2540CTLTableType"), 100);
}

TEST_F(Transferring, NoFloatIsWrittenInAByteOrderThatIsNotKnown) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {}));
    const Snapshot before = transmitter->snapshot();
    const std::string lines = "[wnc40521_FloatingPointByteOrderCode][3]\n[sfp40189_FlowRateInternalDamping][1.1]\n";
    constexpr int kReadHoldings = 3;
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = kReadHoldings, .address = 40521});
    EXPECT_THAT(SendLines(lines), ElementsAre("Line 3: Write failed for [sfp40189_FlowRateInternalDamping][1.1]",
                                              HasSubstr("Not all settings")));
    EXPECT_THAT(NamesOf(transmitter->ChangesSince(before)), ElementsAre("wnc40521_FloatingPointByteOrderCode"));

    // Two busy answers and then a proper one: the byte order becomes known in time and the float
    // is sent.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = kReadHoldings, .times = 2, .address = 40521});
    EXPECT_EQ(SendLines(lines), Lines());
    // The transmitter keeps a float, and 1.1 has no exact one, so the comparison needs 1.1f.
    EXPECT_EQ(transmitter->Number("sfp40189_FlowRateInternalDamping"), 1.1f);
}

// Here the values would come from two transmitters or from the wrong one. The save has to notice
// that before it replaces the file.
TEST_F(Transferring, ASaveThatEndsAtAnotherTransmitterReplacesNoFile) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {.type = DeviceType::Sorn, .revision = 20}));
    CloseAllViews();  // their values would find it out first
    files.Put("file", "earlier");
    ExchangeUnnoticed();
    Save("file");
    EXPECT_EQ(files.Get("file"), "earlier");
    EXPECT_THAT(TakeMessages(), testing::Contains(HasSubstr(L"is incomplete")));
    EXPECT_TRUE(Wait([&] { return AdvanceClock(200), !app.GetTransmitter(); }));
    TakeMessages();
}

// The file was saved from the first transmitter and fits its model, so the file itself gives no
// reason to refuse. After OutlastTrust the send has to check again who is on the line before the
// first write.
TEST_F(Transferring, AnotherTransmitterOnTheLineGetsNothing) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {.type = DeviceType::Tarn, .revision = 36}));
    CloseAllViews();
    Save("file");
    ExchangeUnnoticed();
    OutlastTrust();
    EXPECT_THAT(Send("file"), IsEmpty()) << "no error log has to be placed before the user learns why";
    EXPECT_THAT(transmitter->writes(), IsEmpty());
    EXPECT_TRUE(Wait([&] { return AdvanceClock(200), !app.GetTransmitter(); }));
    EXPECT_THAT(TakeMessages(), testing::Not(IsEmpty()));
}

TEST_F(Transferring, WhoMovesTheCableDuringASendLearnsThatTheFormerTransmitterHasAPart) {
    ASSERT_NO_FATAL_FAILURE(ConnectOver(false, {.type = DeviceType::Tarn, .revision = 36}));
    CloseAllViews();
    Save("file");
    transmitter->Misbehave(
        {.kind = Misbehaviour::InTurn, .delay = std::chrono::milliseconds(200), .writes = true});  // time to move it
    Send("file", {}, [&](Screen dialog) {
        // This compares text and not numbers. "1 of" sorts before "2" while "2 of" sorts after it,
        // so the wait ends once two lines are done and the former transmitter holds a part.
        ASSERT_TRUE(Wait([&] { return dialog.text(ItemCount) > L"2"; }));
        ExchangeUnnoticed();
        // The delay has served its purpose once the cable is moved. Without it the check that
        // NoteLoss starts gets its answers at once.
        transmitter->Behave();
        CurrentGuard()->NoteLoss();
    });
    EXPECT_TRUE(Wait([&] { return AdvanceClock(200), !app.GetTransmitter(); }));
    // Other messages may come before it, but the last word must be that the former transmitter was
    // left with a part of the file.
    EXPECT_THAT(TakeMessages().back(), HasSubstr(L"only a part of the file's settings"));
}
