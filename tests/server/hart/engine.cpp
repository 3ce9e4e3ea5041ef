#include "tests/server/hart/loopgate.h"

TEST_F(LoopgateTest, FindsATransmitterByItsAddress) {
    Connect();
    EXPECT_EQ(ValueOf(L"Control.SC257_DevicePolling.strPollAddress_Str15"), VARIANT(L"003:FT-101  ,36"));
    EXPECT_EQ(ValueOf(L"Universal.C013_ReadTagDescriptorDate.strTag_Pck8"), VARIANT(L"FT-101  "));
    EXPECT_EQ(errors[0], 0x00048000);
    EXPECT_EQ(states[0].wQuality, OPC_QUALITY_GOOD);
}
