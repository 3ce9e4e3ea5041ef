#include "platform/com/localserver.h"
#include "platform/base/sync.h"
#include "platform/com/classobjects.h"
#include "platform/com/connection.h"
#include "platform/com/launch.h"
#include "platform/com/place.h"
#include <cerrno>
#include <chrono>
#include <csignal>
#include <poll.h>
#include <sys/signalfd.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

using namespace com;

static CEvent& g_idle = *new CEvent;
static std::atomic<bool> g_isTerminated = false;

static int ListenAs(const GUID& application) {
    if (const int s = InheritedSocket(); s >= 0) {
        g_idle.SetEvent();  // the client that started it may already be gone
        return s;
    }
    const Place place(application);
    if (!place) return -1;
    const int other = place.Connect();
    if (other < 0) return place.Listen();
    close(other);
    return -1;
}
/// Until the last object has gone, or until somebody has told the process to end.
static void WaitUntilIdle(DWORD timeOut) {
    do {
        g_idle.Lock();
        while (g_idle.Lock(timeOut)) {
        }
    } while (!SuspendClasses() && !g_isTerminated);
}
static void Accept(int socket, int signals, void (*requestShutdown)()) {
    pollfd sources[] = {{socket, POLLIN, 0}, {signals, POLLIN, 0}};
    for (;;) {
        if (poll(sources, 2, -1) < 0) continue;
        signalfd_siginfo told;
        if (sources[1].revents && read(signals, &told, sizeof told) == sizeof told) {
            g_isTerminated = true;
            g_idle.SetEvent();
            if (requestShutdown) requestShutdown();
        }
        if (!sources[0].revents) continue;
        const int client = accept4(socket, nullptr, nullptr, SOCK_CLOEXEC);
        if (client >= 0)
            AcceptClient(client);
        else if (errno == EINVAL)  // the socket was shut down
            return;
        else if (errno != EINTR && errno != ECONNABORTED)
            std::this_thread::sleep_for(std::chrono::milliseconds(100));  // out of files or memory for the moment
    }
}

int RunLocalServer(const LocalServer& server) {
    std::vector<ComClass> offered;
    for (const ServerClass& c : server.classes) offered.push_back(c.offered);
    CoRegisterClasses(offered);
    _Module.onIdle = [] { g_idle.SetEvent(); };
    const int socket = ListenAs(server.appId);
    if (socket < 0) return 1;
    sigset_t ending;
    sigemptyset(&ending);
    for (const int signal : {SIGTERM, SIGINT, SIGHUP}) sigaddset(&ending, signal);
    pthread_sigmask(SIG_BLOCK, &ending, nullptr);  // before the first thread, which hands it down
    const int signals = signalfd(-1, &ending, SFD_CLOEXEC);
    std::thread accepting([&] { Accept(socket, signals, server.requestShutdown); });
    WaitUntilIdle(server.timeOut);
    {
        const Place place(server.appId);
        place.Remove();
        shutdown(socket, SHUT_RDWR);
    }
    accepting.join();
    close(signals);
    close(socket);  // whoever still queues there is refused, and starts a new server
    CoUninitialize();
    std::this_thread::sleep_for(std::chrono::milliseconds(server.pause));
    return 0;
}
