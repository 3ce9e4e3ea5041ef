// The road of a value through the worker threads, and the ways in which it may end early.
#include "client/device/access/transmitterguard.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/kinds/groupbase.h"
#include "platform/base/time.h"
#include "shared/qorfault/resultcodes.h"
#include "tests/client/devicetest.h"
#include <optional>
#include <thread>

namespace {
struct TestGroup : QorGroup {
    explicit TestGroup(const wchar_t* name = L"TEST", bool active = true) : QorGroup({name, active}) {
        bind(ItemRef{nullptr, L"a"})->controls = {1};
    }
    DWORD ReadSpecialData() override {
        ++reads;
        return IsReadSuspended() ? QOR_S_READ_SUSPENDED : ReadItemById(L"a");
    }
    std::atomic<int> reads = 0;
};
struct Threads : DeviceTest {
    bool TokenComesBack() { return bool(session.requests.LockProcessing(5000)); }
    bool TokenIsAway() { return !session.requests.LockProcessing(20); }
};
}  // namespace

TEST_F(Threads, TheTokenComesBackHoweverTheDataEnds) {
    TestWindow window;
    std::unique_ptr<TestGroup> group(new TestGroup);
    group->Start(window.handle, true);

    session.serverRequests.PostThreadMessage(TM_PROCESS_SERVER_DATA);
    EXPECT_TRUE(TokenComesBack()) << "no record";

    TestWindow::s_isClosing = true;
    server->Publish();
    EXPECT_TRUE(TokenComesBack()) << "the window is closing";
    EXPECT_EQ(window.Next(WM_DATA_ARRIVED, 0).message, 0u);
    TestWindow::s_isClosing = false;

    group->SetActive(false);
    session.requests.Push(std::make_unique<ServerData>(ServerData{false, group->GetNumber(), window.handle, {}}));
    session.serverRequests.PostThreadMessage(TM_PROCESS_SERVER_DATA);
    EXPECT_TRUE(TokenComesBack()) << "the group was deactivated";
    group->SetActive(true);

    const int number = group->GetNumber();
    group.reset();
    session.requests.Push(std::make_unique<ServerData>(ServerData{false, number, window.handle, {}}));
    session.serverRequests.PostThreadMessage(TM_PROCESS_SERVER_DATA);
    EXPECT_TRUE(TokenComesBack()) << "the group has gone";

    TestGroup other;
    other.Start(window.handle, true);
    server->Publish();
    CEvent().LockOrMessage(5000, WM_DATA_ARRIVED, WM_DATA_ARRIVED);
    window.Close();
    EXPECT_TRUE(TokenComesBack()) << "the window went with the message";
}

TEST_F(Threads, AScanThatMeetsABusyTransmitterIsRepeatedAndHoldsNoOtherValueBack) {
    constexpr HRESULT kBusy = 0x40048006;
    TestWindow window;
    TestGroup group;
    group.Start(window.handle, true);
    server->SetResults(L"a", kBusy, S_OK);
    server->Publish();
    EXPECT_EQ(window.Next(WM_DATA_ARRIVED, 100).message, 0u);
    EXPECT_FALSE(group.IsValueHeld(CoFileTimeNow())) << "such as one that a refresh has read";
    server->SetResults(L"a", S_OK, S_OK);
    EXPECT_EQ(window.Next(WM_DATA_ARRIVED).message, WM_DATA_ARRIVED);
    EXPECT_EQ(server->refreshes, 1);
}

TEST_F(Threads, WhoWaitsForTheTokenFindsItInItsOwnQueue) {
    TestWindow closing, other;
    TestGroup group;
    group.Start(other.handle, true);
    server->Publish();
    CEvent().LockOrMessage(5000, WM_DATA_ARRIVED, WM_DATA_ARRIVED);
    {
        const ProcessingToken token = session.requests.LockProcessing();
        ASSERT_TRUE(token);
        EXPECT_EQ(other.Next(WM_DATA_ARRIVED, 0).message, 0u);
    }
    EXPECT_EQ(other.Next(WM_DATA_ARRIVED).message, WM_DATA_ARRIVED) << "the other window's news are late, not lost";
}

TEST_F(Threads, EveryMessageThatLentTheTokenComesAgain) {
    TestWindow first, second;
    session.requests.LockProcessing().Post(first.handle, WM_DATA_ARRIVED, 0, 0);
    session.requests.LockProcessing().Post(second.handle, WM_DATA_ARRIVED, 0, 0);
    session.requests.LockProcessing();
    EXPECT_EQ(first.Next(WM_DATA_ARRIVED).message, WM_DATA_ARRIVED);
    EXPECT_EQ(second.Next(WM_DATA_ARRIVED).message, WM_DATA_ARRIVED);
}

TEST(Token, IsNotTakenTwiceByOneThread) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    ServerRequestQueue queue;
    const ProcessingToken token = queue.LockProcessing();
    EXPECT_DEBUG_DEATH(EXPECT_FALSE(queue.LockProcessing()), "wait for itself");
}

namespace {
/// Its refresh has as many steps as anybody lets it take.
struct EndlessGroup : TestGroup {
    DWORD ReadSpecialData() override {
        begun.SetEvent();
        while (!IsReadSuspended()) CEvent().Lock(10);
        return QOR_S_READ_SUSPENDED;
    }
    CEvent begun;
};
}  // namespace
TEST_F(Threads, ALongRefreshLetsTheStatusAndTheUserThrough) {
    GetProxyServer().SetUpPort({.hart = true});
    TestWindow window;
    EndlessGroup group;
    session.hartHelper.PostThreadMessage(TM_REFRESH_GROUP, WPARAM(group.GetNumber()), LPARAM(window.handle.id));
    ASSERT_TRUE(group.begun.Lock(5000));
    session.hartHelper.PostThreadMessage(TM_READ_STATUS, 0, LPARAM(window.handle.id));  // asked for long ago
    EXPECT_EQ(window.Next(WM_DEVICE_STATUS_READ).message, WM_DEVICE_STATUS_READ);
    EXPECT_TRUE(TokenComesBack());
    EXPECT_EQ(window.Next(WM_REFRESH_INTERRUPTED).wParam, 1u) << "the screen goes on with it";
    session.StopWorkers();
}

TEST_F(Threads, DuringALongReadOverModbusOtherWindowsGetTheirValues) {
    TestWindow reading, other;
    EndlessGroup group;
    TestGroup shown;
    shown.Start(other.handle, true);
    session.hartHelper.PostThreadMessage(TM_REFRESH_GROUP, WPARAM(group.GetNumber()), LPARAM(reading.handle.id));
    ASSERT_TRUE(group.begun.Lock(5000));
    server->Set(L"a", VARIANT(5));
    server->Publish();
    EXPECT_EQ(other.Next(WM_DATA_ARRIVED).message, WM_DATA_ARRIVED);
    EXPECT_EQ(reading.Next(WM_REFRESH_INTERRUPTED, 0).message, 0u) << "it needn't end for that";
    const LineUse end(Need::End);
    session.StopWorkers();
}

TEST_F(Threads, TheStatusWaitsForAPageThatOpensButNotAtTheEnd) {
    TestWindow window;
    std::optional<LineUse> opening(std::in_place, Need::Opening);
    session.hartHelper.RequestStatus(window.handle);
    EXPECT_EQ(window.Next(WM_DEVICE_STATUS_READ, 50).message, 0u);
    opening.reset();
    EXPECT_EQ(window.Next(WM_DEVICE_STATUS_READ).message, WM_DEVICE_STATUS_READ);

    opening.emplace(Need::Opening);
    session.hartHelper.RequestStatus(window.handle);
    const LineUse end(Need::End);
    EXPECT_EQ(window.Next(WM_DEVICE_STATUS_READ).message, WM_DEVICE_STATUS_READ) << "the worker could never be stopped";
}

TEST_F(Threads, AReadThatWasEndedIsNoFailure) {
    TestGroup group;
    group.Start({}, false);
    {
        const LineUse status(Need::Status), opening(Need::Opening);
        EXPECT_EQ(group.ReadItemById(L"a"), QOR_S_READ_SUSPENDED) << "before it began";
        EXPECT_TRUE(status.HasGivenWay());
    }
    server->duringRead = [] { const LineUse opening(Need::Opening); };
    server->callResult = E_ABORT;
    const LineUse status(Need::Status);
    EXPECT_EQ(group.ReadEachItem(), QOR_S_READ_SUSPENDED) << "by somebody who is through already";
    EXPECT_TRUE(status.HasGivenWay());
}

TEST_F(Threads, NothingElseIsReadWithinAStep) {
    const CString type = L"COM1.Universal.C000_ReadUniqueID.byMfgDevTypeCode";
    GetProxyServer().SetUpPort({.hart = true});
    RenewGuard();
    struct Identity : QorGroup {
        explicit Identity(const CString& id) : QorGroup({L"TEST"}) { bind(ItemRef{nullptr, id.c_str()}); }
    } group(type);
    group.Start({}, false);
    ASSERT_EQ(group.ReadItemById(type), 0u);
    CurrentGuard()->Remember(
        [&](const CString& id) { return id == type ? group.FindItem(id)->GetValue() : VARIANT(); });
    CurrentGuard()->NoteLoss();
    server->Set(type, {}, OPC_QUALITY_COMM_FAILURE);

    static int others;
    others = 0;
    const LineUse refresh(Need::Refresh, [] { ++others; });
    EXPECT_NE(group.ReadItemById(type), 0u);
    EXPECT_EQ(others, 0)
        << "it would change the request that this step has sent, and take the locks the wrong way round";
    LineUse::MustGiveWay();
    EXPECT_EQ(others, 1);
    RenewGuard();
}

TEST_F(Threads, HelperReadsAGroupForAScreen) {
    TestWindow window;
    TestGroup group(L"TEST", false);
    group.Start(window.handle, false);
    server->Set(L"a", VARIANT(5));
    const auto request = [&](UINT message) {
        session.hartHelper.PostThreadMessage(message, WPARAM(group.GetNumber()), LPARAM(window.handle.id));
    };
    request(TM_REFRESH_GROUP);
    MSG m = window.Next(WM_DATA_ARRIVED);
    EXPECT_EQ(m.wParam, 1u);
    EXPECT_TRUE(TokenIsAway());
    m = {};
    EXPECT_TRUE(TokenComesBack());
    EXPECT_EQ(group.FindItem(CString(L"a"))->GetValue(), VARIANT(5));
    EXPECT_TRUE(group.FindItem(CString(L"a"))->IsChanged());

    group.SetShown(false);
    request(TM_REFRESH_GROUP);
    m = window.Next(WM_REFRESH_INTERRUPTED);
    EXPECT_EQ(group.reads, 2);
    EXPECT_EQ(window.Next(WM_DATA_ARRIVED, 0).message, 0u) << "suspended: nothing to show";
    m = {};
    EXPECT_TRUE(TokenComesBack());
}

TEST_F(Threads, StoppingFreesWhoeverWaits) {
    const ProcessingToken held = session.requests.LockProcessing();
    std::thread waiting([&] { EXPECT_FALSE(session.requests.LockProcessing()); });
    session.serverRequests.PostThreadMessage(TM_PROCESS_SERVER_DATA);
    session.StopWorkers();
    waiting.join();
}

// For the thread sanitizer.
TEST_F(Threads, GroupsComeAndGoWhileValuesArrive) {
    std::atomic<bool> stop = false;
    std::thread publisher([&] {
        for (int i = 0; !stop; ++i) {
            server->Set(L"a", VARIANT(i));
            server->Publish();
        }
    });
    std::thread reader([&] {
        for (int i = 0; i < 1000; ++i) {
            TestGroup group(L"READ", false);
            EXPECT_EQ(group.Start({}, true), 0u);
            EXPECT_EQ(group.ReadAllItems(), 0u);
        }
    });
    TestWindow window;
    for (int i = 0; i < 1000; ++i) {
        TestGroup shown, hidden(L"HIDDEN"), joined(L"HIDDEN");
        shown.Start(window.handle, true);
        hidden.Start({}, true);
        joined.Start({}, true);
        if (i % 100 == 0) window.Next(WM_DATA_ARRIVED);
        PeekMessage(nullptr, window.handle, WM_DATA_ARRIVED, WM_DATA_ARRIVED, true);
        int value = 0;
        hidden.FindItem(CString(L"a"))->GetLongValue(value);
    }
    reader.join();
    stop = true;
    while (PeekMessage(nullptr, window.handle, WM_DATA_ARRIVED, WM_DATA_ARRIVED, true)) {
    }
    publisher.join();
}
