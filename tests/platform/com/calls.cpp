// Calls between two ends of one connection. The server lies in this process: the road is the same.
#include "platform/base/queue.h"
#include "tests/platform/com/fakeserver.h"
#include <gtest/gtest.h>

struct Calls : testing::Test {
    // Classes are registered once for the whole suite, while each test asks for its server anew in
    // SetUp.
    static void SetUpTestSuite() { CoRegisterClasses({ClassOf<FakeServer>(CLSID_Here)}); }
    static void TearDownTestSuite() { CoUninitialize(); }
    CComPtr<IOPCServer> server;
    void SetUp() override { ASSERT_EQ(CoCreateInstance(CLSID_Here, &server), S_OK); }
};

TEST_F(Calls, ResultsArriveAsSent) {
    ClientGroup group(server, {L"refused", L"unknown", L"text", L"array"});
    // One refused item does not fail the call: errors keep the order of the ids, and the other
    // items are still added.
    EXPECT_EQ(group.errors, (std::vector{S_OK, OPC_E_UNKNOWNITEMID, S_OK, S_OK}));
    ASSERT_EQ(group.io->Read(OPC_DS_DEVICE, group.handles, group.values, group.errors), S_OK);
    EXPECT_EQ(group.errors[0], 0x40001000);  // a transmitter's answer, to the bit
    EXPECT_EQ(group.values[0].vDataValue, VARIANT(1.0f));
    EXPECT_EQ(group.values[2].vDataValue, VARIANT(L"Grüße €"));
    VARIANT array = VARIANT::Array(VT_BSTR, {L"a", L"", L"c"});
    // The lower bound has to travel with the array, so it is set to something other than the usual
    // 0.
    array.lowerBound = 1;
    EXPECT_EQ(group.values[3].vDataValue, array);
    EXPECT_EQ(group.values[2].ftTimeStamp, (FILETIME{1, 2}));
}

TEST_F(Calls, OneObjectIsOnePointer) {
    ClientGroup one(server, {}), two(server, {});
    EXPECT_EQ(one.items.get(), two.items.get());
    EXPECT_EQ(one.point.get(), two.point.get());
    // Release returns the references left on the client's side. Both groups share one pointer, so
    // the count goes from 1 to 0.
    EXPECT_EQ(two.point.Release(), 1u);
    EXPECT_EQ(one.point.Release(), 0u);  // the client's last one, whatever the server still holds
    CComPtr<IOPCCommon> missing;
    EXPECT_EQ(server->QueryInterface(&missing), E_NOINTERFACE);
}

TEST_F(Calls, AWrongInterfaceForAResultFails) {
    // The type of this pointer decides which interface is asked for, and a group does not offer
    // IOPCServer.
    CComPtr<IOPCServer> group;
    EXPECT_EQ(server->AddGroup(L"", 1, 0, 0, nullptr, nullptr, 0, nullptr, nullptr, &group), E_NOINTERFACE);
    EXPECT_FALSE(group);
}

TEST_F(Calls, CallbackComesDuringACallAndMayCallItself) {
    ClientGroup group(server, {L"callback"});
    CComPtr<Sink> sink;
    CreateObject(&sink);
    // Starts as a failure, so a callback that never ran cannot pass for a good one.
    HRESULT inner = E_FAIL;
    // Runs inside OnDataChange, before the outer Read has returned. The server must take this
    // second call meanwhile, or both would wait for each other.
    sink->during = [&] {
        OPCSERVERSTATUS status;
        inner = server->GetStatus(status);
    };
    DWORD cookie = 0;
    ASSERT_EQ(group.point->Advise(sink, cookie), S_OK);
    EXPECT_EQ(group.Read(0), S_OK);
    EXPECT_EQ(sink->last, 77u);
    EXPECT_EQ(inner, S_OK);
    EXPECT_EQ(group.point->Unadvise(cookie), S_OK);
    // The cookie was used up by the first call.
    EXPECT_EQ(group.point->Unadvise(cookie), CONNECT_E_NOCONNECTION);
}

TEST_F(Calls, WaitServesMessagesSentToTheThread) {
    ClientGroup group(server, {L"callback"});
    CComPtr<Sink> sink;
    CreateObject(&sink);
    const HWND window = RegisterWindow();
    bool served = false;
    // The window belongs to the test's thread, which is inside Read at that moment. CallOn gets
    // its turn only if that wait serves messages.
    sink->during = [&] { CallOn(window, [&] { served = true; }); };  // as a screen's thread is asked during a read
    DWORD cookie = 0;
    group.point->Advise(sink, cookie);
    EXPECT_EQ(group.Read(0), S_OK);
    EXPECT_TRUE(served);
    group.point->Unadvise(cookie);
    UnregisterWindow(window);
}

TEST_F(Calls, SlowCallHoldsNobodyUp) {
    ClientGroup group(server, {L"slow"});
    std::atomic<bool> done = false;
    std::thread slow([&] {
        group.Read(0);
        done = true;
    });
    OPCSERVERSTATUS status;
    for (int i = 0; i < 10; ++i) EXPECT_EQ(server->GetStatus(status), S_OK);
    // The read is still under way after ten other calls, so they did not queue behind it. This
    // needs the slow item to take longer than all of them.
    EXPECT_FALSE(done);
    // The thread uses the group and the flag by reference, so it must end before they do.
    slow.join();
}

TEST_F(Calls, AThrowingMethodIsAFailedCall) {
    ClientGroup group(server, {L"a"});
    // The server gave out no such handle, and its method throws. The exception reaches the client
    // as an error code, and the connection still works for the next read.
    const OPCHANDLE bad[] = {99};
    EXPECT_EQ(group.io->Read(OPC_DS_CACHE, bad, group.values, group.errors), RPC_E_FAULT);
    EXPECT_TRUE(group.values.empty());
    EXPECT_EQ(group.Read(0), S_OK);
}

TEST_F(Calls, ArraysOfUnequalLengthNeverReachTheServer) {
    ClientGroup group(server, {L"a", L"b"});
    // Two handles but one value: the call is refused before the server could read past the shorter
    // array.
    const VARIANT one[] = {VARIANT(5)};
    EXPECT_EQ(group.io->Write(group.handles, one, group.errors), RPC_E_INVALID_DATA);
}

TEST_F(Calls, ClassFactoryRefusesAggregation) {
    CComPtr<IClassFactory> factory;
    ASSERT_EQ(CoGetClassObject(CLSID_Here, &factory), S_OK);
    CComPtr<IOPCServer> made;
    // Any outer object, here the server itself, is refused; null asks for a plain object.
    EXPECT_EQ(factory->CreateInstance(server, &made), CLASS_E_NOAGGREGATION);
    EXPECT_EQ(factory->CreateInstance(nullptr, &made), S_OK);
    EXPECT_TRUE(made);
}
