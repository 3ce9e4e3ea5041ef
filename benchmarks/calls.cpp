// Calls across the process border: the HART server beside one that has no toolkit and only answers. They take turns.
// With "silent" its groups wait all the time for a transmitter that never answers; nothing else may get slower.
#include "platform/base/ports.h"
#include "platform/data/database.h"
#include "server/core/program.h"
#include "server/hart/loopgate.h"
#include "tests/platform/com/fakeserver.h"
#include "tests/registry.h"
#include <algorithm>
#include <cstdio>
#include <fcntl.h>

namespace {
using Clock = std::chrono::steady_clock;
// Odd rounds out don't matter: Print takes the fourth fastest of these, index 31 / 10 = 3.
constexpr int kRounds = 31;

// The mean for one of `times` calls, not the time of the whole run.
double Microseconds(Clock::time_point since, int times) {
    return std::chrono::duration<double, std::micro>(Clock::now() - since).count() / times;
}

// A client's view of one server, the same for both, so that their times can be compared. Plain
// reads use the group with all items; callbacks come from the separate group of ten.
struct Server {
    CComPtr<IOPCServer> server;
    std::unique_ptr<ClientGroup> group, ten;
    CComPtr<IOPCAsyncIO2> refresh;
    CComPtr<Sink> sink;

    // The names are taken by value because the list is cut to ten for the second group. It must
    // hold at least ten, or resize would add empty names. Without the server there is nothing to
    // measure, and the process ends.
    Server(const CLSID& clsid, std::vector<CString> names) {
        if (FAILED(CoCreateInstance(clsid, &server))) std::exit(1);
        group = std::make_unique<ClientGroup>(server, names);
        names.resize(10);
        ten = std::make_unique<ClientGroup>(server, names);
        ten->items->QueryInterface(&refresh);
        CreateObject(&sink);
        DWORD cookie = 0;
        ten->point->Advise(sink, cookie);
    }
    // Time per call, however many items it reads; `items` may not exceed the names given to the
    // constructor.
    double Read(std::size_t items, int times) const {
        std::vector<OPCITEMSTATE> states;
        std::vector<HRESULT> errors;
        const auto start = Clock::now();
        // Reading from the cache leaves the device out, so what remains is the cost of the call.
        for (int i = 0; i < times; ++i) group->io->Read(OPC_DS_CACHE, {group->handles.data(), items}, states, errors);
        return Microseconds(start, times);
    }
    // The elapsed time is shared among all 4 * 500 = 2000 calls. A server that works on calls in
    // parallel can therefore show less than for a single thread: 100 ms in all gives 50 us.
    double FourThreads() const {
        const auto start = Clock::now();
        std::vector<std::thread> all;
        for (int i = 0; i < 4; ++i) all.emplace_back([this] { Read(1, 500); });
        for (auto& t : all) t.join();
        return Microseconds(start, 2000);
    }
    /// `calls` requests of `callbacks` each.
    double Callbacks(DWORD calls, DWORD callbacks) const {
        DWORD cancelId = 0;
        // The sink must know the number before the first request, since callbacks may arrive while
        // requests are still going out.
        sink->awaited = calls * callbacks;
        const auto start = Clock::now();
        // The transaction ID carries the wanted number of callbacks when it is above one: (1,
        // 1000) sends one request with ID 1000, while (1000, 1) sends a thousand with the IDs 1 to
        // 1000.
        for (DWORD i = 1; i <= calls; ++i) refresh->Refresh2(OPC_DS_CACHE, callbacks > 1 ? callbacks : i, cancelId);
        sink->arrived.Lock();
        return Microseconds(start, int(calls * callbacks));
    }
};

// A row of the table: the same work on both servers, measured in turn so that a disturbance of the
// machine is likely to hit both.
struct Line {
    const char* what;
    std::function<double()> bare, real;
    std::vector<double> times[2] = {};
    void Round() {
        times[0].push_back(bare());
        times[1].push_back(real());
    }
    void Print() {
        for (auto& t : times) std::sort(t.begin(), t.end());
        // Needs kRounds entries in both lists, sorted, so that a low index is a fast round.
        const double a = times[0][kRounds / 10], b = times[1][kRounds / 10];  // other programs disturb the rest
        std::printf("%-36s %8.1f %8.1f us  x%.2f\n", what, a, b, b / a);
    }
};
}  // namespace

int main(int argc, char** argv) {
    const bool silent = argc > 1 && argv[1] == std::string("silent");
    const TestRegistry registry;
    const std::filesystem::path& here = registry.folder();
    const std::filesystem::path programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    // Set before the first server is asked for, and keeps runtime files apart from those of the
    // user's session.
    setenv("XDG_RUNTIME_DIR", here.c_str(), 1);
    // A copy, because the settings below are written into it.
    std::filesystem::copy_file(DataSourceFile(L"LoopgateServerDB"), here / "items.db");
    {
        // The block closes the database before a server opens the file.
        CDatabase database;
        database.OpenFile(here / "items.db");
        // With a million timeouts allowed, the silent device isn't suspended during the run and
        // its groups go on waiting. Otherwise the port is simulated.
        database.ExecuteSQL(silent ? L"UPDATE Devices SET TimeoutsToSuspend = 1000000"
                                   : L"UPDATE Ports SET Simulate = 1");
    }
    // Nobody reads or answers at this end of the pseudo-terminal, which makes COM1 a port with a
    // silent device.
    const int terminal = posix_openpt(O_RDWR | O_NOCTTY);
    grantpt(terminal);
    unlockpt(terminal);
    const CString key = L"HKEY_LOCAL_MACHINE\\SOFTWARE\\QOR\\Hart OPC-DA & OPC-AE Server";
    CRegKey(key + L"\\Configuration").Set({{L"FileName", FromUtf8((here / "items.db").string())}});
    CRegKey(kPortsKey).Set({{L"COM1", FromUtf8(ptsname(terminal))}});
    RegisterServer(DescribeProgram<Loopgate>(), FromUtf8((programs / "loopgate").string()));
    RegisterServer(kFakeServer, FromUtf8((programs / "fake_server").string()));
    {
        // The block releases the interfaces before CoUninitialize.
        CComPtr<IOPCServer> server;
        CComPtr<IOPCBrowseServerAddressSpace> browser;
        std::vector<CString> names;
        if (FAILED(CoCreateInstance(Loopgate::classID, &server))) return 1;
        server->QueryInterface(&browser);
        // The names come from the real server, and both servers get the same fifty.
        browser->BrowseOPCItemIDs(OPC_FLAT, L"", VT_R4, OPC_READABLE, names);
        names.resize(50);
        const Server bare(CLSID_Fake, names), real(Loopgate::classID, names);
        Line lines[] = {
            {"cached read of 1 item", [&] { return bare.Read(1, 500); }, [&] { return real.Read(1, 500); }},
            {"cached read of 50 items", [&] { return bare.Read(50, 300); }, [&] { return real.Read(50, 300); }},
            {"a call, four threads at once", [&] { return bare.FourThreads(); }, [&] { return real.FourThreads(); }},
            // the toolkit wants a request for each callback, so the other one gets a call beside it
            {"call and callback with 10 items", [&] { return bare.Read(1, 1000) + bare.Callbacks(1, 1000); },
             [&] { return real.Callbacks(1000, 1); }},
        };
        std::printf("%-36s %8s %8s\n", silent ? "beside a silent device" : "undisturbed", "bare", "toolkit");
        // Rows and servers alternate in every round, instead of one row being finished first, so
        // slow drifts spread over all of them.
        for (int round = 0; round < kRounds; ++round)
            for (Line& line : lines) line.Round();
        for (Line& line : lines) line.Print();
    }
    CoUninitialize();
}
