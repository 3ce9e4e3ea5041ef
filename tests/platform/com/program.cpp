// The fake server as a program of its own; with "client", one of its clients that is killed while callbacks come.
#include "tests/platform/com/fakeserver.h"
#include <csignal>

static int RunClient() {
    CComPtr<IOPCServer> server;
    if (FAILED(CoCreateInstance(CLSID_Fake, &server))) return 1;
    CComPtr<IClassFactory> factory;
    CoGetClassObject(CLSID_Fake, &factory);
    factory->LockServer(true);
    ClientGroup group(server, {L"a"});
    CComPtr<Sink> sink;
    CreateObject(&sink);
    sink->during = [] { raise(SIGKILL); };
    DWORD cookie = 0;
    group.point->Advise(sink, cookie);
    CComPtr<IOPCAsyncIO2> io;
    group.items->QueryInterface(&io);
    io->Refresh2(OPC_DS_CACHE, 1000, cookie);
    CEvent().Lock(10000);
    return 2;
}
int main(int argc, char** argv) {
    SetComputerClock(-1800);  // it was set back after the client had started
    return argc > 1 && argv[1] == std::string("client") ? RunClient() : RunServerProgram(kFakeServer, argc, argv);
}
