/*
 * Runs CSerialPort against a pseudo-terminal: bytes in both directions, waiting, grouped settings,
 * loss of the line and exclusive use. The fixture puts a terminal under COM7 and opens the port on
 * it before each test, so the terminal has to be the first member. Tests that need a second line
 * register COM8 themselves.
 */
#include "tests/server/core/terminal.h"
#include <gmock/gmock.h>
#include <sys/ioctl.h>
#include <thread>

using testing::ElementsAre;
using namespace std::chrono_literals;

namespace {
constexpr BYTE kFive[] = {1, 2, 3, 4, 5};

struct SerialPort : testing::Test {
    Terminal far{L"COM7"};
    CSerialPort port;
    void SetUp() override { ASSERT_EQ(port.Open(L"COM7:"), S_OK); }
    std::vector<BYTE> Read(std::size_t size) {
        std::vector<BYTE> buffer(size);
        DWORD count = 0;
        EXPECT_EQ(port.Read(buffer, count), S_OK);
        buffer.resize(count);
        return buffer;
    }
};
}  // namespace

TEST_F(SerialPort, CarriesBytesBothWays) {
    const BYTE all[] = {0x00, 0x03, 0x0A, 0x0D, 0x11, 0x13, 0x7F, 0xFF};  // what a terminal would like to interpret
    DWORD written = 0;
    ASSERT_EQ(port.Write(all, written), S_OK);
    EXPECT_THAT(far.Receive(8), testing::ElementsAreArray(all));
    far.Send(all);
    // Read takes what is there and doesn't wait for a full buffer, so all 8 bytes must have come
    // first. With nothing left it still succeeds, with a count of 0.
    ASSERT_EQ(port.WaitForInput(8, 10000), S_OK);
    EXPECT_THAT(Read(100), testing::ElementsAreArray(all));
    EXPECT_THAT(Read(100), ElementsAre());
}

TEST_F(SerialPort, WaitsForInputOrForACall) {
    far.Send({kFive, 2});
    EXPECT_EQ(port.WaitForInput(3, 5), S_FALSE);
    // The thread may call Wake before the wait below begins. Such a call must not be lost, or the
    // endless wait would never return.
    std::thread caller([&] { port.Wake(); });
    EXPECT_EQ(port.WaitForInput(3, INFINITE), S_FALSE);
    caller.join();
    port.Purge(PURGE_RXCLEAR);
    EXPECT_EQ(port.GetInQueueBytes(), 0u);
}

TEST_F(SerialPort, AppliesSettingsAtTheEnd) {
    port.BeginDCB();
    port.BeginDCB();
    port.SetBaudRate(38400);
    port.SetParity(ODDPARITY);
    // Begin and End nest: the inner End applies nothing, so the rate is still 1200 until the outer
    // one.
    EXPECT_EQ(port.EndDCB(), S_OK);
    EXPECT_EQ(port.GetBaudRate(), 1200u);
    EXPECT_EQ(port.EndDCB(), S_OK);
    EXPECT_EQ(port.GetBaudRate(), 38400u);
    // A character takes 11 bits here, the parity bit among them: 11 / 38400 is about 0.29 ms.
    EXPECT_DOUBLE_EQ(port.CharacterTime(), 11.0 / 38400);

    port.BeginDCB();
    port.SetBaudRate(1234);
    EXPECT_EQ(port.EndDCB(), E_FAIL);
    EXPECT_EQ(port.GetBaudRate(), 38400u);
    EXPECT_NE(port.GetLastError(), 0u);
}

TEST_F(SerialPort, ALostLineFailsAtOnceAndComesBack) {
    std::thread adapter([&] { far.PullOut(); });
    // A lost line gives E_FAIL, where a mere timeout would give S_FALSE.
    EXPECT_EQ(port.WaitForInput(1, 60000), E_FAIL);
    adapter.join();
    DWORD written = 0;
    EXPECT_EQ(port.Write(kFive, written), E_FAIL);
    EXPECT_EQ(port.Reopen(), E_FAIL);
    Terminal again{L"COM7"};
    EXPECT_EQ(port.Reopen(), S_OK);
    EXPECT_EQ(port.Write(kFive, written), S_OK);
    EXPECT_THAT(again.Receive(5), testing::ElementsAreArray(kFive));
}

TEST_F(SerialPort, AnAdapterMayComeLater) {
    CSerialPort other;
    SetPortFile(L"COM8", "/dev/ttyNothing");
    EXPECT_EQ(other.Open(L"COM8"), E_FAIL);
    // The failed Open has still left its name and settings behind: the rate is accepted without a
    // line, and Reopen applies it once COM8 leads to a terminal.
    other.BeginDCB();
    other.SetBaudRate(38400);
    EXPECT_EQ(other.EndDCB(), S_OK);
    EXPECT_EQ(other.Reopen(), E_FAIL);
    Terminal adapter{L"COM8"};
    EXPECT_EQ(other.Reopen(), S_OK);
    EXPECT_EQ(other.GetBaudRate(), 38400u);
    DWORD written = 0;
    EXPECT_EQ(other.Write(kFive, written), S_OK);
    EXPECT_THAT(adapter.Receive(5), testing::ElementsAreArray(kFive));
    EXPECT_EQ(other.Close(), S_OK);
    EXPECT_EQ(other.Reopen(), E_FAIL);  // closed is closed
}

TEST_F(SerialPort, OpensOnlyTerminalsUnderPortNamesAndAlone) {
    CSerialPort other;
    EXPECT_EQ(other.Open(L"COM7"), E_FAIL);  // taken
    // This file can be opened but is no terminal, so the name must be refused.
    SetPortFile(L"COM8", "/dev/null");
    for (const wchar_t* name : {L"COM8", L"COM9", L"/dev/ptmx", L"COM7/../x", L"COM", L"COM0", L""})
        EXPECT_EQ(other.Open(name), E_FAIL) << ToUtf8(name);
    SetPortFile(L"COM8", "");
    EXPECT_EQ(port.Close(), S_OK);
    EXPECT_EQ(other.Open(L"com7"), S_OK);
}

TEST_F(SerialPort, AKilledServerWouldLeaveItsLineToTheNext) {
    // Starts as 1 so that a failed open or ioctl fails the test too. Root may open an exclusive
    // line, which is why the flag itself is asked for.
    int isExclusive = 1;
    const int line = open(far.Name(), O_RDWR | O_NOCTTY | O_CLOEXEC);
    ioctl(line, TIOCGEXCL, &isExclusive);
    close(line);
    EXPECT_FALSE(isExclusive) << "only root could open it";
}
