// Groups as a client sees them, called directly.
#include "platform/base/sync.h"
#include "tests/platform/opc/lab.h"
#include <thread>

namespace {
using Values = std::map<OPCHANDLE, VARIANT>;

struct Client {  // a group with a subscriber
    CComPtr<IOPCGroupStateMgt> state;
    CComPtr<IOPCItemMgt> items;
    CComPtr<IOPCSyncIO> io;
    CComPtr<IOPCAsyncIO2> later;
    CComPtr<IConnectionPoint> point;
    CComPtr<Subscriber> subscriber;
    OPCHANDLE handle = 0;
    // Server handles in the order of adding: the item with client handle 1 is at index 0. A
    // refused item takes a place too, so the others keep theirs.
    std::vector<OPCHANDLE> handles;
    std::vector<OPCITEMSTATE> states;
    std::vector<HRESULT> errors;
    DWORD cancelId = 0;

    Client(IOPCServer* server, const CString& name, bool active, float deadband = 0) {
        // A rate of 1 lies below the MinUpdateRate of 10 that the fixture sets, so a success other
        // than S_OK may come. Failures are negative, and S_OK is 0.
        EXPECT_GE(server->AddGroup(name, active, 1, 42, nullptr, &deadband, 0, &handle, nullptr, &state), S_OK);
        state->QueryInterface(&items);
        state->QueryInterface(&io);
        state->QueryInterface(&later);
        CComPtr<IConnectionPointContainer> container;
        state->QueryInterface(&container);
        EXPECT_EQ(container->FindConnectionPoint(IOPCDataCallback::iid, &point), S_OK);
        CreateObject(&subscriber);
        DWORD cookie;
        EXPECT_EQ(point->Advise(subscriber, cookie), S_OK);
    }
    /// Client handles count from 1.
    HRESULT Add(std::initializer_list<const wchar_t*> ids) {
        std::vector<OPCITEMDEF> definitions;
        // handles.size() counts the items of earlier calls and definitions.size() those of this
        // one: after two items the next call begins with 2 + 0 + 1 = 3.
        for (const wchar_t* id : ids)
            definitions.push_back({L"", id, 1, OPCHANDLE(handles.size() + definitions.size() + 1)});
        std::vector<OPCITEMRESULT> results;
        const HRESULT h = items->AddItems(definitions, results, errors);
        for (auto& r : results) handles.push_back(r.hServer);
        return h;
    }
    // A null pointer leaves a setting as it is, so nothing but the active flag changes.
    HRESULT SetActive(BOOL active) {
        return state->SetState(nullptr, nullptr, &active, nullptr, nullptr, nullptr, nullptr);
    }
};

class Group : public testing::Test {
protected:
    // Members are made in this order and go in the reverse one, so the registry and the database
    // outlast the module and the server.
    TestRegistry m_registry;
    ScratchDatabase m_database{{L"CREATE TABLE Unused(c)"}};
    LabModule m_module;
    CComPtr<COPCServer> m_server;
    Group() {
        theDevice.registers = {{L"flow", 1.f}, {L"density", 2.f}, {L"total", 3.f}, {L"tag", L"FT-101"}};
        const CString key = L"HKEY_LOCAL_MACHINE\\SOFTWARE\\QOR\\Lab Server";
        CRegKey(key + L"\\Configuration").Set({{L"FileName", FromUtf8(m_database.file.string())}});
        CRegKey(key).Set({{L"MinUpdateRate", DWORD(10)}});
        EXPECT_EQ(CreateObject(&m_server, CLSID()), S_OK);
    }
    ~Group() override {
        // The server goes first, then the threads. After that the count is final, and an object
        // still held by someone shows up as more than 0.
        m_server.Release();
        CoUninitialize();  // the groups' threads have ended
        EXPECT_EQ(_Module.GetLockCount(), 0);
    }
};

TEST_F(Group, TellsEveryValueOnceAndThenChanges) {
    Client c(m_server, L"G", true);
    ASSERT_EQ(c.Add({L"flow", L"density", L"flow"}), S_OK);  // the same item twice
    EXPECT_EQ(c.subscriber->Next().values, (Values{{1, 1.f}, {2, 2.f}, {3, 1.f}}));
    theDevice.Set(L"density", 2.5f);
    EXPECT_EQ(c.subscriber->Next().values, (Values{{2, 2.5f}}));
    theDevice.Set(L"flow", {});  // the device is silent: no value, bad quality
    EXPECT_EQ(c.subscriber->Next().values, (Values{{1, {}}, {3, {}}}));
    // handles[0] belongs to client item 1; item 3 names the same register and goes on being told.
    c.items->RemoveItems({&c.handles[0], 1}, c.errors);
    theDevice.Set(L"flow", 4.f);
    EXPECT_EQ(c.subscriber->Next().values, (Values{{3, 4.f}}));
}

TEST_F(Group, ANewSubscriberLearnsAllValuesAtOnce) {
    Client c(m_server, L"G", true);
    c.Add({L"flow"});
    c.subscriber->Next();
    // With an hour (3600000 ms) between scans, what the second subscriber gets must come from its
    // Advise.
    const DWORD hour = 3600000;
    c.state->SetState(&hour, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr);
    CComPtr<Subscriber> second;
    CreateObject(&second);
    DWORD cookie;
    EXPECT_EQ(c.point->Advise(second, cookie), S_OK);
    EXPECT_EQ(second->Next().values, (Values{{1, 1.f}}));
}

TEST_F(Group, WhatARefreshToldCountsAsTold) {
    Client c(m_server, L"G", true);
    c.Add({L"flow"});
    c.subscriber->Next();
    const DWORD hour = 3600000;
    // Setting the rate starts a scan at once, and the next one would come in an hour, so the test
    // decides when values are looked at.
    const auto scan = [&] { c.state->SetState(&hour, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr); };
    scan();
    theDevice.Set(L"flow", 5.f);
    EXPECT_EQ(c.later->Refresh2(OPC_DS_DEVICE, 5, c.cancelId), S_OK);
    Told told = c.subscriber->Next();
    if (told.transaction == 0) told = c.subscriber->Next();  // the scan was still under way
    EXPECT_EQ(told.values, (Values{{1, 5.f}}));
    // The subscriber was told 1 by a scan and then 5 by the refresh. If scans alone counted, 1
    // would seem unchanged here and nothing would come.
    theDevice.Set(L"flow", 1.f);  // as before the refresh
    scan();
    EXPECT_EQ(c.subscriber->Next().values, (Values{{1, 1.f}}));
}

TEST_F(Group, AValueThatComesBackAfterAReadIsToldAgain) {
    // The same rule for reads: the value goes 1, 5, 1, and perhaps nobody but the read has seen
    // the 5. A Read answered by callback and one answered at once are both tried.
    for (const bool isLater : {false, true}) {
        Client c(m_server, isLater ? L"later" : L"now", true);
        c.Add({L"flow"});
        c.subscriber->Next();
        const DWORD hour = 3600000;
        const auto scan = [&] { c.state->SetState(&hour, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr); };
        scan();
        theDevice.Set(L"flow", 5.f);
        if (isLater) {
            EXPECT_EQ(c.later->Read(c.handles, 2, c.cancelId, c.errors), S_OK);
            while (c.subscriber->Next().kind != Told::Read) {
            }
        } else {
            EXPECT_EQ(c.io->Read(OPC_DS_DEVICE, c.handles, c.states, c.errors), S_OK);
        }
        theDevice.Set(L"flow", 1.f);
        scan();
        Told told = c.subscriber->Next();
        if (told.values != Values{{1, 1.f}}) told = c.subscriber->Next();  // the first scan was still under way
        EXPECT_EQ(told.values, (Values{{1, 1.f}}));
    }
}

TEST_F(Group, DeadBandCountsFromTheLastValueTold) {
    Client c(m_server, L"G", true, 1);  // per cent of 200
    c.Add({L"flow", L"density"});
    c.subscriber->Next();
    // The band is 2, one per cent of 200. From 1 to 2.9 is 1.9 and stays untold; density moves by
    // 7, and its callback shows that a scan has passed.
    theDevice.Set(L"flow", 2.9f);
    theDevice.Set(L"density", 9.f);
    EXPECT_EQ(c.subscriber->Next().values, (Values{{2, 9.f}}));
    // This is 2.1 away from the 1 last told but just 0.2 from the 2.9 set before, so a callback
    // comes only if the first distance counts.
    theDevice.Set(L"flow", 3.1f);
    EXPECT_EQ(c.subscriber->Next().values, (Values{{1, 3.1f}}));
}

TEST_F(Group, OnlyWhatIsActiveIsTold) {
    Client c(m_server, L"G", false);
    c.Add({L"flow", L"density"});
    EXPECT_EQ(c.later->Refresh2(OPC_DS_DEVICE, 5, c.cancelId), E_FAIL);
    EXPECT_EQ(c.io->Read(OPC_DS_CACHE, c.handles, c.states, c.errors), S_OK);
    EXPECT_EQ(c.states[0].wQuality, OPC_QUALITY_OUT_OF_SERVICE);
    // Item 1 is switched off before the group is switched on, so the first callback holds item 2
    // alone.
    c.items->SetActiveState({&c.handles[0], 1}, false, c.errors);
    EXPECT_EQ(c.SetActive(true), S_OK);
    EXPECT_EQ(c.subscriber->Next().values, (Values{{2, 2.f}}));

    EXPECT_EQ(c.later->Refresh2(OPC_DS_DEVICE, 5, c.cancelId), S_OK);
    c.items->SetActiveState(c.handles, true, c.errors);  // comes too late for the refresh
    Told refreshed = c.subscriber->Next(), activated = c.subscriber->Next();
    if (activated.transaction) std::swap(refreshed, activated);  // nothing says which is told first
    EXPECT_EQ(refreshed.transaction, 5u);
    EXPECT_EQ(refreshed.values, (Values{{2, 2.f}}));
    EXPECT_EQ(activated.values, (Values{{1, 1.f}}));
}

TEST_F(Group, ReadsAndWritesAtOnceItemByItem) {
    Client c(m_server, L"G", false);
    // S_FALSE means that the call went through but not for every item; errors says which ones
    // failed.
    EXPECT_EQ(c.Add({L"flow", L"nothing", L"", L"tag"}), S_FALSE);
    EXPECT_EQ(c.errors, (std::vector{S_OK, OPC_E_UNKNOWNITEMID, OPC_E_INVALIDITEMID, S_OK}));
    // Out of order, with 77 as a handle that was never given out. Answers keep the places of the
    // question, so states[2] is flow, with client handle 1.
    const OPCHANDLE asked[] = {c.handles[3], 77, c.handles[0]};
    EXPECT_EQ(c.io->Read(OPC_DS_DEVICE, asked, c.states, c.errors), S_FALSE);
    EXPECT_EQ(c.errors, (std::vector{S_OK, OPC_E_INVALIDHANDLE, S_OK}));
    EXPECT_EQ(c.states[0].vDataValue, VARIANT(L"FT-101"));
    EXPECT_EQ(c.states[2].hClient, 1u);
    // The tag refuses the write, 77 is unknown, and the text 7.5 becomes the number that flow then
    // holds.
    const VARIANT values[] = {L"new", 1, L"7.5"};
    EXPECT_EQ(c.io->Write(asked, values, c.errors), S_FALSE);
    EXPECT_EQ(c.errors, (std::vector{OPC_E_BADRIGHTS, OPC_E_INVALIDHANDLE, S_OK}));
    EXPECT_EQ(theDevice.Get(L"flow"), VARIANT(7.5f));
    const VARTYPE types[] = {VT_BSTR, VT_ARRAY | VT_R4};
    // The same item twice: the text type is taken and the array type refused. The refusal does not
    // undo the first, as the read below shows.
    EXPECT_EQ(c.items->SetDatatypes({{c.handles[0], c.handles[0]}}, types, c.errors), S_FALSE);
    EXPECT_EQ(c.errors, (std::vector{S_OK, OPC_E_BADTYPE}));
    EXPECT_EQ(c.io->Read(OPC_DS_DEVICE, {&c.handles[0], 1}, c.states, c.errors), S_OK);
    EXPECT_EQ(c.states[0].vDataValue, VARIANT(L"7.5"));
}

TEST_F(Group, AnswersLaterInOrderUnlessCancelled) {
    Client c(m_server, L"G", false);
    c.Add({L"flow", L"density"});
    // While the test holds the line no request gets through to the device, so all three are still
    // waiting when the second is cancelled.
    theDevice.line.Lock();
    const VARIANT value[] = {9.f};
    DWORD refused = 0;
    EXPECT_EQ(c.later->Write({&c.handles[0], 1}, value, 1, c.cancelId, c.errors), S_OK);
    EXPECT_EQ(c.later->Read(c.handles, 2, refused, c.errors), S_OK);
    EXPECT_EQ(c.later->Read({{c.handles[1], 77}}, 3, c.cancelId, c.errors), S_FALSE);
    EXPECT_EQ(c.later->Cancel2(refused), S_OK);
    EXPECT_EQ(c.later->Cancel2(refused), E_FAIL);
    theDevice.line.Unlock();
    // Declarators are worked through from left to right, so these are the callbacks in the order
    // they came. The cancelled request is answered in its turn as well.
    const Told written = c.subscriber->Next(), cancelled = c.subscriber->Next(), read = c.subscriber->Next();
    EXPECT_TRUE(written.kind == Told::Written && written.transaction == 1 && written.errors == std::vector{S_OK});
    EXPECT_TRUE(cancelled.kind == Told::Cancelled && cancelled.transaction == 2);
    EXPECT_TRUE(read.kind == Told::Read && read.transaction == 3);
    EXPECT_EQ(read.values, (Values{{2, 2.f}}));
}

TEST_F(Group, AScanLetsOthersPassOnceItsValuesAreKnownUnlessItsPaceWasChosen) {
    Client c(m_server, L"G", true);
    c.Add({L"flow"});
    const auto becomes = [](bool isInTurn) {
        // The flag changes while another thread scans, so it is asked until it fits or 20 seconds
        // are over.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (theDevice.isReadInTurn != isInTurn && std::chrono::steady_clock::now() < end) std::this_thread::yield();
        return theDevice.isReadInTurn == isInTurn;
    };
    c.subscriber->Next();
    EXPECT_TRUE(becomes(false));
    // 10 is the MinUpdateRate of the fixture, so the rate is taken as asked and S_OK comes back.
    const DWORD rate = 10;
    EXPECT_EQ(c.state->SetState(&rate, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr), S_OK);
    EXPECT_TRUE(becomes(true));
}

TEST_F(Group, ABusyLineHoldsNoOtherCallUp) {
    Client c(m_server, L"G", true);
    theDevice.line.Lock();
    c.Add({L"flow"});  // its first scan waits now
    // This thread holds the line itself, so a call that waited for it here would never return.
    // Reading the cache, refreshing from it, switching off and removing must all do without the
    // line.
    EXPECT_EQ(c.io->Read(OPC_DS_CACHE, c.handles, c.states, c.errors), S_OK);
    EXPECT_EQ(c.later->Refresh2(OPC_DS_CACHE, 5, c.cancelId), S_OK);
    EXPECT_EQ(c.subscriber->Next().transaction, 5u);
    EXPECT_EQ(c.SetActive(false), S_OK);
    // The object lives on while the test holds pointers to it, but a removed group answers E_FAIL.
    EXPECT_EQ(m_server->RemoveGroup(c.handle, false), S_OK);
    EXPECT_EQ(c.SetActive(true), E_FAIL);
    EXPECT_EQ(c.Add({L"flow"}), E_FAIL);
    // The waiting scan must be let go before the fixture waits for the group's threads to end.
    theDevice.line.Unlock();
}

TEST_F(Group, TwoClientsMayComeWhileTheLastOneIsLeaving) {
    {
        // The block ends the client first, so that releasing m_server below lets the last one go.
        Client c(m_server, L"G", false);
        c.Add({L"flow"});
        theDevice.closing.ResetEvent();
        EXPECT_EQ(c.io->Read(OPC_DS_DEVICE, c.handles, c.states, c.errors), S_OK);
    }
    // Closing cannot finish while the line is held, which stretches the moment in which the
    // newcomers must arrive.
    theDevice.line.Lock();
    std::thread leaving([&] { m_server.Release(); });
    EXPECT_TRUE(theDevice.closing.Lock(20000));
    CComPtr<COPCServer> servers[2];
    CSemaphore there{0, 2};
    std::vector<std::thread> coming;
    for (auto& server : servers)
        coming.emplace_back([&] {
            CreateObject(&server, CLSID());
            there.Unlock();
        });
    for (int i = 0; i < 10000; ++i) std::this_thread::yield();  // both wait for the end by now
    theDevice.line.Unlock();
    // The first wait includes the end of the old server. The second is short: the other newcomer
    // must not need the first to give its server back, which happens only below.
    EXPECT_TRUE(there.Lock(20000));
    EXPECT_TRUE(there.Lock(5000)) << "one waits until the other has left";
    for (auto& server : servers) server.Release();
    leaving.join();
    for (auto& thread : coming) thread.join();
}

TEST_F(Group, AnEndingServerAsksItsClientsToLeave) {
    struct Leaver : ComObject, IOPCShutdown {
        CString reason;
        HRESULT ShutdownRequest(const CString& why) override {
            reason = why;
            return S_OK;
        }
    };
    CComPtr<Leaver> client;
    CComPtr<IConnectionPoint> point;
    DWORD cookie = 0;
    CreateObject(&client);
    ASSERT_EQ(m_server->FindConnectionPoint(IOPCShutdown::iid, &point), S_OK);
    point->Advise(client, cookie);
    COPCServerBase::RequestShutdown();
    // Read without a wait: the client must have been called by the time RequestShutdown returns.
    EXPECT_FALSE(client->reason.empty());
    point->Unadvise(cookie);
}

TEST_F(Group, NamesBelongToTheServerObject) {
    Client c(m_server, L"G", false), unnamed(m_server, L"", false);
    c.Add({L"flow", L"flow"});
    CComPtr<IOPCGroupStateMgt> again, copy;
    EXPECT_EQ(m_server->AddGroup(L"G", 1, 0, 0, nullptr, nullptr, 0, nullptr, nullptr, &again), OPC_E_DUPLICATENAME);
    EXPECT_EQ(m_server->GetGroupByName(L"G", &again), S_OK);
    EXPECT_EQ(again.get(), c.state.get());
    EXPECT_EQ(unnamed.state->SetName(L"G"), OPC_E_DUPLICATENAME);
    EXPECT_EQ(unnamed.state->SetName(L"H"), S_OK);
    EXPECT_EQ(c.state->CloneGroup(L"Copy", &copy), S_OK);

    CComPtr<IEnumString> names;
    std::vector<CString> found;
    EXPECT_EQ(m_server->CreateGroupEnumerator(OPC_ENUM_ALL, &names), S_OK);
    // Nine names are asked for and three are there, hence S_FALSE. They come in the order in which
    // the groups were made, and H has replaced the name that the unnamed group had.
    EXPECT_EQ(names->Next(9, found), S_FALSE);
    EXPECT_EQ(found, (std::vector<CString>{L"G", L"H", L"Copy"}));

    CComPtr<IOPCItemMgt> items;
    CComPtr<IEnumOPCItemAttributes> attributes;
    std::vector<OPCITEMATTRIBUTES> all;
    copy->QueryInterface(&items);
    EXPECT_EQ(items->CreateEnumerator(&attributes), S_OK);
    EXPECT_EQ(attributes->Next(2, all), S_OK);
    // The copy keeps both handles of an item, so a client can go on using those it already has.
    EXPECT_TRUE(all[1].szItemID == L"flow" && all[1].hServer == c.handles[1] && all[1].hClient == 2);
}
}  // namespace
