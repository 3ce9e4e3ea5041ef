/*
 * Runs device groups against a fake server and checks what reaches the window, the items and the
 * server. The usual path is to set values or results on the server, start a group, then publish or
 * call a read or write. Published data comes as WM_DATA_ARRIVED, which a test fetches with Next
 * before it looks at the items. Calls return 0 or a QOR code, and failed reads and writes also
 * leave a flag on the item.
 */
#include "client/device/access/busy.h"
#include "client/device/access/servergroup.h"
#include "client/device/delivery/pause.h"
#include "client/device/displays/displays.h"
#include "platform/base/time.h"
#include "tests/client/devicetest.h"

namespace {
struct TestGroup : QorGroup {
    explicit TestGroup(std::initializer_list<const wchar_t*> items, const wchar_t* name = L"TEST", bool active = true)
        : QorGroup({name, active}) {
        for (const wchar_t* id : items) bind(ItemRef{nullptr, id});
    }
    DWORD Begin(HWND window = {}) { return Start(window, true); }
    VARIANT Value(const wchar_t* id) { return FindItem(CString(id))->GetValue(); }
};
using Groups = DeviceTest;
using Ids = std::vector<CString>;
}  // namespace

TEST_F(Groups, NewValuesReachTheWindowWithTheToken) {
    TestWindow window;
    TestGroup group({L"a", L"b"});
    ASSERT_EQ(group.Begin(window.handle), 0u);
    server->Set(L"a", VARIANT(5));
    server->Publish();
    {
        // The block limits how long this message lives. Until it ends, the second value stays out
        // of the group, so a window still drawing 5 can't see it turn into 6 halfway.
        MSG first = window.Next(WM_DATA_ARRIVED);
        ASSERT_EQ(first.message, WM_DATA_ARRIVED);
        EXPECT_EQ(group.Value(L"a"), VARIANT(5));
        server->Set(L"a", VARIANT(6));
        server->Publish();
        EXPECT_EQ(window.Next(WM_DATA_ARRIVED, 20).message, 0u) << "while the first is shown";
        EXPECT_EQ(group.Value(L"a"), VARIANT(5));
    }
    EXPECT_EQ(window.Next(WM_DATA_ARRIVED).message, WM_DATA_ARRIVED);
    EXPECT_EQ(group.Value(L"a"), VARIANT(6));
}

TEST_F(Groups, AfterANewUnitNumbersAreNotLiveUntilTheyHaveBeenReadAgain) {
    struct WithUnit : QorGroup {
        enum Id { Flow = 1, Unit, Cutoff };
        WithUnit() : QorGroup({L"UNITS", true}) {
            bind(ItemRef{nullptr, L"flow"}, {Flow});
            bind(ItemRef{nullptr, L"unit"}, {Unit}, ShowUnitCode{L"MassFlowUnit"});
            bind(ItemRef{nullptr, kCutoff}, {Cutoff});
        }
        // Default member initialisers run before the constructor's body, so the bind above finds
        // this id filled although it is declared later.
        const CString kCutoff = IdOf("sfp40195_MassFlowCutoffForDigitalOutputs");
    } group;
    TestWindow window;
    server->Set(group.kCutoff, VARIANT(2.f));
    server->Set(L"flow", VARIANT(900.f));
    server->Set(L"unit", VARIANT(75));
    ASSERT_EQ(group.Start(window.handle, true), 0u);
    server->Publish();
    ASSERT_EQ(window.Next(WM_DATA_ARRIVED).message, WM_DATA_ARRIVED);
    const ClientSideItem& flow = *group.FindItemByControl(WithUnit::Flow);
    ASSERT_FALSE(flow.IsAwaited());
    // Flow itself doesn't change on the server, but its 900 was read under code 75 and would be a
    // wrong amount beside code 70. The first message therefore shows it as awaited, and a second
    // one, without another Publish, makes it live again.
    server->Set(L"unit", VARIANT(70));
    server->Publish();
    ASSERT_EQ(window.Next(WM_DATA_ARRIVED).message, WM_DATA_ARRIVED);
    EXPECT_TRUE(flow.IsAwaited() && flow.IsChanged()) << "900 g/s";
    ASSERT_EQ(window.Next(WM_DATA_ARRIVED).message, WM_DATA_ARRIVED);
    EXPECT_FALSE(flow.IsAwaited());

    // A new flow value leaves flow live, while a new cutoff makes it awaited just as a new unit
    // does. The second pass therefore owes a further message, which is fetched after the loop.
    for (const auto& [number, isSetting] : {std::pair(CString(L"flow"), false), {group.kCutoff, true}}) {
        server->Set(number, VARIANT(0.5f));
        server->Publish();
        ASSERT_EQ(window.Next(WM_DATA_ARRIVED).message, WM_DATA_ARRIVED);
        EXPECT_EQ(flow.IsAwaited(), isSetting) << "who has changed a setting may have changed its unit before";
    }
    ASSERT_EQ(window.Next(WM_DATA_ARRIVED).message, WM_DATA_ARRIVED);
    EXPECT_FALSE(flow.IsAwaited());
}

TEST_F(Groups, ARefusedItemTakesNoPart) {
    server->Refuse(L"refused");
    TestGroup group({L"refused", L"a"}, L"TEST", false);
    ASSERT_EQ(group.Begin(), 0u);
    EXPECT_EQ(group.ReadAllItems(), 0u);
    EXPECT_EQ(group.ReadItemById(L"refused"), QOR_E_ITEM_NOT_FOUND);
    EXPECT_EQ(group.WriteItemValue(L"refused", VARIANT(1)), QOR_E_ITEM_NOT_FOUND);
    EXPECT_TRUE(group.FindItem(CString(L"refused"))->IsWriteFailed());
    EXPECT_TRUE(server->TakeWrites().empty());

    TestGroup nothing({L"refused"}, L"OTHER");
    EXPECT_EQ(nothing.Begin(), QOR_E_OPC_CALL_FAILED);
    EXPECT_EQ(nothing.Begin(), QOR_E_OPC_CALL_FAILED) << "a second start doesn't mend the first";
}

TEST_F(Groups, GroupsOfOneNameShareAServerGroupWhicheverGoesFirst) {
    TestWindow window;
    std::unique_ptr<TestGroup> founder(new TestGroup({L"a", L"b"}));
    TestGroup joiner({L"b", L"c"});
    ASSERT_EQ(founder->Begin(), 0u);
    ASSERT_EQ(joiner.Begin(window.handle), 0u);
    EXPECT_EQ(server->GetGroups(), (Ids{L"TEST"}));
    EXPECT_EQ(server->GetActiveItems(L"TEST"), (Ids{L"a", L"b", L"c"}));
    window.Next(WM_DATA_ARRIVED);
    // The founder made the server group, yet its end must leave both that group and the shared b
    // to the joiner.
    founder.reset();
    server->Set(L"b", VARIANT(7));
    server->Set(L"c", VARIANT(8));
    server->Publish();
    window.Next(WM_DATA_ARRIVED);
    EXPECT_EQ(joiner.Value(L"b"), VARIANT(7));
    EXPECT_EQ(joiner.Value(L"c"), VARIANT(8));
}
TEST_F(Groups, TheLastOneTakesTheServerGroupAlong) {
    {
        TestGroup one({L"a"}), two({L"a"});
        one.Begin();
        two.Begin();
    }
    EXPECT_TRUE(server->GetGroups().empty());
}

TEST_F(Groups, AGroupGoesWithoutWaitingForAnothersCall) {
    std::unique_ptr<TestGroup> group(new TestGroup({L"a"}));
    ASSERT_EQ(group->Begin(), 0u);
    CEvent isCalling, isAnswered;
    std::thread other([&] {
        // Holding this lock stands for a call in progress on another thread. The event is set
        // after the lock is taken, so the reset below surely meets a held lock.
        const QorGroupLock call;
        isCalling.SetEvent();
        // The limit keeps a failure from hanging: if the reset waited for the lock, it would get
        // it after two seconds, and the server group would then be gone when it is checked.
        isAnswered.Lock(2000);
    });
    isCalling.Lock();
    group.reset();
    EXPECT_EQ(server->GetGroups(), (Ids{L"TEST"})) << "the call has ended first";
    isAnswered.SetEvent();
    other.join();
    EXPECT_TRUE(server->GetGroups().empty());
}

TEST_F(Groups, AGroupOfTheLastConnectionLeavesTheNextOneAlone) {
    std::unique_ptr<TestGroup> late(new TestGroup({L"a"}, L"LATE"));
    ASSERT_EQ(late->Begin(), 0u);
    CComPtr<FakeServer> next;
    CreateObject(&next);
    GetProxyServer().SetServer(next);
    TestGroup group({L"a"});
    ASSERT_EQ(group.Begin(), 0u);
    // Both servers gave out the same group number, so the removal has to go to the server that
    // late was started on. Sent to the present one, it would hit TEST there.
    late.reset();
    EXPECT_EQ(next->GetGroups(), (Ids{L"TEST"})) << "both servers count from 1";
    EXPECT_TRUE(server->GetGroups().empty());
}

TEST_F(Groups, AReadBringsAllValuesOrNone) {
    TestGroup group({L"a", L"b"}, L"TEST", false);
    server->Set(L"a", VARIANT(1));
    server->Set(L"b", VARIANT(3.0));
    ASSERT_EQ(group.Begin(), 0u);
    EXPECT_EQ(group.Value(L"a"), VARIANT(1)) << "an inactive group is read at the start";
    EXPECT_EQ(group.Value(L"b"), VARIANT(3u)) << "a 32-bit number comes as a double";

    // The read gets a good 2 for a and a bad b. Taking over just a would mix two moments, so a
    // stays at 1, and b alone is flagged.
    server->Set(L"a", VARIANT(2));
    server->Set(L"b", VARIANT(4.0), OPC_QUALITY_COMM_FAILURE);
    EXPECT_EQ(group.ReadAllItems(), QOR_E_SYNC_READ_FAILED);
    EXPECT_EQ(group.Value(L"a"), VARIANT(1));
    EXPECT_TRUE(group.FindItem(CString(L"b"))->IsReadFailed());
    EXPECT_FALSE(group.FindItem(CString(L"a"))->IsReadFailed());

    server->callResult = RPC_E_DISCONNECTED;
    EXPECT_EQ(group.ReadAllItems(), QOR_E_OPC_CALL_FAILED) << "old values must not pass as fresh";
    EXPECT_EQ(group.WriteItemValue(L"a", VARIANT(1)), QOR_E_OPC_CALL_FAILED);
    EXPECT_TRUE(group.FindItem(CString(L"a"))->IsWriteFailed());
}

TEST_F(Groups, TheTransmittersAnswerDecidesOverAWrite) {
    // For HART the transmitter's code sits in bits 8 to 15, and 0x40000000 marks a communication
    // error: answer(16) gives 0x00049000, answer(2, true) gives 0x40048200. The top bit is clear
    // in both, so a plain FAILED test would take them for success.
    const auto answer = [](DWORD code, bool communication = false) {
        return HRESULT(0x00048000 | code << 8 | (communication ? 0x40000000 : 0));
    };
    const struct {
        bool hart;
        HRESULT result;
        DWORD expected;
    } cases[] = {
        {true, answer(0), 0},
        {true, answer(8), 0},  // taken, with a remark
        {true, answer(16), QOR_S_VALUE_REJECTED},
        {true, answer(0, true), QOR_S_NO_RESPONSE},
        {true, answer(2, true), QOR_S_COMM_ERROR},
        {false, 0x40048000, QOR_S_NO_RESPONSE},
        {false, 0x40048002, QOR_S_VALUE_REJECTED},
        {false, S_OK, 0},
        {false, E_INVALIDARG, QOR_E_OPC_CALL_FAILED},
        {true, OPC_E_BADRIGHTS, QOR_E_OPC_CALL_FAILED},
    };
    for (const auto& c : cases) {
        Connect(36, 45, c.hart);
        TestGroup group({L"a"});
        group.Begin();
        // The second argument is the result for reads, those after it are for successive writes.
        server->SetResults(L"a", S_OK, c.result);
        EXPECT_EQ(group.WriteItemValue(L"a", VARIANT(1)), c.expected) << std::hex << c.result;
        EXPECT_EQ(group.FindItem(CString(L"a"))->IsWriteFailed(), c.expected != 0);
    }
}

TEST_F(Groups, WhatMayHaveActedIsNotSentAgainButWhatMetABusyTransmitterIs) {
    constexpr HRESULT kAcknowledged = HR(0x40048005), kBusy = HR(0x40048006);
    Connect(36, 45, false);
    const CString zero = QorGroup::IdOf("b00005_PerformAutoFlowZero");
    TestGroup group({L"a", zero.c_str()});
    group.Begin();
    SetPauseScale(0);
    // The first answer leaves open whether the value was taken, and the busy one on the repeat
    // doesn't settle it, so the result stays at no response.
    server->SetResults(L"a", S_OK, kAcknowledged, kBusy);
    EXPECT_EQ(group.WriteItemValue(L"a", VARIANT(1)), QOR_S_NO_RESPONSE) << "busy with that, it hasn't refused it";
    server->SetResults(L"a", S_OK, kBusy, S_OK);
    EXPECT_EQ(group.WriteItemValue(L"a", VARIANT(1)), 0u);
    server->SetResults(zero, S_OK, kBusy, S_OK);
    EXPECT_EQ(group.WriteItemValue(zero, VARIANT(true)), 0u);
    // True starts the action, and a repeat might start it twice, so the unclear answer is final.
    // False starts nothing and is sent again, which reaches the S_OK.
    for (const bool starts : {true, false}) {
        server->SetResults(zero, S_OK, kAcknowledged, S_OK);
        EXPECT_EQ(group.WriteItemValue(zero, VARIANT(starts)), starts ? QOR_S_NO_RESPONSE : 0u);
    }
    SetPauseScale(1);
}

TEST_F(Groups, ASeriesHearsOfEachBusyAnswerAlsoWhenItNoLongerWaits) {
    Connect(36, 45, false);
    TestGroup group({L"a"});
    group.Begin();
    SetPauseScale(0.1);
    server->SetResults(L"a", HR(0x40048006), S_OK);
    // Taking the note clears it, so one left by an earlier call can't satisfy the checks below.
    TakeBusyNote();
    for (const char* read : {"waits in vain", "doesn't wait again"}) {
        EXPECT_EQ(group.ReadAllItems(), QOR_E_ALREADY_BUSY) << read;
        EXPECT_TRUE(TakeBusyNote()) << read;
    }
    SetPauseScale(1);
}

TEST_F(Groups, ARefusalHidesNoWriteThatMayHaveArrived) {
    Connect(36, 45, false);
    TestGroup group({L"a", L"b"});
    group.Begin();
    // The write to a may have arrived, the one to b was refused. The joint result has to name the
    // open one, although the refusal comes later in the order.
    server->SetResults(L"a", S_OK, 0x40048000);
    server->SetResults(L"b", S_OK, 0x40048002);
    for (const int pauseMs : {0, 1}) {
        for (auto& item : group.GetItems()) {
            item->SetRequestedValue(VARIANT(1));
            item->FlagPending();
        }
        EXPECT_EQ(group.WritePendingItems(true, pauseMs), QOR_S_NO_RESPONSE);
    }
}

TEST_F(Groups, PendingItemsGoTogetherOrOneByOne) {
    TestGroup group({L"a", L"b", L"c"});
    group.Begin();
    const auto flag = [&] {
        for (const wchar_t* id : {L"a", L"c"}) {
            group.FindItem(CString(id))->SetRequestedValue(VARIANT(1));
            group.FindItem(CString(id))->FlagPending();
        }
    };
    flag();
    EXPECT_EQ(group.WritePendingItems(true), 0u);
    EXPECT_EQ(server->TakeWrites(), (std::vector<FakeServer::Written>{{{L"a", VARIANT(1)}, {L"c", VARIANT(1)}}}));
    flag();
    EXPECT_EQ(group.WritePendingItems(true, 1), 0u);
    EXPECT_EQ(server->TakeWrites().size(), 2u);
    EXPECT_EQ(group.WritePendingItems(true), 0u);
    EXPECT_TRUE(server->TakeWrites().empty());
    flag();
    server->callResult = RPC_E_DISCONNECTED;
    // The series ends at a, but c must be flagged as well or it would look written.
    EXPECT_EQ(group.WritePendingItems(true, 1), QOR_E_OPC_CALL_FAILED);
    EXPECT_TRUE(group.FindItem(CString(L"c"))->IsWriteFailed()) << "never reached";
}

TEST_F(Groups, AfterAWriteOlderValuesAreHeldBackButNotLost) {
    TestWindow window;
    TestGroup group({L"a"});
    group.Begin(window.handle);
    // FILETIME counts in steps of 100 ns, so 300 * 10000 holds the display for 300 ms, well beyond
    // the short wait below.
    group.SetDisplayHold(FILETIME::From(CoFileTimeNow().Value() + 300 * 10000));
    server->Set(L"a", VARIANT(5));
    server->Publish();
    EXPECT_EQ(window.Next(WM_DATA_ARRIVED, 20).message, 0u);
    EXPECT_EQ(window.Next(WM_DATA_ARRIVED).message, WM_DATA_ARRIVED);
    EXPECT_EQ(group.Value(L"a"), VARIANT(5));
    // The value was published just once, during the hold, so the group asks the server for one
    // refresh to get it.
    EXPECT_EQ(server->refreshes, 1);
}

TEST_F(Groups, ActivityGoesBackToWhatItWas) {
    TestGroup group({L"a"});
    group.Begin();
    group.SetActive(false);
    // Each call saves the state it replaces, so two restores are needed: the first goes back to
    // inactive, the second to active.
    group.SetActive(false);
    EXPECT_TRUE(server->GetActiveItems(L"TEST").empty());
    EXPECT_EQ(group.Refresh(), 0u) << "the server refuses it for an inactive group";
    group.RestoreActiveState();
    EXPECT_FALSE(group.IsMeantToBeActive());
    group.RestoreActiveState();
    EXPECT_EQ(server->GetActiveItems(L"TEST"), (Ids{L"a"}));
}

TEST_F(Groups, UpdateRateFollowsTheLine) {
    EXPECT_EQ(TestGroup({}).GetUpdateRate(), 1000);
    Connect(36, 45, true);
    // The slower the line, the longer the interval; at 38400 baud it is back at the 1000 found
    // before this connection.
    for (const auto& [baud, rate] : std::map<int, int>{{1200, 5000}, {9600, 3000}, {19200, 2000}, {38400, 1000}}) {
        session.baudRate = baud;
        EXPECT_EQ(TestGroup({}).GetUpdateRate(), rate);
    }
}
