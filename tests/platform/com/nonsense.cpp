// What comes over the socket may be anything. It ends that connection only.
#include "platform/com/connection.h"
#include "platform/com/class_objects.h"
#include "tests/platform/com/fake_server.h"
#include <gtest/gtest.h>
#include <random>
#include <sys/socket.h>

using namespace com;

struct Nonsense : testing::Test {
    int ends[2];
    std::shared_ptr<Connection> link;
    void Open(IUnknown* root) {
        ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
        const std::uint64_t greeting = Method::Fingerprint();
        ASSERT_EQ(write(ends[1], &greeting, sizeof greeting), 8);
        link = Connection::Open(ends[0], root, 5000);
        ASSERT_TRUE(link);
        std::uint64_t theirs;
        ASSERT_EQ(read(ends[1], &theirs, sizeof theirs), 8);
    }
    void Send(std::uint32_t size, std::uint32_t kind, std::uint32_t call, const std::vector<char>& body) {
        const std::uint32_t head[] = {size, kind, call};
        send(ends[1], head, sizeof head, MSG_NOSIGNAL);
        send(ends[1], body.data(), body.size(), MSG_NOSIGNAL);
    }
    void TearDown() override { CoUninitialize(); }
};

TEST_F(Nonsense, ToAServer) {
    CoRegisterClasses({ClassOf<FakeServer>(CLSID_Here)});
    std::mt19937 random(7);
    for (int round = 0; round < 200; ++round) {
        Open(ClassObjects());
        for (int message = 0; message < 20; ++message) {
            std::vector<char> body(random() % 60);
            for (char& c : body) c = char(random() % 4 ? 0 : random());
            const std::uint64_t object = 1 + random() % 3;
            if (body.size() >= 8) std::memcpy(body.data(), &object, 8);
            const std::uint32_t sizes[] = {std::uint32_t(body.size()), 0xFFFFFFFF, std::uint32_t(random() % 99)};
            Send(sizes[random() % 16 ? 0 : 1 + random() % 2], random() % 8 ? 1 : std::uint32_t(random() % 6), message,
                 body);
        }
        close(ends[1]);
        link.reset();
    }
    CComPtr<IOPCServer> server;
    EXPECT_EQ(CoCreateInstance(CLSID_Here, &server), S_OK);
}

TEST_F(Nonsense, ToAClient) {
    const struct {
        const char* fault;
        std::vector<char> reply;
        HRESULT result;
    } cases[] = {
        {"an array longer than its message", {0, 0, 0, 0, -1, -1, -1, 127}, RPC_E_INVALID_DATA},
        {"cut in the result", {0, 0}, RPC_E_INVALID_DATA},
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
