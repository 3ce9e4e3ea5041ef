/*
 * Checks what the client makes of a transmitter's registers over Modbus: its model, revision,
 * core, fault status and byte order of floats. A test puts values or bad qualities into the fake
 * server, lets the session identify the device, in most tests reads its data too, and then
 * compares what session and transmitter report.
 */
#include "client/device/group/item.h"
#include "tests/client/connectedtest.h"
#include <bit>

namespace {
struct ModbusGroups : ConnectedTest {
    void Set(const wchar_t* item, int value, WORD quality = OPC_QUALITY_GOOD) {
        server->Set(CString(L"GenericPort.GenericVeyra.") + item, VARIANT(value), quality);
    }
    // The version number is ten times the revision, so 45 is told as 45 and as 450.
    void Device(int type, int revision) {
        Set(L"wnc40120_DeviceTypeCode", type);
        Set(L"w31199_TransmitterSoftwareRevision", revision);
        Set(L"w31200_TransmitterSoftwareVersionNumber", revision * 10);
    }
};
}  // namespace

TEST_F(ModbusGroups, ATransmitterThatLacksARegisterIsStillConnected) {
    Device(37, 45);
    // Two registers that answer with bad quality must not stop the connection; at the end of the
    // test the same is tried with the device type, and there identification has to fail.
    Set(L"w45005_CEQNumber", 0, OPC_QUALITY_BAD);
    Set(L"w42801_TriggerStatusCode", 0, OPC_QUALITY_BAD);
    Set(L"b00072_EnableAPI2540", 1);
    Set(L"wbf45000_FeatureKeyCode", 0x20);
    ASSERT_EQ(Identify(), 0u);
    ASSERT_EQ(session.GetTransmitter()->ReadDeviceData(), 0u);
    EXPECT_EQ(Options(), L"3 5");
    EXPECT_EQ(session.GetTransmitter()->GetRevisionText(), L"4.50");
    Set(L"wnc40120_DeviceTypeCode", 0, OPC_QUALITY_COMM_FAILURE);
    EXPECT_NE(Identify(), 0u);
}

TEST_F(ModbusGroups, NoConnectionDependsOnAnAssumedRegister) {
    // The version number goes first and the revision register stands in for it: 452 gives 45 even
    // beside a 99, 45 is taken as it is, and without a version the 44 counts. With neither,
    // identification fails and the revision is -1.
    const struct {
        int version, tenths, revision;  // 0: no answer
    } cases[] = {{452, 0, 45}, {452, 99, 45}, {45, 0, 45}, {0, 44, 44}, {0, 0, 0}};
    for (const auto& c : cases) {
        Set(L"wnc40120_DeviceTypeCode", 37);
        Set(L"w31200_TransmitterSoftwareVersionNumber", c.version, c.version ? OPC_QUALITY_GOOD : OPC_QUALITY_BAD);
        Set(L"w31199_TransmitterSoftwareRevision", c.tenths, c.tenths ? OPC_QUALITY_GOOD : OPC_QUALITY_BAD);
        EXPECT_EQ(Identify(), c.revision ? 0u : QOR_E_ITEM_HAS_NO_DATA);
        EXPECT_EQ(session.GetSoftwareRevision(), c.revision ? c.revision : -1);
    }
    Set(L"w31137_ModelCobaltSoftwareRevision", 25);
    // What the register tells of the core matters for model 37 alone: 40 is accepted there and
    // 1234 gives 0. Model 40 keeps 40, and models 50 to 52 keep 50 whatever is told. The Cobalt
    // revision 25 shows as 2.5x for 37 and 40, while the others show the transmitter's own 4.50.
    const struct {
        int model, told, core;
        const wchar_t* revision;
    } cores[] = {{37, 40, 40, L"2.5x"},   {37, 1234, 0, L"2.5x"},  {40, 1234, 40, L"2.5x"},
                 {50, 1234, 50, L"4.50"}, {51, 1234, 50, L"4.50"}, {52, 40, 50, L"4.50"}};
    for (const auto& c : cores) {
        Device(c.model, 45);
        Set(L"w31202_CoreProcessorDeviceType", c.told);
        ASSERT_EQ(Identify(), 0u);
        ASSERT_EQ(session.GetTransmitter()->ReadDeviceData(), 0u);
        EXPECT_EQ(session.GetTransmitter()->GetAttachedCoreDeviceType(), c.core) << c.model;
        EXPECT_EQ(session.GetTransmitter()->GetCoreRevisionText(), c.revision) << c.model;
    }
}

TEST_F(ModbusGroups, ABitWithoutALightIsNoFault) {
    Device(36, 44);
    ASSERT_EQ(Identify(), 0u);
    ASSERT_EQ(session.GetTransmitter()->ReadDeviceData(), 0u);
    // The same word can give either status: 0x8000 in wbf30420 expects 4, 0x0100 expects 5.
    const struct {
        const wchar_t* word;
        int value, fault;
    } cases[] = {{L"wbf30420", 0x8000, 4}, {L"wbf30420", 0x0100, 5}, {L"wbf30422", 0x0004, 5},
                 {L"wbf30423", 0x0001, 5}, {L"wbf30419", 0x0008, 5}, {L"wbf30424", 0x0040, 5},
                 {L"wbf30424", 0x0101, 4}, {L"wbf30421", 0x0008, 5}, {L"wbf30421", 0x0010, 4}};
    for (const auto& c : cases) {
        Set(c.word, c.value);
        ASSERT_EQ(session.GetTransmitter()->RefreshMonitorGroup(), 0u);
        EXPECT_EQ(session.GetTransmitter()->GetFaultStatus(), c.fault) << std::hex << c.value;
        // Cleared so that the next case sees its own bits alone; the 0x8000 would otherwise still
        // count beside the 0x0100.
        Set(c.word, 0);
    }
}

TEST_F(ModbusGroups, FloatsFollowTheTransmittersByteOrder) {
    Device(36, 45);
    // As an IEEE float 10 is 0x41200000, which is order 1. Order 0 swaps the two words, order 2
    // reverses all four bytes, and order 3 swaps the bytes within each word.
    const DWORD wire[] = {0x00004120, 0x41200000, 0x00002041, 0x20410000};  // 10 in the four orders
    for (int order = 0; order < 4; ++order) {
        Set(L"wnc40521_FloatingPointByteOrderCode", order);
        ASSERT_EQ(Identify(), 0u);
        ASSERT_EQ(session.GetTransmitter()->ReadDeviceData(), 0u);
        ClientSideItem item(nullptr, L"temp");
        item.StoreRead(VARIANT(std::bit_cast<float>(wire[order])), OPC_QUALITY_GOOD, {1, 0});
        float value = 0;
        EXPECT_EQ(item.GetFloatValue(value), 0u);
        EXPECT_EQ(value, 10.f) << order;
        item.SetText(L"10");
        // The way out is compared bit by bit, because a float in a foreign order is a quite
        // different number.
        EXPECT_EQ(item.GetRequestedValue().ulVal, wire[order]) << order;
    }
}

TEST_F(ModbusGroups, NoNumberIsWrittenInAByteOrderThatWasToldOnlyOnce) {
    Device(36, 44);
    const wchar_t* const kOrder = L"wnc40521_FloatingPointByteOrderCode";
    Set(kOrder, 1);
    ASSERT_EQ(Identify(), 0u);
    ASSERT_EQ(session.GetTransmitter()->ReadDeviceData(), 0u);
    bool isMisheard = true;  // the answer was for another master
    // The exchange gives true once, so the first read hears 2 and later ones hear 1. One odd
    // answer must not change the order.
    server->duringRead = [&] { Set(kOrder, std::exchange(isMisheard, false) ? 2 : 1); };
    EXPECT_EQ(session.RenewFloatByteOrder(0), 0u);
    EXPECT_EQ(session.GetFloatByteOrder(), 1);
    // The hook would overwrite the order that is set next.
    server->duringRead = {};

    Set(kOrder, 2);
    session.GetTransmitter()->RefreshMonitorGroup();  // the status bar mishears it too
    EXPECT_EQ(session.GetFloatByteOrder(), 2);
    Set(kOrder, 1);
    // A single answer of the status refresh has set the order to 2, so it has to be asked again
    // even with 60000 allowed.
    EXPECT_EQ(session.RenewFloatByteOrder(60000), 0u) << "in spite of the trust in the last answer";
    EXPECT_EQ(session.GetFloatByteOrder(), 1);
}
