// What a client waits for when it starts the HART server and takes all of its items.
#include "platform/com/localserver.h"
#include "platform/data/database.h"
#include "server/core/program.h"
#include "server/hart/loopgate.h"
#include "tests/platform/com/client.h"
#include "tests/registry.h"
#include <chrono>
#include <cstdio>

namespace {
// Starts the server as a program of its own through COM and times what a client does with it:
// creating it, browsing, adding every browsed name to one group and subscribing. What comes before
// the first timed step prepares a folder with a copy of the item database, whose ports are set to
// simulate, and a registry entry that points to the copy. The steps build on each other: names
// come from browsing, the subscription from the group, so their order is fixed.
template <class F>
void Time(const char* step, F f) {
    const auto start = std::chrono::steady_clock::now();
    f();
    std::printf("%-34s %8.1f ms\n", step,
                std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
}
}  // namespace

int main() {
    const TestRegistry registry;
    const std::filesystem::path& here = registry.folder();
    setenv("XDG_RUNTIME_DIR", here.c_str(), 1);
    std::filesystem::copy_file(DataSourceFile(L"LoopgateServerDB"), here / "items.db");
    {
        // The inner block ends the database object's life before the server is started on the same
        // file.
        CDatabase database;
        database.OpenFile(here / "items.db");
        database.ExecuteSQL(L"UPDATE Ports SET Simulate = 1");
    }
    CRegKey(L"HKEY_LOCAL_MACHINE\\SOFTWARE\\QOR\\Hart OPC-DA & OPC-AE Server\\Configuration")
        .Set({{L"FileName", FromUtf8((here / "items.db").string())}});
    // The link names this benchmark's own executable, so loopgate has to lie in the same folder:
    // /build/server gives /build/loopgate.
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "loopgate";
    if (FAILED(RegisterServer(DescribeProgram<Loopgate>(), FromUtf8(program.string())))) return 1;

    CComPtr<IOPCServer> server;
    CComPtr<IOPCBrowseServerAddressSpace> browser;
    CComPtr<IOPCItemMgt> group;
    CComPtr<IConnectionPointContainer> container;
    CComPtr<IConnectionPoint> point;
    CComPtr<Sink> sink;
    std::vector<CString> names;
    Time("start the server", [&] { CoCreateInstance(Loopgate::classID, &server); });
    // The timed lambda drops the result of CoCreateInstance, so a null pointer is the sign that
    // the start failed.
    if (!server || FAILED(server->QueryInterface(&browser))) return 1;
    Time("browse", [&] { browser->BrowseOPCItemIDs(OPC_FLAT, L"", VT_EMPTY, OPC_READABLE, names); });
    server->AddGroup(L"All", true, 1000, 1, nullptr, nullptr, 0, nullptr, nullptr, &group);
    std::vector<OPCITEMDEF> definitions;
    for (const CString& name : names) definitions.push_back({L"", name});
    std::vector<OPCITEMRESULT> results;
    std::vector<HRESULT> errors;
    Time("add the items to a group", [&] { group->AddItems(definitions, results, errors); });
    Time("subscribe, until all have a value", [&] {
        DWORD cookie = 0;
        CreateObject(&sink);
        group->QueryInterface(&container);
        container->FindConnectionPoint(IOPCDataCallback::iid, &point);
        point->Advise(sink, cookie);
        sink->Wait(names.size());
    });
    std::printf("%zu items\n", names.size());
    // The smart pointers would let go only at the end of main, after CoUninitialize, so the
    // server's interfaces are released by hand first.
    point.Release();
    container.Release();
    group.Release();
    browser.Release();
    server.Release();
    CoUninitialize();
}
