#include "tests/client/devicetest.h"
#include <clocale>

namespace {
using Connecting = DeviceTest;
const CString kTag = L"COM1.Universal.C013_ReadTagDescriptorDate.strTag_Pck8";
using Written = std::vector<std::pair<CString, VARIANT>>;

Written Order(const std::vector<FakeServer::Written>& writes) {  // without the port's branch
    Written all;
    for (const auto& write : writes)
        for (const auto& [id, value] : write) all.emplace_back(id.substr(id.rfind(L'.') + 1), value);
    return all;
}
}  // namespace

TEST_F(Connecting, SettingsAreWrittenInOrderAndOnlyThoseThatAreGiven) {
    server->Set(kTag, VARIANT(L"FT-101"));
    ConnectParameters p{.hart = true,
                        .address = 5,
                        .port = L"COM2",
                        .baudRate = 1200,
                        .parity = 1,
                        .stopBits = 0,
                        .mode = 1,
                        .writeMode = 0};
    EXPECT_EQ(GetProxyServer().ConnectDevice(p), 0u);
    EXPECT_EQ(Order(server->TakeWrites()), (Written{{L"strFileName_Str4", VARIANT(L"COM2")},
                                                    {L"dwBaudRate", VARIANT(1200)},
                                                    {L"byByteSize", VARIANT(std::int16_t(8))},
                                                    {L"byParityCode", VARIANT(1)},
                                                    {L"byStopBitsCode", VARIANT(0)},
                                                    {L"byTxModeCode", VARIANT(1)},
                                                    {L"byWriteMode", VARIANT(0)},
                                                    {L"strPollAddress_Str15", VARIANT(L"5")},
                                                    {L"byShortAddress", VARIANT(5)}}));
    EXPECT_EQ(session.GetTag(), L"FT-101");
    EXPECT_TRUE(server->GetGroups().empty());

    server->Set(L"GenericPort.GenericVeyra.str40068_Tag_Str8", VARIANT(L"FT-102"));
    EXPECT_EQ(GetProxyServer().ConnectDevice({.mode = 0, .writeMode = 1}), 0u);
    EXPECT_EQ(Order(server->TakeWrites()),
              (Written{{L"wByteSize", VARIANT(std::int16_t(7))}, {L"wTxModeCode", VARIANT(0)}}));
}

TEST_F(Connecting, ByTagTheDeviceOfThatTagHasToAnswer) {
    std::setlocale(LC_CTYPE, "tr_TR.UTF-8");  // where it is installed, "i" isn't the small "I"
    const ConnectParameters p{.hart = true, .byTag = true, .tag = L"fit-101"};
    server->Set(kTag, VARIANT(L"FIT-101  "));
    EXPECT_EQ(GetProxyServer().ConnectDevice(p), 0u);
    EXPECT_EQ(Order(server->TakeWrites()),
              (Written{{L"strTag_Str8", VARIANT(L"fit-101")}, {L"byShortAddress", VARIANT(0)}}));
    std::setlocale(LC_CTYPE, "C");
    server->Set(kTag, VARIANT(L"FT-102"));
    EXPECT_EQ(GetProxyServer().ConnectDevice(p), QOR_E_SERIAL_PORT_OPEN_FAILED);
    server->SetResults(L"COM1.Control.SC257_DevicePolling.strTag_Str8", S_OK, E_FAIL);
    EXPECT_EQ(GetProxyServer().ConnectDevice(p), QOR_E_SERIAL_PORT_OPEN_FAILED);
}

TEST_F(Connecting, WithoutAnItemOrAServerNothingHappens) {
    VARIANT value(7);
    EXPECT_EQ(GetProxyServer().ReadItem(L"", value), 1u);
    EXPECT_EQ(value, VARIANT(7));
    EXPECT_EQ(GetProxyServer().Disconnect(), 0u);
    EXPECT_EQ(GetProxyServer().Disconnect(), QOR_E_NOT_CONNECTED_TO_SERVER);
    EXPECT_EQ(GetProxyServer().ReadItem(L"x", value), QOR_E_OPC_CALL_FAILED);
}
