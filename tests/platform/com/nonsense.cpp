// What comes over the socket may be anything. It ends that connection only.
#include "platform/com/classobjects.h"
#include "platform/com/connection.h"
#include "tests/platform/com/fakeserver.h"
#include <gtest/gtest.h>
#include <malloc.h>
#include <random>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <thread>

using namespace com;

// The test holds ends[1] and plays the other side by hand, byte for byte; ends[0] goes to the link
// under test.
struct Nonsense : testing::Test {
    int ends[2];
    std::shared_ptr<Connection> link;
    void Open(IUnknown* root) {
        ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
        const std::uint64_t greeting = Method::Fingerprint();
        // The greeting is sent ahead: Connection::Open compares it before it returns, and on this
        // one thread nobody could send it meanwhile.
        ASSERT_EQ(write(ends[1], &greeting, sizeof greeting), 8);
        link = Connection::Open(ends[0], root, 5000);
        ASSERT_TRUE(link);
        std::uint64_t theirs;
        // Takes the link's own greeting out of the socket, so that what a test reads next is an
        // answer or the end.
        ASSERT_EQ(read(ends[1], &theirs, sizeof theirs), 8);
    }
    void Send(std::uint32_t size, std::uint32_t kind, std::uint32_t call, const std::vector<char>& body) {
        const std::uint32_t head[] = {size, kind, call};
        // The size goes out as given, whatever the body holds. The link may have hung up already;
        // without MSG_NOSIGNAL the write would then raise SIGPIPE and end the test program.
        send(ends[1], head, sizeof head, MSG_NOSIGNAL);
        send(ends[1], body.data(), body.size(), MSG_NOSIGNAL);
    }
    void TearDown() override { CoUninitialize(); }
};

TEST_F(Nonsense, ToAServer) {
    const struct {
        const char* fault;
        std::uint32_t size, kind;
    } cases[] = {{"too large", 0xFFFFFFFF, 1}, {"longer than it is", 100, 1}, {"no kind that we know", 8, 9}};
    for (const auto& c : cases) {
        Open(MakeClassObjects());
        Send(c.size, c.kind, 1, std::vector<char>(8));
        // Closes the sending half only. Of the 100 bytes announced in the second case 92 are still
        // missing, and the end of the stream tells the link that they will not come; the test can
        // still receive.
        shutdown(ends[1], SHUT_WR);
        char byte;
        EXPECT_EQ(recv(ends[1], &byte, 1, 0), 0) << c.fault;  // hung up on
        close(ends[1]);
        link.reset();
    }
}

TEST_F(Nonsense, AnAnnouncedSizeTakesNoMemory) {
    constexpr std::uint32_t kAnnounced = 15 << 20;
    // Large blocks are mapped apart from the heap, and mallinfo2 counts them in hblkhd instead of
    // uordblks, so both are added.
    const auto used = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    Open(MakeClassObjects());
    const std::size_t before = used();
    Send(kAnnounced, 1, 1, std::vector<char>(8));
    // Waits until the link has taken all that was sent, since a buffer for the body would exist by
    // then. The limit below is a quarter of 15728640 bytes, 3932160.
    for (int unread; ioctl(ends[1], TIOCOUTQ, &unread) == 0 && unread > 0;) std::this_thread::yield();
    EXPECT_LT(used(), before + kAnnounced / 4);
    close(ends[1]);
}

/// Hands messages on and spoils a byte of every few.
static void Relay(int from, int to, unsigned seed) {
    std::mt19937 random(seed);
    std::vector<char> body(sizeof(std::uint64_t));
    // The greeting passes unspoiled, otherwise the connection would be refused before any call.
    recv(from, body.data(), body.size(), MSG_WAITALL);
    send(to, body.data(), body.size(), MSG_NOSIGNAL);
    std::uint32_t head[3];
    while (recv(from, head, sizeof head, MSG_WAITALL) == sizeof head) {
        body.resize(head[0]);
        if (recv(from, body.data(), body.size(), MSG_WAITALL) != ssize_t(body.size())) break;
        if (random() % 8 == 0 && !body.empty()) body[random() % body.size()] = char(random());
        // The head is passed on as it came, so the two sides still agree where a message ends and
        // the damage lies within the body.
        send(to, head, sizeof head, MSG_NOSIGNAL);
        send(to, body.data(), body.size(), MSG_NOSIGNAL);
    }
    // Ends both directions, so the Relay on the way back wakes from its recv too.
    shutdown(from, SHUT_RDWR);
    shutdown(to, SHUT_RDWR);
}
TEST_F(Nonsense, InTheMiddleOfTheTraffic) {
    CoRegisterClasses({ClassOf<FakeServer>(CLSID_Here)});
    int finished = 0;
    for (unsigned round = 0; round < 200; ++round) {
        int near[2], far[2];
        ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, near) | socketpair(AF_UNIX, SOCK_STREAM, 0, far), 0);
        // near[0] is the client's end and far[1] the server's; the relays join near[1] and far[0].
        // Their seeds, 2 * round and 2 * round + 1, are different in every round and direction.
        AcceptClient(far[1]);
        std::thread there([&] { Relay(near[1], far[0], 2 * round); }),
            back([&] { Relay(far[0], near[1], 2 * round + 1); });
        link = Connection::Open(near[0], nullptr, 5000);
        CComPtr<IClassObjects> root;
        CComPtr<IClassFactory> factory;
        CComPtr<IOPCServer> server;
        link->objects.Import(ObjectTable::kRoot, ~0u)->QueryInterface(&root);
        if (root->GetClassObject(CLSID_Here, &factory) == S_OK && factory->CreateInstance(nullptr, &server) == S_OK) {
            CComPtr<IOPCItemMgt> items;
            CComPtr<IOPCSyncIO> io;
            std::vector<OPCITEMRESULT> results;
            std::vector<OPCITEMSTATE> values;
            std::vector<HRESULT> errors;
            const OPCITEMDEF two[] = {{L"", L"text"}, {L"", L"array"}};
            const OPCHANDLE handles[] = {1, 2};
            if (server->AddGroup(L"G", 1, 0, 0, nullptr, nullptr, 0, nullptr, nullptr, &items) == S_OK &&
                items->AddItems(two, results, errors) == S_OK && items->QueryInterface(&io) == S_OK)
                finished += io->Read(OPC_DS_CACHE, handles, values, errors) == S_OK;
        }
        // Closing the link ends the relays' recv, for which the joins would otherwise wait. Their
        // descriptors are closed after the threads have done with them.
        link->Close();
        there.join();
        back.join();
        close(near[1]);
        close(far[0]);
    }
    // More than 20 of the 200 rounds must complete their Read, or the damage has tried little but
    // the first calls.
    EXPECT_GT(finished, 20);
    CComPtr<IOPCServer> server;
    EXPECT_EQ(CoCreateInstance(CLSID_Here, &server), S_OK);
}

TEST_F(Nonsense, ToAClient) {
    const struct {
        const char* fault;
        // The first four bytes are the result, 0 for S_OK. In the first case the next four are a
        // count, lowest byte first: 0x7FFFFFFF, with nothing behind it.
        std::vector<char> reply;
        HRESULT result;
    } cases[] = {
        {"an array longer than its message", {0, 0, 0, 0, '\xFF', '\xFF', '\xFF', '\x7F'}, RPC_E_INVALID_DATA},
        {"cut in the result", {0, 0}, RPC_E_INVALID_DATA},
        {"a success without its results", {0, 0, 0, 0}, RPC_E_INVALID_DATA},
        {"more than was asked for", {0, 0, 0, 0, 0, 0, 0, 0, 1}, RPC_E_INVALID_DATA},
        {"nothing at all", {}, RPC_E_DISCONNECTED},
    };
    for (const auto& c : cases) {
        Open(nullptr);
        std::thread peer([&] {
            std::uint32_t head[3];
            std::vector<char> call;
            if (recv(ends[1], head, sizeof head, MSG_WAITALL) == sizeof head) call.resize(head[0]);
            recv(ends[1], call.data(), call.size(), MSG_WAITALL);
            Send(std::uint32_t(c.reply.size()), 2, head[2], c.reply);
        });
        CComPtr<IOPCCommon> remote;
        // The peer answers a single message, so the call for the locales must be the first thing
        // that goes over the socket.
        link->objects.Import(2, ~0u)->QueryInterface(&remote);
        std::vector<LCID> ids;
        EXPECT_EQ(remote->QueryAvailableLocaleIDs(ids), c.result) << c.fault;
        EXPECT_TRUE(ids.empty()) << c.fault;
        peer.join();
        remote.Release();
        link.reset();
        close(ends[1]);
    }
}

TEST_F(Nonsense, AnotherBuildIsRefused) {
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
    const std::uint64_t greeting = Method::Fingerprint() + 1;
    ASSERT_EQ(write(ends[1], &greeting, sizeof greeting), 8);
    EXPECT_FALSE(Connection::Open(ends[0], nullptr, 0));
    close(ends[1]);
}
