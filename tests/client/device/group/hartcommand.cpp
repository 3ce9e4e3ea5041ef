/*
 * Checks groups whose items are fields of HART commands, where a read first has to write its
 * request and a change goes out as a whole command. An edit runs through WriteItemByMethod: the
 * neighbouring fields are read again, then sent with the edited one in a single write. The fake
 * server records the requests of reads among the writes, so where a read goes first, at(0) is its
 * request and at(1) the real write.
 */
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "tests/client/devicetest.h"
#include <set>

namespace {
const CString kVars = L"COM1.Common.C033_ReadTransmitterVars.";
const CString kCutoff = L"COM1.Specific_KavikC.C196_WriteSpecifiedLowFlowCutoff.";

// An edit bound with through goes out with the rest of its command, one bound with indexed goes
// with variable code 5, and refresh names the request values a read needs. Status takes no
// request, so it is merely bound.
struct CommandGroup : QorGroup {
    CommandGroup() : QorGroup({L"COMMANDS", true}) {
        bind(cutoff["sfpLowFlowCutoff"], {Cutoff}, through(writeCutoff));
        bind(vars["byUnitsCode0"], {Unit}, indexed(writeUnits, 5));
        refresh(cutoff, {1});
        refresh(vars, {0, 2, 4, 4});
        bind(status["byStatus00"]);
    }
    enum Id { Cutoff = 1, Unit };
    C195_ReadSpecifiedLowFlowCutoff cutoff{*this};
    C196_WriteSpecifiedLowFlowCutoff writeCutoff{*this};
    C033_ReadTransmitterVars vars{*this};
    C053_WriteTransmitterVarUnits writeUnits{*this};
    C048_ReadAddlTransmitterStatus status{*this};
    using QorGroup::execute;
};
struct Commands : DeviceTest {
    void SetUp() override {
        DeviceTest::SetUp();
        Connect(36, 45, true);
    }
    using Written = FakeServer::Written;
};
}  // namespace

TEST_F(Commands, OnlyWhatMayBePolledIsPolled) {
    CommandGroup group;
    ASSERT_EQ(group.Start({}, true), 0u);
    EXPECT_TRUE(server->TakeWrites().empty());
    EXPECT_EQ(server->GetActiveItems(L"COMMANDS"),
              std::vector<CString>{L"COM1.Common.C048_ReadAddlTransmitterStatus.byStatus00"})
        << "others would be sent at each update, with whatever another group asked for";
    server->TakeReads();
    ASSERT_EQ(group.ReadAllItems(), 0u);
    const auto reads = server->TakeReads();
    for (const CString& id : reads.at(0))
        EXPECT_EQ(id.find(L"Write"), id.npos) << ToUtf8(id) << ": reading it sends the command";
}

TEST_F(Commands, AnEditedFieldIsWrittenWithItsNeighboursAsTheyAreNow) {
    CommandGroup group;
    group.Start({}, true);
    const CString unit = group.cutoff["byLowFlowCutoffUnitsCode"].id;
    ClientSideItem* edited = group.FindItemByControl(CommandGroup::Cutoff);
    server->Set(unit, VARIANT(70));
    ASSERT_EQ(group.ReadSpecialData(), 0u);
    server->TakeWrites();
    server->Set(unit, VARIANT(0), OPC_QUALITY_UNCERTAIN);
    EXPECT_EQ(group.WriteItemByMethod(edited, VARIANT(0.25f)), QOR_E_SYNC_READ_FAILED);
    EXPECT_EQ(server->TakeWrites().size(), 1u) << "busy: only the read's request";
    EXPECT_EQ(edited->GetValue(), VARIANT(0)) << "the edit must not go with a later write";

    server->Set(unit, VARIANT(73));
    ASSERT_EQ(group.WriteItemByMethod(edited, VARIANT(0.25f)), 0u);
    // The read's request is at 0, the write at 1. It has to carry 73, the unit on the server now,
    // not the 70 read earlier.
    const auto written = server->TakeWrites().at(1);
    EXPECT_EQ(written.size(), group.writeCutoff.GetRequestIds().size());
    EXPECT_EQ(written.at(kCutoff + L"sfpLowFlowCutoff"), VARIANT(0.25f));
    EXPECT_EQ(written.at(kCutoff + L"byLowFlowCutoffUnitsCode"), VARIANT(73));
}

TEST_F(Commands, ANumberIsNotSentInAnotherUnitThanTheOneBesideIt) {
    struct WithUnit : CommandGroup {
        enum Id { Label = 3 };
        // Showing the unit is what differs from the test above: the number was typed beside code
        // 70, and sending it with 73 would change the amount.
        WithUnit() { bind(cutoff["byLowFlowCutoffUnitsCode"], {Label}, ShowUnitCode{L"MassFlowUnit"}); }
    } group;
    group.Start({}, true);
    const CString unit = group.cutoff["byLowFlowCutoffUnitsCode"].id;
    server->Set(unit, VARIANT(70));
    ASSERT_EQ(group.ReadSpecialData(), 0u);
    server->Set(unit, VARIANT(73));
    server->TakeWrites();
    ClientSideItem* edited = group.FindItemByControl(CommandGroup::Cutoff);
    EXPECT_EQ(group.WriteItemByMethod(edited, VARIANT(0.25f)), QOR_E_UNIT_CHANGED);
    EXPECT_EQ(server->TakeWrites().size(), 1u) << "only the read's request";
    // The refused attempt has already read code 73, so the same number now counts as meant in that
    // unit.
    EXPECT_EQ(group.WriteItemByMethod(edited, VARIANT(0.25f)), 0u) << "typed anew";
}

TEST_F(Commands, AFieldThatWasNeverReadIsNotMadeUp) {
    struct Unread : QorGroup {
        Unread() : QorGroup({L"UNREAD", false}) {
            // The day has to go out with the command's other fields, but no read command fills
            // those here, so the write is refused instead of sent with blanks.
            whole(write);
            bind(write["byDateDay"], {Day}, through(write));
        }
        enum Id { Day = 1 };
        C018_WriteTagDescriptorDate write{*this};
    } group;
    ASSERT_EQ(group.Start({}, false), 0u);
    EXPECT_EQ(group.WriteItemByMethod(group.FindItemByControl(Unread::Day), VARIANT(7)), QOR_E_ITEM_HAS_NO_DATA);
    EXPECT_TRUE(server->TakeWrites().empty()) << "the tag would go with it";
}

TEST_F(Commands, EveryReadSendsItsOwnRequestWithThePresentIndex) {
    struct Indexed : QorGroup {
        Indexed() : QorGroup({L"INDEXED", true}) {
            // The atomic itself is handed over, not its value of the moment: setting index to 2
            // later changes the next request without another refresh call.
            refresh(cutoff, {index});
            whole(write);
        }
        std::atomic<int> index = 1;
        C195_ReadSpecifiedLowFlowCutoff cutoff{*this};
        C196_WriteSpecifiedLowFlowCutoff write{*this};
    } group;
    const auto asked = [&](BYTE index) {
        return std::vector<Written>{{{group.cutoff["byCutoffTypeCode"].id, VARIANT(index)}}};
    };
    ASSERT_EQ(group.Start({}, true), 0u);
    group.write.SetRequestValues(std::vector{VARIANT(BYTE(7))});  // half a write, which no read may take along
    ASSERT_EQ(group.ReadAllItems(), 0u);
    EXPECT_EQ(server->TakeWrites(), asked(1));
    group.index = 2;
    // Reading the response alone also sends the request first, so it can't return the answer to an
    // older index.
    ASSERT_EQ(group.cutoff.ReadResponse(), 0u);
    EXPECT_EQ(server->TakeWrites(), asked(2));

    ClientSideItem* cutoff = group.FindItem(group.cutoff["sfpLowFlowCutoff"]);
    // A field that needs a request can't be polled or read by itself, since it would answer for
    // whichever index was asked last.
    EXPECT_EQ(group.SetItemsActive({&cutoff, 1}, true), QOR_E_NOT_SUPPORTED);
    EXPECT_EQ(group.RequestItemRead(cutoff), QOR_E_NOT_SUPPORTED);
    // The request field is a byte, and 259 cut to a byte would be 3, another index. The read has
    // to fail before it sends anything.
    group.index = 259;
    EXPECT_EQ(group.ReadSpecialData(), QOR_E_NUMBER_DOES_NOT_FIT);
    EXPECT_TRUE(server->TakeWrites().empty());
}

TEST_F(Commands, ACodeGoesWithTheIndexOfItsVariable) {
    CommandGroup group;
    group.Start({}, true);
    EXPECT_EQ(group.ReadSpecialData(), 0u);
    // The cutoff's refresh was registered first, so its request is at 0 and the one for the
    // variables at 1.
    const auto request = server->TakeWrites().at(1);
    EXPECT_EQ(request, (Written{{kVars + L"p_byVarCode0", VARIANT(BYTE(0))},
                                {kVars + L"p_byVarCode1", VARIANT(BYTE(2))},
                                {kVars + L"p_byVarCode2", VARIANT(BYTE(4))},
                                {kVars + L"p_byVarCode3", VARIANT(BYTE(4))}}));
    EXPECT_EQ(group.WriteItemByMethod(group.FindItemByControl(CommandGroup::Unit), VARIANT(24)), 0u);
    const Written units{{L"COM1.Common.C053_WriteTransmitterVarUnits.byVarCode", VARIANT(BYTE(5))},
                        {L"COM1.Common.C053_WriteTransmitterVarUnits.byUnitsCode", VARIANT(BYTE(24))}};
    EXPECT_EQ(server->TakeWrites(), (std::vector{units, request}))
        << "the variables are read back as they were asked for";
}

TEST_F(Commands, AFaultActionGoesWithItsLevelOrNotAtAll) {
    enum { Upscale, Downscale, Milliamps = 0, Frequency };
    // Here present is the level on the server and level the one expected in the write: 5 becomes
    // 22 upscale and 2 downscale on type 36, while on type 52 a 500 is kept and 20000 is lowered
    // to 15000. A level of -1 marks the case that must be refused.
    const struct {
        int type, output, action;
        float present, level;
    } cases[] = {{36, Milliamps, Upscale, 5, 22},        {36, Milliamps, Downscale, 5, 2},
                 {38, Milliamps, Downscale, 5, 3.2f},    {52, Frequency, Upscale, 500, 500},
                 {52, Frequency, Upscale, 20000, 15000}, {21, Milliamps, Upscale, 0, -1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.type);
        Connect(c.type, 45, true);
        struct Page : QorGroup {
            enum Id { Action = 1 };
            Page() : QorGroup({L"FAULT", false}) {
                bind(read["byFaultSelectionCode"], {Action}, withFaultLevel(write));
            }
            C181_ReadFaultOutputParameters read{*this};
            C180_WriteFaultOutputParameters write{*this};
        } page;
        server->Set(page.read["byOutputTypeCode"].id, VARIANT(c.output));
        server->Set(page.read["sfpAnalogFaultLevel"].id, VARIANT(c.present));
        ASSERT_EQ(page.Start({}, false), 0u);
        ASSERT_EQ(page.read.Ask({c.output}), 0u);
        server->TakeWrites();
        const DWORD result = page.WriteItemByMethod(page.FindItemByControl(Page::Action), VARIANT(c.action));
        if (c.level < 0) {
            EXPECT_EQ(result, QOR_E_ITEM_NOT_FOUND) << "it has no such field";
            // The refused action must not stay pending, or this call would send it without a
            // level.
            EXPECT_EQ(page.WritePendingItems(true), 0u);
            EXPECT_TRUE(server->TakeWrites().empty());
            continue;
        }
        EXPECT_EQ(result, 0u);
        const auto written = server->TakeWrites().at(1);  // after the read's request
        EXPECT_EQ(written.at(page.write["byFaultSelectionCode"].id), VARIANT(c.action));
        EXPECT_EQ(written.at(page.write["sfpAnalogFaultLevel"].id), VARIANT(c.level));
    }
}

TEST_F(Commands, HalfARequestIsNeverSent) {
    {
        CommandGroup group;
        group.Start({}, true);
        server->Set(group.cutoff["sfpLowFlowCutoff"].id, VARIANT(0.f), OPC_QUALITY_UNCERTAIN);
        // A value may be a constant or an item, which is read first. Here that read fails, so the
        // command isn't sent, and the Execute that follows finds no values left from the attempt.
        EXPECT_EQ(group.execute(group.writeCutoff, {1, group.cutoff["sfpLowFlowCutoff"]}), QOR_E_SYNC_READ_FAILED);
        EXPECT_EQ(group.writeCutoff.Execute(), QOR_E_ITEM_HAS_NO_DATA) << "nothing to send isn't sent";
        EXPECT_EQ(server->TakeWrites().size(), 1u) << "the request of the read that was tried";
        EXPECT_EQ(group.execute(group.writeCutoff, {1, 73, 0.25f}), 0u);
        EXPECT_EQ(server->TakeWrites().at(0).at(kCutoff + L"sfpLowFlowCutoff"), VARIANT(0.25f));
    }
    server->Refuse(kCutoff + L"byCutoffTypeCode");
    CommandGroup group;
    group.Start({}, true);
    server->TakeWrites();
    const VARIANT values[] = {VARIANT(BYTE(1)), VARIANT(0.25f)};
    // The values are accepted although a field was refused; Execute then stops the whole command,
    // and nothing stays pending for WritePendingItems.
    EXPECT_EQ(group.writeCutoff.SetRequestValues(values), 0u);
    EXPECT_EQ(group.writeCutoff.Execute(), QOR_E_ITEM_NOT_FOUND);
    EXPECT_EQ(group.WritePendingItems(true), 0u);
    EXPECT_TRUE(server->TakeWrites().empty());
}

TEST_F(Commands, TertiaryVariableFollowsThePrimaryOnSomeModels) {
    // The codes below are 2, 1, 5, 3. Type 36 sends the third as given, 5, while on type 39 it is
    // replaced by the first, 2.
    for (const auto& [type, third] : std::map<int, int>{{36, 5}, {39, 2}}) {
        Connect(type, 45, true);
        struct Group : QorGroup {
            Group() : QorGroup({L"VARS", false}) { whole(write); }
            C051_WriteDynVarAssignments write{*this};
        } group;
        group.Start({}, false);
        server->TakeWrites();
        group.write.SetRequestValues(std::vector<VARIANT>{BYTE(2), BYTE(1), BYTE(5), BYTE(3)});
        group.write.Execute();
        EXPECT_EQ(server->TakeWrites().at(0).at(L"COM1.Common.C051_WriteDynVarAssignments.byTVCode"),
                  VARIANT(BYTE(third)));
    }
}

TEST_F(Commands, CommandsAreMadeByNameUnlessTheyOnlyAct) {
    std::unique_ptr<HartCommand> command;
    std::set<std::string_view> refused;
    for (const HartRow& row : kHartRows)
        if (CreateHartCommand(CString(row.name.begin(), row.name.end()), command)) refused.insert(row.name);
    // The set is compared as a whole, so a new row that can't be made by name fails the test until
    // it is listed here.
    EXPECT_EQ(refused, (std::set<std::string_view>{"C006_WritePollingAddress_Hart6", "C166_ReadMeterVerificationData",
                                                   "C242_ResetInventory", "C245_WriteMeterVerificationData",
                                                   "C246_ReadMeterVerificationData"}));
    // Names are matched with their case. The pointer may still hold a command from the loop, so a
    // failure has to empty it.
    EXPECT_EQ(CreateHartCommand(L"c033_readtransmittervars", command), QOR_E_NOT_SUPPORTED);
    EXPECT_FALSE(command);
}
