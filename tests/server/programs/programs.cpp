// The real programs, as a client meets them. All items of their own databases are simulated.
#include "platform/base/ports.h"
#include "platform/data/database.h"
#include "tests/platform/com/client.h"
#include "tests/registry.h"
#include "tests/run.h"
#include "tools/transmitter/transmitter.h"
#include <csignal>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/syscall.h>

namespace {
// The name is both the executable's file name and the suffix of the test's name. The number and
// the text are full item IDs, which the tests read as samples of the two kinds of value.
struct Program {
    const char* name;
    const wchar_t *progID, *eventProgID, *displayName, *key, *database, *number, *text;
};
constexpr Program kPrograms[] = {
    {"loopgate", L"QOR.LoopgateServer3", L"QOR.LoopgateEventServer3.1", L"QOR Hart OPC Server 3",
     L"Hart OPC-DA & OPC-AE Server", L"LoopgateServerDB", L"COM1.Common.C033_ReadTransmitterVars.sfpDataValue0",
     L"COM1.Universal.C013_ReadTagDescriptorDate.strTag_Pck8"},
    {"busgate", L"QOR.BusgateServer3", L"QOR.BusgateEventServer3.1", L"QOR Modbus OPC Server 3",
     L"Modbus OPC-DA & OPC-AE Server", L"BusgateServerDB",
     L"GenericPort.GenericVeyra.sfp40195_MassFlowCutoffForDigitalOutputs",
     L"GenericPort.GenericVeyra.str40068_Tag_Str8"},
};

/// A program with a database of its own, registered for the test.
class Installation {
public:
    // The order matters: the environment and the configured database path must be in place before
    // the program runs for the first time, which is at /RegServer. The registry must outlive this
    // object, as the copied program and its database lie in the registry's folder.
    Installation(const TestRegistry& registry, const Program& program, bool simulated = true)
        : m_file(registry.folder() / program.name) {  // a copy, so that /proc tells it from others
        // Processes started later inherit this, so whatever they keep in the runtime directory
        // stays within the test's folder.
        setenv("XDG_RUNTIME_DIR", registry.folder().c_str(), 1);
        // The programs are expected beside the test's own executable, whatever the current
        // directory is.
        const auto built = std::filesystem::read_symlink("/proc/self/exe").parent_path() / program.name;
        std::filesystem::copy_file(built, m_file);
        const std::string database = m_file + ".db";
        std::filesystem::copy_file(DataSourceFile(program.database), database);
        CDatabase db;
        EXPECT_EQ(db.OpenFile(database), S_OK);
        // Done on the copy, so the source database keeps its own setting. The flag becomes 1 or 0
        // for every port at once.
        EXPECT_EQ(db.ExecuteSQL(Format(L"UPDATE Ports SET Simulate = %d", simulated)), S_OK);
        Set(program, L"Configuration", L"FileName", FromUtf8(database));
        EXPECT_EQ(Run("/RegServer"), 0);
    }
    // Interface pointers must be released before this runs, because it shuts COM down first. The
    // kill then catches a server that is still running, so none outlives its test. The check for 0
    // is vital: kill with pid 0 would hit the test's whole process group.
    ~Installation() {
        CoUninitialize();
        if (const pid_t pid = Find()) kill(pid, SIGKILL);
    }
    // Writes one named value below the program's own key, where the subkey is relative to that
    // key.
    static void Set(const Program& program, const CString& subkey, const wchar_t* name, const CString& value) {
        CRegKey(L"HKEY_LOCAL_MACHINE\\SOFTWARE\\QOR\\" + CString(program.key) + L"\\" + subkey).Set({{name, value}});
    }
    const std::string& GetFile() const { return m_file; }
    int Run(const char* argument) const { return RunToItsEnd(m_file, argument); }
    /// The server's process; 0 when there is none.
    pid_t Find() const {
        for (const auto& process : std::filesystem::directory_iterator("/proc")) {
            std::error_code gone;
            // Entries that aren't processes, and processes that can't be read, set the error code
            // and yield an empty path, which never equals m_file. The "self" entry leads to the
            // test's own executable, so its name doesn't reach stoi either.
            if (std::filesystem::read_symlink(process.path() / "exe", gone) == m_file)
                return std::stoi(process.path().filename());
        }
        return 0;
    }

private:
    const std::string m_file;
};

// Looks up the CLSID for the ProgID and has COM create the object. It uses EXPECT because ASSERT
// needs a function that returns void, so a failure here doesn't end the test; a caller that goes
// on to use the pointer should assert it first.
template <class I>
CComPtr<I> Create(const wchar_t* progID) {
    CLSID clsid;
    CComPtr<I> object;
    EXPECT_EQ(CLSIDFromProgID(progID, &clsid), S_OK);
    EXPECT_EQ(CoCreateInstance(clsid, &object), S_OK);
    return object;
}

class Programs : public testing::TestWithParam<Program> {
protected:
    // Must stay before m_program, which uses its folder while being built. Destruction runs the
    // other way round, so the server is gone before the registry is.
    TestRegistry m_registry;
    Installation m_program{m_registry, GetParam()};
};

// Follows the path of a data client: browse the item IDs, add all of them to an active group, wait
// for the callback to bring their values, then read two of them directly. The process ID taken at
// the start is compared again at the end.
TEST_P(Programs, ServesItsItems) {
    auto server = Create<IOPCServer>(GetParam().progID);
    ASSERT_TRUE(server);
    const pid_t pid = m_program.Find();
    ASSERT_NE(pid, 0);

    CComPtr<IOPCBrowseServerAddressSpace> browser;
    std::vector<CString> names;
    ASSERT_EQ(server->QueryInterface(&browser), S_OK);
    ASSERT_EQ(browser->BrowseOPCItemIDs(OPC_FLAT, L"", VT_EMPTY, OPC_READABLE, names), S_OK);
    EXPECT_GT(names.size(), 500u);

    CComPtr<IOPCItemMgt> group;
    // Accepts other success codes than S_OK, since an OPC server may grant a different update rate
    // from the one asked for.
    ASSERT_GE(server->AddGroup(L"All", true, 100, 1, nullptr, nullptr, 0, nullptr, nullptr, &group), S_OK);
    std::vector<OPCITEMDEF> definitions;
    for (const CString& name : names) definitions.push_back({L"", name});
    std::vector<OPCITEMRESULT> results;
    std::vector<HRESULT> errors;
    EXPECT_EQ(group->AddItems(definitions, results, errors), S_OK);
    CComPtr<IConnectionPointContainer> container;
    CComPtr<IConnectionPoint> point;
    CComPtr<Sink> sink;
    DWORD cookie = 0;
    CreateObject(&sink);
    group->QueryInterface(&container);
    ASSERT_EQ(container->FindConnectionPoint(IOPCDataCallback::iid, &point), S_OK);
    // The items are already in the active group, so subscribing now must bring a first value for
    // each of them without any read.
    ASSERT_EQ(point->Advise(sink, cookie), S_OK);
    EXPECT_TRUE(sink->Wait(names.size(), 30000)) << sink->items;

    CComPtr<IOPCSyncIO> io;
    group->QueryInterface(&io);
    const OPCITEMDEF both[] = {{L"", GetParam().number}, {L"", GetParam().text}};
    results.clear();
    ASSERT_EQ(group->AddItems(both, results, errors), S_OK);
    const OPCHANDLE handles[] = {results[0].hServer, results[1].hServer};
    std::vector<OPCITEMSTATE> states;
    // Reads from the device, not the cache. A simulated port answers with zero and with empty
    // text.
    EXPECT_EQ(io->Read(OPC_DS_DEVICE, handles, states, errors), S_OK);
    EXPECT_EQ(states[0].vDataValue, VARIANT(0.f));
    EXPECT_EQ(states[1].vDataValue, VARIANT(L""));

    // The data server is still held here, so its running process has to serve the event class too
    // instead of a second one being started.
    EXPECT_TRUE(Create<IOPCEventServer>(GetParam().eventProgID));
    EXPECT_EQ(m_program.Find(), pid);  // one process for all
}

TEST_P(Programs, RegistersUnderItsOwnNames) {
    // An empty value name reads the key's default value, which is where COM keeps names, CLSIDs
    // and server paths.
    const auto text = [](const CString& key) { return CRegKey(L"HKEY_CLASSES_ROOT\\" + key).GetText(L""); };
    const CString progID = GetParam().progID;
    EXPECT_EQ(text(progID), GetParam().displayName);
    const auto clsid = text(progID + L".1\\CLSID");
    ASSERT_TRUE(clsid);
    EXPECT_EQ(text(L"CLSID\\" + *clsid + L"\\LocalServer32"), FromUtf8(m_program.GetFile()));
    // Registration used a slash and capitals, this uses a dash and small letters; the program has
    // to take both forms.
    ASSERT_EQ(m_program.Run("-unregserver"), 0);
    EXPECT_FALSE(text(progID));
}

// The empty prefix and the program's name give test names such as
// Programs.ServesItsItems/loopgate.
INSTANTIATE_TEST_SUITE_P(, Programs, testing::ValuesIn(kPrograms), [](const auto& p) { return p.param.name; });

// Both programs in turn talk to the same transmitter, with simulation switched off. Each is
// pointed at COM1 and at address 3 by writing to its own control items, as a client would, and
// then has to read the tag from the line.
TEST(AllPrograms, TalkToATransmitter) {
    const TestRegistry registry;
    const Transmitter transmitter({.pollingAddress = 3, .slaveAddress = 3});
    // One row for each program, in the order of kPrograms, because the loop pairs them by index.
    const std::vector<std::pair<const wchar_t*, VARIANT>> settings[] = {
        {{L"COM1.Control.SC256_SerialPort.strFileName_Str4", L"COM1"},
         {L"COM1.Control.SC256_SerialPort.dwBaudRate", 38400},
         {L"COM1.Control.SC257_DevicePolling.strPollAddress_Str15", L"3"},
         {L"COM1.Control.SC257_DevicePolling.byShortAddress", 3}},
        {{L"GenericPort.Control_SerialPort.strFileName_Str4", L"COM1"},
         {L"GenericPort.Control_DevicePolling.strPollAddress_Str15", L"3"},
         {L"GenericPort.Control_DevicePolling.wAddress", 3}}};
    for (int i = 0; const Program& p : kPrograms) {
        SCOPED_TRACE(p.name);
        const Installation program(registry, p, false);
        // Maps COM1 to the transmitter's port before the server is created, so the name is valid
        // when the settings below select it.
        CRegKey(kPortsKey).Set({{L"COM1", FromUtf8(transmitter.port())}});
        // Declared after the installation, as are the group and its interfaces, so they are
        // released before its destructor shuts COM down.
        const auto server = Create<IOPCServer>(p.progID);
        CComPtr<IOPCItemMgt> group;
        ASSERT_GE(server->AddGroup(L"", false, 1000, 1, nullptr, nullptr, 0, nullptr, nullptr, &group), S_OK);
        CComPtr<IOPCSyncIO> io;
        group->QueryInterface(&io);
        std::vector<OPCITEMRESULT> results;
        std::vector<HRESULT> errors;
        const auto handle = [&](const wchar_t* item) {
            const OPCITEMDEF definition[] = {{L"", item}};
            EXPECT_EQ(group->AddItems(definition, results, errors), S_OK);
            return results.at(0).hServer;
        };
        // Each setting is written by a call of its own, in table order, so the port is named
        // before the address is set.
        for (const auto& [item, value] : settings[i++])
            EXPECT_EQ(io->Write(std::vector{handle(item)}, std::vector{value}, errors), S_OK) << ToUtf8(item);
        std::vector<OPCITEMSTATE> states;
        EXPECT_EQ(io->Read(OPC_DS_DEVICE, std::vector{handle(p.text)}, states, errors), S_OK);
        // Only the first six characters count, so whatever fills the rest of the field doesn't
        // matter.
        EXPECT_EQ(states.at(0).vDataValue.bstrVal.substr(0, 6), L"FT-101");
    }
}

TEST(AllPrograms, EndWhenTheirLastClientHasLeft) {
    const TestRegistry registry;
    std::vector<pollfd> processes;
    // Declared before the clients, so that even after a failed assertion the clients are released
    // first.
    std::vector<std::unique_ptr<Installation>> programs;
    std::vector<CComPtr<IOPCServer>> clients;
    for (const Program& p : kPrograms) {
        programs.push_back(std::make_unique<Installation>(registry, p));
        clients.push_back(Create<IOPCServer>(p.progID));
        const pid_t pid = programs.back()->Find();
        ASSERT_NE(pid, 0);
        // A pidfd becomes readable when its process ends. Opened while the process is known to
        // live, it can't come to mean another one that gets the same number later.
        processes.push_back({int(syscall(SYS_pidfd_open, pid, 0)), POLLIN, 0});
    }
    // Drops the last reference to each server. The installations are still alive, so nothing has
    // killed the processes and they must end by themselves.
    clients.clear();
    for (pollfd& process : processes) {
        // A result of 1 means the process has ended; 0 would mean that 30 seconds passed with it
        // still running.
        EXPECT_EQ(poll(&process, 1, 30000), 1);
        close(process.fd);
    }
}
}  // namespace
