/*
 * Checks how connection settings pass from the stored profile, through the rules of the chosen
 * protocol, to the parameters handed to the server, and how the connect screen and the device
 * search act on the same rules. The plain tests work on ConnectionSettings directly, with a
 * TestRegistry standing wherever the profile is read or written. The others drive the program
 * itself, or a search against a server that records its writes. ApplyProtocol belongs after a
 * change of protocol: it fits the line to the new protocol, and GetParameters then turns the
 * choices into numbers.
 */
#include "client/shell/screen/screens.h"
#include "client/views/connect/connect.h"
#include "client/views/connect/connectionsettings.h"
#include "client/views/connect/devicesearch.h"
#include "platform/base/queue.h"
#include "platform/base/registry.h"
#include "tests/client/shell/program.h"
#include <algorithm>
#include <fstream>

using namespace ConnectDialog;

TEST(ConnectionSettings, OnlyWhatTheDialogOffersIsTakenFromTheProfile) {
    const TestRegistry registry;
    EXPECT_EQ(ConnectionSettings::Load().address, 111);
    // The path and the 77 are not choices of the dialog, so both give way to defaults. The
    // protocol is valid and stays, and the tag is cut to its first eight characters.
    WriteProfile(L"Comm", {{L"Port", L"../../etc/passwd"},
                           {L"BaudRate", DWORD(77)},
                           {L"Protocol", DWORD(HartBell202)},
                           {L"DeviceTag", L"123456789"}});
    const ConnectionSettings loaded = ConnectionSettings::Load();
    EXPECT_EQ(loaded.port, L"COM1");
    // ApplyProtocol has not run on the loaded settings, so this is the default speed and not yet
    // the 1200 that HartBell202 brings.
    EXPECT_EQ(loaded.GetParameters().baudRate, 38400);
    EXPECT_EQ(loaded.protocol, HartBell202);
    EXPECT_EQ(loaded.tag, L"12345678");

    ConnectionSettings changed = loaded;
    changed.port = L"COM3";
    changed.rtsToggle = 1;
    EXPECT_TRUE(changed.Save());
    EXPECT_EQ(ConnectionSettings::Load().port, L"COM3");
    EXPECT_EQ(ConnectionSettings::Load().rtsToggle, 1);
}

TEST(ConnectionSettings, TheFirstStartProposesAnAdapterThatIsPluggedIn) {
    const TestRegistry registry;
    const std::filesystem::path root = registry.folder() / "root", adapter = root / "dev/ttyUSB0";
    std::filesystem::create_directories(root / "dev");
    std::filesystem::create_directories(root / "sys/class/tty/ttyS0");
    // ttyS0 stands for a built-in port. With no adapter there yet the proposal is COM1; once
    // ttyUSB0 exists it is listed as COM2 and is preferred.
    std::ofstream(root / "sys/class/tty/ttyS0/type") << 4;
    EXPECT_EQ(ConnectionSettings::Load(root).port, L"COM1");
    std::ofstream{adapter};
    std::filesystem::last_write_time(adapter, std::filesystem::file_time_type::clock::now() - std::chrono::minutes(1));
    EXPECT_EQ(ConnectionSettings::Load(root).port, L"COM2");
    EXPECT_EQ(ProposePort(ListPorts(root), L"COM1"), L"COM2") << "also when it is plugged in later";
    // A port stored in the profile outranks the proposal, even while the adapter is still plugged
    // in.
    WriteProfile(L"Comm", {{L"Port", L"COM1"}});
    EXPECT_EQ(ConnectionSettings::Load(root).port, L"COM1");
    EXPECT_EQ(ProposePort(ListPorts(root), L"COM1"), L"COM1");
}

TEST(ConnectionSettings, TheServerIsToldWhatTheProtocolNeeds) {
    const struct {
        int protocol, mode, writeMode, baudRate, parity;
    } cases[] = {
        {ModbusRtu, 1, -1, 9600, 2}, {ModbusAscii, 0, -1, 9600, 2}, {ServicePort, 1, -1, 38400, 0},
        {HartRs485, 0, -1, 9600, 2}, {HartBell202, 0, 1, 1200, 1},
    };
    for (const auto& c : cases) {
        ConnectionSettings s;
        // Each protocol starts from the same choices. Those that keep the user's line turn index 3
        // into 9600, parity into 2 and stop bits into 2; ServicePort and HartBell202 replace all
        // three. rtsToggle is set throughout but reaches writeMode for HartBell202 alone.
        s.protocol = c.protocol, s.baudRate = 3, s.parity = 2, s.stopBits = 1, s.master = 0, s.rtsToggle = 1;
        s.ApplyProtocol();
        const ConnectParameters p = s.GetParameters();
        EXPECT_EQ(p.mode, c.mode) << c.protocol;
        EXPECT_EQ(p.writeMode, c.writeMode) << c.protocol;
        EXPECT_EQ(p.baudRate, c.baudRate) << c.protocol;
        EXPECT_EQ(p.parity, c.parity) << c.protocol;
        EXPECT_EQ(p.stopBits, c.baudRate == 9600 ? 2 : 0) << c.protocol;
    }
    ConnectionSettings byTag;
    byTag.protocol = HartRs485, byTag.addressType = 1, byTag.tag = L"FT-101";
    // Addressing by tag sends -1 as the address, whatever number the settings hold.
    EXPECT_EQ(byTag.GetParameters().address, -1);
    EXPECT_EQ(byTag.GetParameters().tag, L"FT-101");
}

TEST(ConnectionSettings, TheUsersLineOutlastsAProtocolThatHasItsOwn) {
    const TestRegistry registry;
    for (const int protocol : {ServicePort, HartBell202}) {
        ConnectionSettings s;
        s.baudRate = 3, s.parity = 2, s.stopBits = 1;
        s.ApplyProtocol();
        // The second round goes from one protocol with a line of its own straight to another. The
        // 38400 of the first must not be remembered as the user's choice, and saving and loading
        // must not lose that choice either.
        for (const int chosen : {int(ServicePort), protocol}) s.protocol = chosen, s.ApplyProtocol();
        EXPECT_TRUE(s.Save());
        s = ConnectionSettings::Load();
        s.ApplyProtocol();
        s.protocol = ModbusRtu;
        s.ApplyProtocol();
        EXPECT_TRUE(s.baudRate == 3 && s.parity == 2 && s.stopBits == 1) << protocol;
    }
}

TEST_F(ProgramTest, TheProtocolDecidesWhatCanBeChosen) {
    OpenScreen(L"Connect");
    Screen s{*app.GetMainFrame().GetActiveView()};
    EXPECT_EQ(UnknownIds(s.w), std::vector<int>{ID_HELP});  // a menu command
    EXPECT_EQ(s.text(Address), L"111");
    const struct {
        int protocol;
        const wchar_t* address;
        std::vector<int> free;  // of those below
    } cases[] = {
        {ServicePortButton, L"111", {}},
        {ModbusAsciiButton, L"111", {Baud1200, ParityOdd, Poll, Address}},
        {HartBell202Button, L"0", {SecondaryMaster, Poll, Address, ByTag, RtsToggle}},
        {HartRs485Button, L"0", {Baud1200, ParityOdd, SecondaryMaster, Poll, Address, ByTag}},
        {ModbusRtuButton, L"1", {Baud1200, ParityOdd, Poll, Address}},
    };
    const CRect connect = s.w.GetDlgItem(Connect)->GetWindowRect();
    for (const auto& c : cases) {
        s.click(c.protocol);
        EXPECT_EQ(s.w.GetDlgItem(Connect)->GetWindowRect(), connect) << c.protocol;
        std::vector<int> free;
        for (const int id : {Baud1200, ParityOdd, SecondaryMaster, Poll, Address, ByTag, Tag, RtsToggle})
            if (s.enabled(id)) free.push_back(id);
        EXPECT_EQ(free, c.free) << c.protocol;
        EXPECT_EQ(s.text(Address), c.address) << c.protocol;
    }
    for (const wchar_t* address : {L"", L"1o", L"70000"}) {
        s.click(ModbusRtuButton);
        s.type(Address, address);
        s.click(HartBell202Button);
        EXPECT_TRUE(s.w.Item<CButton>(Baud1200)->GetCheck()) << "its line, whatever the address";
        // An empty address is passed over in silence, while one that can't be read or is too large
        // brings a single message.
        EXPECT_EQ(TakeMessages().size(), address[0] ? 1u : 0u);
    }
    s.click(HartRs485Button);
    s.click(ByTag);
    EXPECT_TRUE(s.enabled(Tag));
    EXPECT_FALSE(s.enabled(Address) || s.enabled(Poll));
    s.click(ModbusRtuButton);
    EXPECT_TRUE(s.enabled(Address)) << "Modbus has no tags";
    s.click(Cancel);
    RunPending();
    EXPECT_FALSE(app.GetMainFrame().GetActiveView());
}

TEST_F(ProgramTest, ASearchOverAModemGoesRoundAgainIfItFoundNobody) {
    const CString address = L"COM1.Control.SC257_DevicePolling.strPollAddress_Str15";
    const struct {
        int baudRate;
        HRESULT answer;
        // One round asks 16 poll addresses. Only a search at 1200 baud that got no answer makes a
        // second one, hence 32.
        int asked;
    } cases[] = {{1200, E_FAIL, 32}, {1200, S_OK, 16}, {38400, E_FAIL, 16}};
    const HWND listener = RegisterWindow();
    for (const auto& c : cases) {
        GetProxyServer().SetServer(server);
        server->SetResults(address, c.answer, S_OK);
        // Drops what was written before the search, so that the count below covers this case
        // alone.
        server->TakeWrites();
        DeviceSearch search;
        search.StartSearch({.hart = true, .baudRate = c.baudRate}, listener);
        CEvent().LockOrMessage(20000, DeviceSearch::Ended, DeviceSearch::Ended);
        MSG ended;
        // Takes the message out of the queue; left there, it would end the wait of the next case
        // at once.
        EXPECT_TRUE(PeekMessage(&ended, listener, DeviceSearch::Ended, DeviceSearch::Ended, true));
        const auto writes = server->TakeWrites();
        EXPECT_EQ(std::ranges::count_if(writes, [&](auto& write) { return write.contains(address); }), c.asked);
    }
    UnregisterWindow(listener);
}
