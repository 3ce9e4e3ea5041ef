/*
 * Tests how dialogs and groups of device items work together against a fake server. A group binds
 * registers or fields of commands to controls; values published by the server pass through the
 * worker thread into the items and from there to the screen, while typed text makes a control hot
 * until Apply has written it. Most tests create a TestDialog, let values in with Arrive, act
 * through Screen, and then look at texts, writes and message boxes. The dialog is destroyed at the
 * end of each test, before the fixture is taken down.
 */
#include "client/device/access/servergroup.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/displays/displays.h"
#include "client/device/displays/numberdisplays.h"
#include "client/device/group/hartcommand.h"
#include "client/shell/screen/windialog.h"
#include "client/shell/screen/winformview.h"
#include "shared/qorwidgets/qorcontrol.h"
#include "shared/qorwidgets/qordatetimectrl.h"
#include "shared/qorwidgets/qoredit.h"
#include "tests/client/devicetest.h"
#include "tests/messagebox.h"
#include "tests/screentest.h"
#include <algorithm>

namespace {
enum Id : int { Cutoff = 10, Density = 11, Flow = 12, Tag = 13, FlowUnit = 14, Date = 15 };
constexpr Line kLines[] = {
    Row({101, L"Flow"}, Ctl<CEdit>(Flow, L"", ReadOnly), {FlowUnit, L"g/s"}),
    Row({102, L"Cutoff"}, Ctl<QorEdit>(Cutoff)),
    Row({103, L"Density"}, Ctl<QorEdit>(Density)),
    Row({104, L"Tag"}, Ctl<QorEdit>(Tag)),
    Buttons(Ctl<CButton>(IDOK, L"OK"), Ctl<CButton>(WinDialog::ApplyButton, L"Apply")),
};
constexpr DialogTemplate kDialog{999, L"Test", kLines};
// Here the unit stands beside a box that can be edited, so a cutoff typed in depends on it.
constexpr Line kCutoffInItsUnit[] = {Row({101, L"Cutoff"}, Ctl<QorEdit>(Cutoff), {FlowUnit, L"g/s"}),
                                     Buttons(Ctl<CButton>(WinDialog::ApplyButton, L"Apply"))};
constexpr DialogTemplate kWithUnit{998, L"Test", kCutoffInItsUnit};

constexpr Register kFlowUnit = "wnc40039_StdOrSpclMassFlowRateUnitCode";
struct RegisterGroup : QorGroup {
    RegisterGroup() : QorGroup({L"TEST", true}) {
        bind("sfp30247_MassFlowRate", {Flow});
        bind(kFlowUnit, {FlowUnit}, ShowUnitCode(L"MassFlowUnit"));
        bind("sfp40195_MassFlowCutoffForDigitalOutputs", {Cutoff});
        // The box called Density shows the volume cutoff in this group, so tests fill it through
        // kVolume.
        bind("sfp40197_VolumeFlowCutoffForDigitalOutputs", {Density});
        bind("str40068_Tag_Str8", {Tag});
    }
};
// Shows the fields of one command and writes them through another. Both commands are members and
// so are ready when the constructor's body binds them.
struct CommandGroup : QorGroup {
    C212_ReadGSVParameters read{*this};
    C213_WriteGSVParameters write{*this};
    CommandGroup() : QorGroup({L"TEST", true}) {
        bind(read["sfpGasStandardVolumeCutoff"], {Cutoff}, through(write));
        bind(read["sfpGSVGasDensity"], {Density}, through(write));
    }
};
template <class Group = RegisterGroup>
struct TestDialog : WinDialog {
    // The base takes over the group, made from the remaining arguments.
    explicit TestDialog(const DialogTemplate& t = kDialog, auto&&... ofGroup)
        : WinDialog(t, 0, std::make_unique<Group>(ofGroup...)) {}
    // Set after the base, which owns the object; a group of another type would throw here.
    Group& group = dynamic_cast<Group&>(*GetGroup());
    bool IsHot(int id) { return Item<QorEdit>(id)->IsHot(); }
};

class Screens : public DeviceTest {
protected:
    // The messages left over run after the fixture is down, when windows and groups are gone, and
    // must still do no harm.
    void TearDown() override {
        DeviceTest::TearDown();
        EXPECT_NO_THROW(RunPending());
    }
    // The float is put into the byte order of the device first, since the server holds values as
    // the line delivers them.
    void Hold(Register r, float value, WORD quality = OPC_QUALITY_GOOD) {
        server->Set(QorGroup::IdOf(r), VARIANT(ClientSideItem::FixFloatByteOrder(value)), quality);
    }
    /// Values go through the worker thread, behind those that the group's start has asked for.
    void Arrive(const QorGroup& group) {
        // The first item stands for the whole group, so the group needs at least one.
        const ClientSideItem& item = *group.GetItems().at(0);
        const std::uint64_t now = CoFileTimeNow().Value();
        server->Publish();
        // The loop goes on until the item's time is no older than the call, which tells new values
        // from those of the start. It gives up after 500 turns, and the assertion below reports
        // that.
        for (int i = 0; i < 500 && item.GetTimeStamp().Value() < now; ++i) {
            CEvent().LockOrMessage(10, WM_DATA_ARRIVED, WM_DATA_ARRIVED);
            RunPending();
        }
        ASSERT_GE(item.GetTimeStamp().Value(), now);
        session.requests.LockProcessing();  // the message with the values is there when the token is
        RunPending();
    }
    MessageBoxRecorder boxes;
};
constexpr Register kFlow = "sfp30247_MassFlowRate", kCutoff = "sfp40195_MassFlowCutoffForDigitalOutputs",
                   kVolume = "sfp40197_VolumeFlowCutoffForDigitalOutputs";
}  // namespace

TEST_F(Screens, ValuesComeInAndConfirmedChangesGoOut) {
    Hold(kFlow, 12.5f);
    Hold(kCutoff, 1);
    TestDialog dialog;
    RegisterGroup& group = dialog.group;
    ASSERT_TRUE(dialog.Create());
    Arrive(group);
    Screen s{dialog};
    EXPECT_EQ(s.text(Flow), L"12.50000");

    s.type(Cutoff, L"2.5");
    EXPECT_TRUE(dialog.IsHot(Cutoff));
    // The server's value changes while the box is hot; the item may take the 9, but the text must
    // stay.
    Hold(kCutoff, 9);
    Arrive(group);
    EXPECT_EQ(s.text(Cutoff), L"2.5") << "the user is editing it";

    s.click(WinDialog::ApplyButton);
    EXPECT_FALSE(dialog.IsHot(Cutoff));
    // After the write the box shows the value as the program formats it, no longer as it was
    // typed.
    EXPECT_EQ(s.text(Cutoff), L"2.50000");
    EXPECT_EQ(server->TakeWrites().size(), 1u);
    EXPECT_EQ(boxes.Take().size(), 1u) << "asked before";

    // A value of this quality comes with a 0 that must not replace the last measurement.
    Hold(kFlow, 0, 0x50);
    Arrive(group);
    EXPECT_EQ(s.text(Flow), L"12.50000") << "the transmitter was busy: no measurement";
    dialog.DestroyWindow();
}

TEST_F(Screens, ASilenceLeavesNothingButTheServersOwnSettings) {
    static constexpr const wchar_t* kTable = L"GenericPort.Control_ModbusIO.wLocationTypeCode";
    struct WithTable : RegisterGroup {
        // Bound to no control: the item is a setting of the server, which loses nothing when the
        // transmitter is silent.
        WithTable() { bind(ItemRef{nullptr, kTable}); }
    };
    Hold(kFlow, 12.5f);
    server->Set(kTable, VARIANT(4));
    TestDialog<WithTable> dialog;
    ASSERT_TRUE(dialog.Create());
    Arrive(dialog.group);
    // The silence is noted by hand and the clock moved on, so the test needs no real waiting. The
    // measurement then vanishes and the advice appears.
    CurrentGuard()->NoteSilence();
    AdvanceClock(500);
    Screen s{dialog};
    EXPECT_EQ(s.text(Flow), L"");
    EXPECT_TRUE(s.shown(TemplateWithAdvice::Advice));
    EXPECT_EQ(dialog.group.FindItem(CString(kTable))->GetValue(), VARIANT(4)) << "it goes on with that";
    dialog.DestroyWindow();
}

TEST_F(Screens, AUnitThatChangesDuringAWriteIsTold) {
    const CString unit = QorGroup::IdOf(kFlowUnit);
    Hold(kCutoff, 1);
    server->Set(unit, VARIANT(70));
    TestDialog dialog(kWithUnit);
    const RegisterGroup& group = dialog.group;
    ASSERT_TRUE(dialog.Create());
    Arrive(group);
    for (const int during : {70, 73}) {
        Screen{dialog}.type(Cutoff, std::to_wstring(during));
        // Runs just before the value is written, so the unit changes after the question was
        // answered. In the first round it stays 70 and there is no notice.
        server->beforeWrite = [&] { server->Set(unit, VARIANT(during)); };
        Screen{dialog}.click(WinDialog::ApplyButton);
        RunPending();
        EXPECT_EQ(boxes.Take().size(), during == 70 ? 1u : 2u) << "the question, and a notice";
    }
    // The hook refers to the loop's variable, which no longer exists.
    server->beforeWrite = {};
    dialog.DestroyWindow();
}

TEST_F(Screens, AUnitThatChangesInASilenceIsNoticedAtTheWrite) {
    const CString unit = QorGroup::IdOf(kFlowUnit);
    Hold(kCutoff, 1);
    server->Set(unit, VARIANT(70));
    TestDialog dialog(kWithUnit);
    ASSERT_TRUE(dialog.Create());
    Arrive(dialog.group);
    Screen{dialog}.type(Cutoff, L"5");
    // The unit is lost after the number was typed, so the dialog no longer knows in which unit it
    // was meant.
    server->Set(unit, {}, OPC_QUALITY_COMM_FAILURE);
    Arrive(dialog.group);
    server->TakeWrites();
    // Set without publishing. Apply therefore has to find the 73 by itself, and then no write may
    // go to the transmitter; settings of the server are allowed.
    server->Set(unit, VARIANT(73));  // which no scan has told yet
    Screen{dialog}.click(WinDialog::ApplyButton);
    RunPending();
    const auto isForServer = [](const FakeServer::Written& w) { return IsServerSetting(w.begin()->first); };
    EXPECT_TRUE(std::ranges::all_of(server->TakeWrites(), isForServer));
    EXPECT_EQ(boxes.Take().size(), 2u) << "the question, and a notice";
    dialog.DestroyWindow();
}

TEST_F(Screens, NothingIsWrittenWhileAnotherEntryIsSelected) {
    struct EntryDialog : TestDialog<> {
        // Passes the item of the unit with the code that the entry was made for, so ApplyChanges
        // can compare it with the device.
        Applied WriteFor(int code) {
            return ApplyChanges({.meantFor = {GetGroup()->FindItemByControl(FlowUnit), code}});
        }
    };
    Hold(kCutoff, 1);
    server->Set(QorGroup::IdOf(kFlowUnit), VARIANT(70));
    EntryDialog dialog;
    RegisterGroup& group = dialog.group;
    ASSERT_TRUE(dialog.Create());
    Arrive(group);
    Screen{dialog}.type(Cutoff, L"2.5");
    // The dialog isn't told of the 73. A write meant for 70 has to fail all the same, and the same
    // text goes out once 73 is named.
    server->Set(QorGroup::IdOf(kFlowUnit), VARIANT(73));
    EXPECT_EQ(dialog.WriteFor(70), Applied::Failed);
    EXPECT_TRUE(server->TakeWrites().empty());
    EXPECT_EQ(dialog.WriteFor(73), Applied::Written);
    dialog.DestroyWindow();
}

TEST_F(Screens, NewsFromBeforeAWriteDoNotBringTheOldValueBack) {
    Hold(kCutoff, 1);
    TestDialog dialog;
    RegisterGroup& group = dialog.group;
    ASSERT_TRUE(dialog.Create());
    Arrive(group);
    Screen s{dialog};
    s.type(Cutoff, L"2.5");
    s.click(WinDialog::ApplyButton);
    const ClientSideItem& item = *group.FindItem(kCutoff);
    // One tick before the time that the item got with the write. The 1 with this time is handed
    // straight to the group, as a late message would bring it, and must be dropped.
    const FILETIME earlier = FILETIME::From(item.GetTimeStamp().Value() - 1);
    group.CopyToItems({false, 0, {}, {{item.clientHandle, VARIANT(1.f), OPC_QUALITY_GOOD, earlier, S_OK}}});
    SendMessage(dialog.GetSafeHwnd(), WM_REFRESH_VIEW);
    EXPECT_EQ(s.text(Cutoff), L"2.50000");
    dialog.DestroyWindow();
}

TEST_F(Screens, AnUnknownUnitDoesNotLeaveTheFormerOne) {
    Hold(kFlow, 12.5f);
    // A code that has no name shows as its number and replaces the g/s from the template.
    server->Set(QorGroup::IdOf(kFlowUnit), VARIANT(5));
    TestDialog dialog;
    RegisterGroup& group = dialog.group;
    ASSERT_TRUE(dialog.Create());
    Arrive(group);
    EXPECT_EQ(Screen{dialog}.text(Flow), L"12.50000");
    EXPECT_EQ(Screen{dialog}.text(FlowUnit), L"Unit 5");
    dialog.DestroyWindow();
}

TEST_F(Screens, ALostValueDoesNotKeepTheNextOnesFromTheirDisplay) {
    // The flow is bound first and has no value. The display must go on to the unit behind it.
    Hold(kFlow, 0, OPC_QUALITY_COMM_FAILURE);
    server->Set(QorGroup::IdOf(kFlowUnit), VARIANT(5));
    TestDialog dialog;
    RegisterGroup& group = dialog.group;
    ASSERT_TRUE(dialog.Create());
    Arrive(group);
    EXPECT_NE(Screen{dialog}.text(FlowUnit), L"g/s") << "the former unit";
    dialog.DestroyWindow();
}

TEST_F(Screens, ADateArrivesInParts) {
    static constexpr Line kDateLines[] = {Row({101, L"Date"}, Ctl<QorDateTimeCtrl>(Date))};
    static constexpr DialogTemplate kDateDialog{998, L"Test", kDateLines};
    struct DateGroup : QorGroup {
        DateGroup() : QorGroup({L"TEST", true}) {
            // Day and month are separate items that share one control, and the day is bound first.
            bind("w40313_ModbusSlaveAddress", {Date}, ShowDateDay());
            bind("w40047_HARTSlaveAddressNickname", {Date}, ShowDateMonth());
        }
    };
    TestDialog<DateGroup> dialog(kDateDialog);
    const auto arrive = [&](int day, int month) {
        server->Set(QorGroup::IdOf("w40313_ModbusSlaveAddress"), VARIANT(day));
        server->Set(QorGroup::IdOf("w40047_HARTSlaveAddressNickname"), VARIANT(month));
        Arrive(dialog.group);
    };
    ASSERT_TRUE(dialog.Create());
    arrive(28, 2);
    // If the day were set at once, it would make 31 February. The parts have to be put together
    // before the control takes them.
    arrive(31, 1);
    COleDateTime date;
    ASSERT_TRUE(dialog.Item<QorDateTimeCtrl>(Date)->GetTime(date));
    EXPECT_EQ(date.GetAsSystemTime().wMonth, 1);
    EXPECT_EQ(date.GetAsSystemTime().wDay, 31) << "February had no such day";
    dialog.DestroyWindow();
}

TEST_F(Screens, WhatTheTransmitterRefusesStaysHot) {
    Connect(36, 45, false);
    Hold(kCutoff, 1);
    Hold(kVolume, 2);
    TestDialog dialog;
    RegisterGroup& group = dialog.group;
    ASSERT_TRUE(dialog.Create());
    Arrive(group);
    Screen s{dialog};
    s.type(Cutoff, L"5");
    s.type(Density, L"6");
    // The write of this register fails while the other one succeeds, so one Apply has two
    // outcomes: the 5 stays hot and the 6 is done.
    server->SetResults(QorGroup::IdOf(kCutoff), S_OK, HR(0x40048000));
    s.click(WinDialog::ApplyButton);
    EXPECT_TRUE(dialog.IsHot(Cutoff));
    EXPECT_FALSE(dialog.IsHot(Density));
    EXPECT_EQ(boxes.Take().size(), 2u) << "the question and the failure";
    float held = 0;
    // The item holds the device's 1 again and not the 5 that was refused, though the box still
    // shows the user's entry.
    EXPECT_EQ(group.FindItem(kCutoff)->GetFloatValue(held), 0u);
    EXPECT_EQ(held, 1);
    dialog.DestroyWindow();
}

TEST_F(Screens, AWriteWithoutAnAnswerIsNotReadBackIntoTheSameSilence) {
    Connect(36, 45, false);
    // In contrast to the test before, the registers were given no values, so there is nothing that
    // a read after the failed write could bring.
    TestDialog dialog;
    RegisterGroup& group = dialog.group;
    ASSERT_TRUE(dialog.Create());
    Arrive(group);
    Screen s{dialog};
    s.type(Cutoff, L"5");
    server->SetResults(QorGroup::IdOf(kCutoff), S_OK, HR(0x40048000));
    // Empties the record, so that reads from the dialog's start don't count.
    server->TakeReads();
    s.click(WinDialog::ApplyButton);
    EXPECT_TRUE(dialog.IsHot(Cutoff));
    EXPECT_TRUE(server->TakeReads().empty());
    EXPECT_EQ(boxes.Take().size(), 2u) << "the question and the failure";
    dialog.DestroyWindow();
}

TEST_F(Screens, NothingIsWrittenWhenOneTextIsNoNumber) {
    Hold(kCutoff, 1);
    Hold(kVolume, 2);
    server->Set(QorGroup::IdOf("str40068_Tag_Str8"), VARIANT(L"FT-101"));
    TestDialog dialog;
    RegisterGroup& group = dialog.group;
    ASSERT_TRUE(dialog.Create());
    Arrive(group);
    Screen s{dialog};
    // The 5 in the other box is valid each time, yet it must wait as well: either all changes go
    // out or none.
    for (const wchar_t* text : {L"1,234", L"12x", L""}) {
        s.type(Cutoff, L"5");
        s.type(Density, text);
        s.click(WinDialog::ApplyButton);
        EXPECT_TRUE(server->TakeWrites().empty()) << ToUtf8(text);
        EXPECT_TRUE(dialog.IsHot(Cutoff) && dialog.IsHot(Density));
        const auto shown = boxes.Take();
        ASSERT_EQ(shown.size(), 2u);
        // The hint about thousands belongs to the comma; for 12x and the empty text the message
        // must not mention it.
        EXPECT_EQ(shown[1].text.find(L"thousands") != CString::npos, text == CString(L"1,234"));
    }
    s.type(Density, L"7");
    s.type(Tag, L"A,B");
    // The cutoff is still hot from the loop, so three changes go out together in one write.
    s.click(WinDialog::ApplyButton);
    EXPECT_EQ(server->TakeWrites().size(), 1u) << "a tag isn't a number";
    dialog.DestroyWindow();
}

TEST_F(Screens, AHiddenControlIsNotWrittenFromALostValue) {
    Hold(kCutoff, 1);
    Hold(kVolume, 2);
    TestDialog dialog;
    RegisterGroup& group = dialog.group;
    ASSERT_TRUE(dialog.Create());
    Arrive(group);
    Screen s{dialog};
    s.type(Cutoff, L"5");
    s.type(Density, L"6");  // as a screen does that works it out from the other bits of a word
    // Hidden, but still hot, so Apply takes it into account.
    dialog.ShowItems({Density}, false);
    for (const bool isLost : {true, false}) {
        Hold(kVolume, 2, isLost ? OPC_QUALITY_COMM_FAILURE : OPC_QUALITY_GOOD);
        Arrive(group);
        s.click(WinDialog::ApplyButton);
        const auto writes = server->TakeWrites();
        const auto isForServer = [](const FakeServer::Written& w) { return IsServerSetting(w.begin()->first); };
        // While the value is lost, nothing but settings of the server may go out, not even the
        // valid cutoff. With a good value the same click writes to the transmitter.
        EXPECT_EQ(std::ranges::all_of(writes, isForServer), isLost);
    }
    boxes.Take();
    dialog.DestroyWindow();
}

TEST_F(Screens, OneCommandCarriesAllItsFields) {
    Connect(52, 10, true);
    TestDialog<CommandGroup> dialog;
    CommandGroup& group = dialog.group;
    // Each field of the answer gets a value, as the two boxes are filled from one reply.
    for (const CString& id : group.read.GetResponseIds()) server->Set(id, VARIANT(1.f));
    ASSERT_TRUE(dialog.Create());
    Arrive(group);
    server->TakeWrites();
    Screen s{dialog};
    s.type(Cutoff, L"5");
    s.type(Density, L"6");
    s.click(WinDialog::ApplyButton);
    const auto writes = server->TakeWrites();
    ASSERT_FALSE(writes.empty());
    // Both numbers stand in the first write. Two writes would each carry a former value for the
    // other field.
    EXPECT_EQ(writes[0].at(group.write["sfpGasStandardVolumeCutoff"].id), VARIANT(5.f));
    EXPECT_EQ(writes[0].at(group.write["sfpGSVGasDensity"].id), VARIANT(6.f));
    EXPECT_FALSE(dialog.IsHot(Cutoff) || dialog.IsHot(Density));
    dialog.DestroyWindow();
}

TEST_F(Screens, ADateGoesInOneWriteAndCoolsOnlyAsAWhole) {
    static constexpr Line kDateLines[] = {Row({101, L"Date"}, Ctl<QorDateTimeCtrl>(Date)),
                                          Buttons(Ctl<CButton>(WinDialog::ApplyButton, L"Apply"))};
    static constexpr DialogTemplate kDateDialog{998, L"Test", kDateLines};
    static constexpr Register kDay = "w40313_ModbusSlaveAddress", kYear = "w40047_HARTSlaveAddressNickname";
    struct DateGroup : QorGroup {
        DateGroup() : QorGroup({L"TEST", true}) {
            // The protocol is asked when the group is built, so each round connects before it
            // creates its dialog.
            if (IsHart()) {
                bind(read["byDateDay"], {Date}, ShowDateDay(), through(write));
                bind(read["byDateMonth"], {Date}, ShowDateMonth(), through(write));
                bind(read["byDateYear"], {Date}, ShowDateYear(), through(write));
            } else {
                bind(kDay, {Date}, ShowDateDay());
                bind(kYear, {Date}, ShowDateYear());
            }
        }
        C013_ReadTagDescriptorDate read{*this};
        C018_WriteTagDescriptorDate write{*this};
    };
    for (const bool hart : {true, false}) {
        Connect(36, 45, hart);
        TestDialog<DateGroup> dialog(kDateDialog);
        DateGroup& group = dialog.group;
        for (auto& item : group.GetItems()) server->Set(item->id, VARIANT(1));
        // Over Modbus the day succeeds and the year fails. The control must then stay hot as a
        // whole, because half a date is no date.
        server->SetResults(QorGroup::IdOf(kYear), S_OK, HR(0x40048003));
        ASSERT_TRUE(dialog.Create());
        Arrive(group);
        Screen{dialog}.date(Date, 2024, 2, 29);
        Screen{dialog}.click(WinDialog::ApplyButton);
        const auto writes = server->TakeWrites();
        ASSERT_EQ(writes.size(), 1u);
        // The command counts years from 1900, so 2024 goes out as 124.
        EXPECT_TRUE(!hart || writes[0].at(group.write["byDateYear"].id).lVal == 124);
        EXPECT_EQ(dialog.Item<QorDateTimeCtrl>(Date)->IsHot(), !hart) << "the register of the year refuses";
        dialog.DestroyWindow();
    }
}

TEST_F(Screens, ADialogIsRefreshedAgainAndAgainAndMayApplyWhenValuesAreShown) {
    Connect(52, 10, true);
    // Adds a command that is read again and again to the two that show and write the cutoff.
    struct AskingGroup : CommandGroup {
        AskingGroup() {
            bind(vars["sfpDataValue0"], {Flow});
            refresh(vars, {0, 0, 0, 0});
            showEachStep();
        }
        C033_ReadTransmitterVars vars{*this};
    };
    struct Applying : TestDialog<AskingGroup> {
        // Applies from within the display of new values, so a write starts while the group is
        // still busy with its refresh.
        void OnValuesShown() override { Apply(false); }
    } dialog;
    AskingGroup& group = dialog.group;
    // Gives the device a new flow and waits until it is shown. Each turn moves the clock on by
    // 5000, which makes the next refresh due without real waiting; after 100 turns it gives up and
    // returns false.
    const auto comes = [&](float flow, const wchar_t* text) {
        server->Set(group.vars["sfpDataValue0"].id, VARIANT(flow));
        for (int i = 0; i < 100 && Screen{dialog}.text(Flow) != text; ++i) {
            AdvanceClock(5000);
            CEvent().LockOrMessage(100, 0, ~0u);
            RunPending();
        }
        return Screen{dialog}.text(Flow) == text;
    };
    for (const CString& id : group.read.GetResponseIds()) server->Set(id, VARIANT(1.f));
    ASSERT_TRUE(dialog.Create());
    // Fills the cutoff once, so that there is a value the user can change.
    ASSERT_EQ(group.read.Read(), 0u);
    EXPECT_TRUE(comes(1, L"1.00000"));
    Screen{dialog}.type(Cutoff, L"5");
    EXPECT_TRUE(comes(2, L"2.00000"));
    // Nobody pressed Apply: the write came with the display of the 2. That the 3 arrives as well
    // shows that the refresh goes on after it.
    EXPECT_FALSE(dialog.IsHot(Cutoff));
    EXPECT_TRUE(comes(3, L"3.00000"));
    dialog.DestroyWindow();
}

TEST_F(Screens, ASecondGroupShowsToo) {
    struct Counter : QorGroup {
        Counter() : QorGroup({L"SECOND", true}) { bind(kVolume, {Density}); }
    } second;
    TestDialog<CommandGroup> dialog;
    ASSERT_TRUE(dialog.Create());
    // Both groups have an item for the Density box, so the dialog's own one is stopped first.
    dialog.group.SetActive(false);
    server->Set(QorGroup::IdOf(kVolume), VARIANT(1234.f));
    // The second group gets the dialog's window, and its values reach the controls there though
    // the dialog doesn't own it.
    ASSERT_EQ(second.Start(dialog.GetSafeHwnd(), true), 0u);
    Arrive(second);
    EXPECT_EQ(Screen{dialog}.text(Density), L"1234.00000");
    dialog.DestroyWindow();
}

TEST_F(Screens, ClosesWhileAWorkerReadsForIt) {
    // Lets the test and the worker wait for each other. It stands outside the inner block, since
    // the group refers to it and may outlive the dialog.
    struct Line {
        CEvent isAsked, answers, isFree;
    } line;
    struct SlowGroup : QorGroup {
        explicit SlowGroup(Line& l) : QorGroup({L"TEST", true}), line(l) {}
        // Tells when the group is really deleted, on whichever thread that happens.
        ~SlowGroup() override { line.isFree.SetEvent(); }
        bool NeedsRefresh() const override { return true; }
        DWORD ReadSpecialData() override {
            line.isAsked.SetEvent();
            // Holds the worker in the middle of its read until the test allows the answer; the
            // limit keeps a failed test from hanging.
            line.answers.Lock(2000);
            return 0;
        }
        Line& line;
    };
    {
        TestDialog<SlowGroup> dialog(kDialog, line);
        ASSERT_TRUE(dialog.Create());
        // The window may be closed only when the worker is surely inside the read, or the test
        // would prove nothing.
        ASSERT_TRUE(line.isAsked.Lock(5000));
        dialog.DestroyWindow();
    }
    // The dialog is gone and the group still lives, as the worker is using it. Had closing waited
    // for the read, the group would be free by now.
    EXPECT_FALSE(line.isFree.Lock(0)) << "the user has waited for the answer";
    line.answers.SetEvent();
    EXPECT_TRUE(line.isFree.Lock(5000)) << "the worker deletes the group";
}
