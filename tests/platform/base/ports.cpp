/*
 * Checks how serial devices get COM names and keep them, on a made-up file tree. Plug and
 * UnplugAll change the devices under the root, and Shown lists the names that ListPorts gives
 * them. Names are remembered in the test's registry between listings, so the order of the calls
 * matters.
 */
#include "platform/base/ports.h"
#include "tests/registry.h"
#include <gtest/gtest.h>

namespace fs = std::filesystem;

namespace {
/// A machine with one built-in port, at COM2.
class Ports : public testing::Test {
protected:
    void SetUp() override {
        fs::create_directories(byId);
        for (const auto& [port, type] : {std::pair("ttyS0", 0), {"ttyS1", 4}}) {
            fs::create_directories(root / "sys/class/tty" / port);
            std::ofstream(root / "sys/class/tty" / port / "type") << type;
        }
    }
    void Plug(const std::string& device, const std::string& id = {}) {
        std::ofstream(root / "dev" / device).flush();
        fs::last_write_time(root / "dev" / device, fs::file_time_type::clock::now() - std::chrono::minutes(1));
        // The link is relative and climbs from serial/by-id back to dev.
        if (!id.empty()) fs::create_symlink("../../" + device, byId / id);
    }
    void UnplugAll() {
        fs::remove_all(root / "dev");
        // The folder of ids lay inside dev and went with it; Plug needs it again for its links.
        fs::create_directories(byId);
    }
    std::string Shown() {
        std::string all;
        for (const SerialPortName& p : ListPorts(root))
            if (!p.device.empty()) all += ToUtf8(p.name + L"=" + p.device + L" ");
        return all;
    }
    const TestRegistry registry;
    const fs::path root = registry.folder(), byId = root / "dev/serial/by-id";
};
}  // namespace

TEST_F(Ports, AnAdapterKeepsItsNameWhereverItIsPluggedIn) {
    Plug("ttyUSB0", "modem");
    Plug("ttyACM0");
    Plug("ttyAMA0");
    Plug("tty7");
    // COM2 belongs to the built-in port, so the adapters go around it.
    EXPECT_EQ(Shown(), "COM1=ttyUSB0 COM2=ttyS1 COM3=ttyACM0 COM4=ttyAMA0 ");
    UnplugAll();
    Plug("ttyUSB0", "converter");
    // Same device file, but another id: it gets COM5, as COM1, COM3 and COM4 stay with the absent
    // adapters.
    EXPECT_EQ(Shown(), "COM2=ttyS1 COM5=ttyUSB0 ");
    Plug("ttyUSB1", "modem");
    EXPECT_EQ(Shown(), "COM1=ttyUSB1 COM2=ttyS1 COM5=ttyUSB0 ");
    EXPECT_EQ(PortFile(L"COM1"), byId / "modem");
    EXPECT_EQ(PortFile(L"COM2"), "/dev/ttyS1");
}

TEST_F(Ports, TheOwnersEntryStaysAndAbsentAdaptersMakeRoomOnlyAtLast) {
    CRegKey(kPortsKey).Set({{L"COM1", CString(L"/nowhere/line")}});
    for (const std::string n : {"0", "1", "2", "3", "4", "5"}) Plug("ttyUSB" + n, "old" + n);
    // Listing is what hands out the names, so the old adapters must be listed once before they go.
    Shown();
    UnplugAll();
    Plug("ttyUSB0", "old0");
    Plug("ttyUSB1", "new");
    // The six old adapters had COM3 to COM8. The new one finds no free number and takes COM4, the
    // lowest whose adapter is absent.
    EXPECT_EQ(Shown(), "COM2=ttyS1 COM3=ttyUSB0 COM4=ttyUSB1 ");
}
