#include "platform/com/opctypes.h"
#include "server/hart/loopgate.h"
#include "tests/server/hart/hartdatabase.h"
#include "tests/server/hart/peer.h"

using namespace std::chrono_literals;

TEST(HartPorts, AreServedSideBySide) {
    std::mutex guard;
    std::condition_variable changed;
    int asked = 0;
    const auto transmitter = [&](BYTE number) {
        return [&, number](const HartFrameRecord& request) {
            if (request.command != 3) return AnswerIdentification(request, number);
            std::unique_lock held(guard);
            ++asked;
            changed.notify_all();
            const bool both = changed.wait_for(held, 10s, [&] { return asked == 2; });
            return both ? Reply(request, {number}) : Bytes();
        };
    };
    Peer first{L"COM1", transmitter(1)}, second{L"COM2", transmitter(2)};
    SetPortFile(L"COM3", "/dev/ttyNothing");
    CLoopgateSerialIO::replyTime = 10000;

    HartDatabase database;
    for (int port = 1; port <= 3; ++port) {
        database.Add(L"Ports", Format(L"%d,0,'Line%d',0,0,1,'COM%d',38400,8,0,1,1", port, port, port));
        database.Add(L"Devices", Format(L"%d,%d,'Device'", 10 + port, port));
        database.Add(L"Commands", Format(L"%d,%d,'C003',0,0,3,0,0,1,1", 100 + port, 10 + port));
        database.AddField(1000 + port, 100 + port, {L"byNumber"});
    }
    CLoopgateConfiguration configuration;
    ASSERT_EQ(configuration.Load(database.db), S_OK);
    CLoopgateScanner scanner;
    scanner.SetConfiguration(configuration);
    std::vector<COPCItem> items(3);
    for (int port = 1; port <= 3; ++port)
        ASSERT_EQ(configuration.GetAddressSpace()->GetTag(Format(L"Line%d.Device.C003.byNumber", port),
                                                          items[std::size_t(port - 1)].tag),
                  S_OK);

    std::vector<OPCITEMSTATE> states;
    std::vector<HRESULT> errors;
    EXPECT_EQ(ReadDevice(scanner, items, states, errors), S_OK);
    EXPECT_EQ(states[0].vDataValue, VARIANT(std::int16_t(1)));
    EXPECT_EQ(states[1].vDataValue, VARIANT(std::int16_t(2)));
    EXPECT_EQ(states[2].wQuality, OPC_QUALITY_COMM_FAILURE);  // a port without a line holds nobody up
    scanner.Stop();
}
