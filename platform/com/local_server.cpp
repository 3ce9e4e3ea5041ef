/*
 * Runs a server process from registering its classes to its end. One thread accepts clients and
 * has each connection opened on another, while the calling thread waits until the process has been
 * idle long enough. The classes and the idle callback are set before accepting starts, so the
 * first client finds them ready.
 */
#include "platform/com/local_server.h"
#include "platform/base/sync.h"
#include "platform/com/class_objects.h"
#include "platform/com/connection.h"
#include "platform/com/launch.h"
#include "platform/com/place.h"
#include "platform/com/threads.h"
#include <chrono>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

using namespace com;

static CEvent& g_idle = *new CEvent;

static int ListenAs(const GUID& application) {
    if (const int s = InheritedSocket(); s >= 0) {
        g_idle.SetEvent();  // the client that started it may already be gone
        return s;
    }
    const Place place(application);
    if (!place) return -1;
    const int other = place.Connect();
    if (other < 0) return place.Listen();
    // Another server already answers there, so this one gives up and RunLocalServer returns 1.
    close(other);
    return -1;
}
static void WaitUntilIdle(DWORD timeOut) {
    do {
        g_idle.Lock();
        // Each further signal starts the time anew. If SuspendClasses then finds a lock, the wait
        // begins again with the next signal.
        while (g_idle.Lock(timeOut)) {
        }
    } while (!SuspendClasses());
}

int RunLocalServer(const LocalServer& server) {
    std::vector<ComClass> offered;
    for (const ServerClass& c : server.classes) offered.push_back(c.offered);
    CoRegisterClasses(offered);
    _Module.onIdle = [] { g_idle.SetEvent(); };
    const int socket = ListenAs(server.appId);
    if (socket < 0) return 1;
    std::thread accepting([socket] {
        for (int s; (s = accept4(socket, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;)
            Spawn([s] { Connection::Open(s, ClassObjects(), kCallbackLimit); });
    });
    WaitUntilIdle(server.timeOut);
    {
        const Place place(server.appId);
        place.Remove();
        shutdown(socket, SHUT_RDWR);
    }
    // The shutdown makes accept4 fail, which ends the thread. Closing comes after that, or the
    // descriptor's number could be reused while accept4 still uses it.
    accepting.join();
    close(socket);  // whoever still queues there is refused, and starts a new server
    CoUninitialize();
    std::this_thread::sleep_for(std::chrono::milliseconds(server.pause));
    return 0;
}
