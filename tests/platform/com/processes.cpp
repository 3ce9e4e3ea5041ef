// A server in a process of its own: started on request, killed, left alone.
#include "platform/com/place.h"
#include "tests/platform/com/fakeserver.h"
#include "tests/registry.h"
#include <csignal>
#include <gtest/gtest.h>
#include <poll.h>
#include <spawn.h>
#include <sys/syscall.h>
#include <sys/wait.h>

struct Processes : testing::Test {
    TestRegistry registry;
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "fake_server";
    void SetUp() override {
        // Servers and their clients meet in this folder, and started programs inherit the
        // variable. A folder for each test keeps it from finding the server of another.
        setenv("XDG_RUNTIME_DIR", registry.folder().c_str(), 1);
        ASSERT_EQ(RegisterServer(kFakeServer, FromUtf8(program)), S_OK);
    }
    void TearDown() override { CoUninitialize(); }

    static CComPtr<IOPCServer> Create() {
        CLSID clsid;
        CComPtr<IOPCServer> server;
        EXPECT_EQ(CLSIDFromProgID(L"Test.Fake", &clsid), S_OK);
        EXPECT_EQ(CoCreateInstance(clsid, &server), S_OK);
        return server;
    }
    static OPCSERVERSTATUS Status(IOPCServer* server) {
        OPCSERVERSTATUS status;
        EXPECT_EQ(server->GetStatus(status), S_OK);
        return status;
    }
    static pid_t Pid(IOPCServer* server) { return std::stoi(Status(server).szVendorInfo); }
    static bool Ends(pid_t pid) {
        // A descriptor for a process becomes readable when the process ends, even if it is no
        // child of this one. If none can be had, the process counts as ended already; otherwise
        // the wait is at most 20 seconds.
        pollfd ended{int(syscall(SYS_pidfd_open, pid, 0)), POLLIN, 0};
        const bool yes = ended.fd < 0 || poll(&ended, 1, 20000) == 1;
        close(ended.fd);
        return yes;
    }
};

TEST_F(Processes, OneServerForAllUntilTheLastHasLeft) {
    CComPtr<IOPCServer> one = Create(), two = Create();
    const pid_t pid = Pid(one);
    EXPECT_NE(pid, getpid());
    EXPECT_EQ(Pid(two), pid);
    one.Release();
    EXPECT_EQ(Pid(two), pid);
    two.Release();
    EXPECT_TRUE(Ends(pid));
    // A server that ends in order leaves nothing behind where clients look for it.
    EXPECT_TRUE(std::filesystem::is_empty(registry.folder() / "corvane"));
    one = Create();
    EXPECT_NE(Pid(one), pid);
}

TEST_F(Processes, AServerStartsThoughTheRuntimeFolderIsAnotherUsers) {
    const auto foreign = registry.folder() / "runtime";
    std::filesystem::create_directories(foreign / "corvane");
    for (const auto& folder : {foreign, foreign / "corvane"})
        if (chown(folder.c_str(), 65534, 65534) != 0) GTEST_SKIP() << "only root can give a folder away";
    setenv("XDG_RUNTIME_DIR", foreign.c_str(), 1);
    EXPECT_TRUE(Create());
}

TEST_F(Processes, AnotherUsersFolderInTmpLocksNobodyOut) {
    if (geteuid() != 0) GTEST_SKIP() << "only root can be two users";
    // A user number made from the process id keeps test runs apart that go on side by side:
    // process 4321 takes user 104321 and /tmp/corvane-104321.
    const uid_t user = 100000 + uid_t(getpid());
    const std::filesystem::path taken = "/tmp/corvane-" + std::to_string(user);
    std::filesystem::create_directory(taken);
    ASSERT_EQ(chown(registry.folder().c_str(), user, user), 0);
    unsetenv("XDG_RUNTIME_DIR");
    // EXPECT_EXIT runs this in a child process, since setuid cannot be taken back and the test
    // goes on as root. The child exits with 0 if both the change of user and Place succeed.
    EXPECT_EXIT(_exit(setuid(user) == 0 && com::Place(CLSID_Fake) ? 0 : 1), testing::ExitedWithCode(0), "");
    std::filesystem::remove(taken);
}

TEST_F(Processes, AMomentIsTheSameForBothEnds) {
    const CComPtr<IOPCServer> server = Create();
    // The server program sets its clock back at its start, so its own time, passed on as it is,
    // would lie before the first of these two.
    const std::uint64_t before = CoFileTimeNow().Value(), there = Status(server).ftCurrentTime.Value();
    EXPECT_LE(before, there);
    EXPECT_LE(there, CoFileTimeNow().Value());
}

TEST_F(Processes, ALockKeepsTheServerWithoutObjects) {
    CComPtr<IClassFactory> factory;
    ASSERT_EQ(CoGetClassObject(CLSID_Fake, &factory), S_OK);
    ASSERT_EQ(factory->LockServer(true), S_OK);
    CComPtr<IOPCServer> server;
    ASSERT_EQ(factory->CreateInstance(nullptr, &server), S_OK);
    const pid_t pid = Pid(server);
    server.Release();
    pollfd ended{int(syscall(SYS_pidfd_open, pid, 0)), POLLIN, 0};
    // 0 means that the time ran out with the process still alive: for twice its timeOut without a
    // server object, the lock has kept it.
    EXPECT_EQ(poll(&ended, 1, 2 * int(kFakeServer.timeOut)), 0);
    close(ended.fd);
    EXPECT_EQ(factory->LockServer(false), S_OK);
    EXPECT_EQ(factory->LockServer(false), E_UNEXPECTED);
    // The factory is still held here, so a class factory without a lock does not keep the server.
    EXPECT_TRUE(Ends(pid));
}

TEST_F(Processes, AServerToldToEndDoesSoWithClientsToo) {
    CComPtr<IOPCServer> server = Create();
    const pid_t pid = Pid(server);
    kill(pid, SIGTERM);
    EXPECT_TRUE(Ends(pid));
    OPCSERVERSTATUS status;
    EXPECT_EQ(server->GetStatus(status), RPC_E_DISCONNECTED);
}

TEST_F(Processes, ServerKilledDuringACall) {
    CComPtr<IOPCServer> server = Create();
    const pid_t pid = Pid(server);
    ClientGroup group(server, {L"hang"});
    CComPtr<Sink> sink;
    CreateObject(&sink);
    // The item "hang" calls back before it waits, so the kill is certain to fall within the Read.
    sink->during = [&] { kill(pid, SIGKILL); };
    DWORD cookie = 0;
    group.point->Advise(sink, cookie);
    EXPECT_EQ(group.Read(0), RPC_E_DISCONNECTED);
    // The second Read meets a connection that is already broken, and must fail alike rather than
    // wait.
    EXPECT_EQ(group.Read(0), RPC_E_DISCONNECTED);
    server = Create();
    EXPECT_NE(Pid(server), pid);
}

TEST_F(Processes, ClientKilledDuringASubscription) {
    // This client keeps the server running, so it can still be asked after the other one has died.
    CComPtr<IOPCServer> server = Create();
    const DWORD before = Status(server).dwGroupCount;
    std::string words[] = {program, "client"};
    char* arguments[] = {words[0].data(), words[1].data(), nullptr};
    pid_t client = 0;
    ASSERT_EQ(posix_spawn(&client, program.c_str(), nullptr, nullptr, arguments, environ), 0);
    int how = 0;
    waitpid(client, &how, 0);
    // The client kills itself in its first callback. Had it ended with 1 or 2 instead, it would
    // have got no server or no callback.
    ASSERT_TRUE(WIFSIGNALED(how));
    // The server learns of the death in its own time, so the count is asked again until it falls,
    // for 20 seconds at most.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (Status(server).dwGroupCount > before && std::chrono::steady_clock::now() < end) std::this_thread::yield();
    EXPECT_EQ(Status(server).dwGroupCount, before);  // its server object, group, connection point and sink are gone
}

TEST_F(Processes, AProgramThatIsNotThereFails) {
    ASSERT_EQ(RegisterServer(kFakeServer, L"/nowhere/fake_server"), S_OK);
    CComPtr<IOPCServer> server;
    EXPECT_EQ(CoCreateInstance(CLSID_Fake, &server), CO_E_SERVER_EXEC_FAILURE);
}
TEST_F(Processes, AFolderOpenToOthersIsRefused) {
    std::filesystem::create_directory(registry.folder() / "corvane");
    // Set expressly, as the rights of a new folder depend on the umask; 0755 lets others list and
    // enter it.
    std::filesystem::permissions(registry.folder() / "corvane", std::filesystem::perms(0755));
    CComPtr<IOPCServer> server;
    EXPECT_EQ(CoCreateInstance(CLSID_Fake, &server), E_ACCESSDENIED);
}
