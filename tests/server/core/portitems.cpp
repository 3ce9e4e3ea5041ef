/*
 * Writes and reads single settings of a serial port by selector and checks that a refused value
 * leaves the old one in force. The terminals are made first, because Connect can only open a name
 * that already leads to one. Both tests then work on one connected port, with a node supplying the
 * settings it starts from.
 */
#include "platform/opc/node.h"
#include "server/core/portitems.h"
#include "tests/server/core/terminal.h"
#include <array>
#include <gtest/gtest.h>
#include <optional>

namespace {
struct Node : COPCSerialPort {
    Node() {
        m_baudRate = 1200;
        m_byteSize = 8;
        m_parityScheme = ODDPARITY;
    }
};
}  // namespace

TEST(PortItems, TakeOnlyWhatThePortCanDo) {
    Terminal first{L"COM1"}, second{L"COM2"};
    CSerialPort port;
    Node node;
    ASSERT_EQ(port.Connect(node, L"COM1"), S_OK);

    // The rows run in order on the same port, so each starts from what the rows before it left.
    // After a refusal readBack is the last accepted value: 57600 fails and 38400 stays.
    const struct {
        WORD selector;
        VARIANT value;
        HRESULT result;
        VARIANT readBack;
    } cases[] = {{PortBaudRate, 38400, S_OK, 38400},
                 {PortBaudRate, 57600, E_FAIL, 38400},
                 {PortParity, 2, S_OK, 2},
                 {PortParity, 3, E_FAIL, 2},
                 {PortByteSize, 7, S_OK, 7},
                 {PortByteSize, 9, E_FAIL, 7},
                 {PortStopBits, 2, S_OK, 2},
                 {PortStopBits, -1, E_FAIL, 2},
                 {PortFileName, L"/dev/tty", E_FAIL, L"COM1"},
                 {PortFileName, L"COM2", S_OK, L"COM2"},
                 {PortBaudRate, 1200, S_OK, 1200}};  // the node's settings came back with the new name
    for (const auto& c : cases) {
        EXPECT_EQ(WritePortItem(port, node, c.selector, c.value), c.result) << c.selector;
        VARIANT value;
        EXPECT_TRUE(ReadPortItem(port, c.selector, value));
        EXPECT_EQ(value, c.readBack) << c.selector;
    }
    VARIANT value;
    EXPECT_FALSE(ReadPortItem(port, 5, value));
    EXPECT_EQ(WritePortItem(port, node, 5, 1), E_FAIL);
}

TEST(PortItems, APortThatIsThereIsNotOpenedAgain) {
    struct : CSerialPort {
        int opened = 0;
        void OnOpened() override { ++opened; }
    } port;
    Node node;
    std::optional<Terminal> far{L"COM1"};
    ASSERT_EQ(port.Connect(node, L"COM1"), S_OK);
    ASSERT_EQ(WritePortItem(port, node, PortBaudRate, 38400), S_OK);
    // Naming the port that is already open succeeds without a second OnOpened, yet the node's 1200
    // baud replaces the 38400 set just before.
    EXPECT_EQ(WritePortItem(port, node, PortFileName, L"COM1"), S_OK);
    EXPECT_EQ(port.opened, 1);
    EXPECT_EQ(port.GetBaudRate(), 1200u);

    far.reset();  // the adapter was pulled out and comes back
    far.emplace(L"COM1");
    EXPECT_EQ(WritePortItem(port, node, PortFileName, L"COM1"), S_OK);
    EXPECT_EQ(port.opened, 2);
    DWORD written = 0;
    EXPECT_EQ(port.Write(std::array<BYTE, 1>{7}, written), S_OK);
    // Only the byte's arrival at the new terminal shows that the port let go of the old line.
    EXPECT_EQ(far->Receive(1), std::vector<BYTE>{7});
}
